/*
 * Simulates particles and turns them into quads. Play and Emit only count particles in `waiting`;
 * Step moves and ages the live ones, then spawns those that wait, and AddTo draws the result
 * without changing it. An effect that follows its object keeps its particles in local space until
 * AddTo transforms them, while the others are moved to world space when they spawn.
 */
#include "engine/scene/particles.h"

#include <cmath>

#include "base/core/the.h"
#include "base/math/random.h"
#include "engine/draw/picture.h"

namespace {

float Any(Span span) { return The<RandomServices>().Looks.Float(span.Least, span.Most); }

// Transforms a direction: applies rotation and scale, but not translation.
Vec2 Turned(const Affine& at, Vec2 way) { return at * way - Vec2{at.X, at.Y}; }

}  // namespace

Particles::Particles(ParticleEffect given) : effect(std::move(given)) {
    for (const std::string& name : effect.Pictures) pictures.push_back(The<Pictures>().Find(name));
}

void Particles::Play() {
    isPlaying = true;
    // Dropping the fraction in `due` makes each run start alike. `waiting` stays, so the burst
    // adds to what Emit has already asked for.
    time = due = 0;
    Emit(effect.Burst);
}

void Particles::Stop() { isPlaying = false; }

void Particles::Emit(int count) { waiting += count; }

Particles::Particle Particles::Spawn(const Affine& at) const {
    RandomService& random = The<RandomServices>().Looks;
    Vec2 place;
    if (effect.From == ParticleEffect::Shape::Circle) place = random.PointInCircle() * effect.Room * 0.5f;
    if (effect.From == ParticleEffect::Shape::Box) place = random.Point(effect.Room * -0.5f, effect.Room * 0.5f);
    Vec2 speed = Heading(Any(effect.Direction)) * (Any(effect.Speed) * SpeedFactor);
    // Converted once, here: the object's later moves no longer affect these particles.
    if (!effect.Follows) {
        place = at * place;
        speed = Turned(at, speed);
    }

    const Gradient& colors = Colors ? *Colors : effect.Colors;
    return {.Place = place,
            .Speed = speed,
            .Life = Any(effect.Life),
            .Size = Any(effect.Size),
            .Turn = Any(effect.Turn),
            .Spin = Any(effect.Spin),
            .Tint = colors.Keys.empty() ? Color{} : colors(random.Float()),
            .Picture = pictures.empty() ? The<Pictures>().White() : random.Element(pictures)};
}

void Particles::Step(float seconds, const Affine& at) {
    seconds *= TimeFactor;
    // The clamp keeps strong drag from reversing the motion: a Brake of 4 over half a second would
    // give a factor of -1.
    const float kept = std::max(0.0f, 1 - effect.Brake * seconds);
    const Vec2 pull = (effect.Follows ? effect.Pull : Turned(at, effect.Pull)) * seconds;
    for (Particle& particle : flying) {
        particle.Age += seconds;
        particle.Speed = particle.Speed * kept + pull;
        particle.Place += particle.Speed * seconds;
        particle.Turn += particle.Spin * seconds;
    }
    std::erase_if(flying, [](const Particle& particle) { return particle.Age >= particle.Life; });

    if (isPlaying) {
        time += seconds;
        if (effect.Seconds > 0 && time >= effect.Seconds) isPlaying = false;
        // Fractions carry over between steps. A Rate of 25 with steps of 0.1 s gives 2.5, so 2 are
        // emitted and 0.5 stays; the next step reaches 3 and emits 3.
        if (Emits) due += effect.Rate * RateFactor * seconds;
        const float whole = std::floor(due);
        due -= whole;
        waiting += static_cast<int>(whole);
    }
    // Spawning after the movement lets new particles start at age 0. Those beyond Most are
    // dropped, not postponed.
    for (; waiting > 0 && Count() < effect.Most; --waiting) flying.push_back(Spawn(at));
    waiting = 0;
}

void Particles::AddTo(std::vector<Quad>& quads, const Affine& at, const Rect* seen) const {
    for (const Particle& particle : flying) {
        const float age = particle.Age / particle.Life;
        const float size = particle.Size * (effect.SizeOverLife.Keys.empty() ? 1 : effect.SizeOverLife(age));
        const Vec2 own = particle.Picture->WidgetSize();
        // Half the sum of the sides is never less than half the diagonal and needs no square root.
        // A size of 2 with a 100 x 50 picture gives 1.5, where the exact value is about 1.12.
        const float halfDiagonalAtMost = size * (1 + own.Y / own.X) / 2;
        if (seen && !effect.Follows && !seen->Grown(halfDiagonalAtMost).Contains(particle.Place)) continue;

        Color color = particle.Tint;
        if (!effect.ColorOverLife.Keys.empty()) color = color * effect.ColorOverLife(age);
        if (size <= 0 || color.A <= 0) continue;

        Tint tint = color;
        // Comes after the alpha test above, which would otherwise skip every glowing particle.
        if (effect.Glows) tint.A = 0;
        const std::size_t first = quads.size();
        AddPicture(quads, *particle.Picture, Rect::Around({}, {size, size * own.Y / own.X}), tint);
        const Affine placed = Affine::Placed(particle.Place, particle.Turn);
        Place(std::span(quads).subspan(first), effect.Follows ? at * placed : placed);
    }
}
