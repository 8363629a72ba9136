// Writes XML forward, element by element, escaping as it goes.
#pragma once

#include <concepts>
#include <cstddef>
#include <string>
#include <string_view>
#include <utility>
#include <vector>

namespace quirebox {

class XmlWriter {
public:
    /// How often characters that XML does not allow were left out of the texts of one element
    /// ("hp:t") or of the values of one attribute ("hp:fieldBegin@name").
    struct Dropped {
        std::string location;
        std::size_t count;
        bool operator==(const Dropped&) const = default;
    };

    void open(std::string_view name);
    /// Only straight after open. Line ends and tabs become blanks, as every reader takes them.
    void attribute(std::string_view name, std::string_view value);
    void attribute(std::string_view name, std::integral auto value) { attribute(name, std::to_string(value)); }
    void text(std::string_view text);
    void close();

    /// Puts text in as it stands: the XML declaration, or elements that are finished.
    void raw(std::string_view xml);

    const std::vector<Dropped>& dropped() const { return dropped_; }  ///< in order of first appearance
    const std::string& output() const { return output_; }
    std::string take() { return std::move(output_); }

private:
    void finish_start_tag();
    std::string_view open_name() const;
    void count_dropped(const std::string& location, std::size_t count);

    std::string output_;
    std::vector<std::pair<std::size_t, std::size_t>> open_;  // place and size of the open elements' names
    bool in_start_tag_ = false;
    std::vector<Dropped> dropped_;
};

}  // namespace quirebox
