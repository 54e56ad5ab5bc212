// Text shaping and layout for all languages. Measuring and layout are deterministic and need no window.
#pragma once

#include <filesystem>
#include <memory>
#include <set>
#include <string>
#include <string_view>
#include <vector>

#include "base/math/math.h"
#include "engine/draw/quad.h"

class Pages;
struct Picture;

enum class TextAlign : std::uint8_t { Left, Centre, Right };

struct TextStyle {
    std::string Font = "Baloo 2";
    int Weight = 600;
    float Size = 34;
    Color Ink{0, 0, 0, 1};
    // If its alpha is not 0, each line has a vertical gradient from Ink to this colour.
    Color InkBelow{0, 0, 0, 0};

    Color Edge{0, 0, 0, 0};
    float EdgeWidth = 0;  // the outline's width outside the glyphs, at most Size / 7
    Color Shadow{0, 0, 0, 0};
    Vec2 ShadowShift;
    float ShadowSoftness = 0;  // in units

    TextAlign Align = TextAlign::Left;                   // aligns the lines with each other
    float LineHeight = 1.2f;                             // times Size
    float LetterGap = 0, WordGap = 0, ParagraphGap = 0;  // extra spacing in units
    bool EvenDigits = false;                             // all as wide as each other, so that clocks stand still

    // Enables <color=#RRGGBB> <size=30> <b> <i> <u> <link="id"> <sprite=0>. Keep it off for text that players enter.
    bool Tags = false;
    const std::vector<const Picture*>* Sprites = nullptr;  // for <sprite=n>
};

// A text after layout. Positions are in units from the lower left corner of the whole text.
struct LaidText {
    struct Line {
        Rect Box;
        float Baseline = 0;
        int First = 0, Count = 0;  // letters
    };
    // One per character of the text without its tags, in logical order.
    struct Letter {
        Rect Box;
        int Byte = 0;  // its byte offset in the source text
    };
    struct Link {
        std::string Id;
        std::vector<Rect> Boxes;  // one on each line
    };

    Vec2 Size;
    std::vector<Line> Lines;
    std::vector<Letter> Letters;
    std::vector<Link> Links;
    std::vector<Quad> Quads;
    int Version = 0;  // lay the text out again when Fonts::Version differs from this

    const Link* LinkAt(Vec2 place) const;
};

class Fonts {
public:
    // Loads the fonts in a folder. All but the game's own font are fallbacks for missing glyphs, tried in name order.
    Fonts(Pages& pages, const std::filesystem::path& folder);
    ~Fonts();
    Fonts(const Fonts&) = delete;
    Fonts& operator=(const Fonts&) = delete;

    // With a maxWidth of 0, lines break only at newlines.
    LaidText Lay(std::string_view text, const TextStyle& style, float maxWidth = 0);
    // Reuses the allocations of `into`, for text that changes often, such as counters.
    void Lay(std::string_view text, const TextStyle& style, float maxWidth, LaidText& into);
    Vec2 Measure(std::string_view text, const TextStyle& style, float maxWidth = 0);
    // The width of the longest part that no line break can divide. A soft hyphen, U+00AD, is seen only where a line
    // breaks after it.
    float WidestWord(std::string_view text, const TextStyle& style);

    // Whether the fonts have glyphs for the whole text.
    bool CanShow(std::string_view text, const TextStyle& style = {});

    // Rasterizing a letter takes a noticeable part of a frame, and a popup can show dozens of new ones. So the letters
    // of this text are drawn ahead, the most frequent first: one in each frame that has time to spare.
    void Expect(std::string_view text, const std::string& font, const std::set<int>& weights);
    void DrawNextExpected();

    // Makes this family the first fallback font. Chinese and Japanese draw the same characters differently.
    void Prefer(std::string_view family);

    // Increases when glyphs are evicted from the atlas or the preferred fallback changes.
    int Version() const;

private:
    struct State;
    std::unique_ptr<State> state;
};
