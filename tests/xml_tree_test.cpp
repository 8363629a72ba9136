/*
 * Pins down what XmlDocument makes of a source: the byte spans of its nodes, the decoded text and
 * attribute values, and the exact message when it refuses. For refusals and limits, message_of
 * turns the outcome into a string, "accepted" or the error's text, so both are compared in the
 * same way. Very large sources check that size and depth end in a result or a clear error.
 */
#include "xml/tree.h"

#include <gtest/gtest.h>

#include "xml/error.h"

namespace quirebox {
namespace {

std::string message_of(std::string source) {
    try {
        // The second argument shows only in the message for text before the root, as what was
        // expected there.
        XmlDocument part(std::move(source), "struct HxHead");
    } catch (const XmlError& error) {
        return error.what();
    }
    return "accepted";
}

std::string repeat(std::string_view text, std::size_t times) {
    std::string result;
    for (std::size_t i = 0; i < times; ++i) result += text;
    return result;
}

TEST(XmlTree, KnowsWhereEverythingStands) {
    const XmlDocument part(R"(<?xml version="1.0"?><r a = 'x&amp;y' b=""><t>1 &lt; 2</t><e/></r><!-- end -->)");
    const auto text_at = [&](XmlSpan span) { return std::string(part.source(span)); };
    const XmlNode& root = part.root();
    EXPECT_EQ(text_at(root.span()), R"(<r a = 'x&amp;y' b=""><t>1 &lt; 2</t><e/></r>)");
    EXPECT_EQ(text_at(root.content()), "<t>1 &lt; 2</t><e/>");
    EXPECT_EQ(root.attributes[0].value(), "x&y");
    EXPECT_EQ(text_at(part.value_span(root, root.attributes[0])), "x&amp;y");
    EXPECT_EQ(text_at(part.value_span(root, root.attributes[1])), "");

    const XmlNode& text = *root.first_child->first_child;
    EXPECT_EQ(text.text(), "1 < 2");
    EXPECT_EQ(text_at(text.span()), "1 &lt; 2");

    const XmlNode& empty = *root.first_child->next;
    EXPECT_EQ(text_at(empty.span()), "<e/>");
    EXPECT_TRUE(empty.is_self_closing());
    // The content of <e/> is empty and lies after the tag, not inside it.
    EXPECT_EQ(empty.content(), (XmlSpan{empty.end, empty.end}));
}

TEST(XmlTree, StaysWholeWhenMoved) {
    // Eight bytes usually fit inside the std::string object itself, so a move changes their
    // address; nodes that pointed into such a string would be left dangling.
    XmlDocument first("<a>b</a>");
    const XmlDocument second = std::move(first);
    EXPECT_EQ(second.root().first_child->text(), "b");
}

TEST(XmlTree, DecodesText) {
    // Only the first child is compared, so a text split by a comment, an instruction or CDATA
    // would fail. Line breaks written out become \n, while &#13; stays \r.
    const struct {
        const char *source, *text;
    } cases[] = {
        {"<a>x<!-- no -->y<?no no?>z</a>", "xyz"},
        {"<a>1\r\n2\r3\n&#13;&#10;<![CDATA[<&amp;>\r\n]]></a>", "1\n2\n3\n\r\n<&amp;>\n"},
        {"<a>&#xAC00;&#44032;&#x1F600;&quot;&apos;&amp;lt;]]</a>", "가가\U0001F600\"'&lt;]]"},
        {"\xEF\xBB\xBF<!DOCTYPE a [<!ENTITY b '>]'><!-- ]> -->]> <a> </a>", " "},
    };
    for (const auto& [source, text] : cases) EXPECT_EQ(XmlDocument(source).root().first_child->text(), text) << source;

    // Tabs and line breaks written out become one space each, \r\n together as well; those given
    // as references stay.
    const XmlDocument part("<a b='1\t2\r\n3\n4&#9;&#10;\"' />");
    EXPECT_EQ(part.root().attributes[0].value(), "1 2 3 4\t\n\"");
}

TEST(XmlTree, LetsCharactersThroughThatXmlForbids) {
    using namespace std::string_literals;
    // The s suffix keeps the zero bytes, where a plain literal would end at the first.
    const std::string source = "<a b='\0\v'>\0\x01&#1;\uFFFF<c/></a>\0"s;
    const XmlDocument part(source);
    EXPECT_EQ(part.root().attributes[0].value(), "\0\v"s);
    EXPECT_EQ(part.root().first_child->text(), "\0\x01\x01\uFFFF"s);
    // Offsets count source bytes, not decoded ones: &#1; takes four bytes and yields one.
    EXPECT_EQ(part.root().first_child->next->begin, source.find("<c/>"));
}

TEST(XmlTree, RefusesWhatIsNoXml) {
    // Some errors name the place where the start tag ends, not the attribute: <a b='1' b='2'/> is
    // 16 bytes long and gives byte 16. An entity stays unknown even when the DOCTYPE declares it.
    const struct {
        std::string source, message;
    } cases[] = {
        {"", "unexpected `Event::Eof`"},
        {" <!-- a --> ", "unexpected `Event::Eof`"},
        {" \"a\"\n<b/>", R"(invalid type: string "\"a\"\n", expected struct HxHead)"},
        {"<a><b>", "start tag not closed: `</b>` not found before end of input"},
        {"<a><b></a>", "expected `</b>`, but `</a>` was found"},
        {"<!DOCTYPE a [<!ENTITY b 'c'>]><a>&b;</a>", "unknown reference at byte 33"},
        {"<a b='1' b='2'/>", "attribute given twice at byte 16"},
        {"<a>&#xD800;</a>", "unknown reference at byte 3"},
        {std::string("<a>\0", 4), "start tag not closed: `</a>` not found before end of input"},
        {"<a>\xC0\x80</a>", "broken UTF-8 at byte 3"},
        {"<a xmlns:xml='b'/>", "forbidden namespace declaration at byte 18"},
    };
    for (const auto& [source, message] : cases) EXPECT_EQ(message_of(source), message) << source;
    EXPECT_EQ(message_of("<a/><b>"), "accepted") << "what follows the root is not read";
}

TEST(XmlTree, TakesHostilePartsOrRefusesThemQuickly) {
    // At a million levels, code that called itself once per level would run out of stack.
    const std::string million = repeat("<a>", 1'000'000);
    EXPECT_EQ(message_of(million), "start tag not closed: `</a>` not found before end of input");
    EXPECT_EQ(message_of(million + repeat("</a>", 1'000'000)), "accepted");
    // The root and its 4,000,000 children are one node too many.
    EXPECT_EQ(message_of("<a>" + repeat("<a/>", 4'000'000) + "</a>"), "more than 4000000 elements and texts");

    std::string tag = "<a";
    // Comparing each pair of 200,000 names would take some 20 billion steps, so a slow search for
    // duplicates shows here.
    for (int i = 0; i < 200'000; ++i) tag += " b" + std::to_string(i) + "=''";
    EXPECT_EQ(message_of(tag + "/>"), "accepted");
    EXPECT_EQ(message_of(tag + " b7=''/>").substr(0, 21), "attribute given twice");
}

TEST(XmlTree, LimitsNamespacesInScope) {
    std::string outer = "<a";
    // With 127 bindings here, the default namespace of one element makes 128, which is allowed;
    // xmlns:xml does not count. Two such elements side by side pass because a binding ends with
    // its element, but nested they make 129.
    for (int i = 0; i < 127; ++i) outer += " xmlns:n" + std::to_string(i) + "='u'";
    const std::string one = "<b xmlns='u' xmlns:xml='http://www.w3.org/XML/1998/namespace'/>";
    EXPECT_EQ(message_of(outer + ">" + one + one + "</a>"), "accepted");
    EXPECT_EQ(message_of(outer + "><b xmlns='u'>" + one + "</b></a>"),
              "more than 128 namespace bindings in scope; Quirebox does not read documents that declare more");
}

}  // namespace
}  // namespace quirebox
