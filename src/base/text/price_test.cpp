/*
 * Checks PriceText with signs before and after the amount, with currencies that have no decimals,
 * and with a code that the table lacks, which gives an empty text.
 */
#include "base/text/price.h"

#include <gtest/gtest.h>

TEST(Price, IsWrittenAsWhereTheMoneyIsUsed) {
    struct Case {
        double Price;
        const char *Money, *Text;
    };
    const Case cases[] = {
        {1.99, "USD", "$1.99"},      {1234567.5, "USD", "$1,234,567.50"},
        {100, "GBP", "£100.00"},     {1234.5, "EUR", "1.234,50\u00A0€"},
        {12345.4, "JPY", "¥12,345"}, {999, "KRW", "₩999"},
        {5, "SEK", "5,00\u00A0kr"},  {1000, "SEK", "1\u00A0000,00\u00A0kr"},
        {4.99, "Doubloons", ""},
    };
    for (const Case& c : cases) EXPECT_EQ(PriceText(c.Price, c.Money), c.Text) << c.Price << c.Money;
}
