// Tables as HTML, with all that their cells hold. An empty line would end the HTML, so there is none.
#include <algorithm>

#include "foundation/append.h"
#include "markdown/writer/line.h"
#include "markdown/writer/printer.h"

namespace quirebox::md {
namespace {

/// Those in tables are the business of their own cells.
bool has_note(const Block& block) {
    // Looks through remarks at any depth, but answers no for a table.
    if (const auto* remarked = std::get_if<RemarkBlock>(&block))
        return std::ranges::any_of(remarked->content, has_note);
    const auto* text = std::get_if<TextBlock>(&block);
    return text && std::ranges::count(text->line, Inline::Note, &Inline::kind) > 0;
}

// Visits the blocks of one cell or remark in order. Lists stay open from one item to the next, so
// whatever is not an item must call end_lists(0) before it writes, and print() does so at the end.
class HtmlPrinter {
public:
    explicit HtmlPrinter(Printer& printer) : printer_(printer), out_(printer.out) {}

    void print(const Blocks& blocks) && {
        is_alone_ = blocks.size() == 1;
        for (const Block& block : blocks) std::visit(*this, block);
        end_lists(0);
    }

    void operator()(const TextBlock& block) {
        if (block.role && block.role->kind != ListClass::Heading) return print_item(block);
        end_lists(0);
        // A single plain paragraph goes without a tag of its own; beside other blocks it needs one
        // to stay apart from them.
        if (is_alone_ && !block.role) return write_html_line(block.line, out_);
        const std::string tag = block.role ? "h" + std::to_string(block.role->level) : "p";
        append(out_, "<", tag, ">");
        write_html_line(block.line, out_);
        append(out_, "</", tag, ">");
    }

    void operator()(const TableBlock& table) {
        end_lists(0);
        // print_html_table leaves no line break at its end, so this one makes no empty line
        // between two tables.
        out_ += '\n';
        print_html_table(table, printer_);
    }

    void operator()(const RemarkBlock& block) {
        end_lists(0);
        append(out_, "<div>", block.remark);
        // A printer of its own, since the content has its own lists and its own answer to whether
        // a block is alone.
        HtmlPrinter(printer_).print(block.content);
        out_ += "</div>";
    }

private:
    static bool is_numbered(const TextBlock& item) { return item.role->kind == ListClass::Numbered; }

    void print_item(const TextBlock& item) {
        // Deeper lists are closed first, so that the last open item is on this level or above it.
        // For bullets on the levels 0, 1, 0, the second opens a list inside the first item, whose
        // end tag is still due; the third closes that list and then the first item.
        end_lists(item.role->level + 1);
        const TextBlock* before = items_.empty() ? nullptr : items_.back();
        // An item goes on with the open list only if the kind fits and its number is the next one.
        // After 1 and 2, a 5 closes the list and opens one that starts at 5.
        if (before && before->role->level == item.role->level && before->role->kind == item.role->kind &&
            (!is_numbered(item) || before->number + 1 == item.number)) {
            out_ += "</li>";
            items_.pop_back();
        } else {
            end_lists(item.role->level);
            if (is_numbered(item) && item.number != 1) append(out_, "<ol start=\"", item.number, "\">");
            else out_ += is_numbered(item) ? "<ol>" : "<ul>";
        }
        items_.push_back(&item);
        out_ += "<li>";
        if (const auto checked = item.role->checked)
            out_ += *checked ? "<input type=\"checkbox\" checked>" : "<input type=\"checkbox\">";
        write_html_line(item.line, out_);
    }

    // Closes from the innermost list outwards, down to and including the given level; 0 closes
    // whatever is open.
    void end_lists(int from_level) {
        for (; !items_.empty() && items_.back()->role->level >= from_level; items_.pop_back())
            out_ += is_numbered(*items_.back()) ? "</li></ol>" : "</li></ul>";
    }

    Printer& printer_;
    std::string& out_;
    bool is_alone_ = false;
    // Points into the blocks being printed, so these must stay in place until print() is done.
    std::vector<const TextBlock*> items_;  ///< the last one of each open list
};

/// Readers leave out a note that only HTML refers to, so a cell with one holds Markdown.
void print_cell(const TableCell& cell, std::string_view tag, const Blocks& content, Printer& printer) {
    std::string& out = printer.out;
    append(out, "<", tag);
    if (cell.col_span > 1) append(out, " colspan=\"", cell.col_span, "\"");
    if (cell.row_span > 1) append(out, " rowspan=\"", cell.row_span, "\"");
    out += '>';
    // One note decides for the whole cell. The empty lines on both sides end the HTML, so that
    // readers take the content for Markdown, and the end tag then starts HTML again.
    if (std::ranges::any_of(content, has_note)) {
        out += "\n\n";
        print_markdown(content, printer);
        out += "\n\n";
    } else {
        HtmlPrinter(printer).print(content);
    }
    append(out, "</", tag, ">");
}

}  // namespace

// Takes the contents in step with the cells of the rows, so both must have the same number and
// order. Spans are kept as attributes, so nothing is noted as flattened.
void print_html_table(const TableBlock& table, Printer& printer) {
    printer.out += "<table>\n";
    auto content = table.cells.begin();
    for (const TableRow& row : table.table->rows) {
        printer.out += "<tr>";
        for (const TableCell& cell : row.cells) print_cell(cell, row.is_header ? "th" : "td", *content++, printer);
        printer.out += "</tr>\n";
    }
    printer.out += "</table>";
}

}  // namespace quirebox::md
