// An orthographic camera at its object's position. Changes affect the coordinate conversions immediately.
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
    std::shared_ptr<const Daylight> Light;   // optional lighting of everything it shows except the interface
    ColorGrade Grade;  // Grade and Blur apply to everything drawn up to this camera, except canvases
    float Blur = 0;    // 0 to 15

    int Depth() const { return depth; }
    void SetDepth(int value);

    float Aspect() const;  // width / height
    Rect Seen() const;     // the visible rectangle in world units

    // Screen points are pixels, viewport points go from 0 to 1, both from the lower left corner.
    Vec2 ToWorld(Vec2 screen) const;
    Vec2 ToScreen(Vec2 world) const;
    Vec2 ViewportToWorld(Vec2 viewport) const;
    Vec2 WorldToViewport(Vec2 world) const;

    // What was visible at the last Stage::Cull, ready to be drawn.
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
