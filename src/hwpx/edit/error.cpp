/*
 * Joins texts with a comma and a blank for messages; the quoted form quotes each text first and
 * brackets the whole, so no texts give [].
 */
#include "hwpx/edit/error.h"

#include "foundation/text.h"

namespace quirebox {

std::string plain_list(const std::vector<std::string>& texts) {
    std::string list;
    for (const std::string& text : texts) list.append(list.empty() ? "" : ", ").append(text);
    return list;
}

std::string quoted_list(const std::vector<std::string>& texts) {
    std::vector<std::string> items;
    for (const std::string& text : texts) items.push_back(quirebox::quoted(text));
    return "[" + plain_list(items) + "]";
}

}  // namespace quirebox
