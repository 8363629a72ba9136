// Section parts: every field comes back in its place, text keeps its blanks, real sections lose nothing unnamed.
#include <gtest/gtest.h>

#include "hwpx/schema/controls.h"
#include "hwpx/schema/section.h"
#include "hwpx/schema/section_properties.h"
#include "hwpx/schema/shapes.h"
#include "hwpx/schema/table.h"
#include "schema_check.h"

namespace quirebox {
namespace {

// Stands for {NOTE} at four places below: in a header, a footnote, an endnote and a field. The
// comparison is textual, so it has to be spelt just as the writer puts it, with all attributes in
// their order.
const std::string note = R"(<hp:subList id="a" textDirection="b" lineWrap="c" vertAlign="d" linkListIDRef="1" )"
                         R"(linkListNextIDRef="2" textWidth="3" textHeight="4" hasTextRef="5" hasNumRef="6">)"
                         R"(<hp:p id="" paraPrIDRef="0" styleIDRef="0" pageBreak="0" columnBreak="0" merged="0"/>)"
                         R"(</hp:subList>)";

// Counts are data like other fields and are not worked out from the children: masterPageCnt stays
// 7 with two master pages, and cnt stays 9 with four parameters. Empty and absent attributes are
// told apart, as the footNote keeps its empty suffixChar while the endNote has no attributes
// before or after.
TEST(SectionSchema, KeepsEveryFieldInItsPlace) {
    // Large numbers test the width of the fields: 65535, 4294967295 and 18446744073709551615 are
    // the greatest values of 16, 32 and 64 unsigned bits and must come back without wrapping. The
    // second run mixes shapes, texts and marks and ends with another text, so contents gathered by
    // kind would not match.
    const std::string section = joined(R"(
<hs:sec><hp:p id="2147483648" paraPrIDRef="1" styleIDRef="2" pageBreak="3" columnBreak="4" merged="5">
<hp:run charPrIDRef="6">
  <hp:secPr id="a" textDirection="b" spaceColumns="1" tabStop="2" tabStopVal="3" tabStopUnit="c" outlineShapeIDRef="4"
   memoShapeIDRef="5" textVerticalWidthHead="6" masterPageCnt="7">
    <hp:grid lineGrid="1" charGrid="2" wonggojiFormat="3"/>
    <hp:startNum pageStartsOn="a" page="1" pic="2" tbl="3" equation="4"/>
    <hp:visibility hideFirstHeader="1" hideFirstFooter="2" hideFirstMasterPage="3" border="a" fill="b"
     hideFirstPageNum="4" hideFirstEmptyLine="5" showLineNumber="255"/>
    <hp:lineNumberShape restartType="a" countBy="65535" distance="-1" startNumber="2"/>
    <hp:pagePr landscape="a" width="-1" height="2" gutterType="b">
      <hp:margin header="-1" footer="2" gutter="3" left="4" right="5" top="6" bottom="7"/></hp:pagePr>
    <hp:footNotePr><hp:autoNumFormat type="a" userChar="b" prefixChar="c" suffixChar="d" supscript="e"/>
      <hp:noteLine length="1" type="a" width="b" color="c"/>
      <hp:noteSpacing betweenNotes="1" belowLine="2" aboveLine="3"/><hp:numbering type="a" newNum="2"/>
      <hp:placement place="a" beneathText="1"/></hp:footNotePr>
    <hp:endNotePr><hp:numbering newNum="3"/></hp:endNotePr>
    <hp:pageBorderFill type="a" borderFillIDRef="1" textBorder="b" headerInside="2" footerInside="3" fillArea="c">
      <hp:offset left="-1" right="2" top="3" bottom="4"/></hp:pageBorderFill>
    <hp:pageBorderFill type="b" borderFillIDRef="0" textBorder="" headerInside="0" footerInside="0" fillArea=""/>
    <hp:masterPage idRef="a"/><hp:masterPage idRef="b"/></hp:secPr>
  <hp:ctrl><hp:colPr id="a" type="b" layout="c" colCount="1" sameSz="2" sameGap="-3">
    <hp:colLine type="a" width="b" color="c"/><hp:col width="-1" gap="2"/><hp:col width="3" gap="4"/></hp:colPr>
    <hp:header id="a" applyPageType="b">{NOTE}</hp:header><hp:footer id="c" applyPageType="d"/>
    <hp:pageNum pos="a" formatType="b" sideChar="c"/>
    <hp:footNote number="1" suffixChar="" instId="18446744073709551615">{NOTE}</hp:footNote>
    <hp:endNote>{NOTE}</hp:endNote><hp:bookmark name="a"/>
    <hp:indexmark><hp:firstKey>a</hp:firstKey><hp:secondKey/></hp:indexmark>
    <hp:fieldBegin id="a" type="b" name="c" editable="d" dirty="e" zorder="f" fieldid="g" metaTag="h">
      <hp:parameters cnt="9" name="a"><hp:stringParam name="b" xml:space="preserve"> c </hp:stringParam>
        <hp:stringParam name="d"/><hp:integerParam name="e">f</hp:integerParam>
        <hp:booleanParam name="g">h</hp:booleanParam></hp:parameters>{NOTE}</hp:fieldBegin>
    <hp:fieldEnd beginIDRef="a" fieldid="b"/>
    <hp:autoNum num="1" numType="a">
      <hp:autoNumFormat type="a" userChar="b" prefixChar="c" suffixChar="d" supscript="e"/></hp:autoNum>
    <hp:newNum num="1" numType="a"/>
    <hp:pageHiding hideHeader="1" hideFooter="2" hideMasterPage="3" hideBorder="4" hideFill="5" hidePageNum="6"/>
  </hp:ctrl></hp:run>
<hp:run charPrIDRef="0"><hp:container {HEAD}/><hp:t>a<hp:lineBreak/><hp:tab width="-1" leader="2" type="3"/><hp:tab/>
    <hp:fwSpace/><hp:nbSpace/><hp:titleMark ignore="true"/><hp:markpenBegin/>b<hp:markpenEnd/></hp:t>
  <hp:compose circleType="a" charSz="-1" composeType="b" charPrCnt="2" composeText="c"><hp:charPr prIDRef="3"/>
    <hp:charPr prIDRef="4294967295"/></hp:compose>
  <hp:dutmal posType="a" szRatio="1" option="2" styleIDRef="3" align="b"><hp:mainText>a</hp:mainText><hp:subText/>
  </hp:dutmal><hp:titleMark ignore="false"/><hp:switch/><hp:curve {HEAD}/><hp:polygon {HEAD}/><hp:t/></hp:run>
<hp:linesegarray><hp:lineseg textpos="1" vertpos="-1" vertsize="2" textheight="3" baseline="4" spacing="5" horzpos="6"
   horzsize="7" flags="4294967295"/><hp:lineseg textpos="0" vertpos="0" vertsize="0" textheight="0" baseline="0"
   spacing="0" horzpos="0" horzsize="0" flags="0"/></hp:linesegarray></hp:p></hs:sec>)");
    std::string full = section;
    const std::pair<std::string_view, std::string> blocks[] = {
        {"{NOTE}", note},
        {"{HEAD}", R"(id="" zOrder="0" numberingType="" textWrap="" textFlow="" lock="0" dropcapstyle="" href="" )"
                   R"(groupLevel="0" instid="")"}};
    // The search starts from the front after each replacement and ends when the name is gone, so
    // no block may contain its own name.
    for (const auto& [name, block] : blocks)
        for (std::size_t at; (at = full.find(name)) != full.npos;) full.replace(at, name.size(), block);
    EXPECT_EQ(rewrite<HxSection>(full), full);
}

// Blanks in a text are content unless they are indentation. A blank alone or between two tabs
// stays, while the line breaks and blanks around a single tab go. A comment does not cut the text,
// as a and b come back as ab, and markpenBegin is written without its color and inner text.
TEST(SectionSchema, KeepsTextAsItStands) {
    const struct {
        const char *text, *written;
    } cases[] = {
        {"<hp:t> </hp:t>", "<hp:t> </hp:t>"},
        {"<hp:t><hp:tab/> <hp:tab/></hp:t>", "<hp:t><hp:tab/> <hp:tab/></hp:t>"},
        {"<hp:t>\n  <hp:tab/>\n</hp:t>", "<hp:t><hp:tab/></hp:t>"},  // indentation
        {"<hp:t>\xEE\x80\x80 </hp:t>", "<hp:t>\xEE\x80\x80 </hp:t>"},
        {"<hp:t>a<!-- -->b<hp:markpenBegin color=\"c\">x</hp:markpenBegin></hp:t>",
         "<hp:t>ab<hp:markpenBegin/></hp:t>"},
    };
    for (const auto& [text, written] : cases) EXPECT_EQ(rewrite<HxText>(text), written);

    const XmlDocument part("<t>a<tab/> <lineBreak/><fwSpace/><nbSpace/><titleMark/>b<markpenBegin/><x>c</x></t>");
    EXPECT_EQ(plain_text(read_element<HxText>(part.root())), "a\t \n\x1F\u00A0b");
}

TEST(SectionSchema, MarksWhatARunHoldsBesides) {
    // The t inside video belongs to the unknown element, so the run has five contents: t, video,
    // the loose text with its blanks, T and secPr. Case matters in names, which makes T unknown,
    // but the prefix does not, as x:secPr is read as the first alternative.
    const XmlDocument part(R"(<run><t/><video x="1"><t/></video> loose <T/><x:secPr/></run>)");
    const HxRun run = read_element<HxRun>(part.root());
    // Ends the test when the count is wrong, since the lines below index up to 4.
    ASSERT_EQ(run.content.size(), 5u);
    EXPECT_EQ(std::get<UnknownElement>(run.content[1]).name, "video");
    EXPECT_EQ(std::get<std::string>(run.content[2]), " loose ");
    EXPECT_EQ(std::get<UnknownElement>(run.content[3]).name, "T");
    EXPECT_EQ(run.content[4].index(), 0u);
    // `source.node` points into the tree of `part`, so `part` has to outlive each use of that
    // pointer.
    EXPECT_EQ(std::get<HxText>(run.content[0]).source.node, part.root().first_child);
}

// An absent field can lead to three results. Some get a default, such as 1134, 8000 and 4000 in
// secPr; some stay absent, such as the number of a footNote; and some stop the reading with a
// message, which then stands in the column of the expected XML. For titleMark it depends on the
// type: HxTitleMark requires `ignore`, HxTextTitleMark makes it false. Of two grids in a secPr one
// is written, and blanks and unknown children of a sec are dropped.
TEST(SectionSchema, FillsInWhatIsAbsent) {
    const std::string sub_list = R"(<hp:subList id="" textDirection="" lineWrap="" vertAlign="" linkListIDRef="0" )"
                                 R"(linkListNextIDRef="0" textWidth="0" textHeight="0" hasTextRef="0" hasNumRef="0"/>)";
    const struct {
        std::string (*rewrite)(std::string_view);
        std::string xml, written;
    } cases[] = {
        {rewrite<HxSection>, "<sec> <x/></sec>", "<sec/>"},
        {rewrite<HxParagraph>, "<hp:p/>",
         R"(<hp:p id="" paraPrIDRef="0" styleIDRef="0" pageBreak="0" columnBreak="0" merged="0"/>)"},
        {rewrite<HxRun>, "<hp:run/>", R"(<hp:run charPrIDRef="0"/>)"},
        {rewrite<HxFootNote>, "<hp:endNote><hp:subList/></hp:endNote>", "<hp:endNote>" + sub_list + "</hp:endNote>"},
        {rewrite<HxFootNote>, "<hp:endNote/>", "missing field `subList`"},
        {rewrite<HxIndexMark>, "<hp:indexmark><hp:secondKey/></hp:indexmark>", "missing field `firstKey`"},
        {rewrite<HxBookmark>, "<hp:bookmark/>", "missing field `@name`"},
        {rewrite<HxTitleMark>, "<hp:titleMark/>", "missing field `@ignore`"},
        {rewrite<HxTextTitleMark>, "<hp:titleMark/>", R"(<hp:titleMark ignore="false"/>)"},
        {rewrite<HxComposeCharPr>, "<hp:charPr/>", "missing field `@prIDRef`"},
        {rewrite<HxDutmal>, "<hp:dutmal/>",
         R"(<hp:dutmal posType="" szRatio="0" option="0" styleIDRef="0" align=""><hp:mainText/><hp:subText/></hp:dutmal>)"},
        {rewrite<HxFieldBegin>, "<hp:fieldBegin/>",
         R"(<hp:fieldBegin id="" type="" name="" editable="" dirty="" zorder="" fieldid="" metaTag=""/>)"},
        {rewrite<HxSecPr>, "<hp:secPr><hp:grid/><hp:grid/></hp:secPr>",
         R"(<hp:secPr id="" textDirection="" spaceColumns="1134" tabStop="8000" tabStopVal="4000" tabStopUnit="HWPUNIT" )"
         R"(outlineShapeIDRef="1" memoShapeIDRef="0" textVerticalWidthHead="0" masterPageCnt="0">)"
         R"(<hp:grid lineGrid="0" charGrid="0" wonggojiFormat="0"/></hp:secPr>)"},
        {rewrite<HxMasterPage>, R"(<masterPage type="EVEN"/>)",
         R"(<masterPage id="" type="EVEN" pageNumber="0" pageDuplicate="0" pageFront="0"/>)"},
        {rewrite<HxNoteNumberingPolicy>, "<hp:numbering/>", R"(<hp:numbering newNum="1"/>)"},
    };
    for (const auto& [rewrite, xml, written] : cases) EXPECT_EQ(rewrite(xml), written) << xml;
}

TEST(SectionSchema, HoldsRealSections) {
    // The name is a prefix, so each part of a package that begins like this is read. A part that
    // loses an hp:checkBtn is not compared after the second reading, since the unknown element is
    // gone by then. HxRenderingInfo holds one scaMatrix and one rotMatrix, so the repeated ones of
    // a group count as lost.
    expect_samples_kept<HxSection>(
        "Contents/section",
        {"hp:pic/hp:effects", "hp:renderingInfo/hc:rotMatrix", "hp:renderingInfo/hc:scaMatrix", "hp:run/hp:checkBtn",
         "hp:tbl@hasOldAddrInfo", "hp:tbl@invalidFormulas", "hp:tbl@sizeAuto"});
}

}  // namespace
}  // namespace quirebox
