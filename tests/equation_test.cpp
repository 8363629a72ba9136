/*
 * Checks the translation of equation scripts to LaTeX. Tables pin the exact result for structure,
 * for telling words from signs and for unfinished input. Random scripts then check rules that must
 * hold whatever the input: no word is lost, braces and delimiters pair up, and no character is
 * left that would end the formula in Markdown. Very deep nesting is translated on a thread with a
 * small stack, so that recursion growing with the input would show as a crash.
 */
#include <gtest/gtest.h>
#include <pthread.h>

#include <random>

#include "markdown/equation/latex.h"

namespace quirebox {
namespace {

void check(std::initializer_list<std::pair<std::string_view, std::string_view>> cases) {
    for (const auto& [script, latex] : cases) EXPECT_EQ(equation_to_latex(script), latex) << script;
}

std::size_t count(std::string_view text, std::string_view part) {
    std::size_t found = 0;
    // Moves on by one place only, so overlapping finds count as well: aa is found twice in aaa.
    for (auto place = text.find(part); place != text.npos; place = text.find(part, place + 1)) ++found;
    return found;
}

// The string serves as input and result: the thread writes the translation over the script. It
// lives in this frame, so the thread must be joined before the function returns.
std::string translated_on_a_small_stack(std::string script) {
    pthread_attr_t attributes;
    pthread_attr_init(&attributes);
    // One MiB.
    pthread_attr_setstacksize(&attributes, 1 << 20);  // the sanitizers make each frame many times as large
    const auto translate = [](void* text) -> void* {
        *static_cast<std::string*>(text) = equation_to_latex(*static_cast<std::string*>(text));
        return nullptr;
    };
    pthread_t thread;
    pthread_create(&thread, &attributes, translate, &script);
    pthread_join(thread, nullptr);
    pthread_attr_destroy(&attributes);
    return script;
}

}  // namespace

// A fraction takes only its direct neighbours: in 1+10a^3 OVER 2b_1 the 1+ stays outside. Empty
// groups keep LaTeX from misreading: a prime after a superscript would be a second superscript,
// and a bracket after a row break would be taken for its optional length.
TEST(Equations, StructureBecomesLatex) {
    check({
        {"{a} over {b}", R"(\frac{a}{b})"},
        {"1+10a^3 OVER 2b_1 -c", R"(1+\frac{10a^{3}}{2b_{1}} -c)"},
        {"n choose k + binom a b", R"(\binom{n}{k} + \binom{a}{b})"},
        {"sqrt {x+1} + root 3 of y", R"(\sqrt{x+1} + \sqrt[3]{y})"},
        {"x  ^{2} -e^-t + a sub i sup 2 {a+b}^2", R"(x^{2} -e^{-t} + a_{i}^{2} {a+b}^{2})"},
        {"f''(x) y^2' _n C", R"(f''(x) y^{2}{}'_{n} C)"},
        {"sum from {i=1} to n int _0 ^INF lim from {x->0}",
         R"(\sum_{i=1}^{n} \int_{0}^{\infty} \lim_{x\rightarrow 0})"},
        {"LEFT { a LEFT | b RIGHT | RIGHT } ^2", R"(\left\lbrace a \left\vert b \right\vert \right\rbrace^{2})"},
        {"dmatrix{a&b#[c]&d}", R"(\begin{vmatrix} a & b \\ {}[c] & d \end{vmatrix})"},
        {"cases{1 & x>0 # 0}", R"(\begin{cases} 1 & x>0 \\ 0 \end{cases})"},
        {"rpile{a # b & c}", R"(\begin{array}{rr} a \\ b & c \end{array})"},
        {"a &= b # &= c", R"(\begin{aligned} a & = b \\ & = c \end{aligned})"},
        {"vec a^2 bar {AB}", R"(\overrightarrow{a}^{2} \overline{AB})"},
        {"{rm kg bold v it x rm m} s", R"(\mathrm{kg} \mathbf{v} x \mathrm{m} s)"},
    });
}

// Words written together are split at known names, so sintheta gives sin and theta, but ordinary
// words that merely begin like one, such as item or summary, stay whole. Other text, such as
// Korean, goes into a text command, where special characters are escaped.
TEST(Equations, WordsAndSignsAreToldApart) {
    check({
        {"gamma GAMMA TIMES rarrow RARROW +- <=", R"(\gamma \Gamma \times \rightarrow \Rightarrow \pm \le)"},
        {"1over2pi", R"(\frac{1}{2}\pi)"},
        {"sintheta cosx barAB rmkg", R"(\sin \theta \cos x \overline{AB} \mathrm{kg})"},
        {"{partialu} over {partialx} {partial}overpartialx",
         R"(\frac{\partial u}{\partial x} \frac{\partial}{\partial x})"},
        {"1overpix^2rho", R"(\frac{1}{\pi x^{2}}\rho)"},
        {"limit limits x_{init} barIT it", R"(limit limits x_{init} \overline{IT})"},
        {"BARrm{AB} 1OVERrm{L}", R"(\overline{\mathrm{AB}} \frac{1}{\mathrm{L}})"},
        {"nusigma_ y boldtheta boldhatu", R"(\nu \sigma_{y} \theta \widehat{\mathbf{u}})"},
        {"A`TIMESB intimesDeltax", R"(A\,\times B \in \times \Delta x)"},
        {"partialepsilonpartialvarepsilonx", R"(\partial \epsilon \partial \varepsilon x)"},
        {"item index summary from a to b of SIN GeV Note", "item index summary from a to b of SIN GeV Note"},
        {"{추정가격의``80%} over 해당~영역\r\n", R"(\frac{\text{추정가격의}\,\,80\%}{\text{해당}}\;\text{영역})"},
        {"\"a over {b}_\n$\" $", R"(\text{a over \{b\}\_ \textdollar{}} \text{\textdollar})"},
        {R"x(a<b>[c](d) a@b "[e](f)")x", R"(a< b>[c] (d) a@ b \text{[e]{}(f)})"},
        {" {} rm ", ""},
    });
}

// A stray closing brace is dropped and a missing operand becomes an empty group. A LEFT still open
// when its group ends is closed with an invisible delimiter, so the later RIGHT leaves just its
// sign. Commands without their operand are shown as words.
TEST(Equations, WhatIsUnfinishedIsClosedOrShown) {
    check({
        {"a } + {b over", R"(a + \frac{b}{})"},
        {"{LEFT ( a} RIGHT )", R"(\left( a \right. ))"},
        {"^2 x^a^b", "{}^{2} x^{a}{}^{b}"},
        {"left matrix 5 bar", R"(\text{left} \text{matrix} 5 \text{bar})"},
    });
}

TEST(Equations, AnyScriptKeepsItsWordsAndFitsBetweenDollarSigns) {
    const std::string_view pieces[] = {"{",  "}",     "^",   "_",    "'",   "#",    "&",     "\"",   "$",
                                       "|",  "`",     "\n",  "\\",   "(",   "LEFT", "RIGHT", "over", "root",
                                       "of", "cases", "sum", "from", "rel", "rm",   "낱말",  "word"};
    // The fixed seed gives the same scripts on each run, so a failure can be repeated.
    std::mt19937 random(1);
    for (int round = 0; round < 3000; ++round) {
        std::string script;
        // Between 0 and 39 pieces, so the empty script is covered too.
        for (int i = 0; i < round % 40; ++i) script.append(pieces[random() % std::size(pieces)]).append(" ");
        const std::string latex = equation_to_latex(script);
        for (const char* word : {"낱말", "word"}) ASSERT_EQ(count(latex, word), count(script, word)) << script;
        // A dollar sign would end the formula, and a bar would split a table cell.
        ASSERT_EQ(latex.find_first_of("$|`\n"), latex.npos) << script;
        ASSERT_FALSE(latex.starts_with(' ') || latex.ends_with(' ') || latex.ends_with('\\')) << script;
        // Escaped braces are signs and not groups, so they are taken off both counts before these
        // are compared.
        ASSERT_EQ(count(latex, "{") - count(latex, "\\{"), count(latex, "}") - count(latex, "\\}")) << script;
        ASSERT_EQ(count(latex, "\\left"), count(latex, "\\right")) << script;
    }
}

TEST(Equations, DeepNestingLosesNoWord) {
    for (const std::string_view opening : {"{Q", "Q^{", "LEFT(Q", "sqrt ", "Q over ", "matrix{Q#", "rm"}) {
        std::string script;
        // The script is not started anew for the second level but grows on from the first.
        for (const std::size_t levels : {1500, 100'000}) {
            while (script.size() < levels * opening.size()) script += opening;
            // The Q added at the end accounts for the one more, and it lies behind all the
            // nesting. Openings without a Q, such as sqrt, expect exactly one.
            EXPECT_EQ(count(translated_on_a_small_stack(script + " Q"), "Q"), count(script, "Q") + 1) << opening;
        }
    }
}

}  // namespace quirebox
