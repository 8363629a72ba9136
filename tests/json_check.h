// Checks of the JSON form of a type.
#pragma once

#include <string>
#include <string_view>

#include "json/exchange.h"

namespace quirebox {

/// The text as it is written again after reading, or the message of the error.
template <class T>
std::string reread(std::string_view text) {
    try {
        return json_text(to_json(from_json<T>(parse_json(text))));
    } catch (const JsonError& error) {
        return error.what();
    }
}

}  // namespace quirebox
