/*
 * Checks enumerator reflection at the edges of its search range, across gaps and for a nested
 * enumeration.
 */
#include "base/core/enums.h"

#include <gtest/gtest.h>

#include <string>

namespace {

// -1 and 1024 are the first and last numbers searched for an enumeration wider than one byte.
enum class Mode { None = -1, Classic, Hard2 = 200, Last = 1024 };
enum class Side : std::uint8_t { Left, Right = 127 };
struct Popup {
    enum class Reply { Yes, No };
};

template <class E>
std::string Written() {
    std::string text;
    for (const EnumValue& value : ValuesOf<E>()) text += std::string(value.Name) + std::to_string(value.Number) + ' ';
    return text;
}

}  // namespace

TEST(Enums, KnowTheirNames) {
    // Name and number are joined directly, so Hard2200 is Hard2 with 200.
    EXPECT_EQ(Written<Mode>(), "None-1 Classic0 Hard2200 Last1024 ");
    EXPECT_EQ(Written<Side>(), "Left0 Right127 ");
    EXPECT_EQ(Written<Popup::Reply>(), "Yes0 No1 ");
    EXPECT_EQ(NameOf(Mode::Hard2), "Hard2");
    EXPECT_EQ(NameOf(static_cast<Mode>(7)), "");
}
