// What lives in the world and on the canvas: created, switched on and off, run each frame and ended by the same rules.
//
//     created     once, when it is first switched on; below something switched off nothing runs, yet its methods may be
//                 called, so neighbours are looked up on first use
//     enabled     each time it is switched on, disabled each time it is switched off: at once, inside the call
//     start       once, before its first frame callback and before it is first drawn
//     frame, late every frame while switched on
//     destroyed   once, if it was ever created
//
// The object that carries the behaviour (or the canvas) switches it; Lifecycle makes the calls.
#pragma once

#include <cstdint>
#include <string>
#include <string_view>
#include <type_traits>

#include "base/tasks/scope.h"

struct BehaviourLists;

// What the frame needs to know of a class: which callbacks it has, and its place among the others.
struct BehaviourClass {
    std::string_view Name;
    int FrameOrder = 0;  // classes run by this number, then by name; a class sets it with a static FrameOrder
    bool HasStart = false, HasFrame = false, HasLate = false;
};

class Behaviour {
public:
    Behaviour() { WhileOn.End(); }
    virtual ~Behaviour() = default;
    Behaviour(const Behaviour&) = delete;
    Behaviour& operator=(const Behaviour&) = delete;

    // Public in every class that overrides them.
    virtual void OnCreated() {}
    virtual void OnEnabled() {}
    virtual void OnStart() {}
    virtual void OnFrame() {}
    virtual void OnLate() {}
    virtual void OnDisabled() {}
    virtual void OnDestroyed() {}

    // Where it is, for messages: "Map/Area3/Teddy (ItemView)".
    virtual std::string Path() const { return std::string(ClassName()); }

    std::string_view ClassName() const { return type ? type->Name : std::string_view("Behaviour"); }
    bool IsOn() const { return on; }          // switched on, with all that carries it
    bool IsEnding() const { return ending; }  // its end was asked for; it can still be read and changed

    // Tasks, tweens, subscriptions and locks end with the scope they start in.
    Scope Life{"life"};         // until it is destroyed
    Scope WhileOn{"while on"};  // until it is next switched off

private:
    friend class Lifecycle;

    const BehaviourClass* type = nullptr;
    BehaviourLists* lists = nullptr;                                // of its class
    std::int32_t framePlace = -1, latePlace = -1, startPlace = -1;  // in the lifecycle's lists
    bool on = false, created = false, enabled = false, started = false, ending = false, ended = false;
};
