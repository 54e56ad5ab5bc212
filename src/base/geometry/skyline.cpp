/*
 * Packs rectangles by keeping the filled height of each column. Place looks for the lowest spot,
 * page by page from the first, and Occupy then raises the columns under it.
 */
#include "base/geometry/skyline.h"

#include <algorithm>
#include <iterator>

#include "base/core/error.h"

Skyline::Spot Skyline::Place(int width, int height) {
    // Also ensures that the search ends, since an empty page holds any size that passes.
    if (width > pageSize || height > pageSize) Fail<OutOfRange>("{} x {} is larger than a page", width, height);

    for (int page = 0;; page++) {
        if (page == Pages()) heights.emplace_back(pageSize, 0);
        std::vector<int>& columns = heights[page];
        Spot best{page, 0, pageSize};
        for (int x = 0; x + width <= pageSize;) {
            const auto first = columns.begin() + x;
            // Searching from the right finds the last of equally high columns, for the longest
            // jump: over heights 0 5 5 0 0 with width 3, the next x is 3.
            const auto highest = std::max_element(std::reverse_iterator(first + width), std::reverse_iterator(first));
            if (*highest < best.Y) best = {page, x, *highest};
            // No place over this column is better.
            x = static_cast<int>(highest.base() - columns.begin());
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
