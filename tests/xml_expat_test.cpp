// Gives the same damaged documents to our parser and to expat, which must agree. Each number of
// documents is a sequence of its own; for a longer run:
//     QUIREBOX_XML_DOCUMENTS=50000000 build/checked/tests/xml_expat_test
#include <expat.h>
#include <gtest/gtest.h>

#include <algorithm>
#include <cstdlib>
#include <memory>
#include <optional>
#include <random>

#include "xml/characters.h"
#include "xml/error.h"
#include "xml/tree.h"

namespace quirebox {
namespace {

/// All that a parser finds, as lines of text.
struct Findings {
    // Both parsers' findings are compared as one string, so they agree only on the same things in
    // the same order at the same byte offsets. For <a x='1' y="2">t<b/>u</a> the lines are: name
    // a, 0 15, name x, =1, name y, =2, text 15 16 t, name b, 16 20, end 20 20, text 20 21 u, end
    // 21 25.
    std::string lines;
    bool names_are_ascii = true;

    void start(std::string_view name, std::size_t begin, std::size_t content) {
        add_name(name);
        add("", std::to_string(begin) + " " + std::to_string(content));
    }
    void attribute(std::string_view name, std::string_view value) {
        add_name(name);
        add("=", value);
    }
    void text(std::string_view text, std::size_t begin, std::size_t end) {
        // The expat side calls this at each tag after the root's start tag, even where two tags
        // touch, so empty text must leave no line.
        if (!text.empty()) add("text " + std::to_string(begin) + " " + std::to_string(end) + " ", text);
    }
    void end(std::size_t content, std::size_t end) { add("end ", std::to_string(content) + " " + std::to_string(end)); }
    void add(std::string_view kind, std::string_view value) { lines.append(kind).append(value).append("\n"); }
    void add_name(std::string_view name) {
        add("name ", name);
        // In UTF-8 each byte of a letter beyond ASCII has the top bit set; one such name clears
        // the flag for good.
        names_are_ascii &= std::ranges::none_of(name, [](char c) { return c & 0x80; });
    }
};

// Walks the tree in document order by its links instead of by recursion, so depth costs no stack.
// An element's end is written once its last child is done, the order in which expat calls its
// handlers.
void describe(const XmlNode& root, Findings& found) {
    for (const XmlNode* node = &root; node;) {
        if (node->is_text()) {
            found.text(node->text(), node->begin, node->end);
        } else {
            found.start(node->name(), node->begin, node->content_begin);
            for (const XmlAttribute& attribute : node->attributes) found.attribute(attribute.name(), attribute.value());
            if (node->first_child) {
                node = node->first_child;
                continue;
            }
            found.end(node->content_end, node->end);
        }
        // Climbs while there is no next sibling and ends each parent it reaches. The root is
        // tested first, so the walk does not leave it; a root without children was already ended
        // above.
        while (node != &root && !node->next) {
            node = node->parent;
            found.end(node->content_end, node->end);
        }
        node = node == &root ? nullptr : node->next;
    }
}

// Only XmlError counts as a refusal; another exception passes through and fails the test. Findings
// holds copies of the text, so it outlives the document.
std::optional<Findings> read_with_ours(const std::string& source) try {
    const XmlDocument part(source);
    Findings found;
    describe(part.root(), found);
    return found;
} catch (const XmlError&) {
    return std::nullopt;
}

class Expat {
public:
    /// What expat finds, or nothing; cuts off what follows the root.
    static std::optional<Findings> read(std::string& source) {
        const std::unique_ptr<XML_ParserStruct, void (*)(XML_Parser)> parser(XML_ParserCreate("UTF-8"), XML_ParserFree);
        Expat run{parser.get()};
        XML_SetUserData(parser.get(), &run);
        XML_SetElementHandler(parser.get(), on_start, on_end);
        XML_SetCharacterDataHandler(parser.get(), on_text);
        // The result is ignored because stopping at the root's end makes XML_Parse report an error
        // too. What counts is end_of_root_: it stays 0 unless the root was closed, and a real end
        // cannot be 0.
        XML_Parse(parser.get(), source.data(), static_cast<int>(source.size()), true);
        if (!run.end_of_root_) return std::nullopt;
        source.resize(run.end_of_root_);
        return run.found_;
    }

private:
    explicit Expat(XML_Parser parser) : parser_(parser) {}
    // Offsets belong to the event being handled, so they are of use only inside a handler. For the
    // end of <b/> expat reports zero bytes just after the tag, which makes place() and
    // place_after() equal, as in our self-closing elements.
    std::size_t place() const { return static_cast<std::size_t>(XML_GetCurrentByteIndex(parser_)); }
    std::size_t place_after() const { return place() + static_cast<std::size_t>(XML_GetCurrentByteCount(parser_)); }
    // What has gathered since end_of_tag_ is one text reaching up to the current tag, with
    // comments and instructions inside its range. end_of_tag_ may move on only after it has served
    // as the beginning.
    void finish_text() {
        found_.text(text_, end_of_tag_, place());
        text_.clear();
        end_of_tag_ = place_after();
    }

    static void XMLCALL on_start(void* user, const char* name, const char** attributes) {
        Expat& run = *static_cast<Expat*>(user);
        if (run.depth_++) run.finish_text();
        run.end_of_tag_ = run.place_after();
        run.found_.start(name, run.place(), run.place_after());
        for (; *attributes; attributes += 2) run.found_.attribute(attributes[0], attributes[1]);
    }
    static void XMLCALL on_end(void* user, const char*) {
        Expat& run = *static_cast<Expat*>(user);
        run.finish_text();
        run.found_.end(run.place(), run.place_after());
        if (--run.depth_) return;
        run.end_of_root_ = run.place_after();
        XML_StopParser(run.parser_, false);
    }
    // Expat may hand over one text in several calls, for example around references and line
    // breaks, so the pieces are joined until the next tag.
    static void XMLCALL on_text(void* user, const char* text, int size) {
        static_cast<Expat*>(user)->text_.append(text, static_cast<std::size_t>(size));
    }

    XML_Parser parser_;
    int depth_ = 0;
    std::size_t end_of_tag_ = 0, end_of_root_ = 0;
    std::string text_;
    Findings found_;
};

const std::string documents[] = {
    "<a x='1' y=\"2\">t<b/>u</a>",
    "<?xml version='1.0' encoding='UTF-8'?>\r\n<a:x xmlns:a='u' k='&amp;\r\n\t&#10;z'>가나 &lt;<![CDATA[ <b>\r\n]]>"
    "<!-- c -->끝<?pi x?>!<b></b ><c\n z=''/>\r</a:x><!-- e -->\n",
    "<a><b><c><d e='f'/></c></b>]] &gt;&#xAC00;&#x1F600;</a>",
    "<r p:x='1' xmlns:p='u'><p:q/>\n <p:q> </p:q></r><?z?>",
    "\xEF\xBB\xBF<a>é€𝄞</a>",
};
// clang-format off
const std::string pieces[] = {
    "<",       ">",       "/>",      "</",         "<a>",       "</a>",  "<b/>",    "&",
    ";",       "&amp;",   "&lt;",    "&#65;",      "&#x41;",    "&#0;",  "&#xD800;", "&#xFFFF;",
    "&#x110000;", "&#99999999999;", "&x;", "]]>",  "]]",        "]",     "<![CDATA[", "<!--",
    "-->",     "--",      "-",       "<?",         "?>",        "<?xml ?>", "<?XmL x?>", "?",
    "'",       "\"",      "=",       " ",          "\n",        "\r",    "\r\n",    "\t",
    " x='1'",  " x=\"\"", "xmlns",   "xmlns:a='b'", ":",        "가",    "\xEA\xB0", "\xED\xA0\x80",
    "\xF4\x90\x80\x80", "\xEF\xBF\xBF", "\xC0\x80", "\x01",     std::string(1, '\0'), "\x7F", "a", "1",
    ".",       "!",       "/",       "&#x;",       "&#;",       "&#-1;", "&#+1;",   "&#X41;",
};

// clang-format on

class Mutator {
public:
    explicit Mutator(std::size_t sequence) : random_(sequence) {}

    std::string make_document() {
        std::string source = documents[below(std::size(documents))];
        for (std::size_t changes = 1 + below(5); changes--;) change(source);
        return source;
    }

private:
    std::size_t below(std::size_t limit) { return random_() % limit; }
    void change(std::string& source) {
        // place may equal the length, which means the end, and size is cut to what is left. Both
        // count bytes, so a change can split a UTF-8 letter.
        const std::size_t place = below(source.size() + 1), size = std::min(source.size() - place, below(8));
        switch (below(5)) {
            case 0: source.erase(place, size); return;
            case 1: source.insert(place, pieces[below(std::size(pieces))]); return;
            case 2: source.insert(below(source.size() + 1), source.substr(place, below(30))); return;
            case 3: source.replace(place, size, pieces[below(std::size(pieces))]); return;
            case 4:
                if (place < source.size()) source[place] = static_cast<char>(below(256));
        }
    }
    std::mt19937_64 random_;
};

// Searches from the start each time, because a removal can join a new "<?": <<?x?>?y?> becomes
// <?y?> and then nothing. The end is sought two bytes on, so that <?> does not close itself;
// without an end, the rest goes too.
std::string without_instructions(std::string source) {
    for (std::size_t begin; (begin = source.find("<?")) != source.npos;) {
        const std::size_t end = source.find("?>", begin + 2);
        source.erase(begin, end == source.npos ? end : end + 2 - begin);
    }
    return source;
}

bool agree(std::string source) {
    // Our parser refuses <a xmlns:xml='b'/>, which is a plain attribute to expat here.
    if (source.find("xmlns:xml") != source.npos) return true;  // expat is not asked about namespaces
    // theirs must be initialised first: Expat::read cuts the source after the root, and our parser
    // is to get it as cut.
    const std::optional<Findings> theirs = Expat::read(source), ours = read_with_ours(source);
    // Expat knows which letters beyond ASCII a name may hold; we take them all.
    if (ours && !theirs && !ours->names_are_ascii) return true;
    // Nor do we refuse the characters that XML forbids, written out or as references.
    const auto holds_forbidden = [](const std::string& text) { return strip_xml_invalid_chars(text) != text; };
    // The source shows characters written out, our lines those that came from references: &#1; is
    // plain ASCII until it is decoded. The excuse works in one direction only: what expat takes,
    // we must take too.
    if (ours && !theirs && (holds_forbidden(source) || holds_forbidden(ours->lines))) return true;
    return ours.has_value() == theirs.has_value() && (!ours || ours->lines == theirs->lines);
}

TEST(XmlExpat, AgreesOnDamagedDocuments) {
    const char* wanted = std::getenv("QUIREBOX_XML_DOCUMENTS");
    const std::size_t count = wanted ? std::strtoull(wanted, nullptr, 10) : 50'000;
    Mutator mutator(count);
    for (std::size_t i = 0; i < count; ++i) {
        const std::string source = mutator.make_document();
        // Expat also judges the XML declaration: without it and its like they must agree all the same.
        ASSERT_TRUE(agree(source) || agree(without_instructions(source))) << source;
    }
}

}  // namespace
}  // namespace quirebox
