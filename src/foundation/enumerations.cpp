#include "foundation/enumerations.h"

#include <algorithm>

#include <stdexcept>

namespace quirebox {

void parse_json_text(std::string_view text, DropCapStyle& value) {
    using enum DropCapStyle;
    static constexpr std::pair<std::string_view, DropCapStyle> spellings[] = {{"None", None},
                                                                              {"NONE", None},
                                                                              {"none", None},
                                                                              {"DoubleLine", DoubleLine},
                                                                              {"DOUBLE_LINE", DoubleLine},
                                                                              {"TripleLine", TripleLine},
                                                                              {"TRIPLE_LINE", TripleLine},
                                                                              {"Margin", Margin},
                                                                              {"MARGIN", Margin}};
    const auto* found = std::ranges::find(spellings, text, &std::pair<std::string_view, DropCapStyle>::first);
    if (found == std::end(spellings))
        throw std::invalid_argument("cannot parse '" + std::string(text) +
                                    "' as DropCapStyle; valid values: None, DoubleLine, TripleLine, Margin");
    value = found->second;
}

}  // namespace quirebox
