/*
 * Turns the header that objects share into a size, a placement and a caption, and saves texts that
 * would otherwise be lost with their object. An Object for a control in the text parses the
 * header, derives the placement from it and takes the caption from the list before the body. Its
 * contents are then added, and keep_caption comes last, so that a caption nobody took follows as a
 * text box. Members of a group start from a box instead and share the context of their group.
 * Equations are projected here from beginning to end and show this order.
 */
#include "hwp5/projection/object.h"

#include <utility>

namespace quirebox::hwp5 {
namespace {

// The code has two bits, so 3 is the one value past Para.
ObjectRelativeTo project_vertical_origin(std::uint32_t code, ProjectionContext& context) {
    if (code == 3)
        context.fall_back(
            "object_placement.vert_rel_to",
            "gso property word vertRelTo bits 3-4 = 3 is outside the HWP5 reference range (0=Paper 1=Page "
            "2=Para); falling back to Paper");
    return value_up_to(ObjectRelativeTo::Para, code);
}

ObjectTextWrap project_text_wrap(std::uint32_t code, ProjectionContext& context) {
    using enum ObjectTextWrap;
    // Codes 4 and 5 repeat the meanings of 2 and 3. Three bits can also hold 6 and 7, which are
    // reported below.
    constexpr ObjectTextWrap wraps[] = {Square, TopAndBottom, BehindText, InFrontOfText, BehindText, InFrontOfText};
    if (code >= std::size(wraps))
        context.fall_back("object_placement.text_wrap",
                          "gso property word textWrap bits 21-23 = {} is outside the HWP5 reference range (0..=5); "
                          "falling back to Square",
                          code);
    return meaning_of(code, wraps);
}

ObjectPlacement project_object_placement(const record::ObjectHeader& header, ProjectionContext& context) {
    using enum ObjectRelativeTo;
    const std::uint32_t attribute = header.attribute;
    ObjectPlacement place{.treat_as_char = bit(attribute, 0), .z_order = header.z_order};
    // An object that stands in the line like a character has no origin, offset or wrapping. The
    // rest keeps its defaults, and no warning is given for bits that do not matter.
    if (place.treat_as_char) return place;
    place.vert_rel_to = project_vertical_origin(bits(attribute, 3, 4), context);
    // All four values of the two bits are in the array, so no fallback is needed. The order
    // differs from the vertical one, which has no column.
    place.horz_rel_to = std::array{Paper, Page, Column, Para}[bits(attribute, 8, 9)];
    place.vert_align = value_up_to(ObjectVertAlign::Outside, bits(attribute, 5, 7));
    place.horz_align = value_up_to(ObjectHorzAlign::Outside, bits(attribute, 10, 12));
    place.vert_offset = length_of(header.y);
    place.horz_offset = length_of(header.x);
    place.flow_with_text = bit(attribute, 13) && place.vert_rel_to.value == Para;
    // Moving with the text rules out overlap. With bits 13 and 14 both set, an object placed from
    // its paragraph flows and may not overlap; one placed from the page may overlap and does not
    // flow.
    place.allow_overlap = bit(attribute, 14) && !place.flow_with_text;
    place.text_wrap = project_text_wrap(bits(attribute, 21, 23), context);
    if (place.text_wrap.value == ObjectTextWrap::Square)
        place.text_flow = static_cast<ObjectTextFlow>(bits(attribute, 24, 25));
    return place;
}

/// Over the text, counted from the corner of whatever holds it.
ObjectPlacement floating_placement(std::int32_t x, std::int32_t y) {
    return {
        .text_wrap = ObjectTextWrap::InFrontOfText,
        .treat_as_char = false,
        .allow_overlap = true,
        .vert_rel_to = ObjectRelativeTo::Paper,
        .horz_rel_to = ObjectRelativeTo::Paper,
        .vert_offset = length_of(y),
        .horz_offset = length_of(x),
    };
}

Caption project_caption(const Hwp5Record& list, const Hwp5Record& control, const Object& object) {
    const auto header = parse_leniently<record::CaptionHeader>(list.data);
    Caption caption{
        .side = static_cast<CaptionSide>(bits(header.attribute, 0, 1)),
        .gap = header.gap,
        .paragraphs = project_paragraph_list(paragraphs_behind(list, control), object.depth, object.context),
    };
    // Left unset when the caption is as wide as its object or the header gives no width.
    if (header.width > 0 && header.width != object.header.width) caption.width = length_of(header.width);
    return caption;
}

constexpr std::string_view text_follows =
    "its object is dropped or has no place for it; the text follows as a text box";

/// Of an equation without a size of its own.
HwpUnit size_or(HwpUnit size, HwpUnit usual) { return size.value > 0 ? size : usual; }

}  // namespace

Object::Object(const Hwp5Control& control, const Hwp5Record* body, unsigned depth, ProjectionContext& context,
               RunContents& contents)
    : header(parse_leniently<record::ObjectHeader>(control.data)),
      placement(project_object_placement(header, context)),
      depth(depth),
      context(context),
      contents(contents) {
    // Adds one for an object that floats and nothing for one in the line.
    context.floating_objects += !placement.treat_as_char;
    const Hwp5Record* list = control.record.child(RecordKind::ListHeader);
    // Children lie in the order of the file, so comparing the pointers tells which comes first. A
    // list behind the body belongs to the body and is no caption.
    if (list && body && list < body) caption = project_caption(*list, control.record, *this);
}

Object::Object(const record::ObjectHeader& box, const Object& group, RunContents& contents)
    : header(box),
      placement(floating_placement(box.x, box.y)),
      depth(group.depth + 1),
      context(group.context),
      contents(contents) {}

void Object::keep_text(std::string_view subject, std::vector<Paragraph> paragraphs) const {
    // The warning is given only when a box was really added.
    if (add_plain_text_box(std::move(paragraphs), width(), height(), contents))
        context.fall_back(subject, text_follows);
}

void Object::keep_caption() {
    // Has to follow the object's own contents, which begin at first_content. take_caption empties
    // the caption, so a second call does nothing.
    if (caption && add_caption_box(*take_caption(), width(), height(), placement, first_content, contents))
        context.fall_back("object.caption", text_follows);
}

void project_equation(const Hwp5Control& control, unsigned depth, ProjectionContext& context, RunContents& contents) {
    const Hwp5Record* body = control.record.child(RecordKind::EqEdit);
    // Leaves before an Object is built, so a control without a body is not counted as floating.
    if (!body) return context.drop_unsupported(control);
    Object object(control, body, depth, context, contents);
    auto record = context.parse<record::EqEdit>(body);
    // Even without a script the code goes on to keep_caption, so the caption outlives the
    // equation.
    if (record && record->script.empty()) {
        context.drop("equation", "the script is empty; dropping equation");
    } else if (record) {
        control::Equation equation{
            .script = std::move(record->script),
            .width = size_or(object.width(), 8779),
            .height = size_or(object.height(), 2600),
            .base_line = 71,
            .font = "HancomEQN",
            .inst_id = object.id(),
            .placement = object.placement,
        };
        // A height of 0 leaves the default base unit.
        if (record->char_height != 0) equation.base_unit = record->char_height;
        add_control(contents, std::move(equation));
    }
    // The equation never takes its caption, so it comes out as a text box here.
    object.keep_caption();
}

}  // namespace quirebox::hwp5
