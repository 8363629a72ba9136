// Why an edit is refused. A package that cannot be read or written at all ends in a HwpxError instead.
#pragma once

#include <concepts>
#include <string>
#include <string_view>
#include <vector>

#include "core/error_code.h"
#include "foundation/message.h"

namespace quirebox {

class EditError : public Failure {
public:
    /// Each "{}" of the message stands for the next value, a text or a number.
    EditError(ErrorCode code, std::string_view message, const auto&... values)
        : Failure(fill_message(message, std::vector<std::string>{text_of(values)...})), code(code) {}

    ErrorCode code;

private:
    static std::string text_of(std::string_view text) { return std::string(text); }
    static std::string text_of(std::integral auto number) { return std::to_string(number); }
};

/// For messages: a, b.
std::string plain_list(const std::vector<std::string>& texts);
/// For messages: ["a", "b"].
std::string quoted_list(const std::vector<std::string>& texts);

}  // namespace quirebox
