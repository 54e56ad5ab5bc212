#include "ecs/feature.h"

#include "base/core/error.h"
#include "base/core/log.h"

namespace {
const Logger logger{"Systems"};
}

// "S &Feature::Add(Args &&...) [S = map::CollectSystem, Args = <>]" holds the name of the system.
std::string Feature::ShortName(std::string_view prettyFunction) {
    prettyFunction.remove_prefix(prettyFunction.find("[S = ") + 5);
    prettyFunction = prettyFunction.substr(0, prettyFunction.find_first_of(",]"));
    return std::string(prettyFunction.substr(prettyFunction.rfind(':') + 1));
}

void Feature::Take(std::unique_ptr<Member> added) {
    Member& member = *members.emplace_back(std::move(added));
    member.List = this;
    member.Place = static_cast<int>(members.size()) - 1;
    if (member.Place > ecs::LastPlace) Fail("'{}' has too many systems for one list: nest some", name);
    for (int step = 0; step < StepCount; ++step) {
        if (member.Has(static_cast<StepKind>(step))) NoteStep(static_cast<StepKind>(step));
    }
    if (member.Nested) {
        member.Nested->self = &member;
        // The nested feature's systems could not wake this feature before it was added.
        Wake(member.Place);
        for (const auto& inner : member.Nested->members) {
            if (inner->Steps[Executing] && !inner->Sleeps) StayAwake(member.Place);
        }
    }
    if (member.Steps[Executing] && !member.Sleeps) StayAwake(member.Place);
}

void Feature::Clear() {
    // Destroy in reverse order, since later systems may depend on earlier ones.
    while (!members.empty()) members.pop_back();
    awake = {};
}

void Feature::NoteStep(StepKind step) {
    hasStep[step] = true;
    if (self) self->List->NoteStep(step);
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
        if (!member.Sleeps) awake.Wake(place);
        Run(member, Executing);
    }
}

void Feature::Run(StepKind step) {
    for (std::size_t i = 0; i < members.size(); ++i) {
        if (members[i]->Has(step)) Run(*members[i], step);
    }
}

void Feature::Run(Member& member, StepKind step) {
    Guarded(logger, member.Name, [&] { member.Steps[step](member); });
}

std::vector<std::string> Feature::Order() const {
    std::vector<std::string> order;
    for (const auto& member : members) {
        if (!member->Nested) order.push_back(member->Name);
        for (const std::string& inner : member->Nested ? member->Nested->Order() : std::vector<std::string>()) {
            order.push_back(TitleOf(*member) + "/" + inner);
        }
    }
    return order;
}

const std::string& Feature::TitleOf(const Member& member) {
    return member.Nested && !member.Nested->name.empty() ? member.Nested->name : member.Name;
}
