// Calls the callbacks of behaviours. Their owners (objects and canvases) report what is switched on, and the frame loop
// runs each step. An exception in one callback is logged and does not affect the others.
#pragma once

#include <functional>
#include <memory>
#include <string_view>
#include <utility>
#include <vector>

#include "engine/scene/behaviour.h"

// The behaviours of one class that get the same callback.
struct BehaviourList {
    std::pair<int, std::string_view> Key;  // FrameOrder and name of the class
    std::vector<Behaviour*> Members;       // null where a member left since the last run
    std::vector<char> Awake;               // for each member, whether it is to be called
    std::size_t Due = 0;                   // the count for this run; members added during it wait for the next
    bool HasGaps = false;
};

class Lifecycle {
public:
    // --- for the owners of behaviours

    // Registers a behaviour. Call it before anything else, with the most derived type.
    template <class T>
    void Add(T& behaviour) {
        Add(static_cast<Behaviour&>(behaviour), ClassOf<T>());
    }

    // Enables or disables a behaviour, calling OnCreated first if needed. It does nothing if the state is unchanged.
    void Switch(Behaviour& behaviour, bool on);

    // Marks a behaviour as awaiting destruction: it stays on until End, but gets no more start, frame or late
    // callbacks. Passing false withdraws the mark.
    void SetEnding(Behaviour& behaviour, bool ending);

    // Calls OnDisabled and OnDestroyed and ends its scopes; it may then be deleted. A second call does nothing.
    void End(Behaviour& behaviour);

    // Queues a callback for RunEnds. The callback must cope with its target having been destroyed in the meantime.
    void EndLater(std::function<void()> end) { ends.push_back(std::move(end)); }

    // Keeps a destroyed object's memory until after RunEnds, because its methods may still be on the stack.
    void DeleteLater(std::shared_ptr<void> ended) { toDelete.push_back(std::move(ended)); }

    // --- for the frame

    void RunStarts();
    void RunFrames();  // runs pending starts, then OnFrame class by class, in the order of enabling
    void RunLate();    // the same for the late callbacks
    void RunEnds();

private:
    friend class Behaviour;
    using Lists = std::vector<std::unique_ptr<BehaviourList>>;

    template <class T>
    static const BehaviourClass& ClassOf();

    void Add(Behaviour& behaviour, const BehaviourClass& type);
    void Join(Behaviour& behaviour);
    void Leave(Behaviour& behaviour);
    static BehaviourList& ListFor(const BehaviourClass& type, Lists& lists);
    static void Run(const Lists& lists, std::int32_t Behaviour::* place, void (Behaviour::*callback)(),
                    const char* name);

    Lists frames, lates;  // in update order
    std::vector<Behaviour*> starts;
    std::vector<std::function<void()>> ends;
    std::vector<std::shared_ptr<void>> toDelete;
};

namespace behaviour_detail {

// These are also false for a private callback, which is correct, since that must be an override.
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
