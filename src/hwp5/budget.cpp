#include "hwp5/budget.h"

#include <algorithm>

#include "core/text_positions.h"
#include "hwp5/error.h"
#include "hwp5/records/text.h"

namespace quirebox::hwp5 {
namespace {

/// A file of a few megabytes stays below a gigabyte. Larger ones get more than real ones need for each of their bytes.
constexpr std::uint64_t least_total = 640 << 20, most_total = 2048ULL << 20, per_file_byte = 128;
/// A part takes a multiple of its size while it is being written, so it gets a third of the total, or five times what
/// it may hold in a package. Real prose can need eight times that.
constexpr std::uint64_t least_of_part = 256 << 20;

/// Each control character ends a piece of the text, and may end a run.
std::uint64_t control_characters(std::string_view text) {
    std::uint64_t count = 0;
    for (std::size_t place = 0; const auto unit = read_little_endian<char16_t>(text, 2 * place); ++place) {
        if (*unit >= u' ') continue;
        ++count;
        if (record::is_wide(*unit)) place += TextPositions::control_width - 1;
    }
    return count;
}

/// About the most that a record becomes, in the model and as XML together. Its size stands for the lists and texts in
/// it.
std::uint64_t cost_of(const Hwp5Record& record) {
    constexpr std::uint64_t run = 160;
    const std::uint64_t size = record.data.size();
    const auto further_runs = [](std::uint64_t count) { return run * (std::max<std::uint64_t>(count, 1) - 1); };
    switch (record.kind) {
        using enum RecordKind;
        case ParaHeader: return 120 + run;
        case ParaText: return 3 * size + further_runs(control_characters(record.data));
        case ParaCharShape: return further_runs(size / record::ParaCharShape::size);
        case ParaLineSeg: return 6 * size;
        case ListHeader: return 800;
        case CtrlHeader:
        case CtrlData:
        case EqEdit:
        case ShapeComponentTextArt:
        case FaceName:
        case Style: return 800 + 8 * size;
        case Table:
        case ShapeComponentPolygon:
        case ShapeComponentCurve: return 400 + 16 * size;
        case ShapeComponent:
        case BorderFill:
        case CharShape:
        case ParaShape: return 1800 + 12 * size;
        case TabDef:
        case Numbering:
        case Bullet: return 400 + 48 * size;
        default: return 0;
    }
}

[[noreturn]] void refuse(std::string_view stream) {
    throw Hwp5Error(Hwp5Error::Cfb, {filled("with '{}' the content exceeds what a package can hold", stream)});
}

}  // namespace

Budget::Budget(std::uint64_t file_size)
    : left_(std::clamp(per_file_byte * file_size, least_total, most_total)),
      most_of_part_(std::max(left_ / 3, least_of_part)) {}

void Budget::charge(std::string_view stream, std::uint64_t size) {
    if (size > left_) refuse(stream);
    left_ -= size;
}

void Budget::charge_growth(std::string_view stream, std::string_view stored, std::string_view inflated,
                           unsigned copies) {
    if (inflated.size() > stored.size()) charge(stream, copies * (inflated.size() - stored.size()));
}

std::vector<Hwp5Record> Budget::read_records(std::string_view stream, std::string_view bytes) {
    std::vector<Hwp5Record> records = read_record_stream(bytes);
    std::uint64_t cost = records.size() * 2 * sizeof(Hwp5Record);  // their list grows by doubling
    for (const Hwp5Record& record : records) cost += cost_of(record);
    if (cost > most_of_part_) refuse(stream);
    charge(stream, cost);
    return records;
}

}  // namespace quirebox::hwp5
