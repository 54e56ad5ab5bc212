// What runs each frame, written as one list:
//
//     Feature map{"Map"};
//     map.Add<CollectSystem>();
//     map.Add<AreaUnlockSystem>();  // after collecting: an area opens in the frame of the find
//
// A system is any class with some of the steps Initialise, Execute, Cleanup and TearDown. A step is handed what it
// names: void Execute(GameContext& game, Inventory& inventory). A feature has the same steps, so features nest. A
// system that fails is logged by name and the others go on. The list may run inside one of its own systems.
#pragma once

#include <array>
#include <memory>
#include <string>
#include <string_view>
#include <type_traits>
#include <utility>
#include <vector>

#include "base/the.h"
#include "ecs/core/changes.h"

class Feature {
public:
    explicit Feature(std::string name = {}) : name(std::move(name)) {}
    Feature(const Feature&) = delete;
    Feature& operator=(const Feature&) = delete;

    template <class S, class... Args>
    S& Add(Args&&... args) {
        auto holding = std::make_unique<Holding<S>>(std::forward<Args>(args)...);
        S& system = holding->System;
        constexpr bool hasStep = requires { &S::Initialise; } || requires { &S::Execute; } ||
                                 requires { &S::Cleanup; } || requires { &S::TearDown; };
        static_assert(hasStep, "a system has a public step: Initialise, Execute, Cleanup or TearDown");
        if constexpr (requires { &S::Initialise; }) holding->Steps[Initialising] = &Call<S, &S::Initialise>;
        if constexpr (requires { &S::Execute; }) holding->Steps[Executing] = &Call<S, &S::Execute>;
        if constexpr (requires { &S::Cleanup; }) holding->Steps[CleaningUp] = &Call<S, &S::Cleanup>;
        if constexpr (requires { &S::TearDown; }) holding->Steps[TearingDown] = &Call<S, &S::TearDown>;
        if constexpr (requires { system.Waiting(); }) holding->Waiting = &system.Waiting();
        if constexpr (std::is_base_of_v<Feature, S>) holding->Nested = &system;
        holding->Name = ShortName(__PRETTY_FUNCTION__);
        Take(std::move(holding));
        return system;
    }

    void Initialise() { Run(Initialising); }
    void Execute() { Run(Executing); }
    void Cleanup() { Run(CleaningUp); }
    void TearDown() { Run(TearingDown); }

    // Ends all members, which frees the place for others.
    void Clear();

    // The tree of systems with the microseconds each took when it last ran.
    std::string Describe() const;

private:
    enum StepKind { Initialising, Executing, CleaningUp, TearingDown, StepCount };

    struct Member {
        virtual ~Member() = default;
        std::string Name;
        void (*Steps[StepCount])(Member&) = {};
        const ecs::Changes* Waiting = nullptr;  // a reactive system sleeps while this is empty
        const Feature* Nested = nullptr;
        float Microseconds[StepCount] = {};
    };
    template <class S>
    struct Holding : Member {
        template <class... Args>
        explicit Holding(Args&&... args) : System(std::forward<Args>(args)...) {}
        S System;
    };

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
    void Run(StepKind step);
    void Describe(std::string& text, int depth) const;

    std::string name;
    std::vector<std::unique_ptr<Member>> members;
    std::array<std::vector<Member*>, StepCount> steps;
};
