// Points in time as documents hold them.
#pragma once

#include <chrono>
#include <cstdint>
#include <string>

namespace quirebox {

/// "2021-01-23T15:54:22Z"
std::string iso_time(std::chrono::sys_seconds time);

/// The second of a time that counts in units of 100 ns since 1601.
constexpr std::chrono::sys_seconds from_file_time(std::uint64_t time) {
    return std::chrono::sys_days(std::chrono::year(1601) / 1 / 1) + std::chrono::seconds(time / 10'000'000);
}

}  // namespace quirebox
