// What each presence rule of a field means to the writer, the readers, the schema and the comparison.
#include "json/engines.h"

#include <gtest/gtest.h>

#include <map>

namespace quirebox {

using Notes = std::map<int, int>;  // has no JSON form

// One field for each way of being present, so the tests below can tell the rules apart. The
// initial values 7 and 9 differ from zero to show a fallback at work.
struct Everything {
    RECORD(Everything, "");
    FIELD(std::int32_t, needed, required, "") = 0;
    FIELD(std::int32_t, usual, defaulted, "") = 7;
    FIELD(std::optional<std::int32_t>, perhaps, nullable, "");
    FIELD(std::optional<std::int32_t>, within, enclosed, "");
    FIELD(std::optional<std::int32_t>, hidden, unlisted, "");
    FIELD(std::int32_t, rare, omitted, "") = 9;
    FIELD(std::optional<std::int32_t>, last, nullable_tail, "");
    // The two kept fields are no part of the JSON, which is why the messages below speak of 7
    // elements although the struct has nine fields.
    FIELD(SourceIndex, source, kept, "");
    FIELD(Notes, notes, kept, "");
};
EXCHANGE(Everything);

Everything read(std::string_view text) { return from_json<Everything>(parse_json(text)); }

TEST(Presence, LeavesOutWhatIsInitialAndKept) {
    // `usual` is written even at its initial 7, but `rare` is left out at 9. Empty optionals
    // differ too: `perhaps` and `last` become null, `within` and `hidden` vanish.
    EXPECT_EQ(json_text(to_json(Everything{.source = {5}, .notes = {{1, 2}}})),
              R"({"needed":0,"usual":7,"perhaps":null,"last":null})");
    const Everything full{1, 2, 3, 4, 5, 6, 7};
    const Json tree = to_json(full);
    EXPECT_EQ(json_text(tree), R"({"needed":1,"usual":2,"perhaps":3,"within":4,"hidden":5,"rare":6,"last":7})");
    EXPECT_EQ(from_json<Everything>(tree), full);
}

TEST(Presence, EndsTheArrayFormOnlyBeforeFieldsWithAFallback) {
    EXPECT_EQ(read("[1, 2, 3, null, 5]"), (Everything{1, 2, 3, {}, 5}));
    const auto message = [](std::string_view text) {
        try {
            read(text);
        } catch (const JsonError& error) {
            return std::string(error.what());
        }
        return std::string("no error");
    };
    // The length reported is the index of the first missing element without a fallback: `usual`
    // falls back to 7, so reading stops at `perhaps`, index 2.
    EXPECT_EQ(message("[1]"), "invalid length 2, expected struct Everything with 7 elements");
    EXPECT_EQ(message("[1, 2, 3]"), "invalid length 3, expected struct Everything with 7 elements");
    EXPECT_EQ(message("[1, 2, 3, 4]"), "invalid length 4, expected struct Everything with 7 elements");
    EXPECT_EQ(message("[1, 2, 3, 4, 5, 6, 7, 8]"), "invalid length 8, expected fewer elements in array");
}

TEST(Presence, ShowsInTheSchemaWhatMayBeWritten) {
    const Json schema = json_schema<Everything>();
    std::string keys;
    for (const auto& property : *schema.find("properties")->get<Json::Object>()) keys.append(property.key).append(" ");
    // `hidden` is absent here although the writer does write it when it has a value.
    EXPECT_EQ(keys, "needed usual perhaps within rare last ");
    EXPECT_EQ(json_text(*schema.find("required")), R"(["needed"])");
}

TEST(Presence, ComparesWhatIsKeptButNotItsSource) {
    const Everything left{.source = {1}};
    EXPECT_EQ(first_difference(left, Everything{.source = {2}}), "");
    EXPECT_EQ(first_difference(left, Everything{.notes = {{1, 2}}}), "$.notes");
}

}  // namespace quirebox
