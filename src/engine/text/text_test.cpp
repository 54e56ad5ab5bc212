/*
 * Checks text layout by laying out short texts with the real fonts and comparing lines, widths,
 * quads and letter boxes. Expected widths are mostly measured with the same fonts, so the tests
 * check relations between layouts and few fixed numbers. Tests on the fixture each get new Pages
 * and Fonts, so no glyphs carry over from one to the next. The tests of drawing ahead make their
 * own, since they need a store that counts fills or a folder without fonts. The font path is
 * relative, so the working directory matters.
 */
#include "engine/text/text.h"

#include <gtest/gtest.h>

#include "engine/draw/pages.h"
#include "engine/draw/picture.h"

namespace {

class Text : public testing::Test {
protected:
    // Cuts the source text into its laid lines. A line ends at the byte where the letter after it
    // starts, so spaces, newlines and soft hyphens stay in the result. An index past the last
    // letter stands for the end of the text: after "two\n" the last line has no letters, and both
    // its ends are text.size(), which gives "".
    std::vector<std::string> Lines(std::string_view text, const LaidText& laid) {
        std::vector<std::string> lines;
        for (const LaidText::Line& line : laid.Lines) {
            const auto byte = [&](int letter) {
                return static_cast<std::size_t>(letter) < laid.Letters.size()
                           ? static_cast<std::size_t>(laid.Letters[static_cast<std::size_t>(letter)].Byte)
                           : text.size();
            };
            lines.emplace_back(text.substr(byte(line.First), byte(line.First + line.Count) - byte(line.First)));
        }
        return lines;
    }

    // Must stay above `fonts`, which is built with a reference to it: members are constructed in
    // this order and destroyed in reverse.
    Pages pages;
    Fonts fonts{pages, "build/content/fonts"};
};

}  // namespace

TEST_F(Text, BreaksWhereTheLanguageAllows) {
    struct Case {
        const char* text;
        float width;  // in letters m
        std::vector<std::string> lines;
    };
    // A hyphen allows a break in "well-known" but not between the digits of "5-10". A long German
    // word breaks between its parts even without a soft hyphen. In the Japanese case no line may
    // start with 」 or 。, so す moves down with them.
    const Case cases[] = {
        {"one two three", 0, {"one two three"}},
        {"one two three", 5, {"one two ", "three"}},
        {"one\n\ntwo\n", 0, {"one\n", "\n", "two\n", ""}},
        {"a well-known tree", 4.2f, {"a well-", "known ", "tree"}},
        {"5-10 m", 2.5f, {"5-10 ", "m"}},
        {"Donaudampfschiff", 4, {"Donau", "dampf", "schiff"}},
        {"Donau\u00ADdampfschiff", 8, {"Donau\u00AD", "dampfschiff"}},
        {"हिन्दी में", 2.5f, {"हिन्दी ", "में"}},
        {"「直す」。骨", 3.7f, {"「直", "す」。", "骨"}},
        {"שלום עולם", 3, {"שלום ", "עולם"}},
    };
    const TextStyle style{.Size = 40};
    // Widths are given in multiples of this letter, so the cases don't depend on the font's units.
    // A width of 0 stays 0, which means no limit.
    const float letter = fonts.Measure("m", style).X;
    for (const Case& c : cases) EXPECT_EQ(Lines(c.text, fonts.Lay(c.text, style, c.width * letter)), c.lines) << c.text;
}

TEST_F(Text, ASoftHyphenIsSeenOnlyAtTheEndOfALine) {
    const TextStyle style{.Size = 40};
    const float word = fonts.Measure("Tischtennisschläger", style).X, part = fonts.Measure("Tischtennis-", style).X;
    const char* const text = "Tischtennis\u00ADschläger";
    EXPECT_NEAR(fonts.Measure(text, style).X, word, 0.01f);
    // At 0.8 of its width the word must break, and the measured width is that of the wider line,
    // the first one with its visible hyphen.
    EXPECT_NEAR(fonts.Measure(text, style, word * 0.8f).X, part, 0.01f);
    EXPECT_NEAR(fonts.WidestWord(text, style), part, 0.01f);
    // The hyphen needs room, too.
    const char* const two = "ein Tischtennis\u00ADschläger";
    // Exactly enough for "ein Tischtennis" but not for the hyphen that a break there would show.
    // So the line must break after "ein " instead, which leaves the hyphen room on the second
    // line.
    const float withoutHyphen = fonts.Measure("ein Tischtennis", style).X;
    EXPECT_EQ(Lines(two, fonts.Lay(two, style, withoutHyphen)),
              (std::vector<std::string>{"ein ", "Tischtennis\u00AD", "schläger"}));
}

TEST_F(Text, MeasuresGrowWithTheSizeAndHoldTheirOwnText) {
    for (const char* text : {"Play", "1,250", "Größe Ærø", "ещё", "την ψυχή", "हिन्दी", "ผู้ใหญ่", "日本語", "한국어",
                             "שלום (12)", "مرحبا ١٢"}) {
        EXPECT_TRUE(fonts.CanShow(text)) << text;
        const Vec2 small = fonts.Measure(text, {.Size = 20}), large = fonts.Measure(text, {.Size = 60});
        EXPECT_NEAR(large.X, small.X * 3, 0.01f) << text;
        // 60 times the default LineHeight of 1.2. It holds for every script here, so a fallback
        // font must not change the height of a line.
        EXPECT_EQ(large.Y, 72) << text;
        // A text must fit in its own measured width; a rounding difference between measuring and
        // breaking would give a second line.
        EXPECT_EQ(fonts.Lay(text, {.Size = 20}, small.X).Lines.size(), 1u) << text;
    }
    const TextStyle wide{.Size = 20, .LetterGap = 5};
    EXPECT_EQ(fonts.Lay("so wide", wide, fonts.Measure("so wide", wide).X).Lines.size(), 1u);
    EXPECT_NEAR(fonts.WidestWord("so wide", wide), fonts.Measure("wide", wide).X, 0.01f);
}

TEST_F(Text, DigitsMayAllBeAsWide) {
    for (const int weight : {600, 800}) {
        const auto width = [&](const char* text, bool isEven) {
            return fonts.Measure(text, {.Weight = weight, .EvenDigits = isEven}).X;
        };
        // The two texts differ in how many ones and zeros they have, so they show whether digits
        // have their own widths.
        EXPECT_NE(width("01:11", false), width("02:00", false));
        EXPECT_EQ(width("01:11", true), width("02:00", true));
    }
}

TEST_F(Text, TagsChangeTheLookAndUnknownOnesAreText) {
    Picture coin;
    coin.Size = {30, 20};
    const std::vector<const Picture*> sprites{&coin};
    const TextStyle plain{.Size = 40}, tagged{.Size = 40, .Tags = true, .Sprites = &sprites};
    const auto width = [&](const char* text, const TextStyle& style) { return fonts.Measure(text, style).X; };

    EXPECT_EQ(width("<color=#FEBB30>12</color>", tagged), width("12", plain));
    // <b> means weight 800, whatever the weight of the style.
    EXPECT_EQ(width("<b>12</b>", tagged), width("12", {.Weight = 800, .Size = 40}));
    EXPECT_EQ(width("<size=80>12</size>", tagged), width("12", {.Size = 80}));
    // The sprite is 66 units wide: 1.1 times Size is 44, times the coin's aspect of 30 / 20.
    EXPECT_NEAR(width("<sprite=0>", tagged), 40 * 1.1f * 1.5f, 0.01f);
    // Unknown names, a closing tag with nothing open, a colour that isn't in hex and a negative
    // size all stay in the text, as wide as with Tags off.
    for (const char* text : {"a <what> b", "</b>", "<color=red>", "1 < 2", "<size=-3>x"}) {
        EXPECT_EQ(width(text, tagged), width(text, plain)) << text;
    }
    EXPECT_GT(width("<b>12</b>", plain), width("12", plain)) << "players' text is never read for tags";

    // The colour ends in the middle of the underlined part, so the underline is split into a red
    // quad under c and a black one under d. With four letters that makes six quads.
    const LaidText laid = fonts.Lay("a<color=#FF0000>b<u>c</color>d</u>", tagged);
    ASSERT_EQ(laid.Quads.size(), 6u);
    const auto red = [&](std::size_t quad) { return laid.Quads[quad].Corners[0].Tint.R == 255; };
    EXPECT_EQ((std::vector{red(0), red(1), red(2), red(3), red(4), red(5)}),
              (std::vector{true, false, false, true, true, false}))
        << "two lines under c and d, then the letters";
}

TEST_F(Text, LinksAreFoundOnEachOfTheirLines) {
    const TextStyle style{.Size = 40, .Tags = true};
    // The limit fits "Read our" but not "terms please", so the link is divided between the first
    // two lines. Letters are counted without tags: 5 is the o of "our", 9 and 13 are the ends of
    // "terms", and 16 is in "please".
    const LaidText laid =
        fonts.Lay("Read <link=\"terms\">our terms</link> please", style, fonts.Measure("Read our", style).X);
    ASSERT_EQ(laid.Lines.size(), 3u);
    const auto at = [&](int letter) {
        const auto* link = laid.LinkAt(laid.Letters[static_cast<std::size_t>(letter)].Box.Centre());
        return link ? link->Id : "";
    };
    EXPECT_EQ((std::vector{at(0), at(5), at(9), at(13), at(16)}),
              (std::vector<std::string>{"", "terms", "terms", "terms", ""}));
}

TEST_F(Text, RunsBothWaysOnOneLine) {
    // Hebrew runs to the left, the number in it to the right; the caret finds each letter where it stands.
    const std::string text = "a אב12ג b";
    const LaidText laid = fonts.Lay(text, {.Size = 40});
    std::vector<std::pair<float, std::size_t>> places;
    // Letters are in logical order, so sorting them by their left edges gives the order on screen.
    // Here ג, letter 6, comes right after the first space, then 1 and 2, then ב and א.
    for (std::size_t i = 0; i < laid.Letters.size(); ++i) places.emplace_back(laid.Letters[i].Box.Min.X, i);
    std::sort(places.begin(), places.end());
    std::vector<std::size_t> order;
    for (const auto& [x, letter] : places) order.push_back(letter);
    EXPECT_EQ(order, (std::vector<std::size_t>{0, 1, 6, 4, 5, 3, 2, 7, 8}));
}

TEST_F(Text, NewLettersTakeTheRoomOfTheOldest) {
    const auto lay = [&] { return fonts.Lay("骨", {.Size = 40}); };
    const LaidText before = lay();
    std::string text;
    // Lays out one new character after another until the version changes, which shows that glyphs
    // were evicted. The upper bound ends the loop if that never happens.
    for (int letter = 0x4E00; fonts.Version() == before.Version; ++letter) {
        ASSERT_LT(letter, 0x9FA0) << "thousands of letters never need more room";
        // Encodes the character as three bytes of UTF-8, which suits this whole range: 0x4E00
        // becomes E4 B8 80.
        text = {static_cast<char>(0xE0 | letter >> 12), static_cast<char>(0x80 | (letter >> 6 & 63)),
                static_cast<char>(0x80 | (letter & 63))};
        fonts.Lay(text, {.Size = 40});
    }
    const int layers = pages.Taken();
    const LaidText after = lay();
    EXPECT_EQ(after.Version, fonts.Version());
    EXPECT_EQ(after.Quads.size(), 1u);
    // The evicted letter must be drawn again in room that was freed, without taking another layer.
    EXPECT_EQ(pages.Taken(), layers);
}

TEST(ExpectedLetters, AreDrawnBeforeATextNeedsThem) {
    struct : PageStore {
        void Allocate(const PageBank&) override {}
        void Free(const PageBank&) override {}
        void Fill(int, int, int, int, int, int, const void*) override { ++Fills; }
        int Fills = 0;
    } store;
    Pages pages;
    pages.Connect(&store);
    Fonts fonts{pages, "build/content/fonts"};
    // Tells whether a text needed no new fills. Asking also draws what was missing, so a second
    // call for the same text would return true.
    const auto isDrawn = [&](const char* text, int weight) {
        const int before = store.Fills;
        fonts.Lay(text, {.Weight = weight});
        return store.Fills == before;
    };

    fonts.Expect("banana", "Baloo 2", {600, 800});
    // "banana" has three a, two n and one b, so the first two calls draw a in both weights.
    for (int i = 0; i < 2; ++i) fonts.DrawNextExpected();
    EXPECT_TRUE(isDrawn("a", 600) && isDrawn("a", 800));  // the most frequent letter comes first
    EXPECT_FALSE(isDrawn("b", 600));
    // More calls than letters remain, so this also checks that calls with nothing left to draw do
    // no harm.
    for (int i = 0; i < 9; ++i) fonts.DrawNextExpected();
    EXPECT_TRUE(isDrawn("nab", 800));
    EXPECT_FALSE(isDrawn("x", 800));

    fonts.Expect("7", "Baloo 2", {700});
    // Two calls must be enough for both forms of the digit, the usual one and the one for
    // EvenDigits.
    for (int i = 0; i < 2; ++i) fonts.DrawNextExpected();
    const int drawn = store.Fills;
    for (const bool isEven : {false, true}) fonts.Lay("7", {.Weight = 700, .EvenDigits = isEven});
    EXPECT_EQ(store.Fills, drawn);
}

TEST(ExpectedLetters, NeedAFont) {
    Pages pages;
    Fonts fonts{pages, "no/such/folder"};
    fonts.Expect("banana", "Baloo 2", {600});
    fonts.DrawNextExpected();
    // Without fonts even the height is 0, and the calls before this must get by without a glyph to
    // draw.
    EXPECT_EQ(fonts.Measure("banana", {}), Vec2{});
}
