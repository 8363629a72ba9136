// How much a file may become. Streams inflate a hundredfold and four bytes of them can become a thousand, in the model
// and again in the package. So all is paid for before it is made, and a file that no package could hold ends early.
#pragma once

#include <cstdint>
#include <string_view>
#include <vector>

#include "hwp5/records/record.h"

namespace quirebox::hwp5 {

/// One for each file, in bytes of memory beyond those of the file itself. Throws Hwp5Error when it is spent.
class Budget {
public:
    explicit Budget(std::uint64_t file_size);

    void charge(std::string_view stream, std::uint64_t size);
    /// For what inflating adds to a stream, of which there will be so many copies.
    void charge_growth(std::string_view stream, std::string_view stored, std::string_view inflated, unsigned copies);
    /// Reads a stream that becomes one part of the package, and pays for all that its records will become.
    std::vector<Hwp5Record> read_records(std::string_view stream, std::string_view bytes);

private:
    std::uint64_t left_, most_of_part_;
};

}  // namespace quirebox::hwp5
