#include "game/economy/currencies/currency_flight.h"

#include <algorithm>

#include "base/geometry/bezier.h"
#include "base/math/random.h"
#include "engine/draw/picture.h"
#include "engine/draw/quad.h"
#include "engine/tween/ease.h"
#include "game/economy/currencies/balance_label_animator.h"

namespace {

int ParticleCount(double amount, int most) {
    return amount >= 1 ? static_cast<int>(std::min<double>(amount, most)) : 0;
}

float Fraction(float time, float duration) { return duration > 0 ? std::clamp(time / duration, 0.0f, 1.0f) : 1; }

}  // namespace

CurrencyFlight CurrencyFlight::Collect(const CurrencyBalanceLabelAnimator& look, double amount, Vec2 from,
                                       RandomService& random) {
    CurrencyFlight flight;
    flight.origin = from;
    flight.burstSeconds = look.FlyingCurrencyCollectSpawnDuration;
    flight.travelSeconds = look.FlyingCurrencyCollectFlyDuration;
    flight.curveFactor = look.FlyingCurrencyCollectCurveFactor;
    flight.Scatter(ParticleCount(amount, look.FlyingCurrencyMaxAmount), look.FlyingCurrencyCollectParticleSpread,
                   look.FlyingCurrencyCollectMaxDelay, look.FlyingCurrencyMaxRotationPerSecond, random);
    return flight;
}

CurrencyFlight CurrencyFlight::Spend(const CurrencyBalanceLabelAnimator& look, double amount, RandomService& random) {
    CurrencyFlight flight;
    flight.path = Path::Spend;
    flight.burstSeconds = flight.travelSeconds = look.FlyingCurrencySpendDuration / 2;
    flight.drift = look.FlyingCurrencySpendOffset;
    flight.Scatter(ParticleCount(amount, look.FlyingCurrencySpendMaxAmount), look.FlyingCurrencySpendParticleSpread,
                   look.FlyingCurrencySpendMaxDelay, look.FlyingCurrencyMaxRotationPerSecond, random);
    if (!flight.particles.empty()) flight.particles.front().Burst = {};
    return flight;
}

CurrencyFlight CurrencyFlight::Swarm(int count, Vec2 from, float bend, float maxDelay, RandomService& random) {
    CurrencyFlight flight;
    flight.path = Path::Swarm;
    flight.origin = from;
    flight.travelSeconds = 1;
    for (int i = 0; i < count; ++i) {
        flight.particles.push_back(
            {random.Point(Vec2{-bend, -bend}, Vec2{bend, bend}), i == 0 ? 0 : random.Float(0, maxDelay)});
    }
    std::ranges::sort(flight.particles, {}, &Particle::Delay);
    return flight;
}

void CurrencyFlight::Scatter(int count, float spread, float maxDelay, float degreesPerSecond, RandomService& random) {
    const float largestSpin = FirstArrival() * degreesPerSecond;
    particles.reserve(static_cast<std::size_t>(std::max(count, 0)));
    for (int i = 0; i < count; ++i) {
        Particle particle{random.PointInCircle() * spread,
                          maxDelay * static_cast<float>(i) / static_cast<float>(count)};
        if (degreesPerSecond >= 0) {
            particle.Turn = path == Path::Spend ? 0 : static_cast<float>(random.Int(360));
            particle.Spin = random.Float(-largestSpin, largestSpin);
        }
        particles.push_back(particle);
    }
}

int CurrencyFlight::ArrivedCount(float time) const {
    const auto hasArrived = [&](const Particle& particle) { return time >= particle.Delay + FirstArrival(); };
    return path == Path::Spend ? 0 : static_cast<int>(std::ranges::count_if(particles, hasArrived));
}

CurrencyFlight::Pose CurrencyFlight::PoseOf(int index, float time, Vec2 icon) const {
    const Particle& particle = particles[static_cast<std::size_t>(index)];
    const float age = time - particle.Delay;
    if (age < 0 || age >= FirstArrival()) return {};
    if (path == Path::Swarm) {
        const Vec2 handle = origin + particle.Burst;
        return {bezier::Point(origin, handle, handle, icon, age), 0, 1};
    }
    const float burst = ease::OutQuad(Fraction(age, burstSeconds));
    const float travel = Fraction(age - burstSeconds, travelSeconds), life = Fraction(age, FirstArrival());
    if (path == Path::Spend) {
        const float gone = ease::InSine(travel);
        return {icon + particle.Burst * burst + Vec2{0, drift * gone}, particle.Spin * ease::InSine(life), 1 - gone};
    }
    const Vec2 start = origin + particle.Burst * burst, line = icon - origin;
    const Vec2 bend = Lerp(origin, icon, 0.5f) + Vec2{-line.Y, line.X} * curveFactor;
    const float way = ease::InCubic(travel);
    return {Lerp(Lerp(start, bend, way), Lerp(bend, icon, way), way),
            particle.Turn + particle.Spin * ease::OutQuad(life), burst};
}

void CurrencyFlight::Draw(std::vector<Quad>& quads, const Picture& picture, float size, float time, Vec2 icon) const {
    const Rect shape = Rect::Around({}, {size, size});
    for (int i = 0; i < Count(); ++i) {
        const Pose pose = PoseOf(i, time, icon);
        if (pose.Alpha <= 0) continue;
        const std::size_t first = quads.size();
        AddPicture(quads, picture, shape, Color{1, 1, 1, pose.Alpha});
        Place(std::span(quads).subspan(first), Affine::Placed(pose.Position, pose.Turn));
    }
}
