// Sprites beside the bare loop that writes the same bytes. The first number is how many there are; about a third is
// seen.
#include "engine/draw/sprites.h"

#include <benchmark/benchmark.h>

#include <algorithm>
#include <random>

#include "engine/draw/picture.h"

namespace {

// One quad of 0.6 by 0.6 world units with the pivot in the middle of its lower edge, so a sprite's
// placement is the height of that edge.
const Picture Box = [] {
    Picture p;
    p.Size = {60, 60};
    p.Pivot = {30, 0};
    return p;
}();

// A map three screens high, seen at its lower end.
struct Scene {
    // The fixed seed gives the same places each time, so the bare loops work on the same sprites.
    explicit Scene(std::int64_t count) {
        std::mt19937 random(1);
        std::uniform_real_distribution<float> x(0, 10.8f), y(0, 57.6f);
        for (std::int64_t i = 0; i < count; ++i) {
            const Vec2 at{x(random), y(random)};
            // What stands lower on the map lies in front. Depths from -57.6 to 0 are well inside
            // the range of the sort key.
            Ids.push_back(List.Add({.Picture = &Box, .Placement = Affine::Placed(at), .Depth = -at.Y}));
        }
    }
    // Back and forth by half a screen.
    Rect Seen(int frame) const {
        // The lower edge goes from 9.6 at frame 0 to 0 at frame 100 and back, 0.096 per frame. The
        // margin of a kept result, 1.2 here, lasts for 12 such steps.
        const float y = static_cast<float>(std::abs(frame % 200 - 100)) * 0.096f;
        return {{0, y}, {10.8f, y + 19.2f}};
    }

    SpriteList List;
    std::vector<SpriteId> Ids;
    VisibleSprites Visible;
};

void Panning(benchmark::State& state) {
    Scene scene(state.range(0));
    for (int frame = 0; auto _ : state) {
        scene.List.StartCulling();
        // No sprite changes, so Update has nothing to write, and the main work falls in frames
        // whose view leaves the kept area.
        scene.List.Cull(scene.Seen(frame++), ~0u, scene.Visible);
        benchmark::DoNotOptimize(scene.Visible.Quads().data());
    }
}

void PanningBare(benchmark::State& state) {
    Scene scene(state.range(0));
    scene.List.StartCulling();
    // Takes in the whole map once, outside the timed loop, to get the quads in draw order.
    scene.List.Cull({{-100, -100}, {100, 100}}, ~0u, scene.Visible);
    const std::vector<Quad> quads(scene.Visible.Quads().begin(), scene.Visible.Quads().end());
    std::vector<Quad> seen(quads.size());
    std::vector<char> visible(quads.size());
    for (int frame = 0; auto _ : state) {
        const Rect view = scene.Seen(frame++);
        std::size_t count = 0;
        for (std::size_t i = 0; i < quads.size(); ++i) {
            const Quad& quad = quads[i];
            // Corners 0 and 2 are Min and Max, as nothing here is turned or mirrored.
            visible[i] = Rect{quad.Corners[0].Place, quad.Corners[2].Place}.Overlaps(view);
            if (visible[i]) seen[count++] = quad;
        }
        benchmark::DoNotOptimize(seen.data());
        // Makes the copied quads count as used, so that the writes are not optimized away.
        benchmark::ClobberMemory();
    }
}

// 500 things walk about, past each other.
void Moving(benchmark::State& state) {
    Scene scene(state.range(0));
    for (int frame = 0; auto _ : state) {
        ++frame;
        // Needs at least 500 sprites. As many changes per frame fit into the 1024 that Update can
        // look back on.
        for (std::size_t i = 0; i < 500; ++i) {
            Affine place = scene.List[scene.Ids[i]].Placement;
            // The direction turns every 50 frames, so things stay near their start.
            place.Y += frame / 50 % 2 ? -0.01f : 0.01f;
            scene.List.Place(scene.Ids[i], place);
            // Keeps depth tied to height, so sprites change rank as they pass each other.
            scene.List.SetDepth(scene.Ids[i], -place.Y);
        }
        scene.List.StartCulling();
        scene.List.Cull(scene.Seen(0), ~0u, scene.Visible);
        benchmark::DoNotOptimize(scene.Visible.Quads().data());
    }
}

void MovingBare(benchmark::State& state) {
    struct Thing {
        Quad Shown;
        float Depth;
    };
    Scene scene(state.range(0));
    scene.List.StartCulling();
    scene.List.Cull({{-100, -100}, {100, 100}}, ~0u, scene.Visible);
    std::vector<Thing> things;
    // The same depth as in Scene, since corner 0 lies at the height of the pivot.
    for (const Quad& quad : scene.Visible.Quads()) things.push_back({quad, -quad.Corners[0].Place.Y});
    std::vector<Quad> seen(things.size());
    // Spreads the 500 over the list, in steps of 1, 4 and 40 for 719, 2000 and 20,000 things.
    const std::size_t step = things.size() / 500;
    for (int frame = 0; auto _ : state) {
        ++frame;
        const float by = frame / 50 % 2 ? -0.01f : 0.01f;
        for (std::size_t i = 0; i < 500; ++i) {
            Thing& thing = things[i * step];
            for (Vertex& v : thing.Shown.Corners) v.Place.Y += by;
            thing.Depth -= by;
        }
        // An insertion sort like the one in SpriteList::Sort, but it moves whole quads instead of
        // keys with slots.
        for (std::size_t i = 1; i < things.size(); ++i) {
            for (std::size_t to = i; to > 0 && things[to].Depth < things[to - 1].Depth; --to)
                std::swap(things[to], things[to - 1]);
        }
        const Rect view = scene.Seen(0);
        std::size_t count = 0;
        for (const Thing& thing : things) {
            const auto& corners = thing.Shown.Corners;
            if (Rect{corners[0].Place, corners[2].Place}.Overlaps(view)) seen[count++] = thing.Shown;
        }
        benchmark::DoNotOptimize(seen.data());
        benchmark::ClobberMemory();
    }
}

BENCHMARK(Panning)->Name("sprites/panning")->Arg(719)->Arg(2000)->Arg(20000);
BENCHMARK(PanningBare)->Name("sprites/panning, bare loop")->Arg(719)->Arg(2000)->Arg(20000);
BENCHMARK(Moving)->Name("sprites/500 moving")->Arg(719)->Arg(2000)->Arg(20000);
BENCHMARK(MovingBare)->Name("sprites/500 moving, bare loop")->Arg(719)->Arg(2000)->Arg(20000);

}  // namespace
