// Keyframed curves and colour gradients, authored in the content. Curve values are not limited to 0 to 1.
#pragma once

#include "base/math/math.h"

#include <vector>

struct CurveKey {
    float Time = 0, Value = 0;
    float SlopeIn = 0, SlopeOut = 0;  // incoming and outgoing tangents, in value per time
};

// Before the first key and after the last the value is constant. A curve is callable, so it can serve as an ease.
struct Curve {
    std::vector<CurveKey> Keys;

    static Curve Line(float from = 0, float to = 1) { return {{{0, from, 0, to - from}, {1, to, to - from, 0}}}; }

    float operator()(float time) const;
};

struct GradientKey {
    float Time = 0;
    Color Tint;
};

struct Gradient {
    std::vector<GradientKey> Keys;

    Color operator()(float time) const;
};

template <class F>
void Fields(F& f, CurveKey& k) {
    f("Time", k.Time);
    f("Value", k.Value);
    f("SlopeIn", k.SlopeIn);
    f("SlopeOut", k.SlopeOut);
}
template <class F>
void Fields(F& f, Curve& c) {
    f("Keys", c.Keys);
}
template <class F>
void Fields(F& f, GradientKey& k) {
    f("Time", k.Time);
    f("Tint", k.Tint);
}
template <class F>
void Fields(F& f, Gradient& g) {
    f("Keys", g.Keys);
}
