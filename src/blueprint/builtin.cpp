/*
 * Holds two style templates as YAML texts and parses both into Template values that can be found
 * by name. The lookup goes by the `name` under `meta`, so that entry must match what other
 * templates write under `extends`. The second text extends the first and is kept as parsed:
 * resolve_template_inheritance does the merging, asking the resolver for one parent after another.
 */
#include "blueprint/builtin.h"

#include <algorithm>

#include "blueprint/load.h"

namespace quirebox {

// The header's `extern` declaration gives this constant external linkage; a constexpr variable
// without it would be private to this file. The text has no `extends`, so it ends a chain of
// parents, and what it leaves out nobody above supplies. Colors need their quotes, since a bare #
// after a space starts a YAML comment.
constexpr std::string_view default_template_yaml = R"(# default
#
# A4 paper, Korean fonts, and a style for each kind of Markdown element.
# Other templates extend this one and say only what differs.
meta:
  name: default
  version: 1.0.0
  description: Default template with A4 paper and Korean fonts
page:
  width: 210mm
  height: 297mm
  margin_top: 20mm
  margin_bottom: 20mm
  margin_left: 20mm
  margin_right: 20mm
  header_margin: 15mm
  footer_margin: 15mm
styles:
  body:
    char_shape: {font: 한컴바탕, size: 10pt, color: '#000000'}
    para_shape:
      alignment: Justify
      line_spacing: {spacing_type: Percentage, value: '160%'}
  heading1:
    char_shape: {font: 한컴바탕, size: 16pt, bold: true, color: '#000000'}
    para_shape:
      alignment: Left
      line_spacing: {spacing_type: Percentage, value: '160%'}
      spacing: {before: 12pt, after: 6pt}
  heading2:
    char_shape: {font: 한컴바탕, size: 14pt, bold: true, color: '#000000'}
    para_shape:
      alignment: Left
      line_spacing: {spacing_type: Percentage, value: '160%'}
      spacing: {before: 10pt, after: 4pt}
  heading3:
    char_shape: {font: 한컴바탕, size: 12pt, bold: true, color: '#000000'}
    para_shape:
      alignment: Left
      line_spacing: {spacing_type: Percentage, value: '160%'}
      spacing: {before: 8pt, after: 4pt}
  code:
    char_shape: {font: D2Coding, size: 9pt, color: '#333333'}
    para_shape:
      alignment: Left
      line_spacing: {spacing_type: Percentage, value: '140%'}
  blockquote:
    char_shape: {font: 한컴바탕, size: 10pt, italic: true, color: '#555555'}
    para_shape:
      alignment: Left
      line_spacing: {spacing_type: Percentage, value: '160%'}
      indent: {left: 20pt}
  list_item:
    char_shape: {font: 한컴바탕, size: 10pt, color: '#000000'}
    para_shape:
      alignment: Left
      line_spacing: {spacing_type: Percentage, value: '160%'}
      indent: {left: 20pt, first_line: -10pt}
markdown_mapping:
  body: body
  heading1: heading1
  heading2: heading2
  heading3: heading3
  code: code
  blockquote: blockquote
  list_item: list_item
)";

// Styles are merged value by value: `body` sets a size of 11pt here and takes its font and color
// from the parent. A page is inherited whole or not at all, so all its measures stand here, even a
// width equal to the parent's; one left out would stay unset. `title` and `subtitle` have no
// counterpart in the parent and therefore name their own font and color.
constexpr std::string_view gov_proposal_template_yaml = R"(# gov_proposal
#
# Proposals to Korean authorities. It extends "default" with
# - wider margins, the widest on the side of the binding,
# - larger type and more room between the lines,
# - larger headings with more room around them,
# - styles for the title and the subtitle.
# Fonts, the other styles and the Markdown mapping are inherited.
meta:
  name: gov_proposal
  version: 1.0.0
  description: Korean government proposal template (정부 제안서)
  extends: default
page:
  width: 210mm
  height: 297mm
  margin_top: 25mm
  margin_bottom: 25mm
  margin_left: 30mm
  margin_right: 25mm
  header_margin: 15mm
  footer_margin: 15mm
styles:
  body:
    char_shape: {size: 11pt}
    para_shape:
      alignment: Justify
      line_spacing: {value: '170%'}
      spacing: {after: 3pt}
  heading1:
    char_shape: {size: 18pt}
    para_shape:
      spacing: {before: 18pt, after: 10pt}
  heading2:
    char_shape: {size: 15pt}
    para_shape:
      spacing: {before: 14pt, after: 6pt}
  heading3:
    char_shape: {size: 13pt}
    para_shape:
      spacing: {before: 10pt, after: 4pt}
  title:
    char_shape: {font: 한컴바탕, size: 22pt, bold: true, color: '#000000'}
    para_shape:
      alignment: Center
      line_spacing: {spacing_type: Percentage, value: '160%'}
      spacing: {before: 24pt, after: 18pt}
  subtitle:
    char_shape: {font: 한컴바탕, size: 14pt, color: '#333333'}
    para_shape:
      alignment: Center
      line_spacing: {spacing_type: Percentage, value: '160%'}
      spacing: {before: 6pt, after: 12pt}
)";

// A text that cannot be loaded throws BlueprintError from here. The vector is not changed
// afterwards, so pointers into it stay good while the resolver lives.
BuiltinTemplateResolver::BuiltinTemplateResolver()
    : templates_{load_template_yaml(default_template_yaml), load_template_yaml(gov_proposal_template_yaml)} {}

// The pointer leads into the resolver's own vector, so the caller must not delete it. Null makes
// ancestors_of throw TemplateNotFound.
const Template* BuiltinTemplateResolver::get(std::string_view name) const {
    const auto found = std::ranges::find_if(templates_, [name](const Template& own) { return own.meta.name == name; });
    return found == templates_.end() ? nullptr : &*found;
}

}  // namespace quirebox
