// Text with tags: <color=#FEBB30>{0}</color> of <b>12</b>
#pragma once

#include <optional>
#include <string>
#include <string_view>
#include <vector>

#include "base/math/math.h"

// The style from one character up to the next span.
struct TextSpan {
    int First = 0;  // a character index
    std::optional<Color> Ink;
    float Size = 0;  // 0 uses the style's size
    bool Bold = false, Italic = false, Underlined = false;
    int Link = -1;    // an index into Links, or -1
    int Sprite = -1;  // if not -1, the span is one inline picture
};

struct TaggedText {
    std::u32string Letters;       // a picture is one U+FFFC
    std::vector<int> Bytes;       // each letter's byte offset in the source text
    std::vector<TextSpan> Spans;  // at least one, the first at 0
    std::vector<std::string> Links;

    void Read(std::string_view text, bool withTags);  // reuses its memory
};
