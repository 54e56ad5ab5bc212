/*
 * Behaviours are held in one list per class and callback, which a run walks by index. Add picks
 * the lists, Switch and SetEnding put a behaviour into them or take it out, and RunStarts,
 * RunFrames and RunLate make the calls. Leaving only blanks a slot, so a callback may switch or
 * destroy behaviours while a list is being walked; the next run closes the gaps. Deferred ends and
 * the release of memory wait for RunEnds.
 */
#include "engine/scene/lifecycle.h"

#include <algorithm>

#include "base/core/error.h"
#include "base/core/log.h"

static Logger logger{"Lifecycle"};

namespace {

// Flags set before the call stay set when the callback throws, so a behaviour whose OnCreated
// failed still counts as created and is enabled next.
void Call(Behaviour& behaviour, void (Behaviour::*callback)(), const char* name) {
    try {
        (behaviour.*callback)();
    } catch (const std::exception& error) {
        logger.Error("{}: {}: {}", behaviour.Path(), name, error.what());
    } catch (...) {
        logger.Error("{}: {}: failed without a reason", behaviour.Path(), name);
    }
}

// Moves the members forward in place, keeping their order, and tells each its new index: in {A,
// null, B}, B goes from place 2 to 1.
void CloseGaps(BehaviourList& list, std::int32_t Behaviour::* place) {
    std::size_t kept = 0;
    for (std::size_t i = 0; i < list.Members.size(); ++i) {
        Behaviour* behaviour = list.Members[i];
        if (!behaviour) continue;
        behaviour->*place = static_cast<std::int32_t>(kept);
        list.Members[kept] = behaviour;
        list.Awake[kept++] = list.Awake[i];
    }
    list.Members.resize(kept);
    list.Awake.resize(kept);
}

}  // namespace

void Lifecycle::Add(Behaviour& behaviour, const BehaviourClass& type) {
    behaviour.type = &type;
    if (type.HasFrame) behaviour.frames = &ListFor(type, frames);
    if (type.HasLate) behaviour.lates = &ListFor(type, lates);
}

// The lists are sorted by order, then name, so a class with order -1 runs before one with 0.
// Behaviours keep a pointer to their list, which stays valid on insertion because the vector holds
// the lists by unique_ptr.
BehaviourList& Lifecycle::ListFor(const BehaviourClass& type, Lists& lists) {
    const std::pair key{type.FrameOrder, type.Name};
    const auto place = std::ranges::lower_bound(lists, key, {}, [](const auto& list) { return list->Key; });
    if (place != lists.end() && (*place)->Key == key) return **place;
    return **lists.insert(place, std::make_unique<BehaviourList>(BehaviourList{key}));
}

void Behaviour::SetAwake(bool value) {
    awake = value;
    // Outside the list the value is only remembered, and Join copies it in later.
    if (framePlace >= 0) frames->Awake[static_cast<std::size_t>(framePlace)] = value;
}

void Lifecycle::Switch(Behaviour& behaviour, bool on) {
    if (behaviour.on == on || behaviour.ended) return;
    if (!behaviour.type) Fail("{}: switched on before it was added", behaviour.Path());
    behaviour.on = on;

    // A callback may switch or destroy the behaviour. The nested call then finishes the work, and this one returns.
    if (on) {
        if (!behaviour.created) {
            behaviour.created = true;
            Call(behaviour, &Behaviour::OnCreated, "created");
            // If OnCreated switched it off, there is nothing to undo yet. If it switched it off
            // and on again, the nested call has already enabled it.
            if (!behaviour.on || behaviour.enabled) return;
        }
        behaviour.enabled = true;
        behaviour.WhileOn.Reopen();
        // Joins before the callback, so that switching off within OnEnabled finds the places to
        // leave.
        Join(behaviour);
        Call(behaviour, &Behaviour::OnEnabled, "enabled");
    } else if (behaviour.enabled) {
        behaviour.enabled = false;
        Leave(behaviour);
        Call(behaviour, &Behaviour::OnDisabled, "disabled");
        // If OnDisabled switched it on again, WhileOn has been reopened for the new period and
        // must stay open.
        if (!behaviour.on) behaviour.WhileOn.End();
    }
}

void Lifecycle::SetEnding(Behaviour& behaviour, bool ending) {
    if (behaviour.ending == ending || behaviour.ended) return;
    behaviour.ending = ending;
    if (!behaviour.enabled) return;
    if (ending) {
        Leave(behaviour);
    } else {
        Join(behaviour);
    }
}

void Lifecycle::End(Behaviour& behaviour) {
    if (behaviour.ended) return;
    // Set first, so that Join refuses if OnDisabled switches the behaviour on again.
    behaviour.ending = true;
    Switch(behaviour, false);
    if (behaviour.ended) return;  // OnDisabled destroyed it
    behaviour.ended = true;
    if (behaviour.created) Call(behaviour, &Behaviour::OnDestroyed, "destroyed");
    behaviour.Life.End();
}

void Lifecycle::Join(Behaviour& behaviour) {
    if (behaviour.ending) return;
    if (!behaviour.started) {
        if (behaviour.type->HasStart) {
            behaviour.startPlace = static_cast<std::int32_t>(starts.size());
            starts.push_back(&behaviour);
        } else {
            behaviour.started = true;
        }
    }
    const auto join = [&](BehaviourList* list, std::int32_t& place, bool isAwake) {
        if (!list) return;
        place = static_cast<std::int32_t>(list->Members.size());
        list->Members.push_back(&behaviour);
        list->Awake.push_back(isAwake);
    };
    join(behaviour.frames, behaviour.framePlace, behaviour.awake);
    join(behaviour.lates, behaviour.latePlace, true);
}

void Lifecycle::Leave(Behaviour& behaviour) {
    if (behaviour.startPlace >= 0) starts[std::exchange(behaviour.startPlace, -1)] = nullptr;
    const auto leave = [](BehaviourList* list, std::int32_t& place) {
        if (place < 0) return;
        const auto gap = static_cast<std::size_t>(std::exchange(place, -1));
        list->Members[gap] = nullptr;
        // Run looks only at Awake, so this is what keeps it from using the null member.
        list->Awake[gap] = false;
        list->HasGaps = true;
    };
    leave(behaviour.frames, behaviour.framePlace);
    leave(behaviour.lates, behaviour.latePlace);
}

void Lifecycle::RunStarts() {
    // OnStart may create more behaviours, which start in this same loop.
    for (std::size_t i = 0; i < starts.size(); ++i) {
        Behaviour* behaviour = starts[i];
        if (!behaviour) continue;
        // Both are set before the call, so that switching off and on within OnStart neither
        // touches this slot nor queues a second start.
        behaviour->startPlace = -1;
        behaviour->started = true;
        Call(*behaviour, &Behaviour::OnStart, "start");
    }
    starts.clear();
}

void Lifecycle::RunFrames() {
    RunStarts();
    Run(frames, &Behaviour::framePlace, &Behaviour::OnFrame, "frame");
}

void Lifecycle::RunLate() {
    RunStarts();
    Run(lates, &Behaviour::latePlace, &Behaviour::OnLate, "late");
}

void Lifecycle::Run(const Lists& lists, std::int32_t Behaviour::* place, void (Behaviour::*callback)(),
                    const char* name) {
    for (const auto& list : lists) {
        // Gaps are closed before the first callback, since places must not shift during the walk.
        if (std::exchange(list->HasGaps, false)) CloseGaps(*list, place);
        list->Due = list->Members.size();
    }
    // By index, because a callback may add a class. It is not due in this run, and neither is a list that is over.
    for (std::size_t i = 0; i < lists.size(); ++i) {
        BehaviourList& list = *lists[i];
        const auto nextAwake = [&](std::size_t from) {
            const auto begin = list.Awake.begin(), end = begin + static_cast<std::ptrdiff_t>(list.Due);
            return static_cast<std::size_t>(std::find(begin + static_cast<std::ptrdiff_t>(from), end, true) - begin);
        };
        for (std::size_t at = nextAwake(0); at < list.Due; at = nextAwake(at + 1)) {
            Call(*list.Members[at], callback, name);
        }
        // If a callback inserts a class in front, this list moves to i + 1 and comes up again, but
        // with nothing due.
        list.Due = 0;
    }
}

void Lifecycle::RunEnds() {
    for (std::size_t i = 0; i < ends.size(); ++i) {
        const std::function<void()> end = std::move(ends[i]);  // moved out: the vector may reallocate
        Guarded(logger, "deferred end", end);
    }
    ends.clear();
    // Taken out first, so that destructors may call DeleteLater without changing the vector being
    // destroyed.
    const std::vector<std::shared_ptr<void>> gone = std::exchange(toDelete, {});
}
