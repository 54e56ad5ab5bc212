// How often this thread has asked for memory since it began: a frame in which nothing happens must not.
#pragma once

#include <cstdint>

std::uint64_t AllocationCount();
std::int64_t HeapInUse();  // bytes, of the whole program
