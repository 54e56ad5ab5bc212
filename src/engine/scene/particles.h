// A particle system for sparks, confetti and smoke. ParticleEffect is the authored data; Particles simulates it in
// whatever space the caller steps and draws it in.
#pragma once

#include <optional>
#include <span>
#include <string>
#include <vector>

#include "base/math/curve.h"
#include "base/math/math.h"
#include "engine/draw/quad.h"

struct Picture;

// A range from which each particle draws a random value.
struct Span {
    float Least = 0, Most = 0;
};

struct ParticleEffect {
    enum class Shape { Point, Circle, Box };

    std::vector<std::string> Pictures;  // each particle picks one at random
    Shape From = Shape::Point;
    Vec2 Room;  // the emitter shape's full width and height

    bool PlaysAtOnce = true;  // when its object is switched on
    int Burst = 0;            // particles emitted at the start
    float Rate = 0;           // particles per second
    float Seconds = 1;        // the duration of emission; 0 emits until stopped
    int Most = 500;

    Span Life{1, 1};  // seconds
    Span Size{1, 1};  // width of the picture
    Span Speed;
    Span Direction{0, 360};  // degrees; 0 is to the right
    Span Turn, Spin;         // degrees, and degrees a second
    Vec2 Pull;               // acceleration, such as gravity or wind
    float Brake = 0;         // drag: the fraction of speed lost per second

    Gradient Colors;         // each particle picks a random start colour from this
    Gradient ColorOverLife;  // multiplies the start colour
    Curve SizeOverLife{};    // multiplies the start size
    bool Glows = false;      // additive blending
    bool Follows = false;    // emitted particles move with the object
};

class Particles {
public:
    explicit Particles(ParticleEffect effect);

    void Play();  // restarts emission; live particles continue
    void Stop();  // stops emission; live particles continue
    void Emit(int count);
    const ParticleEffect& Effect() const { return effect; }
    bool IsPlaying() const { return isPlaying; }
    bool IsOver() const { return !isPlaying && waiting == 0 && flying.empty(); }
    int Count() const { return static_cast<int>(flying.size()); }

    // These may be changed while the effect plays.
    bool Emits = true;
    float RateFactor = 1, SpeedFactor = 1, TimeFactor = 1;
    std::optional<Gradient> Colors;  // overrides the effect's Colors

    void Step(float seconds, const Affine& at);
    // Leaves out particles that do not touch `seen`, unless they follow the object.
    void AddTo(std::vector<Quad>& quads, const Affine& at, const Rect* seen = nullptr) const;

private:
    struct Particle {
        Vec2 Place, Speed;
        float Age = 0, Life = 1, Size = 1, Turn = 0, Spin = 0;
        Color Tint;
        const ::Picture* Picture = nullptr;
    };
    Particle Spawn(const Affine& at) const;

    ParticleEffect effect;
    std::vector<const ::Picture*> pictures;
    std::vector<Particle> flying;
    float time = 0, due = 0;
    int waiting = 0;  // particles to emit in the next Step, when the position is known
    bool isPlaying = false;
};

template <class F>
void Fields(F& f, Span& s) {
    f("Least", s.Least);
    f("Most", s.Most);
}
template <class F>
void Fields(F& f, ParticleEffect& e) {
    f("Pictures", e.Pictures);
    f("From", e.From);
    f("Room", e.Room);
    f("PlaysAtOnce", e.PlaysAtOnce);
    f("Burst", e.Burst);
    f("Rate", e.Rate);
    f("Seconds", e.Seconds);
    f("Most", e.Most);
    f("Life", e.Life);
    f("Size", e.Size);
    f("Speed", e.Speed);
    f("Direction", e.Direction);
    f("Turn", e.Turn);
    f("Spin", e.Spin);
    f("Pull", e.Pull);
    f("Brake", e.Brake);
    f("Colors", e.Colors);
    f("ColorOverLife", e.ColorOverLife);
    f("SizeOverLife", e.SizeOverLife);
    f("Glows", e.Glows);
    f("Follows", e.Follows);
}
