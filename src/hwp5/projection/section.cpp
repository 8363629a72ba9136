#include "hwp5/projection/section.h"

#include <algorithm>
#include <utility>

namespace quirebox::hwp5 {
namespace {

void drop_all(Siblings paragraphs) {
    for (const Hwp5Record& paragraph : paragraphs) paragraph.fate = Hwp5Record::Dropped;
}

/// The texts of memos stand below the last paragraph, each list behind a record with the number of its memo.
void collect_memo_texts(const Hwp5Record& paragraph, ProjectionContext& context) {
    for (const Hwp5Record& record : paragraph.children()) {
        if (record.kind != RecordKind::MemoList || record.behind() == paragraph.behind()) continue;
        const auto number = read_little_endian<std::uint32_t>(record.data, 0);
        const Siblings text = paragraphs_behind(*record.behind(), paragraph);
        if (!number) {
            context.skip(record);
        } else if (!context.current.memo_texts.emplace(*number, text).second) {
            context.drop("memo_content_cluster", "duplicate cluster for memo_id={}; keeping first", *number);
            drop_all(text);
        }
    }
}

/// Whatever a file holds, no paragraph of it goes without a word.
void report_unread_text(const Hwp5Record& root, ProjectionContext& context) {
    for (const auto& [number, text] : context.current.memo_texts) {
        context.drop("memo_content_cluster", "orphan content cluster for memo_id={}; no matching MEMO ctrl", number);
        drop_all(text);
    }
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

}  // namespace

Section project_section(std::string_view stream, ProjectionContext& context) {
    const std::vector<Hwp5Record> records = read_record_stream(stream);
    const Hwp5Record& root = records[0];
    for (const Hwp5Record& record : root.all_below())
        if (!is_known(record.kind)) context.skip(record);
    for (const Hwp5Record& paragraph : root.children()) collect_memo_texts(paragraph, context);

    Section& section = context.current.section;
    for (const Hwp5Record& record : root.children()) {
        if (record.kind != RecordKind::ParaHeader) continue;
        if (auto paragraph = project_paragraph(record, 0, context)) section.paragraphs.push_back(std::move(*paragraph));
    }
    if (section.paragraphs.empty()) section.paragraphs.push_back(empty_paragraph());
    report_unread_text(root, context);
    return std::exchange(context.current, {}).section;
}

}  // namespace quirebox::hwp5
