// Whole frames at half size beside the bare loop: the same visible quads from a buffer that never changes, with one
// plain texture and the plainest shader.
#include "engine/draw/renderer.h"

#include <GLES3/gl3.h>
#include <benchmark/benchmark.h>

#include <random>

#include "engine/draw/color_grade.h"
#include "engine/draw/picture.h"
#include "engine/draw/sprites.h"
#include "engine/draw/test_atlas.h"

namespace {

// Both sides give 50 pixels a unit: 540 over the 10.8 units that Draw shows, 960 over 19.2.
constexpr PixelSize Screen{540, 960};

// The benchmarks build their Scene before the timed loop, so loading and placing don't count. Draw
// doesn't call End, so Apply can still work on the open frame.
class Scene {
public:
    explicit Scene(std::int64_t count) {
        atlas.Write("test", {{.Name = "thing", .X = 8, .Y = 8, .Width = 180, .Height = 180, .PixelsPerUnit = 3}},
                    {{0.2f, 0.6f, 0.9f, 0.8f}});
        renderer = Renderer::Open({.Window = false}, pages);
        pictures = std::make_unique<Pictures>(pages, atlas.Folder);
        pictures->Load("test");
        // The fixed seed repeats the same places at every run, and the braces below guarantee that
        // x is taken before y.
        std::mt19937 random(1);
        std::uniform_real_distribution<float> x(0, 10.8f), y(0, 57.6f);
        for (std::int64_t i = 0; i < count; ++i) {
            const Vec2 at{x(random), y(random)};
            List.Add({.Picture = pictures->Find("thing"), .Placement = Affine::Placed(at), .Depth = -at.Y});
        }
    }

    void Draw(int frame) {
        // A triangle wave of 200 frames: frame 0 gives 100 * 0.096 = 9.6, frame 100 gives 0, frame
        // 200 gives 9.6 again. Frame 100 thus shows 0 to 19.2, the lowest third of the sprites'
        // range.
        const float y = static_cast<float>(std::abs(frame % 200 - 100)) * 0.096f;
        const Rect view{{0, y}, {10.8f, y + 19.2f}};
        List.StartCulling();
        List.Cull(view, ~0u, Visible);
        renderer->Begin(Screen, {0, 0, 0, 1});
        renderer->DrawSprites(Visible, Eye(view));
        // Waits until the graphics processor is done; otherwise the loop would mostly time the
        // issuing of commands.
        glFinish();
    }
    void Apply(const ColorGrade& grade, float blur) {
        renderer->Grade(grade);
        renderer->Blur(blur);
        glFinish();
    }

    SpriteList List;
    VisibleSprites Visible;

private:
    // Members are destroyed from the last to the first, so the renderer goes before the pages it
    // was opened with.
    TestAtlas atlas;
    Pages pages;
    std::unique_ptr<Renderer> renderer;
    std::unique_ptr<Pictures> pictures;
};

void AtRest(benchmark::State& state) {
    Scene scene(state.range(0));
    for (auto _ : state) scene.Draw(100);
    state.counters["visible"] = static_cast<double>(scene.Visible.Quads().size());
}

// The view moves by 0.096 units, or 4.8 pixels, between frames, so culling never meets the same
// view twice running.
void Panning(benchmark::State& state) {
    Scene scene(state.range(0));
    for (int frame = 0; auto _ : state) scene.Draw(frame++);
}

// A whole map without colour, or soft behind something.
void WithEffects(benchmark::State& state) {
    Scene scene(719);
    const ColorGrade grade{.Saturation = state.range(0) ? 0.0f : 1.0f};
    for (auto _ : state) {
        // The effects change the frame itself, so every pass draws it anew and the times include
        // that drawing.
        scene.Draw(100);
        scene.Apply(grade, static_cast<float>(state.range(1)));
    }
}

// Fixed to the view of frame 100: x = 10.8 gives 10.8 / 5.4 - 1 = 1, and y = 19.2 gives 1 too.
// Locations 0, 1 and 3 must match the vertex layout that the renderer leaves bound.
GLuint PlainProgram() {
    const auto shader = [](GLenum kind, const char* text) {
        const GLuint made = glCreateShader(kind);
        glShaderSource(made, 1, &text, nullptr);
        glCompileShader(made);
        return made;
    };
    const GLuint program = glCreateProgram();
    glAttachShader(program, shader(GL_VERTEX_SHADER, R"(#version 300 es
        layout(location = 0) in vec2 place; layout(location = 1) in vec2 uv; layout(location = 3) in vec4 color;
        out vec2 spot; out vec4 tint;
        void main() { gl_Position = vec4(place.x / 5.4 - 1.0, place.y / 9.6 - 1.0, 0.0, 1.0); spot = uv / 32768.0; tint = color; })"));
    glAttachShader(program, shader(GL_FRAGMENT_SHADER, R"(#version 300 es
        precision highp float; uniform highp sampler2D page; in vec2 spot; in vec4 tint; out vec4 pixel;
        void main() { pixel = texture(page, spot) * tint; })"));
    glLinkProgram(program);
    return program;
}

void Bare(benchmark::State& state) {
    Scene scene(state.range(0));
    // Culls the quads for the view that PlainProgram expects, and leaves bound the renderer's
    // buffers and vertex layout, which the raw calls below rely on.
    scene.Draw(100);
    const std::span<const Quad> quads = scene.Visible.Quads();

    GLuint texture = 0;
    glActiveTexture(GL_TEXTURE2);
    glGenTextures(1, &texture);
    glBindTexture(GL_TEXTURE_2D, texture);
    glTexStorage2D(GL_TEXTURE_2D, 3, GL_RGBA8, 1024, 1024);
    glTexParameteri(GL_TEXTURE_2D, GL_TEXTURE_MIN_FILTER, GL_LINEAR_MIPMAP_NEAREST);
    const GLuint program = PlainProgram();
    glUseProgram(program);
    // Sets the program in use, so it must follow glUseProgram; 2 is the texture unit activated
    // above.
    glUniform1i(glGetUniformLocation(program, "page"), 2);
    glEnable(GL_BLEND);
    glBufferData(GL_ARRAY_BUFFER, static_cast<GLsizeiptr>(quads.size_bytes()), quads.data(), GL_STATIC_DRAW);
    for (auto _ : state) {
        glClear(GL_COLOR_BUFFER_BIT | GL_STENCIL_BUFFER_BIT);
        // Six indices make the two triangles of a quad; null means offset 0 in the bound index
        // buffer.
        glDrawElements(GL_TRIANGLES, static_cast<GLsizei>(quads.size() * 6), GL_UNSIGNED_INT, nullptr);
        glFinish();
    }
    glActiveTexture(GL_TEXTURE0);
}

// Real time is measured because processor time can leave out the wait in glFinish.
BENCHMARK(AtRest)
    ->Name("drawing/at rest")
    ->Arg(719)
    ->Arg(2000)
    ->Arg(20000)
    ->Unit(benchmark::kMillisecond)
    ->UseRealTime();
BENCHMARK(Panning)
    ->Name("drawing/panning")
    ->Arg(719)
    ->Arg(2000)
    ->Arg(20000)
    ->Unit(benchmark::kMillisecond)
    ->UseRealTime();
BENCHMARK(WithEffects)
    ->Name("drawing/effects")
    ->ArgNames({"grey", "blur"})
    ->Args({0, 0})
    ->Args({1, 0})
    ->Args({0, 4})
    ->Args({0, 15})
    ->Unit(benchmark::kMillisecond)
    ->UseRealTime();
BENCHMARK(Bare)
    ->Name("drawing/bare loop")
    ->Arg(719)
    ->Arg(2000)
    ->Arg(20000)
    ->Unit(benchmark::kMillisecond)
    ->UseRealTime();

}  // namespace
