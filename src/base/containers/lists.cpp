/*
 * Index arithmetic for lists that wrap, clamp or repeat their tail.
 */
#include "base/containers/lists.h"

int WrappedIndex(int index, std::size_t size) {
    const int count = static_cast<int>(size);
    if (count == 0) return -1;
    const int rest = index % count;
    return rest < 0 ? rest + count : rest;
}

int ClampedIndex(int index, std::size_t size) {
    const int count = static_cast<int>(size);
    return count == 0 ? -1 : std::clamp(index, 0, count - 1);
}

int IndexWithTail(int index, std::size_t size, int tail) {
    const int count = static_cast<int>(size);
    if (index >= 0 && index < count) return index;
    // With size 5 and tail 2, index 8 gives 2 + 3 % 3 = 2. A tail at or past the end would make
    // the divisor zero or negative, so the index is only clamped then.
    return ClampedIndex(tail < count ? tail + (index - count) % (count - tail) : index, size);
}

bool IsInSequence(int number, int start, int interval) {
    if (number < start) return false;
    return interval == 0 ? number == start : (number - start) % interval == 0;
}
