// Documents for the benchmarks, of as many pages as they want. A page is one that offices write: texts of a few lines,
// a table, a field to fill in, now and then a picture. It takes about 30 KB of a section part.
#pragma once

#include <cstddef>
#include <cstdint>
#include <random>
#include <string>
#include <utility>
#include <vector>

#include "core/document.h"
#include "hwpx/writer/encode.h"
#include "hwpx/writer/style_presets.h"

namespace quirebox {

// Builds the same synthetic document on each run: make_document has one Author append pages to a
// single section, and make_package encodes it with preset styles and the picture that some pages
// show. The random choices come from one default-seeded generator, so an added or reordered draw
// changes all that follow, and a short document equals the first pages of a longer one. The
// constant counts ten texts, the paragraph with the table, its 5 × 4 cells and a closing text: 10
// + 1 + 20 + 1 = 32.
inline constexpr std::size_t paragraphs_per_page = 32;

class Author {
public:
    Author() : vocabulary_(4000) {
        for (std::string& word : vocabulary_) {
            for (std::uint32_t syllables = 1 + below(4); syllables--;) append_syllable(word);
            word += ' ';
        }
    }

    void write_page(std::size_t number, std::vector<Paragraph>& paragraphs) {
        height_ = 0;
        for (int i = 0; i < 10; ++i) paragraphs.push_back(write_text(5 + below(72)));
        // This is the first of the ten texts just added; page 0 starts the document and needs no
        // break.
        paragraphs[paragraphs.size() - 10].page_break = number > 0;
        add(control::Field{.hint_text = "이름", .name = "name" + std::to_string(number), .display_text = word()},
            paragraphs.back());

        paragraphs.push_back(write_text(0));
        add(write_table(5, 4), paragraphs.back());
        paragraphs.push_back(write_text(3));
        if (number % 10 == 0)
            add(Image{.path = "BinData/image1.png", .width = 20000, .height = 15000, .format = {ImageFormat::Png}},
                paragraphs.back());
    }

private:
    static constexpr std::uint32_t line_length = 42;  // characters

    /// Words in one look or several, and their lines as the word processor saves them.
    Paragraph write_text(std::uint32_t words) {
        Paragraph paragraph{.para_shape_id = {below(20)}};
        std::vector<LineSeg>& lines = paragraph.layout_cache.emplace().lines;
        std::uint32_t length = 0;
        std::string text;
        const auto begin_line = [&] {
            // A line starts in the run still being built, whose index is the number of finished
            // runs, at the byte reached in its text.
            const LineStart start{static_cast<std::uint32_t>(paragraph.runs.size()),
                                  static_cast<std::uint32_t>(text.size())};
            lines.push_back({length, height_, 1000, 1000, 850, 600, 0, 42520, 393216, start});
            height_ += 1600;
        };
        const auto end_run = [&] { paragraph.runs.push_back({std::exchange(text, {}), {below(7)}}); };

        begin_line();
        for (; words; --words) {
            // Lines end between words, so they can run over: if a word takes the length from 41 to
            // 46, the next line starts at 46.
            if (length >= lines.back().textpos + line_length) begin_line();
            const std::string& next = word();
            text += next;
            // A syllable takes three bytes and the space one, so a word of 3 syllables has 10
            // bytes and 10 / 3 + 1 = 4 characters.
            length += static_cast<std::uint32_t>(next.size() / 3 + 1);
            if (below(25) == 0) end_run();
        }
        // Even a text without words gets one run here, which the start of its first line refers
        // to.
        end_run();
        return paragraph;
    }

    Table write_table(std::size_t rows, std::size_t columns) {
        Table table{.rows = std::vector<TableRow>(rows), .width = 42520};
        for (TableRow& row : table.rows)
            for (std::size_t i = 0; i < columns; ++i)
                row.cells.push_back({.paragraphs = {write_text(below(6))}, .width = 42520 / columns});
        return table;
    }

    template <class Object>
    static void add(Object object, Paragraph& paragraph) {
        using Boxed = std::conditional_t<std::is_constructible_v<Control, Object>, Control, Object>;
        paragraph.runs.push_back({Box<Boxed>(std::move(object))});
    }

    const std::string& word() {  // some are much more frequent than others
        // The product favours low indices: the first tenth of the vocabulary gets about a third of
        // the draws.
        return vocabulary_[std::uint64_t{below(4000)} * below(4000) / 4000];
    }
    void append_syllable(std::string& word) {
        // Codes from 0xAC00 up take three bytes in UTF-8, which write_text relies on to count
        // characters; 0xAC00 becomes EA B0 80.
        const std::uint32_t code = 0xAC00 + below(400) * 28;
        word += {static_cast<char>(0xE0 | code >> 12), static_cast<char>(0x80 | (code >> 6 & 0x3F)),
                 static_cast<char>(0x80 | (code & 0x3F))};
    }
    std::uint32_t below(std::uint32_t limit) { return static_cast<std::uint32_t>(random_() % limit); }

    std::mt19937 random_;
    std::vector<std::string> vocabulary_;
    std::int32_t height_ = 0;  ///< down to the next line of the page
};

inline Document make_document(std::size_t pages) {
    Document document;
    auto& paragraphs = document.sections.emplace_back().paragraphs;
    Author author;
    for (std::size_t page = 0; page < pages; ++page) author.write_page(page, paragraphs);
    return document;
}

inline std::string make_package(const Document& document) {
    // The name must match the path in write_page, apart from its folder.
    return encode_hwpx_package(document, *preset_style_store("default"), {{"image1.png", "\x89PNG"}},
                               {.saved_lines = true})
        .bytes;
}

}  // namespace quirebox
