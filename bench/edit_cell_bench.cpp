// Edits that write the package anew, against doing just that; and batches, against a batch of a tenth their size.
#include "document.h"
#include "hwpx/reader/decode.h"
#include "measure.h"
#include "ops/restyle.h"
#include "ops/set_cell.h"
#include "ops/stamp.h"

using namespace quirebox;

namespace {

// Times cell edits, restyling and stamping, and prints each as a ratio with its goal.
// measure_one_edit compares a single cell edit and a restyle with decoding and writing the whole
// package. measure_batches builds two Forms, one ten times the size of the other, and compares the
// times for filling them, which shows whether the cost grows faster than the batch. Both kinds of
// cell edit go through set_cells, which leaves the arguments for a single cell empty and passes a
// list of specs.
ops::Output set_cells(const std::string& package, const ops::CellBatch& specs) {
    return ops::set_cell(ops::Bytes(package), {}, {}, {}, {}, {}, specs);
}

void measure_one_edit() {
    const std::string package = make_package(make_document(1000));
    const auto [rewritten, set, restyled] =
        measure([&] { return make_package(decode_hwpx(package, {.images = true}).document); },
                [&] {
                    return set_cells(package, std::vector<CellEditSpec>{{500, GridCoord{1, 1}, "새 글"}});
                },
                [&] { return ops::restyle(ops::Bytes(package), "modern"); });
    report("set_cell", set, "decoding and writing", rewritten, 2.5);
    report("restyle", restyled, "decoding and writing", rewritten, 1.2);
}

/// One table with a label and an empty cell in each row, one text with as many check boxes, and what fills them all.
struct Form {
    std::string package;
    // Starts as an empty list rather than as no list, because the constructor appends through it.
    ops::CellBatch edits = std::vector<CellEditSpec>();
    ops::JsonText map;

    explicit Form(std::size_t rows) {
        const auto cell = [](std::string text) { return TableCell{.paragraphs = {{.runs = {{std::move(text)}}}}}; };
        Table table;
        std::string boxes;
        for (std::size_t row = 0; row < rows; ++row) {
            // The row number makes each label differ, so that an edit can find its one cell by the
            // label to the left.
            const std::string label = "항목 " + std::to_string(row);
            table.rows.push_back({{cell(label), cell("")}});
            edits->push_back({0, LabelTarget{LabelTarget::RightOf, label}, "값"});
            boxes += "□ 예 ";
        }
        package = make_package({.sections = {{.paragraphs = {{.runs = {{boxes}, {Box(std::move(table))}}}}}}});
        // The plan is made from the finished package and repeats its hash, so this has to follow
        // the line above.
        map = {json_text(approve_all(ops::stamp_plan(ops::Bytes(package))))};
    }

    // Turns a plan into a map that accepts each candidate. Text specs keep all that the plan says
    // and gain an action; cell specs are built anew from the position alone, in table 0, the only
    // one of a Form. One counter runs through both lists, so no two fields share a name.
    static Json approve_all(const Json& plan) {
        std::size_t names = 0;
        const auto action = [&]() -> Json::Member {
            return {"action", Json::Object{{"field", Json::Object{{"name", std::to_string(++names)}, {"hint", "값"}}}}};
        };
        Json::Array text = *plan.find("text")->get<Json::Array>(), cells;
        for (Json& spec : text) spec.get<Json::Object>()->push_back(action());
        for (const Json& cell : *plan.find("cells")->get<Json::Array>())
            cells.push_back(Json::Object{{"table", 0}, {"at", *cell.find("at")}, action()});
        return Json::Object{
            {"schema_version", 2}, {"source_sha256", *plan.find("source_sha256")}, {"text", text}, {"cells", cells}};
    }
};

void measure_batches() {
    const Form small(1000), large(10'000);
    // The inner function refers to the Form itself, not to a copy, so both Forms must outlive the
    // measuring.
    const auto set = [](const Form& form) { return [&form] { return set_cells(form.package, form.edits); }; };
    const auto stamp = [](const Form& form) {
        return [&form] { return ops::stamp(ops::Bytes(form.package), form.map, true); };
    };
    const auto [few_cells, many_cells, few_stamps, many_stamps] =
        measure(set(small), set(large), stamp(small), stamp(large));
    // Ten times the work may take 15 times as long, which leaves each cell at most 1.5 times its
    // cost in the small batch.
    report("set_cell of 10,000 cells by their labels", many_cells, "a tenth of them", few_cells, 15);
    report("stamp of 10,000 markers and 10,000 cells", many_stamps, "a tenth of them", few_stamps, 15);
}

}  // namespace

int main() {
    measure_one_edit();
    measure_batches();
}
