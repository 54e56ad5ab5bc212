// Text of any language, laid out and ready to be drawn. Measuring and laying out need no window and always give the
// same.
#pragma once

#include <filesystem>
#include <memory>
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
    // Down each line from Ink to this one, when its alpha is not 0.
    Color InkBelow{0, 0, 0, 0};

    Color Edge{0, 0, 0, 0};
    float EdgeWidth = 0;  // beyond the letters, at most a seventh of the size
    Color Shadow{0, 0, 0, 0};
    Vec2 ShadowShift;
    float ShadowSoftness = 0;  // in units

    TextAlign Align = TextAlign::Left;                   // of lines among themselves
    float LineHeight = 1.2f;                             // times Size
    float LetterGap = 0, WordGap = 0, ParagraphGap = 0;  // more room, in units

    // <color=#RRGGBB> <size=30> <b> <i> <u> <link="id"> <sprite=0>. Off for all that players write.
    bool Tags = false;
    const std::vector<const Picture*>* Sprites = nullptr;  // for <sprite=n>
};

// All places are in units from the lower left corner of the whole text.
struct LaidText {
    struct Line {
        Rect Box;
        float Baseline = 0;
        int First = 0, Count = 0;  // letters
    };
    // One for each character of the text without its tags, in the order in which it is written.
    struct Letter {
        Rect Box;
        int Byte = 0;  // where it begins in the text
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
    int Version = 0;  // lay the text out again when Fonts::Version is another one

    const Link* LinkAt(Vec2 place) const;
};

class Fonts {
public:
    // The folder with the font files. All that it holds besides the game's own font is used for letters which that one
    // lacks, in the order of the names.
    Fonts(Pages& pages, const std::filesystem::path& folder);
    ~Fonts();
    Fonts(const Fonts&) = delete;
    Fonts& operator=(const Fonts&) = delete;

    // maxWidth 0: breaks only where the text does.
    LaidText Lay(std::string_view text, const TextStyle& style, float maxWidth = 0);
    // Uses the memory of the text that was there before: for counters.
    void Lay(std::string_view text, const TextStyle& style, float maxWidth, LaidText& into);
    Vec2 Measure(std::string_view text, const TextStyle& style, float maxWidth = 0);

    // Whether there are letters for all of it.
    bool CanShow(std::string_view text, const TextStyle& style = {});

    // Letters that the style's own font lacks come from this family first: Chinese and Japanese write the same ones
    // differently.
    void Prefer(std::string_view family);

    // Counts up when letters that were not used for long had to make room for others, and when others are preferred.
    int Version() const;

private:
    struct State;
    std::unique_ptr<State> state;
};
