// A function's signature, read at compile time from the first line of its docstring.
#pragma once

#include <algorithm>
#include <array>
#include <cstddef>
#include <string_view>

namespace quirebox::python {

struct Parameter {
    std::string_view name;
    std::string_view initial;  ///< the text after "="; empty when the parameter is required
    bool positional = false;   ///< by position only; all others by keyword only

    constexpr bool required() const { return initial.empty(); }
};

struct Signature {
    std::array<char, 32> name{};
    std::array<Parameter, 8> parameters{};
    std::size_t size = 0;

    /// `text` begins like "diff(base, /, *, revised)" and a line break.
    consteval explicit Signature(std::string_view text) {
        text = text.substr(0, text.find(")\n"));
        const auto open = text.find('(');
        std::ranges::copy(text.substr(0, open), name.begin());
        text.remove_prefix(open + 1);
        while (!text.empty()) {
            const auto entry = text.substr(0, text.find(", "));
            text.remove_prefix(std::min(text.size(), entry.size() + 2));
            if (entry == "/")
                for (auto& before : parameters) before.positional = !before.name.empty();
            else if (entry != "*") {
                const auto equals = std::min(entry.size(), entry.find('='));
                parameters[size++] = {entry.substr(0, equals), entry.substr(std::min(entry.size(), equals + 1))};
            }
        }
    }
};

}  // namespace quirebox::python
