// The ends of a field: a stretch of text that is a link, a form entry, a date, a memo's anchor and so on.
#pragma once

#include <cstdint>
#include <optional>
#include <string>
#include <variant>
#include <vector>

#include "hwpx/schema/section.h"
#include "xml/element.h"

namespace quirebox {

// Differs from HxIntegerParam by its `space`, since blanks can matter in a string.
struct HxStringParam {
    std::string name;
    std::string space;  ///< xml:space: "preserve", or empty when not given
    std::string text;
    bool operator==(const HxStringParam&) const = default;
};
template <class V>
void fields(HxStringParam& s, V& v) {
    v.attr("name", s.name);
    // skip_empty fits the rule above that an empty value stands for an attribute that was not
    // given.
    v.attr("xml:space", s.space, skip_empty);
    v.text(s.text);
}

// The value stays text and is not parsed here. HxBooleanParam is only another name for this type,
// so the type cannot tell a number from a truth value.
struct HxIntegerParam {
    std::string name;
    std::string text;
    bool operator==(const HxIntegerParam&) const = default;
};
template <class V>
void fields(HxIntegerParam& s, V& v) {
    v.attr("name", s.name);
    v.text(s.text);
}
using HxBooleanParam = HxIntegerParam;

using HxFieldParameter = std::variant<HxStringParam, HxIntegerParam, HxBooleanParam>;

struct HxFieldParameters {
    std::uint32_t cnt = 0;
    std::string name;
    // The variant has one type twice, so std::get by type does not compile for integer and boolean
    // entries. Use the index: 0 for string, 1 for integer, 2 for boolean.
    std::vector<HxFieldParameter> list;
    bool operator==(const HxFieldParameters&) const = default;
};
template <class V>
void fields(HxFieldParameters& s, V& v) {
    v.attr("cnt", s.cnt);
    v.attr("name", s.name);
    // The names stand in the order of the variant's alternatives. Reorder both together, or
    // entries change their kind.
    v.content(s.list, {"hp:stringParam", "hp:integerParam", "hp:booleanParam"});
}

struct HxFieldBegin {
    std::string id, type, name;
    // Held as text, so a missing attribute is an empty string and not a 0.
    std::string editable, dirty, zorder;
    std::string fieldid, metaTag;
    std::optional<HxFieldParameters> parameters;
    std::optional<HxSubList> subList;  ///< the text of a memo
    bool operator==(const HxFieldBegin&) const = default;
};
template <class V>
void fields(HxFieldBegin& s, V& v) {
    v.attr("id", s.id);
    v.attr("type", s.type);
    v.attr("name", s.name);
    v.attr("editable", s.editable);
    v.attr("dirty", s.dirty);
    v.attr("zorder", s.zorder);
    v.attr("fieldid", s.fieldid);
    v.attr("metaTag", s.metaTag);
    v.child("hp:parameters", s.parameters);
    v.child("hp:subList", s.subList);
}

// beginIDRef refers to the id of the HxFieldBegin that opens the field.
struct HxFieldEnd {
    std::string beginIDRef, fieldid;
    bool operator==(const HxFieldEnd&) const = default;
};
template <class V>
void fields(HxFieldEnd& s, V& v) {
    v.attr("beginIDRef", s.beginIDRef);
    v.attr("fieldid", s.fieldid);
}

}  // namespace quirebox
