// The JSON exchange of a document of 100,000 paragraphs. Parsing the text is the yardstick: building the
// model from the tree may take no longer.
#include <cstdio>
#include <ctime>
#include <functional>
#include <vector>

#include "core/document.h"
#include "json/exchange.h"

using namespace quirebox;

namespace {

Paragraph paragraph(std::size_t number) {
    const std::string text =
        "제" + std::to_string(number) + "조 계약 당사자는 이 조항의 내용을 성실히 이행하여야 한다.";
    Paragraph paragraph;
    paragraph.runs.push_back({RunContent(text), {number % 7}});
    if (number % 3 == 0) paragraph.runs.push_back({RunContent(std::string("\n(see \"annex\")")), {1}});
    if (number % 2 == 0) {
        auto& lines = paragraph.layout_cache.emplace().lines;
        for (std::uint32_t line = 0; line < 2; ++line)
            lines.push_back({line * 40, 1600, 1000, 1000, 850, 600, 0, 42520, 393216});
    }
    return paragraph;
}

Document document(std::size_t count) {
    Document document;
    auto& paragraphs = document.sections.emplace_back().paragraphs;
    while (count > 0) {
        if (count % 100 != 0) {
            paragraphs.push_back(paragraph(count--));
            continue;
        }
        Table table;  // of 2 by 5 cells
        table.rows.resize(2);
        for (auto& row : table.rows)
            for (int column = 0; column < 5; ++column)
                row.cells.emplace_back().paragraphs.push_back(paragraph(count--));
        paragraphs.emplace_back().runs.push_back({RunContent(Box<Table>(std::move(table)))});
    }
    return document;
}

/// The shortest of several runs, in milliseconds of the processor: other programs do not count.
double time(const std::function<void()>& action) {
    double best = 1e9;
    for (int run = 0; run < 7; ++run) {
        const std::clock_t start = std::clock();
        action();
        best = std::min(best, 1000.0 * static_cast<double>(std::clock() - start) / CLOCKS_PER_SEC);
    }
    return best;
}

}  // namespace

int main() {
    const Document model = document(100'000);
    const std::string text = json_text(to_json(model));
    const Json tree = parse_json(text);
    if (!(from_json<Document>(tree) == model)) return std::puts("the document did not survive"), 1;

    // Each result is freed outside the measured time.
    std::vector<Json> trees;
    std::vector<Document> models;
    const double parse = time([&] { trees.push_back(parse_json(text)); });
    const double free_tree = time([&] { trees.pop_back(); });
    const double read = time([&] { models.push_back(from_json<Document>(tree)); });
    const double free_model = time([&] { models.pop_back(); });
    const double write = time([&] { trees.push_back(to_json(model)); });
    const double print = time([&] { json_text(tree); });

    std::printf("%zu MB of text\n", text.size() >> 20);
    for (const auto& [name, value] :
         std::initializer_list<std::pair<const char*, double>>{{"text to tree", parse},
                                                               {"tree to model", read},
                                                               {"model to tree", write},
                                                               {"tree to text", print},
                                                               {"free the tree", free_tree},
                                                               {"free the model", free_model}})
        std::printf("%-16s %7.1f ms  %.2f\n", name, value, value / parse);
}
