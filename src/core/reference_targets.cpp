/*
 * Walks the document twice: first to collect the ids that cross-references to objects name, then
 * to set inst_id on the objects whose saved_id is among them. One walk would not do, because a
 * reference may stand before its object.
 */
#include "core/reference_targets.h"

#include <unordered_set>
#include <utility>

#include "core/walk.h"

namespace quirebox {
namespace {

struct TargetNamer {
    const std::unordered_set<std::uint64_t>& targets;

    void operator()(auto& object) const {
        // Content without a saved_id passes through untouched, and an inst_id that is already set
        // stays.
        if constexpr (requires { object.saved_id; })
            if (!object.inst_id && targets.contains(object.saved_id.value)) object.inst_id = {object.saved_id.value};
    }
    template <class Object>
    void operator()(Box<Object>& object) const {
        // A Control is itself a variant and needs a second visit.
        if constexpr (std::is_same_v<Object, Control>) std::visit(*this, *object);
        else (*this)(*object);
    }
};

}  // namespace

void name_reference_targets(Document& document) {
    std::unordered_set<std::uint64_t> targets;
    for_each_run(std::as_const(document), [&](const Paragraph&, const Run& run, const RunPlace&) {
        const auto* reference = get_control<control::CrossRef>(run.content);
        if (!reference) return;
        if (const auto* object = std::get_if<RefTarget::Object>(&reference->target)) targets.insert(object->value);
    });
    if (targets.empty()) return;
    for_each_run(document,
                 [&](Paragraph&, Run& run, const RunPlace&) { std::visit(TargetNamer{targets}, run.content); });
}

}  // namespace quirebox
