#include "game/menu/updates/update_popup.h"

#include "app/config/config.h"
#include "app/data/persistent.h"
#include "game/map/finds.h"
#include "game/menu/updates/updates_config.h"
#include "ui/views/create_view.h"

static const Persistent<int> Sessions{"Game.Trovara.ForceUpdate.Sessions"};  // starts of the game after the first

ShowForceUpdatePopupSystem::ShowForceUpdatePopupSystem()
    : Reactive(Added<Collected>(), IsNewFind, [this](std::span<const GameEntity>) { CountFinds(); }) {}

void ShowForceUpdatePopupSystem::Initialise() { Sessions.Set(Sessions.GetOrDefault(-1) + 1); }

static bool AppearsIn(int session) {
    constexpr int Once = 0, Always = -1;
    const int every = Config<UpdatesConfig>().ForceUpdatePopupSessionsToReappear;
    return session == 0 || every == Always || (every != Once && session % every == 0);
}

void ShowForceUpdatePopupSystem::CountFinds() {
    const int wanted = Config<UpdatesConfig>().ForceUpdatePopupShowAfterItemsCollected;
    if (wanted == -1 || !AppearsIn(Sessions.Get())) return;
    if (++totalCollected < wanted || wasShown) return;
    calm.Await(SecondsAfterFind, [this] {
        wasShown = true;
        CreateGamePopup("Trovara ForceUpdatePopup");
    });
}
