// The one account of work that a render has. A small file can ask for any amount, so all that it can repeat is paid
// from here: in the layout, in decoding pictures and in Cairo.
#pragma once

#include <cstddef>

#include "pdf/faults.h"

namespace quirebox::pdf {

/// Counted, never timed, so that the same input gives the same result. One is about a nanosecond where the prices were
/// measured. What stays in memory until its page is drawn costs at least 8 for each byte.
using Work = double;

/// Of the layout. Those of Cairo and of the decoders stand beside their calls.
namespace price {
inline constexpr Work step = 20;     ///< a byte or an entry that is looked at
inline constexpr Work point = 200;   ///< of a path
inline constexpr Work thing = 1000;  ///< a line, a cell, an object, a piece of text
}  // namespace price

class Budget {
public:
    /// A large file may take longer: it has not asked for more than it brought.
    Budget(std::size_t file_size, const Faults& faults)
        : limit_(for_any_file + for_byte * file_size), faults_(faults) {}
    Budget(const Budget&) = delete;

    /// Fails the render beyond the limit.
    void spend(Work work) {
        if (!((spent_ += work) <= limit_)) faults_.fail(RenderFault::INVALID_CACHE, "the pages take too much work");
    }
    /// For marks that the layout has made. Each table and box around them will move them again.
    void spend_on_marks(std::size_t count) { spend(count * (price::thing + price::point * faults_.path.size())); }

    /// Spends on what a page can do without, an ornament or a picture, unless too little would be left for the rest.
    bool afford(Work work) {
        if (!(extras_ + work <= limit_ - kept_from_extras && spent_ + work <= limit_)) return false;
        extras_ += work;
        spent_ += work;
        return true;
    }

    double share_spent() const { return spent_ / limit_; }

private:
    static constexpr Work for_any_file = 18e9, for_byte = 2000, kept_from_extras = for_any_file / 3;

    Work limit_, spent_ = 0, extras_ = 0;
    const Faults& faults_;
};

}  // namespace quirebox::pdf
