// Things that are used again instead of made anew. They are pointers or handles: the pool owns nothing but their rest.
#pragma once

#include <algorithm>
#include <cstddef>
#include <functional>
#include <utility>
#include <vector>

#include "base/core/error.h"

template <class T>
class Pool {
public:
    struct Hooks {
        std::function<T()> Make;
        std::function<void(T&)> OnTake = {}, OnReturn = {};
        std::function<void(T&)> Destroy = {};  // what is too many, and all that is left at the end
    };

    explicit Pool(Hooks hooks, std::size_t mostIdle = 10'000) : hooks(std::move(hooks)), mostIdle(mostIdle) {}
    ~Pool() { Clear(); }
    Pool(const Pool&) = delete;
    Pool& operator=(const Pool&) = delete;

    T Take() {
        const bool isNew = idle.empty();  // asked once: making one may return others
        T thing = isNew ? hooks.Make() : std::move(idle.back());
        if (!isNew) idle.pop_back();
        if (hooks.OnTake) hooks.OnTake(thing);
        return thing;
    }

    // Once only: two users of one thing are hard to find later.
    void Return(T thing) {
        if (std::ranges::find(idle, thing) != idle.end()) Fail("it was returned to the pool before");
        if (hooks.OnReturn) hooks.OnReturn(thing);
        if (idle.size() < mostIdle) {
            idle.push_back(std::move(thing));
        } else if (hooks.Destroy) {
            hooks.Destroy(thing);
        }
    }

    // Hands over all that rests here.
    std::vector<T> Drain() { return std::exchange(idle, {}); }
    void Clear() {
        for (T& thing : Drain()) {
            if (hooks.Destroy) hooks.Destroy(thing);
        }
    }
    std::size_t IdleCount() const { return idle.size(); }

private:
    Hooks hooks;
    std::size_t mostIdle;
    std::vector<T> idle;
};
