#include "json/value.h"

#include <gtest/gtest.h>

namespace quirebox {

TEST(JsonText, KeepsFirstPlaceAndLastValueOfRepeatedKeys) {
    EXPECT_EQ(json_text(parse_json(R"({"b": 1, "a": 2, "b": 3})")), R"({"b":3,"a":2})");
}

}  // namespace quirebox
