// The JSON exchange of a document of 100,000 paragraphs, against parsing its text.
#include "document.h"
#include "json/exchange.h"
#include "measure.h"

using namespace quirebox;

// Times four conversions between JSON text, its tree and the document model, and holds reading the
// model from the tree to the time of parsing the text.
int main() {
    // Cells count as well: 100,000 / 32 = 3125 pages, with no remainder.
    const Document model = make_document(100'000 / paragraphs_per_page);
    const Json tree = to_json(model);
    const std::string text = json_text(tree);

    const auto [parse, read, write, print] =
        measure([&] { return parse_json(text); }, [&] { return from_json<Document>(tree); },
                [&] { return to_json(model); }, [&] { return json_text(tree); });
    std::printf(
        "100,000 paragraphs, %.0f MB of text: text to tree %.0f ms, model to tree %.0f ms, tree to text %.0f ms\n",
        static_cast<double>(text.size()) / 1e6, parse * 1000, write * 1000, print * 1000);
    report("tree to model", read, "text to tree", parse, 1);
}
