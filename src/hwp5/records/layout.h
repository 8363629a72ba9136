// How the bytes of a record become a structure. Each record is described once, by a function with a line per field:
//
//     void fields(auto& io, Example& record) {
//         io(record.flags);                   // the type of the member gives the width
//         io.skip(2);                         // bytes that nobody needs
//         io.list(record.points, record.count);
//         io.may_end();                       // files of older versions lack what follows
//         io(record.color);
//     }
//
// A member is a number, a text behind its length, an array, another described structure, or an optional one of them,
// which stays empty when the record ends before it.
#pragma once

#include <array>
#include <cstddef>
#include <cstdint>
#include <expected>
#include <optional>
#include <string>
#include <string_view>
#include <vector>

#include "foundation/little_endian.h"
#include "hwp5/error.h"

namespace quirebox::hwp5 {

inline constexpr std::size_t max_name_units = 4096, any_units = 0xFFFF;

/// Damaged records are worked around, and a file can have millions: so the first fault is kept rather than thrown.
class FieldReader {
public:
    explicit FieldReader(std::string_view data) : data_(data) {}

    template <class Value>
    void operator()(Value& value) {
        if constexpr (std::is_arithmetic_v<Value>)
            value = read_little_endian<Value>(take(sizeof value), 0).value_or(value);
        else fields(*this, value);
    }
    template <class Value, std::size_t Size>
    void operator()(std::array<Value, Size>& values) {
        for (Value& value : values) (*this)(value);
    }
    template <class Value>
    void operator()(std::optional<Value>& value) {
        (*this)(value.emplace());
        if (has_ended_) value.reset();
    }
    void operator()(std::string& name) { text(name, max_name_units); }

    /// UTF-16 behind the number of its units.
    void text(std::string& text, std::size_t most_units);
    void bytes(std::string_view& bytes, std::size_t size) { bytes = take(size); }
    void skip(std::size_t size) { take(size); }
    /// As many as there are, whatever the count claims.
    template <class Value>
    void list(std::vector<Value>& values, std::size_t count) {
        for (Value value{}; values.size() < count; values.push_back(std::move(value)))
            if ((*this)(value); has_ended_) return;
    }
    void may_end() { may_end_ = true; }

    bool has_more(std::size_t size = 1) const { return !has_ended_ && size <= data_.size() - place_; }
    std::optional<Hwp5Error> fault;

private:
    /// Empty from the first field on that does not fit.
    std::string_view take(std::size_t size) {
        if (has_ended_ || size > data_.size() - place_) return end(), std::string_view();
        place_ += size;
        return data_.substr(place_ - size, size);
    }
    void end();
    void end(std::size_t offset, std::string why);

    std::string_view data_;
    std::size_t place_ = 0;
    bool may_end_ = false, has_ended_ = false;
};

/// `record` may bring what its layout depends on.
template <class Record>
std::expected<Record, Hwp5Error> parse_record(std::string_view data, Record record = {}) {
    FieldReader reader(data);
    reader(record);
    if (reader.fault) return std::unexpected(std::move(*reader.fault));
    return record;
}

}  // namespace quirebox::hwp5
