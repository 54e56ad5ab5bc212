// Every callback, condition and destructor may start, end or delete anything. There is nothing to compare: the
// sanitizers watch, and in the end nothing may be left.
#include "base/core/log.h"
#include "base/tasks/signal.h"
#include "engine/tween/test_world.h"

#include <gtest/gtest.h>

#include <array>
#include <memory>
#include <random>

namespace {

// A random walk over a few shared objects. Act picks one operation, and most operations hand out
// further calls to Act as callbacks, conditions or coroutine steps, so that changes also happen in
// the middle of other changes. The slots are few, so that the same objects are soon met again,
// often while they are in use.
struct Chaos : TweenWorld {
    std::mt19937 Random;
    int Fuel = 60;  // else it would go on for ever
    int Living = 0;
    std::array<std::unique_ptr<Scope>, 3> Scopes;
    std::array<std::unique_ptr<Thing>, 3> Things;
    std::array<std::unique_ptr<Signal<>>, 2> Signals;
    std::array<std::unique_ptr<Answer<int>>, 2> Answers;
    std::array<Connection, 3> Connections;
    std::array<Tween, 6> Tweens;
    std::array<Task<int>, 4> Tasks;

    // Gives 0 to end - 1, so end must be above 0. The generator's sequence is fixed by the
    // standard for a given seed.
    int UpTo(int end) { return static_cast<int>(Random() % static_cast<unsigned>(end)); }
    template <class List>
    auto& Any(List& list) {
        return list[UpTo(std::size(list))];
    }
    template <class T, class... Args>
    T& Some(std::unique_ptr<T>& place, Args&&... args) {
        // Fills an empty slot on demand, so that an operation always has an object to work on,
        // even just after another has deleted it.
        if (!place) place = std::make_unique<T>(std::forward<Args>(args)...);
        return *place;
    }
    // Three times in four a scope of its own, otherwise the life of a thing, which ends along with
    // that thing.
    Scope& SomeScope() { return UpTo(4) ? Some(Any(Scopes), "any", Map) : Some(Any(Things)).Life; }

    auto Acts() {
        return [this] { Act(); };
    }

    void Act() {
        // Callbacks spend the same fuel as the main loop, which bounds how deep and how long they
        // can set each other off.
        if (Fuel-- <= 0) return;
        switch (UpTo(18)) {
            case 0:
                SomeScope().End();
                break;
            case 1:
                Some(Any(Scopes), "any", Map).Reopen(Map);
                break;
            case 2:
                // The slot is already empty when the old object's destructor runs, so a callback
                // that picks this slot meanwhile makes a new object and does not touch the dying
                // one.
                std::exchange(Any(Scopes), nullptr);
                break;
            case 3:
                std::exchange(Any(Things), nullptr);
                break;
            case 4:
                SomeScope().Defer(Acts());
                break;
            case 5:
                Any(Tasks) = Run(SomeScope(), this);
                break;
            case 6:
                Run(SomeScope(), this).Forget();
                break;
            case 7:
                Some(Any(Signals)).Raise();
                break;
            case 8:
                Any(Connections) = Some(Any(Signals)).Connect(Acts());
                break;
            case 9:
                Some(Any(Signals)).Connect(SomeScope(), Acts());
                break;
            case 10:
                std::exchange(Any(Signals), nullptr);
                break;
            case 11:
                // The casts give both branches the type void, as the conditional operator needs.
                UpTo(2) ? void(Some(Any(Answers)).Give(1)) : void(std::exchange(Any(Answers), nullptr));
                break;
            case 12:
            case 13:
                Any(Tweens) = NewTween();
                break;
            case 14: {
                const Tween sequence = Listening(Moving.Sequence(SomeScope()));
                // Inserts up to three tweens at 0, 0.1 or 0.2, so they may overlap or start
                // together.
                for (int i = UpTo(4); i > 0; --i) sequence.Insert(UpTo(3) * 0.1, NewTween());
                Any(Tweens) = sequence;
                break;
            }
            case 15:
                Any(Tweens).Complete();
                break;
            case 16:
                UpTo(2) ? Any(Tweens).Kill() : Any(Tweens).Restart();
                break;
            case 17:
                Any(Tweens).OnStep(Acts());
                break;
        }
    }

    Tween NewTween() {
        Thing& thing = Some(Any(Things));
        // This can create an object but never deletes one, so the reference to the thing above
        // stays valid.
        Scope& scope = SomeScope();
        if (UpTo(3) == 0) return Listening(Moving.After(scope, UpTo(3) * 0.1, Acts()));
        if (UpTo(3) == 0) return Moving.Each(scope, 0, 3, 0.2, [this](int) { Act(); });
        // The scope is chosen apart from the thing, so either may end first. A duration of 0 is
        // among the choices.
        return Listening(Moving.To<Alpha>({scope, thing}, 1.0f, UpTo(3) * 0.1)).Loops(1 + UpTo(3), UpTo(2));
    }
    Tween Listening(Tween tween) {
        if (UpTo(3) == 0) tween.OnStart(Acts());
        if (UpTo(3) == 0) tween.OnStep(Acts());
        if (UpTo(3) == 0) tween.OnDone(Acts());
        if (UpTo(2) == 0) tween.OnKill(Acts());
        return UpTo(4) ? tween : tween.Keep();
    }

    // Being static, it takes the pointer as a parameter, which the coroutine frame keeps for as
    // long as it lives.
    static Task<int> Run(Scope&, Chaos* chaos) {
        struct Local {
            explicit Local(Chaos* chaos) : chaos(chaos) { ++chaos->Living; }
            // Runs when the coroutine returns, throws or is destroyed while suspended, so Living
            // counts the bodies that have begun and not yet been cleaned up. It also acts in the
            // midst of that cleanup.
            ~Local() {
                --chaos->Living;
                chaos->Act();
            }
            Chaos* chaos;
        } local(chaos);
        for (int i = chaos->UpTo(4); i > 0; --i) {
            chaos->Act();
            switch (chaos->UpTo(9)) {
                case 0:
                    co_await Turn();
                    break;
                case 1:
                    co_await EndOfFrame();
                    break;
                case 2:
                    co_await Seconds(0.2, chaos->SomeScope());
                    break;
                case 3:
                    co_await Until([=] {
                        // The condition may end the very scope or task that is waiting on it.
                        chaos->Act();
                        return chaos->UpTo(2) == 0;
                    });
                    break;
                case 4:
                    co_await Until(
                        [=] {
                            chaos->Act();
                            return chaos->UpTo(2) == 0;
                        },
                        chaos->SomeScope());
                    break;
                case 5:
                    // The slot may still hold an empty task, or even the one that is doing the
                    // waiting.
                    co_await chaos->Any(chaos->Tasks);
                    break;
                case 6:
                    co_await chaos->Any(chaos->Tweens);
                    break;
                case 7:
                    co_await chaos->Some(chaos->Any(chaos->Answers)).Asked();
                    break;
                case 8: {
                    // Held in the coroutine's own frame, so that it stays alive while AnyOf is
                    // awaited.
                    const Task<int> other = Run(chaos->SomeScope(), chaos);
                    co_await AnyOf(chaos->SomeScope(), chaos->Any(chaos->Tasks), other);
                    break;
                }
            }
        }
        // One run in five that gets this far ends in an exception, whether or not another task
        // awaits it.
        if (chaos->UpTo(5) == 0) throw std::runtime_error("chaos");
        co_return 1;
    }
};

TEST(Chaos, LeavesNothingBehind) {
    // Exceptions are part of the test, so the log is kept down to fatal messages until the end.
    SetLogLevel(LogLevel::Fatal);
    for (unsigned seed = 0; seed < 1000; ++seed) {
        SCOPED_TRACE(seed);
        Chaos chaos;
        chaos.Random.seed(seed);
        for (int frame = 0; frame < 12; ++frame) {
            // These are 36 acts at most out of a fuel of 60; callbacks use the rest, or use it up
            // before the last frames.
            for (int i = 0; i < 3; ++i) chaos.Act();
            chaos.Frame(0.1);
            chaos.Waiting.RunEndOfFrame();
        }
        // From here on Act returns at once, so that destructors and callbacks cannot refill the
        // slots being cleared.
        chaos.Fuel = 0;
        for (auto& thing : chaos.Things) thing.reset();
        for (auto& scope : chaos.Scopes) scope.reset();
        chaos.Map.End();
        // The handles in Tasks still exist at this point, so ending the scopes must itself have
        // destroyed the coroutine bodies.
        EXPECT_EQ(chaos.Living, 0);
        for (const Tween tween : chaos.Tweens) EXPECT_FALSE(tween.IsActive());
    }
    SetLogLevel(LogLevel::Info);
}

}  // namespace
