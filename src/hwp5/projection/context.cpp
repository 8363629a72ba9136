/*
 * Does the shared work of projecting controls: splits a CtrlHeader record into id and data,
 * collects warnings and stops nesting that goes too deep. Unsupported controls are marked as
 * dropped and counted by id when met; the final report turns the counts into at most 17 warnings,
 * 16 for single ids and one for the rest.
 */
#include "hwp5/projection/context.h"

#include <algorithm>
#include <ranges>
#include <utility>

#include "hwpx/error.h"

namespace quirebox::hwp5 {
namespace {

/// "secd", or "0x0000abcd" when these are no letters.
std::string id_text(std::uint32_t id) {
    std::string letters;
    // Reads the highest byte first, so 0x73656364 becomes "secd".
    for (const unsigned first : {24, 16, 8, 0}) letters += static_cast<char>(bits(id, first, first + 7));
    return std::ranges::all_of(letters, [](char c) { return c >= ' ' && c <= '~'; }) ? letters : hex_text(id, 8);
}

}  // namespace

// A record of fewer than four bytes gets id 0 and empty data; the minimum keeps substr in range.
Hwp5Control::Hwp5Control(const Hwp5Record& record)
    : record(record),
      id(read_little_endian<std::uint32_t>(record.data, 0).value_or(0)),
      data(record.data.substr(std::min(sizeof id, record.data.size()))) {}

void ProjectionContext::skip(const Hwp5Record& record) {
    warnings.add(Hwp5Warning::UnsupportedTag, {value_text(std::to_underlying(record.kind))});
}

void ProjectionContext::drop_unsupported(const Hwp5Control& control) {
    control.record.fate = Hwp5Record::Dropped;
    ++unsupported_counts[control.id];
}

void ProjectionContext::report_unsupported() {
    constexpr std::size_t most = 16;
    for (const auto& [id, count] : unsupported_counts | std::views::take(most))
        drop("unknown_control", "unsupported ctrl '{}' dropped {} time(s) during projection", id_text(id), count);
    if (unsupported_counts.size() > most)
        drop("unknown_control", "{} more distinct unsupported ctrl ids were dropped", unsupported_counts.size() - most);
}

bool drops_for_depth(const Hwp5Record& object, unsigned depth, ProjectionContext& context) {
    if (depth < max_nesting) return false;
    const auto nests = [](const Hwp5Record& record) {
        const bool is_group = record.kind == RecordKind::ShapeComponent && record.child(RecordKind::ShapeComponent);
        return is_group || record.kind == RecordKind::ListHeader;
    };
    // A table at the cap goes whatever it holds. Other objects go only if they, or a record at
    // some level below, are a list or a group, so a plain picture survives there.
    if (Hwp5Control(object).id == id_of("tbl "))
        context.drop("table", "table nesting exceeds depth cap {}; dropping deepest table", max_nesting);
    else if (nests(object) || std::ranges::any_of(object.all_below(), nests))
        context.drop("nested_object", "nesting exceeds depth cap {}; dropping deepest object", max_nesting);
    else return false;
    object.fate = Hwp5Record::Dropped;
    return true;
}

}  // namespace quirebox::hwp5
