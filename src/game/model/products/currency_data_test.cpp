/*
 * Compares the text written for an amount with the expected one, first for four currency types in
 * a table, then for direct calls of the large-number functions and for a displayed amount.
 */
#include "game/model/products/currency_data.h"

#include <gtest/gtest.h>

TEST(CurrencyData, AmountsAreRoundedAndWrittenByTheirType) {
    const CurrencyType large, plain{.UseLargeNumberFormat = false};
    const CurrencyType tenths{.Kind = CurrencyKind::Fractional, .Decimals = 1},
        minutes{.Kind = CurrencyKind::TimeBased};
    struct Case {
        const CurrencyType& Type;
        double Amount;
        const char* Text;
    };
    // Halves go to the even neighbour, so 2.5 gives 2 but 3.5 gives 4. An amount that rounds up to
    // 1000 of its unit keeps that unit: 999999 stays 1000k.
    const Case cases[] = {
        {large, 2.5, "2"},           {large, 3.5, "4"},         {large, -0.2, "0"},      {large, 999.4, "999"},
        {large, 999.6, "1.00k"},     {large, 9999, "9.99k"},    {large, 12345, "12.3k"}, {large, 99999, "100.0k"},
        {large, 999999, "1000k"},    {large, 1234567, "1.23m"}, {large, 1e15, "1.00aa"}, {large, -1500, "-1500"},
        {plain, 1234567, "1234567"}, {tenths, 2, "2.0"},        {tenths, 10.25, "10.2"}, {tenths, 999.6, "1000"},
        {minutes, 0.005, "0"},       {minutes, 0.5, "30s"},     {minutes, 61, "1h 1m"},  {minutes, 1500, "1d 1h"},
    };
    for (const Case& c : cases) EXPECT_EQ(c.Type.FormatCurrencyAmount(c.Amount), c.Text) << c.Amount;

    // With two units the letter pairs begin right after the thousands, so 2e6 is already "aa".
    constexpr std::string_view units[] = {"", "K"};
    EXPECT_EQ(ToLargeNumberString(-1500, units), "-1.50K");
    EXPECT_EQ(ToLargeNumberString(2e6, units), "2.00aa");
    EXPECT_EQ(ToLargeNumberString("12345"), "12.00k");
    // The 24 digits are 123 and seven groups of three. Units 0 to 4 are named, so the seventh is
    // "ac".
    EXPECT_EQ(ToLargeNumberString("-123456789012345678901234", LargeNumberUnits, 0), "-123ac");

    CurrencyData coins;
    coins.CurrencyType = plain;
    EXPECT_EQ(DisplayedAmount(coins, 1250), "1,250");
}
