#include "hwpx/schema/text.h"

#include <string_view>

namespace quirebox {

std::string plain_text(const HxText& text) {
    static constexpr std::string_view marks[] = {"", "\n", "\t", "\x1F", "\u00A0", "", "", "", ""};  // by kind of part
    static_assert(std::size(marks) == std::variant_size_v<HxTextPart>);
    std::string plain;
    for (const HxTextPart& part : text.parts) {
        const auto* characters = std::get_if<std::string>(&part);
        plain += characters ? std::string_view(*characters) : marks[part.index()];
    }
    return plain;
}

}  // namespace quirebox
