/*
 * Answers questions about a booster's unlock and tutorial, and opens the popup that introduces it.
 * The tutorial is looked up by consumable type, and a type with no booster data or no tutorial
 * yields null, which the tutorial checks turn into false. OfferTutorial tests its conditions at
 * once and passes the same test on to the popup; RefundOrCompleteTutorial settles the tutorial
 * once a booster has been used.
 */
#include "game/boosters/activation/booster_unlocks.h"

#include "base/core/enums.h"
#include "engine/canvas/interface.h"
#include "game/boosters/activation/booster_triggers.h"
#include "game/economy/inventory/inventory.h"
#include "game/map/sessions/calm_moment.h"
#include "game/model/products/boosters.h"
#include "game/model/tutorials/tutorial_data.h"
#include "game/model/worlds/map_user_data.h"
#include "ui/views/create_view.h"

namespace {

const TutorialData* TutorialOf(ConsumableType type) {
    const BoosterData* booster = FindBooster(type);
    return booster ? booster->TutorialData.Get() : nullptr;
}

}  // namespace

// A change that was made behind this system is gone when it is handled, so the inventory is asked instead.
UnlockHeldBoosterSystem::UnlockHeldBoosterSystem(ConsumableType type, void (*unlock)())
    : Reactive(Added<Inventory>() | Added<InventoryConsumableChange>(), Always,
               [type, unlock](std::span<const GameEntity>) {
                   if (!IsUnlocked(type) && HasAnyConsumableAmount(type)) unlock();
               }) {}

std::string UnlockPopupOf(ConsumableType type) { return std::string(NameOf(type)) + "UnlockedPopup"; }

void ShowUnlockPopup(ConsumableType type, double delay, std::function<bool()> isWanted) {
    RunWhenCalm(delay, [type, isWanted = std::move(isWanted)] {
        // Asked when the popup is due, not when it was requested, so a tutorial completed during
        // the wait cancels it.
        if (isWanted()) CreateGamePopup(UnlockPopupOf(type));
    }).Forget();
}

bool HasButton(ConsumableType type) {
    const BoosterData* booster = FindBooster(type);
    return booster && IsAvailable(*booster) &&
           The<Interface>().FindById(fmt::format("UI_Target_Booster_{}", NameOf(type))).Exists();
}

bool IsTutorialPending(ConsumableType type) { return TutorialOf(type) && !HasCompletedTutorial(type); }

bool IsTutorialRunning(ConsumableType type) {
    const ActiveTutorial* active = Game().Find<ActiveTutorial>();
    // The value is tested for null first, because TutorialOf also returns null and two nulls would
    // count as a running tutorial.
    return active && active->Value && active->Value == TutorialOf(type);
}

bool HasCompletedTutorial(ConsumableType type) {
    const TutorialData* tutorial = TutorialOf(type);
    return tutorial && saved::TutorialDone[tutorial->Id].Get();
}

void OfferTutorial(ConsumableType type) {
    constexpr double Delay = 1.5;
    const auto isWanted = [type] {
        return IsUnlocked(type) && HasAnyConsumableAmount(type) && IsTutorialPending(type) && HasButton(type);
    };
    if (isWanted()) ShowUnlockPopup(type, Delay, isWanted);
}

void RefundOrCompleteTutorial(ConsumableType type) {
    // Running must be tested before pending: a running tutorial that is not completed is pending
    // too, and would be marked done without the refund.
    if (IsTutorialRunning(type)) {
        AddConsumable(type, 1, "tutorial_refund");
    } else if (IsTutorialPending(type)) {
        // TutorialOf cannot be null here, since IsTutorialPending has just required it.
        saved::TutorialDone[TutorialOf(type)->Id].Set(true);
    }
}
