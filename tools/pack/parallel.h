/*
 * The calling thread and its helpers draw indexes from one shared counter until it passes the
 * count, so long items don't hold up a fixed share of the others.
 */
#pragma once

#include <atomic>
#include <exception>
#include <thread>
#include <vector>

// Runs work(0) to work(count - 1) on all cores, then rethrows the first exception, if any.
template <class F>
void InParallel(std::size_t count, F work) {
    std::atomic<std::size_t> next = 0;
    // One slot for each index needs no lock, and makes the failure of the lowest index the one
    // that is rethrown.
    std::vector<std::exception_ptr> failures(count);
    const auto run = [&] {
        for (std::size_t i; (i = next++) < count;) try {
                work(i);
            } catch (...) {
                failures[i] = std::current_exception();
            }
    };
    {
        std::vector<std::jthread> threads;
        for (unsigned i = 1; i < std::thread::hardware_concurrency(); i++) threads.emplace_back(run);
        run();
    }
    for (const std::exception_ptr& failure : failures)
        if (failure) std::rethrow_exception(failure);
}
