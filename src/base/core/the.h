// A service locator for long-lived services: The<Audio>().Play(...). The owner of a service registers it with a Provide
// object; tests register their own instances in the same way.
//
//     Audio audio;
//     Provide<Audio> here{audio};
#pragma once

#include <utility>

template <class T>
class Provide {
public:
    explicit Provide(T& service) : before(current) { current = &service; }
    ~Provide() { current = before; }
    Provide(const Provide&) = delete;
    Provide& operator=(const Provide&) = delete;

    static T* Current() { return current; }

private:
    static inline T* current = nullptr;
    T* before;
};

[[noreturn]] void FailMissingService(const char* where);

// Throws if no T is provided.
template <class T>
T& The() {
    T* service = Provide<T>::Current();
    if (!service) FailMissingService(__PRETTY_FUNCTION__);
    return *service;
}

// Returns null if no T is provided.
template <class T>
T* Maybe() {
    return Provide<T>::Current();
}

// A service that provides itself for its whole lifetime.
template <class T>
struct Provided : T {
    template <class... Args>
    explicit Provided(Args&&... args) : T(std::forward<Args>(args)...) {}
    Provide<T> Provider{*this};
};
