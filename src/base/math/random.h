// Chance. A source given a seed replays the same draws, so the same seed always makes the same map; the generator
// therefore never changes.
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
    int Int(int first, int end);  // without the end; the first where both are equal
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

    int table[56];  // from 1
    int next = 0, nextBack = 31;
};

// The app's sources, each for its purpose, so that a spark more does not change the next map:
// The<RandomServices>().Game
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

// Up to so many different elements of a list, in the order drawn; a list of one is taken whole.
std::vector<int> TakeRandomIndexes(int length, int count, RandomService& random);

template <class T>
std::vector<T> TakeRandom(const std::vector<T>& list, int count, RandomService& random) {
    std::vector<T> taken;
    for (const int index : TakeRandomIndexes(static_cast<int>(list.size()), count, random)) {
        taken.push_back(list[index]);
    }
    return taken;
}

// One element, each as probable as its weight says. Where all weigh nothing it is the first.
int PickIndexByWeight(const std::vector<int>& weights, RandomService& random);
int PickIndexByWeight(const std::vector<float>& weights, RandomService& random);

template <class List, class Weight>
auto& PickByWeight(List& list, Weight weightOf, RandomService& random) {
    std::vector<std::remove_cvref_t<decltype(std::invoke(weightOf, list[0]))>> weights;
    for (const auto& element : list) weights.push_back(std::invoke(weightOf, element));
    return list[PickIndexByWeight(weights, random)];
}
