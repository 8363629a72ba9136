// The records of a stream, as a tree.
#pragma once

#include <cstddef>
#include <cstdint>
#include <span>
#include <string_view>
#include <vector>

namespace quirebox::hwp5 {

/// By their tags. Only those are named that somebody reads.
enum class RecordKind : std::uint16_t {
    IdMappings = 17,
    BinData,
    FaceName,
    BorderFill,
    CharShape,
    TabDef,
    Numbering,
    Bullet,
    ParaShape,
    Style,
    ParaHeader = 66,
    ParaText,
    ParaCharShape,
    ParaLineSeg,
    CtrlHeader = 71,
    ListHeader,
    PageDef,
    FootnoteShape,
    PageBorderFill,
    ShapeComponent,
    Table,
    ShapeComponentLine,
    ShapeComponentRectangle,
    ShapeComponentEllipse,
    ShapeComponentPolygon = 82,
    ShapeComponentCurve,
    ShapeComponentOle,
    ShapeComponentPicture,
    CtrlData = 87,
    EqEdit,
    ShapeComponentTextArt = 90,
    MemoList = 93,
};

/// Whether the format has this tag at all.
bool is_known(RecordKind kind);

class Siblings;

/// A record in the list of its stream, where all that stands below it follows it.
struct Hwp5Record {
    /// What has become of a paragraph or control: it is in the document, or a warning says that it is not.
    enum Fate : std::uint8_t { Unread, Read, Dropped };

    RecordKind kind{};
    mutable Fate fate = Unread;
    std::uint32_t descendants = 0;
    std::string_view data{};

    std::span<const Hwp5Record> all_below() const { return {this + 1, descendants}; }
    const Hwp5Record* behind() const { return this + 1 + descendants; }
    Siblings children() const;
    /// The first child of this kind, or null.
    const Hwp5Record* child(RecordKind wanted) const;
};

/// Records of one parent that follow each other.
class Siblings {
public:
    struct Iterator {
        const Hwp5Record* record;
        const Hwp5Record& operator*() const { return *record; }
        void operator++() { record = record->behind(); }
        bool operator==(const Iterator&) const = default;
    };

    Siblings(const Hwp5Record* first, const Hwp5Record* end) : first_(first), end_(end) {}
    Iterator begin() const { return {first_}; }
    Iterator end() const { return {end_}; }

private:
    const Hwp5Record *first_, *end_;
};

inline Siblings Hwp5Record::children() const { return {this + 1, behind()}; }

/// The paragraphs that follow one of the children of `parent`, up to the next child of another known kind.
Siblings paragraphs_behind(const Hwp5Record& header, const Hwp5Record& parent);

/// The text of a cell, a note and so on: a ListHeader and the paragraphs that follow it.
struct ParagraphList {
    const Hwp5Record* header;
    Siblings paragraphs;
};
std::vector<ParagraphList> lists_of(const Hwp5Record& parent);

/// The first record is the root, which the stream itself has not. All refer to `bytes`. Throws Hwp5Error.
std::vector<Hwp5Record> read_record_stream(std::string_view bytes);

}  // namespace quirebox::hwp5
