/*
 * Splits a UTC second into its calendar date and its time of day, and prints both in fixed-width
 * fields.
 */
#include "foundation/iso_time.h"

#include <cstdio>

namespace quirebox {

std::string iso_time(std::chrono::sys_seconds time) {
    // Rounds down and not towards zero, so the clock part stays between 00:00:00 and 23:59:59
    // before 1970 too.
    const auto day = std::chrono::floor<std::chrono::days>(time);
    const std::chrono::year_month_day date(day);
    const std::chrono::hh_mm_ss clock(time - day);
    char text[40];
    std::snprintf(text, sizeof text, "%04d-%02u-%02uT%02d:%02d:%02dZ", static_cast<int>(date.year()),
                  static_cast<unsigned>(date.month()), static_cast<unsigned>(date.day()),
                  static_cast<int>(clock.hours().count()), static_cast<int>(clock.minutes().count()),
                  static_cast<int>(clock.seconds().count()));
    return text;
}

}  // namespace quirebox
