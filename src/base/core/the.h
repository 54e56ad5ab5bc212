// The one instance of a long-lived service: The<Audio>().Play(...). Whoever makes a service provides it for as long as
// it lives; a test provides its own in the same way.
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

// Fails loudly where nobody provides a T.
template <class T>
T& The() {
    T* service = Provide<T>::Current();
    if (!service) FailMissingService(__PRETTY_FUNCTION__);
    return *service;
}

// Null where nobody provides a T.
template <class T>
T* Maybe() {
    return Provide<T>::Current();
}

// A service that is within reach as long as it lives.
template <class T>
struct Provided : T {
    template <class... Args>
    explicit Provided(Args&&... args) : T(std::forward<Args>(args)...) {}
    Provide<T> Here{*this};
};
