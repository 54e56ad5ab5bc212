/*
 * Runs a table of byte counts through ToByteSize, among them a fraction, a whole unit and zero,
 * which keeps its decimals too.
 */
#include "base/text/byte_size.h"

#include <gtest/gtest.h>

TEST(ByteSize, HasTwoDecimals) {
    const struct {
        SizeUnits Unit;
        std::int64_t Bytes;
        const char* Text;
    } cases[] = {{SizeUnits::Byte, 7, "7.00"},
                 {SizeUnits::KB, 1536, "1.50"},
                 {SizeUnits::MB, 1 << 20, "1.00"},
                 {SizeUnits::GB, 0, "0.00"}};
    for (const auto& c : cases) EXPECT_EQ(ToByteSize(c.Unit, c.Bytes), c.Text);
}
