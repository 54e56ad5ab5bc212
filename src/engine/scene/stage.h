// The registry of the world's cameras, sprites and colliders. It does culling and hit tests.
#pragma once

#include <cstdint>
#include <span>
#include <vector>

#include "base/math/math.h"
#include "base/tasks/signal.h"
#include "engine/draw/sprites.h"

class Camera;
class Collider;
class GroundView;
class SpriteView;

constexpr std::uint32_t AllLayers = 0xFFFFFFFF;
constexpr std::uint32_t OnlyLayer(int layer) { return 1u << layer; }

class Stage {
public:
    // The part of the window that shows the game, in pixels.
    Vec2 Screen() const { return screen; }
    void SetScreen(Vec2 pixels) { screen = pixels; }

    // The enabled cameras by depth. The last one is drawn last and hit-tested first.
    std::span<Camera* const> Cameras() const { return cameras; }
    Rect Seen() const;  // what they see, with what lies between them

    // Call once per frame. It updates the sprites from their objects, then finds what each camera sees. IsVisible
    // reports that result until the next call.
    void Cull();
    Signal<> ViewsChanged;  // after culling, when a camera has moved, zoomed or been switched

    // The enabled colliders that are hit, frontmost first by their sprites' draw order. Those without a sprite come
    // last.
    const std::vector<Collider*>& CollidersAt(Vec2 world, std::uint32_t objectLayers = AllLayers);
    const std::vector<Collider*>& CollidersTouching(Vec2 centre, float radius, std::uint32_t objectLayers = AllLayers);

    SpriteList& Sprites() { return sprites; }

private:
    friend class Camera;
    friend class Collider;
    friend class GroundView;
    friend class SpriteView;

    void Join(Camera& camera);
    void Leave(Camera& camera);
    bool HaveViewsChanged() const;
    void SortFound();
    void WriteSprites();

    Vec2 screen{1080, 1920};
    SpriteList sprites;
    std::vector<SpriteView*> changed;
    std::vector<GroundView*> grounds;
    std::vector<Camera*> cameras;
    std::vector<Collider*> colliders, found;
    std::vector<Rect> bounds;  // the colliders' bounds, contiguous so that most are rejected cheaply
    int picturesVersion = 0;
    std::uint64_t spritesVersion = 0;  // at the last Cull
    bool isNew = true;                 // a camera or ground was added or removed since the last Cull
};
