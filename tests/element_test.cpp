/*
 * Checks how XML elements are read into structs and written back. Each struct has a fields
 * function that names its attributes, children and text to a visitor, and that one description
 * serves both directions. The rewrite helper parses a text, reads the root as the given type and
 * writes it under a fixed name, or gives the message of the error, so that tables of input and
 * result cover both success and failure. What writing does not show, such as unknown elements and
 * the source node, is checked on the struct itself.
 */
#include "xml/element.h"

#include <gtest/gtest.h>

#include "xml/error.h"
#include "xml/tree.h"
#include "xml/writer.h"

namespace quirebox {
namespace {

struct Point {
    std::int32_t x = 0, y = 0;
    bool operator==(const Point&) const = default;
};
// Found by the type of its first argument. The order of the calls is the order of writing: y given
// before x still comes out as x, then y.
template <class V>
void fields(Point& s, V& v) {
    v.attr("x", s.x);
    v.attr("y", s.y);
}

struct Numbers {
    std::uint8_t small = 0;
    // An absent attribute leaves the member as it was initialised, so 7 comes out when large is
    // not given.
    std::uint32_t large = 7;
    std::optional<std::uint64_t> huge;
    bool yes = false;
};
template <class V>
void fields(Numbers& s, V& v) {
    v.attr("small", s.small);
    v.attr("large", s.large);
    v.attr("huge", s.huge);
    v.attr("yes", s.yes);
}

struct Shape {
    std::string name;
    Point from;
    std::optional<Point> to;
    // The box is needed because a struct cannot hold itself by value.
    std::optional<Box<Shape>> inner;
    std::vector<Point> point;
    bool bold = false;
    std::string first;
    std::optional<std::string> second;
};
template <class V>
void fields(Shape& s, V& v) {
    // Names are written with their prefix but matched without it, so name fills this as well.
    // Without the attribute, required makes reading fail.
    v.attr("p:name", s.name, required);
    v.child("p:from", s.from);
    // Of several such elements the first is kept and the others are passed over. Without
    // first_counts a second one is an error, as with from.
    v.child("p:to", s.to, first_counts);
    v.child("p:inner", s.inner);
    // Elements of the list may stand apart with others between them. They must agree in their full
    // name, though: point followed by q:point is a duplicate.
    v.child("p:point", s.point);
    // The presence of the element means true, and only true is written.
    v.child("p:bold", s.bold);
    v.child("p:first", s.first, required);
    v.child("p:second", s.second);
}

struct Note {
    std::string space, text;
};
template <class V>
void fields(Note& s, V& v) {
    // Here the prefix counts: a plain space attribute beside it is neither taken nor a duplicate.
    // An empty value is not written.
    v.attr("xml:space", s.space, skip_empty);
    // Pieces of only blanks around a child are dropped, but blanks beside other characters stay.
    // Text on both sides of a child is a duplicate.
    v.text(s.text);
}

struct Flow {
    std::vector<std::variant<std::string, Point, Box<Flow>, UnknownElement>> content;
    SourceNode source;
};
template <class V>
void fields(Flow& s, V& v) {
    // The names belong to the alternatives of the variant in the same order, with the star for
    // elements of any other name. Blanks are kept as text, except that blanks with a line break
    // are dropped beside child elements; a line break that is the whole content stays.
    v.content(s.content, {"$text", "p:point", "p:flow", "*"}, keep_blanks);
    // Points into the parsed tree, so the document must outlive the use of the node.
    v.source(s.source);
}

struct Loose {
    std::vector<std::variant<Point>> content;
};
template <class V>
void fields(Loose& s, V& v) {
    // With neither a text nor a star entry, text and other elements are passed over without an
    // error.
    v.content(s.content, {"p:point"});
}

/// The element as it is written again, or the message of the error.
template <class T>
std::string rewrite(const std::string& xml) try {
    const XmlDocument part(xml);
    XmlWriter out;
    write_element("p:x", read_element<T>(part.root()), out);
    return out.take();
} catch (const XmlError& error) {
    return error.what();
}

struct Case {
    std::string (*rewrite)(const std::string&);
    std::string xml, result;
};

void check(std::initializer_list<Case> cases) {
    for (const auto& [rewrite, xml, result] : cases) EXPECT_EQ(rewrite(xml), result) << xml;
}

// A Point takes the whole unsigned 32-bit range and wraps it: 4294967295 becomes -1 and 2147483648
// becomes -2147483648, but 4294967296 is too large. It refuses blanks, while Numbers takes them
// around the digits, with a plus sign and leading zeros.
TEST(Element, ReadsAttributes) {
    check({
        {rewrite<Point>, R"(<a:b y="4294967295" q:x="+7" z="1" xmlns:y="u"><x/>t</a:b>)", R"(<p:x x="7" y="-1"/>)"},
        {rewrite<Point>, R"(<a x="-2147483648" y="2147483648"/>)", R"(<p:x x="-2147483648" y="-2147483648"/>)"},
        {rewrite<Point>, R"(<a x=" 5"/>)", "invalid digit found in string"},
        {rewrite<Point>, R"(<a x="+-5"/>)", "invalid digit found in string"},
        {rewrite<Point>, R"(<a x="-2147483649"/>)", "invalid digit found in string"},
        {rewrite<Point>, R"(<a x="4294967296"/>)", "number too large to fit in target type"},
        {rewrite<Point>, R"(<a x=""/>)", "cannot parse integer from empty string"},
        {rewrite<Point>, R"(<a x="1" p:x="2"/>)", "duplicate field `@x`"},
        {rewrite<Numbers>, R"(<a small=" +0255 " huge="18446744073709551615" yes=" 1"/>)",
         R"(<p:x small="255" large="7" huge="18446744073709551615" yes="true"/>)"},
        {rewrite<Numbers>, R"(<a small="256"/>)", R"(invalid type: string "256", expected u8)"},
        {rewrite<Numbers>, R"(<a large=" -1&#1;"/>)", R"(invalid type: string " -1\u{1}", expected u32)"},
        {rewrite<Numbers>, R"(<a large=" -1&#9;&quot;"/>)", R"(invalid type: string " -1\t\"", expected u32)"},
        {rewrite<Numbers>, R"(<a yes="yes"/>)", R"(invalid type: string "yes", expected a boolean)"},
    });
}

TEST(Element, ReadsChildren) {
    const std::string head = "<a name='n'><from/>", tail = "<first/></a>";
    const std::string start = R"(<p:x p:name="n"><p:from x="0" y="0"/>)", end = "<p:first/></p:x>";
    // Ends before the equals sign so that each row can add its value. A true nil makes an optional
    // or a bool count as absent, though a second bold is still a duplicate. It has no effect on
    // list elements or with an unbound prefix.
    const std::string nil = "xmlns:i='http://www.w3.org/2001/XMLSchema-instance' i:nil";
    check({
        {rewrite<Shape>, "<a><from/><first/></a>", "missing field `@name`"},
        {rewrite<Shape>, "<a name=''><to/></a>", "missing field `from`"},
        {rewrite<Shape>, head + "</a>", "missing field `first`"},
        {rewrite<Shape>, head + "<q:from/>" + tail, "duplicate field `from`"},
        {rewrite<Shape>, head + "<to x='1'/><q:to x='2'/>" + tail, start + R"(<p:to x="1" y="0"/>)" + end},
        {rewrite<Shape>, head + "<point x='1'/>t<u><point/></u><bold/><point x='2'/>" + tail,
         start + R"(<p:point x="1" y="0"/><p:point x="2" y="0"/><p:bold/>)" + end},
        {rewrite<Shape>, head + "<point/><q:point/>" + tail, "duplicate field `point`"},
        {rewrite<Shape>, head + "<second> b<x>c</x>d</second>" + tail,
         start + "<p:first/><p:second> bd</p:second></p:x>"},
        {rewrite<Shape>, head + "<inner " + nil + "='true'/><bold " + nil + "='1'/><second " + nil + "='1'/>" + tail,
         start + end},
        {rewrite<Shape>, head + "<bold " + nil + "='1'/><bold/>" + tail, "duplicate field `bold`"},
        {rewrite<Shape>, head + "<to " + nil + "='false'/><point " + nil + "='true'/><bold q:nil='true'/>" + tail,
         start + R"(<p:to x="0" y="0"/><p:point x="0" y="0"/><p:bold/>)" + end},
    });
}

TEST(Element, ReadsText) {
    check({
        {rewrite<Note>, R"(<a xml:space=""> v </a>)", "<p:x> v </p:x>"},
        {rewrite<Note>, R"(<a space="no" xml:space="&quot;">&lt;<!-- --><![CDATA[&]]></a>)",
         R"(<p:x xml:space="&quot;">&lt;&amp;</p:x>)"},
        {rewrite<Note>, "<a> <b/> </a>", "<p:x/>"},
        {rewrite<Note>, "<a>a<x/>b</a>", "duplicate field `$text`"},
        {rewrite<Loose>, "<a>a<point/><b/>b</a>", R"(<p:x><p:point x="0" y="0"/></p:x>)"},
        {rewrite<Flow>, "<a> </a>", "<p:x> </p:x>"},
        {rewrite<Flow>, "<a>\n</a>", "<p:x>\n</p:x>"},
        {rewrite<Flow>, "<a>\n  <flow> <b/> <flow/>\n</flow>b</a>", "<p:x><p:flow>  <p:flow/></p:flow>b</p:x>"},
    });

    const XmlDocument part("<a>b<c:d/><point/></a>");
    const Flow flow = read_element<Flow>(part.root());
    // The checks below index the list, so a wrong size must stop the test.
    ASSERT_EQ(flow.content.size(), 3u);
    EXPECT_EQ(std::get<UnknownElement>(flow.content[1]).name, "c:d");
    EXPECT_EQ(flow.source.node, &part.root());
}

TEST(Element, LimitsOpenStructures) {
    // Wraps the text in depth elements, the outermost of which is the root.
    const auto nested = [](int depth, std::string inside) {
        while (depth--) inside = "<flow>" + inside + "</flow>";
        return rewrite<Flow>(inside);
    };
    std::string skipped;
    // Unknown elements are skipped without counting: 300 of them inside 224 flows are still read,
    // while a single flow more is refused.
    for (int i = 0; i < 300; ++i) skipped = "<b>" + skipped + "</b>";
    EXPECT_EQ(nested(224, skipped).substr(0, 5), "<p:x>");
    EXPECT_EQ(nested(225, ""), "XML is too deeply nested, recursion limit of 224 exceeded");
}

}  // namespace
}  // namespace quirebox
