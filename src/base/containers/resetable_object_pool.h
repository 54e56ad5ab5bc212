// An object pool. T is a pointer or handle; the pool owns only the idle objects.
#pragma once

#include <algorithm>
#include <cstddef>
#include <functional>
#include <utility>
#include <vector>

#include "base/core/error.h"

template <class T>
class ResetableObjectPool {
public:
    struct Hooks {
        std::function<T()> Make;
        std::function<void(T&)> OnTake = {}, OnReturn = {};
        std::function<void(T&)> Destroy = {};  // called for objects beyond mostIdle, and for all idle ones in Clear
    };

    explicit ResetableObjectPool(Hooks hooks, std::size_t mostIdle = 10'000)
        : hooks(std::move(hooks)), mostIdle(mostIdle) {}
    ~ResetableObjectPool() { Clear(); }
    ResetableObjectPool(const ResetableObjectPool&) = delete;
    ResetableObjectPool& operator=(const ResetableObjectPool&) = delete;

    T Take() {
        const bool isNew = idle.empty();  // read once, because Make may return other objects to the pool
        T thing = isNew ? hooks.Make() : std::move(idle.back());
        if (!isNew) idle.pop_back();
        if (hooks.OnTake) hooks.OnTake(thing);
        return thing;
    }

    // Throws if the object is already in the pool, since an object with two users is a hard bug to find later.
    void Return(T thing) {
        if (std::ranges::find(idle, thing) != idle.end()) Fail("it was returned to the pool before");
        if (hooks.OnReturn) hooks.OnReturn(thing);
        if (idle.size() < mostIdle) {
            idle.push_back(std::move(thing));
        } else if (hooks.Destroy) {
            hooks.Destroy(thing);
        }
    }

    // Removes and returns all idle objects.
    std::vector<T> Drain() { return std::exchange(idle, {}); }
    void Clear() {
        for (T& thing : Drain()) {
            if (hooks.Destroy) hooks.Destroy(thing);
        }
    }

private:
    Hooks hooks;
    std::size_t mostIdle;
    std::vector<T> idle;
};
