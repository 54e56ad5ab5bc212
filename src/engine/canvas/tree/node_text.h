// A label's text with its cached measurements and layout. Views share it, copy-on-write.
#pragma once

#include <string>
#include <vector>

#include "engine/canvas/tree/node.h"
#include "engine/text/text.h"

class Theme;

namespace canvas {

struct NodeText {
    std::string Text;
    std::string Key;  // set if code gave a key, so that the text follows language changes
    int Users = 1;

    // The cached measurements and their inputs.
    float OneLineWidth = -1;  // width at full size
    std::int16_t FontSize = 0, Weight = 0;
    TextGaps Gaps;
    bool EvenDigits = false;
    struct Fit {
        float Width = -1, Height = -1;  // the available space
        float FontSize = 0;
        bool Breaks = false;     // into several lines
        bool Overflows = false;  // does not fit even with the smallest letters
        bool IsCut = false;      // ends with "…", because it may only have one line
        float Room = 0;          // the width available to its lines
        Vec2 Size;               // of the text
    } Fitted;

    // The cached quads and the inputs they were made from.
    LaidText Laid;
    TextStyle Style;
    float LaidWidth = -1;
    int LaidPicturesVersion = 0;
};

NodeText* MakeNodeText(std::string text);
NodeText* Share(NodeText* text);
void Release(NodeText* text);

// Fits text into its box. It tries one line, then shrinking to 80 %, then several lines, then shrinking to the theme's
// smallest size. A text with "wrap" breaks into lines before it shrinks. One with lines=1 ends with "…" where it is too
// long.
class TextFitter {
public:
    TextFitter(Fonts& fonts, const Theme& theme) : fonts(fonts), theme(theme) {}

    std::vector<const Picture*> Pictures;  // for <sprite=0> and so on
    int PicturesVersion = 0;               // the quads of such sprites are made anew when it changes

    float OneLineWidth(const Node& node);
    // A negative height means unlimited.
    const NodeText::Fit& Fit(const Node& node, float width, float height = -1);

    // Lays out the text. The quads are relative to the lower left corner of the text's own box.
    const LaidText& Lay(const Node& node, Color ink, Color edge, float edgeWidth, TextAlign align);

private:
    TextStyle StyleOf(const Node& node, float size) const;
    std::string Shortened(std::string text, const TextStyle& style, float width);
    void Remeasure(const Node& node);

    Fonts& fonts;
    const Theme& theme;
};

}  // namespace canvas
