#include "xml/writer.h"

#include <algorithm>

#include "xml/characters.h"

namespace quirebox {

XmlWriter::Prefix* XmlWriter::find_prefix(std::string_view name) {
    for (Prefix& prefix : prefixes_)
        if (name.starts_with(prefix.usual) && name.substr(prefix.usual.size()).starts_with(':')) return &prefix;
    return nullptr;
}

void XmlWriter::append_name(std::string_view name) {
    if (const Prefix* prefix = find_prefix(name)) {
        output_ += prefix->written;
        name.remove_prefix(prefix->usual.size() + prefix->written.empty());
    }
    output_ += name;
}

void XmlWriter::finish_start_tag() {
    if (std::exchange(in_start_tag_, false)) output_ += '>';
}

void XmlWriter::open(std::string_view name) {
    finish_start_tag();
    output_ += '<';
    const std::size_t begin = output_.size();
    append_name(name);
    open_.emplace_back(begin, output_.size() - begin);
    in_start_tag_ = true;
    Prefix* prefix = find_prefix(name);
    if (!prefix || prefix->declared_in || prefix->undeclared_uri.empty()) return;
    prefix->declared_in = open_.size();
    attribute("xmlns:" + prefix->written, prefix->undeclared_uri);
}

void XmlWriter::attribute(std::string_view name, std::string_view value) {
    output_ += ' ';
    append_name(name);
    output_ += "=\"";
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
    for (Prefix& prefix : prefixes_)
        if (prefix.declared_in == open_.size()) prefix.declared_in = 0;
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
