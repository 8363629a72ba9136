/*
 * Writes a Remark as an HTML comment of JSON and reads it back. Both ways run Hollow over it,
 * which visits what the remark holds and empties the members that it finds there. On the way out
 * the JSON also loses nulls and has signs escaped in a form that a JSON parser undoes, so reading
 * needs no step for that.
 */
#include "markdown/remark.h"

#include <algorithm>

#include "foundation/append.h"
#include "json/engines.h"
#include "markdown/error.h"

namespace quirebox::md {

EXCHANGE(Break);
EXCHANGE(Remark);

namespace {

constexpr std::string_view keyword = "hwpx ";

/// Takes from an object what stands beside its remark, and what only means something in the package that it is from.
struct Hollow {
    // A Control holds one of several kinds itself, so it is visited once more to reach the
    // template below.
    void operator()(Control& control) const { std::visit(*this, control); }

    template <class Kind>
    void operator()(Kind& kind) const {
        if (auto* text = shown_text(kind)) text->clear();
        if (auto* paragraphs = held_paragraphs(kind)) paragraphs->clear();
        if constexpr (requires { kind.caption; }) kind.caption.reset();
        if constexpr (requires { kind.children; }) kind.children.clear();
        if constexpr (requires { kind.anchor_runs; }) {
            kind.anchor_runs.clear();
            kind.metadata.shape_id_ref = MemoMetadata().shape_id_ref;
        }
        if constexpr (requires { kind.inst_id; }) kind.inst_id.reset();
        if constexpr (requires { kind.char_pr_ids; }) std::ranges::fill(kind.char_pr_ids, UINT32_MAX);
        if constexpr (requires { kind.style; })
            if (kind.style && kind.style->fill && std::holds_alternative<fill::Image>(*kind.style->fill))
                kind.style->fill.reset();
    }
};

/// A key that is missing means the same.
Json without_nulls(const Json& value) {
    const auto* object = value.get<Json::Object>();
    // Arrays come back as they are, with any nulls in them. {"a":null,"b":{"c":null}} becomes
    // {"b":{}}.
    if (!object) return value;
    Json::Object rest;
    for (const auto& [key, member] : *object)
        if (!member.is_null()) rest.push_back({key, without_nulls(member)});
    return rest;
}

/// Signs that would end the comment or its cell, or begin code. JSON has them in strings only.
std::string_view escape_for(char sign, char before) {
    if (sign == '-' && before == '-') return "\\u002d";
    if (sign == '<') return "\\u003c";
    if (sign == '>') return "\\u003e";
    if (sign == '`') return "\\u0060";
    if (sign == '|') return "\\u007c";
    return {};
}

}  // namespace

std::string write_remark(Remark remark) {
    // The remark came by value, so the caller's own keeps its texts.
    std::visit(Hollow(), remark);
    std::string comment;
    append(comment, "<!--", keyword);
    for (const char sign : json_text(without_nulls(to_json(remark)))) {
        const std::string_view escape = escape_for(sign, comment.back());
        if (escape.empty()) comment += sign;
        else comment += escape;
    }
    return comment + "-->";
}

std::optional<Remark> read_remark(std::string_view comment) try {
    if (!comment.starts_with(keyword) || !comment.substr(keyword.size()).starts_with('{')) return {};
    auto remark = from_json<Remark>(parse_json(comment.substr(keyword.size())));
    std::visit(Hollow(), remark);
    return remark;
} catch (const JsonError& error) {
    // What begins like a remark but cannot be read as one is an error, not an ordinary comment.
    throw MdError(MdError::InvalidRemark, {error.message});
}

}  // namespace quirebox::md
