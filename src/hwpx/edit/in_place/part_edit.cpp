/*
 * Collects changes to one part as splices against its source bytes and applies them together at
 * the end. The edit methods only add to that list, so the parsed tree and its offsets stay those
 * of the input however many edits are made. Methods that write new XML also count its nodes and
 * the characters that were dropped. apply_edits then uses up the splices of each edit, gathers the
 * warnings and rebuilds the package.
 */
#include "hwpx/edit/in_place/part_edit.h"

#include <utility>

#include "core/error.h"
#include "core/validation.h"
#include "hwpx/namespaces.h"
#include "hwpx/writer/context.h"
#include "xml/characters.h"
#include "xml/parser.h"

namespace quirebox {
namespace {

/// The prefix of a run or a text is the one of all that stands in it.
XmlPrefix prefix_of(const XmlNode& element) {
    // A name without a colon gives an empty prefix: `hp:t` gives `hp`, a plain `t` gives nothing.
    const std::size_t colon = element.name().find(':');
    return {"hp", std::string(element.name().substr(0, colon == std::string_view::npos ? 0 : colon))};
}

/// What stands between the tags of a written element.
std::string_view content_of(std::string_view element) {
    // In `<hp:t>ab</hp:t>` the content runs from 6 to the last `<` at 8, which gives `ab`. In
    // `<hp:t/>` the first `>` is also the last byte, so there is no content.
    const std::size_t begin = element.find('>') + 1;
    return begin == element.size() ? "" : element.substr(begin, element.rfind('<') - begin);
}

/// For an element without attributes.
std::string with_escaped_quotes(std::string_view element) {
    // Quotes around attribute values would be replaced as well, which is why the element must not
    // have any.
    std::string xml;
    for (const char byte : element) {
        if (byte == '"') xml += "&quot;";
        else xml += byte;
    }
    return xml;
}

/// `span` is a part of the element's content. An element that closes itself gets an end tag.
Splice write_into(const XmlNode& element, XmlSpan span, std::string_view xml) {
    // A self-closing element ends in the two bytes `/>`. Those are replaced and `span` is not
    // used: `<hp:t/>` with `ab` becomes `<hp:t>ab</hp:t>`.
    if (!element.is_self_closing()) return {span, std::string(xml)};
    std::string rest;
    append(rest, ">", xml, "</", element.name(), ">");
    return {{element.end - 2, element.end}, std::move(rest)};
}

/// Of the run itself: the first one of a section often holds a header with texts of its own.
const XmlNode* find_empty_text(const XmlNode& run) {
    const XmlNode* child = run.first_child;
    while (child && (child->local_name() != "t" || child->first_child)) child = child->next;
    return child;
}

}  // namespace

void PartEdit::set_text(const XmlNode& holder, std::string_view text) {
    // A run reuses its first empty `t`, if it has one.
    const XmlNode* element = holder.local_name() == "t" ? &holder : find_empty_text(holder);
    XmlWriter out({prefix_of(element ? *element : holder)});
    write_element("hp:t", marked_text(text), out);
    count_written(out);
    const std::string xml = with_escaped_quotes(out.output());
    // Where an element exists only its content is replaced, so its start tag keeps its bytes and
    // attributes. Otherwise the whole new element goes in at the end of the run's content.
    if (element) splices_.push_back(write_into(*element, element->content(), content_of(xml)));
    else splices_.push_back(write_into(holder, {holder.content_end, holder.content_end}, xml));
}

void PartEdit::insert_paragraphs(std::uint32_t place, const std::vector<Paragraph>& paragraphs, std::size_t index) {
    XmlWriter out(prefixes_at(part_.xml.root()));
    EncodeContext context;
    // The paragraphs share one context, and the index goes up by one for each: from 5, three
    // paragraphs are encoded as 5, 6 and 7.
    for (const Paragraph& paragraph : paragraphs)
        write_element("hp:p", encode_paragraph(paragraph, index++, 0, context), out);
    count_written(out);
    splices_.push_back({{place, place}, out.take()});
}

void PartEdit::set_attribute(const XmlNode& element, const XmlAttribute& attribute, std::string value) {
    splices_.push_back({part_.xml.value_span(element, attribute), std::move(value)});
}

void PartEdit::remove_saved_lines(const XmlNode& paragraph) {
    if (const XmlNode* lines = saved_lines_of(paragraph)) remove(*lines);
}

void PartEdit::count_written(const XmlWriter& out) {
    for (const XmlWriter::Dropped& dropped : out.dropped()) dropped_ += dropped.count;
    // Removed or replaced nodes are not subtracted, so the sum can be above the real count and the
    // limit errs on the strict side.
    new_nodes_ += out.node_count();
    if (part_.xml.node_count() + new_nodes_ > max_part_nodes)  // nobody could read it again
        throw invalid_structure("a part would exceed limit of {} elements and texts", {std::to_string(max_part_nodes)});
}

EditedPackage apply_edits(std::string_view package, const HwpxDecoded& decoded, std::span<PartEdit> edits) {
    EditedPackage edited{.read_warnings = decoded.warnings};
    std::map<std::string, std::string> parts;
    for (PartEdit& edit : edits) {
        if (edit.splices_.empty()) continue;
        const SourcePart& part = edit.part_;
        if (edit.dropped_) edited.write_warnings.push_back(XmlForbiddenCharsRemoved{part.name, "hp:t", edit.dropped_});
        // The splices are moved out, so an edit can be applied only once.
        std::string xml = apply_splices(part.xml.source(), std::move(edit.splices_));
        // A part that comes out unchanged is not replaced. If none is left, replace_parts returns
        // the input bytes.
        if (xml != part.xml.source()) parts.emplace(part.name, std::move(xml));
    }
    edited.bytes = replace_parts(package, parts);
    return edited;
}

std::string as_read_back(std::string_view text) {
    std::string result;
    // This is the split that set_text writes from, so both agree on what is a mark and what is
    // plain characters.
    for (const HxTextPart& part : marked_text(text).parts) {
        const auto* characters = std::get_if<std::string>(&part);
        result += characters ? strip_xml_invalid_chars(*characters) : std::string(plain_text(part));
    }
    return result;
}

// The handler covers the whole body and keeps the message, so callers have only HwpxError to deal
// with.
void require_valid(const Document& document) try { validate_document(document); } catch (const CoreError& error) {
    throw HwpxError(HwpxError::Core, {error.message});
}

}  // namespace quirebox
