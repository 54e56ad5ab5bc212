/*
 * Checks the calculations under the offers without starting a game: the rounding of a discount,
 * the saved form of a start time and the reading of configured dates.
 */
#include <gtest/gtest.h>

#include "base/core/the.h"
#include "base/text/text.h"
#include "game/economy/offers/expirable_offers.h"
#include "game/economy/offers/helper_currency_offers.h"
#include "game/economy/offers/time_limited_offers.h"

namespace {

using namespace std::chrono_literals;

// In single precision 1 - 0.7 lies just above 0.3, so 30 percent is rounded up to 31, while 1 -
// 0.8 lies just below 0.2 and gives 20. Equal prices or a full price of 0 give no discount.
TEST(HelperCurrencyOffers, TheDiscountIsRoundedUpInSinglePrecision) {
    using HelperCurrencyOffersService::DiscountPercent;
    EXPECT_EQ(DiscountPercent(70, 100), 31);
    EXPECT_EQ(DiscountPercent(80, 100), 20);
    EXPECT_EQ(DiscountPercent(100, 100), std::nullopt);
    EXPECT_EQ(DiscountPercent(100, 0), std::nullopt);
}

TEST(ExpirableOffers, AStartIsReadInEachFormAsLocalTime) {
    Provided<Clock> clock;
    clock.SetUtcOffset(-8h);
    struct Case {
        const char *Saved, *Local, *SavedAgain;
    };
    // With the clock at -08:00, 01:00 at +02:30 is 22:30 UTC of the day before, hence 14:30 local
    // time.
    const Case cases[] = {
        {"2026-06-08T01:00:12.9166925-08:00", "2026-06-08T01:00:12.9166925Z", "2026-06-08T01:00:12.9166925-08:00"},
        {"2026-06-08T01:00:12+02:30", "2026-06-07T14:30:12Z", "2026-06-07T14:30:12-08:00"},  // another time zone
        {"2026-06-08T01:00:12Z", "2026-06-08T01:00:12Z", "2026-06-08T01:00:12-08:00"},       // an older save
        {"1970-01-01T00:00:00Z", "1970-01-01T00:00:00Z", "1970-01-01T00:00:00Z"},            // never started
    };
    for (const Case& c : cases) {
        SavedLocalTime start;
        EXPECT_TRUE(FromText(c.Saved, start));
        EXPECT_EQ(ToText(start.Value), c.Local) << c.Saved;
        EXPECT_EQ(ToText(start), c.SavedAgain) << c.Saved;
    }
}

// 11/24/2028 is refused and not read with the month first, as there is no month 24.
TEST(TimeLimitedOffers, StartDatesHaveTheDayFirst) {
    const std::pair<const char*, const char*> cases[] = {
        {"03/11/2028", "2028-11-03T00:00:00Z"},
        {"24.11.2028 18:30", "2028-11-24T18:30:00Z"},
        {"2028-11-24 06:00:00", "2028-11-24T06:00:00Z"},
        {"11/24/2028", ""},
        {"soon", ""},
        {"", ""},
    };
    for (const auto& [text, expected] : cases) {
        const std::optional<DateTime> date = ParseDayFirst(text);
        EXPECT_EQ(date ? ToText(*date) : "", expected) << text;
    }
}

}  // namespace
