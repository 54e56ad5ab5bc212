// Finds room for rectangles on pages: each lands as low as it can, on the first page that has room. Pages fill best
// when the tallest come first.
#pragma once

#include <vector>

class Skyline {
public:
    explicit Skyline(int pageSize) : pageSize(pageSize) {}

    struct Spot {
        int Page = 0, X = 0, Y = 0;
    };
    Spot Place(int width, int height);
    int Pages() const { return static_cast<int>(heights.size()); }

private:
    int pageSize;
    std::vector<std::vector<int>> heights;  // of each page: how high each column is filled
};
