/*
 * Turns a coverage bitmap into a signed distance field of half its width and height. DistanceField
 * seeds two grids of squared distances, one to the shape and one to its surroundings, and
 * Transform spreads each along the columns and then along the rows, one Line at a time. The
 * difference of the two roots is the signed distance, which is averaged over four pixels and
 * scaled to a byte.
 */
#include "engine/text/distance.h"

#include <algorithm>
#include <cmath>

namespace {

constexpr float Far = 1e10f;

// Squared distances along one line, as the lower envelope of a parabola over each pixel (Felzenszwalb, Huttenlocher).
class Line {
public:
    // borders has one entry more, because the last parabola needs a right border too.
    explicit Line(int longest)
        : values(static_cast<std::size_t>(longest)), at(values.size()), borders(values.size() + 1) {}

    void Transform(float* first, int count, int step) {
        // A line of equal values stays as it is. The margin around a glyph has many of them.
        int equal = 1;
        while (equal < count && first[equal * step] == first[0]) ++equal;
        // From here on at least one value is below Far, so the envelope gets at least one
        // parabola.
        if (equal >= count) return;

        for (int i = 0; i < count; ++i) values[static_cast<std::size_t>(i)] = first[i * step];
        int last = -1;
        for (int i = 0; i < count; ++i) {
            if (values[static_cast<std::size_t>(i)] >= Far) continue;  // never the nearest
            float crossing = -Far;
            while (last >= 0) {
                crossing = Crossing(i, at[static_cast<std::size_t>(last)]);
                // A parabola that starts at or after the crossing is hidden by the new one and is
                // dropped. With the values 0, Far, 0 the crossing is (4 - 0) / 4 = 1, and the line
                // becomes 0, 1, 0.
                if (crossing > borders[static_cast<std::size_t>(last)]) break;
                --last;
            }
            ++last;
            const auto place = static_cast<std::size_t>(last);
            at[place] = i;
            borders[place] = crossing;
            borders[place + 1] = Far;
        }
        std::size_t nearest = 0;
        for (int i = 0; i < count; ++i) {
            while (borders[nearest + 1] < static_cast<float>(i)) ++nearest;
            const auto away = static_cast<float>(i - at[nearest]);
            first[i * step] = away * away + values[static_cast<std::size_t>(at[nearest])];
        }
    }

private:
    // Where the parabolas over pixels a and b meet. The two must differ, or it divides by zero.
    float Crossing(int a, int b) const {
        const float valueA = values[static_cast<std::size_t>(a)], valueB = values[static_cast<std::size_t>(b)];
        const auto x = static_cast<float>(a), y = static_cast<float>(b);
        return ((valueA + x * x) - (valueB + y * y)) / (2 * (x - y));
    }

    std::vector<float> values;
    std::vector<int> at;
    std::vector<float> borders;
};

void Transform(std::vector<float>& squares, int width, int height) {
    Line line(std::max(width, height));
    for (int x = 0; x < width; ++x) line.Transform(squares.data() + x, height, width);
    for (int y = 0; y < height; ++y) line.Transform(squares.data() + y * width, width, 1);
}

}  // namespace

void DistanceField(const std::vector<std::uint8_t>& coverage, int width, int height, float spread,
                   std::vector<std::uint8_t>& field) {
    // Partial coverage gives the outline's position within the pixel.
    std::vector<float> outside(coverage.size()), inside(coverage.size());
    for (std::size_t i = 0; i < coverage.size(); ++i) {
        // Coverage 64 gives 0.249: the pixel's centre lies that far outside, so outside gets 0.062
        // and inside 0. An empty or a full pixel does not know the outline's place, and gets Far
        // in one of the grids.
        const float away = 0.5f - static_cast<float>(coverage[i]) / 255;
        outside[i] = coverage[i] == 0 ? Far : away > 0 ? away * away : 0;
        inside[i] = coverage[i] == 255 ? Far : away < 0 ? away * away : 0;
    }
    Transform(outside, width, height);
    Transform(inside, width, height);

    const auto distance = [&](int x, int y) {
        const auto i = static_cast<std::size_t>(y * width + x);
        return std::sqrt(inside[i]) - std::sqrt(outside[i]);
    };
    field.resize(coverage.size() / 4);
    for (int y = 0; y < height / 2; ++y) {
        for (int x = 0; x < width / 2; ++x) {
            const float sum = distance(2 * x, 2 * y) + distance(2 * x + 1, 2 * y) + distance(2 * x, 2 * y + 1) +
                              distance(2 * x + 1, 2 * y + 1);
            // sum / 8 is the mean of four distances, halved because a field pixel is two bitmap
            // pixels wide. Four distances of 16 with a spread of 8 give 127.5 + 127.5 = 255.
            const float value = 127.5f + sum / 8 / spread * 127.5f;
            field[static_cast<std::size_t>(y * (width / 2) + x)] =
                static_cast<std::uint8_t>(std::clamp(value + 0.5f, 0.0f, 255.0f));
        }
    }
}
