#include "json/difference.h"

namespace quirebox {

void locate_in_record(const RecordType& type, const void* left, const void* right, std::string& path) {
    for (const auto fields : {type.fields, type.kept}) {
        for (const auto& field : fields) {
            if (field.operations().equal(member(left, field), member(right, field))) continue;
            path.append(".").append(field.name);
            return field.operations().locate(member(left, field), member(right, field), path);
        }
    }
}

}  // namespace quirebox
