/*
 * Runs a list of systems step by step and lets such lists nest. Take gives an added system its
 * place, a number that then stands for it in placesWith, the sorted places that have a step, and
 * in awake, the places due in Execute. Initialise, Cleanup and TearDown go through placesWith,
 * Execute through awake alone. New steps and wakes are passed up through self, a nested feature's
 * entry in its parent, so that a frame started at the top reaches the systems further down.
 */
#include "ecs/feature.h"

#include <algorithm>

#include "base/core/error.h"
#include "base/core/log.h"

namespace {
const Logger logger{"Systems"};
}

// "S &Feature::Add(Args &&...) [S = map::CollectSystem<map::Item>, Args = <>]" gives "CollectSystem<Item>".
std::string Feature::ShortName(std::string_view prettyFunction) {
    const std::size_t begin = prettyFunction.find("[S = ") + 5;
    std::string name(prettyFunction.substr(begin, prettyFunction.rfind(", Args = ") - begin));
    for (std::size_t colons; (colons = name.find("::")) != name.npos;) {
        // In "CollectSystem<map::Item>" colons is 17 and the '<' is at 13, so scope is 14 and the
        // five characters of "map::" go.
        const std::size_t scope = name.find_last_of("<,", colons) + 1;  // 0 without a template
        name.erase(scope, colons + 2 - scope);
    }
    return name;
}

void Feature::Take(std::unique_ptr<Member> added) {
    Member& member = *members.emplace_back(std::move(added));
    member.List = this;
    member.Place = static_cast<int>(members.size()) - 1;
    if (member.Place > ecs::LastPlace) Fail("'{}' has too many systems for one list: nest some", name);
    for (int step = 0; step < StepCount; ++step) {
        // A nested feature that only forwards a step has it once one of its systems does. NoteStep
        // reports the systems that join later.
        const bool hasStep =
            member.Forwards[step] ? !member.Nested->placesWith[step].empty() : member.Steps[step] != nullptr;
        if (hasStep) NoteStep(static_cast<StepKind>(step), member.Place);
    }
    if (member.Nested) {
        member.Nested->self = &member;
        // The nested feature's systems could not wake this feature before it was added.
        Wake(member.Place);
        for (const auto& inner : member.Nested->members) {
            // An inner feature with a system that runs each frame has already lost its Sleeps in
            // StayAwake, so looking one level down is enough.
            if (inner->Steps[Executing] && !inner->Sleeps) StayAwake(member.Place);
        }
    }
    if (member.Steps[Executing] && !member.Sleeps) StayAwake(member.Place);
}

void Feature::Clear() {
    // Destroy in reverse order, since later systems may depend on earlier ones.
    while (!members.empty()) members.pop_back();
    // Places left here would point at members that no longer exist.
    awake = {};
    for (std::vector<int>& places : placesWith) places.clear();
}

void Feature::NoteStep(StepKind step, int place) {
    std::vector<int>& places = placesWith[step];
    const auto at = std::ranges::lower_bound(places, place);
    if (at == places.end() || *at != place) places.insert(at, place);
    // A feature that declares the step itself is listed by its parent from the start, so only
    // forwarded steps go up.
    if (self && self->Forwards[step]) self->List->NoteStep(step, self->Place);
}

void Feature::Member::RunWhileAny(ecs::Members& needed) {
    Needed = &needed;
    Joined = std::make_unique<ecs::Collector>(std::vector<ecs::Watch>{{&needed, true, false}});
    Joined->SetWakeTarget(*this);
    // Joined hears of entities that enter from now on. Those already in the group need this first
    // wake, which uses List and Place and so has to follow Take.
    if (needed.Count() > 0) Wake();
}

bool Feature::Member::IsStillNeeded() const {
    if (!Needed) return false;
    Joined->Clear();
    // Execute asks this before the run, so entities that the run removes still count. Hence the
    // one extra run after the last has gone.
    return Needed->Count() > 0;
}

void Feature::StayAwake(int place) {
    members[place]->Sleeps = false;
    awake.Wake(place);
    if (self) self->List->StayAwake(self->Place);
}

void Feature::Wake(int place) {
    awake.Wake(place);
    if (self) self->Wake();
}

void Feature::Execute() {
    // A later system that is woken during this loop runs in this frame, an earlier one in the next.
    for (int place = awake.Next(0); place >= 0; place = awake.Next(place + 1)) {
        Member& member = *members[place];
        if (!member.Sleeps) {
            // The parents need no wake here, since StayAwake keeps them running too. A sleeper's
            // Wake has to climb.
            awake.Wake(place);
        } else if (member.IsStillNeeded()) {
            Wake(place);
        }
        Run(member, Executing);
    }
}

void Feature::Run(StepKind step) {
    // A system may add others meanwhile.
    const std::vector<int>& places = placesWith[step];
    for (auto next = places.begin(); next != places.end();) {
        const int place = *next;
        Run(*members[static_cast<std::size_t>(place)], step);
        // An insertion may invalidate next, so the position is found again from the place. With
        // places {0, 2}, a system that 0 adds at 3 still runs in this pass.
        next = std::ranges::upper_bound(places, place);
    }
}

void Feature::Run(Member& member, StepKind step) {
    Guarded(logger, member.Name, [&] { member.Steps[step](member); });
}

std::vector<std::string> Feature::Order(StepKind step) const {
    std::vector<std::string> order;
    for (const int place : placesWith[step]) {
        const Member& member = *members[static_cast<std::size_t>(place)];
        // A forwarding feature has no work of its own in this step, so only its systems are
        // listed.
        if (!member.Forwards[step]) order.push_back(TitleOf(member));
        for (const std::string& inner : member.Nested ? member.Nested->Order(step) : std::vector<std::string>()) {
            order.push_back(TitleOf(member) + "/" + inner);
        }
    }
    return order;
}

const std::string& Feature::TitleOf(const Member& member) {
    return member.Nested && !member.Nested->name.empty() ? member.Nested->name : member.Name;
}
