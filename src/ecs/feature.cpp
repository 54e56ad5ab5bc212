#include "ecs/feature.h"

#include <fmt/format.h>

#include <chrono>

#include "base/log.h"

namespace {
const Logger logger{"Systems"};
}

// "S &Feature::Add(Args &&...) [S = map::CollectSystem, Args = <>]" holds the name of the system.
std::string Feature::ShortName(std::string_view prettyFunction) {
    prettyFunction.remove_prefix(prettyFunction.find("[S = ") + 5);
    prettyFunction = prettyFunction.substr(0, prettyFunction.find_first_of(",]"));
    return std::string(prettyFunction.substr(prettyFunction.rfind(':') + 1));
}

void Feature::Take(std::unique_ptr<Member> member) {
    for (int step = 0; step < StepCount; ++step) {
        if (member->Steps[step]) steps[step].push_back(member.get());
    }
    members.push_back(std::move(member));
}

void Feature::Clear() {
    for (auto& step : steps) step.clear();
    // The last one first, as they may build on one another.
    while (!members.empty()) members.pop_back();
}

void Feature::Run(StepKind step) {
    using Clock = std::chrono::steady_clock;
    Clock::time_point begin;
    bool isMeasured = false;
    for (std::size_t i = 0; i < steps[step].size(); ++i) {
        Member& member = *steps[step][i];
        if (member.Waiting && step == Executing && member.Waiting->IsEmpty()) continue;
        if (!std::exchange(isMeasured, true)) begin = Clock::now();
        Guarded(logger, member.Name, [&] { member.Steps[step](member); });
        const Clock::time_point end = Clock::now();
        member.Microseconds[step] = std::chrono::duration<float, std::micro>(end - begin).count();
        begin = end;
    }
}

std::string Feature::Describe() const {
    std::string text = fmt::format("{}\n", name);
    Describe(text, 1);
    return text;
}

void Feature::Describe(std::string& text, int depth) const {
    for (const auto& member : members) {
        const std::string& title =
            member->Nested && !member->Nested->name.empty() ? member->Nested->name : member->Name;
        text += fmt::format("{:{}}{} {:.1f} us\n", "", depth * 2, title,
                            member->Microseconds[Executing] + member->Microseconds[CleaningUp]);
        if (member->Nested) member->Nested->Describe(text, depth + 1);
    }
}
