// The window and all that is drawn in it, or on a picture of any size when there is none. OpenGL ES 3.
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

// Pixels as they are shown: rows from the top, red, green, blue, alpha.
struct Image {
    int Width = 0, Height = 0;
    std::vector<std::uint8_t> Pixels;

    // Counted from the upper left corner.
    Color At(int x, int y) const;
};

bool SavePicture(const Image& image, const std::filesystem::path& file);

// What a camera or a canvas looks through: brings its units to the square from -1 to 1 that is shown.
Affine Eye(const Rect& seen);

// Light over the whole screen: a round gradient with soft steps. Places and radius are parts of the screen's height and
// width, from the upper left corner.
struct Daylight {
    struct Stop {
        float At = 0;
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
        PixelSize Size{540, 960};
        bool Window = true;  // false: draws only pictures, also without a display
    };

    // Null, and one line in the log, when this machine has no usable graphics. The pages' pixels come here from now on.
    static std::unique_ptr<Renderer> Open(const Options& options, Pages& pages);
    ~Renderer();

    SDL_Window* Window() const;    // null without one, or without a display
    PixelSize WindowSize() const;  // in pixels

    // For a picture of any size, or for the window: where that is larger than what is shown, the rest stays black.
    void Begin(PixelSize size, const Color& background);
    void BeginWindow(PixelSize shown, const Color& background);

    // Unblended: covers what lies below.
    void DrawGround(std::span<const Quad> quads, const Affine& eye);
    void DrawSprites(const VisibleSprites& sprites, const Affine& eye, SortingLayer first = SortingLayerOrder[0],
                     SortingLayer last = SortingLayerOrder[SortingLayerCount - 1]);
    void DrawDaylight(const Daylight& light);
    // Pictures, text and plain boxes, in their order.
    void DrawCanvas(std::span<const Quad> quads, const Affine& eye);

    // These work on all that was drawn so far.
    void Grade(const ColorGrade& grade);
    void Blur(float strength);  // its standard deviation, in pixels of a screen 1080 wide

    // Shows the frame, if it was drawn for the window.
    void End();

    // Of what was drawn so far. In a window, before End.
    Image Read();
    bool SavePicture(const std::filesystem::path& file);

    int DrawCalls() const;  // of the frame that was drawn last

private:
    struct State;
    explicit Renderer(std::unique_ptr<State> state);
    void WarmUp();
    std::unique_ptr<State> state;
};
