// Where everything that is hidden on a map lies. Written by hand, by the level editor or by the build from a drawn map.
#pragma once

#include "base/math/math.h"
#include "engine/draw/sorting.h"
#include "engine/draw/sprites.h"

#include <string>
#include <string_view>
#include <vector>

struct CollectableItemInfo {
    std::string Id;      // of the item
    Vec3 Position;       // from the area's origin, or from the parent's place
    std::string Parent;  // path of the thing in the world that carries it; mostly none
    ::SortingLayer SortingLayer = ::SortingLayer::Default;
    int SortingOrder = 1;     // within the layer; more lies in front
    bool SkipShuffle = true;  // it stays where it was drawn
    bool Flipped = false;
    float Angle = 0, Scale = 1, Alpha = 1;
    Masking Mask = Masking::None;
    std::string Picture;  // in place of the item's own, where it looks different here: afloat, say
};

struct LevelMaskInfo {
    std::string Id;
    Vec2 Position;
    float Angle = 0;
    Vec2 Scale;
    std::string Parent;
};

struct BatchContentData {
    // A found item is saved by its place in this list: only ever append.
    std::vector<CollectableItemInfo> Collectables;
    std::vector<CollectableItemInfo> GenericCollectables;  // places for pickups; no items to find
    std::vector<LevelMaskInfo> Masks;
};

struct AreaContentData {
    std::string Id;
    std::vector<BatchContentData> Batches{1};  // alternative fillings; the first is played
};

struct LevelContentData {
    std::vector<AreaContentData> Areas;

    const AreaContentData* Find(std::string_view areaId) const;  // null where there is none
};

struct CollectableGroupInfo {
    std::string CollectableId;
    int CollectableCount = 0;
};
// How often each item lies in a batch, by its first appearance.
std::vector<CollectableGroupInfo> GroupsOf(const BatchContentData& batch);

// Of all batches.
int ItemsCount(const AreaContentData& area);
int ItemsCount(const LevelContentData& content);

template <class F>
void Fields(F& f, CollectableItemInfo& i) {
    f("Id", i.Id), f("Position", i.Position), f("Parent", i.Parent), f("SortingLayer", i.SortingLayer);
    f("SortingOrder", i.SortingOrder), f("SkipShuffle", i.SkipShuffle), f("Flipped", i.Flipped), f("Angle", i.Angle);
    f("Scale", i.Scale), f("Alpha", i.Alpha), f("Mask", i.Mask);
    f("Picture", i.Picture).SkipEmpty();
}
template <class F>
void Fields(F& f, LevelMaskInfo& m) {
    f("Id", m.Id), f("Position", m.Position), f("Angle", m.Angle), f("Scale", m.Scale), f("Parent", m.Parent);
}
template <class F>
void Fields(F& f, BatchContentData& b) {
    f("Collectables", b.Collectables), f("GenericCollectables", b.GenericCollectables), f("Masks", b.Masks);
}
template <class F>
void Fields(F& f, AreaContentData& a) {
    f("Id", a.Id), f("Batches", a.Batches);
}
template <class F>
void Fields(F& f, LevelContentData& l) {
    f("Areas", l.Areas);
}
