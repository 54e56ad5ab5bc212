// A level design says where each hidden item of a map lies. It is written by hand, by the level editor, or by the build
// from a drawn map.
#pragma once

#include "base/math/math.h"
#include "engine/draw/sorting.h"
#include "engine/draw/sprites.h"

#include <string>
#include <string_view>
#include <vector>

struct CollectableItemInfo {
    std::string Id;      // of the item
    Vec3 Position;       // relative to the area's origin, or to the parent
    std::string Parent;  // the prop that carries it, as "/Area park/Props/tree 120,340"; usually empty
    ::SortingLayer SortingLayer = ::SortingLayer::Default;
    int SortingOrder = 1;     // within the layer; higher is in front
    bool SkipShuffle = true;  // it stays where it was drawn
    bool Flipped = false;
    float Angle = 0, Scale = 1, Alpha = 1;
    Masking Mask = Masking::None;
    std::string Picture;  // replaces the item's picture, for example with a floating version

    friend bool operator==(const CollectableItemInfo&, const CollectableItemInfo&) = default;
};

struct LevelMaskInfo {
    std::string Id;
    Vec2 Position;
    float Angle = 0;
    Vec2 Scale;
    std::string Parent;

    friend bool operator==(const LevelMaskInfo&, const LevelMaskInfo&) = default;
};

struct BatchContentData {
    // A found item is saved by its index in this list, so only append to it.
    std::vector<CollectableItemInfo> Collectables;
    std::vector<CollectableItemInfo> GenericCollectables;  // spawn points for pickups
    std::vector<LevelMaskInfo> Masks;

    friend bool operator==(const BatchContentData&, const BatchContentData&) = default;
};

struct AreaContentData {
    std::string Id;
    std::vector<BatchContentData> Batches{1};  // alternative sets of items; the first is played

    friend bool operator==(const AreaContentData&, const AreaContentData&) = default;
};

struct LevelContentData {
    std::vector<AreaContentData> Areas;

    const AreaContentData* Find(std::string_view areaId) const;             // null where there is none
    void SetAreaContent(std::string_view areaId, AreaContentData content);  // replaces that area, or appends it

    friend bool operator==(const LevelContentData&, const LevelContentData&) = default;
};

struct CollectableGroupInfo {
    std::string CollectableId;
    int CollectableCount = 0;
};
// Counts each kind of item in a batch, in order of first appearance.
std::vector<CollectableGroupInfo> GroupsOf(const BatchContentData& batch);

// The number of items in all batches.
int ItemsCount(const AreaContentData& area);
int ItemsCount(const LevelContentData& content);
// Only those of the first batches, which are played.
int PlayedItemsCount(const AreaContentData& area);
int PlayedItemsCount(const LevelContentData& content);

struct LevelDesignAreaMetadata {
    std::string AreaId;
    int ItemsCount = 0, GenericSpawnersCount = 0;  // in all batches
};

// The counts of a design. They are computed when needed, never stored.
struct LevelDesignMetadata {
    int TotalItems = 0;
    std::vector<LevelDesignAreaMetadata> AreasMetadata;

    static LevelDesignMetadata Generate(const LevelContentData& content);
    const LevelDesignAreaMetadata* FindAreaMetadataById(std::string_view areaId) const;  // null where there is none
};

template <class F>
void Fields(F& f, CollectableItemInfo& i) {
    f("Id", i.Id);
    f("Position", i.Position);
    f("Parent", i.Parent);
    f("SortingLayer", i.SortingLayer);
    f("SortingOrder", i.SortingOrder);
    f("SkipShuffle", i.SkipShuffle);
    f("Flipped", i.Flipped);
    f("Angle", i.Angle);
    f("Scale", i.Scale);
    f("Alpha", i.Alpha);
    f("Mask", i.Mask);
    f("Picture", i.Picture).SkipEmpty();
}
template <class F>
void Fields(F& f, LevelMaskInfo& m) {
    f("Id", m.Id);
    f("Position", m.Position);
    f("Angle", m.Angle);
    f("Scale", m.Scale);
    f("Parent", m.Parent);
}
template <class F>
void Fields(F& f, BatchContentData& b) {
    f("Collectables", b.Collectables);
    f("GenericCollectables", b.GenericCollectables);
    f("Masks", b.Masks);
}
template <class F>
void Fields(F& f, AreaContentData& a) {
    f("Id", a.Id);
    f("Batches", a.Batches);
}
template <class F>
void Fields(F& f, LevelContentData& l) {
    f("Areas", l.Areas);
}
