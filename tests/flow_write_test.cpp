// Paragraphs through their elements and back.
#include <gtest/gtest.h>

#include <iostream>

#include "hwpx/reader/context.h"
#include "hwpx/writer/context.h"
#include "json/exchange.h"
#include "random_value.h"
#include "schema_check.h"
#include "xml/tree.h"

namespace quirebox {
namespace {

Paragraph through_package(const Paragraph& paragraph, std::string* xml = nullptr) {
    EncodeContext context;
    const std::string text = write_to_text("hp:p", encode_paragraph(paragraph, 0, 0, context));
    if (xml) *xml = text;
    ReferredParts parts;
    for (const PackagePart& chart : context.charts) parts.charts[chart.name] = chart.content;
    std::vector<HwpxDecodeWarning> warnings;
    std::vector<PassedOver> passed_over;
    DecodeContext decode{parts, warnings, passed_over};
    const XmlDocument part(text);
    return decode_paragraph(read_element<HxParagraph>(part.root()), 0, decode);
}

void tame(std::vector<Run>& runs);

void tame(std::vector<Paragraph>& paragraphs) {
    for (Paragraph& paragraph : paragraphs) {
        paragraph.para_shape_id.value %= 5;
        if (paragraph.style_id) paragraph.style_id->value %= 5;
        tame(paragraph.runs);
    }
}

/// Leaves nothing of objects, which have tests of their own, and no indexes out of reach.
void tame(std::vector<Run>& runs) {
    for (Run& run : runs) {
        run.char_shape_id.value %= 3;
        auto* control = std::get_if<Box<Control>>(&run.content);
        const bool is_object = !is_text(run.content) && (!control || std::visit([](const auto& kind) {
            return requires { kind.width; };
        }, **control));
        if (is_object) run.content = std::string("object");
        else if (control) std::visit([](auto& kind) {
            if constexpr (requires { kind.paragraphs; }) tame(kind.paragraphs);
            if constexpr (requires { kind.anchor_runs; }) tame(kind.content), tame(kind.anchor_runs);
            if constexpr (requires { kind.url; }) kind.url = "https://" + kind.url;
        }, **control);
    }
}

TEST(FlowWriter, Scratch) {
    std::map<std::string, int> seen;
    for (unsigned seed = 0; seed < 20000; ++seed) {
        std::vector<Paragraph> values{RandomValues(seed).make<Paragraph>()};
        tame(values);
        {
            std::string t = json_text(to_json(values[0]));
            for (auto [a, b] : std::initializer_list<std::pair<std::string, std::string>>{{"\\u0000", "x"}, {"\\u001f", "x"}, {"\\n", "z"}, {"\\t", "z"}, {":\"\"", ":\"y\""}, {"\"heading_level\":", "\"heading_level\":1,\"zz\":"}, {"\"style_id\":0", "\"style_id\":1"}, {"TARGET_UNK","x"}})
                for (std::size_t at = 0; (at = t.find(a, at)) != t.npos; at += b.size()) t.replace(at, a.size(), b);
            values[0] = from_json<Paragraph>(parse_json(t));
        }
        try {
            std::string xml1, xml2;
            const Paragraph once = through_package(values[0], &xml1);
            const Paragraph twice = through_package(once, &xml2);
            const std::string d = first_difference(values[0], once, "layout_cache");
            if (!d.empty()) {
                const auto at = d.rfind("Control");
                const auto key = at == d.npos ? std::string("-") : d.substr(at);
                if (seen[key]++ == 0)
                    std::cout << seed << " " << d << "\n  A " << json_text(to_json(values[0])).substr(0, 900) << "\n  B " << json_text(to_json(once)).substr(0, 900) << "\n";
            }
        } catch (const HwpxError& e) {
            std::string m = e.what();
            if (seen[m.substr(0, 60)]++ == 0) std::cout << seed << " " << m.substr(0, 200) << "\n";
        } catch (const std::exception& e) {
            std::cout << seed << " other " << e.what() << "\n";
        }
    }
    for (auto& [k, n] : seen) std::cout << n << " " << k << "\n";
}

}  // namespace
}  // namespace quirebox
