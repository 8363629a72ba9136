#include "hwpx/edit/error.h"

#include "foundation/text.h"

namespace quirebox {

std::string quoted_list(const std::vector<std::string>& texts) {
    std::string list;
    for (const std::string& text : texts) list.append(list.empty() ? "" : ", ").append(quirebox::quoted(text));
    return "[" + list + "]";
}

}  // namespace quirebox
