/*
 * Checks charts in both directions. Charts built with numbered values are written and read again,
 * and must come back equal; hand-written chart XML is read and compared as JSON, which shows how
 * gaps, missing elements and excess are treated. Further tests cover the memory that repeated
 * references to one part may take, and the names and references of the parts that a chart adds to
 * the package. numbered_chart feeds the tests that write, chart_json those that read foreign XML.
 */
#include "hwpx/mapping/chart.h"
#include "hwpx/reader/chart_part.h"
#include "hwpx/writer/chart_part.h"
#include "numbered_values.h"
#include "object_check.h"

namespace quirebox {
namespace {

// ---- Charts of all kinds

ChartData numbered_data(bool is_xy, unsigned first) {
    // Scatter and bubble charts hold pairs of x and y, the other types categories with series, and
    // the data has to be of the form that fits the type.
    NumberedValues values(first);
    if (is_xy) return values.make<chart_data::Xy>();
    return values.make<chart_data::Category>();
}

/// A chart of this type with all options that it can have.
control::Chart numbered_chart(ChartType type, unsigned first) {
    using enum ChartType;
    // True when the type is one of those listed.
    const auto is = [type](auto... types) { return ((type == types) || ...); };
    // Only options that the type can have are set, because a chart is compared whole after
    // reading, and an option that its XML has no place for would be lost.
    const ChartKind& kind = kind_of(type);
    NumberedValues values(first);
    control::Chart chart{.chart_type = type, .data = numbered_data(is(Scatter, Bubble), first)};
    chart.width = values.make<HwpUnit>();
    chart.height = values.make<HwpUnit>();
    chart.title = values.make<std::string>();
    chart.legend = values.make<LegendPosition>();
    chart.placement = values.make<ObjectPlacement>();
    if (kind.has_grouping) chart.grouping = values.make<ChartGrouping>();
    if (is(Bar3D, Column3D)) chart.bar_shape = values.make<BarShape>();
    if (kind.is_round) chart.explosion = values.make<std::uint32_t>();
    if (is(OfPie)) chart.of_pie_type = values.make<OfPieType>();
    if (is(Radar)) chart.radar_style = values.make<RadarStyle>();
    if (is(Surface, Surface3D)) chart.wireframe = values.make<bool>();
    if (is(Bubble)) chart.bubble_3d = values.make<bool>();
    if (is(Scatter)) chart.scatter_style = first % 2 ? ScatterStyle::Line : ScatterStyle::SmoothMarker;
    if (is(Line, Line3D)) chart.show_markers = values.make<bool>();
    if (is(Stock)) chart.stock_variant = StockVariant::Hlc;
    return chart;
}

TEST(Charts, ComeBackWithEverythingSet) {
    // A new type in chart_kinds is tested without a change here. The five starting numbers vary
    // the options, as with the scatter style, which changes between odd and even.
    for (const ChartKind& kind : chart_kinds)
        for (unsigned first = 0; first < 5; ++first) expect_reread(numbered_chart(kind.type, first));
}

TEST(Charts, KeepTheirSeriesBeyondTheLetterZ) {
    for (const ChartType type : {ChartType::Column, ChartType::Scatter}) {
        control::Chart chart = numbered_chart(type, 0);
        // Sixty series need column names of two letters in the sheet that the formulas refer to.
        std::visit([](auto& data) { data.series.resize(60, data.series[0]); }, chart.data);
        expect_reread(chart);
    }
    control::Chart chart = numbered_chart(ChartType::Column, 0);
    auto& series = std::get<chart_data::Category>(chart.data).series;
    // The series begin at column B, so the 25th is in Z and the 26th, the last here, in AA: the
    // step where a single letter no longer does.
    series.resize(26, series[0]);
    XmlWriter out;
    generate_chart_xml(chart, out);
    EXPECT_PRED2(holds, out.output(), "<c:f>Sheet1!$Z$2:$Z$3</c:f>");
    EXPECT_PRED2(holds, out.output(), "<c:f>Sheet1!$AA$2:$AA$3</c:f>");
}

TEST(Charts, TellStocksApart) {
    // Ohlc and Vhlc both have four series, so the number of series alone cannot tell which variant
    // was written.
    for (const auto& [variant, count] : {std::pair(StockVariant::Hlc, 3), std::pair(StockVariant::Ohlc, 4),
                                         std::pair(StockVariant::Vhlc, 4), std::pair(StockVariant::Vohlc, 5)}) {
        control::Chart chart = numbered_chart(ChartType::Stock, 0);
        chart.stock_variant = variant;
        auto& series = std::get<chart_data::Category>(chart.data).series;
        series.resize(count, series[0]);
        expect_reread(chart);
    }
}

// ---- What other programs write

std::string chart_json(const std::string& xml) try {
    // Each call has its own room, so no case uses up that of the next. An error comes back as text
    // too, which lets one table hold both results and refusals. The outer elements have a prefix
    // and the inner ones none, and both must be understood.
    CopyRoom room;
    const std::string text = json_text(
        to_json(Control(decode_chart_part("<x:chartSpace><x:chart>" + xml + "</x:chart></x:chartSpace>", room))));
    return text;
} catch (const HwpxError& error) {
    return error.what();
}

std::string plot(std::string_view kind, std::string_view content) {
    return "<plotArea><" + std::string(kind) + ">" + std::string(content) + "</" + std::string(kind) + "></plotArea>";
}

TEST(Charts, AreReadAsTheyShow) {
    const std::string values = "<val><numRef><f>A1</f><numCache><formatCode>0.00</formatCode>";
    const std::string end = "</numCache></numRef></val>";
    // An empty chart reads as a bar chart without legend, yet an empty legend element means Right.
    // With two plots the type is that of the last, and the series of both are joined. In the pie,
    // index 1 is missing and becomes 0.0, while "3,5" is no number and is left out, giving
    // [1.0,0.0,2.5]. Index 10000 would be the 10001st category, so a single point is enough to
    // pass the limit.
    const std::pair<std::string, std::string> cases[] = {
        {"", R"("chart_type":"Bar","data":{"Category":{"categories":[],"series":[]}})"},
        {"", R"("title":null,"legend":"None")"},
        {"<legend/>", R"("legend":"Right")"},
        {"<legend><legendPos val=\"tr\"/></legend>", R"("legend":"Right")"},
        {"<title><tx><rich><p><r><t>Sales </t></r><r><t>2024</t></r></p><p><r><t>in won</t></r></p></rich></tx></title>"
         "<plotArea><catAx><title><t>Year</t></title></catAx></plotArea>",
         R"("title":"Sales 2024\nin won")"},
        {plot("barChart", "<barDir val=\"col\"/>"), R"("chart_type":"Column")"},
        {"<plotArea><barChart><ser><tx><v>a</v></tx></ser></barChart><lineChart><ser><tx><v>b</v></tx></ser></"
         "lineChart></plotArea>",
         R"("chart_type":"Line","data":{"Category":{"categories":[],"series":[{"name":"a","values":[]},{"name":"b","values":[]}]}})"},
        // Formats are no values, and a gap moves none to another category.
        {plot("pieChart",
              "<ser>" + values +
                  "<pt idx=\"0\"><v>1</v></pt><pt idx=\"2\"><v> 2.5 </v></pt><pt idx=\"3\"><v>3,5</v></pt>" + end +
                  "</ser>"),
         R"("values":[1.0,0.0,2.5])"},
        {plot("barChart", "<ser><cat><pt><v>2023</v></pt></cat></ser><ser><cat><pt><v>x</v></pt></cat></ser>"),
         R"("categories":["2023"])"},
        {plot("scatterChart", "<ser><yVal><pt><v>1</v></pt><pt><v>2</v></pt></yVal></ser>"),
         R"("x_values":[0.0,0.0],"y_values":[1.0,2.0])"},
        {plot("lineChart", "<ser><marker><symbol val=\"none\"/></marker></ser>"), R"("show_markers":false)"},
        {plot("barChart", repeated("<ser/>", 256)), R"("values":[]}]}})"},
        {plot("barChart", repeated("<ser/>", 257)), "chart series count exceeds limit of 256"},
        {plot("barChart", "<ser><val>" + repeated("<pt><v>1</v></pt>", 10001) + "</val></ser>"),
         "chart value count exceeds limit of 10000"},
        {plot("barChart", "<ser><cat><pt idx=\"10000\"><v>1</v></pt></cat></ser>"),
         "chart category count exceeds limit of 10000"},
        {"<title>", "XML parse error in 'Chart/*.xml': "},
    };
    for (const auto& [xml, json] : cases) EXPECT_PRED2(holds, chart_json(xml), json) << xml.substr(0, 200);
}

TEST(Charts, CannotFillTheMemoryFromOnePart) {
    Surroundings surroundings;
    // One point at index 9999 makes a list of 10000 values out of a few bytes of XML, and each
    // reference to the part makes the list again.
    surroundings.parts.charts["c"] =
        "<c><chart>" + plot("barChart", "<ser><val><pt idx=\"9999\"><v>1</v></pt></val></ser>") + "</chart></c>";
    surroundings.parts.copy_room = {5'000'000};
    const std::string chart = R"(<hp:switch><hp:case><hp:chart chartIDRef="c"/></hp:case></hp:switch>)";
    // The room belongs to the surroundings and is not refilled: ten charts fit, and the same ten
    // fail the second time because the first have used it.
    EXPECT_EQ(decoded_run(repeated(chart, 10), surroundings).size(), 10u);
    EXPECT_THROW(decoded_run(repeated(chart, 10), surroundings), HwpxError);
}

// ---- In the package

TEST(Charts, BringTheirPartsWithThem) {
    EncodeContext encoding;
    const control::Chart chart = numbered_chart(ChartType::Pie, 0);
    const control::EmbeddedChart embedded{.chart_xml = "<c/>", .ole_bytes = {0xD0, 0xCF}};
    // A chart is referred to by the full path of its part, and the numbers go on through the
    // context, so the next one is chart2.
    EXPECT_EQ(encode_object(chart, 0, encoding).case_->chart->chartIDRef, "Chart/chart1.xml");
    const HxRunSwitch wire = encode_object(embedded, 0, encoding);
    EXPECT_EQ(wire.case_->chart->chartIDRef, "Chart/chart2.xml");
    // The embedded chart is written twice, as chart XML in the case and as an OLE object in the
    // default. The object is referred to by "ole1", without the folder and ending of its entry.
    EXPECT_EQ((*wire.default_)->ole->binaryItemIDRef, "ole1");
    EXPECT_EQ(encoding.charts.at(1).content, "<c/>");
    EXPECT_EQ(encoding.ole_objects.at(0).name, "BinData/ole1.ole");
    EXPECT_EQ(encoding.ole_objects.at(0).content, "\xD0\xCF");
    EXPECT_THROW(encode_object(control::EmbeddedChart{.chart_xml = "<c>"}, 0, encoding), HwpxError);
}

}  // namespace
}  // namespace quirebox
