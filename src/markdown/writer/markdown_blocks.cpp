// Paragraphs, headings and lists as Markdown.
#include "foundation/append.h"
#include "markdown/writer/line.h"
#include "markdown/writer/printer.h"

namespace quirebox::md {
namespace {

/// The last item of a list that may go on.
struct OpenList {
    const TextBlock* item;
    char behind_number;
    std::size_t indent;  ///< of its text
};

class BlockPrinter {
public:
    explicit BlockPrinter(Printer& printer) : printer_(printer), out_(printer.out), begin_(printer.out.size()) {}

    void operator()(const TextBlock& block) {
        if (block.role && block.role->kind != ListClass::Heading) return print_item(block);
        begin_block();
        if (block.role) out_.append(block.role->level, '#') += ' ';
        write_markdown_line(block.line, block.role ? Escaper::Place::Heading : Escaper::Place::Paragraph, 0, out_);
    }

    void operator()(const TableBlock& table) {
        begin_block();
        print_table(table, printer_);
    }

    void operator()(const RemarkBlock& block) {
        begin_block();
        append(out_, "<div>", block.remark);
        if (!block.content.empty()) {
            out_ += "\n\n";
            print_markdown(block.content, printer_);
            out_ += "\n\n";
        }
        out_ += "</div>";
    }

private:
    void begin_block() {
        if (out_.size() > begin_) out_ += "\n\n";
        lists_.clear();
    }

    /// Markdown cannot skip a level: an item stands one deeper than the last item of a lower level.
    void print_item(const TextBlock& item) {
        const bool is_in_list = !lists_.empty();
        std::optional<OpenList> before;
        for (; !lists_.empty() && lists_.back().item->role->level >= item.role->level; lists_.pop_back())
            before = lists_.back();

        // Only the first number of a list counts, and only another sign behind the number begins another list.
        const bool is_numbered = item.role->kind == ListClass::Numbered;
        const bool is_same_kind = before && before->item->role->kind == item.role->kind;
        const bool goes_on = is_same_kind && (!is_numbered || before->item->number + 1 == item.number);
        const char behind_number = is_same_kind && goes_on == (before->behind_number == ')') ? ')' : '.';

        // A list that begins with another number than 1 cannot interrupt the text above it.
        const bool follows_closely = goes_on || (!lists_.empty() && (!is_numbered || item.number == 1));
        if (is_in_list) out_ += follows_closely ? "\n" : "\n\n";
        else begin_block();

        const std::size_t outer = lists_.empty() ? 0 : lists_.back().indent;
        const std::string marker = item_marker(item, behind_number);
        lists_.push_back({&item, behind_number, outer + marker.find(' ') + 1});
        out_.append(outer, ' ') += marker;
        write_markdown_line(item.line, Escaper::Place::Paragraph, lists_.back().indent, out_);
    }

    Printer& printer_;
    std::string& out_;
    std::size_t begin_;
    std::vector<OpenList> lists_;
};

}  // namespace

std::string item_marker(const TextBlock& item, char behind_number) {
    if (item.role->kind == ListClass::Numbered) return std::to_string(item.number) + behind_number + ' ';
    return !item.role->checked ? "- " : *item.role->checked ? "- [x] " : "- [ ] ";
}

void print_markdown(const Blocks& blocks, Printer& printer) {
    BlockPrinter print(printer);
    for (const Block& block : blocks) std::visit(print, block);
}

}  // namespace quirebox::md
