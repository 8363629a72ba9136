// A section and the header of a package, with a form feed between them, from saved lines to a PDF.
#include "foundation/text.h"
#include "harness.h"
#include "ops/to_pdf.h"
#include "zip/write.h"

void quirebox::fuzz::try_input(std::string_view input) {
    const std::string_view section = take_until('\f', input), header = take_until('\f', input);
    const std::vector<NewEntry> entries{{"mimetype", "application/hwp+zip", false},
                                        {"Contents/section0.xml", section, false},
                                        {"Contents/header.xml", header, false}};
    const std::string package = write_archive(entries);
    try {
        ops::to_pdf(ops::Bytes(package), {"/usr/share/fonts/truetype/nanum"}, "explicit", true, false)();
    } catch (const ops::OpsError& refusal) {
        constexpr std::string_view words = "cannot be drawn";  // which the fuzzer learns, and other refusals then quote
        require(!refusal.message.contains(words) || package.contains(words), "Cairo takes what was laid out");
    }
}
