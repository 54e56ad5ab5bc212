/*
 * Computes the easing curves and finds them by name. Each In curve is a plain formula, and the
 * templates Out and InOut build the rest of its family from it, so a change to an In curve carries
 * over to them; the back and elastic InOut curves start from variants of their own. The table All
 * pairs each function with its name, and Find, FromText and ToText search it in one direction or
 * the other. AttackDecay stands apart: it builds a curve from its arguments.
 */
#include "engine/tween/ease.h"

#include <cctype>
#include <cmath>
#include <numbers>

#include "base/core/error.h"

namespace ease {

static constexpr float Pi = std::numbers::pi_v<float>;

// Each family is defined by its In function; Out and InOut are derived by mirroring.
template <Function In>
static float Out(float t) {
    return 1 - In(1 - t);
}
template <Function In>
static float InOut(float t) {
    // The first half plays In at double speed and half height, the second half mirrors it. For
    // InQuad, 0.25 gives 0.25 / 2 = 0.125 and 0.75 gives 1 - 0.125 = 0.875.
    return t < 0.5f ? In(2 * t) / 2 : 1 - In(2 - 2 * t) / 2;
}

// Negative until t reaches overshoot / (overshoot + 1). With 1.70158 the lowest value is about
// -0.1, near t = 0.42.
static float BackBy(float overshoot, float t) { return t * t * ((overshoot + 1) * t - overshoot); }
static float ElasticBy(float period, float t) {
    // The formula leaves a small remainder at t = 0, so the ends are returned exactly.
    if (t <= 0 || t >= 1) return t;
    return -std::exp2(10 * (t - 1)) * std::sin((t - 1 - period / 4) * 2 * Pi / period);
}
// The InOut variants use a larger overshoot and a longer period.
static float WideBack(float t) { return BackBy(1.70158f * 1.525f, t); }
// InOut plays its base in half the time, so this period becomes 0.225 there.
static float SlowElastic(float t) { return ElasticBy(0.45f, t); }

float Linear(float t) { return t; }

float InSine(float t) { return 1 - std::cos(t * Pi / 2); }
float InQuad(float t) { return t * t; }
float InCubic(float t) { return t * t * t; }
float InQuart(float t) { return t * t * t * t; }
float InQuint(float t) { return t * t * t * t * t; }
// 2^-10 is not 0, so the start needs its own case.
float InExpo(float t) { return t <= 0 ? 0 : std::exp2(10 * (t - 1)); }
float InCirc(float t) { return 1 - std::sqrt(1 - t * t); }
float InBack(float t) { return BackBy(1.70158f, t); }
float InElastic(float t) { return ElasticBy(0.3f, t); }
float InBounce(float t) {
    // Four arcs, each a quarter as high as the one before.
    const float left = (1 - t) * 2.75f;
    // The middle of the arc that left is in. Neighbouring arcs meet at 0: for left = 1 they give 1
    // - 1 and 1 - 0.25 - 0.75.
    const float top = left < 1 ? 0 : left < 2 ? 1.5f : left < 2.5f ? 2.25f : 2.625f;
    const float height = left < 1 ? 0 : left < 2 ? 0.75f : left < 2.5f ? 0.9375f : 0.984375f;
    return 1 - (left - top) * (left - top) - height;
}

float OutSine(float t) { return Out<InSine>(t); }
float OutQuad(float t) { return Out<InQuad>(t); }
float OutCubic(float t) { return Out<InCubic>(t); }
float OutQuart(float t) { return Out<InQuart>(t); }
float OutQuint(float t) { return Out<InQuint>(t); }
float OutExpo(float t) { return Out<InExpo>(t); }
float OutCirc(float t) { return Out<InCirc>(t); }
float OutBack(float t) { return Out<InBack>(t); }
float OutElastic(float t) { return Out<InElastic>(t); }
float OutBounce(float t) { return Out<InBounce>(t); }

float InOutSine(float t) { return InOut<InSine>(t); }
float InOutQuad(float t) { return InOut<InQuad>(t); }
float InOutCubic(float t) { return InOut<InCubic>(t); }
float InOutQuart(float t) { return InOut<InQuart>(t); }
float InOutQuint(float t) { return InOut<InQuint>(t); }
float InOutExpo(float t) { return InOut<InExpo>(t); }
float InOutCirc(float t) { return InOut<InCirc>(t); }
float InOutBack(float t) { return InOut<WideBack>(t); }
float InOutElastic(float t) { return InOut<SlowElastic>(t); }
float InOutBounce(float t) { return InOut<InBounce>(t); }

static constexpr struct {
    std::string_view Name;
    Function Ease;
} All[] = {
    {"Linear", Linear},           {"InSine", InSine},
    {"OutSine", OutSine},         {"InOutSine", InOutSine},
    {"InQuad", InQuad},           {"OutQuad", OutQuad},
    {"InOutQuad", InOutQuad},     {"InCubic", InCubic},
    {"OutCubic", OutCubic},       {"InOutCubic", InOutCubic},
    {"InQuart", InQuart},         {"OutQuart", OutQuart},
    {"InOutQuart", InOutQuart},   {"InQuint", InQuint},
    {"OutQuint", OutQuint},       {"InOutQuint", InOutQuint},
    {"InExpo", InExpo},           {"OutExpo", OutExpo},
    {"InOutExpo", InOutExpo},     {"InCirc", InCirc},
    {"OutCirc", OutCirc},         {"InOutCirc", InOutCirc},
    {"InBack", InBack},           {"OutBack", OutBack},
    {"InOutBack", InOutBack},     {"InElastic", InElastic},
    {"OutElastic", OutElastic},   {"InOutElastic", InOutElastic},
    {"InBounce", InBounce},       {"OutBounce", OutBounce},
    {"InOutBounce", InOutBounce},
};

Function Find(std::string_view name) {
    for (const auto& row : All) {
        // The empty name is ruled out first, because substr(1) would throw on it. The cast is
        // needed because toupper is undefined for negative chars.
        const bool isFirst = !name.empty() && std::toupper(static_cast<unsigned char>(name[0])) == row.Name[0];
        if (isFirst && name.substr(1) == row.Name.substr(1)) return row.Ease;
    }
    return nullptr;
}

std::function<float(float)> AttackDecay(float attack, float decay) {
    if (attack + decay > 1) Fail<ArgumentError>("{} and {} are more than the whole way", attack, decay);
    // A ramp covers a third of what full speed would in the same time, so two thirds of both
    // lengths are lost. Attack and decay of 0.3 give 1 / (1 - 0.4), about 1.67.
    const float speed = 1 / (1 - (attack + decay) * 2 / 3);
    return [=](float t) {
        // A cubic that reaches the full speed at its end, so it joins the straight part smoothly:
        // with 0.3 and 0.3, both give about 0.167 at t = 0.3.
        const auto ramp = [speed](float length, float t) { return t * t * t / (length * length) * speed / 3; };
        if (t < attack) return ramp(attack, t);
        if (t > 1 - decay) return 1 - ramp(decay, 1 - t);
        return (t - attack * 2 / 3) * speed;
    };
}

}  // namespace ease

bool FromText(std::string_view text, EaseName& ease) {
    ease.Function = ease::Find(text);
    // An unknown name clears the ease and fails, while empty text is valid and means none.
    return text.empty() || ease.Function;
}

std::string ToText(EaseName ease) {
    for (const auto& row : ease::All) {
        if (row.Ease == ease.Function) return std::string(row.Name);
    }
    // None, or a function outside the table, becomes empty text.
    return {};
}
