#include "hwpx/schema/text.h"

namespace quirebox {

std::string_view plain_text(const HxTextPart& part) {
    static constexpr std::string_view marks[] = {"", "\n", "\t", "\x1F", "\u00A0", "", "", "", ""};  // by kind of part
    static_assert(std::size(marks) == std::variant_size_v<HxTextPart>);
    const auto* characters = std::get_if<std::string>(&part);
    return characters ? std::string_view(*characters) : marks[part.index()];
}

std::string plain_text(const HxText& text) {
    std::string plain;
    for (const HxTextPart& part : text.parts) plain += plain_text(part);
    return plain;
}

}  // namespace quirebox
