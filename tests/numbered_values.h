// Values of the model in which everything is set, each part to something else, so that a lost or swapped one shows.
// Paragraphs hold a plain text.
#pragma once

#include "core/document.h"
#include "json/engine.h"

namespace quirebox {

// All values come from one counter, which each number, text, flag and choice moves on by one, so
// that neighbouring fields differ. `fill` goes down into records, lists and optional values until
// it reaches these. The same start gives the same values again.
class NumberedValues {
public:
    /// Enumerations and flags go through their values as `first` grows.
    explicit NumberedValues(unsigned first) : next_(first) {}

    template <class T>
    T make() {
        // Starts from the defaults, because `fill` leaves some parts alone, such as SavedId and
        // OwnSize.
        T value{};
        fill(value);
        return value;
    }

private:
    unsigned next() { return next_++; }

    void fill(bool& value) { value = next() % 2 == 0; }
    void fill(std::string& text) { text = "글 <" + std::to_string(next()) + ">"; }
    void fill(SavedId&) {}
    void fill(OwnSize&) {}
    void fill(Run& run) { run.content = make<std::string>(); }
    // Ends the descent: a paragraph gets one run with a text. Filling its fields one by one could
    // lead through tables and controls to paragraphs again, without end.
    void fill(Paragraph& paragraph) { paragraph.runs = {make<Run>()}; }
    void fill(PageOffsets& offsets) {
        for (HwpUnit& side : offsets) fill(side);
    }
    void fill(TextLayout& layout) { fill(layout.direction), fill(layout.wrap); }
    void fill(CellZone& zone) {
        for (auto* value : {&zone.start_row, &zone.start_col, &zone.end_row, &zone.end_col, &zone.border_fill_id})
            fill(*value);
    }
    void fill(NoteLayout& notes) {
        fill(notes.line_length), fill(notes.line_color);
        notes.line_type = next() % 2 ? BorderLineType::Dot : BorderLineType::None;  // packages lack some
        // Whole millimetres from 0 to 4.
        notes.line_width = HwpUnit::from_mm(next() % 5);
        for (auto* gap : {&notes.above_line, &notes.below_line, &notes.between_notes}) fill(*gap);
    }
    void fill(ImageLook& look) {
        fill(look.brightness), fill(look.contrast);
        fill(look.effect), fill(look.alpha);
    }
    void fill(ImageCrop& crop) {
        for (auto* value : {&crop.left, &crop.right, &crop.top, &crop.bottom, &crop.image_width, &crop.image_height})
            fill(*value);
    }

    // Takes the types without an overload of their own above, which would win for an exact match,
    // and chooses by the kind of type.
    template <class T>
    void fill(T& value) {
        // Gives 1 to 200 and then starts again, so a number is not mistaken for a default of 0.
        if constexpr (std::is_arithmetic_v<T>) value = static_cast<T>(1 + next() % 200);
        else if constexpr (NamedNumber<T>) fill(value.value);
        else if constexpr (Optional<T>) fill(value.emplace());
        else if constexpr (Boxed<T>) fill(*value);
        else if constexpr (Pair<T>) fill(value.first), fill(value.second);
        else if constexpr (FixedArray<T>)
            for (auto& item : value) fill(item);
        else if constexpr (List<T>) {
            // Two items, so that swapped or merged ones show.
            value.resize(2);
            for (auto& item : value) fill(item);
        } else if constexpr (describe::Enumeration<T>) value = static_cast<T>(next() % describe::names<T>.list.size());
        else if constexpr (OpenEnumeration<T>) {
            // The raw text is filled only for a value that is open, since a known one has its own
            // spelling.
            fill(value.value);
            if (value.is_open()) fill(value.raw);
        } else if constexpr (describe::Union<T>) {
            // The counter chooses the alternative, so starts that follow one another go through
            // all of them.
            with_alternative<T>(next() % describe::alternatives<T>.size(),
                                [&]<std::size_t I> { fill(value.template emplace<I>()); });
        } else [&]<std::size_t... I>(std::index_sequence<I...>) {
                (fill_field<describe::field_lines<T>[I]>(value), ...);
            }
        (std::make_index_sequence<describe::field_lines<T>.size()>{});
    }

    // A field is known by the source line on which it is declared. The description found for that
    // line gives its type, to which the untyped pointer from `member` is cast.
    template <int Line, class T>
    void fill_field(T& record) {
        constexpr auto field = T::field_here(describe::OnLine<Line>{});
        fill(*static_cast<typename decltype(field)::Value*>(member(&record, field)));
    }

    unsigned next_;
};

}  // namespace quirebox
