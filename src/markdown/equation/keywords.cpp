#include "markdown/equation/keywords.h"

#include <algorithm>
#include <array>

#include "foundation/text.h"

namespace quirebox::equation {
namespace {

/// An entry is "name:LaTeX", or LaTeX alone where the name is the same but for the backslash.
struct Entries {
    Role role;
    std::string_view text;
};

constexpr Entries entries[] = {
    {Role::Symbol, R"(
        \alpha \beta \gamma \delta \epsilon \zeta \eta \theta \iota \kappa \lambda \mu \nu \xi omicron:o \pi \rho
        \sigma \tau \upsilon \phi \chi \psi \omega \varepsilon \vartheta \varpi \varrho \varsigma \varphi
        varupsilon:\Upsilon \Gamma \Delta \Theta \Lambda \Xi \Pi \Sigma \Upsilon \Phi \Psi \Omega
        Alpha:A Beta:B Epsilon:E Zeta:Z Eta:H Iota:I Kappa:K Mu:M Nu:N Omicron:O Rho:P Tau:T Chi:X)"},
    {Role::Symbol, R"(
        \times \div divide:\div \pm plusminus:\pm \mp minusplus:\mp \cdot \circ \bullet \ast \star \bigcirc \diamond
        \oplus \ominus \otimes \odot \oslash odiv:\oslash \uplus \vee \wedge \lor \land \lnot xor:\veebar \cap \cup
        \sqcap \sqcup smallinter:\cap smallunion:\cup smallsum:\Sigma smallprod:\Pi smcoprod:\amalg \smallint
        \dagger \ddagger dsum:\dotplus)"},
    {Role::Symbol, R"(
        \le \leq \ge \geq \ne \neq \ll \gg \lll \ggg \sim \simeq \approx \cong \equiv \asymp \doteq \propto \prec \succ
        \in \notin \ni owns:\ni \subset \supset superset:\supset \subseteq \supseteq \sqsubset \sqsupset \sqsubseteq
        \sqsupseteq \vdash \dashv \models \bot \top \perp \parallel identical:\mathrel{::} image:\fallingdotseq
        reimage:\risingdotseq iso:\Bumpeq)"},
    {Role::Symbol, R"(
        larrow:\leftarrow rarrow:\rightarrow lrarrow:\leftrightarrow \uparrow \downarrow udarrow:\updownarrow
        Larrow:\Leftarrow Rarrow:\Rightarrow Lrarrow:\Leftrightarrow \Uparrow \Downarrow Udarrow:\Updownarrow
        \leftarrow \rightarrow \Leftarrow \Rightarrow \nwarrow \nearrow \swarrow \searrow \mapsto
        hookleft:\hookleftarrow hookright:\hookrightarrow)"},
    {Role::Symbol, R"(
        inf:\infty \infty infinity:\infty \partial \nabla \forall exist:\exists \exists \emptyset \therefore \because
        \cdots \ldots \vdots \ddots \triangle triangled:\triangledown \angle msangle:\measuredangle
        sangle:\sphericalangle \square \aleph \hbar \imath \jmath \ell liter:\ell \wp imag:\Im ohm:\Omega \mho
        laplace:\mathcal{L} angstrom:\mathring{A} Deg:{^\circ} centigrade:{^\circ\mathrm{C}}
        fahrenheit:{^\circ\mathrm{F}} hund:\text{‰} thou:\text{‱} att:\text{※} well:\# lslant:/ rslant:\backslash
        \vert \Vert dline:\Vert \lbrace \rbrace \langle \rangle \lceil \rceil \lfloor \rfloor)"},
    {Role::Symbol, R"(
        +-:\pm -+:\mp <=:\le >=:\ge !=:\ne ==:\equiv <<:\ll >>:\gg <<<:\lll >>>:\ggg ->:\rightarrow <->:\leftrightarrow
        =>:\Rightarrow <=>:\Leftrightarrow ||:\Vert |:\vert *:\ast %:\% $:\text{\textdollar} \:\backslash ~:\; `:\,)"},
    {Role::Function, R"(
        \sin \cos \tan \cot \sec \csc \sinh \cosh \tanh \coth \arcsin \arccos \arctan \log \ln \lg \exp \det \dim \gcd
        \hom \ker \arg \deg \Pr cosec:\operatorname{cosec} lcm:\operatorname{lcm} mod:\operatorname{mod}
        if:\mathrm{if} for:\mathrm{for} and:\mathrm{and} or:\mathrm{or} \max \min)"},
    {Role::Operator, R"(
        \sum \prod \coprod \int \oint dint:\iint tint:\iiint odint:\oiint otint:\oiiint \lim union:\bigcup
        inter:\bigcap \bigcup \bigcap \bigsqcup \bigvee \bigwedge \biguplus \bigoplus \bigotimes \bigodot)"},
    {Role::Prefix, R"(
        hat:\widehat{#1} check:\check{#1} tilde:\widetilde{#1} acute:\acute{#1} grave:\grave{#1} dot:\dot{#1}
        ddot:\ddot{#1} bar:\overline{#1} overline:\overline{#1} under:\underline{#1} underline:\underline{#1}
        vec:\overrightarrow{#1} dyad:\overleftrightarrow{#1} arch:\overset{\frown}{#1} not:\not{#1} box:\boxed{#1}
        binom:\binom{#1}{#2} overbrace:{\overbrace{#1}^{#2}} underbrace:{\underbrace{#1}_{#2}}
        buildrel:\overset{#2}{#1} rel:\underset{#3}{\overset{#2}{#1}})"},
    {Role::Infix, R"(
        over:\frac{#1}{#2} smallover:\tfrac{#1}{#2} atop:\genfrac{}{}{0pt}{}{#1}{#2} choose:\binom{#1}{#2}
        lsub:{}_{#2}{#1} lsup:{}^{#2}{#1})"},
    {Role::Root, "sqrt root"},
    {Role::Subscript, "_ sub"},
    {Role::Superscript, "^ sup"},
    {Role::Prime, R"(':\prime \prime)"},
    {Role::Font, R"(rm:\mathrm{#1} it:#1 bold:\mathbf{#1} rmbold:\mathbf{#1})"},
    // An environment, or the letter by which an array aligns its columns.
    {Role::Grid,
     "matrix pmatrix bmatrix dmatrix:vmatrix cases eqalign:aligned pile:c lpile:l rpile:r "
     "col:c ccol:c lcol:l rcol:r"},
    {Role::Open, R"({:\lbrace)"},
    {Role::Close, R"(}:\rbrace)"},
    {Role::Left, "left"},
    {Role::Right, "right"},
    {Role::NextRow, "#"},
    {Role::NextColumn, "&"},
};

constexpr void for_each_keyword(auto visit) {
    constexpr std::string_view blanks = " \n";
    for (auto [role, text] : entries) {
        while (!text.empty()) {
            const std::string_view entry = text.substr(0, text.find_first_of(blanks));
            text.remove_prefix(std::min(text.find_first_not_of(blanks, entry.size()), text.size()));
            if (entry.empty()) continue;
            const std::size_t colon = entry.find(':');
            if (colon == entry.npos) visit(Keyword{entry.substr(entry.starts_with('\\')), entry, role});
            else visit(Keyword{entry.substr(0, colon), entry.substr(colon + 1), role});
        }
    }
}

constexpr std::size_t keyword_count = [] {
    std::size_t count = 0;
    for_each_keyword([&](const Keyword&) { ++count; });
    return count;
}();

constexpr auto keywords = [] {
    std::array<Keyword, keyword_count> list;
    auto next = list.begin();
    for_each_keyword([&](const Keyword& keyword) { *next++ = keyword; });
    std::ranges::sort(list, {}, &Keyword::name);
    return list;
}();

const Keyword* find_exactly(std::string_view name) {
    const auto found = std::ranges::lower_bound(keywords, name, {}, &Keyword::name);
    return found != keywords.end() && found->name == name ? &*found : nullptr;
}

}  // namespace

const Keyword* find_keyword(std::string_view word) {
    if (const Keyword* keyword = find_exactly(word)) return keyword;
    if (word.empty() || word[0] < 'A' || word[0] > 'Z') return nullptr;
    const std::string lower = lower_case(word);
    if (const Keyword* capital = find_exactly(word[0] + lower.substr(1)))
        return capital->role == Role::Function ? nullptr : capital;
    const Keyword* keyword = find_exactly(lower);
    return keyword && keyword->role != Role::Function ? keyword : nullptr;
}

}  // namespace quirebox::equation
