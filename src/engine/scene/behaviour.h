// The base class of world components and canvas views. Both get the same lifecycle callbacks:
//
//     created     once, when it is first switched on; below something switched off nothing runs, yet its methods may be
//                 called, so neighbours are looked up on first use
//     enabled     each time it is switched on, disabled each time it is switched off: at once, inside the call
//     start       once, before its first frame callback and before it is first drawn
//     frame, late every frame while switched on; frame only while awake
//     destroyed   once, if it was ever created
//
// The owning object or canvas switches the behaviour on and off; Lifecycle makes the calls.
#pragma once

#include <cstdint>
#include <string>
#include <string_view>
#include <type_traits>

#include "base/tasks/scope.h"

struct BehaviourList;

// Describes a behaviour class: which callbacks it overrides, and its position in the update order.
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

    // Overrides must be public.
    virtual void OnCreated() {}
    virtual void OnEnabled() {}
    virtual void OnStart() {}
    virtual void OnFrame() {}
    virtual void OnLate() {}
    virtual void OnDisabled() {}
    virtual void OnDestroyed() {}

    // Identifies it in messages: "Map/Area3/Teddy (ItemView)".
    virtual std::string Path() const { return std::string(ClassName()); }

    std::string_view ClassName() const { return type ? type->Name : std::string_view("Behaviour"); }
    bool IsOn() const { return on; }          // it and all its owners are switched on
    bool IsEnding() const { return ending; }  // destruction is pending; it is still usable

    // Tasks, tweens, subscriptions and locks end with the scope they start in.
    Scope Life{"life"};         // until it is destroyed
    Scope WhileOn{"while on"};  // until it is next switched off

protected:
    // OnFrame is not called between Sleep and Wake, so waiting for something to happen costs nothing. Wake before the
    // class's turn in a frame, and it is called in that frame.
    void Sleep() { SetAwake(false); }
    void Wake() { SetAwake(true); }

private:
    friend class Lifecycle;
    void SetAwake(bool value);

    const BehaviourClass* type = nullptr;
    BehaviourList *frames = nullptr, *lates = nullptr;              // its class's lists, if it has these callbacks
    std::int32_t framePlace = -1, latePlace = -1, startPlace = -1;  // indices in the lifecycle's lists
    bool on = false, created = false, enabled = false, started = false, ending = false, ended = false;
    bool awake = true;
};
