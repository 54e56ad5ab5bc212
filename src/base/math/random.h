// Seeded random numbers. The same seed must always make the same map, so the algorithm must never change.
#pragma once

#include "base/core/enums.h"
#include "base/math/math.h"

#include <functional>
#include <string>
#include <vector>

class RandomService {
public:
    explicit RandomService(int seed);

    int Int();  // from 0 to 2,147,483,646
    int Int(int end) { return Int(0, end); }
    int Int(int first, int end);  // excludes end; returns first if both are equal
    float Float();                // from 0 to 1, both included
    float Float(float min, float max) { return (max - min) * Float() + min; }
    bool Bool(float chance) { return Float() < chance; }
    int Sign() { return Int(0, 2) == 1 ? 1 : -1; }
    Vec2 Point(Vec2 min, Vec2 max);
    Vec3 Point(Vec3 min, Vec3 max);
    Vec2 PointInCircle();          // of radius 1
    std::string Text(int length);  // of Latin letters and digits

    template <class List>
    auto& Element(List& list) {
        return list[Index(std::size(list))];
    }
    template <class E>
    E Enum() {
        const auto values = ValuesOf<E>();
        return static_cast<E>(Element(values).Number);
    }

private:
    double Sample();  // from 0 to 1, without 1
    std::size_t Index(std::size_t count);

    int table[56];  // index 0 is unused
    int next = 0, nextBack = 31;
};

// One generator per purpose, so that an extra particle does not change the next map: The<RandomServices>().Game
struct RandomServices {
    explicit RandomServices(int seed);

    RandomService Looks;  // sparks, shakes, clouds and chests
    RandomService App, View, Game;
};

template <class List>
void Shuffle(List& list, RandomService& random) {
    for (int left = static_cast<int>(std::size(list)); left > 1; --left) {
        std::swap(list[random.Int(left)], list[left - 1]);
    }
}

// Draws up to `count` distinct indices, in the order drawn. A list of length 1 always yields its element.
std::vector<int> TakeRandomIndexes(int length, int count, RandomService& random);

template <class T>
std::vector<T> TakeRandom(const std::vector<T>& list, int count, RandomService& random) {
    std::vector<T> taken;
    for (const int index : TakeRandomIndexes(static_cast<int>(list.size()), count, random)) {
        taken.push_back(list[index]);
    }
    return taken;
}

// Picks an index with a probability proportional to its weight. If all weights are 0, it picks the first.
int PickIndexByWeight(const std::vector<int>& weights, RandomService& random);
int PickIndexByWeight(const std::vector<float>& weights, RandomService& random);

template <class List, class Weight>
auto& PickByWeight(List& list, Weight weightOf, RandomService& random) {
    std::vector<std::remove_cvref_t<decltype(std::invoke(weightOf, list[0]))>> weights;
    for (const auto& element : list) weights.push_back(std::invoke(weightOf, element));
    return list[PickIndexByWeight(weights, random)];
}
