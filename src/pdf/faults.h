// What keeps a page from looking as the word processor showed it: the end of the work, or a warning and a stand-in.
#pragma once

#include <array>
#include <set>
#include <string>
#include <string_view>
#include <utility>
#include <vector>

#include "core/paragraph_path.h"
#include "foundation/describe.h"
#include "foundation/message.h"

namespace quirebox::pdf {

// Each value is spelled as callers see it.
ENUMERATION(RenderFault, (NO_RENDERABLE_CACHE, MISSING_LAYOUT_CACHE, UNSUPPORTED_CONTENT, INTERNAL_INVARIANT,
                          GLYPHS_UNAVAILABLE, AMBIGUOUS_HEADER_FOOTER, FONT_UNRESOLVED, FONT_STYLE_UNAVAILABLE,
                          IMAGE_DATA_MISSING, UNSUPPORTED_IMAGE_FORMAT, IMAGE_DECODE_FAILED, INVALID_IMAGE_GEOMETRY,
                          IMAGE_ASSET_CONFLICT, FONT_AXIS_MISMATCH, FONT_EMBED_RESTRICTED, FONT_FACE_AMBIGUOUS,
                          INVALID_CACHE, FONT_IO, STYLE_UNAVAILABLE, BACKEND));

struct RenderError : Failure {
    /// `subject` is what the fault's message speaks of.
    RenderError(RenderFault code, std::string_view subject, const ParagraphPath& path = {});

    RenderFault code;
    std::string kind;      ///< of unsupported content, else empty
    std::string location;  ///< empty when the fault has none
};

struct RenderWarning {
    RenderFault code;
    std::string message;  ///< with the location
};

/// A name from outside, as messages show it.
std::string named(std::string_view name);

/// Which faults the caller would rather be warned of.
struct Tolerance {
    bool degraded = false;      ///< those of fonts and pictures
    bool missing_lines = true;  ///< paragraphs without saved lines
};

class Faults {
public:
    explicit Faults(Tolerance tolerance) : tolerance_(tolerance) {}

    /// Throws RenderError, unless the fault is tolerated: then it warns, once for each subject, and the caller goes on
    /// with what `stand_in` says.
    void report(RenderFault code, std::string_view subject, std::string_view stand_in);
    [[noreturn]] void fail(RenderFault code, std::string_view subject = {}) const;

    ParagraphPath path;  ///< where the work stands
    std::vector<RenderWarning> warnings;

private:
    Tolerance tolerance_;
    std::array<std::set<std::string>, describe::names<RenderFault>.list.size()> warned_of_;
};

}  // namespace quirebox::pdf
