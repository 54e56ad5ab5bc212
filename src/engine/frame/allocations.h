// The number of heap allocations this thread has made. An idle frame must not make any.
#pragma once

#include <cstdint>

std::uint64_t AllocationCount();
// The bytes that the whole program has allocated and not freed. Unlike the process's resident size, this is independent
// of fragmentation, so it is the same whenever the game is in the same state.
std::int64_t HeapInUse();
