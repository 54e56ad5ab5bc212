/*
 * Fits a node's text into a given space and turns it into quads, keeping the result of each step
 * in the NodeText. Fit has Remeasure find the width at full size, then stores a font size and line
 * width in Fitted. Lay reads Fitted, so Fit has to run first for the same node. There is one cache
 * entry per NodeText, so nodes that share a text but differ in size or space overwrite each
 * other's results.
 */
#include "engine/canvas/tree/node_text.h"

#include <algorithm>
#include <cmath>

#include "base/text/utf8.h"
#include "engine/canvas/tree/theme.h"

namespace canvas {

namespace {

constexpr float Slack = 0.5f;  // allows for rounding errors in summed widths

// Sprites are not compared here, because Lay tracks them through PicturesVersion.
bool SameLook(const TextStyle& a, const TextStyle& b) {
    return a.Size == b.Size && a.Weight == b.Weight && a.Ink == b.Ink && a.Edge == b.Edge &&
           a.EdgeWidth == b.EdgeWidth && a.Align == b.Align && a.Font == b.Font && a.LetterGap == b.LetterGap &&
           a.WordGap == b.WordGap && a.ParagraphGap == b.ParagraphGap && a.EvenDigits == b.EvenDigits;
}

}  // namespace

// Users starts at 1, so the caller owns one reference and gives it back with Release.
NodeText* MakeNodeText(std::string text) {
    NodeText* made = new NodeText;
    made->Text = std::move(text);
    return made;
}

NodeText* Share(NodeText* text) {
    if (text) ++text->Users;
    return text;
}

void Release(NodeText* text) {
    if (text && --text->Users == 0) delete text;
}

TextStyle TextFitter::StyleOf(const Node& node, float size) const {
    TextStyle style;
    style.Font = theme.Values().Font;
    style.Weight = node.Weight;
    style.Size = size;
    style.LineHeight = theme.Values().LineHeight;
    // The gaps shrink with the letters, so the width stays proportional to the size.
    const float share = size / std::max<float>(node.FontSize, 1);
    style.LetterGap = node.Gaps.Letters * share;
    style.WordGap = node.Gaps.Words * share;
    style.ParagraphGap = node.Gaps.Paragraphs * share;
    style.EvenDigits = node.EvenDigits;
    style.Tags = node.Tagged;
    style.Sprites = &Pictures;
    return style;
}

void TextFitter::Remeasure(const Node& node) {
    NodeText& text = *node.Text;
    const bool isSame = text.FontSize == node.FontSize && text.Weight == node.Weight && text.Gaps == node.Gaps &&
                        text.EvenDigits == node.EvenDigits;
    // A negative OneLineWidth marks a text that has not been measured yet.
    if (text.OneLineWidth >= 0 && isSame) return;
    text.FontSize = node.FontSize;
    text.Weight = node.Weight;
    text.Gaps = node.Gaps;
    text.EvenDigits = node.EvenDigits;
    text.OneLineWidth = text.Text.empty() ? 0 : std::ceil(fonts.Measure(text.Text, StyleOf(node, node.FontSize)).X);
    // A fit made from the old inputs no longer holds. Its Width goes back to -1, so Fit computes a
    // new one.
    text.Fitted = {};
}

float TextFitter::OneLineWidth(const Node& node) {
    if (!node.Text) return 0;
    Remeasure(node);
    return node.Text->OneLineWidth;
}

const NodeText::Fit& TextFitter::Fit(const Node& node, float width, float height) {
    Remeasure(node);
    NodeText& text = *node.Text;
    NodeText::Fit& fit = text.Fitted;
    if (fit.Width == width && fit.Height == height) return fit;

    const float full = node.FontSize, least = std::min(theme.Values().SmallestFontSize, full);
    const float lineHeight = theme.Values().LineHeight;
    const bool hasLineBreak = text.Text.find('\n') != std::string::npos;
    const auto fitsHeight = [&](float takes) { return height < 0 || takes <= height + Slack; };
    fit = {.Width = width, .Height = height, .FontSize = full};

    // Width is proportional to font size, so one measurement gives the size that fits on one line.
    const float oneLine = text.OneLineWidth <= width + Slack ? full : full * width / text.OneLineWidth;
    // With size 40, a one-line width of 250 and 220 available, oneLine is 40 * 220 / 250 = 35.2.
    // That is above 80 % (32), so the text shrinks and stays on one line. With Wraps it would need
    // the full 40 and goes on to break.
    const bool staysOnOne = oneLine >= (node.Wraps ? full : full * 0.8f) || (node.Lines == 1 && oneLine >= least);
    if (!hasLineBreak && staysOnOne && fitsHeight(oneLine * lineHeight)) {
        fit.FontSize = oneLine;
        fit.Size = {std::min(text.OneLineWidth * oneLine / full, width), oneLine * lineHeight};
        return fit;
    }
    // Shrink the text rather than break inside a word.
    const float widest = fonts.WidestWord(text.Text, StyleOf(node, full));
    // A widest word of 250 in a width of 200 lowers the first size from 40 to 32, where that word
    // just fits.
    const float largest = widest > width ? std::max(full * width / widest, least) : full;
    // Clamping to least makes the last pass hit it exactly, and there the loop returns whether or
    // not the text fits.
    for (float size = largest;; size = std::max(size * 0.94f, least)) {
        const Vec2 takes = fonts.Measure(text.Text, StyleOf(node, size), std::max(width, 1.0f));
        const int lines = static_cast<int>(std::lround(takes.Y / (size * lineHeight)));
        const bool fits = takes.X <= width + Slack && fitsHeight(takes.Y) && (node.Lines == 0 || lines <= node.Lines);
        if (fits || size <= least) {
            // Lines of like length read better than a last one of a single word.
            float room = width, longest = takes.X;
            // A text 600 wide at the chosen size and two lines long gives 300, so widths of 315,
            // 345 and 390 are tried. The first one that needs no more height than before is taken.
            const float even = text.OneLineWidth * size / full / static_cast<float>(std::max(lines, 1));
            for (const float more : {1.05f, 1.15f, 1.3f}) {
                if (!fits || lines < 2 || hasLineBreak || even * more >= width) break;
                if (even * more < widest * size / full) continue;
                const Vec2 balanced = fonts.Measure(text.Text, StyleOf(node, size), even * more);
                if (balanced.X > even * more + Slack || balanced.Y > takes.Y + Slack) continue;
                room = even * more;
                longest = balanced.X;
                break;
            }
            fit.FontSize = size;
            fit.Breaks = true;
            fit.Overflows = !fits;
            fit.Size = {std::min(std::ceil(longest), width), takes.Y};
            fit.Room = room;
            // Shortened knows nothing of tags or line breaks, so texts with either are not cut.
            // Room is still the full width here, as balancing is skipped for a text that does not
            // fit.
            if (node.Lines == 1 && lines > 1 && !hasLineBreak && !node.Tagged) {
                fit.IsCut = true;
                fit.Size = {width, size * lineHeight};
            }
            return fit;
        }
    }
}

// The longest beginning of the text that leaves room for "…".
std::string TextFitter::Shortened(std::string text, const TextStyle& style, float width) {
    const std::string_view dots = "…";
    // "Hello…" has 5 + 3 bytes, so last is 8 - 3 - 1 = 4 and the text becomes "Hell…". Stepping
    // back over continuation bytes removes a whole letter, never part of one. The loop ends at the
    // bare dots even if they are too wide.
    for (text += dots; text.size() > dots.size() && fonts.Measure(text, style).X > width;) {
        std::size_t last = text.size() - dots.size() - 1;
        while (last > 0 && ContinuesLetter(text[last])) --last;
        text.replace(last, text.npos, dots);
    }
    return text;
}

const LaidText& TextFitter::Lay(const Node& node, Color ink, Color edge, float edgeWidth, TextAlign align) {
    NodeText& text = *node.Text;
    TextStyle style = StyleOf(node, text.Fitted.FontSize);
    style.Ink = ink;
    style.Edge = edge;
    style.EdgeWidth = edgeWidth * text.Fitted.FontSize / std::max<float>(node.FontSize, 1);
    style.Align = align;
    const float width = text.Fitted.Breaks ? text.Fitted.Room : 0;
    const bool hasStaleSprites = node.Tagged && text.LaidPicturesVersion != PicturesVersion;
    // LaidWidth starts at -1, which matches neither 0 nor a positive width, so the first call lays
    // the text out.
    if (hasStaleSprites || text.LaidWidth != width || text.Laid.Version != fonts.Version() ||
        !SameLook(style, text.Style)) {
        if (text.Fitted.IsCut) {
            // The text is already short enough, so it gets 0, the width that a one-line text gets,
            // instead of one to break at.
            fonts.Lay(Shortened(text.Text, style, width), style, 0, text.Laid);
        } else {
            fonts.Lay(text.Text, style, width, text.Laid);
        }
        text.LaidPicturesVersion = PicturesVersion;
        text.Style = std::move(style);
        text.LaidWidth = width;
    }
    return text.Laid;
}

}  // namespace canvas
