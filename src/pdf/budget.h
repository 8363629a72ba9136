// The one account of work that a render has. A small file can ask for any amount, so all that it can repeat is paid
// from here: in the layout, in decoding pictures and in Cairo.
#pragma once

#include <cstddef>

#include "pdf/faults.h"
#include "pdf/page.h"

namespace quirebox::pdf {

/// Counted, never timed, so that the same input gives the same result. One is about a nanosecond where the prices were
/// measured.
using Work = double;

/// Of the layout. Those of Cairo are in tariff.cpp, those of pictures beside their decoders.
namespace price {
inline constexpr Work step = 20;     ///< a byte or an entry that is looked at
inline constexpr Work point = 200;   ///< of a path
inline constexpr Work thing = 1000;  ///< a line, a cell, an object, a piece of text
}  // namespace price

class Budget {
public:
    /// A large file may take longer: it asks for no more than it brings.
    Budget(std::size_t file_size, const Faults& faults);
    Budget(const Budget&) = delete;

    /// Fails the render beyond the limit.
    void spend(Work work) {
        if (!((spent_ += work) <= limit_)) faults_.fail(RenderFault::INVALID_CACHE, "the pages take too much work");
    }
    /// Spends on what a page can do without, an ornament or a picture, unless too little would be left for the rest.
    bool afford(Work work);

    // Marks wait in memory until their page is complete. The most that ever waits is paid for, too.
    void hold(std::size_t new_marks, std::size_t their_glyphs = 0);
    void hold_copy(const Marks& marks);
    void release(const Page& page);

    Work spent() const { return spent_; }
    Work limit() const { return limit_; }

private:
    Work limit_, spent_ = 0;
    double held_ = 0, most_held_ = 0;  ///< bytes
    const Faults& faults_;
};

}  // namespace quirebox::pdf
