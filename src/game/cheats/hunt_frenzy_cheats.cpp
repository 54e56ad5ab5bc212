/*
 * Starts, completes and fills hunt frenzy events from a debug page. Starting works by bringing the
 * game one find short of the next event and then collecting through CollectItems, so the event
 * begins by the usual route. Cheats that cannot run log an error and change nothing.
 */
#include "app/debug/debug_page.h"
#include "base/core/log.h"
#include "game/cheats/cheats.h"
#include "game/modes/hunt_frenzy/hunt_frenzy_service.h"

namespace {

using namespace HuntFrenzyService;

const Logger logger{"HuntFrenzyCheats"};

bool CanStartOrComplain() {
    if (CanStartNewHuntFrenzyEvent()) return true;
    logger.Error("[Hunt Frenzy] Cannot start hunt Frenzy Event from cheat");
    LogHuntFrenzyStartNewEventState();
    return false;
}

// A completed event is saved as started too, so the two records agree.
void SetCompleted(const HuntFrenzyEventData& event) {
    saved::frenzy::EventStarted[event.ID].Set(true);
    saved::frenzy::EventCompleted[event.ID].Set(true);
}

void TryStartHuntFrenzy() {
    if (!CanStartOrComplain()) return;
    // One find is now enough, and the next line makes it. The order matters, as the find has to
    // meet the lowered count.
    Game().Replace(HuntFrenzyCollectAmountLeftToNextEvent{1});
    CollectItems(1);
}

void StartLastHuntFrenzyEventOnQuest() {
    // Checked before anything is saved, so that no event is marked completed when a new one cannot
    // start. TryStartHuntFrenzy checks again after the saving.
    if (!CanStartOrComplain()) return;
    const auto& events = GetStartedUncompletedQuestOrRandomUncompletedQuest()->EventsData;
    // Completes all but the last event: of three, the first two. The quest needs at least one
    // event, as end() - 1 is not valid on an empty list.
    std::for_each(events.begin(), events.end() - 1, SetCompleted);
    TryStartHuntFrenzy();
}

void SetAllHuntFrenzyEventCompleted() {
    for (const HuntFrenzyEventData* event : GetAllHuntFrenzyEventsFromAllQuests()) SetCompleted(*event);
}

void CollectAllHuntFrenzyItems() {
    if (!IsHuntFrenzyState(HuntFrenzyState::Active)) {
        return logger.Error("Cannot CollectAllHuntFrenzyItems, event is on state {}", NameOf(GetHuntFrenzyState()));
    }
    if (!TryGetHuntFrenzyEventComponent())
        return logger.Error("Cannot CollectAllHuntFrenzyItems, event component is null");
    // The items are set as found directly, without a tap and without the rules of the mode.
    for (const GameEntity item : Game().Group(UncollectedHuntFrenzyItemsMatcher)) item.Set<Collected>(true);
}

}  // namespace

DebugPage HuntFrenzyCheats() {
    return {
        "Hunt Frenzy",
        {
            {.Name = "TryStartHuntFrenzy", .Run = TryStartHuntFrenzy, .ClosesPanel = true},
            {.Name = "StartLastHuntFrenzyEventOnQuest", .Run = StartLastHuntFrenzyEventOnQuest, .ClosesPanel = true},
            {.Name = "ShowHuntFrenzyTutorialPopup",
             .Run = [] { Game().Create(HuntFrenzyTutorialPopup{}); },
             .ClosesPanel = true},
            {.Name = "SetAllHuntFrenzyEventCompleted", .Run = SetAllHuntFrenzyEventCompleted},
            {.Name = "CollectAllHuntFrenzyItems", .Run = CollectAllHuntFrenzyItems, .ClosesPanel = true},
        }};
}
