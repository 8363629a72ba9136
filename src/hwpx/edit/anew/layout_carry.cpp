#include "hwpx/edit/anew/layout_carry.h"

#include <algorithm>

#include "hwpx/edit/splice.h"

namespace quirebox {
namespace {

/// The node that follows in the text of `root`; null behind the last.
const XmlNode* next_within(const XmlNode& root, const XmlNode* node) {
    if (node->first_child) return node->first_child;
    while (node != &root && !node->next) node = node->parent;
    return node == &root ? nullptr : node->next;
}

/// However deep they stand, in the order in which they begin.
std::vector<const XmlNode*> list_paragraphs(const XmlDocument& part) {
    std::vector<const XmlNode*> paragraphs;
    for (const XmlNode* node = &part.root(); node; node = next_within(part.root(), node))
        if (node->name() == "hp:p") paragraphs.push_back(node);
    return paragraphs;
}

/// Without that of the paragraphs in it.
std::string own_text(const XmlNode& paragraph) {
    std::string text;
    for (const XmlNode* run = paragraph.first_child; run; run = run->next)
        for (const XmlNode* content = run->first_child; content; content = content->next)
            if (content->name() == "hp:t")
                for (const XmlNode* piece = content->first_child; piece; piece = piece->next) text += piece->text();
    return text;
}

/// The writer numbers fields and drawings through the whole package, so one new field moves the ids of all behind it.
bool same_but_for_id(const XmlAttribute& left, const XmlAttribute& right) {
    const std::string_view name = left.name();
    return name == right.name() &&
           (left.value() == right.value() || name == "id" || name == "instid" || name == "beginIDRef");
}

bool same_but_for_ids(const XmlNode& left_root, const XmlNode& right_root) {
    const XmlNode *left = &left_root, *right = &right_root;
    for (; left && right; left = next_within(left_root, left), right = next_within(right_root, right))
        if (left->name() != right->name() || left->text() != right->text() ||
            !std::ranges::equal(left->attributes, right->attributes, same_but_for_id))
            return false;
    return left == right;
}

/// `baseline` is the section as it is written without the edit.
std::string carry_layout_caches(const XmlDocument& input, const XmlDocument& baseline, std::string edited) {
    if (!input.source().contains("<hp:linesegarray")) return edited;
    const XmlDocument output(std::move(edited));
    const auto saved = list_paragraphs(input), before = list_paragraphs(baseline), after = list_paragraphs(output);
    const bool correspond = saved.size() == before.size() && before.size() == after.size();

    std::vector<Splice> splices;
    for (std::size_t i = 0; correspond && i < saved.size(); ++i) {
        const XmlNode* lines = saved_lines_of(*saved[i]);
        if (!lines || lines->name() != "hp:linesegarray") continue;  // the output declares no prefix of the input's own
        // The writer puts headers before footers, so the same place need not mean the same paragraph.
        if (own_text(*saved[i]) != own_text(*before[i])) continue;
        if (baseline.source(before[i]->span()) == output.source(after[i]->span()) ||
            same_but_for_ids(*before[i], *after[i]))
            splices.push_back(
                {{after[i]->content_end, after[i]->content_end}, std::string(input.source(lines->span()))});
    }
    return apply_splices(output.source(), std::move(splices));
}

}  // namespace

HwpxEncoded encode_with_carried_layout(const AdmittedPackage& package) {
    const HwpxDecoded& input = package.input;
    const auto carry = [&](std::size_t section, std::string xml) {
        return carry_layout_caches(input.sources[section].xml, package.rewritten.sources[section].xml, std::move(xml));
    };
    return encode_hwpx_package(input.document, input.style_store, input.images, {.finish_section = carry});
}

}  // namespace quirebox
