// A canvas holds a stack of open views. It lays them out in its own units and paints them into one list of quads. The
// topmost view gets touches first.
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
struct Quad;
namespace canvas {
class Runtime;
struct Sheet;
}  // namespace canvas

enum class CanvasMode {
    Overlay,  // over everything
    Camera,   // fills a camera's view and is sorted with its layers, so sprites can be drawn above it
    World,    // placed in the world; 100 canvas units are one world unit
};

// Derives the canvas scale from the window size. With Match = Fit the reference size fits entirely inside the window,
// or only its smaller landscape height if the window is wider than high: a desktop's screen is low, and its text would
// be too small. Otherwise 0 matches the width, 1 matches the height, and values in between blend the two.
struct Scaler {
    Vec2 Reference{1080, 1920};
    float Match = Fit;
    static constexpr float Fit = -1, LandscapeHeight = 1536;

    float ScaleFor(Vec2 pixels) const;  // pixels per unit
};

// The screen insets reserved by the phone (notch, system bars), in pixels.
struct SafeArea {
    float Left = 0, Top = 0, Right = 0, Bottom = 0;
    friend bool operator==(const SafeArea&, const SafeArea&) = default;
};

struct CanvasSettings {
    std::string Name;
    CanvasMode Mode = CanvasMode::Overlay;
    int Order = 0;  // of the same mode, a higher canvas lies on top and gets touches first
    int Layer = 7;  // the sorting layer in Camera and World mode; 7 is Ui
    Scaler Scale;
    bool TakesInput = true;
};

class Canvas {
public:
    Canvas(Interface& interface, CanvasSettings settings);
    ~Canvas();
    Canvas(const Canvas&) = delete;
    Canvas& operator=(const Canvas&) = delete;

    // Creates a view from the named template and plays its opening transition. If the template cannot be built, it logs
    // an error and opens a placeholder.
    View& Open(std::string_view name);
    template <class V>
    V& Open(std::string_view name) {
        return dynamic_cast<V&>(Open(name));
    }

    // Creates a view without a transition, as the last child of `parent` or, by default, of the canvas.
    View& Make(std::string_view name, Widget parent = {});
    template <class V>
    V& Make(std::string_view name, Widget parent = {}) {
        return dynamic_cast<V&>(Make(name, parent));
    }

    void Move(View& view, Widget parent);  // makes it the last child; it may come from another canvas
    void End(View& view);                  // destroys it at the end of the frame, without a transition

    View* Find(std::string_view name) const;  // the topmost open one
    std::vector<View*> OpenViews() const;     // those directly on the canvas, the top one first

    const CanvasSettings& Settings() const { return settings; }
    void SetScaler(const Scaler& scaler);
    void SetOrder(int order);
    void SetBottomInset(int units);  // its views are laid out above this band
    Vec2 Size() const;               // in units
    float ScaleFactor() const;       // pixels per unit
    Widget Root() const;

    // For a World canvas: sets its transform, its size, and the conversion from screen to world positions.
    void SetPlacement(const Affine& unitsToWorld, Vec2 size, std::function<Vec2(Vec2 pixels)> worldFromScreen);
    const Affine& Placement() const { return placement; }

    Vec2 FromScreen(Vec2 pixels) const;
    Vec2 ToScreen(Vec2 units) const;  // not valid for a World canvas
    // The bounds of a widget of any canvas, in units of this one. Empty for a destroyed widget.
    Rect BoundsOf(const Widget& widget) const;

    // The quads of the last layout, in canvas units. Version changes whenever they do.
    std::span<const Quad> Quads() const;
    int Version() const;

private:
    friend class Interface;
    friend class canvas::Runtime;
    View& Add(std::string_view name, Widget parent, bool shown);
    void Fit();  // to the screen

    canvas::Runtime& runtime;
    CanvasSettings settings;
    Affine placement;
    std::function<Vec2(Vec2)> worldFromScreen;
    std::unique_ptr<canvas::Sheet> sheet;
};
