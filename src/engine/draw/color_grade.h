// Colour grading of the finished frame. There is one profile per mode and world.
#pragma once

#include "base/math/math.h"

struct ColorGrade {
    float Saturation = 1, Contrast = 1, Brightness = 1;  // 1 changes nothing
    Color Filter;                                        // multiplied
    float Vignette = 0;                                  // how much darker the corners are, 0 to 1

    friend constexpr bool operator==(const ColorGrade&, const ColorGrade&) = default;
};

template <class F>
void Fields(F& f, ColorGrade& g) {
    f("Saturation", g.Saturation);
    f("Contrast", g.Contrast);
    f("Brightness", g.Brightness);
    f("Filter", g.Filter);
    f("Vignette", g.Vignette);
}
