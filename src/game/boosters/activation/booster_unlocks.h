// How the player meets a booster: its saved unlock flag, its popup and its tutorial.
#pragma once

#include <functional>
#include <string>

#include "ecs/reactive.h"

enum class ConsumableType;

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

// Whether the map's bar has the booster's button, which the tutorials point at. Some modes lack it, and a booster that
// is bound to an event has none outside of it.
bool HasButton(ConsumableType type);

// The authored tutorials of the darts and the lantern. All are false for a booster without one.
bool IsTutorialPending(ConsumableType type);
bool IsTutorialRunning(ConsumableType type);
bool HasCompletedTutorial(ConsumableType type);

// Shows the unlock popup, whose claim starts the tutorial, if the player holds the booster and has not learnt it yet.
void OfferTutorial(ConsumableType type);
// A use during the tutorial is free. Any other use makes the tutorial unnecessary.
void RefundOrCompleteTutorial(ConsumableType type);
