/*
 * Holds offers as entities until the player has been undisturbed for long enough. The system looks
 * at the first offer only: it drops it once it is no longer due, and otherwise opens it when the
 * timer is full. At home the offer must also pass ClaimHomePopup, while on a map that limit is not
 * used.
 */
#include "game/economy/home_popups/waiting_offers.h"

#include "base/core/clock.h"
#include "game/economy/home_popups/home_popups.h"
#include "game/map/map_records.h"
#include "game/map/map_service.h"
#include "game/map/sessions/calm_moment.h"
#include "game/map/sessions/game_sessions.h"
#include "game/model/modes/game_mode_data.h"
#include "game/model/progression/game_mode_rules.h"
#include "ui/loading/async_loading.h"
#include "ui/modals/modal_service.h"
#include "ui/queue/popup_queue.h"
#include "ui/views/view_records.h"

// Longer than the delay of the popups that follow a find, such as that of a new area.
constexpr float UndisturbedSecondsNeeded = 2;
constexpr float SecondsSinceFindNeeded = 1;  // so that a run of quick finds is not interrupted

constexpr auto WaitingMatcher = All<WaitingOffer>().None<Destroyed>();

GameEntity OpenWhenUndisturbed(WaitingOffer offer) {
    // Must come before Create, or the new offer would be dropped with the old one.
    DropWaitingOffer(offer.Template);
    return The<GameContext>().Create(std::move(offer));
}

void DropWaitingOffer(std::string_view templateName) {
    for (const GameEntity entity : The<GameContext>().Group(WaitingMatcher)) {
        // WaitingMatcher excludes Destroyed, so the dropped offer is out of the group's matches
        // from here on.
        if (entity.Get<WaitingOffer>().Template == templateName) entity.Set<Destroyed>(true);
    }
}

bool IsOnMapWithOffers() {
    const GameModeData* mode = GetCurrentMode();
    return mode && !mode->HasTimer && !HasRivals(*mode);
}

static bool IsUndisturbed(GameContext& game) {
    if (The<AppContext>().Has<AsyncLoading>() || game.Group(All<QueuedPopup>()).First()) return false;
    if (!IsPlayingMap()) return IsUserOnMainMenu();
    const bool hasJustFound =
        game.Has<TimeSinceLastCollectedItem>() && game.Get<TimeSinceLastCollectedItem>().Value < SecondsSinceFindNeeded;
    return IsOnMapWithOffers() && !hasJustFound && IsCalmMoment();
}

void OpenWaitingOffersSystem::Execute(GameContext& game) {
    const GameEntity first = game.Group(WaitingMatcher).First();
    // Any disturbance sets the time back to 0, so the two seconds must be unbroken. With a Delta
    // of 0.5, the fourth undisturbed run in a row reaches 2.
    undisturbedSeconds = first && IsUndisturbed(game) ? undisturbedSeconds + The<Clock>().Delta() : 0;
    if (!first) return;

    const WaitingOffer& offer = first.Get<WaitingOffer>();
    if (!offer.IsDue()) return first.Set<Destroyed>(true);
    if (undisturbedSeconds < UndisturbedSecondsNeeded) return;
    // Asked last, because a successful claim is counted and the offer must then open. A refused
    // offer stays and asks again on the next run.
    if (!IsPlayingMap() && !ClaimHomePopup(offer.Template, PopupKind::Offer)) return;
    // Copied, because offer refers to a record on the entity that is about to be destroyed.
    const std::function<void()> open = offer.Open;
    first.Set<Destroyed>(true);
    // The next offer has to wait the full time again.
    undisturbedSeconds = 0;
    open();
}
