// Writes a canvas into one list of quads, back to front.
#include <algorithm>
#include <cmath>
#include <utility>

#include "engine/canvas/runtime.h"
#include "engine/canvas/tree/effects.h"
#include "engine/draw/looks.h"
#include "engine/draw/picture.h"

namespace canvas {

namespace {

// The text style that children inherit from their container.
struct Ink {
    // Without an Edge the letters get no outline, whatever EdgeWidth says. With one, a width of 0
    // stands for 2.5, which PaintText fills in.
    ColorRef Text, Edge;
    float EdgeWidth = 0;
};

// Lives for one call of Runtime::Paint. All helpers append to the end of the same list, so the
// index at which a node began marks its own quads and those of everything in it; clips, effects
// and transforms work from there to the end.
class Painter {
public:
    Painter(Runtime& runtime, Sheet& sheet) : runtime(runtime), sheet(sheet), quads(sheet.Quads) {}

    // Each view on the canvas keeps its quads until it changes, since some change in every frame.
    void PaintChanged() {
        const bool all = std::exchange(sheet.Ground.NeedsRepaint, false);
        if (all) quads.clear();
        const Ink ink{.Text = ColorRef::Named(runtime.Theme.ColorNumber("ink"))};
        Node* const dimmed = sheet.Dimmer > 0 ? sheet.DimmedView.Get() : nullptr;
        // Drop the dimmer once the view that it was behind no longer exists.
        if (sheet.Dimmer > 0 && !dimmed) sheet.Dimmer = 0;
        std::size_t first = 0;
        for (Node* root = sheet.Ground.Root->First(); root; root = root->Next()) {
            Instance& view = *root->Instance;
            // The exchange must stand first: it clears the view's flag even when everything is
            // painted, so the view is not painted again next time for nothing.
            if (std::exchange(view.NeedsRepaint, false) || all) {
                const std::size_t before = all ? 0 : view.QuadCount, end = quads.size();
                // The dimmer counts among the quads of the view in front of it, so both are
                // replaced together.
                if (root == dimmed) PaintDimmer();
                // Layout measures downwards from the top, quads upwards from the bottom. The upper
                // left corner of the sheet is therefore at y = its height.
                Paint(*root, {0, sheet.Size.Y}, ink, nullptr);
                // Must be counted before Replace, which removes the old quads from the list.
                view.QuadCount = quads.size() - end;
                Replace(first, before, end);
            }
            first += view.QuadCount;
        }
    }

private:
    // Moves the quads from `end` on to the place of `count` others.
    void Replace(std::size_t first, std::size_t count, std::size_t end) {
        const auto begin = quads.begin() + static_cast<std::ptrdiff_t>(first);
        const auto made = quads.begin() + static_cast<std::ptrdiff_t>(end);
        // The view lies last and had no quads, so the new ones are already in place. This is so
        // for each view of a full repaint.
        if (begin == made) return;
        // With the same number of quads, nothing behind them has to move.
        if (quads.size() - end == count) {
            std::copy(made, quads.end(), begin);
            quads.erase(made, quads.end());
        } else {
            // Say three views have 3, 5 and 4 quads, and the second now has 6. The new ones lie at
            // 12 to 17; rotating brings them to 3, with the 5 old ones from 9 on and the third
            // view's 4 after those. Erasing 5 from 9 on leaves 13 in the right order.
            const auto old = std::rotate(begin, made, quads.end());
            quads.erase(old, old + static_cast<std::ptrdiff_t>(count));
        }
    }

    ::Tint ColorOf(ColorRef color) const {
        if (!color.IsSet()) return {};
        if (color.IsNamed()) return runtime.Theme.ColorOf(color.Number());
        return Color::FromHex(color.Bits);
    }
    // Has no case for an unset colour. The ink of letters begins as a named colour and is replaced
    // only by a set one, and PaintText asks about the edge before it calls this.
    Color PlainColorOf(ColorRef color) const {
        return color.IsNamed() ? runtime.Theme.ColorOf(color.Number()) : Color::FromHex(color.Bits);
    }

    void PaintDimmer() {
        const float alpha = runtime.Theme.Values().DimmerAlpha * sheet.Dimmer;
        AddPicture(quads, *runtime.AllPictures.White(), {{0, 0}, sheet.Size},
                   runtime.Theme.ColorOf("dimmer").WithAlpha(alpha));
    }

    static bool IsOutside(const Node& node, Vec2 corner, const Rect& seen) {
        // A row that ends 50 units out of sight is still painted, since its shadow may reach into
        // view; at 70 it is skipped.
        constexpr float Shadow = 60;
        const Vec2 low = corner + node.Shift + node.Drift + Vec2{node.Left, -node.Top - node.Height};
        return !Rect{low, low + Vec2{node.Width, node.Height}}.Grown(Shadow).Overlaps(seen);
    }

    // `corner` is the upper left corner of the node's parent. `viewport` is what the scroll view around the node shows.
    void Paint(const Node& node, Vec2 corner, Ink ink, const Rect* viewport) {
        // Ends the whole branch: what lies in a hidden, empty or wholly transparent node is not
        // painted either.
        if (!node.TakesRoom() || node.Empty || node.Alpha <= 0) return;
        if (node.Filled && node.Width <= 0) return;
        // The children get this as their corner, so Shift and Drift carry them along.
        const Vec2 at = corner + Vec2{node.Left, -node.Top} + node.Shift + node.Drift;
        const Rect box{{at.X, at.Y - node.Height}, {at.X + node.Width, at.Y}};
        const std::size_t first = quads.size();
        // Scale and Squeeze count as a product: 2 and 0.5 leave the node in place.
        const bool isInPlace = node.Scale * node.Squeeze == Vec2{1, 1} && node.Turn == 0 && node.Shear == Vec2{};
        if (!isInPlace) viewport = nullptr;  // its children may be moved into sight

        // A colour for the letters replaces the inherited edge and its width as well, even with
        // none. An Edge alone keeps the inherited letters. `ink` is a copy, so the change reaches
        // the children but not the siblings.
        if (node.Ink.IsSet())
            ink = {node.Ink, node.Edge, node.EdgeWidth};
        else if (node.Edge.IsSet())
            ink.Edge = node.Edge;
        if (node.EdgeWidth > 0) ink.EdgeWidth = node.EdgeWidth;
        // Skip zero widths: the borders of a nine-slice picture would show even for an empty bar.
        if ((node.Picture || node.Tint.IsSet()) && node.Width > 0) PaintPicture(node, box, ink);
        if (node.Text && !node.Text->Text.empty()) PaintText(node, box, ink);

        // These lie over the node's own picture and text but under its children, and are copied
        // without adding the node's position.
        if (node.Effects) quads.insert(quads.end(), node.Effects->Quads.begin(), node.Effects->Quads.end());

        if (node.Scroll) {
            PaintScrolled(node, at, ink, box);
        } else {
            // A long list often lies deep inside its scroll view. Its rows that are scrolled away are skipped too.
            const bool skipsRows = viewport && (node.Layout == LayoutKind::Column || node.Layout == LayoutKind::Grid);
            for (const Node* child = node.First(); child; child = child->Next()) {
                if (skipsRows && !child->Floats() && IsOutside(*child, at, *viewport)) continue;
                Paint(*child, at, ink, viewport);
            }
        }

        if (runtime.TextInput.Field() == &node) PaintCursor(*runtime.TextInput.Field(), box, ink);
        // Effects and shine measure against the box as layout put it, so both come before
        // Transform. The children's quads were already transformed by their own calls, so
        // transforms nest: a child at 1.5 in a parent at 2 appears at 3.
        if (node.Effects) AddEffects(*node.Effects, first, box);
        if (node.Shine > 0 && node.Shine < 1) Shine(quads, first, box, node.Shine);
        Transform(node, box, {quads.data() + first, quads.size() - first});
    }

    // The children of a scroll view, clipped to it.
    void PaintScrolled(const Node& node, Vec2 corner, const Ink& ink, const Rect& box) {
        // Clip only in the directions that scroll, so that shadows may extend over the other edges.
        const Vec2 range = ScrollRange(node), offset = node.Scroll->Offset;
        Rect seen = box;
        constexpr float Far = 1e5f;
        // The offset is asked too, because a list with no range can still stand away from 0; it is
        // clipped until it is back.
        if (range.X <= 0 && offset.X == 0) {
            seen.Min.X -= Far;
            seen.Max.X += Far;
        }
        if (range.Y <= 0 && offset.Y == 0) {
            seen.Min.Y -= Far;
            seen.Max.Y += Far;
        }
        const std::size_t first = quads.size();
        // An offset of 120 down the list raises its content by 120, since y grows upwards here.
        const Vec2 start = corner + Vec2{-offset.X, offset.Y};
        for (const Node* child = node.First(); child; child = child->Next()) {
            if (!IsOutside(*child, start, seen)) Paint(*child, start, ink, &seen);
        }
        // Clips the children only. The node's own picture came before `first`, and the scroll bar
        // is added after the clip.
        ClipFrom(quads, first, seen);
        if (node.Scroll->BarSecondsLeft > 0 && range.Y > 0) PaintScrollbar(*node.Scroll, box);
    }

    // Applies what moves or fades the node as a whole to its quads.
    static void Transform(const Node& node, const Rect& box, std::span<Quad> own) {
        // Shear is given in units across the whole box: 20 along X at a height of 100 gives 0.2
        // per unit. The term 1 + x * y keeps the area: with 0.2 and 0.1 it is 1.02 - 0.02 = 1.
        // Both sides are divisors, so neither may be 0.
        if (node.Shear != Vec2{} && node.Width > 0 && node.Height > 0) {
            const float x = node.Shear.X / node.Height, y = node.Shear.Y / node.Width;
            ::Place(own, Affine{1, y, x, 1 + x * y, box.Min.X, box.Min.Y} * Affine::Placed(-box.Min));
        }
        const Vec2 scale = node.Scale * node.Squeeze;
        if (scale != Vec2{1, 1} || node.Turn != 0) {
            // Pivot is a share of the box from its lower left corner; 0.5 in both directions is
            // the centre.
            const Vec2 pivot = box.Min + node.Pivot * box.Size();
            ::Place(own, Affine::Placed(pivot, node.Turn, scale) * Affine::Placed(-pivot));
        }
        const float alpha = node.Alpha * node.Presence;
        if (alpha < 1) Fade(own, alpha);
    }

    // The scroll bar gets shorter while the list is pulled beyond an end.
    void PaintScrollbar(const Scrolling& scroll, const Rect& box) {
        constexpr float Width = 8, Gap = 6, Shortest = 48, FadeSeconds = 0.3f;
        // A box of 400 over content of 1600 gives 0.25. At offset 400 the bar runs from 100 to
        // 200. Pulled to 1300, beyond the end at 1200, it runs from 325 to 400 and is only 75
        // long.
        const float perUnit = box.Height() / scroll.Content.Y;
        const float top = std::max(scroll.Offset.Y, 0.0f) * perUnit;
        const float bottom = std::min(scroll.Offset.Y + box.Height(), scroll.Content.Y) * perUnit;
        // The start is held back so that a bar lengthened to Shortest still ends inside the box.
        const float length = std::max(bottom - top, Shortest), from = std::min(top, box.Height() - length);
        const Vec2 corner{box.Max.X - Gap - Width, box.Max.Y - from - length};
        // Half opaque at most, and fading during the last 0.3 seconds: with 0.15 left, alpha is
        // 0.25.
        AddRounded(
            quads, *runtime.AllPictures.White(), {corner, corner + Vec2{Width, length}}, Width / 2,
            runtime.Theme.ColorOf("inkSoft").WithAlpha(0.5f * std::min(scroll.BarSecondsLeft / FadeSeconds, 1.0f)));
    }

    void AddEffects(const Effects& effects, std::size_t first, const Rect& box) {
        if (effects.Grey > 0 || effects.White > 0) {
            for (std::size_t i = first; i < quads.size(); ++i) {
                for (Vertex& vertex : quads[i].Corners) {
                    // Corners are either grey or not, from one half up. Picture vertices carry the
                    // exact amounts of grey and white as bytes; other shadings stay as they are.
                    if (vertex.Shading == Shading::Corner && effects.Grey >= 0.5f) vertex.Shading = Shading::GreyCorner;
                    if (vertex.Shading != Shading::Picture) continue;
                    vertex.First = ::Tint::Byte(effects.Grey);
                    vertex.Second = ::Tint::Byte(effects.White);
                }
            }
        }
        // Colours come first, so that they do not recolour the quads that the outline adds.
        if (effects.Colours) Colour(quads, first, *effects.Colours, box, effects.Degrees);
        if (effects.Outline > 0) AddOutline(quads, first, effects.Outline, effects.OutlineColor);
    }

    void PaintPicture(const Node& node, const Rect& box, const Ink& ink) {
        const ::Tint tint = node.Inked ? ColorOf(ink.Text) : ColorOf(node.Tint);
        const Picture& picture = node.Picture ? *node.Picture : *runtime.AllPictures.White();
        const std::size_t first = quads.size();
        // The first case that fits wins. A hole goes before everything, and Radius has no effect
        // on pictures that repeat or are radial.
        if (node.Effects && node.Effects->Hole) {
            const Effects& hole = *node.Effects;
            AddVeil(quads, picture, *hole.Hole, hole.HoleRadius, hole.HoleSoftness, tint);
        } else if (!node.Picture) {
            AddRounded(quads, picture, box, node.Radius, tint);
        } else if (node.Repeats) {
            const Vec2 size = picture.WidgetSize();
            // Tiles start in the upper left corner, and the clip cuts those that stick out: 100
            // wide tiles in a box of 250 make three, the last cut to 50. A picture without size
            // would keep the loops from ending, hence the tests.
            for (float y = box.Max.Y; y > box.Min.Y && size.Y > 0; y -= size.Y) {
                for (float x = box.Min.X; x < box.Max.X && size.X > 0; x += size.X) {
                    AddPicture(quads, picture, {{x, y - size.Y}, {x + size.X, y}}, tint);
                }
            }
            ClipFrom(quads, first, box);
        } else if (node.Covers) {
            AddCovering(picture, box, node, tint);
        } else if (node.Radial) {
            AddRadial(quads, picture, Inside(picture, box), node.Fill, tint);
        } else if (node.Radius > 0) {
            AddRounded(quads, picture, box, node.Radius, tint);
        } else {
            const Rect place = picture.Stretches ? box : Inside(picture, box);
            AddPicture(quads, picture, place, tint);
            // Cuts at the right only: a width of 200 at Fill 0.25 keeps the first 50. The 100
            // units elsewhere spare what extends over the box.
            if (node.Fill >= 0 && node.Layout == LayoutKind::Leaf) {
                ClipFrom(quads, first,
                         {box.Min - Vec2{100, 100}, {Lerp(box.Min.X, box.Max.X, node.Fill), box.Max.Y + 100}});
            }
        }
    }

    // The largest centred rectangle with the picture's proportions that fits in the box.
    static Rect Inside(const Picture& picture, const Rect& box) {
        const Vec2 own = picture.WidgetSize();
        if (own.X <= 0 || own.Y <= 0) return box;
        // A 200 by 100 picture in a box of 100 by 100 is halved, to 100 by 50.
        return Rect::Around(box.Centre(), own * std::min(box.Width() / own.X, box.Height() / own.Y));
    }

    // Scales the picture to cover the box, and crops the rest.
    void AddCovering(const Picture& picture, const Rect& box, const Node& node, ::Tint tint) {
        const Vec2 own = picture.WidgetSize();
        if (own.X <= 0 || own.Y <= 0 || box.Width() <= 0 || box.Height() <= 0) return;
        const float scale = std::max(box.Width() / own.X, box.Height() / own.Y) * std::max(node.Zoom, 1.0f);
        // Pictures made of pieces are drawn at full size and clipped. Others are cropped by
        // narrowing their area, which lets the corners be rounded.
        if (!picture.Pieces.empty()) {
            const std::size_t first = quads.size();
            AddPicture(quads, picture, Rect::Around(box.Centre(), own * scale), tint);
            return ClipFrom(quads, first, box);
        }
        // A 200 by 100 picture in a square box of 100 has scale 1, so 50 are cut at the left and
        // at the right. If Size is the same, that is a share of 0.25, and an area from 1000 to
        // 3000 becomes 1500 to 2500.
        const Vec2 seen = box.Size() / scale, beyond = (own - seen) * 0.5f;
        const Vec2 cut{beyond.X / picture.Size.X, beyond.Y / picture.Size.Y};
        Picture part{.Size = seen, .Area = picture.Area};
        const auto steps = [](float share, int from, int to) {
            return static_cast<std::uint16_t>(std::lround(share * static_cast<float>(to - from)));
        };
        const std::uint16_t u = steps(cut.X, picture.Area.U0, picture.Area.U1),
                            v = steps(cut.Y, picture.Area.V0, picture.Area.V1);
        part.Area.U0 = static_cast<std::uint16_t>(part.Area.U0 + u);
        part.Area.U1 = static_cast<std::uint16_t>(part.Area.U1 - u);
        part.Area.V0 = static_cast<std::uint16_t>(part.Area.V0 + v);
        part.Area.V1 = static_cast<std::uint16_t>(part.Area.V1 - v);
        AddRounded(quads, part, box, node.Radius, tint);
    }

    void PaintText(const Node& node, const Rect& box, const Ink& ink) {
        // The label's own alignment wins. In a row its container's is passed over, and text starts
        // at the left; elsewhere the container's counts, and a stack without one centres.
        std::uint8_t side = node.Align.X;
        if (const Node* around = node.Parent(); !side && around) {
            const bool isRow = around->Layout == LayoutKind::Row;
            side = isRow                                 ? Start
                   : around->Align.X                     ? around->Align.X
                   : around->Layout == LayoutKind::Stack ? Middle
                                                         : Start;
        }
        const TextAlign align = side == End ? TextAlign::Right : side == Middle ? TextAlign::Centre : TextAlign::Left;
        const float edgeWidth = ink.Edge.IsSet() ? (ink.EdgeWidth > 0 ? ink.EdgeWidth : 2.5f) : 0;
        const Color edge = ink.Edge.IsSet() ? PlainColorOf(ink.Edge) : Color{0, 0, 0, 0};
        const LaidText& laid = runtime.Text.Lay(node, PlainColorOf(ink.Text), edge, edgeWidth, align);

        // Below 0 when the text is wider than the box; centred text then extends equally over both
        // sides.
        const float rest = box.Width() - laid.Size.X;
        const Vec2 at{box.Min.X + (side == End      ? rest
                                   : side == Middle ? rest / 2
                                                    : 0),
                      BottomOf(node, box, laid.Size.Y)};
        // Copies each quad, since the laid text stays at its own origin and may be used again.
        for (Quad quad : laid.Quads) {
            for (Vertex& vertex : quad.Corners) vertex.Place += at;
            quads.push_back(quad);
        }
    }

    static float BottomOf(const Node& label, const Rect& box, float height) {
        if (label.Align.Y == Start) return box.Max.Y - height;
        return label.Align.Y == End ? box.Min.Y : box.Centre().Y - height / 2;
    }

    // Paints the text cursor after the preceding letter, or at the start if there is none. A selected text is marked
    // instead.
    void PaintCursor(Node& field, const Rect& box, const Ink& ink) {
        const Node* label = Runtime::LabelOf(field);
        if (!label) return;
        float x = box.Min.X + static_cast<float>(field.Pad[0]);
        if (label->Text && !label->Text->Text.empty()) {
            const LaidText& laid = label->Text->Laid;
            if (runtime.TextInput.IsAllSelected()) {
                const Rect marked{{x - 6, box.Centre().Y - laid.Size.Y / 2},
                                  {x + laid.Size.X + 6, box.Centre().Y + laid.Size.Y / 2}};
                return AddRounded(quads, *runtime.AllPictures.White(), marked, 8, ColorOf(ink.Text).Faded(0.25f));
            }
            // Starts behind the whole text, then goes back to the left edge of the first letter at
            // or after the cursor. With a width of 90 and that letter at 40, x moves by 90 + 40 -
            // 90 = 40. Without such a letter it stays at the end.
            x += laid.Size.X;
            for (const LaidText::Letter& letter : laid.Letters) {
                if (letter.Byte < static_cast<int>(runtime.TextInput.Cursor())) continue;
                x += letter.Box.Min.X - laid.Size.X;
                break;
            }
        }
        const Rect line = Rect::Around({x + 2, box.Centre().Y}, {4, label->FontSize * 1.1f});
        AddRounded(quads, *runtime.AllPictures.White(), line, 2, ColorOf(ink.Text));
    }

    Runtime& runtime;
    Sheet& sheet;
    std::vector<Quad>& quads;
};

}  // namespace

void Runtime::Paint(Sheet& sheet) {
    Painter(*this, sheet).PaintChanged();
    sheet.NeedsRepaint = false;
    // Rises with each call, even if no view was painted anew.
    ++sheet.Version;
    ++PaintCount;
}

}  // namespace canvas
