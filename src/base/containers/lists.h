// Places in lists.
#pragma once

#include <algorithm>
#include <iterator>
#include <vector>

// All three answer -1 for a list without elements.
int WrappedIndex(int index, std::size_t count);  // runs round: -1 is the last
int ClampedIndex(int index, std::size_t count);  // the nearest there is
// Past the end the part from `tail` on is repeated: 5 of 5 with tail 2 is 2.
int IndexWithTail(int index, std::size_t count, int tail);

// 0 after the last.
inline int NextIndex(int index, std::size_t count) { return index + 1 < static_cast<int>(count) ? index + 1 : 0; }

// start, start + interval, start + 2 * interval ...; without an interval only the start.
bool IsInSequence(int number, int start, int interval);

// Null outside the list: At(rewards, ClampedIndex(day, rewards.size()))
template <class List>
auto* At(List& list, int index) {
    return index >= 0 && index < std::ssize(list) ? &list[index] : nullptr;
}

// The element so many places after this one, or before it; null where there is none.
template <class List, class T>
auto* Neighbour(List& list, const T& element, int distance) {
    const auto found = std::find(std::begin(list), std::end(list), element);
    const auto index = std::distance(std::begin(list), found);
    return found == std::end(list) ? nullptr : At(list, static_cast<int>(index) + distance);
}

// As cards are, in turn: a, b, c, d, e among two is a, c, e and b, d. No hand stays empty; 0 parts all.
template <class T>
std::vector<std::vector<T>> Dealt(const std::vector<T>& list, std::size_t hands) {
    std::vector<std::vector<T>> dealt(hands ? std::min(hands, list.size()) : list.size());
    for (std::size_t i = 0; i < list.size(); ++i) dealt[i % dealt.size()].push_back(list[i]);
    return dealt;
}
