// Writes XML forward, element by element, escaping as it goes.
#pragma once

#include <concepts>
#include <cstddef>
#include <string>
#include <string_view>
#include <utility>
#include <vector>

#include "foundation/append.h"

namespace quirebox {

/// How the place that elements are written into has a prefix.
struct XmlPrefix {
    std::string usual;    ///< as field lists have it: "hp"
    std::string written;  ///< as it is written there; empty for none
    /// Set when nothing there binds the prefix: the elements that need it then do so themselves.
    std::string undeclared_uri = {};
};

class XmlWriter {
public:
    XmlWriter() = default;
    /// Writes into a part that has prefixes of its own. Others stay as they are given.
    explicit XmlWriter(const std::vector<XmlPrefix>& prefixes) : prefixes_(prefixes.begin(), prefixes.end()) {}

    /// How often characters that XML does not allow were left out of the texts of one element
    /// ("hp:t") or of the values of one attribute ("hp:fieldBegin@name").
    struct Dropped {
        std::string location;
        std::size_t count;
        bool operator==(const Dropped&) const = default;
    };

    /// Called before each element, to throw when the output has grown too large.
    void (*check_size)(const XmlWriter&) = nullptr;

    void open(std::string_view name);
    /// Only straight after open. Line ends and tabs become blanks, as every reader takes them.
    void attribute(std::string_view name, std::string_view value);
    void attribute(std::string_view name, std::integral auto value) {
        append(output_, " ", written_name(name), "=\"", value, "\"");
    }
    void text(std::string_view text);
    void close();

    /// Puts text in as it stands: the XML declaration, or elements that are finished.
    void raw(std::string_view xml);

    const std::vector<Dropped>& dropped() const { return dropped_; }  ///< in order of first appearance
    const std::string& output() const { return output_; }
    std::size_t node_count() const { return node_count_; }  ///< elements and texts, but for raw ones
    std::string take() { return std::move(output_); }

private:
    struct Prefix : XmlPrefix {
        Prefix(const XmlPrefix& prefix) : XmlPrefix(prefix) {}
        std::size_t declared_in = 0;  ///< the number of the open element that binds it, from 1
    };

    /// Null for names that stay as they are.
    Prefix* find_prefix(std::string_view name) {
        for (Prefix& prefix : prefixes_)
            if (name.starts_with(prefix.usual) && name.substr(prefix.usual.size()).starts_with(':')) return &prefix;
        return nullptr;
    }
    std::string_view written_name(std::string_view name) {
        const Prefix* prefix = find_prefix(name);
        return prefix ? renamed(name, *prefix) : name;
    }
    std::string_view renamed(std::string_view name, const Prefix& prefix);
    void finish_start_tag();
    std::string_view open_name() const;
    void count_dropped(const std::string& location, std::size_t count);

    std::vector<Prefix> prefixes_;
    std::string renamed_;  // the last name that had to change
    std::string output_;
    std::vector<std::pair<std::size_t, std::size_t>> open_;  // place and size of the open elements' names
    std::size_t node_count_ = 0;
    bool in_start_tag_ = false;
    std::vector<Dropped> dropped_;
};

}  // namespace quirebox
