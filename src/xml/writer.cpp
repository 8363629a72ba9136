/*
 * Builds XML text in one growing string, while a stack of open elements supplies the names for end
 * tags. A start tag stays without its closing bracket until a later call shows whether content
 * follows, so attributes can still be appended to it. Prefixes are translated on the way out, and
 * one that the surroundings leave unbound is declared by the element that first needs it, until
 * that element closes.
 */
#include "xml/writer.h"

#include <algorithm>

#include "foundation/large_text.h"
#include "xml/characters.h"

namespace quirebox {

std::string_view XmlWriter::renamed(std::string_view name, const Prefix& prefix) {
    renamed_ = prefix.written;
    // With "hp" written as "x", "hp:t" keeps ":t" and gives "x:t"; with nothing written, the colon
    // goes too and "t" is left. The view ends with the next renaming.
    return renamed_ += name.substr(prefix.usual.size() + prefix.written.empty());
}

void XmlWriter::finish_start_tag() {
    if (std::exchange(in_start_tag_, false)) output_ += '>';
}

void XmlWriter::open(std::string_view name) {
    if (check_size) check_size(*this);
    // Room that is not used costs nothing, while all that is there must be copied to get more.
    constexpr std::size_t least_room = 8192;
    if (output_.capacity() - output_.size() < least_room) reserve_large(output_, 16 * output_.capacity() + least_room);
    finish_start_tag();
    // Kept as an offset past the "<", because the string may move as it grows.
    const std::size_t begin = output_.size() + 1;
    append(output_, "<", written_name(name));
    open_.emplace_back(begin, output_.size() - begin);
    in_start_tag_ = true;
    ++node_count_;
    Prefix* prefix = find_prefix(name);
    if (!prefix || prefix->declared_in || prefix->undeclared_uri.empty()) return;
    prefix->declared_in = open_.size();
    attribute("xmlns:" + prefix->written, prefix->undeclared_uri);
}

void XmlWriter::attribute(std::string_view name, std::string_view value) {
    append(output_, " ", written_name(name), "=\"");
    if (const std::size_t dropped = escape_value(value, output_))
        count_dropped(std::string(open_name()).append("@").append(name), dropped);
    output_ += '"';
}

void XmlWriter::text(std::string_view text) {
    if (text.empty()) return;
    ++node_count_;
    finish_start_tag();
    if (const std::size_t dropped = escape_xml_text(text, output_)) count_dropped(std::string(open_name()), dropped);
}

void XmlWriter::close() {
    if (std::exchange(in_start_tag_, false)) {
        output_ += "/>";
    } else {
        output_.reserve(output_.size() + open_.back().second + 3);  // the name may not move while it is copied
        append(output_, "</", open_name(), ">");
    }
    // Must come before the pop: the depth still counts the closing element, so only its own
    // bindings are released.
    for (Prefix& prefix : prefixes_)
        if (prefix.declared_in == open_.size()) prefix.declared_in = 0;
    open_.pop_back();
}

void XmlWriter::raw(std::string_view xml) {
    finish_start_tag();
    output_ += xml;
}

std::string_view XmlWriter::open_name() const {
    const auto [place, size] = open_.back();
    return std::string_view(output_).substr(place, size);
}

void XmlWriter::count_dropped(const std::string& location, std::size_t count) {
    const auto found = std::ranges::find(dropped_, location, &Dropped::location);
    if (found == dropped_.end()) dropped_.push_back({location, count});
    else found->count += count;
}

}  // namespace quirebox
