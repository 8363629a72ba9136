// What the projections of one document share, and how they call one another: texts hold objects, objects hold texts.
#pragma once

#include <cstdint>
#include <map>
#include <optional>
#include <string>
#include <vector>

#include "core/document.h"
#include "hwp5/projection/assets.h"
#include "hwp5/records/record.h"
#include "hwp5/warning.h"
#include "hwpx/mapping/stand_ins.h"

namespace quirebox::hwp5 {

/// A CtrlHeader record.
struct Hwp5Control {
    explicit Hwp5Control(const Hwp5Record& record);

    const Hwp5Record& record;
    std::uint32_t id = 0;
    std::string_view data;  ///< behind the id
};

/// By the number of their memo, until that takes them.
using MemoTexts = std::map<std::uint32_t, Siblings>;

/// The width and height in which each picture is first shown, by its number.
using PictureSizes = std::map<std::uint16_t, std::pair<std::int32_t, std::int32_t>>;

/// What belongs to the section that is being projected.
struct SectionState {
    Section section{};
    bool has_definition = false;
    MemoTexts memo_texts{};
};

struct ProjectionContext {
    const std::vector<std::string>& section_streams;
    Hwp5Warnings& warnings;
    Assets& assets;
    Budget& budget;
    SectionState current{};
    MemoTexts last_memo_texts{};                  ///< of the last section, where those of all sections may stand
    std::optional<PictureSizes> picture_sizes{};  ///< none until a picture lacks a size of its own
    std::map<std::uint32_t, std::uint64_t> unsupported_counts{};  ///< by the ids of controls
    std::size_t placeholders = 0;                                 ///< cells and rows that the file has no record of
    std::size_t floating_objects = 0;

    void drop(std::string_view control, std::string_view reason, const auto&... values) {
        warnings.add(Hwp5Warning::DroppedControl, {std::string(control), filled(reason, values...)});
    }
    void fall_back(std::string_view subject, std::string_view reason, const auto&... values) {
        warnings.add(Hwp5Warning::ProjectionFallback, {std::string(subject), filled(reason, values...)});
    }
    /// Tells of a record that is unknown or damaged.
    void skip(const Hwp5Record& record);
    /// Drops a control with all that it holds. One warning at the end tells of all with its id.
    void drop_unsupported(const Hwp5Control& control);
    void report_unsupported();

    /// None when there is no record, and with a warning when it is damaged.
    template <class Layout>
    std::optional<Layout> parse(const Hwp5Record* record, Layout start = {}) {
        if (!record) return {};
        if (auto parsed = parse_record(record->data, std::move(start))) return std::move(*parsed);
        return skip(*record), std::nullopt;
    }
};

/// For the layouts that may end anywhere, and where zeros are as good as anything for a record that is too short.
template <class Layout>
Layout parse_leniently(std::string_view data) {
    return parse_record<Layout>(data).value_or(Layout{});
}

/// 0 stands for none.
template <class Value>
std::optional<Value> unless_zero(std::uint32_t number) {
    if (number == 0) return {};
    return Value{number};
}

/// Drops a control or a member of a group that would nest lists or groups deeper than packages may, and says whether
/// it did.
bool drops_for_depth(const Hwp5Record& object, unsigned depth, ProjectionContext& context);

// ---- Text. `depth` is the number of lists and groups around the paragraph, or around the one that holds the list.

/// None for a record that is damaged or of another kind.
std::optional<Paragraph> project_paragraph(const Hwp5Record& record, unsigned depth, ProjectionContext& context);
std::vector<Paragraph> project_paragraph_list(Siblings paragraphs, unsigned depth, ProjectionContext& context);
Paragraph empty_paragraph();

// ---- Objects: each appends what it becomes, which may be nothing or several runs' worth

void project_table(const Hwp5Control& control, unsigned depth, ProjectionContext& context, RunContents& contents);
void project_equation(const Hwp5Control& control, unsigned depth, ProjectionContext& context, RunContents& contents);
void project_drawing(const Hwp5Control& control, unsigned depth, ProjectionContext& context, RunContents& contents);

}  // namespace quirebox::hwp5
