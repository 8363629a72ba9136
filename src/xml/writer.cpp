#include "xml/writer.h"

#include <algorithm>

#include "xml/characters.h"

namespace quirebox {

void XmlWriter::finish_start_tag() {
    if (std::exchange(in_start_tag_, false)) output_ += '>';
}

void XmlWriter::open(std::string_view name) {
    finish_start_tag();
    output_ += '<';
    open_.emplace_back(output_.size(), name.size());
    output_ += name;
    in_start_tag_ = true;
}

void XmlWriter::attribute(std::string_view name, std::string_view value) {
    output_.append(" ").append(name).append("=\"");
    if (const std::size_t dropped = escape_value(value, output_))
        count_dropped(std::string(open_name()).append("@").append(name), dropped);
    output_ += '"';
}

void XmlWriter::text(std::string_view text) {
    if (text.empty()) return;
    finish_start_tag();
    if (const std::size_t dropped = escape_text(text, output_)) count_dropped(std::string(open_name()), dropped);
}

void XmlWriter::close() {
    const std::string name(open_name());
    open_.pop_back();
    if (std::exchange(in_start_tag_, false)) output_ += "/>";
    else output_.append("</").append(name).append(">");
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
