/*
 * Evaluates curves and gradients by finding the two keys around a time and blending between them.
 * Both share one search, which needs keys sorted by time and yields a default value when there are
 * none.
 */
#include "base/math/curve.h"

#include <algorithm>

namespace {

// Finds the keys around `time` and returns between(previous key, next key, fraction).
template <class Key, class Value, class Between>
Value At(const std::vector<Key>& keys, Value Key::* value, float time, Between between) {
    if (keys.empty()) return {};
    // The key found is strictly later than `time` and the one before it is not, so the division
    // below cannot be by zero, even if keys share a time.
    const auto after =
        std::upper_bound(keys.begin(), keys.end(), time, [](float t, const Key& key) { return t < key.Time; });
    if (after == keys.begin()) return keys.front().*value;
    if (after == keys.end()) return keys.back().*value;
    const Key& before = after[-1];
    return between(before, *after, (time - before.Time) / (after->Time - before.Time));
}

}  // namespace

float Curve::operator()(float time) const {
    return At(Keys, &CurveKey::Value, time, [](const CurveKey& a, const CurveKey& b, float t) {
        // Cubic Hermite blending. Slopes are per unit of time, so they are multiplied by the
        // distance between the keys.
        const float length = b.Time - a.Time, left = 1 - t;
        return a.Value * left * left * (1 + 2 * t) + b.Value * t * t * (3 - 2 * t) +
               (a.SlopeOut * left - b.SlopeIn * t) * length * t * left;
    });
}

Color Gradient::operator()(float time) const {
    return At(Keys, &GradientKey::Tint, time,
              [](const GradientKey& a, const GradientKey& b, float t) { return Lerp(a.Tint, b.Tint, t); });
}
