// Calls the callbacks of behaviours. Who carries behaviours (the objects of the world, the canvas) tells it what is
// switched on; the frame function tells it when each step is due. Every callback runs behind a guard of its own.
#pragma once

#include <functional>
#include <map>
#include <memory>
#include <utility>
#include <vector>

#include "engine/scene/behaviour.h"

struct BehaviourList {
    std::vector<Behaviour*> Members;  // null where one left since the last run
    std::size_t Due = 0;              // who joins during a run waits for the next one
    bool HasGaps = false;
};

struct BehaviourLists {
    BehaviourList Frame, Late;
};

class Lifecycle {
public:
    // --- for those who carry behaviours

    // First of all, with the class that was really made.
    template <class T>
    void Add(T& behaviour) {
        Add(static_cast<Behaviour&>(behaviour), ClassOf<T>());
    }

    // Created if need be, then enabled or disabled. Does nothing when it already is so.
    void Switch(Behaviour& behaviour, bool on);

    // Its end was asked for: no start, frame or late callback any more, though it stays on until End. False when
    // something saved it.
    void SetEnding(Behaviour& behaviour, bool ending);

    // Disabled and destroyed, and all that lives in its scope ends. What is left may be deleted. Harmless twice.
    void End(Behaviour& behaviour);

    // Runs in the step of the deferred ends, in the order of the calls. Must cope with what ended in the meantime.
    void EndLater(std::function<void()> end) { ends.push_back(std::move(end)); }

    // What has ended may still be on the stack, so its memory goes after the deferred ends.
    void Bury(std::shared_ptr<void> ended) { buried.push_back(std::move(ended)); }

    // --- for the frame

    void RunStarts();
    void RunFrames();  // class by class, within a class as they were switched on; starts first
    void RunLate();    // the same for the late callbacks
    void RunEnds();

private:
    template <class T>
    static const BehaviourClass& ClassOf();

    void Add(Behaviour& behaviour, const BehaviourClass& type);
    void Join(Behaviour& behaviour);
    void Leave(Behaviour& behaviour);
    void Run(BehaviourList BehaviourLists::* list, std::int32_t Behaviour::* place, void (Behaviour::*callback)(),
             const char* name);

    // In the order in which they run. The nodes stay where they are when a callback brings a new class.
    std::map<std::pair<int, std::string_view>, BehaviourLists> classes;
    std::vector<Behaviour*> starts;
    std::vector<std::function<void()>> ends;
    std::vector<std::shared_ptr<void>> buried;
};

namespace behaviour_detail {

// A callback that is private in its class cannot be looked at from here, but then it is surely overridden.
template <class T>
concept InheritsStart = std::is_same_v<decltype(&T::OnStart), void (Behaviour::*)()>;
template <class T>
concept InheritsFrame = std::is_same_v<decltype(&T::OnFrame), void (Behaviour::*)()>;
template <class T>
concept InheritsLate = std::is_same_v<decltype(&T::OnLate), void (Behaviour::*)()>;

template <class T>
constexpr int FrameOrderOf() {
    if constexpr (requires { T::FrameOrder; }) return T::FrameOrder;
    return 0;
}

template <class T>
constexpr std::string_view NameOf() {
    std::string_view name = __PRETTY_FUNCTION__;
    name.remove_prefix(name.find("T = ") + 4);
    return name.substr(0, name.find_first_of(";]"));
}

}  // namespace behaviour_detail

template <class T>
const BehaviourClass& Lifecycle::ClassOf() {
    using namespace behaviour_detail;
    static constexpr BehaviourClass type{.Name = NameOf<T>(),
                                         .FrameOrder = FrameOrderOf<T>(),
                                         .HasStart = !InheritsStart<T>,
                                         .HasFrame = !InheritsFrame<T>,
                                         .HasLate = !InheritsLate<T>};
    return type;
}
