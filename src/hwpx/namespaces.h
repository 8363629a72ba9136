// How the XML parts of a HWPX package begin: the declaration and the namespaces.
#pragma once

#include <string_view>
#include <vector>

#include "xml/tree.h"
#include "xml/writer.h"

namespace quirebox {

inline constexpr std::string_view xml_declaration = R"(<?xml version="1.0" encoding="UTF-8" standalone="yes" ?>)";

/// A program that knows this namespace takes lengths from the hp:case that requires it, where they are half as long.
inline constexpr std::string_view unit_char_namespace = "http://www.hancom.co.kr/hwpml/2016/HwpUnitChar";
inline constexpr std::string_view chart_namespace = "http://www.hancom.co.kr/hwpml/2016/ooxmlchart";

struct NamespaceDeclaration {
    std::string_view attribute, uri;
};

/// What the root of every written part declares, in this order.
inline constexpr NamespaceDeclaration namespace_declarations[] = {
    {"xmlns:ha", "http://www.hancom.co.kr/hwpml/2011/app"},
    {"xmlns:hp", "http://www.hancom.co.kr/hwpml/2011/paragraph"},
    {"xmlns:hp10", "http://www.hancom.co.kr/hwpml/2016/paragraph"},
    {"xmlns:hs", "http://www.hancom.co.kr/hwpml/2011/section"},
    {"xmlns:hc", "http://www.hancom.co.kr/hwpml/2011/core"},
    {"xmlns:hh", "http://www.hancom.co.kr/hwpml/2011/head"},
    {"xmlns:hhs", "http://www.hancom.co.kr/hwpml/2011/history"},
    {"xmlns:hm", "http://www.hancom.co.kr/hwpml/2011/master-page"},
    {"xmlns:hpf", "http://www.hancom.co.kr/schema/2011/hpf"},
    {"xmlns:dc", "http://purl.org/dc/elements/1.1/"},
    {"xmlns:opf", "http://www.idpf.org/2007/opf/"},
    {"xmlns:ooxmlchart", chart_namespace},
    {"xmlns:hwpunitchar", unit_char_namespace},
    {"xmlns:epub", "http://www.idpf.org/2007/ops"},
    {"xmlns:config", "urn:oasis:names:tc:opendocument:xmlns:config:1.0"},
};

/// For an XmlWriter whose elements will stand inside `place`.
std::vector<XmlPrefix> prefixes_at(const XmlNode& place);

}  // namespace quirebox
