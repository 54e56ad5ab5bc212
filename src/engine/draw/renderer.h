// The OpenGL ES 3 renderer. It draws to a window, or to an offscreen image of any size.
//
//     renderer.Begin(size, ground);
//     renderer.DrawGround(grounds, eye);
//     renderer.DrawSprites(visible, eye);
//     renderer.DrawCanvas(quads, Eye({{0, 0}, {1080, 1920}}));
//     renderer.End();
#pragma once

#include <cstdint>
#include <filesystem>
#include <memory>
#include <span>
#include <string>
#include <vector>

#include "base/math/math.h"
#include "engine/draw/pages.h"
#include "engine/draw/quad.h"
#include "engine/draw/sorting.h"

struct ColorGrade;
struct SDL_Window;
class VisibleSprites;

struct PixelSize {
    int Width = 0, Height = 0;
    friend constexpr bool operator==(PixelSize, PixelSize) = default;
};

// RGBA pixels in rows from the top.
struct Image {
    int Width = 0, Height = 0;
    std::vector<std::uint8_t> Pixels;

    // Counted from the upper left corner.
    Color At(int x, int y) const;
};

bool SavePicture(const Image& image, const std::filesystem::path& file);

// The projection of a camera or canvas: it maps the visible rectangle to clip space, from -1 to 1.
Affine Eye(const Rect& seen);

// A full-screen light overlay: a radial gradient with three stops. Centre and radius are fractions of the screen's
// size, from its upper left corner.
struct Daylight {
    struct Stop {
        float Position = 0;
        ::Color Color;
    };
    Vec2 Centre;
    float Radius = 1;
    Stop Stops[3];
};

class Renderer {
public:
    struct Options {
        std::string Title = "Trovara";
        bool Window = true;  // hidden until its owner shows it; false: draws only pictures, also without a display
    };

    // Logs an error and returns null if the machine has no usable graphics. The renderer becomes the store of `pages`.
    static std::unique_ptr<Renderer> Open(const Options& options, Pages& pages);
    ~Renderer();

    SDL_Window* Window() const;    // null without one, or without a display
    PixelSize WindowSize() const;  // in pixels

    // Begin starts an offscreen frame, BeginWindow one that fills the window.
    void Begin(PixelSize size, const Color& background);
    void BeginWindow(const Color& background);

    // Unblended: covers what lies below.
    void DrawGround(std::span<const Quad> quads, const Affine& eye);
    void DrawSprites(const VisibleSprites& sprites, const Affine& eye, SortingLayer first = SortingLayerOrder[0],
                     SortingLayer last = SortingLayerOrder[SortingLayerCount - 1]);
    // The layer Lights: each sprite multiplies what lies below by one plus its colour.
    void DrawLights(const VisibleSprites& sprites, const Affine& eye);
    void DrawDaylight(const Daylight& light);
    // Pictures, text and plain boxes, in their order.
    void DrawCanvas(std::span<const Quad> quads, const Affine& eye);

    // Post-processing of everything drawn so far.
    void Grade(const ColorGrade& grade);
    void Blur(float strength);  // its standard deviation, in pixels of a screen 1080 wide

    // Shows the frame, if it was drawn for the window.
    void End();

    // Reads back what has been drawn so far. For a window, call it before End.
    Image Read();
    bool SavePicture(const std::filesystem::path& file);

    int DrawCalls() const;  // of the frame that was drawn last

private:
    struct State;
    explicit Renderer(std::unique_ptr<State> state);
    void WarmUp();
    std::unique_ptr<State> state;
};
