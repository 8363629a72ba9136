// Writes new texts and paragraphs into the section parts of a package, between the bytes that stand there.
#pragma once

#include <span>
#include <string>
#include <string_view>
#include <vector>

#include "hwpx/edit/splice.h"
#include "hwpx/reader/decode.h"
#include "xml/writer.h"

namespace quirebox {

/// What an edit gives that keeps all other bytes.
struct EditedPackage {
    std::string bytes;
    std::vector<HwpxDecodeWarning> read_warnings;  ///< of the input
    std::vector<HwpxWarning> write_warnings;       ///< of the new texts
};

/// Collects the changes to one part, which must outlive it.
class PartEdit {
public:
    explicit PartEdit(const SourcePart& part) : part_(part) {}

    /// `holder` is a hp:t, or the first hp:run of a paragraph without text.
    void set_text(const XmlNode& holder, std::string_view text);
    /// At a place between the paragraphs of the body. `index` is the one that the first new paragraph will have.
    void insert_paragraphs(std::uint32_t place, const std::vector<Paragraph>& paragraphs, std::size_t index);
    void set_attribute(const XmlNode& element, const XmlAttribute& attribute, std::string value);
    void remove(const XmlNode& element) { splices_.push_back({element.span()}); }
    void remove_saved_lines(const XmlNode& paragraph);

    friend EditedPackage apply_edits(std::string_view package, const HwpxDecoded& decoded, std::span<PartEdit> edits);

private:
    void count_written(const XmlWriter& out);

    const SourcePart& part_;
    std::vector<Splice> splices_;
    std::size_t new_nodes_ = 0;
    std::size_t dropped_ = 0;  ///< characters that XML cannot hold
};

/// `decoded` is the package with the sources that the edits refer to, one edit to a part. Throws HwpxError.
EditedPackage apply_edits(std::string_view package, const HwpxDecoded& decoded, std::span<PartEdit> edits);

/// What a text reads as once it is written: with one kind of line end, and without what XML cannot hold.
std::string as_read_back(std::string_view text);

/// For edits of texts, which leave the structure as it is: throws HwpxError when that breaks the model's rules.
void require_valid(const Document& document);

}  // namespace quirebox
