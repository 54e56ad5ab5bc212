/*
 * Turns pictures into textured quads on the canvas. Each of the three functions first widens the
 * widget's rectangle by the margin or takes the box as it is, then cuts it into nine parts, pieces
 * or wedges, and hands them to Box. Box calls PageRect::Use, which loads the page, so quads are
 * valid only until Pictures::Version changes. Canvas Y runs upwards but V runs downwards, which is
 * why V1 is passed before V0 for the vertical axis.
 */
#include <algorithm>
#include <cmath>

#include "engine/draw/picture.h"

namespace {

struct Stretch {
    float Places[4];       // on the canvas, from low to high
    std::uint16_t Uvs[4];  // on the page
};

// Slices one axis in three. Both ends keep their size unless the length is too short for them.
Stretch Across(float low, float high, float first, float last, float whole, float scale, std::uint16_t from,
               std::uint16_t to) {
    // Two ends of 20 in a room of 30 are 40 long together, so `fits` becomes 0.75: each shrinks to
    // 15 and the middle vanishes.
    const float ends = (first + last) * scale, room = high - low, fits = ends > room ? room / ends * scale : scale;
    const auto uv = [&](float place) {
        // `place` is measured in the same units as `whole`. It works for a falling range as well,
        // as from V1 to V0.
        return static_cast<std::uint16_t>(
            std::lround(Lerp(static_cast<float>(from), static_cast<float>(to), place / whole)));
    };
    return {{low, low + first * fits, high - last * fits, high}, {from, uv(first), uv(whole - last), to}};
}

Quad Box(const Rect& box, const PageRect& part, Tint tint) {
    const PageRect on = part.Use();
    const auto vertex = [&](float x, float y, std::uint16_t u, std::uint16_t v) {
        return Vertex{{x, y}, u, v, on.Layer, 0, 0, Shading::Picture, tint};
    };
    // Counterclockwise from the lower left corner, so Corners[0] and Corners[2] are opposite.
    return {vertex(box.Min.X, box.Min.Y, on.U0, on.V1), vertex(box.Max.X, box.Min.Y, on.U1, on.V1),
            vertex(box.Max.X, box.Max.Y, on.U1, on.V0), vertex(box.Min.X, box.Max.Y, on.U0, on.V0)};
}

void AddNine(std::vector<Quad>& quads, const Stretch& x, const Stretch& y, const PageRect& on, Tint tint) {
    for (int row = 0; row < 3; ++row) {
        for (int column = 0; column < 3; ++column) {
            const Rect box{{x.Places[column], y.Places[row]}, {x.Places[column + 1], y.Places[row + 1]}};
            // Drops the rows of a picture without top and bottom borders, and middles that have no
            // room.
            if (box.Width() <= 0 || box.Height() <= 0) continue;
            quads.push_back(
                Box(box, {on.Page, x.Uvs[column], y.Uvs[row + 1], x.Uvs[column + 1], y.Uvs[row], on.Layer}, tint));
        }
    }
}

// The picture's rectangle: the widget's rectangle plus the margin.
Rect Around(const Rect& widget, const Sides& margin, Vec2 scale) {
    return {widget.Min - Vec2{margin.Left, margin.Bottom} * scale, widget.Max + Vec2{margin.Right, margin.Top} * scale};
}

}  // namespace

void AddPicture(std::vector<Quad>& quads, const Picture& picture, const Rect& widget, Tint tint) {
    const Vec2 own = picture.WidgetSize();
    if (own.X <= 0 || own.Y <= 0) return;
    const Sides& slice = picture.Slice;
    const PageRect& on = picture.Area;
    if (picture.Stretches) {
        const bool inWidthOnly = slice.Top == 0 && slice.Bottom == 0;
        // Without horizontal borders the height is simply stretched, and the ends grow by the same
        // factor to keep their proportions.
        const float scale = inWidthOnly ? widget.Height() / own.Y : 1;
        const Rect box = Around(widget, picture.Margin, {scale, scale});
        AddNine(quads, Across(box.Min.X, box.Max.X, slice.Left, slice.Right, picture.Size.X, scale, on.U0, on.U1),
                Across(box.Min.Y, box.Max.Y, slice.Bottom, slice.Top, picture.Size.Y, scale, on.V1, on.V0), on, tint);
        return;
    }
    const Vec2 scale{widget.Width() / own.X, widget.Height() / own.Y};
    const Rect box = Around(widget, picture.Margin, scale);
    if (picture.Pieces.empty()) quads.push_back(Box(box, on, tint));
    for (const Picture::Piece& piece : picture.Pieces) {
        // Pieces are measured from the lower left corner of the whole picture, margin included,
        // which is where `box` begins.
        quads.push_back(Box({box.Min + piece.Part.Min * scale, box.Min + piece.Part.Max * scale}, piece.Area, tint));
    }
}

void AddRounded(std::vector<Quad>& quads, const Picture& picture, const Rect& box, float radius, Tint tint) {
    // Half the shorter side is the limit, where the corners meet: a square box with a large radius
    // becomes a disc.
    radius = std::min({radius, box.Width() / 2, box.Height() / 2});
    if (radius <= 0) {
        quads.push_back(Box(box, picture.Area, tint));
        return;
    }
    const PageRect& on = picture.Area;
    const std::size_t first = quads.size();
    // The box's own width stands for the picture's, so a radius of 20 in a width of 100 cuts the
    // UVs at a fifth, and the image is not distorted.
    AddNine(quads, Across(box.Min.X, box.Max.X, radius, radius, box.Width(), 1, on.U0, on.U1),
            Across(box.Min.Y, box.Max.Y, radius, radius, box.Height(), 1, on.V1, on.V0), on, tint);
    for (std::size_t i = first; i < quads.size(); ++i) {
        for (Vertex& v : quads[i].Corners) {
            v.Shading = Shading::Corner;
            // 255 on the outer edge and 0 at the inner cuts, so both values rise towards the
            // corner across a corner part. Comparing floats exactly works because Across passes
            // `low` and `high` on unchanged.
            v.First = v.Place.X == box.Min.X || v.Place.X == box.Max.X ? 255 : 0;
            v.Second = v.Place.Y == box.Min.Y || v.Place.Y == box.Max.Y ? 255 : 0;
        }
    }
}

void AddRadial(std::vector<Quad>& quads, const Picture& picture, const Rect& widget, float filled, Tint tint) {
    if (filled >= 1) return AddPicture(quads, picture, widget, tint);
    if (filled <= 0) return;
    const Vec2 own = picture.WidgetSize();
    const Rect box = Around(widget, picture.Margin, {widget.Width() / own.X, widget.Height() / own.Y});
    // Resolved once for all wedges. The result has no Page, so Box does not move it a second time.
    const PageRect on = picture.Area.Use();
    const Quad whole = Box(box, on, tint);
    const Vec2 centre = box.Centre(), half = box.Size() * 0.5f;

    // A place on the border, in turns from the top clockwise.
    const auto at = [&](float turns) {
        const float angle = turns * 6.2831853f, x = std::sin(angle), y = std::cos(angle);
        // Stretches the direction until it meets the square from -1 to 1. At 0.125 turns x and y
        // are both about 0.707, `reach` is 1.414, and the place is the upper right corner.
        const float reach = 1 / std::max(std::abs(x), std::abs(y));
        Vertex v = whole.Corners[0];
        const Vec2 part{x * reach, y * reach};
        v.Place = centre + part * half;
        const auto uv = [](float t, std::uint16_t a, std::uint16_t b) {
            return static_cast<std::uint16_t>(std::lround(Lerp(static_cast<float>(a), static_cast<float>(b), t)));
        };
        v.U = uv((part.X + 1) / 2, on.U0, on.U1);
        v.V = uv((part.Y + 1) / 2, on.V1, on.V0);
        return v;
    };
    Vertex middle = whole.Corners[0];
    middle.Place = centre;
    middle.U = static_cast<std::uint16_t>((on.U0 + on.U1) / 2);
    middle.V = static_cast<std::uint16_t>((on.V0 + on.V1) / 2);

    // Steps of an eighth of a turn, so that no piece spans a corner of the box.
    for (float from = 0; from < filled; from += 0.125f) {
        const Vertex end = at(std::min(from + 0.125f, filled));
        // A triangle written as a quad, with the middle twice. It runs counterclockwise, as Box
        // does.
        quads.push_back({middle, end, at(from), middle});
    }
}
