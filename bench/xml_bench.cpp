// What a large section part costs: its tree against inflating the part, its structures against the tree.
#include <libdeflate.h>
#include <malloc.h>

#include <algorithm>
#include <chrono>
#include <cstdio>
#include <memory>
#include <random>
#include <string>
#include <vector>

#include "hwpx/schema/controls.h"
#include "hwpx/schema/section.h"
#include "hwpx/schema/section_properties.h"
#include "hwpx/schema/shapes.h"
#include "hwpx/schema/table.h"
#include "xml/tree.h"
#include "xml/writer.h"

using namespace quirebox;

namespace {

constexpr std::size_t part_size = 30'000'000;
constexpr int runs = 20;

/// Writes prose: mostly text in paragraphs of a few lines, and a table here and there.
class Author {
public:
    Author() : vocabulary_(4000) {
        for (std::string& word : vocabulary_) {
            for (std::size_t syllables = 1 + below(4); syllables--;) append_syllable(word);
            word += ' ';
        }
    }

    HxParagraph write_paragraph() {
        HxParagraph paragraph{.id = "2147483648", .paraPrIDRef = below(40), .styleIDRef = below(9)};
        std::uint32_t size = 0;
        for (std::size_t runs = 1 + below(3); runs--;) {
            std::string text;
            for (std::size_t count = 1 + below(30); count--;) text += word();
            size += static_cast<std::uint32_t>(text.size() / 3);
            paragraph.run.push_back({.charPrIDRef = below(60), .content = {HxText{{std::move(text)}, {}}}});
        }
        paragraph.linesegarray.emplace();
        for (std::uint32_t start = 0; start < size; start += 38 + below(6), height_ = (height_ + 1600) % 70000)
            paragraph.linesegarray->lineseg.push_back({.textpos = start,
                                                       .vertpos = height_,
                                                       .vertsize = 1000,
                                                       .textheight = 1000,
                                                       .baseline = 850,
                                                       .spacing = 600,
                                                       .horzsize = 42520,
                                                       .flags = 393216});
        return paragraph;
    }

    HxParagraph write_table() {
        HxTable table{};
        table.tr.resize(4);
        for (HxTableRow& row : table.tr) {
            row.tc.resize(5);
            for (HxTableCell& cell : row.tc) cell.subList.emplace().p.push_back(write_paragraph());
        }
        HxParagraph paragraph{.run = {{}}};
        paragraph.run[0].content.emplace_back(Box<HxTable>(std::move(table)));
        return paragraph;
    }

private:
    std::uint32_t below(std::uint32_t limit) { return static_cast<std::uint32_t>(random_() % limit); }
    void append_syllable(std::string& word) {
        const std::uint32_t code = 0xAC00 + below(400) * 28;
        word += {static_cast<char>(0xE0 | code >> 12), static_cast<char>(0x80 | (code >> 6 & 0x3F)),
                 static_cast<char>(0x80 | (code & 0x3F))};
    }
    const std::string& word() {  // some are much more frequent than others
        return vocabulary_[std::uint64_t{below(4000)} * below(4000) / 4000];
    }

    std::mt19937 random_;
    std::vector<std::string> vocabulary_;
    std::int32_t height_ = 0;
};

std::string make_part() {
    XmlWriter out;
    out.open("hs:sec");
    out.attribute("xmlns:hs", "http://www.hancom.co.kr/hwpml/2011/section");
    out.attribute("xmlns:hp", "http://www.hancom.co.kr/hwpml/2011/paragraph");
    Author author;
    for (int number = 1; out.output().size() < part_size; ++number)
        write_element("hp:p", number % 50 ? author.write_paragraph() : author.write_table(), out);
    out.close();
    return out.take();
}

std::vector<char> deflate(const std::string& text) {
    const std::unique_ptr<libdeflate_compressor, decltype(&libdeflate_free_compressor)> compressor(
        libdeflate_alloc_compressor(6), libdeflate_free_compressor);
    std::vector<char> packed(libdeflate_deflate_compress_bound(compressor.get(), text.size()));
    packed.resize(
        libdeflate_deflate_compress(compressor.get(), text.data(), text.size(), packed.data(), packed.size()));
    return packed;
}

std::string inflate(const std::vector<char>& packed, std::size_t size) {
    const std::unique_ptr<libdeflate_decompressor, decltype(&libdeflate_free_decompressor)> decompressor(
        libdeflate_alloc_decompressor(), libdeflate_free_decompressor);
    std::string text(size, '\0');
    libdeflate_deflate_decompress(decompressor.get(), packed.data(), packed.size(), text.data(), size, nullptr);
    return text;
}

std::size_t memory_in_use() {
    const auto info = mallinfo2();
    return info.uordblks + info.hblkhd;
}

struct Cost {
    double seconds;      ///< of the fastest run: others may share the machine
    std::size_t memory;  ///< of what was made
};

/// Lets `make` make the same thing again and again.
template <class Make>
Cost measure(Make make) {
    Cost best{1e9, 0};
    for (int run = 0; run < runs; ++run) {
        const std::size_t before = memory_in_use();
        const auto start = std::chrono::steady_clock::now();
        const auto made = make();
        const std::chrono::duration<double> time = std::chrono::steady_clock::now() - start;
        best = {std::min(best.seconds, time.count()), memory_in_use() - before};
    }
    return best;
}

void print(const char* what, const Cost& cost, const char* yardstick, const Cost& other, double limit) {
    std::printf("%-10s %5.0f ms, %.1f times the part in memory; %.2f times %s (at most %.1f)\n", what,
                cost.seconds * 1000, static_cast<double>(cost.memory) / part_size, cost.seconds / other.seconds,
                yardstick, limit);
}

}  // namespace

int main() {
    const std::string part = make_part();
    const std::vector<char> packed = deflate(part);
    std::printf("A section part of %.0f MB, deflated to %.1f MB\n", part.size() / 1e6, packed.size() / 1e6);

    const Cost inflated = measure([&] { return inflate(packed, part.size()); });
    // The tree takes the part over, as it does when a package is read: copying it is no part of the cost.
    std::vector<std::string> copies(runs, part);
    const Cost parsed = measure([&] {
        std::string source = std::move(copies.back());
        copies.pop_back();
        return XmlDocument(std::move(source));
    });
    const XmlDocument tree(part);
    const Cost read = measure([&] { return read_element<HxSection>(tree.root()); });

    std::printf("inflating  %5.0f ms\n", inflated.seconds * 1000);
    print("tree", parsed, "inflating", inflated, 2.5);
    print("structures", read, "the tree", parsed, 2);
}
