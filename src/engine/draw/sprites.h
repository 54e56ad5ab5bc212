// The sprites of a world: finished quads, kept in order, culled once for each camera.
#pragma once

#include <array>
#include <cstdint>
#include <span>
#include <unordered_map>
#include <vector>

#include "base/math/math.h"
#include "engine/draw/quad.h"
#include "engine/draw/sorting.h"

struct Picture;

enum class Masking : std::uint8_t {
    None,
    Inside,   // seen only where a mask lies
    Outside,  // seen only where none lies
    Mask,     // is itself a mask, for all layers, and not seen
};

struct Sprite {
    const ::Picture* Picture = nullptr;
    Affine Placement;  // of the picture's pivot, in the world
    Vec2 Size;         // of the widget, in world units, for pictures that stretch; 0: the picture's own
    Color Tint;
    bool FlipX = false, FlipY = false;

    SortingLayer Layer = SortingLayer::Default;
    int Order = 0;    // within the layer, -8,388,607 to 8,388,607
    float Depth = 0;  // within the order: more lies in front; from -1000 to 1000 in steps of 1/500. What is equal lies
                      // as it was added.

    float Grey = 0, White = 0;  // 0 to 1
    float Outline = 0;          // how wide a border lies round it, in world units
    Color OutlineTint;
    ::Masking Masking = Masking::None;
    std::uint8_t ObjectLayer = 0;  // 0 to 31: which cameras see it
};

enum class SpriteId : std::uint32_t { None = 0xFFFFFFFF };

// What one camera sees, ready to be drawn. Keep it from frame to frame: then nothing is allocated.
class VisibleSprites {
public:
    struct Run {
        std::uint32_t First, Count;
        ::Masking Masking;
    };

    std::span<const Quad> Quads() const { return {quads.data(), count}; }
    std::span<const Run> Runs() const { return runs; }
    std::span<const Quad> Masks() const { return masks; }
    // How many quads lie in this layer and in those behind it.
    std::uint32_t Through(SortingLayer layer) const { return ends[static_cast<std::size_t>(DepthOf(layer))]; }

private:
    friend class SpriteList;
    void Close(Run run, const Quad* end);

    std::vector<Quad> quads, masks;
    std::vector<Run> runs;
    std::array<std::uint32_t, SortingLayerCount> ends{};
    std::size_t count = 0;
};

class SpriteList {
public:
    SpriteId Add(const Sprite& sprite);
    void Change(SpriteId id, const Sprite& sprite);
    void Remove(SpriteId id);
    const Sprite& operator[](SpriteId id) const { return sprites[static_cast<std::size_t>(id)]; }

    // Cheaper ways to change what changes each frame.
    void Place(SpriteId id, const Affine& placement);
    void SetDepth(SpriteId id, float depth);
    void Paint(SpriteId id, const Color& tint, float grey = 0, float white = 0);

    // Shows these quads, in world units, in the sprite's place and order: particles, trails.
    void SetQuads(SpriteId id, std::span<const Quad> quads);

    // Pictures have changed (Pictures::Version): makes all quads anew.
    void Refresh();

    // Counts up with every change: while it stands still and the cameras do, what they see stands, too.
    std::uint64_t Version() const { return version; }

    // Before the first camera of a frame.
    void StartCulling();
    // All sprites of these object layers (one bit each) that touch the rectangle, back to front.
    void Cull(const Rect& seen, std::uint32_t objectLayers, VisibleSprites& into);

    // Whether any camera saw it when the last frame was culled.
    bool IsVisible(SpriteId id) const { return seen[static_cast<std::size_t>(id)] == frame; }
    bool IsInFront(SpriteId a, SpriteId b) const {
        return keys[static_cast<std::size_t>(a)] > keys[static_cast<std::size_t>(b)];
    }
    Rect Bounds(SpriteId id) const { return bounds[static_cast<std::size_t>(id)]; }
    std::size_t Count() const { return sprites.size() - free.size() - leaving.size(); }

private:
    struct Ranked {
        std::uint64_t Key;
        std::uint32_t Slot;
    };
    // What a sprite needs when it is seen.
    enum class Care : std::uint8_t { Gone, Plain, Special };  // Special: it has a mask, or many quads

    void Write(std::uint32_t slot);
    void WritePlace(std::uint32_t slot);
    void WriteKey(std::uint32_t slot);
    void WriteMany(std::uint32_t slot);
    Quad* AddSpecial(std::uint32_t slot, Quad* next, VisibleSprites::Run& run, VisibleSprites& into) const;
    void NumberBirths();
    void Sort();

    // One element each per sprite. Culling reads only the small lists.
    std::vector<Sprite> sprites;
    std::vector<Quad> quads;
    std::vector<Rect> bounds;
    std::vector<std::uint32_t> objectLayers, seen;  // a bit; the last frame in which a camera saw it
    std::vector<Care> care, careSeen;               // careSeen: by the camera that looks now
    std::vector<std::uint64_t> keys;
    std::vector<std::uint32_t> births;
    std::unordered_map<std::uint32_t, std::vector<Quad>> many;

    std::vector<std::uint32_t> free, leaving;  // what leaves is free once it is out of the order
    std::vector<Ranked> order;
    std::array<std::size_t, SortingLayerCount> layerEnds{};  // in the order
    std::size_t added = 0;                                   // since the last sort, at the order's end
    std::uint64_t version = 0;
    std::uint32_t frame = 1, nextBirth = 0;
    bool unsorted = false;
};
