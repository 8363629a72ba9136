/*
 * Turns the section streams into sections, in their order. For each stream the memo texts are
 * gathered first, then the paragraphs are projected, and at the end what nobody read is reported
 * and marked as dropped. context.current is shared with the projection of controls: it is filled
 * for one section and emptied when that section is handed out. The last stream is read before the
 * others, so that its memo texts are in the context while the earlier sections are projected.
 */
#include "hwp5/projection/section.h"

#include <utility>

namespace quirebox::hwp5 {
namespace {

// Marking the paragraphs themselves is enough, since report_unread_text steps over whatever lies
// below a dropped record.
void drop_all(Siblings paragraphs) {
    for (const Hwp5Record& paragraph : paragraphs) paragraph.fate = Hwp5Record::Dropped;
}

/// The texts of memos stand below the last paragraph, each list behind a record with the number of its memo.
void collect_memo_texts(const Hwp5Record& paragraph, MemoTexts& texts, ProjectionContext& context) {
    for (const Hwp5Record& record : paragraph.children()) {
        // A list whose end is also the end of the paragraph has nothing behind it, and behind()
        // would lead out of the paragraph.
        if (record.kind != RecordKind::MemoList || record.behind() == paragraph.behind()) continue;
        const auto number = read_little_endian<std::uint32_t>(record.data, 0);
        const Siblings text = paragraphs_behind(*record.behind(), paragraph);
        if (!number) {
            context.skip(record);
        } else if (!texts.emplace(*number, text).second) {
            context.drop("memo_content_cluster", "duplicate cluster for memo_id={}; keeping first", *number);
            drop_all(text);
        }
    }
}

MemoTexts memo_texts_in(const Hwp5Record& root, ProjectionContext& context) {
    MemoTexts texts;
    for (const Hwp5Record& paragraph : root.children()) collect_memo_texts(paragraph, texts, context);
    return texts;
}

/// Whatever a file holds, no paragraph of it goes without a word.
void report_unread_text(const Hwp5Record& root, ProjectionContext& context) {
    for (const auto& [number, text] : context.current.memo_texts) {
        context.drop("memo_content_cluster", "orphan content cluster for memo_id={}; no matching MEMO ctrl", number);
        drop_all(text);
    }
    // The records lie in one row, parents before their children, so ++parent walks the whole tree
    // and behind() leaps over a subtree. Children marked here are leapt over later, so paragraphs
    // nested in them are not counted again.
    for (const Hwp5Record* parent = &root; parent != root.behind();) {
        if (parent->fate == Hwp5Record::Dropped) {
            parent = parent->behind();
            continue;
        }
        std::size_t unread = 0;
        for (const Hwp5Record& child : parent->children()) {
            if (child.kind != RecordKind::ParaHeader || child.fate != Hwp5Record::Unread) continue;
            child.fate = Hwp5Record::Dropped;
            ++unread;
        }
        if (unread > 0 && parent->kind == RecordKind::CtrlHeader) ++context.unsupported_counts[Hwp5Control(*parent).id];
        else if (unread > 0) context.drop("paragraph_list", "{} paragraph(s) belong to nothing that is read", unread);
        ++parent;
    }
}

Section project_section(const Hwp5Record& root, MemoTexts memo_texts, ProjectionContext& context) {
    for (const Hwp5Record& record : root.all_below())
        if (!is_known(record.kind)) context.skip(record);
    context.current.memo_texts = std::move(memo_texts);

    Section& section = context.current.section;
    for (const Hwp5Record& record : root.children())
        if (auto paragraph = project_paragraph(record, 0, context)) section.paragraphs.push_back(std::move(*paragraph));
    if (section.paragraphs.empty()) section.paragraphs.push_back(empty_paragraph());
    report_unread_text(root, context);
    // This empties context.current for the next section, and with it the object that the reference
    // above names.
    return std::exchange(context.current, {}).section;
}

}  // namespace

std::vector<Section> project_sections(ProjectionContext& context) {
    const std::vector<std::string>& streams = context.section_streams;
    const auto read = [&](std::size_t index) {
        return context.budget.read_records(section_path(index), streams[index]);
    };
    const std::vector<Hwp5Record> last = read(streams.size() - 1);
    context.last_memo_texts = memo_texts_in(last[0], context);

    std::vector<Section> sections;
    // With 3 streams this runs for 0 and 1; with a single one it does not run. The memo texts
    // refer to records, which therefore have to live until the section is finished.
    while (sections.size() + 1 < streams.size()) {
        const std::vector<Hwp5Record> records = read(sections.size());
        sections.push_back(project_section(records[0], memo_texts_in(records[0], context), context));
    }
    sections.push_back(project_section(last[0], std::exchange(context.last_memo_texts, {}), context));
    return sections;
}

}  // namespace quirebox::hwp5
