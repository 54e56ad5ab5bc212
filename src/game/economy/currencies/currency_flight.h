// The particles of one collect or spend. Their poses are a function of time, so a flight keeps no objects.
#pragma once

#include <vector>

#include "base/math/math.h"

class RandomService;
struct CurrencyBalanceLabelAnimator;
struct Picture;
struct Quad;

class CurrencyFlight {
public:
    struct Pose {
        Vec2 Position;
        float Turn = 0, Alpha = 0;
    };

    // Particles burst out of `from`, and then fly to the icon on a curve.
    static CurrencyFlight Collect(const CurrencyBalanceLabelAnimator& look, double amount, Vec2 from,
                                  RandomService& random);
    // Particles burst out of the icon, drift upwards and fade.
    static CurrencyFlight Spend(const CurrencyBalanceLabelAnimator& look, double amount, RandomService& random);
    // Each particle takes one unit of time along its own curve, which bends up to `bend` away from `from`.
    static CurrencyFlight Swarm(int count, Vec2 from, float bend, float maxDelay, RandomService& random);

    int Count() const { return static_cast<int>(particles.size()); }
    float FirstArrival() const { return burstSeconds + travelSeconds; }
    float Duration() const { return FirstArrival() + (particles.empty() ? 0 : particles.back().Delay); }
    int ArrivedCount(float time) const;                      // always 0 for a spend
    Pose PoseOf(int particle, float time, Vec2 icon) const;  // transparent before it starts and after it ends
    void Draw(std::vector<Quad>& quads, const Picture& picture, float size, float time, Vec2 icon) const;

private:
    struct Particle {
        Vec2 Burst;  // relative to the origin
        float Delay = 0, Turn = 0, Spin = 0;
    };
    void Scatter(int count, float spread, float maxDelay, float degreesPerSecond, RandomService& random);

    std::vector<Particle> particles;
    enum class Path { Collect, Spend, Swarm };
    Path path = Path::Collect;
    Vec2 origin;
    float burstSeconds = 0, travelSeconds = 0;
    float curveFactor = 0, drift = 0;
};
