#include "xml/writer.h"

#include <gtest/gtest.h>

namespace quirebox {
namespace {

TEST(XmlWriter, EscapesWhatItMust) {
    XmlWriter out;
    out.raw("<?xml version=\"1.0\"?>");
    out.open("a");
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

}  // namespace
}  // namespace quirebox
