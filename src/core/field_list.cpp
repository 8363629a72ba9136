/*
 * Finds click-here fields by walking the runs of a document and keeping those that get_click_here
 * accepts.
 */
#include "core/field_list.h"

#include "core/walk.h"
#include "json/engines.h"

namespace quirebox {

EXCHANGE(FieldRecord);

const control::Field* get_click_here(const RunContent& content) {
    const auto* field = get_control<control::Field>(content);
    return field && field->field_type == FieldType::ClickHere ? field : nullptr;
}

std::vector<FieldRecord> collect_fields(const Document& document) {
    std::vector<FieldRecord> fields;
    for_each_run(document, [&](const Paragraph&, const Run& run, const RunPlace& place) {
        const control::Field* field = get_click_here(run.content);
        if (!field) return;
        // Fields without a name or shown text are listed too, but not as fillable. The test is
        // whether a name is present; an empty one counts.
        fields.push_back({field->name, field->hint_text, field->display_text, place.section,
                          field->name && !field->display_text.empty()});
    });
    return fields;
}

}  // namespace quirebox
