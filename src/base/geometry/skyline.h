// A skyline rectangle packer: each rectangle goes as low as possible on the first page with room. It packs best when
// the tallest come first.
#pragma once

#include <vector>

class Skyline {
public:
    explicit Skyline(int pageSize) : pageSize(pageSize) {}

    struct Spot {
        int Page = 0, X = 0, Y = 0;
    };
    Spot Place(int width, int height);
    void Occupy(Spot spot, int width, int height);  // also takes the room below the rectangle
    int Pages() const { return static_cast<int>(heights.size()); }

private:
    int pageSize;
    std::vector<std::vector<int>> heights;  // the filled height of each column, per page
};
