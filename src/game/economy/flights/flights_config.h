// How rewards fly to where they are stored. A section of content/config/Trovara.json.
#pragma once

#include <string>

struct FlightsConfig {
    float FlyingConsumableAnimDuration = 0;
    std::string FlyingConsumableAnimEase;  // the name of an easing, such as OutQuad
};

template <class F>
void Fields(F& f, FlightsConfig& c) {
    f("FlyingConsumableAnimDuration", c.FlyingConsumableAnimDuration).Under("Flying animations");
    f("FlyingConsumableAnimEase", c.FlyingConsumableAnimEase);
}
