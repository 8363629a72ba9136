// The script of an equation.
#include "foundation/text.h"
#include "harness.h"
#include "markdown/equation/latex.h"

void quirebox::fuzz::try_input(std::string_view input) {
    if (!is_utf8(input)) return;  // no document holds anything else
    const std::string latex = equation_to_latex(input);
    require(is_utf8(latex), "Python can take the formula");
    require(latex.find_first_of("$|`\n\r") == latex.npos && !latex.starts_with(' ') && !latex.ends_with(' '),
            "the formula can stand between dollar signs");
    int depth = 0;
    for (std::size_t i = 0; i < latex.size() && depth >= 0; ++i) {
        // A backslash takes the next character with it, so `\{` leaves the depth alone, and one at
        // the very end would escape the dollar sign behind the formula. The loop stops below zero,
        // so `}{` fails although it sums to zero.
        if (latex[i] == '\\') require(++i < latex.size(), "the closing dollar sign is not escaped");
        else depth += (latex[i] == '{') - (latex[i] == '}');
    }
    require(depth == 0, "braces come in pairs");
}
