// How the player meets a booster: its saved unlock flag, its popup and its tutorial.
#pragma once

#include <functional>
#include <string>

#include "app/data/persistent.h"
#include "base/tasks/scope.h"
#include "ecs/reactive.h"

enum class ConsumableType;

// Loads a unique flag from its key, and saves it whenever it is set. `isImplied` sets it whatever is stored.
template <class Flag>
class FlagUserDataSystem : public Reactive {
public:
    explicit FlagUserDataSystem(std::string key, bool (*isImplied)() = nullptr)
        : Reactive(
              Added<Flag>(), [](GameEntity) { return true; },
              [this](std::span<const GameEntity>) { saved.Set(The<GameContext>().Has<Flag>() ? 1 : 0); }),
          saved(std::move(key)),
          isImplied(isImplied) {}

    void Initialise() {
        The<UserData>().WhenLoaded(
            life, [this] { The<GameContext>().Set<Flag>(saved.GetOrDefault() == 1 || (isImplied && isImplied())); });
    }

private:
    const Persistent<int> saved;
    bool (*isImplied)();
    Scope life{"booster flag"};
};

// Calls `unlock` while the player holds a booster of this type that is still locked. However it was bought, won or
// given, it has a button from then on.
class UnlockHeldBoosterSystem : public Reactive {
public:
    UnlockHeldBoosterSystem(ConsumableType type, void (*unlock)());
};

// "CompassUnlockedPopup" for the compass, and likewise for the darts and the lantern.
std::string UnlockPopupOf(ConsumableType type);

// Opens that popup after the delay, as soon as nothing else occupies the player, provided that `isWanted` still holds.
// It never opens after the map has been left or completed.
void ShowUnlockPopup(ConsumableType type, double delay, std::function<bool()> isWanted);

// Whether the map's bar has the booster's button, which the tutorials point at. Some modes lack it.
bool HasButton(ConsumableType type);

// The authored tutorials of the darts and the lantern. All are false for a booster without one.
bool IsTutorialPending(ConsumableType type);
bool IsTutorialRunning(ConsumableType type);
bool HasCompletedTutorial(ConsumableType type);

// Shows the unlock popup, whose claim starts the tutorial, if the player holds the booster and has not learnt it yet.
void OfferTutorial(ConsumableType type);
// A use during the tutorial is free. Any other use makes the tutorial unnecessary.
void RefundOrCompleteTutorial(ConsumableType type);
