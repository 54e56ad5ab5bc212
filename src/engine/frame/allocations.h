// How often this thread has asked for memory since it began: a frame in which nothing happens must not.
#pragma once

#include <cstdint>

std::uint64_t AllocationCount();
// Bytes of the whole program that were asked for and not given back. Unlike the pages of the process this does not
// depend on how they lie there: it is the same whenever the game is in the same state.
std::int64_t HeapInUse();
