/*
 * Fills the places from left to right in one pass, so a "{}" inside an inserted value stays as it
 * is.
 */
#include "foundation/message.h"

namespace quirebox {

std::string fill_message(std::string_view message, std::span<const std::string> values) {
    std::string result;
    for (const std::string& value : values) {
        const std::size_t place = message.find("{}");
        // Values left over are dropped; places left over stay in the text.
        if (place == message.npos) break;
        result.append(message.substr(0, place)).append(value);
        message.remove_prefix(place + 2);
    }
    return result.append(message);
}

}  // namespace quirebox
