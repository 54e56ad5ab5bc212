/*
 * Produces repeatable pseudo-random numbers from a seed and turns them into ranges, points, text
 * and picks. The constructor fills a table that Int() then walks with two cursors, overwriting one
 * entry per draw. The number and order of draws decide what comes next, so adding or swapping a
 * draw changes later results for the same seed.
 */
#include "base/math/random.h"

#include "base/core/error.h"

#include <cstdlib>
#include <limits>
#include <numeric>

namespace {

constexpr int Largest = std::numeric_limits<int>::max();

// Brings a difference of two table entries back into the range from 0 to below Largest, which
// keeps Sample() below 1.
int Wrapped(int value) { return value < 0 ? value + Largest : value; }

}  // namespace

// Knuth's subtractive generator.
RandomService::RandomService(int seed) {
    // The 64-bit step lets the lowest int be negated without overflow. A seed and its negative
    // give the same sequence.
    int last = static_cast<int>(std::abs(161'803'398 - std::abs(std::int64_t{seed})) % Largest);
    int before = 1;
    table[0] = 0;
    table[55] = last;
    for (int i = 1; i < 55; ++i) {
        // 21 and 55 share no factor, so the steps 21, 42, 8 and so on reach entries 1 to 54 once
        // each.
        int& entry = table[21 * i % 55];
        entry = before;
        before = Wrapped(last - before);
        last = entry;
    }
    for (int round = 0; round < 4; ++round) {
        for (int i = 1; i < 56; ++i) table[i] = Wrapped(table[i] - table[1 + (i + 30) % 55]);
    }
}

int RandomService::Int() {
    // Both cursors run from 1 to 55 and skip entry 0. They advance together, so their distance
    // round the table stays the same.
    next = next == 55 ? 1 : next + 1;
    nextBack = nextBack == 55 ? 1 : nextBack + 1;
    return table[next] = Wrapped(table[next] - table[nextBack]);
}

double RandomService::Sample() { return Int() * (1.0 / Largest); }

float RandomService::Float() { return static_cast<float>(Sample()); }

int RandomService::Int(int first, int end) {
    if (first > end) Fail<ArgumentError>("no number lies between {} and {}", first, end);
    // Taken in 64 bits, since the distance between two ints may not fit in one. `end` itself is
    // excluded.
    const std::int64_t range = std::int64_t{end} - first;
    if (range <= Largest) return static_cast<int>(Sample() * static_cast<double>(range)) + first;

    // One draw has too few values for so wide a range: a second one gives the sign.
    const int size = Int();
    const double signedSize = Int() % 2 == 0 ? -size : size;
    // Shifts the signed draw to 0 up to 2 * Largest - 2, so that the quotient stays below 1.
    const double sample = (signedSize + (Largest - 1)) / (2.0 * Largest - 1);
    return static_cast<int>(static_cast<std::int64_t>(sample * static_cast<double>(range)) + first);
}

Vec2 RandomService::Point(Vec2 min, Vec2 max) {
    const float x = Float(min.X, max.X);
    return {x, Float(min.Y, max.Y)};
}

Vec3 RandomService::Point(Vec3 min, Vec3 max) {
    const Vec2 xy = Point(min.XY(), max.XY());
    // Braced lists are evaluated from left to right, so z is drawn after x and y.
    return {xy.X, xy.Y, Float(min.Z, max.Z)};
}

Vec2 RandomService::PointInCircle() {
    // The square root spreads points evenly over the area: a draw of 0.25 gives radius 0.5, and
    // that inner circle holds a quarter of the area.
    const float turn = Float(0, 6.2831853f), radius = std::sqrt(Float());
    return {std::cos(turn) * radius, std::sin(turn) * radius};
}

std::string RandomService::Text(int length) {
    constexpr std::string_view Letters = "ABCDEFGHIJKLMNOPQRSTUVWXYZabcdefghijklmnopqrstuvwxyz0123456789";
    std::string text;
    for (int i = 0; i < length; ++i) text += Letters[Int(static_cast<int>(Letters.size()))];
    return text;
}

std::size_t RandomService::Index(std::size_t count) {
    if (count == 0) Fail<OutOfRange>("nothing to choose from");
    return Int(static_cast<int>(count));
}

RandomServices::RandomServices(int seed) : Looks(0), App(0), View(0), Game(0) {
    RandomService seeds(seed);
    // Each service gets its own seed, so draws from one do not disturb the others. The order of
    // this list decides who gets which.
    for (RandomService* service : {&Looks, &App, &View, &Game}) *service = RandomService(seeds.Int());
}

// May return fewer than `count` indexes, and must when `count` exceeds `length`.
std::vector<int> TakeRandomIndexes(int length, int count, RandomService& random) {
    if (length == 0) Fail<OutOfRange>("nothing to choose from");
    if (length == 1) return {0};
    std::vector<int> picked;
    // Redraws duplicates, and gives up after too many so that it always terminates.
    for (int misses = 0; static_cast<int>(picked.size()) < count && misses <= 10 * count;) {
        const int index = random.Int(length);
        if (std::find(picked.begin(), picked.end(), index) == picked.end()) {
            picked.push_back(index);
        } else {
            ++misses;
        }
    }
    return picked;
}

// Finds the index whose cumulative weight covers `left`. A rounding remainder goes to the last one.
template <class Number>
static int IndexAt(Number left, const std::vector<Number>& weights) {
    if (weights.empty()) Fail<OutOfRange>("nothing to choose from");
    std::size_t index = 0;
    // With weights 2, 0, 3, a draw of 1 drops below zero at index 0. A draw of 2 reaches exactly 0
    // there, goes on, passes over the zero weight and ends at index 2.
    for (std::size_t i = 0; i < weights.size() && left >= 0; ++i) {
        if (weights[i] > 0) {
            index = i;
            left -= weights[i];
        }
    }
    return static_cast<int>(index);
}

int PickIndexByWeight(const std::vector<int>& weights, RandomService& random) {
    return IndexAt(random.Int(std::accumulate(weights.begin(), weights.end(), 0)), weights);
}

int PickIndexByWeight(const std::vector<float>& weights, RandomService& random) {
    // The 0.0f makes the sum a float; a plain 0 would cut off the fractions at each addition.
    return IndexAt(random.Float(0, std::accumulate(weights.begin(), weights.end(), 0.0f)), weights);
}
