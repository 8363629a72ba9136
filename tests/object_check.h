// Checks of objects: one written to its element and read again.
#pragma once

#include "hwpx/reader/context.h"
#include "hwpx/writer/context.h"
#include "json/exchange.h"
#include "schema_check.h"

namespace quirebox {

inline bool holds(std::string_view text, std::string_view part) { return text.find(part) != text.npos; }

/// What reading knows besides the objects themselves.
struct Surroundings {
    ReferredParts parts{.pictures = {{"item", "BinData/file.png"}}};
    HwpxDecodeWarnings warnings{};
    DecodeContext context{parts, warnings};
};

template <class Element>
RunContents decoded(const Element& element, Surroundings& surroundings, unsigned depth = 0) {
    RunContents contents;
    decode_object(element, depth, surroundings.context, contents);
    return contents;
}

/// What the objects in a run become.
inline RunContents decoded_run(const std::string& xml, Surroundings& surroundings) {
    const XmlDocument part("<hp:run>" + xml + "</hp:run>");
    RunContents contents;
    const auto decode = [&](const auto& content) {
        if constexpr (requires { decode_object(*content, 0, surroundings.context, contents); })
            decode_object(*content, 0, surroundings.context, contents);
    };
    for (const HxRunContent& content : read_element<HxRun>(part.root()).content) std::visit(decode, content);
    return contents;
}

/// Their JSON text, or the message of the error.
inline std::string json_of_run(const std::string& xml) try {
    Surroundings surroundings;
    std::string text;
    for (const RunContent& content : decoded_run(xml, surroundings)) text += json_text(to_json(content));
    return text;
} catch (const HwpxError& error) {
    return error.what();
}

/// The element of an object, or the message of the error; nothing for what is no object.
template <class Object>
std::string element_of(const Object& object, EncodeContext encoding = {}) try {
    if constexpr (requires { encode_object(object, 0, encoding); })
        return write_to_text("hp:object", encode_object(object, 0, encoding));
    return {};
} catch (const HwpxError& error) {
    return error.what();
}

inline std::string element_of(const Control& control) {
    return std::visit([](const auto& object) { return element_of(object); }, control);
}

/// The object as it comes back from a package.
template <class Object>
RunContents reread(const Object& object) {
    EncodeContext encoding{.picture_ids = {{"BinData/file.png", "item"}}};
    const auto element = encode_object(object, 0, encoding);
    const XmlDocument part(write_to_text("hp:object", element));
    Surroundings surroundings;
    for (const PackagePart& chart : encoding.charts) surroundings.parts.charts[chart.name] = chart.content;
    return decoded(read_element<std::remove_const_t<decltype(element)>>(part.root()), surroundings);
}

inline RunContents contents_of(Control control) { return {Box<Control>(std::move(control))}; }
inline RunContents contents_of(Table table) { return {Box<Table>(std::move(table))}; }
inline RunContents contents_of(Image image) { return {Box<Image>(std::move(image))}; }

template <class Object>
void expect_reread(const Object& object) {
    const RunContents expected = contents_of(object);
    RunContents found = reread(object);
    ASSERT_EQ(found.size(), 1u);
    if constexpr (std::same_as<Object, control::Chart>)  // only one that was read has its part
        std::get<control::Chart>(*std::get<Box<Control>>(found[0])).part.clear();
    EXPECT_TRUE(found == expected) << first_difference(expected[0], found[0]) << "\n"
                                   << json_text(to_json(expected[0])) << "\n"
                                   << json_text(to_json(found[0]));
}

}  // namespace quirebox
