// What runs each frame, written as one list:
//
//     Feature map{"Map"};
//     map.Add<CollectSystem>();
//     map.Add<AreaUnlockSystem>();  // after collecting: an area opens in the frame of the find
//
// A system is any class with one or more of the steps Initialise, Execute, Cleanup and TearDown. A step's parameters
// are injected with The<T>(): void Execute(GameContext& game, Inventory& inventory). A feature has the same steps, so
// features nest. An exception in a system is logged with its name and the others still run. A system may run its own
// feature recursively.
//
// A system that has nothing to do without certain entities says so, and then costs nothing while there are none. It is
// executed once more after the last has gone:
//
//     static constexpr auto While = All<CompassCountdown>();
#pragma once

#include <memory>
#include <string>
#include <string_view>
#include <type_traits>
#include <utility>
#include <vector>

#include "base/core/the.h"
#include "ecs/members.h"

class Feature {
public:
    explicit Feature(std::string name = {}) : name(std::move(name)) {}
    ~Feature() { Clear(); }
    Feature(const Feature&) = delete;
    Feature& operator=(const Feature&) = delete;

    template <class S, class... Args>
    S& Add(Args&&... args) {
        auto holding = std::make_unique<Holding<S>>(std::forward<Args>(args)...);
        Holding<S>& member = *holding;
        constexpr bool hasStep = requires { &S::Initialise; } || requires { &S::Execute; } ||
                                 requires { &S::Cleanup; } || requires { &S::TearDown; };
        static_assert(hasStep, "a system has a public step: Initialise, Execute, Cleanup or TearDown");
        if constexpr (requires { &S::Initialise; }) SetStep<S, &S::Initialise>(member, Initialising);
        if constexpr (requires { &S::Execute; }) SetStep<S, &S::Execute>(member, Executing);
        if constexpr (requires { &S::Cleanup; }) SetStep<S, &S::Cleanup>(member, CleaningUp);
        if constexpr (requires { &S::TearDown; }) SetStep<S, &S::TearDown>(member, TearingDown);
        if constexpr (std::is_base_of_v<Feature, S>) member.Nested = &member.System;
        constexpr bool sleeps = requires { member.System.SleepAs(member); }, waits = requires { S::While; };
        member.Sleeps = sleeps || waits || member.Nested;
        member.Name = ShortName(__PRETTY_FUNCTION__);
        Take(std::move(holding));
        if constexpr (sleeps) member.System.SleepAs(member);
        if constexpr (waits) member.RunWhileAny(MembersOf(S::While));
        return member.System;
    }

    void Initialise() { Run(Initialising); }
    void Execute();
    void Cleanup() { Run(CleaningUp); }
    void TearDown() { Run(TearingDown); }

    // Destroys all systems, the last one first, so that others can be added. Do not call it from one of them.
    void Clear();

    // The systems that have a step, in the order in which they run it: "Map/CollectSystem".
    enum StepKind { Initialising, Executing, CleaningUp, TearingDown, StepCount };
    std::vector<std::string> Order(StepKind step) const;

private:
    struct Member : ecs::Wakeable {
        virtual ~Member() = default;
        void Wake() final { List->Wake(Place); }
        void RunWhileAny(ecs::Members& needed);
        bool IsStillNeeded() const;

        std::string Name;
        void (*Steps[StepCount])(Member&) = {};
        bool Forwards[StepCount] = {};  // a nested feature that only runs this step of its systems
        Feature* Nested = nullptr;
        bool Sleeps = false;  // executed only when woken: a reactive system, one with a While, or a nested feature
        ecs::Members* Needed = nullptr;  // the group of its While
        std::unique_ptr<ecs::Collector> Joined;
        Feature* List = nullptr;
        int Place = 0;
    };
    template <class S>
    struct Holding : Member {
        template <class... Args>
        explicit Holding(Args&&... args) : System(std::forward<Args>(args)...) {}
        S System;
    };

    template <class S, auto step>
    static void SetStep(Member& member, StepKind kind) {
        member.Steps[kind] = &Call<S, step>;
        member.Forwards[kind] = std::is_same_v<decltype(step), void (Feature::*)()>;
    }
    template <class S, auto step>
    static void Call(Member& member) {
        RunStep(static_cast<Holding<S>&>(member).System, step);
    }
    template <class S, class Base, class... Services>
    static void RunStep(S& system, void (Base::*step)(Services&...)) {
        (system.*step)(The<std::remove_const_t<Services>>()...);
    }

    static std::string ShortName(std::string_view prettyFunction);
    void Take(std::unique_ptr<Member> member);
    void NoteStep(StepKind step, int place);
    void StayAwake(int place);
    void Wake(int place);
    void Run(StepKind step);
    static void Run(Member& member, StepKind step);
    static const std::string& TitleOf(const Member& member);

    std::string name;
    std::vector<std::unique_ptr<Member>> members;
    ecs::PendingSet awake;
    std::vector<int> placesWith[StepCount];  // of the members that have this step, ascending
    Member* self = nullptr;                  // this feature's entry in its parent feature
};
