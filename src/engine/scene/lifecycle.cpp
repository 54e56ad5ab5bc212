#include "engine/scene/lifecycle.h"

#include "base/core/error.h"
#include "base/core/log.h"

static Logger logger{"Lifecycle"};

namespace {

void Call(Behaviour& behaviour, void (Behaviour::*callback)(), const char* name) {
    try {
        (behaviour.*callback)();
    } catch (const std::exception& error) {
        logger.Error("{}: {}: {}", behaviour.Path(), name, error.what());
    } catch (...) {
        logger.Error("{}: {}: failed without a reason", behaviour.Path(), name);
    }
}

}  // namespace

void Lifecycle::Add(Behaviour& behaviour, const BehaviourClass& type) {
    behaviour.type = &type;
    if (type.HasFrame || type.HasLate) behaviour.lists = &classes[{type.FrameOrder, type.Name}];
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
            if (!behaviour.on || behaviour.enabled) return;
        }
        behaviour.enabled = true;
        behaviour.WhileOn.Reopen();
        Join(behaviour);
        Call(behaviour, &Behaviour::OnEnabled, "enabled");
    } else if (behaviour.enabled) {
        behaviour.enabled = false;
        Leave(behaviour);
        Call(behaviour, &Behaviour::OnDisabled, "disabled");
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
    const auto join = [&](BehaviourList& list, std::int32_t& place) {
        place = static_cast<std::int32_t>(list.Members.size());
        list.Members.push_back(&behaviour);
    };
    if (behaviour.type->HasFrame) join(behaviour.lists->Frame, behaviour.framePlace);
    if (behaviour.type->HasLate) join(behaviour.lists->Late, behaviour.latePlace);
}

void Lifecycle::Leave(Behaviour& behaviour) {
    if (behaviour.startPlace >= 0) starts[std::exchange(behaviour.startPlace, -1)] = nullptr;
    const auto leave = [](BehaviourList& list, std::int32_t& place) {
        if (place < 0) return;
        list.Members[std::exchange(place, -1)] = nullptr;
        list.HasGaps = true;
    };
    if (!behaviour.lists) return;
    leave(behaviour.lists->Frame, behaviour.framePlace);
    leave(behaviour.lists->Late, behaviour.latePlace);
}

void Lifecycle::RunStarts() {
    // OnStart may create more behaviours, which start in this same loop.
    for (std::size_t i = 0; i < starts.size(); ++i) {
        Behaviour* behaviour = starts[i];
        if (!behaviour) continue;
        behaviour->startPlace = -1;
        behaviour->started = true;
        Call(*behaviour, &Behaviour::OnStart, "start");
    }
    starts.clear();
}

void Lifecycle::RunFrames() {
    RunStarts();
    Run(&BehaviourLists::Frame, &Behaviour::framePlace, &Behaviour::OnFrame, "frame");
}

void Lifecycle::RunLate() {
    RunStarts();
    Run(&BehaviourLists::Late, &Behaviour::latePlace, &Behaviour::OnLate, "late");
}

void Lifecycle::Run(BehaviourList BehaviourLists::* which, std::int32_t Behaviour::* place,
                    void (Behaviour::*callback)(), const char* name) {
    for (auto& [key, lists] : classes) {
        BehaviourList& list = lists.*which;
        if (std::exchange(list.HasGaps, false)) {
            std::size_t kept = 0;
            for (Behaviour* behaviour : list.Members) {
                if (!behaviour) continue;
                behaviour->*place = static_cast<std::int32_t>(kept);
                list.Members[kept++] = behaviour;
            }
            list.Members.resize(kept);
        }
        list.Due = list.Members.size();
    }
    for (auto& [key, lists] : classes) {
        BehaviourList& list = lists.*which;
        for (std::size_t i = 0; i < list.Due; ++i) {
            if (list.Members[i]) Call(*list.Members[i], callback, name);
        }
        list.Due = 0;
    }
}

void Lifecycle::RunEnds() {
    for (std::size_t i = 0; i < ends.size(); ++i) {
        const std::function<void()> end = std::move(ends[i]);  // moved out: the vector may reallocate
        Guarded(logger, "deferred end", end);
    }
    ends.clear();
    const std::vector<std::shared_ptr<void>> gone = std::exchange(toDelete, {});
}
