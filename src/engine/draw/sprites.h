// The sprites of a world as ready-made quads, kept sorted and culled once per camera.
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
    float Outline = 0;          // the outline's width in world units
    Color OutlineTint;
    ::Masking Masking = Masking::None;
    std::uint8_t ObjectLayer = 0;  // 0 to 31: which cameras see it
};

enum class SpriteId : std::uint32_t { None = 0xFFFFFFFF };

// The culling result of one camera, ready to be drawn. Keep it from frame to frame: then only what has changed is
// written anew. It holds some sprites beyond the edges of the view, so that a small step of the camera changes nothing.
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
    struct Part {
        std::uint32_t First = 0, Count = 0;
    };
    static constexpr std::uint32_t Masked = ~0u;  // as a count: the sprite has a mask, or is one
    void Close(Run run, const Quad* end);

    std::vector<Quad> quads, masks;
    std::vector<Run> runs;
    std::array<std::uint32_t, SortingLayerCount> ends{};
    std::size_t count = 0;

    // For the next frame: where each sprite's quads are, and what they were collected from.
    std::vector<Part> parts;
    Rect area;
    std::uint32_t objectLayers = 0;
    std::uint64_t version = 0;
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

    // Shows quads in world units instead of a picture, in the layers and the order of `where`. For particles and
    // trails.
    void SetQuads(SpriteId id, const Sprite& where, std::span<const Quad> quads);

    // Rebuilds all quads. Call it when Pictures::Version changes.
    void Refresh();

    // Increases with every change. Culling can be skipped while neither this nor the cameras change.
    std::uint64_t Version() const { return version; }

    // Before the first camera of a frame.
    void StartCulling();
    // All sprites of these object layers (one bit each) that touch the rectangle, back to front.
    void Cull(const Rect& seen, std::uint32_t objectLayers, VisibleSprites& into);

    // Whether any camera saw it when the last frame was culled.
    bool IsVisible(SpriteId id) const;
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
    // How culling handles a visible sprite.
    // Plain: one quad. Special: one with a mask or an outline. Many: several, of a large picture or set from outside.
    enum class Care : std::uint8_t { Gone, Plain, Special, Many };
    bool HasOneQuad(std::uint32_t slot) const { return care[slot] == Care::Plain || care[slot] == Care::Special; }

    struct View {
        Rect Seen;
        std::uint32_t ObjectLayers;
    };

    void NoteChange(std::uint32_t slot) {
        // Several changes count as one, unless a camera has taken the first.
        if (changedAt[slot] > culled) return;
        changedAt[slot] = ++version;
        changes[version % changes.size()] = slot;
    }
    void Collect(VisibleSprites& into);
    bool Update(VisibleSprites& from) const;
    std::span<const Quad> QuadsOf(std::uint32_t slot) const;
    void Write(std::uint32_t slot);
    void PlaceQuad(std::uint32_t slot);
    void WriteKey(std::uint32_t slot);
    void WriteMany(std::uint32_t slot);
    Quad* AddSpecial(std::uint32_t slot, Quad* next, VisibleSprites::Run& run, VisibleSprites& into) const;
    void NumberBirths();
    void Sort();

    // Parallel arrays indexed by sprite, so that culling reads only the compact ones.
    std::vector<Sprite> sprites;
    std::vector<Quad> quads;
    std::vector<Rect> parts;  // the picture around its pivot, if it is one quad; mirrored where the sprite is
    std::vector<Rect> bounds;
    std::vector<std::uint32_t> objectLayers, addedIn;  // the layer's bit; the frame after whose culling it was added
    std::vector<Care> care, careSeen;                  // careSeen is for the camera being culled
    std::vector<std::uint64_t> keys, changedAt;        // changedAt: the version of its last change
    std::vector<std::uint32_t> births;
    std::unordered_map<std::uint32_t, std::vector<Quad>> many;

    std::vector<std::uint32_t> free, leaving;  // a removed slot is free only once it has left `order`
    std::vector<Ranked> order;
    std::array<std::size_t, SortingLayerCount> layerEnds{};  // in the order
    std::size_t added = 0;                                   // sprites appended to `order` since the last sort
    std::array<std::uint32_t, 1024> changes{};               // the sprites changed last, by version
    std::uint64_t version = 0, rearranged = 0, culled = 0;   // rearranged: when the order last changed
    std::vector<View> views;                                 // those culled in this frame
    std::uint32_t frame = 1, nextBirth = 0;
    bool unsorted = false;
};
