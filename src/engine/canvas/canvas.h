// A sheet of open views in order: laid out in its own units, written into one list of quads, touched from the top.
#pragma once

#include <cstdint>
#include <functional>
#include <memory>
#include <span>
#include <string>
#include <string_view>
#include <vector>

#include "base/math/math.h"
#include "engine/canvas/view.h"

class Interface;
struct CheckedLanguage;
struct Quad;
namespace canvas {
class Runtime;
struct Sheet;
}  // namespace canvas

enum class CanvasMode {
    Overlay,  // over everything
    Camera,   // fills a camera's view, in its order of layers: sprites can lie above it
    World,    // lies in the world, a hundred units to one
};

// How units follow from the size of the window. Fit: the reference lies wholly inside. Else 0 keeps the width, 1 the
// height, between them mixes.
struct Scaler {
    Vec2 Reference{1080, 1920};
    float Match = Fit;
    static constexpr float Fit = -1;

    float ScaleFor(Vec2 pixels) const;  // pixels per unit
};

// What phones keep for themselves, in pixels.
struct SafeArea {
    float Left = 0, Top = 0, Right = 0, Bottom = 0;
    friend bool operator==(const SafeArea&, const SafeArea&) = default;
};

struct CanvasSettings {
    std::string Name;
    CanvasMode Mode = CanvasMode::Overlay;
    int Order = 0;  // higher ones are drawn and touched first
    int Layer = 7;  // sorting layer, for the camera and the world: Ui
    Scaler Scale;
    bool TakesInput = true;
};

class Canvas {
public:
    Canvas(Interface& interface, CanvasSettings settings);
    ~Canvas();
    Canvas(const Canvas&) = delete;
    Canvas& operator=(const Canvas&) = delete;

    // Makes a view and lets it come in; a template that cannot be made gives a placeholder and an error line. The name
    // is that of the template.
    View& Open(std::string_view name);
    template <class V>
    V& Open(std::string_view name) {
        return dynamic_cast<V&>(Open(name));
    }

    // Makes a view that stands at once, last inside a widget (the canvas without one).
    View& Make(std::string_view name, Widget inside = {});
    template <class V>
    V& Make(std::string_view name, Widget inside = {}) {
        return dynamic_cast<V&>(Make(name, inside));
    }

    void Move(View& view, Widget inside);  // to the end of it, also from another canvas
    void End(View& view);                  // at the end of the frame, without any motion

    View* Find(std::string_view name) const;  // the topmost open one
    std::vector<View*> OpenViews() const;     // those directly on the canvas, the top one first

    const CanvasSettings& Settings() const { return settings; }
    void SetScaler(const Scaler& scaler);
    void SetOrder(int order);
    Vec2 Size() const;          // in units
    float ScaleFactor() const;  // pixels per unit
    Widget Root() const;

    // For a canvas in the world: its place there, and how a place on the screen becomes one in the world.
    void SetPlacement(const Affine& unitsToWorld, Vec2 size, std::function<Vec2(Vec2 pixels)> worldFromScreen);
    const Affine& Placement() const { return placement; }

    Vec2 FromScreen(Vec2 pixels) const;
    Vec2 ToScreen(Vec2 units) const;  // not for one in the world

    // What it shows, in units, as last laid out. Another version: other quads.
    std::span<const Quad> Quads() const;
    int Version() const;

private:
    friend class Interface;
    friend class canvas::Runtime;
    friend std::vector<std::string> CheckTemplates(Interface& interface, const std::vector<CheckedLanguage>& languages);
    View& Add(std::string_view name, Widget inside, bool shown);
    void Fit();  // to the screen

    canvas::Runtime& runtime;
    CanvasSettings settings;
    Affine placement;
    std::function<Vec2(Vec2)> worldFromScreen;
    std::unique_ptr<canvas::Sheet> sheet;
};
