// What of the world can be seen and touched: its cameras, sprites and colliders.
#pragma once

#include <cstdint>
#include <span>
#include <vector>

#include "base/math/math.h"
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

    // Those that are on, by their depth: the last one is drawn last and asked first what lies under a finger.
    std::span<Camera* const> Cameras() const { return cameras; }

    // Once a frame: sprites follow their objects, then each camera notes what it sees, which is also what "visible"
    // means until the next time.
    void Cull();

    // Colliders that are on, frontmost first: as their sprites are drawn, those without a sprite last.
    const std::vector<Collider*>& CollidersAt(Vec2 world, std::uint32_t objectLayers = AllLayers);
    const std::vector<Collider*>& CollidersTouching(Vec2 centre, float radius, std::uint32_t objectLayers = AllLayers);

    SpriteList& Sprites() { return sprites; }
    const SpriteList& Sprites() const { return sprites; }

private:
    friend class Camera;
    friend class Collider;
    friend class GroundView;
    friend class SpriteView;

    void Join(Camera& camera);
    void Leave(Camera& camera);
    bool IsAsCulled() const;
    void SortFound();
    void WriteSprites();

    Vec2 screen{1080, 1920};
    SpriteList sprites;
    std::vector<SpriteView*> changed;
    std::vector<GroundView*> grounds;
    std::vector<Camera*> cameras;
    std::vector<Collider*> colliders, found;
    std::vector<Rect> bounds;  // of the colliders, one beside the other: most queries look no further
    int picturesVersion = 0;
    std::uint64_t spritesVersion = 0;  // as last culled
    bool isNew = true;                 // a camera or a ground has come or gone since
};
