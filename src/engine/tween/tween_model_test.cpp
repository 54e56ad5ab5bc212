// Random trees of sequences, played by the real thing and by a model that is nothing but intervals of time.
#include "engine/tween/test_world.h"

#include <fmt/format.h>
#include <gtest/gtest.h>

#include <cmath>
#include <memory>
#include <random>

namespace {

constexpr double Step = 0.0625;  // all times are multiples of it, so the model needs no tolerance

// What both are made from. A leaf moves a thing of its own; one without a thing is a delayed call.
struct Plan {
    int Name;
    // Seconds is the length of one pass, without the delay. Start is when the plan begins within a
    // pass of its parent, its delay already counted.
    double Seconds = 0, Delay = 0, Start = 0;
    int Loops = 1;
    bool IsBackAndForth = false, HasThing = true;
    float By = 0;
    std::vector<Plan> Members;  // in order of start
    std::vector<int> Added;     // the same in order of adding

    double Duration() const { return Seconds * Loops; }
    bool IsBackward(int pass) const { return IsBackAndForth && pass % 2 == 1; }
};

struct Maker {
    std::mt19937 Random;
    int Names = 0;
    // The standard fixes the numbers of mt19937 but not those of its distributions, so a plain
    // remainder keeps the plan of a seed the same with every library.
    int UpTo(int end) { return static_cast<int>(Random() % static_cast<unsigned>(end)); }

    Plan Make(int depth) {
        Plan plan{.Name = Names++};
        plan.Delay = UpTo(3) ? 0 : UpTo(5) * Step;
        plan.Loops = UpTo(3) ? 1 : 1 + UpTo(4);
        plan.IsBackAndForth = UpTo(2);
        if (depth == 0 || UpTo(3) == 0) {
            plan.HasThing = UpTo(4);
            plan.Seconds = plan.HasThing ? UpTo(9) * Step : 0;
            plan.By = static_cast<float>(1 + UpTo(9));
            return plan;
        }
        for (int i = 1 + UpTo(4); i > 0; --i) {
            Plan member = Make(depth - 1);
            // A place of 0.375 and a delay of 0.125 give a start of 0.5. Real::Make takes the
            // delay off again, since the tween adds its own.
            member.Start = UpTo(6) * 2 * Step + member.Delay;
            plan.Seconds = std::max(plan.Seconds, member.Start + member.Duration());
            // The new member goes before the first one that starts strictly later, so equal starts
            // keep their order, which decides the order of the callbacks.
            const auto later = std::ranges::find_if(plan.Members, [&](Plan& m) { return m.Start > member.Start; });
            plan.Members.insert(later, std::move(member));
        }
        return plan;
    }
};

struct Model {
    struct Place {
        double At = -1;  // within all its passes; below 0 it has not begun
        bool HasTold = false, IsOver = false;
    };
    std::vector<float> Values = std::vector<float>(100);
    std::vector<Place> Places = std::vector<Place>(100);
    std::string Told;

    void Tell(const Plan& plan, char what) { Told += fmt::format("{}{} ", plan.Name, what); }

    // With three passes of 0.5, time 0.5 is pass 1 at 0, but 1.5 is pass 2 at 0.5: a boundary
    // belongs to the next pass, except at the very end. The first test also keeps a length of 0
    // away from the division.
    static std::pair<int, double> PassAt(const Plan& plan, double time) {
        if (time >= plan.Duration()) return {plan.Loops - 1, plan.Seconds};
        const int pass = static_cast<int>(time / plan.Seconds);
        return {pass, time - pass * plan.Seconds};
    }

    // Puts a whole subtree back to before its beginning, so that it can move and tell again in the
    // next pass.
    void Rewind(const Plan& plan) {
        for (const Plan& member : plan.Members) Rewind(member);
        if (plan.Members.empty() && plan.HasThing && Places[plan.Name].At >= 0) Values[plan.Name] = 0;
        Places[plan.Name] = {};
    }

    void MoveMembers(const Plan& plan, double time, bool isLoud) {
        for (const Plan& member : plan.Members) {
            if (time >= member.Start) Move(member, time - member.Start, isLoud);
        }
    }

    // Time counts from the end of the delay and runs over all passes. Once over, a plan ignores
    // further moves until it is rewound. A silent move sets values and places but tells nothing.
    void Move(const Plan& plan, double time, bool isLoud) {
        Place& place = Places[plan.Name];
        const double end = plan.Duration(), from = place.At;
        if (place.IsOver) return;
        place.IsOver = time >= end;
        place.At = std::min(time, end);
        if (isLoud && !std::exchange(place.HasTold, true)) Tell(plan, '<');

        const auto [pass, inPass] = PassAt(plan, place.At);
        if (!plan.Members.empty()) {
            // Plays each pass from the last known one to the current one, the earlier ones to
            // their end. With passes of 0.25, going from 0.125 to 0.5625 ends passes 0 and 1 and
            // leaves pass 2 at 0.0625.
            for (int i = from < 0 ? 0 : PassAt(plan, from).first; i <= pass; ++i) {
                const double to = i < pass ? plan.Seconds : inPass;
                if (i > 0 && !plan.IsBackward(i) && (from < 0 || i > PassAt(plan, from).first)) {
                    for (const Plan& member : plan.Members) Rewind(member);
                }
                if (plan.IsBackward(i)) {
                    // A backward pass is worked out afresh each time: at 0.125 of 0.5, the members
                    // are rewound and moved silently to 0.375.
                    for (const Plan& member : plan.Members) Rewind(member);
                    MoveMembers(plan, plan.Seconds - to, false);
                } else {
                    MoveMembers(plan, to, isLoud);
                }
            }
        } else if (plan.HasThing) {
            const double way = plan.Seconds > 0 ? inPass / plan.Seconds : 1;
            Values[plan.Name] = plan.By * static_cast<float>(plan.IsBackward(pass) ? 1 - way : way);
        }
        if (isLoud) Tell(plan, '-');
        if (isLoud && time >= end) Tell(plan, '>');
    }
};

struct Real : TweenWorld {
    std::vector<std::unique_ptr<Thing>> Things;

    Real() {
        for (int i = 0; i < 100; ++i) Things.push_back(std::make_unique<Thing>());
    }
    Tween Make(const Plan& plan) {
        Tween tween;
        if (!plan.Members.empty()) {
            tween = Moving.Sequence(Map);
            for (const Plan& member : plan.Members) tween.Insert(member.Start - member.Delay, Make(member));
        } else if (plan.HasThing) {
            tween = Moving.By<Alpha>(*Things[plan.Name], plan.By, plan.Seconds).Curve(ease::Linear);
        } else {
            tween = Moving.After(Map, 0, {});
        }
        const auto tell = [&](char what) { return Tells(fmt::format("{}{} ", plan.Name, what)); };
        return tween.Delay(plan.Delay)
            .Loops(plan.Loops, plan.IsBackAndForth)
            .OnStart(tell('<'))
            .OnStep(tell('-'))
            .OnDone(tell('>'));
    }
};

TEST(Sequence, PlaysAsAModelOfIntervals) {
    for (unsigned seed = 0; seed < 1000; ++seed) {
        Maker maker{std::mt19937(seed)};
        const Plan plan = maker.Make(3);
        // Names index the 100 things, values and places. Depth 3 with up to four members gives at
        // most 1 + 4 + 16 + 64 = 85; a deeper tree could exceed them.
        if (maker.Names > 100) continue;
        Real real;
        Model model;
        const Tween tween = real.Make(plan).Keep();
        // Below 0 the plan is still in its delay, and the model is not moved.
        double time = -plan.Delay;
        for (int frame = 0; frame < 30; ++frame) {
            const int act = maker.UpTo(12);
            if (act == 0) {
                tween.Restart();
                model.Rewind(plan);
                time = -plan.Delay;
            } else if (act == 1) {
                tween.Complete();
                time = plan.Duration();
                model.Move(plan, time, true);
            }
            const double passed = (1 + maker.UpTo(5)) * Step;
            real.Frame(passed);
            time += passed;
            if (time >= 0) model.Move(plan, time, true);

            // Told is not cleared between frames, so the whole history of callbacks is compared
            // each time.
            ASSERT_EQ(real.Told, model.Told) << "seed " << seed << ", frame " << frame;
            for (int i = 0; i < maker.Names; ++i) {
                ASSERT_NEAR(real.Things[i]->Alpha, model.Values[i], 1e-4) << "seed " << seed << ", tween " << i;
            }
        }
    }
}

}  // namespace
