// Packs rectangles into a bin by the MaxRects algorithm of J. Jylänki. It keeps all maximal free rectangles, which may
// overlap, and puts each new rectangle into the corner of the one that a heuristic rates best.
#pragma once

#include <optional>
#include <utility>
#include <vector>

struct ItemData;

struct PackedRect {
    int X = 0, Y = 0, Width = 0, Height = 0;

    int Right() const { return X + Width; }
    int Top() const { return Y + Height; }
    friend bool operator==(const PackedRect&, const PackedRect&) = default;
};

struct RectData {
    const ItemData* Item = nullptr;
    PackedRect Rect;  // empty if nothing was placed
};

class SpritePacker {
public:
    enum class FreeRectChoiceHeuristic {
        RectBestShortSideFit,
        RectBestLongSideFit,
        RectBestAreaFit,
        RectBottomLeftRule,
        RectContactPointRule,
    };

    SpritePacker(int width, int height, bool rotations) { Init(width, height, rotations); }
    void Init(int width, int height, bool rotations);

    RectData Insert(const ItemData* item, int width, int height, FreeRectChoiceHeuristic method);
    // Places the best fitting of the rectangles, again and again, until none fits. Only their sizes are read.
    void Insert(std::vector<RectData> rects, FreeRectChoiceHeuristic method);
    void Remove(const PackedRect& placed);

    float Occupancy() const;
    const std::vector<RectData>& UsedRects() const { return usedRects; }  // in the order of placement

private:
    using Score = std::pair<int, int>;  // the rating and its tie-break; smaller is better
    struct Fit {
        PackedRect Rect;
        Score Rating;
    };

    std::optional<Fit> BestFit(int width, int height, FreeRectChoiceHeuristic method) const;
    Score Rate(const PackedRect& placed, const PackedRect& free, FreeRectChoiceHeuristic method) const;
    int ContactLength(const PackedRect& placed) const;
    void Place(const RectData& placed);
    void Prune();

    int binWidth = 0, binHeight = 0;
    bool allowRotations = false;
    std::vector<RectData> usedRects;
    std::vector<PackedRect> freeRects;
};
