/*
 * Counts the frames that bring new finds and offers the map popups a candidate that falls due once
 * enough were counted. A persistent number of starts decides whether this start may show it at
 * all, and wasShown limits it to one opening per start. Initialise has to come first, because it
 * writes the number that IsDue reads.
 */
#include "game/menu/updates/update_popup.h"

#include "app/config/config.h"
#include "app/data/persistent.h"
#include "game/economy/automatic_popups/automatic_popups.h"
#include "game/map/finds.h"
#include "game/menu/updates/updates_config.h"
#include "ui/views/create_view.h"

static const Persistent<int> Sessions{"Game.Trovara.ForceUpdate.Sessions"};  // starts of the game after the first

ShowForceUpdatePopupSystem::ShowForceUpdatePopupSystem()
    : Reactive(Added<Collected>(), IsNewFind, [this](std::span<const GameEntity>) { ++totalCollected; }) {}

void ShowForceUpdatePopupSystem::Initialise() {
    // With nothing stored, -1 + 1 makes the first start session 0; the second is 1.
    Sessions.Set(Sessions.GetOr(-1) + 1);
    AddMapPopup({.Template = "Trovara ForceUpdatePopup",
                 .Kind = PopupKind::Result,  // so that it opens on all maps
                 .IsDue = [this] { return IsDue(); },
                 .Open = [this] { Open(); }});
}

static bool AppearsIn(int session) {
    constexpr int Once = 0, Always = -1;
    const int every = Config<UpdatesConfig>().ForceUpdatePopupSessionsToReappear;
    // Once is 0 and must be ruled out before the modulo, which would divide by it. With 3,
    // sessions 0, 3 and 6 pass.
    return session == 0 || every == Always || (every != Once && session % every == 0);
}

bool ShowForceUpdatePopupSystem::IsDue() const {
    const int wanted = Config<UpdatesConfig>().ForceUpdatePopupShowAfterItemsCollected;
    return wanted > 0 && totalCollected >= wanted && !wasShown && AppearsIn(Sessions.Get());
}

void ShowForceUpdatePopupSystem::Open() {
    wasShown = true;
    CreateGamePopup("Trovara ForceUpdatePopup");
}
