#include "engine/draw/pages.h"

#include <algorithm>

#include "base/core/error.h"

int Pages::Take() {
    const auto free = std::find(taken.begin(), taken.end(), false);
    const int layer = static_cast<int>(free - taken.begin());
    if (layer >= Most) Fail("all {} layers for pictures are in use", Most);
    if (free == taken.end())
        taken.push_back(true);
    else
        *free = true;
    return layer;
}

void Pages::GiveBack(int layer) { taken.at(static_cast<std::size_t>(layer)) = false; }

int Pages::Taken() const { return static_cast<int>(std::count(taken.begin(), taken.end(), true)); }
