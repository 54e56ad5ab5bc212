/*
 * Draws quads and full-screen effects with OpenGL ES 3, into a window or an off-screen picture. A
 * frame starts with Begin or BeginWindow, which set the size that mipmap choice, blur and reading
 * depend on, and finishes with End. All quads go through one vertex buffer: Upload replaces its
 * content, then Draw splits the quads into batches by the texture arrays they need. Blending for
 * premultiplied alpha is the resting state, which methods with another blend function restore,
 * while each drawing method switches blending itself on or off.
 */
#include "engine/draw/renderer.h"

#include <GLES3/gl3.h>
#include <SDL2/SDL.h>
#include <png.h>

#include <algorithm>
#include <cmath>
#include <optional>
#include <string_view>

#include "base/core/error.h"
#include "base/core/log.h"
#include "engine/draw/atlas_format.h"
#include "engine/draw/color_grade.h"
#include "engine/draw/programs.h"
#include "engine/draw/sprites.h"
#include "engine/draw/texture_arrays.h"

#if __has_feature(address_sanitizer)
#include <sanitizer/lsan_interface.h>
#endif

static Logger logger{"Renderer"};

namespace {

// Hides from the leak checker the few bytes that the software driver leaks per context.
struct DriverMemory {
#if __has_feature(address_sanitizer)
    // Allocations of this thread are ignored from here until the destructor, so the object's scope
    // decides what is hidden.
    DriverMemory() { __lsan_disable(); }
    ~DriverMemory() { __lsan_enable(); }
#else
    // A constructor that is not trivial keeps compilers from warning about an unused variable.
    DriverMemory() {}
#endif
};

// Throws with the info log if compiling or linking failed. `ask` and `explain` are the GL shader or program getters.
void FailUnlessMade(GLuint id, GLenum step, void (*ask)(GLuint, GLenum, GLint*),
                    void (*explain)(GLuint, GLsizei, GLsizei*, char*)) {
    GLint fine = 0;
    ask(id, step, &fine);
    if (fine) return;
    char text[1024];
    explain(id, sizeof text, nullptr, text);
    Fail("a shader does not {}: {}", step == GL_LINK_STATUS ? "link" : "compile", text);
}

GLuint Shader(GLenum kind, const char* body, int arrays) {
    const GLuint shader = glCreateShader(kind);
    const bool isVertex = kind == GL_VERTEX_SHADER;
    // For two arrays, this makes PAGE in the shader bodies stand for PAGE_2, which blends the
    // reads of both.
    const std::string variant = fmt::format("#define ARRAYS {0}\n#define PAGE PAGE_{0}\n", arrays);
    // Common must come first, because GLSL accepts #version only at the very start.
    const char* parts[] = {programs::Common, variant.c_str(), isVertex ? programs::VertexInput : programs::PixelInput,
                           body};
    glShaderSource(shader, 4, parts, nullptr);
    glCompileShader(shader);
    FailUnlessMade(shader, GL_COMPILE_STATUS, glGetShaderiv, glGetShaderInfoLog);
    return shader;
}

struct Program {
    GLuint Id = 0;
    GLint Eye = -1, EyeAt = -1, Detail = -1, FirstLayers = -1;

    // 'detail' is what decides about the level of a page.
    Program(const char* vertex, const char* pixel, const char* detail = "", int arrays = 1) {
        // Compiling needs a current context, so no Program may be made before State::Open has
        // succeeded.
        const GLuint parts[] = {Shader(GL_VERTEX_SHADER, vertex, arrays), Shader(GL_FRAGMENT_SHADER, pixel, arrays)};
        Id = glCreateProgram();
        for (const GLuint part : parts) {
            glAttachShader(Id, part);
            // An attached shader is only marked for deletion and goes away together with the
            // program.
            glDeleteShader(part);
        }
        glLinkProgram(Id);
        FailUnlessMade(Id, GL_LINK_STATUS, glGetProgramiv, glGetProgramInfoLog);
        // A uniform that the program lacks gets location -1, which the glUniform calls silently
        // ignore. So the screen programs can share this constructor.
        Eye = glGetUniformLocation(Id, "eye");
        EyeAt = glGetUniformLocation(Id, "eyeAt");
        Detail = glGetUniformLocation(Id, detail);
        FirstLayers = glGetUniformLocation(Id, "firstLayers");
        constexpr GLint Unit = TextureArrays::FirstUnit,
                        Units[TextureArrays::MostPerBatch] = {Unit, Unit + 1, Unit + 2, Unit + 3};
        glUseProgram(Id);
        // Sampler units are stored in the program in use, so setting them once is enough: pages[i]
        // reads unit FirstUnit + i.
        glUniform1iv(glGetUniformLocation(Id, "pages"), arrays, Units);
    }
    ~Program() { glDeleteProgram(Id); }
    Program(const Program&) = delete;
    Program& operator=(const Program&) = delete;
};

// A program that draws quads, in one variant for each number of texture arrays. Each is compiled on first use.
class QuadProgram {
public:
    QuadProgram(const char* vertex, const char* pixel, const char* detail)
        : vertex(vertex), pixel(pixel), detail(detail) {
        // Compiling the simplest variant at once lets a broken shader fail in Renderer::Open
        // instead of during play.
        For(1);
    }

    // 'arrays' runs from 1 to MostPerBatch. The reference stays valid as long as this object,
    // since a variant is never replaced.
    const Program& For(int arrays) {
        std::optional<Program>& variant = variants[arrays - 1];
        if (!variant) variant.emplace(vertex, pixel, detail, arrays);
        return *variant;
    }

private:
    const char *vertex, *pixel, *detail;
    std::optional<Program> variants[TextureArrays::MostPerBatch];
};

// How quads are drawn.
struct Pass {
    QuadProgram& Shaders;
    Affine Eye;
    // Goes to the uniform that the QuadProgram named as its detail: sharpness for sprites and
    // masks, groundLevel for the ground, bias for the canvas.
    float Detail = 0;
};

// Where a frame is drawn that no window shows.
struct Target {
    GLuint Frame = 0, Color = 0, Stencil = 0;
    PixelSize Size;

    // Leaves its framebuffer bound.
    explicit Target(PixelSize size) : Size(size) {
        glGenFramebuffers(1, &Frame);
        glBindFramebuffer(GL_FRAMEBUFFER, Frame);
        glGenTextures(1, &Color);
        glBindTexture(GL_TEXTURE_2D, Color);
        glTexStorage2D(GL_TEXTURE_2D, 1, GL_RGBA8, size.Width, size.Height);
        glTexParameteri(GL_TEXTURE_2D, GL_TEXTURE_MIN_FILTER, GL_LINEAR);
        glTexParameteri(GL_TEXTURE_2D, GL_TEXTURE_WRAP_S, GL_CLAMP_TO_EDGE);
        glTexParameteri(GL_TEXTURE_2D, GL_TEXTURE_WRAP_T, GL_CLAMP_TO_EDGE);
        glFramebufferTexture2D(GL_FRAMEBUFFER, GL_COLOR_ATTACHMENT0, GL_TEXTURE_2D, Color, 0);
        glGenRenderbuffers(1, &Stencil);
        glBindRenderbuffer(GL_RENDERBUFFER, Stencil);
        glRenderbufferStorage(GL_RENDERBUFFER, GL_DEPTH24_STENCIL8, size.Width, size.Height);
        // The 8 stencil bits hold the sprite masks.
        glFramebufferRenderbuffer(GL_FRAMEBUFFER, GL_DEPTH_STENCIL_ATTACHMENT, GL_RENDERBUFFER, Stencil);
        if (glCheckFramebufferStatus(GL_FRAMEBUFFER) != GL_FRAMEBUFFER_COMPLETE) {
            Fail("no picture of {} x {} pixels can be drawn", size.Width, size.Height);
        }
    }
    ~Target() {
        glDeleteFramebuffers(1, &Frame);
        glDeleteTextures(1, &Color);
        glDeleteRenderbuffers(1, &Stencil);
    }
    Target(const Target&) = delete;
    Target& operator=(const Target&) = delete;
};

// A copy of the frame for post-processing to read. It has its own texture unit, because a program with two texture
// types on one unit silently draws nothing.
class FrameCopy {
public:
    ~FrameCopy() { glDeleteTextures(1, &texture); }

    // Copies the lower left 'wanted' pixels of the bound framebuffer and leaves the copy bound to
    // unit 1, where the post-processing programs read it.
    void Take(PixelSize wanted) {
        glActiveTexture(GL_TEXTURE1);
        if (size != wanted) {
            // Storage made by glTexStorage2D cannot be resized, so another size needs a new
            // texture. Deleting texture 0 does nothing.
            glDeleteTextures(1, &texture);
            glGenTextures(1, &texture);
            glBindTexture(GL_TEXTURE_2D, texture);
            glTexStorage2D(GL_TEXTURE_2D, 1, GL_RGB8, wanted.Width, wanted.Height);
            glTexParameteri(GL_TEXTURE_2D, GL_TEXTURE_MIN_FILTER, GL_LINEAR);
            glTexParameteri(GL_TEXTURE_2D, GL_TEXTURE_WRAP_S, GL_CLAMP_TO_EDGE);
            glTexParameteri(GL_TEXTURE_2D, GL_TEXTURE_WRAP_T, GL_CLAMP_TO_EDGE);
            size = wanted;
        }
        glBindTexture(GL_TEXTURE_2D, texture);
        glCopyTexSubImage2D(GL_TEXTURE_2D, 0, 0, 0, 0, 0, size.Width, size.Height);
        // Target binds its texture without choosing a unit, so unit 0 is made active again.
        glActiveTexture(GL_TEXTURE0);
    }

private:
    GLuint texture = 0;
    PixelSize size;
};

// Two triangles for each quad; the same for all.
class QuadIndices {
public:
    // Grows at least twofold, so that slowly rising counts do not rebuild the buffer each time:
    // with 100 held, asking for 120 makes 200. Quad 1 gets the indices 4 5 6 and 4 6 7.
    void Hold(std::size_t quads) {
        if (quads <= held) return;
        held = std::max(quads, held * 2);
        std::vector<std::uint32_t> indices;
        indices.reserve(held * 6);
        for (std::uint32_t i = 0; i < held * 4; i += 4)
            indices.insert(indices.end(), {i, i + 1, i + 2, i, i + 2, i + 3});
        glBufferData(GL_ELEMENT_ARRAY_BUFFER, static_cast<GLsizeiptr>(indices.size() * 4), indices.data(),
                     GL_STATIC_DRAW);
    }

private:
    std::size_t held = 0;
};

// The eye maps one unit along x to (A, B) in a clip space 2 wide and high, hence the half. With 20
// units across 1000 pixels, A is 0.1 and the result 50. The hypotenuse keeps it right for a turned
// eye; the y axis is taken to have the same scale.
float PixelsPerUnit(const Affine& eye, PixelSize size) {
    return std::hypot(eye.A * static_cast<float>(size.Width), eye.B * static_cast<float>(size.Height)) / 2;
}

// Picks the mipmap level, switching to the next one at two texels per screen pixel. That is half a level sharper than
// usual, and the switch is not visible.
float LevelFor(float density, float pixelsPerUnit) { return std::floor(std::log2(density / pixelsPerUnit) + 0.01f); }

// The canvas picks mipmap levels per pixel, since its pictures appear at all sizes. The bias puts nine-slice pictures,
// which have two texels per unit, exactly on one level. Between two levels, adjacent slices would choose differently
// and show a seam.
float CanvasBias(float pixelsPerUnit) {
    constexpr float Density = 2;
    // At 1.5 pixels per unit, the GPU finds level log2(2 / 1.5) = 0.415 for such a picture; the
    // bias of -0.415 brings it to exactly 0.
    return LevelFor(Density, pixelsPerUnit) - std::log2(Density / pixelsPerUnit);
}

}  // namespace

struct Renderer::State {
    SDL_Window* Window = nullptr;
    SDL_GLContext Context = nullptr;
    Pages* From = nullptr;
    bool Started = false, Shown = false;

    // Apart from State itself, because the members compile their shaders on construction and so
    // need the context.
    struct Programs {
        QuadProgram Sprite{programs::SpriteVertex, programs::SpritePixel, "sharpness"};
        QuadProgram Ground{programs::SpriteVertex, programs::GroundPixel, "groundLevel"};
        QuadProgram Mask{programs::SpriteVertex, programs::MaskPixel, "sharpness"};
        QuadProgram Canvas{programs::CanvasVertex, programs::CanvasPixel, "bias"};
        Program Daylight{programs::ScreenVertex, programs::DaylightPixel};
        Program Grade{programs::ScreenVertex, programs::GradePixel};
        Program Shade{programs::ScreenVertex, programs::ShadePixel};
        Program Blur{programs::ScreenVertex, programs::BlurPixel};
    };
    std::unique_ptr<Programs> Use;
    std::unique_ptr<Target> Picture;
    // Before holds the full frame for Grade and Blur, Small the half-finished blur.
    std::unique_ptr<FrameCopy> Before, Small;

    std::optional<TextureArrays> Textures;

    GLuint Vertices = 0, Indices = 0, Layout = 0;
    QuadIndices Quads;

    // The current frame's size in pixels, set by State::Begin.
    PixelSize Size;
    bool ToWindow = false;
    // Calls counts the running frame; End copies it to CallsBefore, which DrawCalls reports.
    int Calls = 0, CallsBefore = 0;

    ~State() {
        // The pages hold a pointer to Textures, so they must let go before it is destroyed.
        if (From) From->Connect(nullptr);
        // The GL objects must go while their context exists. Left to the members' own destructors,
        // they would be deleted after it.
        if (Context) {
            Picture.reset();
            Before.reset();
            Small.reset();
            // A program still in use would only be marked for deletion.
            glUseProgram(0);
            Use.reset();
            Textures.reset();
            glDeleteBuffers(1, &Vertices);
            glDeleteBuffers(1, &Indices);
            glDeleteVertexArrays(1, &Layout);
            SDL_GL_DeleteContext(Context);
        }
        if (Window) SDL_DestroyWindow(Window);
        if (Started) SDL_QuitSubSystem(SDL_INIT_VIDEO);
    }

    bool Open(const Options& options);
    void Begin(PixelSize size, const Color& background);
    void Upload(std::span<const Quad> quads);
    void Draw(const Pass& pass, std::span<const Quad> uploaded, std::size_t first = 0);
    void DrawBatch(const Pass& pass, const TextureArrays::Batch& batch, std::size_t first);
    void CoverScreen(bool blends);
};

// On false, SDL_GetError has the reason, and the destructor releases whatever was already made.
bool Renderer::State::Open(const Options& options) {
    // If nobody reads SDL's events, SDL must not intercept Ctrl+C.
    const char* driver = SDL_getenv("SDL_VIDEODRIVER");
    const bool isSeen = options.Window && std::string_view(driver ? driver : "") != "offscreen";
    SDL_SetHint(SDL_HINT_NO_SIGNAL_HANDLERS, isSeen ? "0" : "1");
    // The override outranks an SDL_VIDEODRIVER from the environment. It is reset after the start,
    // so that it does not affect a later one.
    if (!options.Window) SDL_SetHintWithPriority(SDL_HINT_VIDEODRIVER, "offscreen", SDL_HINT_OVERRIDE);
    Started = SDL_InitSubSystem(SDL_INIT_VIDEO) == 0;
    if (!options.Window) SDL_ResetHint(SDL_HINT_VIDEODRIVER);
    if (!Started) return false;
    // SDL reads these attributes when it creates the window and context, so they must be set
    // before. The stencil is for drawing straight to the window, as Target brings its own.
    SDL_GL_SetAttribute(SDL_GL_CONTEXT_PROFILE_MASK, SDL_GL_CONTEXT_PROFILE_ES);
    SDL_GL_SetAttribute(SDL_GL_CONTEXT_MAJOR_VERSION, 3);
    SDL_GL_SetAttribute(SDL_GL_CONTEXT_MINOR_VERSION, 0);
    SDL_GL_SetAttribute(SDL_GL_STENCIL_SIZE, 8);
    const Uint32 flags =
        SDL_WINDOW_OPENGL | SDL_WINDOW_HIDDEN | (options.Window ? SDL_WINDOW_RESIZABLE | SDL_WINDOW_ALLOW_HIGHDPI : 0);
    // SDL creates a context only for a window, so a hidden one is needed even for off-screen
    // drawing.
    Window = SDL_CreateWindow(options.Title.c_str(), SDL_WINDOWPOS_CENTERED, SDL_WINDOWPOS_CENTERED, 16, 16, flags);
    if (!Window) return false;
    Context = SDL_GL_CreateContext(Window);
    if (!Context) return false;
    SDL_GL_SetSwapInterval(options.Window ? 1 : 0);
    // Without a display, SDL may give a window that nobody sees.
    Shown = options.Window && std::string_view(SDL_GetCurrentVideoDriver()) != "offscreen";
    return true;
}

// Overwrites the previous upload, whose draws must have been issued by then. Replacing the whole
// buffer lets the driver hand out new memory instead of waiting for the GPU.
void Renderer::State::Upload(std::span<const Quad> quads) {
    glBufferData(GL_ARRAY_BUFFER, static_cast<GLsizeiptr>(quads.size_bytes()), quads.data(), GL_STREAM_DRAW);
    Quads.Hold(quads.size());
}

// Draws the quads from 'first' on. That is one call, unless they lie in more texture arrays than a call can sample.
void Renderer::State::Draw(const Pass& pass, std::span<const Quad> uploaded, std::size_t first) {
    while (first < uploaded.size()) {
        const TextureArrays::Batch batch = Textures->Bind(uploaded.subspan(first));
        DrawBatch(pass, batch, first);
        first += batch.Quads;
    }
}

void Renderer::State::DrawBatch(const Pass& pass, const TextureArrays::Batch& batch, std::size_t first) {
    // There is no variant for zero arrays, so a batch without any uses the one for a single array.
    const Program& program = pass.Shaders.For(std::max(batch.Arrays, 1));
    glUseProgram(program.Id);
    glUniform4f(program.Eye, pass.Eye.A, pass.Eye.B, pass.Eye.C, pass.Eye.D);
    glUniform2f(program.EyeAt, pass.Eye.X, pass.Eye.Y);
    glUniform1f(program.Detail, pass.Detail);
    glUniform4fv(program.FirstLayers, 1, batch.FirstLayers.data());
    const std::size_t offset = first * 6 * sizeof(std::uint32_t);
    glDrawElements(GL_TRIANGLES, static_cast<GLsizei>(batch.Quads * 6), GL_UNSIGNED_INT,
                   reinterpret_cast<const void*>(offset));
    ++Calls;
}

// ScreenVertex derives the corners (-1, -1), (3, -1) and (-1, 3) from the vertex number, so one
// triangle covers the whole viewport. Without blending, the frame is overwritten.
void Renderer::State::CoverScreen(bool blends) {
    (blends ? glEnable : glDisable)(GL_BLEND);
    glDrawArrays(GL_TRIANGLES, 0, 3);
    ++Calls;
}

Renderer::Renderer(std::unique_ptr<State> state) : state(std::move(state)) {}
Renderer::~Renderer() = default;

// Returns null, after logging the reason, if SDL or a shader fails.
std::unique_ptr<Renderer> Renderer::Open(const Options& options, Pages& pages) {
    const DriverMemory notOurs;
    auto state = std::make_unique<State>();
    try {
        if (!state->Open(options)) Fail("{}", SDL_GetError());
        state->Use = std::make_unique<State::Programs>();
    } catch (const std::exception& error) {
        logger.Error("no usable graphics (OpenGL ES 3): {}", error.what());
        return nullptr;
    }
    State& s = *state;
    s.Textures.emplace();

    glGenVertexArrays(1, &s.Layout);
    // This vertex array stays bound from here on. It records the index buffer and the attributes,
    // so it must be bound before them.
    glBindVertexArray(s.Layout);
    glGenBuffers(1, &s.Vertices);
    glGenBuffers(1, &s.Indices);
    glBindBuffer(GL_ARRAY_BUFFER, s.Vertices);
    glBindBuffer(GL_ELEMENT_ARRAY_BUFFER, s.Indices);
    const auto part = [](GLuint index, GLint size, GLenum type, GLboolean toOne, std::size_t offset) {
        glEnableVertexAttribArray(index);
        glVertexAttribPointer(index, size, type, toOne, sizeof(Vertex), reinterpret_cast<const void*>(offset));
    };
    // The indices are the locations in VertexInput. U and V arrive as plain numbers, which the
    // shader divides by 32768, that is 1024 pixels of 32 steps.
    part(0, 2, GL_FLOAT, GL_FALSE, offsetof(Vertex, Place));
    part(1, 2, GL_UNSIGNED_SHORT, GL_FALSE, offsetof(Vertex, U));
    // Reads Layer, First, Second and Shading as one vector, so these four must stay adjacent and
    // in this order in Vertex.
    part(2, 4, GL_UNSIGNED_BYTE, GL_FALSE, offsetof(Vertex, Layer));
    // Normalised, so that 255 arrives as 1.
    part(3, 4, GL_UNSIGNED_BYTE, GL_TRUE, offsetof(Vertex, Tint));
    // Colours already contain their alpha, so they are added as they are to the frame, scaled by 1
    // - alpha.
    glBlendFunc(GL_ONE, GL_ONE_MINUS_SRC_ALPHA);
    glPixelStorei(GL_UNPACK_ALIGNMENT, 4);

    s.Before = std::make_unique<FrameCopy>();
    s.Small = std::make_unique<FrameCopy>();
    s.From = &pages;
    // Moving the pointer does not move the State, so 's' and the address of its Textures remain
    // valid.
    std::unique_ptr<Renderer> renderer{new Renderer(std::move(state))};
    pages.Connect(&*s.Textures);
    renderer->WarmUp();
    return renderer;
}

SDL_Window* Renderer::Window() const { return state->Shown ? state->Window : nullptr; }

// In pixels, which can outnumber the window's own units on a high-density display.
PixelSize Renderer::WindowSize() const {
    PixelSize size;
    SDL_GL_GetDrawableSize(state->Window, &size.Width, &size.Height);
    return size;
}

// The driver compiles a program at its first draw. Trigger that now to avoid a stall during play.
void Renderer::WarmUp() {
    // All corners coincide, so the quad covers no pixel, yet its draw still makes the driver
    // compile.
    const Quad speck{};
    const Affine eye = Eye({{0, 0}, {1, 1}});
    Begin({16, 16}, {});
    DrawGround({&speck, 1}, eye);
    DrawCanvas({&speck, 1}, eye);
    DrawDaylight({});
    // The two grades take the two paths of Grade: changed saturation needs the copy of the frame,
    // mere darkening does not.
    Grade({.Saturation = 0});
    Grade({.Brightness = 0.5f});
    Blur(1);
    state->Upload({&speck, 1});
    state->Draw({state->Use->Mask, eye}, {&speck, 1});
    for (QuadProgram* program : {&state->Use->Sprite, &state->Use->Canvas}) {
        glEnable(GL_BLEND);
        // Calling DrawBatch directly chooses the variant regardless of the textures bound. It
        // draws the speck uploaded for the mask.
        for (const int arrays : {1, 2}) state->DrawBatch({*program, eye}, {.Quads = 1, .Arrays = arrays}, 0);
    }
    End();
}

void Renderer::Begin(PixelSize size, const Color& background) {
    State& s = *state;
    if (!s.Picture || s.Picture->Size != size) {
        // Frees the old picture first, so that two never occupy memory at once.
        s.Picture.reset();
        s.Picture = std::make_unique<Target>(size);
    }
    glBindFramebuffer(GL_FRAMEBUFFER, s.Picture->Frame);
    s.ToWindow = false;
    s.Begin(size, background);
}

void Renderer::BeginWindow(const Color& background) {
    glBindFramebuffer(GL_FRAMEBUFFER, 0);
    state->ToWindow = true;
    state->Begin(WindowSize(), background);
}

void Renderer::State::Begin(PixelSize size, const Color& background) {
    Size = size;
    Calls = 0;
    glViewport(0, 0, size.Width, size.Height);
    // The frame starts opaque, whatever alpha the background has.
    glClearColor(background.R, background.G, background.B, 1);
    glClear(GL_COLOR_BUFFER_BIT | GL_STENCIL_BUFFER_BIT);
}

void Renderer::DrawGround(std::span<const Quad> quads, const Affine& eye) {
    if (quads.empty()) return;
    // All pieces use one mipmap level, or seams would show between them.
    const Vertex &left = quads[0].Corners[0], &right = quads[0].Corners[1];
    const float length = Distance(left.Place, right.Place);
    // U counts 1/32 pixels: a step of 3200 over 10 units is 10 texels per unit. An edge without
    // length, as in WarmUp, counts as 1 to avoid dividing by 0.
    const float density = length > 0 ? static_cast<float>(std::abs(right.U - left.U)) / UvSteps / length : 1;
    const float level = LevelFor(density, PixelsPerUnit(eye, state->Size));

    glDisable(GL_BLEND);
    state->Upload(quads);
    // The ground shader uses the level as it is, so it is clamped to the existing ones here.
    state->Draw({state->Use->Ground, eye, std::clamp(level, 0.0f, PageLevels - 1.0f)}, quads);
}

// Draws the layers from 'first' to 'last', both included. Through yields the end of a layer in the
// list of quads: if three layers end at 10, 25 and 40, drawing just the second takes quads 10 to
// 24.
void Renderer::DrawSprites(const VisibleSprites& sprites, const Affine& eye, SortingLayer first, SortingLayer last) {
    const int before = DepthOf(first) - 1;
    const std::uint32_t from = before < 0 ? 0 : sprites.Through(SortingLayerOrder[before]), to = sprites.Through(last);
    if (from >= to) return;
    State& s = *state;
    // The vertex shader subtracts this from the density byte / 16 and rounds down, the same rule
    // as in LevelFor if the byte holds 16 times the density's logarithm.
    const float sharpness = std::log2(PixelsPerUnit(eye, s.Size)) - 0.01f;
    glEnable(GL_BLEND);

    const auto runs = sprites.Runs();
    const bool masked =
        std::any_of(runs.begin(), runs.end(), [](const auto& run) { return run.Masking != Masking::None; });
    // Masks write 1 into the stencil wherever their alpha reaches 0.5. Their colour is 0, which
    // leaves the frame unchanged only because blending is on. The clearing removes masks of an
    // earlier call in the same frame.
    if (masked) {
        glClear(GL_STENCIL_BUFFER_BIT);
        glEnable(GL_STENCIL_TEST);
        glStencilFunc(GL_ALWAYS, 1, 0xFF);
        glStencilOp(GL_KEEP, GL_KEEP, GL_REPLACE);
        s.Upload(sprites.Masks());
        s.Draw({s.Use->Mask, eye, sharpness}, sprites.Masks());
        // From here on, drawing tests the stencil without changing it.
        glStencilOp(GL_KEEP, GL_KEEP, GL_KEEP);
        glDisable(GL_STENCIL_TEST);
    }

    // Replaces the masks in the vertex buffer, so they had to be drawn before.
    s.Upload(sprites.Quads());
    for (const VisibleSprites::Run& run : runs) {
        // Restricts the run to the wanted layers: a run of quads 8 to 29 within 10 to 24 draws
        // only the latter.
        const std::uint32_t begin = std::max(run.First, from), end = std::min(run.First + run.Count, to);
        if (begin >= end) continue;
        if (run.Masking == Masking::None)
            glDisable(GL_STENCIL_TEST);
        else
            glEnable(GL_STENCIL_TEST), glStencilFunc(run.Masking == Masking::Inside ? GL_EQUAL : GL_NOTEQUAL, 1, 0xFF);
        s.Draw({s.Use->Sprite, eye, sharpness}, sprites.Quads().first(end), begin);
    }
    glDisable(GL_STENCIL_TEST);
}

void Renderer::DrawLights(const VisibleSprites& sprites, const Affine& eye) {
    // Adds light times frame to the frame: 0.4 under a light of 0.5 becomes 0.6, and black stays
    // black. The frame's alpha is kept.
    glBlendFuncSeparate(GL_DST_COLOR, GL_ONE, GL_ZERO, GL_ONE);
    DrawSprites(sprites, eye, SortingLayer::Lights, SortingLayer::Lights);
    glBlendFunc(GL_ONE, GL_ONE_MINUS_SRC_ALPHA);
}

// Centre is a fraction of the screen from its upper left corner. The shader divides by the gaps
// between neighbouring stops, so their positions must ascend, and it premultiplies the colours
// itself.
void Renderer::DrawDaylight(const Daylight& light) {
    const GLuint program = state->Use->Daylight.Id;
    const auto at = [&](const char* name) { return glGetUniformLocation(program, name); };
    const auto& stops = light.Stops;
    glUseProgram(program);
    glUniform4f(at("shape"), light.Centre.X, light.Centre.Y, 1 / light.Radius, 0);
    glUniform3f(at("stops"), stops[0].Position, stops[1].Position, stops[2].Position);
    const char* names[] = {"first", "second", "third"};
    for (int i = 0; i < 3; ++i) {
        const Color& c = stops[i].Color;
        glUniform4f(at(names[i]), c.R, c.G, c.B, c.A);
    }
    state->CoverScreen(true);
}

void Renderer::Grade(const ColorGrade& grade) {
    if (grade == ColorGrade{}) return;
    // The night is such a grade. It needs no copy of the frame.
    if (grade.Saturation == 1 && grade.Contrast == 1 && grade.Brightness <= 1) {
        const GLuint shade = state->Use->Shade.Id;
        const float bright = grade.Brightness;
        glUseProgram(shade);
        glUniform4f(glGetUniformLocation(shade, "shade"), grade.Filter.R * bright, grade.Filter.G * bright,
                    grade.Filter.B * bright, grade.Vignette);
        // The result is the frame times the factor: brightness 0.5 with a red filter of 0.8 leaves
        // 0.4 of the red.
        glBlendFunc(GL_DST_COLOR, GL_ZERO);
        state->CoverScreen(true);
        glBlendFunc(GL_ONE, GL_ONE_MINUS_SRC_ALPHA);
        return;
    }
    const GLuint program = state->Use->Grade.Id;
    const auto at = [&](const char* name) { return glGetUniformLocation(program, name); };
    // A shader must not read the texture it draws into, so the frame is copied first.
    state->Before->Take(state->Size);
    glUseProgram(program);
    glUniform1i(at("frame"), 1);
    glUniform4f(at("values"), grade.Saturation, grade.Contrast, grade.Brightness, grade.Vignette);
    glUniform3f(at("tone"), grade.Filter.R, grade.Filter.G, grade.Filter.B);
    state->CoverScreen(false);
}

// Blurs horizontally into a downscaled corner of the frame, then vertically from there. A blur needs no full
// resolution.
void Renderer::Blur(float strength) {
    if (strength <= 0) return;
    State& s = *state;
    const GLuint program = s.Use->Blur.Id;
    const auto at = [&](const char* name) { return glGetUniformLocation(program, name); };
    // 'strength' is the standard deviation in pixels on a frame 1080 wide; the shader steps by
    // half of it. Strength 8 at a width of 2160 gives a reach of 8, and the intermediate picture
    // then has a quarter of the width and height.
    const float reach = strength * static_cast<float>(s.Size.Width) / 1080 / 2;
    const int smaller = std::clamp(static_cast<int>(reach), 1, 4);
    const PixelSize small{std::max(1, s.Size.Width / smaller), std::max(1, s.Size.Height / smaller)};

    s.Before->Take(s.Size);
    glUseProgram(program);
    glUniform1i(at("frame"), 1);
    glUniform2f(at("reach"), reach / static_cast<float>(s.Size.Width), 0);
    // The small viewport confines the first pass to the lower left corner, from which Small then
    // copies it.
    glViewport(0, 0, small.Width, small.Height);
    s.CoverScreen(false);
    // Take also binds Small to unit 1, so the second pass reads it without a change to 'frame'.
    s.Small->Take(small);
    // Reach is a fraction of the picture, so the full height applies although the source is
    // smaller.
    glUniform2f(at("reach"), 0, reach / static_cast<float>(s.Size.Height));
    glViewport(0, 0, s.Size.Width, s.Size.Height);
    s.CoverScreen(false);
}

void Renderer::DrawCanvas(std::span<const Quad> quads, const Affine& eye) {
    if (quads.empty()) return;
    glEnable(GL_BLEND);
    state->Upload(quads);
    state->Draw({state->Use->Canvas, eye, CanvasBias(PixelsPerUnit(eye, state->Size))}, quads);
}

void Renderer::End() {
    state->CallsBefore = state->Calls;
#ifndef NDEBUG
    // Reading the error also clears it, so it is not reported again for the next frame.
    if (const GLenum error = glGetError()) logger.Error("drawing failed with OpenGL error {:#x}", error);
#endif
    if (state->ToWindow) SDL_GL_SwapWindow(state->Window);
}

int Renderer::DrawCalls() const { return state->CallsBefore; }

// Reads the framebuffer that is bound, which is that of the frame begun last.
Image Renderer::Read() {
    const auto [width, height] = state->Size;
    Image image{width, height,
                std::vector<std::uint8_t>(static_cast<std::size_t>(width) * static_cast<std::size_t>(height) * 4)};
    glReadPixels(0, 0, width, height, GL_RGBA, GL_UNSIGNED_BYTE, image.Pixels.data());
    const std::size_t row = static_cast<std::size_t>(width) * 4;
    std::uint8_t *top = image.Pixels.data(), *bottom = top + row * static_cast<std::size_t>(height - 1);
    // OpenGL delivers the lowest row first. Rows are swapped from the outside inwards; the middle
    // one of an odd number stays.
    for (; top < bottom; top += row, bottom -= row) std::swap_ranges(top, top + row, bottom);
    return image;
}

bool Renderer::SavePicture(const std::filesystem::path& file) { return ::SavePicture(Read(), file); }

// Maps the rectangle to clip space from -1 to 1, so it must not be empty. For x from 0 to 20 the
// scale is 0.1 and the offset -1, which takes 20 to 1.
Affine Eye(const Rect& seen) {
    const Vec2 scale{2 / seen.Width(), 2 / seen.Height()};
    return {scale.X, 0, 0, scale.Y, -seen.Centre().X * scale.X, -seen.Centre().Y * scale.Y};
}

// Row 0 is the top one in pictures from Read. Pixel (2, 1) of a picture 10 wide starts at byte 48.
Color Image::At(int x, int y) const {
    if (x < 0 || y < 0 || x >= Width || y >= Height)
        Fail<OutOfRange>("no pixel {}, {} in a picture of {} x {}", x, y, Width, Height);
    const std::uint8_t* p =
        &Pixels[(static_cast<std::size_t>(y) * static_cast<std::size_t>(Width) + static_cast<std::size_t>(x)) * 4];
    return Color{static_cast<float>(p[0]), static_cast<float>(p[1]), static_cast<float>(p[2]),
                 static_cast<float>(p[3])} *
           (1 / 255.0f);
}

bool SavePicture(const Image& image, const std::filesystem::path& file) {
    png_image png{};
    png.version = PNG_IMAGE_VERSION;
    png.width = static_cast<png_uint_32>(image.Width);
    png.height = static_cast<png_uint_32>(image.Height);
    png.format = PNG_FORMAT_RGBA;
    // Trades file size for faster compression.
    png.flags = PNG_IMAGE_FLAG_FAST;
    // The zeros mean no conversion to 8 bits and rows without gaps between them.
    if (png_image_write_to_file(&png, file.c_str(), 0, image.Pixels.data(), 0, nullptr)) return true;
    logger.Error("{} cannot be written: {}", file.string(), png.message);
    return false;
}
