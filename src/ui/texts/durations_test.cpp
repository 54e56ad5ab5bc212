/*
 * Checks the texts of durations against the game's own content in English and German. The first
 * test runs through the formats, the second follows a countdown to its end, and the third lets a
 * view choose the units. They share a fixture that has no templates and holds the localization
 * service, whose language a test may switch midway.
 */
#include "ui/texts/durations.h"

#include "ui/test_screen.h"
#include "ui/texts/localization.h"

namespace {

using namespace std::chrono_literals;

struct Durations : TestScreen {
    Durations() : TestScreen("") {}
    // A member of the derived fixture, so it is created after the engine of TestScreen, which its
    // constructor needs, and destroyed before it.
    Provided<LocalizationService> texts;
};

}  // namespace

TEST_F(Durations, AreWrittenInThePlayersLanguage) {
    using enum DurationFormat;
    struct Case {
        DurationFormat Format;
        TimeSpan Span;
        const char *English, *German;
    };
    // The edges are here too: negative spans, parts of a second and the extra second of the offer
    // button, where 24h - 1s reads as a full day. The two languages need not show the same units:
    // 25h 62s has four in English but two in German.
    const Case cases[] = {
        {Plain, 49h, "2d 1h", "2 T 1 Std"},
        {Plain, -10s, "0s", "0 Sek"},
        {Short, 51h + 4min + 5s, "2d 03h", "2 T 3 Std"},
        {Short, 59900ms, "00m 59s", "0 Min 59 Sek"},
        {OfferButton, 24h - 1s, "1d 00h", "1 T 0 Std"},
        {OfferButton, 64s, "01m 05s", "1 Min 5 Sek"},
        {OfferButton, 0s, "00m 00s", "0 Min 0 Sek"},
        {OfferPopup, 25h + 62s, "1d 01h 01m 02s", "1 T 1 Std"},
        {OfferPopup, 9s, "09s", "9 Sek"},
        {OfferPopup, 400ms, "0s", "0 Sek"},
        {StarterPackButton, 51h + 10min, "2d  3h", "2 T 3 Std"},
        {StarterPackPopup, 47h, "1 Days  23 Hours Left", "Noch 1 T 23 Std"},
        {StarterPackPopup, 59min + 5s, "59 Minutes  5Seconds Left", "Noch 59 Min 5 Sek"},
        {Event, 90min, "1h : 30m", "1 Std 30 Min"},
        {Event, 59s, "59s", "59 Sek"},
        {DuelWeekend, 7min, "0h 7m", "0 Std 7 Min"},
        {LeagueWeek, 5h + 7min, "5h 7m", "5 Std 7 Min"},
        {LeagueWeek, -1h, "00h 00m", "0 Std 0 Min"},
        {FreeDuel, 90min, "Free Entry in 1h 30m", "Gratis in 1 Std 30 Min"},
        {TokenBooster, 24h, "24:00h", "24 Std 0 Min"},
    };
    for (const Case& c : cases) {
        texts.SetLanguage("base");
        EXPECT_EQ(DurationText(c.Span, c.Format), c.English);
        texts.SetLanguage("German");
        EXPECT_EQ(DurationText(c.Span, c.Format), c.German);
    }
}

TEST_F(Durations, ACountdownIsWrittenOnlyWhenItsTextChanges) {
    CountdownText countdown;
    std::vector<std::string> written;
    // Steps of half a second ask about twice for each second, so the count below would be too high
    // if an unchanged text were written again.
    for (TimeSpan left = 25h; left >= TimeSpan{}; left -= 500ms) {
        if (auto text = countdown.Changed(left, DurationFormat::Short)) written.push_back(std::move(*text));
    }
    // From 23h 59m down to 1h 00m there are 23 * 60 texts, and from 59m 59s down to 00m 00s there
    // are 60 * 60, which makes 4982 with the first two.
    EXPECT_EQ(written.size(),
              2 + 23 * 60 + 60 * 60);  // two hours above a day, then the minutes, and at last the seconds
    EXPECT_EQ(written.at(1), "1d 00h");
    EXPECT_EQ(written.at(2), "23h 59m");
    EXPECT_EQ(written.back(), "00m 00s");

    // Its view may stay open while the player chooses another language.
    texts.SetLanguage("German");
    // The span is the one that was written last, so it is the language alone that calls for a new
    // text.
    EXPECT_EQ(countdown.Changed(TimeSpan{}, DurationFormat::Short), "0 Min 0 Sek");
    EXPECT_EQ(countdown.Changed(TimeSpan{}, DurationFormat::Short), std::nullopt);
}

TEST_F(Durations, AViewMayChooseTheUnits) {
    using enum DigitDisplayType;
    struct Case {
        std::chrono::seconds Left;
        CountdownFormat Format;
        const char* Text;
    };
    const Color grey = Color::FromHex(0x80808080);
    // 90061s is one of each unit: 86400 + 3600 + 60 + 1. In the case of 26h the hidden days do not
    // count towards the maximum of one unit, and in the last case the pattern of the hidden hours
    // has no effect.
    const Case cases[] = {
        {0s, {}, "0d 0h 00m 00s"},
        {90061s, {}, "1d 1h 01m 01s"},
        {90061s, {.MaxTimeUnitsDisplayed = 2}, "1d 1h"},
        {0s, {.Days = {HideAlways}, .Hours = {HideAlways}}, "00m 00s"},
        // What is not written counts to the next smaller unit.
        {2 * 24h + 5min, {.Days = {HideAlways}, .Hours = {ShowIfAboveZero}}, "2885m 00s"},
        {26h, {.Days = {HideAlways}, .MaxTimeUnitsDisplayed = 1}, "26h"},
        {3h,
         {.MaxTimeUnitsDisplayed = 2, .ColorZeroDigits = true, .ZeroDigitsColor = grey},
         "<color=#80808080>0d</color> 3h"},
        {65s,
         {.Days = {HideAlways}, .Hours = {HideAlways, " {0:00} hours"}, .Format = "Ends in {0}!"},
         "Ends in 01m 05s!"},
    };
    for (const Case& c : cases) EXPECT_EQ(DurationText(c.Left, c.Format), c.Text);
}
