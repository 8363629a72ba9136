/*
 * Checks that the structures of the header part read and write XML without loss. The first three
 * tests go through `rewrite`, which reads a text into the structure given as template argument and
 * returns either the XML written from it or the message of the error, so results and refusals are
 * both compared as text. They cover a complete header, absent fields with a default, and absent
 * fields that are refused. The last test runs over the sample documents and is skipped when there
 * are none.
 */
#include "hwpx/schema/header.h"

#include <gtest/gtest.h>

#include "schema_check.h"

namespace quirebox {
namespace {

// Comparing texts checks the order of attributes and children as well as their values, so a field
// moved within a structure shows up here. Elements of the same form carry different values: ratio,
// spacing, relSz and offset are told apart by hangul values of -1, 2, 3 and 4.
TEST(HeaderSchema, KeepsEveryFieldInItsPlace) {
    // `joined` drops each line break with the blanks after it and puts one blank back only before
    // a letter. `armStyle` on a new line thus stays apart from the attribute before it, while a
    // tag that starts a line follows directly.
    const std::string head = joined(R"(
<hh:head version="1.4" secCnt="2">
  <hh:beginNum page="3" footnote="4" endnote="5" pic="6" tbl="7" equation="8"/>
  <hh:refList>
    <hh:fontfaces itemCnt="1"><hh:fontface lang="HANGUL" fontCnt="2">
      <hh:font id="0" face="a" type="TTF" isEmbedded="1">
        <hh:typeInfo familyType="b" weight="1" proportion="2" contrast="3" strokeVariation="4"
         armStyle="5" letterform="6" midline="7" xHeight="8"/></hh:font>
      <hh:font id="1" face="" type="" isEmbedded="0"/></hh:fontface></hh:fontfaces>
    <hh:borderFills itemCnt="1">
      <hh:borderFill id="1" threeD="2" shadow="3" centerLine="a" breakCellSeparateLine="4">
        <hh:slash type="b" Crooked="c" isCounter="d"/><hh:backSlash type="e" Crooked="f" isCounter="g"/>
        <hh:leftBorder type="h" width="0.1 mm" color="i"/><hh:rightBorder type="j" width="k" color="l"/>
        <hh:topBorder type="m" width="n" color="o"/><hh:bottomBorder type="p" width="q" color="r"/>
        <hh:diagonal type="s" width="t" color="u"/>
        <hc:fillBrush><hc:winBrush faceColor="a" hatchColor="b" hatchStyle="c" alpha="0.5"/>
          <hc:gradation type="a" angle="-1" centerX="2" centerY="3" step="4" colorNum="5" stepCenter="6" alpha="7">
            <hc:color value="a"/><hc:color value="b"/></hc:gradation>
          <hc:imgBrush mode="TILE"><hc:img binaryItemIDRef="a" bright="-1" contrast="2" effect="b" alpha="3"/>
          </hc:imgBrush></hc:fillBrush></hh:borderFill></hh:borderFills>
    <hh:charProperties itemCnt="1">
      <hh:charPr id="1" height="2" textColor="a" shadeColor="b" useFontSpace="3" useKerning="4" symMark="c"
       borderFillIDRef="5">
        <hh:fontRef hangul="1" latin="2" hanja="3" japanese="4" other="5" symbol="6" user="7"/>
        <hh:ratio hangul="-1" latin="2" hanja="3" japanese="4" other="5" symbol="6" user="7"/>
        <hh:spacing hangul="2" latin="2" hanja="3" japanese="4" other="5" symbol="6" user="7"/>
        <hh:relSz hangul="3" latin="2" hanja="3" japanese="4" other="5" symbol="6" user="7"/>
        <hh:offset hangul="4" latin="2" hanja="3" japanese="4" other="5" symbol="6" user="7"/>
        <hh:italic/><hh:bold/><hh:underline type="a" shape="b" color="c"/><hh:strikeout shape="d" color="e"/>
        <hh:outline type="f"/><hh:shadow type="g" color="h" offsetX="-1" offsetY="-2"/>
        <hh:emboss/><hh:engrave/><hh:supscript/><hh:subscript/></hh:charPr></hh:charProperties>
    <hh:tabProperties itemCnt="1">
      <hh:tabPr id="1" autoTabLeft="2" autoTabRight="3"><hh:tabItem pos="4" type="a" leader="b" unit="c"/>
        <hp:switch><hp:case hp:required-namespace="n"><hh:tabItem pos="5" type="" leader=""/></hp:case>
          <hp:default><hh:tabItem pos="6" type="" leader=""/></hp:default></hp:switch></hh:tabPr>
    </hh:tabProperties>
    <hh:numberings itemCnt="1"><hh:numbering id="1" start="2">
      <hh:paraHead start="3" level="4" align="a" useInstWidth="5" autoIndent="6" widthAdjust="7" textOffsetType="b"
       textOffset="8" numFormat="c" charPrIDRef="9" checkable="10">^1.</hh:paraHead></hh:numbering></hh:numberings>
    <hh:bullets itemCnt="1"><hh:bullet id="1" char="a" checkedChar="" useImage="2">
      <hh:paraHead level="1" align="a" useInstWidth="2" autoIndent="3" widthAdjust="4" textOffsetType="b"
       textOffset="5" numFormat="c" charPrIDRef="6" checkable="7"/></hh:bullet></hh:bullets>
    <hh:paraProperties itemCnt="1">
      <hh:paraPr id="1" tabPrIDRef="2" condense="3" fontLineHeight="4" snapToGrid="0" suppressLineNumbers="5"
       checked="6">
        <hh:align horizontal="a" vertical="b"/><hh:heading type="a" idRef="1" level="2"/>
        <hh:breakSetting breakLatinWord="a" breakNonLatinWord="b" widowOrphan="1" keepWithNext="2" keepLines="3"
         pageBreakBefore="4" lineWrap="c"/>
        <hh:autoSpacing eAsianEng="1" eAsianNum="2"/>
        <hp:switch><hp:case hp:required-namespace="n"><hh:heading type="b" idRef="3" level="7"/></hp:case>
          <hp:default><hh:heading type="NONE" idRef="0" level="0"/></hp:default></hp:switch>
        <hp:switch><hp:case hp:required-namespace="n"><hh:lineSpacing type="a" value="1" unit="b"/></hp:case>
          <hp:default><hh:margin><hc:intent value="-1" unit="a"/><hc:left value="2" unit="b"/>
            <hc:right value="3" unit="c"/><hc:prev value="4" unit="d"/><hc:next value="5" unit="e"/></hh:margin>
          </hp:default></hp:switch>
        <hh:margin><hc:left value="6" unit=""/></hh:margin><hh:lineSpacing type="a" value="130" unit="b"/>
        <hh:border borderFillIDRef="1" offsetLeft="-2" offsetRight="3" offsetTop="4" offsetBottom="5" connect="6"
         ignoreMargin="7"/></hh:paraPr></hh:paraProperties>
    <hh:styles itemCnt="1">
      <hh:style id="1" type="a" name="b" engName="c" paraPrIDRef="2" charPrIDRef="3" nextStyleIDRef="4" langID="5"
       lockForm="6"/></hh:styles></hh:refList></hh:head>)");
    EXPECT_EQ(rewrite<HxHead>(head), head);
}

// A field left out is either written with its default or left out again, and the cases pin down
// which. `page="0"` stays 0 although the other numbers of beginNum default to 1, so a given zero
// is not taken for an absent one. `snapToGrid` of a paraPr and `unit` of a tabItem stay absent. In
// the switches the attribute is read without its prefix and written with it, and the bare second
// case does not come back.
TEST(HeaderSchema, FillsInWhatIsAbsent) {
    // Each `rewrite<T>` has the same signature whatever T is, so a function pointer lets one table
    // hold cases for different structures.
    const struct {
        std::string (*rewrite)(std::string_view);
        const char *xml, *written;
    } cases[] = {
        {rewrite<HxHead>, "<hh:head/>", R"(<hh:head version="" secCnt="0"/>)"},
        {rewrite<HxBeginNum>, R"(<hh:beginNum page="0"/>)",
         R"(<hh:beginNum page="0" footnote="1" endnote="1" pic="1" tbl="1" equation="1"/>)"},
        {rewrite<HxTabItem>, R"(<hh:tabItem pos="1"/>)", R"(<hh:tabItem pos="1" type="" leader=""/>)"},
        {rewrite<HxBullet>, R"(<hh:bullet id="1"/>)", R"(<hh:bullet id="1" char="" useImage="0"/>)"},
        {rewrite<HxParaPr>, R"(<hh:paraPr id="3"/>)",
         R"(<hh:paraPr id="3" tabPrIDRef="0" condense="0" fontLineHeight="0" suppressLineNumbers="0" checked="0"/>)"},
        {rewrite<HxBreakSetting>, "<hh:breakSetting/>",
         R"(<hh:breakSetting breakLatinWord="" breakNonLatinWord="" widowOrphan="0" keepWithNext="0" keepLines="0" )"
         R"(pageBreakBefore="0"/>)"},
        {rewrite<header::HxWinBrush>, "<hc:winBrush/>", R"(<hc:winBrush faceColor="" hatchColor="" alpha=""/>)"},
        {rewrite<HxSwitch>, R"(<hp:switch><hp:case required-namespace="a"/><hp:case/></hp:switch>)",
         R"(<hp:switch><hp:case hp:required-namespace="a"/></hp:switch>)"},
        {rewrite<HxTabSwitch>, R"(<hp:switch><hp:case required-namespace="a"/><hp:case/></hp:switch>)",
         R"(<hp:switch><hp:case hp:required-namespace="a"/></hp:switch>)"},
    };
    // The bound name `rewrite` hides the template inside the loop, so this calls the function of
    // the row.
    for (const auto& [rewrite, xml, written] : cases) EXPECT_EQ(rewrite(xml), written) << xml;
}

// The root can be called x because reading does not depend on its name. The message names one
// missing field, with an @ for an attribute and without it for a child element.
TEST(HeaderSchema, RefusesDefinitionsWithoutIdentity) {
    const struct {
        std::string (*rewrite)(std::string_view);
        const char* missing;
    } cases[] = {
        {rewrite<HxFont>, "@id"},      {rewrite<HxBorderFill>, "@id"},
        {rewrite<HxCharPr>, "@id"},    {rewrite<HxTabPr>, "@id"},
        {rewrite<HxNumbering>, "@id"}, {rewrite<HxBullet>, "@id"},
        {rewrite<HxParaPr>, "@id"},    {rewrite<HxStyle>, "@id"},
        {rewrite<HxTabItem>, "@pos"},  {rewrite<HxBorderFills>, "@itemCnt"},
    };
    for (const auto& [rewrite, missing] : cases)
        EXPECT_EQ(rewrite("<x/>"), "missing field `" + std::string(missing) + "`");
    // The id is given so that reading gets as far as the children. The borders present have no
    // attributes, which is no error; bottomBorder is absent as well, but the message names
    // topBorder.
    EXPECT_EQ(rewrite<HxBorderFill>(R"(<x id="1"><slash/><backSlash/><leftBorder/><rightBorder/></x>)"),
              "missing field `topBorder`");
}

TEST(HeaderSchema, HoldsRealHeaders) {
    // An entry with a slash is a child that the written XML lacks, one with an @ an attribute that
    // is lost or has another value. A lost child is reported once at its parent, and its contents
    // are not looked at. The list only permits: a loss outside it fails, while an entry that no
    // document needs has no effect. The structure writes `Crooked`, as in the first test, so
    // `isCrooked` counts as lost.
    expect_samples_kept<HxHead>("Contents/header.xml",
                                {"hh:font/hh:substFont", "hh:head/hh:compatibleDocument", "hh:head/hh:docOption",
                                 "hh:head/hh:trackchageConfig", "hh:paraPr@textDir", "hh:refList/hh:memoProperties",
                                 "hh:head/hh:metaTag", "hh:slash@isCrooked", "hh:backSlash@isCrooked"});
}

}  // namespace
}  // namespace quirebox
