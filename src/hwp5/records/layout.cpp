/*
 * Ends the reading of a record at the first field that does not fit. Only that first end can set a
 * fault, and only if may_end has not been called before it.
 */
#include "hwp5/records/layout.h"

#include <utility>

#include "foundation/text.h"

namespace quirebox::hwp5 {

void FieldReader::end() {
    if (!std::exchange(has_ended_, true) && !may_end_) fault = Hwp5Error(Hwp5Error::Io, {std::string(ends_too_early)});
}

void FieldReader::end(std::size_t offset, std::string why) {
    if (!std::exchange(has_ended_, true) && !may_end_) fault = record_error(offset, std::move(why));
}

void FieldReader::text(std::string& text, std::size_t most_units) {
    const auto units = read_little_endian<std::uint16_t>(data_, place_);
    if (!units) return end(place_, "missing UTF-16 string length prefix");
    if (*units > most_units)
        return end(place_, filled("UTF-16 string length {} exceeds cap of {} code units", *units, most_units));
    const std::size_t size = 2 * std::size_t{*units};
    // Measured from the prefix on: 5 units need 2 + 10 bytes. Nothing is consumed until this
    // holds, so the fault names where the prefix stands.
    if (sizeof *units + size > data_.size() - place_)
        return end(place_, filled("truncated UTF-16 string payload: need {} bytes", size));
    skip(sizeof *units);
    text = utf8_from_utf16le(take(size));
}

}  // namespace quirebox::hwp5
