// The tabs that set how an item or a mask looks: sliders, switches and dropdowns, each for one value of its placement.
#pragma once

#include <optional>

#include "engine/canvas/view.h"

class Registry;

// Where a slider of a visual tab stands for this value, from 0 to 1. None if the widget is no such slider.
std::optional<float> SliderFillFor(Widget slider, float value);
// The order slider can span more values than a pointer's position tells apart. This sets the exact value if the slider
// already stands at it within that precision.
void RefineSlider(Widget slider, float value);

void AddVisualTabs(Registry& registry);
