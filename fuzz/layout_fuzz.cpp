// A section, the header, a master page and a picture of a package, with form feeds between them, from saved lines to a
// PDF.
#include "foundation/text.h"
#include "harness.h"
#include "ops/to_pdf.h"
#include "zip/write.h"

void quirebox::fuzz::try_input(std::string_view input) {
    std::vector<NewEntry> entries{{"mimetype", "application/hwp+zip", false}};
    for (const char* name : {"Contents/section0.xml", "Contents/header.xml", "Contents/masterpage0.xml"})
        if (const std::string_view part = take_until('\f', input); !part.empty())
            entries.push_back({name, part, false});
    entries.push_back({"BinData/a.bin", input, false});
    const std::string package = write_archive(entries);

    // Stand-ins make a difference only where the render fails without them.
    for (const bool degraded : {false, true}) {
        try {
            ops::to_pdf(ops::Bytes(package), {"/usr/share/fonts/truetype/nanum"}, "explicit", degraded, false)();
            return;
        } catch (const ops::OpsError& refusal) {
            // The fuzzer learns these words, and other refusals then quote them.
            constexpr std::string_view words = "cannot be drawn";
            require(!refusal.message.contains(words) || package.contains(words), "Cairo takes what was laid out");
            if (refusal.code != ErrorCode::PDF_RENDER_FAILED) return;
        }
    }
}
