// What a page has beside its body: fill, border, master page, header, footer and number.
#pragma once

#include <array>
#include <optional>

#include "pdf/layout/context.h"

namespace quirebox::pdf {

struct PageFrame {
    PageFrame(const PageSettings& settings, bool is_even);

    Rect paper, header, body, footer;
};

/// Headers, footers and page numbers hold until others take over, also through later sections.
class Furniture {
public:
    void begin_section(const Section& section, std::size_t index);
    /// Takes up what the section's paragraphs up to this one set for their pages.
    void reach(std::size_t paragraph, const Faults& faults);

    /// Puts a body into its page.
    Page furnish(Block&& body, const PageFrame& frame, Context& context);

private:
    /// A header or a footer.
    struct Band {
        const HeaderFooter* text;
        ParagraphPath path;
    };
    struct Bands {
        Step step;
        std::span<const HeaderFooter> all;  ///< of the section
        std::size_t next = 0;
        std::array<std::optional<Band>, 2> current;  ///< for even and odd pages
    };

    void reach(Bands& bands, std::size_t paragraph, const Faults& faults) const;
    control::PageHiding hidden_on(const Block& body) const;

    const Section* section_ = nullptr;
    std::size_t section_index_ = 0;
    bool is_first_page_ = true;
    Bands headers_{Step::Header}, footers_{Step::Footer};
    const PageNumber* number_ = nullptr;
};

}  // namespace quirebox::pdf
