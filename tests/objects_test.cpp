/*
 * Takes shapes, pictures, equations, text art and groups from the model to their XML elements and
 * back. Round trips start from objects with numbered values and compare the whole result. Other
 * tests go one way only: XML through `json_of_run` or `decoded_run`, objects through `element_of`,
 * and mostly look for a piece of the text that comes out. An error comes back as its message, so a
 * refusal is compared like any other result. The samples go from element to model to element, and
 * what is lost on the way must be on a list.
 */
#include <cmath>

#include "core/error.h"
#include "hwpx/mapping/words/object.h"
#include "object_check.h"
#include "settled_values.h"

namespace quirebox {
namespace {

/// Members have no place but an offset, and no wrapping of their own.
template <class Kind>
Control member(unsigned first) {
    // Needs a kind for which `settled` sets a placement, since that is dereferenced next.
    Kind shape = settled<Kind>(first);
    const ObjectPlacement& all = *shape.placement;
    // The new placement is complete before it is assigned, so `all` may refer to the old one while
    // it is built. An equation keeps the placement it was given.
    if constexpr (!std::same_as<Kind, control::Equation>)
        shape.placement = ObjectPlacement{.text_wrap = all.text_wrap,
                                          .text_flow = all.text_flow,
                                          .vert_offset = all.vert_offset,
                                          .horz_offset = all.horz_offset};
    return shape;
}

// The members stand in the order of the kinds, on which the callers rely when they pick or insert
// one by its position.
template <class... Kinds>
std::vector<Control> members(unsigned first) {
    return {member<Kinds>(first)...};
}

// Flags and enumerations depend on the start, so a single one would try only one value of each.
TEST(Objects, ComeBackWithEverythingSet) {
    for (unsigned first = 0; first < 24; ++first) {
        SCOPED_TRACE(first);
        expect_reread(settled<Image>(first));
        expect_reread(settled<control::TextBox>(first));
        expect_reread(settled<control::Line>(first));
        expect_reread(settled<control::Ellipse>(first));
        expect_reread(settled<control::Rect>(first));
        expect_reread(settled<control::Polygon>(first));
        expect_reread(settled<control::Equation>(first));
        expect_reread(settled<control::Arc>(first));
        expect_reread(settled<control::Curve>(first));
        expect_reread(settled<control::ConnectLine>(first));
        expect_reread(settled<control::TextArt>(first));
    }
}

// The braces evaluate from left to right, so width, height, placement and number take their values
// in this order from the same counter.
control::Group group_of(std::vector<Control> children, unsigned first) {
    NumberedValues values(first);
    return {std::move(children), values.make<HwpUnit>(), values.make<HwpUnit>(), values.make<ObjectPlacement>(),
            values.make<ObjectId>()};
}

TEST(Objects, ComeBackFromGroupsInTheirOrder) {
    for (unsigned first = 0; first < 24; ++first) {
        SCOPED_TRACE(first);
        auto inner = group_of(members<control::Rect, control::Line>(first), first);
        // The inner group is a member as well and may have no more of a place than the others. Its
        // first child is the rectangle, whose placement `member` has already reduced.
        inner.placement = std::get<control::Rect>(inner.children[0]).placement;
        auto children =
            members<control::Ellipse, control::Rect, control::TextArt, control::Line, control::TextBox,
                    control::Equation, control::Arc, control::Polygon, control::Curve, control::ConnectLine>(first);
        // Puts the group between the text art and the line, so that an order sorted by kind would
        // show.
        children.insert(children.begin() + 3, inner);
        // Starts 100 further on, so that the size of the outer group differs from that of the
        // inner one.
        expect_reread(group_of(std::move(children), first + 100));
    }
}

// ---- What real documents and other programs write

TEST(Objects, AreReadAsTheyShow) {
    // An outline of no width and no style that still names an arrow head. A line shows the head,
    // in medium size because SMALL_LARGE is not kept, and has no fill colour. For a rectangle the
    // missing filling must read like the explicit "none", as 4294967295.
    const std::string outline = R"(<hp:lineShape width="0" style="NONE" headStyle="ARROW" headSz="SMALL_LARGE"/>)";
    // The first line was drawn as 100 by 100 and shows as 62918 by 30, so its end (100, 50)
    // becomes 100 × 629.18 = 62918 and 50 × 0.3 = 15. The curve is only doubled in width: x goes
    // from 1, 3, 5 to 2, 6, 10 and y stays. Its second segment names no type and is read as a
    // curve.
    const struct {
        std::string xml, json;
    } cases[] = {
        // Points are in the units in which the drawing was first made.
        {R"(<hp:line><hp:orgSz width="100" height="100"/><hc:endPt x="100" y="50"/><hp:sz width="62918" height="30"/></hp:line>)",
         R"("end":{"x":62918,"y":15},"width":62918,"height":30)"},
        {R"(<hp:curve><hp:orgSz width="10" height="10"/><hp:sz width="20" height="10"/>
            <hp:seg type="LINE" x1="1" y1="2" x2="3" y2="4"/><hp:seg x1="3" y1="4" x2="5" y2="6"/></hp:curve>)",
         R"("points":[{"x":2,"y":2},{"x":6,"y":4},{"x":10,"y":6}],"segment_types":["Line","Curve"])"},
        {R"(<hp:connectLine><hp:controlPoints><hp:point x="1"/><hp:point x="2"/></hp:controlPoints></hp:connectLine>)",
         R"("control_points":[])"},
        // What lies behind a box without filling must go on showing.
        {"<hp:rect>" + outline + R"(<hc:fillBrush><hc:winBrush faceColor="none"/></hc:fillBrush></hp:rect>)",
         R"("fill_color":4294967295,"line_width":0,"line_style":"None")"},
        {"<hp:rect>" + outline + "</hp:rect>", R"("fill_color":4294967295)"},
        {"<hp:line>" + outline + "</hp:line>", R"("fill_color":null)"},
        {"<hp:line>" + outline + "</hp:line>",
         R"("head_arrow":{"arrow_type":"Normal","size":"Medium","filled":false})"},
        {R"(<hp:rect><hp:lineShape headStyle="NORMAL"/></hp:rect>)", R"("head_arrow":null)"},
        {R"(<hp:rect><hp:flip/><hp:pos treatAsChar="1"/></hp:rect>)",
         R"({"Control":{"Rect":{"width":0,"height":0,"caption":null,"style":null}}})"},
        {R"(<hp:rect zOrder="3"><hp:pos treatAsChar="1" horzAlign="CENTER"/></hp:rect>)",
         R"("height":0,"caption":null)"},
        {R"(<hp:textart textWrap="SQUARE"><hp:pos flowWithText="1" horzRelTo="COLUMN"/></hp:textart>)",
         R"("height":0,"fill_color":null)"},
        // A side of 0 says nothing, unless the object can be flat.
        {R"(<hp:rect><hp:orgSz width="7" height="8"/><hp:curSz width="9"/></hp:rect>)", R"("width":7,"height":8)"},
        {R"(<hp:pic><hp:curSz width="7" height="8"/><hc:img binaryItemIDRef="item"/><hp:sz width="9"/></hp:pic>)",
         R"("width":7,"height":8)"},
        {R"(<hp:line><hp:orgSz width="7" height="8"/><hp:sz width="9"/></hp:line>)", R"("width":9,"height":0)"},
        // What nobody asks for may be anything.
        {R"(<hp:container zOrder="-1" lock="true"><hp:rect/></hp:container>)", "Group"},
        {R"(<hp:pic><hc:img binaryItemIDRef="item"/><hp:shapeComment>a<hp:lineBreak/>b</hp:shapeComment></hp:pic>)",
         "Image"},
        {R"(<hp:switch><hp:default><hp:ole groupLevel="x"/></hp:default></hp:switch><hp:rect/>)", "Rect"},
        {R"(<hp:rect><hp:sz width="9" height="9"/><hp:caption width="9"><hp:subList/></hp:caption></hp:rect>)",
         R"("side":"Left","width":9)"},
        {R"(<hp:rect textWrap="WAVE"><hp:pos treatAsChar="1"/></hp:rect>)", R"("text_wrap":{"Other":"WAVE"})"},
        {R"(<hp:rect><hp:caption side="?" gap="200000000"><hp:subList/></hp:caption></hp:rect>)",
         R"("caption":{"side":"Left","width":null,"gap":850,"paragraphs":[]})"},
        {R"(<hp:pic><hp:curSz width="1000" height="500"/><hc:img binaryItemIDRef="item"/><hp:sz/></hp:pic>)",
         R"({"Image":{"path":"BinData/file.png","width":1000,"height":500,"format":"Png","caption":null}})"},
        {R"(<hp:pic><hc:img binaryItemIDRef="A.JPG"/></hp:pic>)",
         R"("path":"BinData/A.JPG","width":0,"height":0,"format":"Jpeg")"},
        {R"(<hp:pic><hc:img binaryItemIDRef="scan.tif"/></hp:pic>)", R"("format":{"Unknown":"scan.tif"})"},
        {R"(<hp:equation textColor="?" font=" &#7; E&#1;qn "/>)", R"("text_color":0,"font":"Eqn")"},
        {"<hp:textart text=\"a\u240D\u240Ab&#10;c\"/>",
         R"("text":"a\r\nb\r\nc","shape":"RECTANGLE","font_name":"","font_style":"","align":"LEFT")"},
    };
    // Only a part of the JSON is looked for, so each row says one thing and leaves the other
    // fields open.
    for (const auto& [xml, json] : cases) EXPECT_PRED2(holds, json_of_run(xml), json) << xml;
    // A picture that names no file gives no object at all, not an empty one.
    EXPECT_EQ(json_of_run("<hp:pic><hc:img/></hp:pic>"), "");
}

// ---- Groups

/// A group that was drawn as 100 by 100, with these members.
std::string group_xml(std::string_view place, std::string_view members) {
    // The place comes after the members. Since the group was drawn as 100 by 100, a size given
    // there reads as a percentage: a width of 200 doubles the members.
    return R"(<hp:container><hp:orgSz width="100" height="100"/>)" + std::string(members) + std::string(place) +
           "</hp:container>";
}

// The outer group grows from 100 by 100 to 200 by 300, the inner one has no size and changes
// nothing. The line is thus scaled by 2 across and by 3 down: its end (50, 40) becomes (100, 120),
// and its offset (10, 20) becomes 20 across and 60 down.
TEST(Groups, ResizeTheirMembers) {
    const std::string line = R"(<hp:line><hp:offset x="10" y="20"/><hp:orgSz width="50" height="40"/>
        <hp:curSz/><hc:endPt x="50" y="40"/></hp:line>)";
    const std::string text = json_of_run(group_xml(R"(<hp:sz width="200" height="300"/>)", group_xml("", line)));
    EXPECT_PRED2(holds, text, R"("end":{"x":100,"y":120},"width":100,"height":120)");
    EXPECT_PRED2(holds, text, R"("vert_offset":60,"horz_offset":20)");
}

// The second scale counts as well as the first. It triples the width, so the end at 100 comes to
// 300, and its e5 of 0 flattens the height to 0 although `curSz` says 50. The `curSz` width of 0
// does not flatten the line. The place halves the group's height, and the expected offsets agree
// with 10 + 5 = 15 across and (40 + 8) × 0.5 = 24 down.
TEST(Groups, PlaceTheirMembersByAllTheirScales) {
    const auto drawn = [](const std::string& scales) {
        return R"(<hp:orgSz width="100" height="100"/><hp:curSz width="0" height="50"/><hp:renderingInfo>
                  <hc:transMatrix e3="10" e6="40"/><hc:scaMatrix e1="1" e5="0.5" e6="-20"/><hc:rotMatrix/>)" +
               scales + "</hp:renderingInfo>";
    };
    const std::string line = "<hp:line>" + drawn(R"(<hc:scaMatrix e1="3" e3="5" e5="0" e6="8"/>)") +
                             R"(<hc:endPt x="100" y="100"/></hp:line>)";
    const std::string place = R"(<hp:sz width="100" height="50"/>)";
    const std::string text = json_of_run(group_xml(place, line));
    EXPECT_PRED2(holds, text, R"("end":{"x":300,"y":0},"width":300,"height":0)");
    EXPECT_PRED2(holds, text, R"("vert_offset":24,"horz_offset":15)");

    // The inner group has the same translation of 10 and 40 as the line in it. Measured from that
    // group only the shift of the second scale is left: 5 across and 8 × 0.5 = 4 down.
    const std::string inner = "<hp:container>" + drawn("<hc:scaMatrix/>") + line + "</hp:container>";
    EXPECT_PRED2(holds, json_of_run(group_xml(place, inner)), R"("vert_offset":4,"horz_offset":5)");
}

// A picture is taken out of its group and becomes an object of the page, so the place of the group
// has to go into its own.
TEST(Groups, LeaveTheirPicturesOnThePage) {
    const std::string picture = R"(<hp:pic><hp:offset x="10" y="20"/><hp:orgSz width="30" height="40"/>
        <hc:img binaryItemIDRef="item"/></hp:pic>)";
    // The picture is 30 by 40 at (10, 20) in a group of 100 by 100. From the top left the offsets
    // add up: 1000 + 20 and 2000 + 10. From the bottom, the room below the picture counts: 100 -
    // 20 - 40 = 40, hence 1040. From the centre, the middles are compared: 10 + 15 = 25 against
    // 50, hence -25.
    const struct {
        std::string place, members;
        int vert, horz;
        bool treat_as_char;
    } cases[] = {
        {R"(<hp:pos treatAsChar="0" vertOffset="1000" horzOffset="2000"/>)", picture, 1020, 2010, false},
        {R"(<hp:pos treatAsChar="0" vertOffset="1000" horzOffset="2000"/>)", group_xml("", picture), 1020, 2010, false},
        // From the bottom of the page and from its centre.
        {R"(<hp:pos vertAlign="BOTTOM" horzAlign="CENTER" vertOffset="1000"/>)", picture, 1040, -25, false},
        // Beside other members the picture cannot stand in the line as well.
        {R"(<hp:pos treatAsChar="1"/>)", "<hp:rect/>" + picture, 20, 10, false},
        {R"(<hp:pos treatAsChar="1"/>)", picture, 20, 10, true},
    };
    for (const auto& [place, members, vert, horz, treat_as_char] : cases) {
        Surroundings surroundings;
        const RunContents contents = decoded_run(group_xml(place, members), surroundings);
        // The picture comes first even where the rectangle stood before it in the group.
        const Image& image = *std::get<Box<Image>>(contents.at(0));
        EXPECT_EQ(image.placement->vert_offset, HwpUnit(vert)) << place;
        EXPECT_EQ(image.placement->horz_offset, HwpUnit(horz)) << place;
        EXPECT_EQ(image.placement->treat_as_char, treat_as_char) << place;
        // With a rectangle the group remains beside the picture. A group that held nothing but the
        // picture leaves no empty group behind.
        EXPECT_EQ(contents.size(), members.starts_with("<hp:rect/>") ? 2u : 1u);
    }
}

// Builds the deepest nesting that is allowed, as XML and as an object, and then adds one group to
// each. Both directions must refuse it with the same message.
TEST(Groups, AreRefusedWhenNestedTooDeep) {
    const std::string message = "Invalid HWPX structure: group nesting depth 32 exceeds limit of 32";
    std::string xml = "<hp:rect/>";
    // This is already one group around a rectangle, so the 31 turns make 32. The XML starts from
    // the bare rectangle and gets its 32nd group after the loop.
    control::Group group{.children = {control::Rect{}}};
    for (int i = 1; i < 32; ++i) {
        xml = "<hp:container>" + xml + "</hp:container>";
        group = {.children = {std::move(group)}};
    }
    xml = "<hp:container>" + xml + "</hp:container>";
    EXPECT_PRED2(holds, json_of_run(xml), "Rect");
    EXPECT_PRED2(holds, element_of(group), "<hp:rect");
    // The depth counts from 0, so the 33rd group is the one at depth 32.
    EXPECT_EQ(json_of_run("<hp:container>" + xml + "</hp:container>"), message);
    EXPECT_EQ(element_of(control::Group{.children = {std::move(group)}}), message);
}

// These objects have no field for a caption or an inner text. Words found there go into a text box
// beside the object, so that they are not lost.
TEST(Objects, KeepTheWordsTheyHaveNoPlaceFor) {
    const std::string text = "<hp:subList><hp:p><hp:run><hp:t>words</hp:t></hp:run></hp:p></hp:subList>";
    const std::string caption = "<hp:caption>" + text + "</hp:caption>",
                      inside = "<hp:drawText>" + text + "</hp:drawText>";
    const std::string objects[] = {
        "<hp:container><hp:rect/>" + caption + "</hp:container>",
        "<hp:equation>" + caption + "</hp:equation>",
        "<hp:textart>" + caption + "</hp:textart>",
        "<hp:ellipse hasArcPr=\"1\">" + inside + "</hp:ellipse>",
        "<hp:curve>" + inside + "</hp:curve>",
    };
    // Takes a copy of each, because the words are cut out of it for the second half.
    for (std::string xml : objects) {
        EXPECT_PRED2(holds, json_of_run(xml), R"({"TextBox":{"paragraphs":[{"runs":[{"content":{"Text":"words"})")
            << xml;
        // Without words there is nothing to keep: the object stays alone, and no warning is given
        // for the empty text.
        xml.replace(xml.find("words"), 5, "");
        Surroundings surroundings;
        EXPECT_EQ(decoded_run(xml, surroundings).size(), 1u) << xml;
        EXPECT_TRUE(surroundings.warnings.empty()) << xml;
    }
}

// Each case must give exactly one warning. The `metaTag` in the first is passed over silently, and
// a switch without a usable choice is named itself, not the object inside it.
TEST(Objects, NameWhatTheyHaveNoPlaceFor) {
    const std::pair<std::string, std::string> cases[] = {
        {"<hp:container><hp:rect/><hp:ole/><hp:metaTag/></hp:container>", "hp:ole"},
        {"<hp:rect><hc:fillBrush><hc:imgBrush/></hc:fillBrush></hp:rect>", "hc:imgBrush"},
        {"<hp:switch><hp:case/><hp:default><hp:ole/></hp:default></hp:switch>", "hp:switch"},
        {"<hp:pic/>", "hp:pic"},
    };
    for (const auto& [xml, element] : cases) {
        Surroundings surroundings;
        decoded_run(xml, surroundings);
        // Stops the test here if there is no warning, because the next line reads the first one.
        ASSERT_EQ(surroundings.warnings.size(), 1u) << xml;
        EXPECT_EQ(std::get<ContentLeftOut>(surroundings.warnings[0]).content, element);
    }
}

// ---- What is written

TEST(Objects, AreWrittenAsTheWordProcessorTakesThem) {
    // The rectangle is 200 by 100, so it turns about (100, 50). At 90 degrees the sine is 1 and
    // the cosine 0, and the matrix has to bring the centre back to its place: 100 + 50 = 150
    // across and 50 - 100 = -50 down. The angle is written as a whole number of degrees from 0 up:
    // -90 becomes 270, -0.3 becomes 0 and not 360, and NaN becomes 0 too.
    const auto turned = [](std::optional<float> rotation, std::optional<Flip> flip) {
        return element_of(control::Rect{200, 100, {}, {}, ShapeStyle{.rotation = rotation, .flip = flip}});
    };
    // A line without a style is written without any filling, so the shadow follows its outline
    // directly. With a style that says `no_color`, the filling is written as "none".
    const control::Line bare_line{.width = 5};
    control::Line filled_line = bare_line;
    filled_line.style = ShapeStyle{.fill_color = no_color};
    // The scales come from a width and height of 14173: 14173 / 14173 = 1 and 7086 / 14173 =
    // 0.499965. Both kinds of line break in the text are written as the same pair of visible
    // signs.
    const control::TextArt art{.text = "a\nb\r\nc", .width = 14173, .height = 7086};
    // A path that is listed here gets its listed name. For one that is not, the file name without
    // its last extension is used, so "a.b.png" becomes "a.b".
    const EncodeContext manifest{.picture_ids = {{"BinData/a.jpg", "a.jpg"}}};
    // For the picture turned by 90 degrees, `curSz` has the sides swapped, 200 by 100, while `sz`
    // keeps the width of 100.
    const std::pair<std::string, std::string> cases[] = {
        {element_of(control::Rect{}), R"(<hc:winBrush faceColor="#FFFFFF" hatchColor="#000000" alpha="0"/>)"},
        {element_of(bare_line), R"(alpha="0"/><hp:shadow)"},
        {element_of(filled_line), R"(faceColor="none")"},
        {turned(-90, {}), R"(<hp:rotationInfo angle="270" centerX="100" centerY="50" rotateimage="1"/>)"},
        {turned(90, {}), R"(e1="0.000000" e2="-1.000000" e3="150.000000" e4="1.000000" e5="0.000000" e6="-50.000000")"},
        {turned(NAN, {}), R"(<hp:rotationInfo angle="0")"},
        {turned(-0.3F, {}), R"(<hp:rotationInfo angle="0")"},
        {turned(30, Flip::Horizontal), R"(<hc:rotMatrix e1="-1" e2="0" e3="200" e4="0" e5="1" e6="0"/>)"},
        {element_of(control::Line{.style = ShapeStyle{.head_arrow = ArrowStyle{ArrowType::Oval}}}),
         R"(headStyle="EMPTY_CIRCLE" tailStyle="NORMAL" headfill="0")"},
        {element_of(art), R"(textWrap="SQUARE")"},
        {element_of(art), R"(<hp:pos treatAsChar="0" affectLSpacing="0" flowWithText="1")"},
        {element_of(art), "text=\"a\u240D\u240Ab\u240D\u240Ac\""},
        {element_of(art), R"(<hc:scaMatrix e1="1.000000" e2="0" e3="0" e4="0" e5="0.499965" e6="0"/>)"},
        {element_of(Image{.path = "BinData/a.jpg"}, manifest), R"(binaryItemIDRef="a.jpg")"},
        {element_of(Image{.path = "BinData/a.b.png"}, manifest), R"(binaryItemIDRef="a.b")"},
        {element_of(Image{.width = 100, .height = 200, .rotation = 90}), R"(<hp:curSz width="200" height="100"/>)"},
        {element_of(Image{.width = 100, .height = 200, .rotation = 90}), R"(<hp:sz width="100")"},
        {element_of(control::Group{.children = {control::Hyperlink{}}}), "a group cannot hold a Hyperlink"},
    };
    for (const auto& [xml, part] : cases) EXPECT_PRED2(holds, xml, part);
}

// Small letters are accepted. For an unknown word the message lists the valid ones, so a new line
// style changes the expected text as well.
TEST(Objects, HaveLineStylesThatSayWhichThereAre) {
    EXPECT_EQ(parse_spelling<LineStyle>("dash_dot"), LineStyle::DashDot);
    try {
        parse_spelling<LineStyle>("WAVE");
        // Reached only if the unknown word was accepted.
        FAIL();
    } catch (const CoreError& error) {
        EXPECT_STREQ(error.what(),
                     "Invalid document structure in LineStyle: unknown line style 'WAVE', valid: SOLID, DASH, DOT, "
                     "DASH_DOT, DASH_DOT_DOT, NONE");
    }
}

// The box lies in two groups and must be written with its offset and drawn size, but with a
// current size of 0 and without a size element.
TEST(Groups, HoldMembersWithoutSizeAndPlace) {
    const ObjectPlacement place{.vert_offset = 20, .horz_offset = 10};
    control::TextBox box{.width = 7, .height = 8, .placement = place};
    // The table inside the box is no member of the group, although it lies within one, and so has
    // to keep its size.
    box.paragraphs.emplace_back().runs.emplace_back().content = Box<Table>(Table{.width = 5});
    const control::Group inner{.children = {box}, .placement = place};
    const std::string xml = element_of(control::Group{.children = {inner}});
    // Begins at the box, because the groups around it have elements of the same names that could
    // match first.
    const std::string_view member = std::string_view(xml).substr(xml.find("<hp:rect"));
    EXPECT_PRED2(holds, member, R"(groupLevel="2" )");
    EXPECT_PRED2(holds, member,
                 R"(<hp:offset x="10" y="20"/><hp:orgSz width="7" height="8"/><hp:curSz width="0" height="0"/>)");
    EXPECT_PRED2(holds, member, R"(<hc:transMatrix e1="1" e2="0" e3="10" e4="0" e5="1" e6="20"/>)");
    // Only the table in the box and the outermost group have a size of their own.
    std::vector<std::string> sizes;
    // The text searched for and the quote after it are 14 characters, so this takes the first
    // digit of each width. One digit is enough to tell the 5 of the table from the 0 of the group.
    for (std::size_t at = 0; (at = xml.find("<hp:sz width=", at)) != xml.npos; ++at)
        sizes.push_back(xml.substr(at + 14, 1));
    // The table comes first because the outermost group writes its size after its members.
    EXPECT_EQ(sizes, (std::vector<std::string>{"5", "0"}));
}

// ---- Real documents

/// Takes the objects out of a section, without the texts inside them, and compares each with what is written for it.
struct ObjectComparison {
    // The names of the elements that were compared, so that the test can tell whether each kind
    // turned up.
    std::set<std::string> seen;
    std::set<std::string> losses;

    // The exchange empties the list, so the object around it is later compared without its texts.
    // The objects in those texts are visited here and compared on their own, however deep they
    // lie.
    void visit_texts(std::vector<HxParagraph>& paragraphs) {
        for (HxParagraph& paragraph : std::exchange(paragraphs, {}))
            for (HxRun& run : paragraph.run)
                for (HxRunContent& content : run.content) std::visit(*this, content);
    }
    void operator()(Later<HxTable>& table) {
        for (HxTableRow& row : table->tr)
            for (HxTableCell& cell : row.tc) visit_texts(cell.subList->p);
        // Has to come after the cells are emptied, or the texts would be compared along with the
        // table.
        compare("hp:tbl", *table);
    }
    void operator()(Later<HxRect>& rectangle) {
        if (rectangle->drawText) visit_texts(rectangle->drawText->subList.p);
        compare("hp:rect", *rectangle);
    }
    void operator()(Later<HxPic>& picture) {
        if (picture->caption) visit_texts(picture->caption->subList.p);
        compare("hp:pic", *picture);
    }
    // Takes all other contents of a run and does nothing; the overloads above win for tables,
    // rectangles and pictures.
    void operator()(auto&) {}

    template <class Element>
    void compare(const std::string& name, const Element& element) {
        seen.insert(name);
        Surroundings surroundings;
        // Tables, images and controls are boxed and are written from what the box holds. A plain
        // text gives an empty string.
        const auto write = [](const auto& content) {
            if constexpr (requires { *content; }) return element_of(*content);
            return std::string();
        };
        // Both sides are written under the same root name, so that the comparison can begin at the
        // root.
        const XmlDocument before(write_to_text("hp:object", element));
        // If the element gave no object, `at` throws, and the test fails instead of passing over
        // the element.
        const XmlDocument after(std::visit(write, decoded(element, surroundings).at(0)));
        find_losses(before.root(), after.root(), losses);
    }
};

TEST(Objects, KeepWhatRealDocumentsSay) {
    const auto parts = sample_parts("Contents/section");
    if (parts.empty()) GTEST_SKIP() << "QUIREBOX_SAMPLES names no folder with documents";
    ObjectComparison comparison;
    for (const SamplePart& sample : parts) {
        const XmlDocument part(sample.xml);
        HxSection section = read_element<HxSection>(part.root());
        comparison.visit_texts(section.p);
    }
    // Each of the three kinds must have turned up, or an empty list of losses would prove nothing
    // about it.
    EXPECT_EQ(comparison.seen.size(), 3u);
    // An attribute is named as element@attribute and a child or text as element/child. The object
    // itself appears as "hp:object", whatever its kind, so an entry for it covers tables,
    // rectangles and pictures alike.
    const std::set<std::string> known_losses = {
        // Written as large as it shows, not scaled.
        "hc:pt1@x", "hc:pt2@x", "hc:pt2@y", "hc:pt3@y", "hc:scaMatrix@e1", "hc:scaMatrix@e3", "hc:scaMatrix@e5",
        "hc:scaMatrix@e6", "hc:transMatrix@e3", "hc:transMatrix@e6", "hp:curSz@height", "hp:offset@x", "hp:offset@y",
        "hp:curSz@width", "hp:orgSz@height", "hp:orgSz@width",
        // Of cells that do not use them, and of lines without heads.
        "hp:cellMargin@bottom", "hp:cellMargin@left", "hp:cellMargin@right", "hp:cellMargin@top", "hp:lineShape@headSz",
        "hp:lineShape@tailSz",
        // Of older files, which do not say what the numbers count.
        "hp:imgClip@bottom", "hp:imgClip@right",
        // Not in the model.
        "hp:object@dropcapstyle", "hp:pos@affectLSpacing", "hp:rotationInfo@rotateimage", "hp:object@id",
        "hp:object@instid", "hp:object@noAdjust", "hp:object@numberingType", "hc:winBrush@hatchColor",
        "hp:shadow@alpha", "hp:shapeComment/text", "hp:object/hp:shapeComment"};
    // Checks in one direction only: a loss must be on the list, but an entry that no sample needs
    // goes unnoticed.
    for (const std::string& loss : comparison.losses) EXPECT_TRUE(known_losses.contains(loss)) << loss;
}

}  // namespace
}  // namespace quirebox
