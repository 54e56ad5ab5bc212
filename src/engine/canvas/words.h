// A text as it is shown, fitted to its place. Views share it until one of them changes its own.
#pragma once

#include <string>
#include <vector>

#include "engine/canvas/node.h"
#include "engine/text/text.h"

class Theme;

namespace canvas {

struct Words {
    std::string Text;
    std::string Key;  // where code asked for a text by key: it follows the language
    int Users = 1;

    // What was measured last, and for what.
    float OneLine = -1;  // width at full size
    std::int16_t Size = 0, Weight = 0;
    struct Fit {
        float Width = -1, Height = -1;  // the room
        float Size = 0;                 // of the letters
        bool Breaks = false;            // into several lines
        bool Spills = false;            // does not fit even with the smallest letters
        float Room = 0;                 // for its lines
        Vec2 Takes;
    } Fitted;

    // Its finished quads, and what they were made for.
    LaidText Laid;
    TextStyle Style;
    float LaidWidth = -1;
    int LaidPicturesVersion = 0;
};

Words* MakeWords(std::string text);
Words* Share(Words* words);
void Release(Words* words);

// Fits text to its place: one line; else smaller, down to 80 %; else several lines; else smaller down to the theme's
// smallest letters. A text that wraps breaks before it shrinks.
class TextFitter {
public:
    TextFitter(Fonts& fonts, const Theme& theme) : fonts(fonts), theme(theme) {}

    std::vector<const Picture*> Pictures;  // for <sprite=0> and so on
    int PicturesVersion = 0;               // the quads of such sprites are made anew when it changes

    float OneLineWidth(const Node& node);
    // Height below 0: as much as it wants.
    const Words::Fit& Fit(const Node& node, float width, float height = -1);

    // The quads from the lower left corner of the text's own box.
    const LaidText& Lay(const Node& node, Color ink, Color edge, float edgeWidth, TextAlign align);

private:
    TextStyle StyleOf(const Node& node, float size) const;
    float WidestWord(std::string_view text, const TextStyle& style);
    void Remeasure(const Node& node);

    Fonts& fonts;
    const Theme& theme;
};

}  // namespace canvas
