/*
 * Checks that shapes, groups and tables come back from reading and writing as they were, what is
 * written for absent fields, and which missing parts are refused. The long inputs are templates:
 * `with_blocks` joins their lines and puts shared blocks in place of names in braces, so a common
 * part such as the geometry is spelt out once. Three tests compare the output of `rewrite`, which
 * is XML or an error message; the other two look into the structures that were read.
 */
#include "hwpx/schema/shapes.h"

#include <gtest/gtest.h>

#include "hwpx/schema/section_properties.h"
#include "hwpx/schema/table.h"
#include "schema_check.h"

namespace quirebox {
namespace {

// Serves as input and as expected output, being the written form of a subList without attributes.
// As a plain pointer it needs a std::string on the other side of a +.
constexpr const char* empty_sub_list =
    R"(<hp:subList id="" textDirection="" lineWrap="" vertAlign="" linkListIDRef="0" linkListNextIDRef="0" )"
    R"(textWidth="0" textHeight="0" hasTextRef="0" hasNumRef="0"/>)";

/// Writes the blocks that shapes share in place of their names.
std::string with_blocks(std::string_view lines) {
    // Equation, chart and table take these seven attributes alone as {OBJECT}, while {HEAD} adds
    // three more after them.
    std::string object = R"(id="1" zOrder="2" numberingType="a" textWrap="b" textFlow="c" lock="3" dropcapstyle="d")";
    const std::pair<std::string_view, std::string> blocks[] = {
        {"{HEAD}", object + R"( href="e" groupLevel="4" instid="f")"},
        {"{OBJECT}", object},
        {"{GEOMETRY}", joined(R"(
            <hp:offset x="-1" y="2"/><hp:orgSz width="1" height="2"/><hp:curSz width="3" height="4"/>
            <hp:flip horizontal="1" vertical="0"/><hp:rotationInfo angle="1" centerX="2" centerY="3" rotateimage="4"/>
            <hp:renderingInfo><hc:transMatrix e1="1" e2="2" e3="3" e4="4" e5="5" e6="6"/>
            <hc:scaMatrix e1="0.5" e2="" e3="" e4="" e5="" e6=""/><hc:rotMatrix e1="" e2="" e3="" e4="" e5="" e6="1"/>
            </hp:renderingInfo>)")},
        {"{LOOK}", joined(R"(
            <hp:lineShape color="a" width="1" style="b" endCap="c" headStyle="d" tailStyle="e" headfill="2" tailfill="3"
             headSz="f" tailSz="g" outlineStyle="h" alpha="4"/>
            <hc:fillBrush><hc:winBrush faceColor="a" hatchColor="b" alpha="0.5"/></hc:fillBrush>
            <hp:shadow type="a" color="b" offsetX="1" offsetY="2" alpha="3"/>)")},
        {"{PLACE}", joined(R"(
            <hp:sz width="1" widthRelTo="a" height="2" heightRelTo="b" protect="3"/>
            <hp:pos treatAsChar="1" affectLSpacing="2" flowWithText="3" allowOverlap="4" holdAnchorAndSO="5"
             vertRelTo="a" horzRelTo="b" vertAlign="c" horzAlign="d" vertOffset="-6" horzOffset="7"/>
            <hp:outMargin left="1" right="2" top="3" bottom="4"/>)")},
        {"{COMMENT}", "<hp:shapeComment>a</hp:shapeComment>"},
        {"{CAPTION}", R"(<hp:caption side="TOP" fullSz="1" width="2" gap="3" lastWidth="4">)" +
                          std::string(empty_sub_list) + "</hp:caption>"},
        {"{TEXT}", R"(<hp:drawText lastWidth="1" name="a" editable="2">)" + std::string(empty_sub_list) +
                       R"(<hp:textMargin left="1" right="2" top="3" bottom="4"/></hp:drawText>)"},
    };
    std::string text = joined(lines);
    // Each search begins at the front again, which ends because no block contains a name in
    // braces. A name that is not in the table stays in the text.
    for (const auto& [name, block] : blocks)
        for (std::size_t at; (at = text.find(name)) != text.npos;) text.replace(at, name.size(), block);
    return text;
}

TEST(ShapeSchema, KeepsEveryFieldAndTheOrderOfAGroup) {
    // The order of children differs between shapes and is part of what is compared: text and
    // caption stand before the points in a rect, but at the end in an ellipse. Two rects with a
    // line between them show that members keep their sequence and are not gathered by kind. The
    // second rect has attributes alone, so the parts within a shape may be absent.
    const std::string group = with_blocks(R"(
<hp:container {HEAD}>{GEOMETRY}
  <hp:pic {HEAD} reverse="1">{GEOMETRY}
    <hp:imgRect><hc:pt0 x="1" y="2"/><hc:pt1 x="3" y="4"/><hc:pt2 x="5" y="6"/><hc:pt3 x="7" y="8"/></hp:imgRect>
    <hp:imgClip left="1" right="2" top="3" bottom="4"/><hp:inMargin left="1" right="2" top="3" bottom="4"/>
    <hp:imgDim dimwidth="1" dimheight="2"/><hc:img binaryItemIDRef="a" bright="1" contrast="-2" effect="b" alpha="c"/>
    {PLACE}{COMMENT}{CAPTION}</hp:pic>
  <hp:rect {HEAD} ratio="255">{GEOMETRY}{LOOK}{TEXT}{CAPTION}<hc:pt0 x="1" y="2"/><hc:pt1 x="3" y="4"/>
    <hc:pt2 x="5" y="6"/><hc:pt3 x="7" y="8"/>{PLACE}{COMMENT}</hp:rect>
  <hp:line {HEAD} isReverseHV="1">{GEOMETRY}{LOOK}<hc:startPt x="1" y="2"/><hc:endPt x="3" y="4"/>
    {PLACE}{COMMENT}{CAPTION}</hp:line>
  <hp:rect {HEAD} ratio="0"/>
  <hp:ellipse {HEAD} intervalDirty="1" hasArcPr="2" arcType="a">{GEOMETRY}{LOOK}<hc:center x="1" y="2"/>
    <hc:ax1 x="1" y="2"/><hc:ax2 x="3" y="4"/><hc:start1 x="5" y="6"/><hc:end1 x="7" y="8"/><hc:start2 x="9" y="10"/>
    <hc:end2 x="11" y="12"/>{PLACE}{COMMENT}{CAPTION}{TEXT}</hp:ellipse>
  <hp:polygon {HEAD}>{GEOMETRY}{LOOK}{PLACE}{COMMENT}{CAPTION}{TEXT}<hc:pt x="1" y="2"/><hc:pt x="3" y="4"/>
  </hp:polygon>
  <hp:curve {HEAD}>{GEOMETRY}{LOOK}{PLACE}{COMMENT}{CAPTION}<hc:pt x="1" y="2"/>
    <hp:seg type="CURVE" x1="1" y1="2" x2="3" y2="4"/></hp:curve>
  <hp:connectLine {HEAD} type="a">{GEOMETRY}{LOOK}<hp:startPt x="1" y="2" subjectIDRef="a" subjectIdx="b"/>
    <hp:endPt x="3" y="4" subjectIDRef="c" subjectIdx="d"/>
    <hp:controlPoints><hp:point x="1" y="2" type="a"/></hp:controlPoints>{PLACE}{COMMENT}{CAPTION}</hp:connectLine>
  <hp:container {HEAD}><hp:equation {OBJECT} version="a" baseLine="1" textColor="b" baseUnit="2" lineMode="c" font="d">
    {PLACE}{COMMENT}<hp:script>a over b</hp:script></hp:equation></hp:container>
  <hp:textart {HEAD} text="a">{GEOMETRY}{LOOK}<hc:pt0 x="1" y="2"/><hc:pt1 x="3" y="4"/><hc:pt2 x="5" y="6"/>
    <hc:pt3 x="7" y="8"/><hp:textartPr fontName="a" fontStyle="b" fontType="c" textShape="d" lineSpacing="1"
     charSpacing="2" align="e"><hp:shadow type="a" color="b" offsetX="1" offsetY="2" alpha="3"/></hp:textartPr>
    {PLACE}{COMMENT}{CAPTION}</hp:textart>
  <hp:switch><hp:case hp:required-namespace="n"><hp:chart {OBJECT} chartIDRef="a">{PLACE}</hp:chart></hp:case>
    <hp:default><hp:ole {HEAD} objectType="a" binaryItemIDRef="b" hasMoniker="c" drawAspect="d" eqBaseLine="e">
      {GEOMETRY}<hc:extent x="1" y="2"/>{PLACE}</hp:ole></hp:default></hp:switch>{PLACE}{COMMENT}{CAPTION}</hp:container>)");
    EXPECT_EQ(rewrite<HxContainer>(group), group);
}

TEST(ShapeSchema, KnowsMembersOfAGroupThatItCannotHold) {
    // The test above reads an ole inside a switch of a group, but as a direct member it becomes an
    // UnknownElement with its name. It still takes its place among the members, so the count is
    // three, and its child x is not counted.
    const XmlDocument part("<container><rect/><ole><x/></ole><metaTag/></container>");
    const HxContainer group = read_element<HxContainer>(part.root());
    ASSERT_EQ(group.members.size(), 3u);
    EXPECT_EQ(std::get<UnknownElement>(group.members[1]).name, "ole");
}

TEST(TableSchema, KeepsEveryFieldInItsPlace) {
    // The subList of the second cell joins the two halves of the text. rowCnt is 1 although two
    // rows follow, so counts are kept as given. The empty first row and the cell without children
    // must come back too.
    const std::string table = with_blocks(R"(
<hp:tbl {OBJECT} pageBreak="a" repeatHeader="0" rowCnt="1" colCnt="2" cellSpacing="3" borderFillIDRef="4" noAdjust="5">
  {PLACE}{CAPTION}<hp:inMargin left="1" right="2" top="3" bottom="4"/>
  <hp:tr/><hp:tr><hp:tc name="a" header="1" hasMargin="2" protect="3" editable="4" dirty="5" borderFillIDRef="6"/>
    <hp:tc name="" header="0" hasMargin="0" protect="0" editable="0" dirty="0" borderFillIDRef="0">)") +
                              empty_sub_list + joined(R"(
    <hp:cellAddr colAddr="1" rowAddr="2"/><hp:cellSpan rowSpan="3" colSpan="4"/><hp:cellSz width="5" height="6"/>
    <hp:cellMargin left="1" right="2" top="3" bottom="4"/></hp:tc></hp:tr></hp:tbl>)");
    EXPECT_EQ(rewrite<HxTable>(table), table);
}

// Defaults are not all zero: a table gets pageBreak CELL and repeatHeader 1, a cellSpan 1 by 1, a
// caption the side LEFT and a gap of 850. Empty attributes differ by type, as img drops effect
// while winBrush keeps hatchStyle. This winBrush writes an absent alpha as 0, where the one of the
// header writes an empty text, so the two types are not interchangeable. With pt1 and pt2 both
// missing, the message names pt1.
TEST(ShapeSchema, FillsInWhatIsAbsent) {
    const std::string caption = R"(<hp:caption side="LEFT" fullSz="0" width="0" gap="850" lastWidth="0">)";
    const struct {
        std::string (*rewrite)(std::string_view);
        std::string xml, written;
    } cases[] = {
        {rewrite<HxTable>, "<hp:tbl/>",
         R"(<hp:tbl id="" zOrder="0" numberingType="" textWrap="" textFlow="" lock="0" dropcapstyle="" )"
         R"(pageBreak="CELL" repeatHeader="1" rowCnt="0" colCnt="0" cellSpacing="0" borderFillIDRef="0" noAdjust="0"/>)"},
        {rewrite<HxCellSpan>, "<hp:cellSpan/>", R"(<hp:cellSpan rowSpan="1" colSpan="1"/>)"},
        {rewrite<HxCaption>, "<hp:caption><hp:subList/></hp:caption>", caption + empty_sub_list + "</hp:caption>"},
        {rewrite<HxCaption>, "<hp:caption/>", "missing field `subList`"},
        {rewrite<HxDrawText>, "<hp:drawText/>", "missing field `subList`"},
        {rewrite<shape::HxImg>, R"(<hc:img effect=""/>)", R"(<hc:img binaryItemIDRef="" bright="0" contrast="0"/>)"},
        {rewrite<shape::HxWinBrush>, R"(<hc:winBrush hatchStyle=""/>)",
         R"(<hc:winBrush faceColor="" hatchColor="" hatchStyle="" alpha="0"/>)"},
        {rewrite<HxImgRect>, "<hp:imgRect><hc:pt0/><hc:pt3/></hp:imgRect>", "missing field `pt1`"},
        {rewrite<HxRenderingInfo>, "<hp:renderingInfo><hc:transMatrix/></hp:renderingInfo>",
         "missing field `scaMatrix`"},
        {rewrite<HxRunSwitch>, "<hp:switch><hp:case><hp:chart/></hp:case><hp:case/></hp:switch>",
         R"(<hp:switch><hp:case hp:required-namespace=""><hp:chart id="" zOrder="0" numberingType="" textWrap="" )"
         R"(textFlow="" lock="0" dropcapstyle="" chartIDRef=""/></hp:case></hp:switch>)"},
    };
    // The XML goes into the failure message to tell which row failed.
    for (const auto& [rewrite, xml, written] : cases) EXPECT_EQ(rewrite(xml), written) << xml;
}

TEST(ShapeSchema, ReadsMatricesThatRepeatWithinGroups) {
    // The first scaMatrix has 2 and the second 3, and the result has to be 2: later ones are
    // passed over and are no error.
    const XmlDocument part(
        R"(<renderingInfo><transMatrix/><scaMatrix e1="2"/><rotMatrix/><scaMatrix e1="3"/><rotMatrix/>
                              </renderingInfo>)");
    // Entries of a matrix are held as text, so the expected value is a string, and the geometry
    // block above can have empty ones.
    EXPECT_EQ(read_element<HxRenderingInfo>(part.root()).scaMatrix.e1, "2");
}

}  // namespace
}  // namespace quirebox
