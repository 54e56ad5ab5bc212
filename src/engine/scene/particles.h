// Many small pictures that fly, turn and fade: sparks, confetti, smoke. An effect is authored; Particles play it, in
// whatever units and space they are stepped and drawn in.
#pragma once

#include <optional>
#include <span>
#include <string>
#include <vector>

#include "base/math/curve.h"
#include "base/math/math.h"
#include "engine/draw/quad.h"

struct Picture;

// Anything between the two, each time anew.
struct Span {
    float Least = 0, Most = 0;
};

struct ParticleEffect {
    enum class Shape { Point, Circle, Box };

    std::vector<std::string> Pictures;  // any of them
    Shape From = Shape::Point;
    Vec2 Room;  // of the shape: its whole width and height

    bool PlaysAtOnce = true;  // when its object is switched on
    int Burst = 0;            // all together, when it plays
    float Rate = 0;           // a second
    float Seconds = 1;        // it goes on for so long; 0: until it is stopped
    int Most = 500;

    Span Life{1, 1};  // seconds
    Span Size{1, 1};  // width of the picture
    Span Speed;
    Span Direction{0, 360};  // degrees; 0 is to the right
    Span Turn, Spin;         // degrees, and degrees a second
    Vec2 Pull;               // speed gained each second: gravity, wind
    float Brake = 0;         // part of its speed that it loses each second

    Gradient Colors;         // each has one of these
    Gradient ColorOverLife;  // times that one
    Curve SizeOverLife{};    // times its size
    bool Glows = false;      // adds light instead of covering
    bool Follows = false;    // what has flown moves along with its object
};

class Particles {
public:
    explicit Particles(ParticleEffect effect);

    void Play();  // from the beginning; what flies goes on
    void Stop();  // what flies goes on to its end
    void Clear();
    void Emit(int count);
    const ParticleEffect& Effect() const { return effect; }
    bool IsPlaying() const { return isPlaying; }
    bool IsOver() const { return !isPlaying && waiting == 0 && flying.empty(); }
    int Count() const { return static_cast<int>(flying.size()); }

    // May be changed while it plays.
    bool Emits = true;
    float RateFactor = 1, SpeedFactor = 1, TimeFactor = 1;
    std::optional<Gradient> Colors;  // instead of the effect's

    // What flies now ends after so many seconds more.
    void EndWithin(Span seconds);

    void Step(float seconds, const Affine& at);
    void AddTo(std::vector<Quad>& quads, const Affine& at) const;

private:
    struct Particle {
        Vec2 Place, Speed;
        float Age = 0, Life = 1, Size = 1, Turn = 0, Spin = 0;
        Color Tint;
        const ::Picture* Picture = nullptr;
    };
    Particle Born(const Affine& at) const;

    ParticleEffect effect;
    std::vector<const ::Picture*> pictures;
    std::vector<Particle> flying;
    float time = 0, due = 0;
    int waiting = 0;  // to be born in the next step, which knows the place
    bool isPlaying = false;
};

template <class F>
void Fields(F& f, Span& s) {
    f("Least", s.Least), f("Most", s.Most);
}
template <class F>
void Fields(F& f, ParticleEffect& e) {
    f("Pictures", e.Pictures), f("From", e.From), f("Room", e.Room), f("PlaysAtOnce", e.PlaysAtOnce),
        f("Burst", e.Burst), f("Rate", e.Rate);
    f("Seconds", e.Seconds), f("Most", e.Most), f("Life", e.Life), f("Size", e.Size), f("Speed", e.Speed);
    f("Direction", e.Direction), f("Turn", e.Turn), f("Spin", e.Spin), f("Pull", e.Pull), f("Brake", e.Brake);
    f("Colors", e.Colors), f("ColorOverLife", e.ColorOverLife), f("SizeOverLife", e.SizeOverLife);
    f("Glows", e.Glows), f("Follows", e.Follows);
}
