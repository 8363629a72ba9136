// Where reports say that something stands.
#pragma once

#include "core/table_list.h"
#include "json/exchange.h"

namespace quirebox {

/// A paragraph of the body.
struct ParagraphAt {
    RECORD(ParagraphAt, "");
    FIELD(std::uint64_t, section, required, "") = 0;
    FIELD(std::uint64_t, para, required, "") = 0;
};

inline ParagraphAt place_of(const TableEntry& table) { return {table.section, table.body_paragraph}; }

}  // namespace quirebox
