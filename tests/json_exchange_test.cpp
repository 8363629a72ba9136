// The document model through JSON and back, for whatever it may hold.
#include <gtest/gtest.h>

#include "core/exchange.h"
#include "json/exchange.h"
#include "random_value.h"

namespace quirebox {

template <class T>
void expect_to_survive(unsigned seeds) {
    for (unsigned seed = 0; seed < seeds; ++seed) {
        const T value = RandomValues(seed).make<T>();
        const std::string text = json_text(to_json(value));
        const T copy = from_json<T>(parse_json(text));
        ASSERT_EQ(first_difference(value, copy), "") << "seed " << seed;
        ASSERT_EQ(value, copy);
    }
}

TEST(Exchange, KeepsWhateverTheModelHolds) {
    expect_to_survive<Paragraph>(300);
    expect_to_survive<Document>(60);
    expect_to_survive<HwpxStyleStore>(60);
}

}  // namespace quirebox
