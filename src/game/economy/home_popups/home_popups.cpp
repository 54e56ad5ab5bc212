/*
 * Keeps popups as entities and picks the one to open. OpenDueHomePopup tries them by urgency until
 * ClaimHomePopup accepts one that is due. The claim is counted in HomeVisit, which direct callers
 * of ClaimHomePopup share.
 */
#include "game/economy/home_popups/home_popups.h"

#include <algorithm>

#include "ecs/contexts.h"
#include "game/map/device_time/day_rule.h"

constexpr std::size_t MaxPopupsPerReturn = 2;

void AddHomePopup(HomePopup popup) { The<GameContext>().Create(std::move(popup)); }

bool ClaimHomePopup(std::string_view templateName, PopupKind kind) {
    GameContext& game = The<GameContext>();
    if (!game.Has<HomeVisit>()) return false;
    HomeVisit& visit = game.Get<HomeVisit>();
    // A new day clears the list and the offer flag but keeps the callback, which the home screen
    // supplied.
    if (visit.Day != CurrentDayNumber()) visit = {visit.IsHomePageInFront, {}, false, CurrentDayNumber()};
    if (!visit.IsHomePageInFront() || std::ranges::count(visit.Popups, templateName) > 0) return false;

    const bool isOffer = kind == PopupKind::Offer || kind == PopupKind::BattlePass;  // more days of the pass
    const bool isOverLimit = visit.Popups.size() >= MaxPopupsPerReturn || (isOffer && visit.HasShownOffer);
    // Update and Result pass even at the limit, yet they are counted: after both, a NewArea is
    // refused.
    if (isOverLimit && kind > PopupKind::Result) return false;
    visit.Popups.emplace_back(templateName);
    visit.HasShownOffer |= isOffer;
    return true;
}

void OpenDueHomePopup() {
    std::vector<GameEntity> popups = The<GameContext>().Group(All<HomePopup>()).Entities();
    std::ranges::stable_sort(popups, {}, [](GameEntity entity) { return entity.Get<HomePopup>().Kind; });
    for (const GameEntity entity : popups) {
        const HomePopup popup = entity.Get<HomePopup>();
        // IsDue comes first, because a successful claim uses up a place.
        if (popup.IsDue() && ClaimHomePopup(popup.Template, popup.Kind)) return popup.Open();
    }
}
