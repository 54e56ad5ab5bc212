// Text with tags: <color=#FEBB30>{0}</color> of <b>12</b>
#pragma once

#include <optional>
#include <string>
#include <string_view>
#include <vector>

#include "base/math/math.h"

// How the text looks from one place on.
struct TextSpan {
    int First = 0;  // character
    std::optional<Color> Ink;
    float Size = 0;  // 0: the style's
    bool Bold = false, Italic = false, Underlined = false;
    int Link = -1;    // which of the text's links
    int Sprite = -1;  // this one character is a picture
};

struct TaggedText {
    std::u32string Letters;       // a picture is one U+FFFC
    std::vector<int> Bytes;       // where each letter begins in the text it was read from
    std::vector<TextSpan> Spans;  // at least one, the first at 0
    std::vector<std::string> Links;

    void Read(std::string_view text, bool withTags);  // reuses its memory
};
