// The stream DocInfo: all tables of a document. A damaged record keeps its place, since others are known by theirs.
#pragma once

#include <optional>
#include <vector>

#include "hwp5/records/record.h"
#include "hwp5/records/styles.h"
#include "hwp5/warning.h"

namespace quirebox::hwp5 {

struct Hwp5DocInfo {
    std::optional<record::IdMappings> id_mappings;
    std::vector<record::BinData> bin_data;
    std::vector<record::FaceName> face_names;
    std::vector<record::BorderFill> border_fills;
    std::vector<record::CharShape> char_shapes;
    std::vector<record::TabDef> tab_defs;
    std::vector<record::Numbering> numberings;
    std::vector<record::Bullet> bullets;
    std::vector<record::ParaShape> para_shapes;
    std::vector<record::Style> styles;
};

Hwp5DocInfo parse_doc_info(const Hwp5Record& root, std::uint32_t file_version, Hwp5Warnings& warnings);

}  // namespace quirebox::hwp5
