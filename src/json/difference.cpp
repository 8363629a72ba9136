#include "json/difference.h"

namespace quirebox {

bool Difference::lies_in(std::string_view step, const describe::Operations& type, const void* left, const void* right) {
    const std::size_t length = path.size();
    path += step;
    if (type.differ(left, right, *this)) return true;
    path.resize(length);
    return false;
}

bool records_differ(const RecordType& type, const void* left, const void* right, Difference& difference) {
    for (const auto fields : {type.fields, type.kept}) {
        for (const auto& field : fields) {
            const auto& operations = field.operations();
            const void* left_part = member(left, field);
            const void* right_part = member(right, field);
            if (field.name == difference.except || operations.equal(left_part, right_part)) continue;
            if (difference.lies_in("." + std::string(field.name), operations, left_part, right_part)) return true;
        }
    }
    return false;
}

std::string first_difference(const describe::Operations& type, const void* left, const void* right,
                             std::string_view except) {
    Difference difference{except};
    if (!type.equal(left, right)) type.differ(left, right, difference);
    return difference.path;
}

}  // namespace quirebox
