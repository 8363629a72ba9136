// The functions of quirebox._quirebox.
//
// A row is an operation of src/ops and its docstring, whose first line is the signature: names, kinds and
// defaults of the parameters are read from it, their types from the operation's C++ parameters. Arguments
// are converted (arguments.h), the operation runs without the interpreter lock, its result is converted
// (results.h), and an ops::OpsError arrives as QuireboxError. So a new function is one row, and its place in
// the table is its place in the module.
#pragma once

#include "ops/convert_hwp5.h"
#include "ops/convert_md.h"
#include "ops/diff.h"
#include "ops/fields.h"
#include "ops/fill.h"
#include "ops/from_json.h"
#include "ops/insert_delete_para.h"
#include "ops/inspect.h"
#include "ops/outline.h"
#include "ops/patch.h"
#include "ops/read.h"
#include "ops/restyle.h"
#include "ops/schema.h"
#include "ops/set_cell.h"
#include "ops/stamp.h"
#include "ops/templates.h"
#include "ops/to_json.h"
#include "ops/to_md.h"
#include "ops/to_pdf.h"
#include "ops/validate.h"
#include "python/function.h"
#include "python/plain_data.h"

namespace quirebox::python {

// clang-format off
constexpr Function functions[] = {

function<ops::convert_hwp5>(R"(convert_hwp5(data, /, *, carry_layout_cache=False)
--

Converts a legacy HWP5 binary to HWPX.

Args:
    data: The HWP5 (OLE2/CFB) document.
    carry_layout_cache: Whether to carry the line-layout cache over. That keeps the page breaks of
        the source, at the cost of caches that describe the source's own layout.

Returns:
    The HWPX package and its `warnings`.)"),

function<ops::to_pdf>(R"(to_pdf(data, /, *, font_dirs=..., discovery="explicit", degraded=False, partial_cache_reject=False)
--

Renders a document to PDF.

The container is detected by content, not by file name, so both kinds of document are accepted.
Nothing is typeset: each line stands where the word processor saved it. Equations, charts, text art
and vertical text fail the render.

Args:
    data: The HWP5 or HWPX document.
    font_dirs: Directories to search for font files, each a string or any `os.PathLike`.
    discovery: Where the renderer may look beyond `font_dirs`: "explicit" (nowhere, the deterministic
        default), "hancom" (the Hancom Office fonts) or "platform" (those plus the system font
        directories). Any other name raises `QuireboxError` with INVALID_DISCOVERY.
    degraded: Whether a font or image the renderer cannot honour degrades the page instead of
        failing the render.
    partial_cache_reject: Whether a paragraph without a layout cache rejects the whole render instead
        of being skipped with a warning.

Returns:
    The PDF bytes, the page count and `warnings`: the bytes, and {"pages", "warnings"}.)"),

function<ops::delete_para>(R"(delete_para(data, /, *, section, indexes)
--

Deletes paragraphs by index.

Refuses to delete section properties, a header, a footer, a page number or columns, a hard page or
column break, a bookmark, a cross-reference or what one may name, one end of a field without the
other, and all paragraphs of a section. Like `insert_para`, it takes only documents that can be
written anew without a loss.

Args:
    data: The document, a HWPX package, as bytes or bytearray.
    section: The number of the section, from 0.
    indexes: The numbers of paragraphs of its body, from 0, as they are in the input.

Returns:
    The new document, and {"inserted": 0, "deleted": how many, "warnings"}.)"),

function<ops::fill>(R"(fill(data, /, *, values)
--

Fills click-here fields by name.

Only the texts of these fields change, and their paragraphs lose the word processor's saved lines.

Args:
    data: The document, a HWPX package, as bytes or bytearray.
    values: A dict of the new texts by the names that `fields` lists. An empty dict is rejected
        with NO_VALUES, and an empty string is not a valid value. A field without a text is refused:
        set its "display_text" in the tree of `to_json`, and give that to `from_json` with the original
        as `base`, which writes the document anew.

Returns:
    The new document, and {"filled", "warnings"}. "filled" has the "name", "section" and "previous"
    text of each field that changed, in reading order.)"),

function<ops::insert_para>(R"(insert_para(data, /, *, section, anchor, text, before=False)
--

Inserts paragraphs next to an anchor paragraph.

They look like the anchor. The document must be one that can be written anew without a loss, such as
those that `from_json` and `restyle` give; one that the word processor saved is not.

Args:
    data: The document, a HWPX package, as bytes or bytearray.
    section: The number of the section, from 0.
    anchor: The number of a paragraph of its body, from 0.
    text: A str for one paragraph, or a sequence of str for one each, without line breaks. A str is
        never split into characters, and bytes are refused.
    before: Whether they stand above the anchor, and not below it.

Returns:
    The new document, and {"inserted": how many, "deleted": 0, "warnings"}.)"),

function<ops::restyle>(R"(restyle(data, /, *, preset)
--

Rebinds a document's fonts onto a style preset.

The Hangul face that most of the text has becomes the preset's font, in all languages. The package is
written anew, without the preview and the saved lines of the word processor; where that would lose
content, the call fails instead.

Args:
    data: The HWPX package.
    preset: Name of the preset, as `templates` lists it.

Returns:
    The new document, and {"preset", "sections", "paragraphs", "warnings"}.)"),

function<ops::set_cell>(R"(set_cell(data, /, *, table=None, at=None, right_of=None, below=None, text=None, specs=None)
--

Replaces the text of one table cell, or of a batch of them.

The package is written anew, so one with entries that this would drop, such as the preview of the
word processor, is refused: change its cells with `export_section` and `patch`. What `from_json` or
`restyle` gave is taken.

Args:
    data: The document, a HWPX package, as bytes or bytearray.
    table: The number of a table, from 0, counted through the whole document.
    at: The cell's place on the table's grid, from 0: "row,col".
    right_of: The text of the cell on its left; a colon at the end may differ.
    below: The same for the cell above it.
    text: The new text. An empty one clears the cell.
    specs: A list of {"table", "text"} with one of "at": {"row", "col"}, "right_of" and "below".
    Needed are either specs, or table, text and exactly one of at, right_of and below.

Returns:
    The new document, and {"results", "warnings"}. A result has its "table", the place that was
    "requested", the "anchor" where the cell begins, the "resolution" ("exact", or
    "covered_to_anchor" within a merged cell) and whether the cell was "cleared".)"),

function<ops::stamp>(R"(stamp(data, /, *, request, manifest=True)
--

Applies an approved stamp map, all or nothing.

Turns candidates of `stamp_plan` into click-here fields, for `fill`. It takes the packages that
`set_cell` takes.

Args:
    data: The document, a HWPX package, as bytes or bytearray.
    request: {"schema_version": 2, "source_sha256", "text", "cells"}, or (version 1) the list of
        text specs alone. A text spec is a text candidate with an "action". A cell spec has the
        candidate's "table" and "at", an "action", and may claim a "label": {"at", "text"}. An
        action is "ignore" or {"field": {"name", "hint"}}; only cells need the hint. Every
        candidate without a guard needs a spec.
    manifest: Whether to return the inventory of the output's fields. They are verified either way.

Returns:
    The new document, and {"manifest", "stamped", "stamped_cells", "ignored", "skipped_guarded",
    "warnings"}; the two before "warnings" are counts. "manifest" is there only when asked for.)"),

function<ops::export_section>(R"(export_section(data, /, *, section, styles=True)
--

Exports one section as the JSON tree `patch` takes back.

Args:
    data: The document, a HWPX package, as bytes or bytearray.
    section: The number of the section, from 0.
    styles: Whether the tree has the document's style store.

Returns:
    {"section": the tree, "warnings"}. The tree says in "preservation" where each text stands in the
    file, so that `patch` can change edited texts and leave all else as it is.)"),

function<ops::from_json>(R"(from_json(text, /, *, base=None)
--

Builds a document from the JSON tree `to_json` produces.

Without a style store in the tree, the document gets the styles of the preset "default".
The word processor's saved lines are left out; it sets the text anew.

Args:
    text: The JSON text of {"document": ..., "styles": ...}.
    base: A HWPX package, as bytes or bytearray, whose pictures the new document shows.

Returns:
    The new document, and {"paragraphs": how many its sections have, "warnings"}.)"),

function<ops::patch>(R"(patch(data, /, *, section, patch)
--

Replaces one section of a document with an edited JSON tree.

Only texts may be edited, and of those only the ones without "has_inline_markup". Any other change is
refused, even of a text in a group of drawings, a memo, a link or a master page. All other bytes of
the section, its saved lines included, and all other entries stay as they are.

Args:
    data: The document that the section was exported from, as bytes or bytearray.
    section: The number of the section, from 0.
    patch: The JSON text of the tree that `export_section` gave.

Returns:
    The new document, and {"section", "warnings"}.)"),

function<ops::to_json>(R"(to_json(data, /, *, styles=True)
--

Exports a document as the editable JSON tree.

Args:
    data: The document, a HWPX package, as bytes or bytearray.
    styles: Whether the tree has the document's style store.

Returns:
    {"document": the tree, whose JSON text `from_json` reads, "warnings"}.)"),

function<ops::convert_md>(R"(convert_md(text, /, *, preset="default", base_dir=None)
--

Builds a document from Markdown.

The images that the Markdown references are read inside the operations layer, so that the path rules
have one implementation: a relative path may not leave `base_dir`, and a missing or unreadable file
is reported, not guessed at. Without `base_dir` no file is read and every local image is reported as
dropped. Remote images are never fetched.

Args:
    text: The Markdown source, with optional YAML frontmatter.
    preset: Name of the style preset to apply.
    base_dir: Directory that relative image paths resolve against.

Returns:
    The package, and {"sections", "paragraphs", "assets", "warnings"}. "assets" has one outcome for
    each referenced image, with its "occurrence" and "kind": "embedded" (with "key" and "format"),
    "dropped" (with the "reason") or "remote".)"),

function<ops::to_md>(R"(to_md(data, /, *, mode="styled")
--

Exports a document as Markdown.

Args:
    data: The HWPX package.
    mode: "styled" (GitHub Flavored Markdown with a style front matter, and HTML for tables that are
        no plain grid), "lossy" (plain GitHub Flavored Markdown) or "lossless" (the rendering meant
        for reading back with `convert_md`: comments say what Markdown cannot). Any other name
        raises `QuireboxError` with INVALID_INPUT listing the three.

Returns:
    The Markdown text, and {"mode", "images", "warnings"}. "images" maps each referenced key to its
    bytes; the other two modes name pictures by their paths in the package, and leave it empty.)"),

function<ops::diff>(R"(diff(base, /, *, revised)
--

Compares two documents on both the Core-structure and ZIP-entry channels.

Args:
    base: The document as it was, a HWPX package, as bytes or bytearray.
    revised: The same as it is now.

Returns:
    {"identical", "note", "semantic", "package", "warnings"}. "semantic" lists what changed in the
    document, texts with their beginning "before" and "after" (None where there was or is none):
    "field_values" of click-here fields by "name", "cells" by the number of their "table", "row" and
    "col", "paragraphs" by their place "at", and counts in "structure". "raw" names the places of up
    to 100 other differences, such as those of formatting, and "raw_dropped" counts the rest.
    "package" lists the entries of the file that were "added", "removed" and "changed".)"),

function<ops::fields>(R"(fields(data, /)
--

Lists the click-here fields of a document.

Args:
    data: The document, a HWPX package, as bytes or bytearray.

Returns:
    {"fields": [...], "warnings": [...]}. A field is {"name", "hint", "current", "section",
    "fillable"}: the name and the hint may be None, "current" is the text that the field shows,
    and "fillable" says whether `fill` can replace it. Fields stand in reading order; those of
    headers and footers are left out.)"),

function<ops::inspect>(R"(inspect(data, /, *, styles=False)
--

Counts the structure of a document.

Args:
    data: The HWPX package. It is given as bytes or bytearray.
    styles: Whether to include the font, character and paragraph summaries.

Returns:
    The inspection report, with a `styles` key only when `styles` is true.
    {"metadata", "sections", "paragraphs", "tables", "images", "charts", "fields", "section_details",
    "styles", "warnings"}. The counts reach wherever paragraphs stand; "fields" are the names of the
    click-here fields. In "section_details", "top_level_..." counts what the body itself holds,
    "all_..." and "deep_..." what stands in tables, notes and boxes, too, but not on master pages.)"),

function<ops::outline>(R"(outline(data, /)
--

Lists the headings of a document in reading order.

Args:
    data: The document, a HWPX package, as bytes or bytearray.

Returns:
    {"outline": {"title", "sections", "headings", "tables", "fields", "bookmarks"}, "warnings"}. "at"
    is a place in the body: {"section", "para"}. Headings have their "text", "level" (1 to 6) and
    "source": the "outline" level of their paragraph shape, or their "style". Tables have the number
    that `read` takes ("ordinal"), their "caption", and "rows" and "cols" unless their cells overlap
    or leave holes ("addressable" is False). "fields" are as `fields` lists them.)"),

function<ops::read>(R"(read(data, /, *, section=None, paras=None, table=None, field=None)
--

Reads one addressable part of a document.

Args:
    data: The document, a HWPX package, as bytes or bytearray.
    section: The number of a section, from 0.
    paras: The paragraphs to read of the section, from 0: "3..5" (5 included) or "4".
    table: The number of a table, from 0, counted through the whole document.
    field: The name of a click-here field.
    Exactly one of section, table and field is needed.

Returns:
    {"paragraphs", "table", "fields", "warnings"}, with None for what was not asked for.
    "paragraphs": {"section", "from", "to", "paragraphs"}, each paragraph with its place ("at"),
    "kind" ("body", "heading" or "list") and "text". "table": {"ordinal", "at", "rows", "cols",
    "cells"}, each cell once with its place, spans and "text". "fields": all fields of that name,
    as `fields` lists them. Tables, images and controls are no text: "contains" lists those of a
    paragraph or cell, where there are any.)"),

function<ops::stamp_plan>(R"(stamp_plan(data, /)
--

Enumerates the stamp candidates a document offers.

Changes nothing. Copy "source_sha256" into the map for `stamp`, which then refuses a document that
has changed since.

Args:
    data: The document, a HWPX package, as bytes or bytearray.

Returns:
    {"schema_version", "source_sha256", "text", "cells", "skipped_tables", "warnings"}. "text" lists
    markers, such as check boxes and blank dates: {"section", "path", "span" (in bytes of UTF-8),
    "marker", "pattern", "guard"}. "cells" lists empty cells with a text on their left or above:
    {"table", "section", "at", "labels", "guarded"}, and "suggested_name" and "suggested_hint" where
    a label gives them. Guarded is what stands in an instruction or an example. "skipped_tables"
    are those whose cells overlap or leave holes.)"),

function<ops::validate>(R"(validate(data, /)
--

Checks a document against the Core invariants.

Args:
    data: The document, a HWPX package, as bytes or bytearray.

Returns:
    {"ok", "sections", "paragraphs", "errors", "warnings"}. "errors" holds the first broken rule, if
    there is one, and "paragraphs" counts those of the body itself.)"),

function<ops::schema>(R"(schema(*, kind="document")
--

Returns the JSON schema of one exchange payload.

Args:
    kind: "document", "exported-document" (what `to_json` returns and `from_json`
        reads) or "exported-section" (what `export_section` returns and `patch` reads).

Returns:
    The schema (draft 2020-12).)"),

function<ops::templates>(R"(templates()
--

Lists the style presets that ship with the library.

Returns:
    The presets under `presets`, each with its `name` and `description`.
    Each has its `font` and `page_size` as well.)"),

};
// clang-format on

}  // namespace quirebox::python
