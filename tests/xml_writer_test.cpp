/*
 * Compares the text that XmlWriter builds from nested open and close calls with the exact output
 * expected. Covered are escaping, the characters it drops and counts, and how it maps our prefixes
 * to those bound in an existing document.
 */
#include "xml/writer.h"

#include <gtest/gtest.h>

#include "hwpx/namespaces.h"
#include "xml/tree.h"

namespace quirebox {
namespace {

TEST(XmlWriter, EscapesWhatItMust) {
    XmlWriter out;
    out.raw("<?xml version=\"1.0\"?>");
    out.open("a");
    // In an attribute \r\n becomes one space and a lone \r, \n or tab one each; in text \r is
    // written as &#13;, since a reader would turn it into \n.
    out.attribute("b", "<&>\"'\r\n.\t.\r.\n");
    out.attribute("c", -7);
    out.text("<&>\"'\r\n.\t");
    out.open("가");
    out.close();
    out.close();
    EXPECT_EQ(
        out.output(),
        "<?xml version=\"1.0\"?><a b=\"&lt;&amp;&gt;&quot;' . . . \" c=\"-7\">&lt;&amp;&gt;\"'&#13;\n.\t<가/></a>");
}

TEST(XmlWriter, LeavesOutWhatXmlForbidsAndCountsIt) {
    using namespace std::string_view_literals;
    XmlWriter out;
    out.open("a");
    // Three characters in five bytes are dropped here, and dropped() counts characters. Those of
    // the element's own text add up across its child: one before c and two after.
    out.attribute("b", "1\0\x1F\xEF\xBF\xBE"sv);
    out.text("\xEF\xBF\xBF");
    out.open("c");
    out.text("\xEF\xBF\xBD\x7F\xC2\x80");
    out.close();
    out.text("\v\f");
    out.close();
    EXPECT_EQ(out.output(), "<a b=\"1\"><c>\xEF\xBF\xBD\x7F\xC2\x80</c></a>");
    EXPECT_EQ(out.dropped(), (std::vector<XmlWriter::Dropped>{{"a@b", 3}, {"a", 3}}));
}

TEST(XmlWriter, TakesThePrefixesOfTheDocument) {
    const XmlDocument part(R"(<sec xmlns="http://www.hancom.co.kr/hwpml/2011/section"
        xmlns:a="http://www.hancom.co.kr/hwpml/2011/paragraph" xmlns:hh="urn:newer"><a:p xmlns:b="u"/></sec>)");
    XmlWriter out(prefixes_at(*part.root().first_child));
    for (const char* name : {"hp:t", "hs:sec", "hh:font", "hpx"}) {
        out.open(name);
        out.close();
    }
    // hc is not bound in the document, so the outer element declares it and the inner one reuses
    // it. The declaration ends with its element, so the second round needs it again.
    for (int i = 0; i < 2; ++i) {
        out.open("hc:pt");
        out.open("hc:x");
        out.attribute("hp:y", "");
        out.close();
        out.close();
    }
    const std::string declared = R"(<hc:pt xmlns:hc="http://www.hancom.co.kr/hwpml/2011/core"><hc:x a:y=""/></hc:pt>)";
    EXPECT_EQ(out.output(), "<a:t/><sec/><hh:font/><hpx/>" + declared + declared);
}

}  // namespace
}  // namespace quirebox
