/*
 * Writes a path as text: keys are joined by dots, and positions stand in brackets without one.
 */
#include "core/tree_path.h"

namespace quirebox {

std::string path_text(const TreePath& path) {
    std::string text;
    for (const TreeStep& step : path) {
        if (!step.is_key()) text.append("[").append(std::to_string(step.index)).append("]");
        else text.append(text.empty() ? "" : ".").append(step.key);
    }
    return text;
}

}  // namespace quirebox
