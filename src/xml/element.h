// Elements of XML parts as plain structures. Each structure lists its fields once;
// reading, checking and writing all follow from that list.
//
//     struct HxCaption {
//         std::string side = "LEFT";  // initial values stand for absent attributes
//         std::int32_t gap = 850;
//         HxSubList subList;
//     };
//     template <class V>
//     void fields(HxCaption& s, V& v) {  // in the order of writing
//         v.attr("side", s.side);
//         v.attr("gap", s.gap);
//         v.child("hp:subList", s.subList);
//     }
//
// The member's type says the rest: a plain structure is a required child, std::optional an
// optional one, std::vector a list, bool a child that is only there or not, std::string a child
// that holds one text. Names are written as given; reading compares them without their prefix.
#pragma once

#include <string_view>

#include "xml/field_list.h"

namespace quirebox {

struct XmlNode;
class XmlWriter;

/// How many structures may stand in one another.
inline constexpr int max_structure_depth = 224;

void read_element(const XmlNode& node, void* structure, const FieldList& fields);
void write_element(std::string_view name, const void* structure, const FieldList& fields, XmlWriter& out);

/// Reads an element, whatever its name, into a T. Throws XmlError.
template <class T>
T read_element(const XmlNode& node) {
    T structure{};
    read_element(node, &structure, field_list<T>());
    return structure;
}

/// Writes a structure as an element of this name.
template <class T>
void write_element(std::string_view name, const T& structure, XmlWriter& out) {
    write_element(name, &structure, field_list<T>(), out);
}

}  // namespace quirebox
