// Checks of the wire structures: one element read and written again, and the parts of real documents, of which
// only what is known may be lost.
#pragma once

#include <gtest/gtest.h>

#include <algorithm>
#include <cctype>
#include <charconv>
#include <map>
#include <set>
#include <string>
#include <string_view>
#include <vector>

#include "samples.h"
#include "xml/element.h"
#include "xml/error.h"
#include "xml/tree.h"
#include "xml/writer.h"
#include "zip/archive.h"

namespace quirebox {

template <class T>
std::string write_to_text(std::string_view name, const T& structure) {
    XmlWriter out;
    write_element(name, structure, out);
    return out.take();
}

/// The element as it is written again after reading, or the message of the error.
template <class T>
std::string rewrite(std::string_view xml) try {
    const XmlDocument part{std::string(xml)};
    return write_to_text(part.root().name(), read_element<T>(part.root()));
} catch (const XmlError& error) {
    return error.what();
}

inline std::string repeated(std::string_view text, int count) {
    std::string result;
    for (; count > 0; --count) result += text;
    return result;
}

/// An element on several indented lines as one text; a tag may go on in the next line.
inline std::string joined(std::string_view lines) {
    std::string text;
    for (std::size_t i = 0; i < lines.size(); ++i) {
        if (lines[i] != '\n') {
            text += lines[i];
            continue;
        }
        i = std::min(lines.find_first_not_of(' ', i + 1), lines.size()) - 1;
        if (i + 1 < lines.size() && std::isalpha(lines[i + 1])) text += ' ';
    }
    return text;
}

struct SamplePart {
    std::string name;  ///< of the document and the part
    std::string xml;
};

/// The parts of all sample documents whose names begin like this.
inline std::vector<SamplePart> sample_parts(std::string_view name_begin) {
    std::vector<SamplePart> parts;
    for (const Sample& sample : samples()) {
        Archive package(sample.bytes);
        for (const std::string& name : package.names())
            if (name.starts_with(name_begin)) parts.push_back({sample.name + " " + name, package.read(name)});
    }
    return parts;
}

/// -1 may come back from 4294967295.
inline bool is_same_value(std::string_view before, std::string_view after) {
    long long one = 0, other = 0;
    const auto is_number = [](std::string_view text, long long& value) {
        return !text.empty() &&
               std::from_chars(text.data(), text.data() + text.size(), value).ptr == text.data() + text.size();
    };
    return before == after || (is_number(before, one) && is_number(after, other) &&
                               static_cast<std::uint32_t>(one) == static_cast<std::uint32_t>(other));
}

inline std::string texts_of(const XmlNode& element) {
    std::string text;
    for (const XmlNode* child = element.first_child; child; child = child->next)
        if (!child->is_blank()) text += child->text();
    return text;
}

/// What `after` lacks of `before`: "hh:font/hh:substFont", "hh:paraPr@textDir", "hp:t/text".
inline void find_losses(const XmlNode& before, const XmlNode& after, std::set<std::string>& losses) {
    const std::string name(before.name());
    for (const XmlAttribute& attribute : before.attributes) {
        const XmlAttribute* kept = after.attribute(attribute.name());
        if (attribute.name().starts_with("xmlns") || (!kept && attribute.value().empty())) continue;
        if (!kept || !is_same_value(attribute.value(), kept->value()))
            losses.insert(name + "@" + std::string(attribute.name()));
    }
    if (texts_of(before) != texts_of(after)) losses.insert(name + "/text");
    std::map<std::string_view, const XmlNode*> next;  // the children of `after` that are not compared yet, by name
    for (const XmlNode* child = before.first_child; child; child = child->next) {
        if (child->is_text()) continue;
        const XmlNode*& kept = next.try_emplace(child->name(), after.first_child).first->second;
        while (kept && kept->name() != child->name()) kept = kept->next;
        if (!kept) {
            losses.insert(name + "/" + std::string(child->name()));
            continue;
        }
        find_losses(*child, *kept, losses);
        kept = kept->next;
    }
}

/// Reads the parts into a Root and writes them. `known_losses` are names that no structure holds.
template <class Root>
void expect_samples_kept(std::string_view name_begin, const std::set<std::string>& known_losses) {
    const std::vector<SamplePart> parts = sample_parts(name_begin);
    if (parts.empty()) GTEST_SKIP() << "QUIREBOX_SAMPLES names no folder with documents";
    for (const SamplePart& part : parts) {
        SCOPED_TRACE(part.name);
        const XmlDocument read(part.xml);
        const Root root = read_element<Root>(read.root());
        const XmlDocument written(write_to_text(read.root().name(), root));
        std::set<std::string> losses;
        find_losses(read.root(), written.root(), losses);
        // Of an unknown element in a run the name is read, and nothing is written.
        const bool has_unknown = losses.contains("hp:run/hp:checkBtn");
        EXPECT_TRUE(has_unknown || read_element<Root>(written.root()) == root)
            << "reads differently once it is written";
        for (const std::string& loss : losses)
            EXPECT_TRUE(known_losses.contains(loss)) << "no structure holds " << loss;
    }
}

}  // namespace quirebox
