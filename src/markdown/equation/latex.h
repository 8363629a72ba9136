// The word processor's equation scripts as LaTeX.
#pragma once

#include <string>
#include <string_view>

namespace quirebox {

/// "{a} over {b}" is "\frac{a}{b}". The result can stand between dollar signs, also in the cell of a table: it is one
/// line without "$", "|" or "`" and without a blank at either end. It is empty for a script that shows nothing.
/// Never fails: what has no meaning stays as it is written.
std::string equation_to_latex(std::string_view script);

}  // namespace quirebox
