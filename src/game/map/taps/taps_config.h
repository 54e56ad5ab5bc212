// What counts as a tap or a swipe. A section of content/config/Trovara.json.
#pragma once

struct TapsConfig {
    float InputMaxClickDuration = 0;
    float InputClickCancelDistance = 0;  // see Input
    float InputMaxSwipeDuration = 0;
    float InputMinSwipeDistance = 0;
};

template <class F>
void Fields(F& f, TapsConfig& c) {
    f("InputMaxClickDuration", c.InputMaxClickDuration).Under("Input");
    f("InputClickCancelDistance", c.InputClickCancelDistance);
    f("InputMaxSwipeDuration", c.InputMaxSwipeDuration);
    f("InputMinSwipeDistance", c.InputMinSwipeDistance);
}
