/*
 * Counts heap allocations per thread by replacing the global operator new, and reads the size of
 * the heap from the C library. The replaced operators pass through one of two Allocate functions,
 * whose memory comes from malloc or aligned_alloc, so every delete is a plain free. Under the
 * address sanitizer its hook does the counting.
 */
#include "engine/frame/allocations.h"

#include <malloc.h>

#include <cstdlib>
#include <new>

// One counter per thread needs no locking, and the work of other threads does not show in it.
static thread_local std::uint64_t allocations = 0;

std::uint64_t AllocationCount() { return allocations; }

std::int64_t HeapInUse() {
    const struct mallinfo2 heap = mallinfo2();
    // Large blocks that malloc maps directly are missing from the first number and counted in the
    // second.
    return static_cast<std::int64_t>(heap.uordblks + heap.hblkhd);
}

#if __has_feature(address_sanitizer)

// The sanitizer replaces operator new itself, and calls this hook for each allocation.
extern "C" void __sanitizer_malloc_hook(const volatile void*, std::size_t) { ++allocations; }

#else

static void* Allocate(std::size_t size) {
    ++allocations;
    // malloc may return null for size 0, which would look like a failure, so one byte is
    // requested.
    if (void* memory = std::malloc(size ? size : 1)) return memory;
    throw std::bad_alloc();
}

static void* Allocate(std::size_t size, std::align_val_t alignment) {
    ++allocations;
    const auto step = static_cast<std::size_t>(alignment);
    // Rounds the size up to a multiple of the alignment: 20 bytes at 16 become 32.
    if (void* memory = std::aligned_alloc(step, (size + step - 1) / step * step)) return memory;
    throw std::bad_alloc();
}

void* operator new(std::size_t size) { return Allocate(size); }
void* operator new[](std::size_t size) { return Allocate(size); }
void* operator new(std::size_t size, std::align_val_t alignment) { return Allocate(size, alignment); }
void* operator new[](std::size_t size, std::align_val_t alignment) { return Allocate(size, alignment); }
void operator delete(void* memory) noexcept { std::free(memory); }
void operator delete[](void* memory) noexcept { std::free(memory); }
void operator delete(void* memory, std::size_t) noexcept { std::free(memory); }
void operator delete[](void* memory, std::size_t) noexcept { std::free(memory); }
void operator delete(void* memory, std::align_val_t) noexcept { std::free(memory); }
void operator delete[](void* memory, std::align_val_t) noexcept { std::free(memory); }
void operator delete(void* memory, std::size_t, std::align_val_t) noexcept { std::free(memory); }
void operator delete[](void* memory, std::size_t, std::align_val_t) noexcept { std::free(memory); }

#endif
