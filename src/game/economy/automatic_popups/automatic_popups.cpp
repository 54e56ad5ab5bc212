/*
 * Decides when popups may open by themselves. Popups are entities tagged for home, for the map or
 * as a waiting offer. Map popups follow finds or the start of a map, waiting offers open after a
 * quiet stretch, and home popups open when OpenDueHomePopup is called. At home both offers and
 * popups must pass ClaimHomePopup, which keeps the limits of a visit. Whether a popup is due is
 * asked again shortly before it opens, since things may change while it waits.
 */
#include "game/economy/automatic_popups/automatic_popups.h"

#include <algorithm>
#include <unordered_map>

#include "base/core/clock.h"
#include "ecs/reactive.h"
#include "ecs/value_of.h"
#include "game/map/device_time/day_rule.h"
#include "game/map/finds.h"
#include "game/map/map_records.h"
#include "game/map/map_service.h"
#include "game/map/sessions/game_sessions.h"
#include "game/map/side_hunt.h"
#include "game/model/modes/game_mode_data.h"
#include "game/model/progression/game_mode_rules.h"
#include "ui/loading/async_loading.h"
#include "ui/queue/popup_queue.h"

namespace {

constexpr std::size_t MaxPopupsPerReturn = 2;

// Longer than the delay of the popups that follow a find, such as that of a new area.
constexpr float UndisturbedSecondsNeeded = 2;
constexpr float SecondsSinceFindNeeded = 1;  // so that a run of quick finds is not interrupted

struct AtHome {
    static constexpr ecs::Row Row{.Context = In::Game, .Name = "AtHome"};
};
struct OnMap {
    static constexpr ecs::Row Row{.Context = In::Game, .Name = "OnMap"};
};
struct WaitingOffer {
    static constexpr ecs::Row Row{.Context = In::Game, .Name = "WaitingOffer"};
};
// Offers marked as destroyed can still be in the group for a while and must not be opened or
// counted.
constexpr auto WaitingMatcher = All<WaitingOffer>().None<Destroyed>();

// The most urgent first.
template <class Place>
std::vector<GameEntity> DuePopups() {
    std::vector<GameEntity> popups = Game().Group(All<AutomaticPopup, Place>()).Entities();
    std::erase_if(popups, [](GameEntity entity) { return !entity.Get<AutomaticPopup>().IsDue(); });
    // A lower place in the queue comes first; the stable sort keeps the order of the group for
    // equal places.
    std::ranges::stable_sort(popups, {}, [](GameEntity e) { return PlaceInQueue(e.Get<AutomaticPopup>().Template); });
    return popups;
}

bool IsUndisturbed(GameContext& game) {
    if (The<AppContext>().Has<AsyncLoading>() || game.Group(All<QueuedPopup>()).First()) return false;
    // Off the map only the main menu counts as a quiet place.
    if (!IsPlayingMap()) return IsUserOnMainMenu();
    // Without a recorded find the fallback of 1 is used, and 1 < 1 is false, so the moment does
    // not count as just after a find. A find 0.4 seconds ago does.
    const bool hasJustFound = ValueOf<TimeSinceLastCollectedItem>(SecondsSinceFindNeeded) < SecondsSinceFindNeeded;
    return CanInterruptMap() && !hasJustFound && IsCalmMoment();
}

// Results may open even in modes or side hunts that keep other popups away.
bool IsAllowedOnMap(PopupKind kind) { return kind == PopupKind::Result || CanInterruptMap(); }

struct OpenMapPopupsSystem : Reactive {
    OpenMapPopupsSystem()
        : Reactive(Added<Collected>() | Added<MapPopulated>(), [this](std::span<const GameEntity> causes) {
              // The system reacts both to finds and to a populated map. Without a new find among
              // the causes, only popups marked AtMapStart go on.
              const bool isAfterFind = std::ranges::any_of(causes, IsNewFind);
              for (const GameEntity entity : DuePopups<OnMap>()) {
                  const AutomaticPopup popup = entity.Get<AutomaticPopup>();
                  if (!IsAllowedOnMap(popup.Kind) || (!isAfterFind && !popup.AtMapStart)) continue;
                  // Others come with the next finds, so that the player sees the map in between.
                  if (popup.Kind == PopupKind::Result ? openings[entity].IsRunning() : IsAnyOpening()) continue;
                  // The popup is captured as a copy, so the task does not depend on the entity
                  // during the delay.
                  openings[entity] = RunWhenCalm(popup.Delay, [popup] {
                      // The same find may have started a hunt frenzy.
                      if (popup.IsDue() && IsAllowedOnMap(popup.Kind)) popup.Open();
                  });
              }
          }) {}

private:
    bool IsAnyOpening() const {
        return std::ranges::any_of(openings, [](const auto& each) { return each.second.IsRunning(); });
    }

    std::unordered_map<GameEntity, Task<>> openings;
};

class OpenWaitingOffersSystem {
public:
    static constexpr auto While = All<WaitingOffer>();

    void Execute(GameContext& game) {
        const GameEntity first = game.Group(WaitingMatcher).First();
        // Any disturbance sets the time back to zero: after 1.9 quiet seconds and a queued popup,
        // the full two seconds are needed again.
        undisturbedSeconds = first && IsUndisturbed(game) ? undisturbedSeconds + The<Clock>().Delta() : 0;
        if (!first) return;

        const AutomaticPopup& offer = first.Get<AutomaticPopup>();
        // An offer that is no longer due is dropped at once, without waiting for a quiet moment.
        if (!offer.IsDue()) return first.Set<Destroyed>(true);
        if (undisturbedSeconds < UndisturbedSecondsNeeded) return;
        // If home refuses the offer, it stays and is tried again on a later run.
        if (!IsPlayingMap() && !ClaimHomePopup(offer.Template, offer.Kind)) return;
        // The offer is a reference into the entity, so its function is copied before the entity is
        // given up. Opening comes last, when the state here is already settled.
        const std::function<void()> open = offer.Open;
        first.Set<Destroyed>(true);
        undisturbedSeconds = 0;
        open();
    }

private:
    float undisturbedSeconds = 0;
};

}  // namespace

void AddHomePopup(AutomaticPopup popup) { Game().Create(std::move(popup), AtHome{}); }
void AddMapPopup(AutomaticPopup popup) { Game().Create(std::move(popup), OnMap{}); }

GameEntity OpenWhenUndisturbed(std::string templateName, std::function<bool()> isDue, std::function<void()> open) {
    // At most one offer per template waits; a newer one takes the place of the older.
    DropWaitingOffer(templateName);
    return Game().Create(AutomaticPopup{std::move(templateName), PopupKind::Offer, std::move(isDue), std::move(open)},
                         WaitingOffer{});
}

void DropWaitingOffer(std::string_view templateName) {
    for (const GameEntity entity : Game().Group(WaitingMatcher)) {
        if (entity.Get<AutomaticPopup>().Template == templateName) entity.Set<Destroyed>(true);
    }
}

// Offers are kept out of timed modes and those with rivals, and are refused when no mode is
// current.
bool IsOnMapWithOffers() {
    const GameModeData* mode = GetCurrentMode();
    return mode && !mode->HasTimer && !HasRivals(*mode);
}

bool CanInterruptMap() { return IsOnMapWithOffers() && !RunningSideHunt() && !Game().Has<SideHuntResultDue>(); }

// A true result has already used up a place in the visit, so the caller must open the popup.
bool ClaimHomePopup(std::string_view templateName, PopupKind kind) {
    GameContext& game = Game();
    if (!game.Has<HomeVisit>()) return false;
    HomeVisit& visit = game.Get<HomeVisit>();
    // A new day empties the list of popups and allows an offer again; the check for the front page
    // is carried over.
    if (visit.Day != CurrentDayNumber()) visit = {visit.IsHomePageInFront, {}, false, CurrentDayNumber()};
    // The same template opens once per visit at most.
    if (!visit.IsHomePageInFront() || std::ranges::count(visit.Popups, templateName) > 0) return false;

    const bool isOffer = kind == PopupKind::Offer;
    // Two popups fit, of which one may be an offer. After an offer a second offer is refused, but
    // a popup of another kind still fits. A result passes even as the third, and is counted like
    // the rest.
    const bool isOverLimit = visit.Popups.size() >= MaxPopupsPerReturn || (isOffer && visit.HasShownOffer);
    if (isOverLimit && kind != PopupKind::Result) return false;
    visit.Popups.emplace_back(templateName);
    visit.HasShownOffer |= isOffer;
    return true;
}

void OpenDueHomePopup() {
    for (const GameEntity entity : DuePopups<AtHome>()) {
        const AutomaticPopup popup = entity.Get<AutomaticPopup>();
        // Opens one popup per call. If the most urgent is refused, for instance because it was
        // shown already, the next one gets its chance.
        if (ClaimHomePopup(popup.Template, popup.Kind)) return popup.Open();
    }
}

AutomaticPopupsFeature::AutomaticPopupsFeature() : Feature("AutomaticPopups") {
    Add<OpenMapPopupsSystem>();
    Add<OpenWaitingOffersSystem>();
}
