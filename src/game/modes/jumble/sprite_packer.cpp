/*
 * Keeps a list of free rectangles and a list of used ones, and moves space between them. Insert
 * asks BestFit for the best rated corner, and Place then cuts the new rectangle out of every free
 * one it overlaps. Prune follows each change of the free list, or it would fill up with rectangles
 * that lie inside others. The origin is the lower left corner, and all sizes are whole numbers.
 */
#include "game/modes/jumble/sprite_packer.h"

#include <algorithm>

namespace {

// The common part of two intervals, or 0 if there is a gap: 0 to 60 and 40 to 70 share 20.
int SharedLength(int fromA, int toA, int fromB, int toB) {
    return std::max(std::min(toA, toB) - std::max(fromA, fromB), 0);
}

// The comparisons are strict, so rectangles that only touch do not overlap. Place relies on this,
// because the parts it cuts share an edge with the new rectangle.
bool Overlap(const PackedRect& a, const PackedRect& b) {
    return a.X < b.Right() && b.X < a.Right() && a.Y < b.Top() && b.Y < a.Top();
}

// Equal rectangles lie inside each other.
bool IsInside(const PackedRect& inner, const PackedRect& outer) {
    return inner.X >= outer.X && inner.Y >= outer.Y && inner.Right() <= outer.Right() && inner.Top() <= outer.Top();
}

}  // namespace

void SpritePacker::Init(int width, int height, bool rotations) {
    binWidth = width;
    binHeight = height;
    allowRotations = rotations;
    usedRects.clear();
    freeRects = {{0, 0, width, height}};
}

// If nothing fits, the lists stay as they were and the result has an empty rectangle.
RectData SpritePacker::Insert(const ItemData* item, int width, int height, FreeRectChoiceHeuristic method) {
    const std::optional<Fit> fit = BestFit(width, height, method);
    if (!fit) return {item, {}};
    Place({item, fit->Rect});
    return usedRects.back();
}

void SpritePacker::Insert(std::vector<RectData> rects, FreeRectChoiceHeuristic method) {
    // Each round rates all remaining rectangles anew, since every placement changes the free list.
    // Of equal ratings the earlier rectangle wins.
    for (;;) {
        std::optional<Fit> best;
        auto chosen = rects.end();
        for (auto rect = rects.begin(); rect != rects.end(); ++rect) {
            const std::optional<Fit> fit = BestFit(rect->Rect.Width, rect->Rect.Height, method);
            if (!fit || (best && fit->Rating >= best->Rating)) continue;
            best = fit;
            chosen = rect;
        }
        if (!best) return;
        Place({chosen->Item, best->Rect});
        rects.erase(chosen);
    }
}

void SpritePacker::Remove(const PackedRect& placed) {
    // All four numbers must match a placed rectangle; otherwise nothing changes.
    const auto used = std::ranges::find(usedRects, placed, &RectData::Rect);
    if (used == usedRects.end()) return;
    freeRects.push_back(placed);
    usedRects.erase(used);
    Prune();
}

float SpritePacker::Occupancy() const {
    int area = 0;
    for (const RectData& used : usedRects) area += used.Rect.Width * used.Rect.Height;
    return static_cast<float>(area) / static_cast<float>(binWidth * binHeight);
}

// Of equal candidates the first wins.
std::optional<SpritePacker::Fit> SpritePacker::BestFit(int width, int height, FreeRectChoiceHeuristic method) const {
    std::optional<Fit> best;
    const auto consider = [&](const PackedRect& placed, const PackedRect& free) {
        if (placed.Width > free.Width || placed.Height > free.Height) return;
        const Score rating = Rate(placed, free, method);
        if (!best || rating < best->Rating) best = Fit{placed, rating};
    };
    for (const PackedRect& free : freeRects) {
        // A candidate always sits in the lower left corner of a free rectangle. The upright one
        // comes first, so it wins a tie with the turned one.
        consider({free.X, free.Y, width, height}, free);
        if (allowRotations) consider({free.X, free.Y, height, width}, free);
    }
    return best;
}

SpritePacker::Score SpritePacker::Rate(const PackedRect& placed, const PackedRect& free,
                                       FreeRectChoiceHeuristic method) const {
    // What is left over on each side. BestFit has already refused rectangles that are too large,
    // so neither is negative.
    const auto [shortSide, longSide] = std::minmax({free.Width - placed.Width, free.Height - placed.Height});
    switch (method) {
        case FreeRectChoiceHeuristic::RectBestShortSideFit:
            return {shortSide, longSide};
        case FreeRectChoiceHeuristic::RectBestLongSideFit:
            return {longSide, shortSide};
        case FreeRectChoiceHeuristic::RectBestAreaFit:
            return {free.Width * free.Height - placed.Width * placed.Height, shortSide};
        case FreeRectChoiceHeuristic::RectBottomLeftRule:
            return {placed.Top(), placed.X};
        case FreeRectChoiceHeuristic::RectContactPointRule:
            // More contact is better but smaller scores win, hence the minus sign.
            return {-ContactLength(placed), 0};
    }
    return {};
}

int SpritePacker::ContactLength(const PackedRect& placed) const {
    int length = 0;
    // A rectangle that spans the whole bin still counts this side once.
    if (placed.X == 0 || placed.Right() == binWidth) length += placed.Height;
    if (placed.Y == 0 || placed.Top() == binHeight) length += placed.Width;
    for (const auto& [item, used] : usedRects) {
        if (used.X == placed.Right() || used.Right() == placed.X)
            length += SharedLength(used.Y, used.Top(), placed.Y, placed.Top());
        if (used.Y == placed.Top() || used.Top() == placed.Y)
            length += SharedLength(used.X, used.Right(), placed.X, placed.Right());
    }
    return length;
}

// Each free rectangle that the new one overlaps is replaced by its parts below, above, left and right of it.
void SpritePacker::Place(const RectData& placed) {
    const PackedRect& used = placed.Rect;
    // The parts are appended to the list being walked, so the count is fixed beforehand and each
    // rectangle is copied before the list can reallocate.
    for (std::size_t i = 0, count = freeRects.size(); i < count; ++i) {
        const PackedRect free = freeRects[i];
        if (!Overlap(free, used)) continue;
        if (used.Y > free.Y) freeRects.push_back({free.X, free.Y, free.Width, used.Y - free.Y});
        if (used.Top() < free.Top()) freeRects.push_back({free.X, used.Top(), free.Width, free.Top() - used.Top()});
        if (used.X > free.X) freeRects.push_back({free.X, free.Y, used.X - free.X, free.Height});
        if (used.Right() < free.Right())
            freeRects.push_back({used.Right(), free.Y, free.Right() - used.Right(), free.Height});
    }
    // The parts do not overlap the new rectangle, so only the ones that were cut go.
    std::erase_if(freeRects, [&](const PackedRect& free) { return Overlap(free, used); });
    Prune();
    usedRects.push_back(placed);
}

// Removes the free rectangles that lie inside others.
void SpritePacker::Prune() {
    for (std::size_t i = 0; i < freeRects.size(); ++i) {
        for (std::size_t j = i + 1; j < freeRects.size();) {
            // Of two equal rectangles the earlier goes and the later stays. Another one then moves
            // into place i, so its comparisons start over.
            if (IsInside(freeRects[i], freeRects[j])) {
                freeRects.erase(freeRects.begin() + i);
                j = i + 1;
            } else if (IsInside(freeRects[j], freeRects[i])) {
                freeRects.erase(freeRects.begin() + j);
            } else {
                ++j;
            }
        }
    }
}
