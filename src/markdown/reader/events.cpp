/*
 * A text is first checked for effort; then md4c goes through it and calls back for blocks, spans
 * and pieces of text. The calls pass through one Guard, which counts against the limits before the
 * listener hears of an element. What a limit or the listener throws is kept in the Guard and
 * thrown again once the parser has returned.
 */
#include "markdown/reader/events.h"

#include <exception>
#include <functional>
#include <new>

#include "markdown/reader/effort.h"

namespace quirebox::md {
namespace {

struct Guard {
    Listener& listener;
    Counter& copied_bytes;
    // Counted anew for each parse, while copied_bytes belongs to the caller and can run on over
    // several.
    Counter cells = Budget().cells;
    std::size_t depth = 0;
    std::exception_ptr failure;

    void enter(auto type, const void* detail) {
        check_limit(++depth, max_depth, "levels of nesting");
        count(type, detail);
        listener.enter(type, detail);
    }
    void leave(auto type) {
        depth -= depth > 0;
        listener.leave(type);
    }

    /// The parser fills each row up to the width of the first.
    void count(MD_BLOCKTYPE type, const void* detail) {
        if (type != MD_BLOCK_TABLE) return;
        const auto& table = *static_cast<const MD_BLOCK_TABLE_DETAIL*>(detail);
        check_limit(table.col_count, max_columns, "columns in a table");
        // 3 columns with 1 head row and 4 body rows add 15, even if some rows were written
        // shorter.
        cells.add(std::uint64_t{table.col_count} * (table.head_row_count + table.body_row_count));
    }

    /// It goes through the address and the title for each reference to them.
    void count(MD_SPANTYPE type, const void* detail) {
        // The cast comes before the test of the type, but the pointer is only followed if the type
        // fits.
        if (const auto* link = static_cast<const MD_SPAN_A_DETAIL*>(detail); type == MD_SPAN_A)
            copied_bytes.add(link->href.size + link->title.size);
        if (const auto* picture = static_cast<const MD_SPAN_IMG_DETAIL*>(detail); type == MD_SPAN_IMG)
            copied_bytes.add(picture->src.size + picture->title.size);
    }
};

/// No exception may leave through the parser, which is C.
int guarded(void* data, auto call) {
    Guard& guard = *static_cast<Guard*>(data);
    try {
        // After a failure the listener hears nothing more, and the -1 below tells the parser to
        // stop.
        if (!guard.failure) call(guard);
    } catch (...) {
        guard.failure = std::current_exception();
    }
    return guard.failure ? -1 : 0;
}

template <class Type>
int on_enter(Type type, void* detail, void* data) {
    return guarded(data, [&](Guard& guard) { guard.enter(type, detail); });
}
template <class Type>
int on_leave(Type type, void*, void* data) {
    return guarded(data, [&](Guard& guard) { guard.leave(type); });
}
int on_text(MD_TEXTTYPE type, const char* text, MD_SIZE size, void* data) {
    return guarded(data, [&](Guard& guard) { guard.listener.text(type, {text, size}); });
}

}  // namespace

std::size_t place_in(std::string_view text, std::string_view part) {
    // std::less orders pointers into different objects too, which the plain operator does not
    // promise. A part that begins at the very end counts as outside.
    const bool is_within = !std::less()(part.begin(), text.begin()) && std::less()(part.begin(), text.end());
    return is_within ? static_cast<std::size_t>(part.begin() - text.begin()) : text.npos;
}

void parse_markdown(std::string_view text, Listener& listener, Counter& copied_bytes) {
    constexpr MD_PARSER parser{
        .flags = MD_FLAG_TABLES | MD_FLAG_STRIKETHROUGH | MD_FLAG_TASKLISTS,
        .enter_block = on_enter<MD_BLOCKTYPE>,
        .leave_block = on_leave<MD_BLOCKTYPE>,
        .enter_span = on_enter<MD_SPANTYPE>,
        .leave_span = on_leave<MD_SPANTYPE>,
        .text = on_text,
    };
    check_effort(text);
    Guard guard{listener, copied_bytes};
    const int result = md_parse(text.data(), static_cast<MD_SIZE>(text.size()), &parser, &guard);
    // This goes first, since a kept failure makes the result non-zero as well.
    if (guard.failure) std::rethrow_exception(guard.failure);
    if (result != 0) throw std::bad_alloc();  // it has no other reason to give up
}

}  // namespace quirebox::md
