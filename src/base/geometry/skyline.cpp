#include "base/geometry/skyline.h"

#include <algorithm>

#include "base/core/error.h"

Skyline::Spot Skyline::Place(int width, int height) {
    if (width > pageSize || height > pageSize) Fail<OutOfRange>("{} x {} is larger than a page", width, height);

    for (int page = 0;; page++) {
        if (page == Pages()) heights.emplace_back(pageSize, 0);
        std::vector<int>& columns = heights[page];
        Spot best{page, 0, pageSize};
        for (int x = 0; x + width <= pageSize; x++) {
            const int y = *std::max_element(columns.begin() + x, columns.begin() + x + width);
            if (y < best.Y) best = {page, x, y};
        }
        if (best.Y + height > pageSize) continue;
        Occupy(best, width, height);
        return best;
    }
}

void Skyline::Occupy(Spot spot, int width, int height) {
    while (Pages() <= spot.Page) heights.emplace_back(pageSize, 0);
    const auto first = heights[spot.Page].begin() + spot.X;
    std::transform(first, first + width, first, [&](int filled) { return std::max(filled, spot.Y + height); });
}
