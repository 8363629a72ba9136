/*
 * Checks the path from YAML template text to a style registry, and the messages given when a step
 * refuses its input. Text goes through load_template_yaml, then for a template with a parent
 * through resolve_template_inheritance, then through build_style_registry, whose ids are positions
 * in its own vectors. The helpers in the unnamed namespace write small YAML pieces that the tests
 * join into one document, so line breaks and indentation in them matter. Refusals are compared as
 * text through failure_of, which makes the wording and the order of the checks part of what is
 * held fixed.
 */
#include <gtest/gtest.h>

#include <list>

#include "blueprint/builtin.h"
#include "blueprint/error.h"
#include "blueprint/load.h"
#include "blueprint/registry.h"
#include "blueprint/values.h"
#include "hwpx/writer/style_store_builder.h"

namespace quirebox {
namespace {

using Cases = std::initializer_list<std::pair<std::string, std::string_view>>;

// The function try block turns a thrown BlueprintError into its message, so good and bad inputs
// can share one table of cases. An exception of another type passes through and fails the test.
std::string failure_of(auto action) try {
    action();
    return "no failure";
} catch (const BlueprintError& error) {
    return error.message;
}

Template load(const std::string& rest) { return load_template_yaml("meta: {name: t}\n" + rest); }

// The keys land inside a one-line flow map, so they must be written in flow style, parted by
// commas.
std::string with_characters(const std::string& keys) { return "styles: {s: {char_shape: {" + keys + "}}}\n"; }
// Gives the style a complete char_shape, as a style without font or size is refused before its
// paragraph keys could be judged.
std::string with_paragraphs(const std::string& keys) {
    return "styles: {s: {char_shape: {font: f, size: 1}, para_shape: {" + keys + "}}}\n";
}
// A comma follows the keys, so at least one must be given. The checkable value is pasted in as
// bare text and read by YAML as a boolean.
std::string bullet(const std::string& keys, const std::string& checkable) {
    return "{" + keys + ", bullet_char: o, use_image: false, para_head: {start: 0, level: 1, num_format: Digit, " +
           "text: '', checkable: " + checkable + "}}";
}
// The ids differ from the positions on purpose: numbering 9 stands at index 0 and numbering 3 at
// index 1, so a test can tell an id from an index. Bullet 1 is plain and bullet 2 is checkable.
// The closing line break lets another top-level key follow.
const std::string definitions = "numberings: [{id: 9, start: 1, levels: }, {id: 3, start: 1, levels: }]\nbullets: [" +
                                bullet("id: 1", "false") + ", " + bullet("id: 2, checked_char: x", "true") + "]\n";

// An in-memory resolver whose templates may name parents that are added later or not at all, since
// nothing is looked up until inheritance is resolved.
struct Templates : TemplateResolver {
    // Both names go into the YAML unquoted, so a parent of "~" reads as null and gives a template
    // without a parent.
    const Template& add(const std::string& name, const std::string& parent, const std::string& rest = "") {
        return all.emplace_back(load_template_yaml("meta: {name: " + name + ", extends: " + parent + "}\n" + rest));
    }
    // A null result is how an unknown name is told, which the resolver's caller turns into
    // "template not found".
    const Template* get(std::string_view name) const override {
        for (const Template& one : all)
            if (one.meta.name == name) return &one;
        return nullptr;
    }
    // A list keeps its elements in place as it grows, so references returned by add and pointers
    // returned by get stay valid. A vector could move them.
    std::list<Template> all;
};

// Writes each style as name:font_id with a space after it, the last one too, in registry order.
// The expected strings therefore end in a space.
std::string names_of(const StyleRegistry& registry) {
    std::string names;
    for (const StyleEntry& entry : registry.styles) names += entry.name + ":" + std::to_string(entry.font_id) + " ";
    return names;
}

}  // namespace

TEST(TemplateValues, AreReadInAllTheirForms) {
    // Lengths count 7200 units to the inch and 100 to the point, and are rounded: 210mm is 210 /
    // 25.4 * 7200 = 59527.56, so 59528. A half goes away from zero, as -0.125pt is -12.5 and gives
    // -13. A bare integer is taken as units, and blanks around the text, even the wide U+3000, are
    // dropped.
    const std::pair<std::string_view, int> lengths[] = {
        {"210mm", 59528}, {"1.5IN", 10800}, {"\t16 pt\u3000", 1600}, {"-0.125pt", -13},         {"1e2pt", 10000},
        {".5pt", 50},     {"+5.pt", 500},   {"+1600", 1600},         {"1000000pt", 100'000'000}};
    for (const auto& [text, length] : lengths) EXPECT_EQ(parse_dimension(text).value, length) << text;
    // A number without a unit must be whole, so 16.5 fails, and 100000001 is one past the largest
    // length accepted above. The leading space is added to show that the message quotes the
    // trimmed text.
    for (const std::string text : {"16px", "16.5", "pt", "", "+-1pt", "infpt", "nanmm", "1e99in", "100000001", "0x1pt"})
        EXPECT_EQ(failure_of([&] { parse_dimension(" " + text); }),
                  "invalid dimension '" + text + "': expected format like '16pt', '20mm', or '1in'");

    EXPECT_EQ(parse_color(" #Ff8001 "), Color::from_rgb(255, 128, 1));
    // Length alone does not decide: FF00000 has the right seven characters but no '#', and #-00001
    // has a sign where a hex digit belongs.
    for (const std::string text : {"#F00", "FF00000", "#GG0000", "#-00001", "#FF00000"})
        EXPECT_EQ(failure_of([&] { parse_color(text); }), "invalid color '" + text + "': expected '#RRGGBB' format");

    EXPECT_EQ(parse_percentage(" 1.605e2 % "), 160.5);
    for (const std::string text : {"-5%", "160", "%"})
        EXPECT_EQ(failure_of([&] { parse_percentage(text); }),
                  "invalid percentage '" + text + "': expected format like '160%'");
}

TEST(BuiltinTemplates, DefaultGivesAStyleStore) {
    const Template loaded = load_template_yaml(default_template_yaml);
    const StyleRegistry registry = build_style_registry(loaded);
    // The number after each name is an index into registry.fonts, so code:1 means D2Coding and the
    // others share font 0.
    EXPECT_EQ(names_of(registry), "body:0 heading1:0 heading2:0 heading3:0 code:1 blockquote:0 list_item:0 ");
    EXPECT_EQ(registry.fonts, (std::vector<std::string>{"한컴바탕", "D2Coding"}));
    EXPECT_EQ(loaded.page->to_page_settings(), (PageSettings{.header_margin = 4252, .footer_margin = 4252}));
    // Style names are matched by case: "code" exists, "Code" does not.
    EXPECT_EQ(registry.get_style("Code"), nullptr);

    const BuiltStyleStore built = style_store_from_registry(registry);
    const StyleEntry& item = *registry.get_style(*loaded.markdown_mapping->list_item);
    // Two steps lead to the shape: the registry's para_shape_id selects an entry of
    // built.para_shapes, and the id found there is the position in the store. The registry id must
    // not be used on the store directly.
    EXPECT_EQ(built.store.para_shapes[built.para_shapes[item.para_shape_id.value].value],
              (HwpxParaShape{.margin_left = 2000, .indent = -1000}));
}

TEST(BuiltinTemplates, ProposalInheritsFromDefault) {
    const BuiltinTemplateResolver builtins;
    EXPECT_EQ(builtins.get("Default"), nullptr);
    const Template resolved = resolve_template_inheritance(*builtins.get("gov_proposal"), builtins);
    // The child keeps its own name, version and description, and the remaining meta fields must be
    // at their defaults once the parent has been merged in.
    EXPECT_EQ(resolved.meta,
              (TemplateMeta{"gov_proposal", "1.0.0", "Korean government proposal template (정부 제안서)"}));
    EXPECT_EQ(resolved.page->margin_left, HwpUnit(8504));
    EXPECT_EQ(resolved.markdown_mapping, builtins.get("default")->markdown_mapping);

    const StyleRegistry registry = build_style_registry(resolved);
    // Inherited styles keep the parent's order and the child's new ones, title and subtitle, come
    // after them. The shape indexes checked below rest on this order: 0 is body, 1 is heading1.
    EXPECT_EQ(names_of(registry),
              "body:0 heading1:0 heading2:0 heading3:0 code:1 blockquote:0 list_item:0 title:0 subtitle:0 ");
    EXPECT_EQ(registry.para_shapes[0],
              (ResolvedParaShape{{.alignment = Alignment::Justify, .spacing_after = 300}, 170}));
    EXPECT_EQ(registry.char_shapes[1], (ResolvedCharShape{"한컴바탕", {.height = 1800, .bold = true}}));
    EXPECT_EQ(registry.para_shapes[1], (ResolvedParaShape{{.spacing_before = 1800, .spacing_after = 1000}}));
}

TEST(Templates, EveryKeyReachesItsPlaceInTheRegistry) {
    // The YAML also tries unusual spellings. The anchor &size sits under an unknown key that is
    // skipped, yet *size must still give 12pt. The style s is written twice, the key Italic has
    // the wrong case, and numbers come in hex, binary and octal form.
    const StyleRegistry registry = build_style_registry(load(R"(
unknown: {deep: [[&size 12pt]]}
tabs: [{id: 0x10, auto_tab_right: TRUE, stops: [{position: 1in, align: Decimal, leader: DASH}]}]
styles:
  s: {char_shape: {font: replaced}}
  later: {char_shape: {font: other, size: 1, bold: ~, Italic: true}}
  s:
    char_shape: {font: 123, size: *size, bold: true, italic: True, color: '#010000', underline_type: Top,
      underline_shape: Wave, underline_color: '#020000', strikeout_shape: Dot, strikeout_color: '#030000',
      outline: Solid, shadow: Drop, emboss: Emboss, engrave: Engrave, vertical_position: Subscript,
      shade_color: '#040000', emphasis: 'Caron', ratio: 0b101, spacing: -2147483648, rel_sz: 0o10, offset: +9,
      use_kerning: true, use_font_space: true, char_border_fill_id: 4}
    para_shape: {alignment: !Right , line_spacing: {spacing_type: AtLeast, value: 12.5%},
      spacing: {before: 1, after: 2}, indent: {left: 3, right: 4, first_line: -5}, break_type: Page,
      keep_with_next: true, keep_lines_together: true, widow_orphan: false, border_fill_id: 4294967296,
      tab_def_id: 16, heading_type: Outline}
)"));
    // The second s replaces the content of the first but keeps its place before later. The font
    // "replaced" never gets an id, or these would not be 0 and 1.
    EXPECT_EQ(names_of(registry), "s:0 later:1 ");
    // The id 0x10 reads as 16, the position 1in as 7200, and the leader stays the text it was
    // written as.
    EXPECT_EQ(registry.tabs, (std::vector<TabDef>{{16, false, true, {{7200, TabAlign::Decimal, "DASH"}}}}));
    // clang-format off
    const HwpxCharShape characters{
        {}, 1200, {1}, Color{4}, true, true, UnderlineType::Top, UnderlineShape::Wave, Color{2}, StrikeoutShape::Dot,
        Color{3}, VerticalPosition::Subscript, OutlineType::Solid, ShadowType::Drop, EmbossType::Emboss,
        EngraveType::Engrave, EmphasisType::Caron, 5, INT32_MIN, 8, 9, true, true, 4};
    // Numbers at the edge of their types must survive: border_fill_id is 4294967296, which is 1 <<
    // 32 and needs more than 32 bits. The tab_def_id 16 matches the tab declared as 0x10.
    const HwpxParaShape paragraphs{
        .alignment = Alignment::Right, .margin_left = 3, .margin_right = 4, .indent = -5, .spacing_before = 1,
        .spacing_after = 2, .line_spacing_type = LineSpacingType::AtLeast, .break_type = BreakType::Page,
        .keep_with_next = true, .keep_lines_together = true, .widow_orphan = false, .border_fill_id = 1ULL << 32,
        .tab_pr_id_ref = 16};
    // clang-format on
    EXPECT_EQ(registry.char_shapes, (std::vector<ResolvedCharShape>{{"123", characters}, {"other", {.height = 1}}}));
    // A style without para_shape still gets an entry of its own, filled with defaults, so both
    // vectors run in step with the styles. The old key heading_type: Outline becomes a default
    // ResolvedListRef.
    EXPECT_EQ(registry.para_shapes, (std::vector<ResolvedParaShape>{{paragraphs, 12.5, ResolvedListRef{}}, {}}));
}

TEST(Templates, ListsAreNamedInTwoForms) {
    using enum ResolvedListRef::Kind;
    // The expected values are kind, level, checked and index. In the sequence form the id comes
    // before the level, so [number, 3, 2] is level 2 of numbering 3, which stands at index 1. In
    // the map form an integer key is a field position: 0: 9 is the numbering id, 1: 4 the level,
    // and 5 is past the end and skipped. The kind need not come first.
    const std::pair<std::string, ResolvedListRef> cases[] = {
        {"{level: 9, kind: outline}", {Outline, 9}},
        {"[number, 3, 2]", {Number, 2, false, 1}},
        {"{kind: number, 0: 9, 1: 4, 5: skipped}", {Number, 4, false, 0}},
        {"[bullet, 1, 0]", {Bullet}},
        {"{checked: true, bullet_id: 2, kind: check_bullet, level: 1}", {CheckBullet, 1, true, 1}},
    };
    for (const auto& [text, list] : cases)
        EXPECT_EQ(build_style_registry(load(definitions + with_paragraphs("list: " + text))).para_shapes[0].list, list)
            << text;
}

TEST(Templates, AWrongFormIsToldWithItsPlace) {
    EXPECT_EQ(failure_of([] { load("page:\n  width: 3px"); }),
              "YAML parse error: invalid dimension '3px': expected format like '16pt', '20mm', or '1in' at line 3 "
              "column 10");
    EXPECT_EQ(failure_of([] { load_template_yaml("# nothing\n"); }), "YAML parse error: EOF while parsing a value");
    // Keys are matched by case, so Meta counts as an unknown key and the needed one is missing. An
    // empty value after meta: reads as a struct without fields, so the complaint below is about
    // name.
    EXPECT_TRUE(failure_of([] { load_template_yaml("Meta: {name: t}"); }).contains("missing field `meta`"));
    EXPECT_TRUE(failure_of([] { load_template_yaml("meta:"); }).contains("missing field `name`"));

    const auto list = [](const std::string& text) { return with_paragraphs("list: " + text); };
    // These fail while the YAML is read, before any registry is built. A written null or ~ is
    // refused where a struct, map or sequence is expected, unlike a value left empty. Integers are
    // held to the field's type: 4294967296 is one past the u32 range. In [bullet, 4] the kind is
    // taken off first, so the message counts length 1.
    for (const auto& [text, message] : Cases{
             {"---\nmeta: {name: u}", "deserializing from YAML containing more than one document is not supported"},
             {"page: [", "did not find expected node content at line 3"},
             {"skipped: " + std::string(128, '[') + std::string(128, ']'), "recursion limit exceeded"},
             {"page: ~\npage: {}", "duplicate field `page`"},
             {"page: a4", "invalid type: `a4`, expected struct PageStyle"},
             {"[a]: b", "invalid type: sequence, expected field identifier"},
             {"styles: ~", "invalid type: null, expected a map"},
             {"styles: {s: null}", "expected struct PartialStyle"},
             {"tabs: ~", "expected a sequence"},
             {"tabs:\n-", "missing field `id`"},
             {"tabs: [{id: 3, stops: [{position: ~}]}]", "invalid dimension '~'"},
             {"numberings: [{id: -1}]", "invalid type: `-1`, expected u32"},
             {"numberings: [{id: 4294967296}]", "invalid value: `4294967296`, expected u32"},
             {with_characters("font: [a]"), "invalid type: sequence, expected a string"},
             {with_characters("bold: yes"), "expected a boolean"},
             {with_characters("ratio: '100'"), "invalid type: string \"100\", expected i32"},
             {with_characters("ratio: 2147483648"), "invalid value: `2147483648`, expected i32"},
             {with_characters("outline: Dotted"), "unknown variant `Dotted`, expected `None` or `Solid`"},
             {with_characters("outline: {Solid: ~}"), "invalid type: map, expected a YAML tag starting with '!'"},
             {with_characters("outline: !Solid x"), "invalid value: `x`, expected null"},
             {with_paragraphs("border_fill_id: 18446744073709551616"), "invalid value"},
             {list("outline"), "expected internally tagged enum PartialParagraphListRef"},
             {list("[]"), "missing field `kind`"},
             {list("{kind: outline, kind: outline}"), "duplicate field `kind`"},
             {list("[Outline]"), "`Outline`, expected one of `outline`, `number`, `bullet`, `check_bullet`"},
             {list("{kind: number, id: 3, level: 1}"), "missing field `numbering_id`"},
             {list("{kind: outline, level: -1}"), "invalid value: `-1`, expected u8"},
             {list("{kind: outline, true: 1}"), "expected field identifier"},
             {list("[bullet, 4]"), "length 1, expected struct variant PartialParagraphListRef::Bullet with 2 elements"},
             {list("[outline, 1, 2]"), "invalid length 2, expected 1 element in sequence"},
         }) {
        const std::string failure = failure_of([&] { load(text); });
        // Only the start and a part are compared, because the place in the text may follow the
        // message.
        EXPECT_TRUE(failure.starts_with("YAML parse error: ") && failure.contains(message)) << text << "\n" << failure;
    }
}

TEST(Templates, PartsThatDisagreeAreRefused) {
    // A complete style, so that the numberings, bullets, tabs and mappings added to it are the
    // only thing left to refuse.
    const std::string style = with_paragraphs("");
    const auto list = [](const std::string& text) { return definitions + with_paragraphs("list: " + text); };
    // Makes one tab definition with two stops, whose positions alone vary, to test the order and
    // sign of the stops.
    const auto tab = [&](const std::string& first, const std::string& second) {
        return style + "tabs: [{id: 3, stops: [{align: Left, leader: , position: " + first +
               "}, {align: Left, leader: , position: " + second + "}]}]";
    };
    // Whole messages are compared, and some inputs break two rules to hold the order of the
    // checks. '2-c' is refused for its characters before its leading digit, and [number, 7, 10]
    // for level 10 before the unknown numbering 7. Tab ids 0 to 2 are reserved, so a style may use
    // 2 without a definition but not 3, and a template may not define 2.
    for (const auto& [text, message] : Cases{
             {"", "template has no styles defined"},
             {"styles: {s: }", "cannot resolve style 's': missing required field 'char_shape'"},
             {with_characters("size: 1"), "cannot resolve style 's': missing required field 'font'"},
             {with_characters("font: f"), "cannot resolve style 's': missing required field 'size'"},
             {with_characters("font: '', size: 1"), "FontId must not be empty"},
             {"styles: {'': }", "invalid style name '': style name cannot be empty"},
             {"styles: {2col: }", "invalid style name '2col': must not start with a digit"},
             {"styles: {2-c: }",
              "invalid style name '2-c': must contain only ASCII alphanumeric characters and underscores"},
             {style + "numberings: [&n {id: 1, start: 1, levels: }, *n]", "duplicate numbering definition id 1"},
             {style + "bullets: [&b " + bullet("id: 1", "false") + ", *b]", "duplicate bullet definition id 1"},
             {style + "bullets: [" + bullet("id: 1", "true") + "]",
              "bullet definition 1 is invalid: checkable bullet definitions must provide checked_char"},
             {style + "bullets: [" + bullet("id: 1, checked_char: ''", "false") + "]",
              "bullet definition 1 is invalid: checked_char requires para_head.checkable=true"},
             {style + "tabs: [{id: 3}, {id: 3}]", "duplicate tab definition id 3"},
             {style + "tabs: [{id: 2}]",
              "tab definition 2 is invalid: ids 0..=2 are reserved for built-in 한글 tab definitions"},
             {tab("0", "-5"), "tab definition 3 is invalid: tab stop 1 has negative position -5"},
             {tab("9", "9"),
              "tab definition 3 is invalid: tab stop 1 at 9 must be strictly greater than previous stop at 9"},
             {with_paragraphs("tab_def_id: 2"), "no failure"},
             {with_paragraphs("tab_def_id: 3"),
              "style 's' references invalid tab definition 3: no matching tab definition exists in template.tabs"},
             {list("[number, 7, 10]"), "style 's' uses invalid list level 10: expected 0..=9"},
             {list("[number, 1, 0]"), "style 's' references unknown numbering definition 1"},
             {list("[bullet, 3, 0]"), "style 's' references unknown bullet definition 3"},
             {list("[bullet, 2, 0]"), "style 's' references checkable bullet definition 2 as a plain bullet"},
             {list("[check_bullet, 1, 0, true]"), "style 's' references non-checkable bullet definition 1"},
             {list("[outline, 0], heading_type: Outline"),
              "style 's' mixes legacy heading_type with explicit para_shape.list"},
             {with_paragraphs("heading_type: Number"),
              "style 's' uses unsupported legacy heading_type 'Number'; use para_shape.list instead"},
             {style + "markdown_mapping: {body: s, heading4: S}",
              "markdown mapping 'heading4' references unknown style 'S'"},
         })
        EXPECT_EQ(failure_of([&] { build_style_registry(load(text)); }), message) << text;
}

TEST(Inheritance, TheNearestAncestorWins) {
    Templates templates;
    // The farthest ancestor sets every kind of part, so that each way of merging has something to
    // keep or to lose.
    templates.add("far", "~",
                  with_paragraphs("indent: {left: 1, right: 1, first_line: 1}, list: [number, 1, 1]") +
                      "page: {width: 1, height: 1}\nmarkdown_mapping: {body: far, code: far}\n"
                      "tabs: [{id: 9}, {id: 5, auto_tab_left: true}]");
    templates.add("near", "far",
                  "styles: {new: , s: {para_shape: {indent: {left: 2, right: 2}, list: [outline, 2]}}}\n"
                  "page: {width: 2}\nmarkdown_mapping: {body: near}");
    // Tab 5 is declared here without auto_tab_left, to show that it replaces the ancestor's tab 5
    // as a whole.
    const Template& child =
        templates.add("t", "near", "styles: {s: {para_shape: {indent: {left: 3}}}}\ntabs: [{id: 7}, {id: 5}]");
    // Indents merge field by field: left 3 from the child, right 2 from near, first_line 1 from
    // far. The mapping merges key by key as well. The list and the page are taken whole from the
    // nearest template that has them, so the height set by far is gone. Tabs are joined by id and
    // come out sorted. The expected meta has no parent, so the resolved one must have none either.
    EXPECT_EQ(resolve_template_inheritance(child, templates), load(R"(
styles:
  s:
    char_shape: {font: f, size: 1}
    para_shape: {indent: {left: 3, right: 2, first_line: 1}, list: [outline, 2]}
  new:
page: {width: 2}
markdown_mapping: {body: near, code: far}
tabs: [{id: 5}, {id: 7}, {id: 9}])"));
}

TEST(Inheritance, ChainsMustEnd) {
    Templates templates;
    const auto resolving = [&](const Template& child) {
        return failure_of([&] { resolve_template_inheritance(child, templates); });
    };
    // At this point b is not added yet, so the same chain that is circular on the next line first
    // fails as an unknown name.
    EXPECT_EQ(resolving(templates.add("a", "b")), "template not found: 'b'");
    EXPECT_EQ(resolving(templates.add("b", "a")), "circular template inheritance: b -> a -> b");
    templates.add("0", "~");
    // Template i has i ancestors, so 10 is the longest chain allowed and 11 is the first one
    // refused.
    for (int i = 1; i <= 10; ++i)
        EXPECT_EQ(resolving(templates.add(std::to_string(i), std::to_string(i - 1))), "no failure");
    EXPECT_EQ(resolving(templates.add("11", "10")), "inheritance depth 11 exceeds maximum 10");
}

}  // namespace quirebox
