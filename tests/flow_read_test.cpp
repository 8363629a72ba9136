// Texts, fields, notes and other controls, from the elements of a paragraph to the model.
#include <gtest/gtest.h>

#include "core/walk.h"
#include "hwpx/reader/context.h"
#include "json/exchange.h"
#include "schema_check.h"
#include "xml/tree.h"

namespace quirebox {
namespace {

struct ReadSection {
    Section section;
    std::vector<HwpxDecodeWarning> warnings;
    std::vector<PassedOver> passed_over;
};

ReadSection read_section(const std::string& xml) {
    const XmlDocument part(xml);
    ReferredParts parts;
    ReadSection read;
    DecodeContext context{parts, read.warnings, read.passed_over};
    for (const HxParagraph& paragraph : read_element<HxSection>(part.root()).p)
        read.section.paragraphs.push_back(decode_paragraph(paragraph, 0, context));
    return read;
}

TEST(FlowReader, KeepsTheTextsOfRealDocuments) {
    for (const SamplePart& part : sample_parts("Contents/section")) {
        SCOPED_TRACE(part.name);
        const ReadSection read = read_section(part.xml);
        EXPECT_TRUE(read.warnings.empty());
        EXPECT_TRUE(read.passed_over.empty());
    }
}

}  // namespace
}  // namespace quirebox
