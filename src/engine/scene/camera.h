// Looks straight at the world from its object's place. Every change shows in the conversions at once.
#pragma once

#include "base/math/math.h"
#include "engine/draw/color_grade.h"
#include "engine/draw/sprites.h"
#include "engine/scene/object.h"
#include "engine/scene/stage.h"

struct Daylight;

class Camera : public Component {
public:
    float HalfHeight = 9.6f;  // in world units: the zoom
    Color Background{0.5f, 0.8f, 0.95f, 1};
    std::uint32_t ObjectLayers = AllLayers;  // one bit each
    std::shared_ptr<const Daylight> Light;   // over all it shows but the interface; none without one
    ColorGrade Grade;                        // these two change all that was drawn up to this camera, but no canvas
    float Blur = 0;                          // 0 to 15

    int Depth() const { return depth; }
    void SetDepth(int value);

    float Aspect() const;  // width / height
    Rect Seen() const;     // in the world

    // Screen points are pixels, viewport points go from 0 to 1, both from the lower left corner.
    Vec2 ToWorld(Vec2 screen) const;
    Vec2 ToScreen(Vec2 world) const;
    Vec2 ViewportToWorld(Vec2 viewport) const;
    Vec2 WorldToViewport(Vec2 world) const;

    // What it saw when the stage was last culled, ready to be drawn.
    std::span<const Quad> Ground() const { return ground; }
    const VisibleSprites& Sprites() const { return visible; }

    void OnEnabled() override;
    void OnDisabled() override;

private:
    friend class Stage;
    struct View {
        Rect Seen;
        std::uint32_t ObjectLayers = 0;
        friend bool operator==(const View&, const View&) = default;
    };

    int depth = 0;
    View culled;
    std::vector<Quad> ground;
    VisibleSprites visible;
};

struct CameraHalfHeight {
    using Value = float;
    static float Get(const Camera& camera) { return camera.HalfHeight; }
    static void Set(Camera& camera, float value) { camera.HalfHeight = value; }
};
