// Helpers for list indices.
#pragma once

#include <algorithm>
#include <iterator>
#include <vector>

// These three return -1 for an empty list.
int WrappedIndex(int index, std::size_t count);  // wraps around: -1 is the last
int ClampedIndex(int index, std::size_t count);  // the nearest valid index
// Past the end, the elements from `tail` on repeat: index 5 with count 5 and tail 2 gives 2.
int IndexWithTail(int index, std::size_t count, int tail);

// The following index, wrapping to 0 after the last.
inline int NextIndex(int index, std::size_t count) { return index + 1 < static_cast<int>(count) ? index + 1 : 0; }

// Whether the number is one of start, start + interval, start + 2 * interval ... With no interval only start matches.
bool IsInSequence(int number, int start, int interval);

// A pointer to the element, or null if the index is out of range.
template <class List>
auto* At(List& list, int index) {
    return index >= 0 && index < std::ssize(list) ? &list[index] : nullptr;
}

// The element `distance` positions after the given one (before it if negative), or null if there is none.
template <class List, class T>
auto* Neighbour(List& list, const T& element, int distance) {
    const auto found = std::find(std::begin(list), std::end(list), element);
    const auto index = std::distance(std::begin(list), found);
    return found == std::end(list) ? nullptr : At(list, static_cast<int>(index) + distance);
}

// Distributes the elements round-robin: a, b, c, d, e into two hands gives a, c, e and b, d. Empty hands are omitted.
// With 0 hands, every element gets its own.
template <class T>
std::vector<std::vector<T>> Dealt(const std::vector<T>& list, std::size_t hands) {
    std::vector<std::vector<T>> dealt(hands ? std::min(hands, list.size()) : list.size());
    for (std::size_t i = 0; i < list.size(); ++i) dealt[i % dealt.size()].push_back(list[i]);
    return dealt;
}
