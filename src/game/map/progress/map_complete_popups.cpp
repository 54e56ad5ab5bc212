/*
 * Fills the popups shown after a map is completed and handles their buttons. OnLinked looks up the
 * world behind the current map once and keeps it in `next`, which PlayNext uses later.
 */
#include "game/map/progress/map_complete_popups.h"

#include "engine/canvas/interface.h"
#include "game/content/game_mode_data.h"
#include "game/content/progression_service.h"
#include "game/content/world_data.h"
#include "game/content/world_progress.h"
#include "game/home/home_records.h"
#include "game/map/map_service.h"

void MapCompletePopup::GoHome() { The<GameContext>().Create(HomeRequest{}); }

void MapCompleteUnlockPopup::Describe(Names& names) {
    MapCompletePopup::Describe(names);
    names("HasNext", HasNext)("NextName", NextName)("NextPicture", NextPicture);
    names("PlayNext", &MapCompleteUnlockPopup::PlayNext);
}

void MapCompleteUnlockPopup::OnLinked() {
    const MapData& map = *CurrentMap();
    // The map's own mode decides the progression type, so the next world is the one in the order
    // being played.
    next = WorldBehind(*map.WorldData, ProgressionTypeOrDefault(ModeOf(map).Type));
    HasNext = next != nullptr;
    if (!next) return;
    NextName = "@" + TextKey(*next);
    NextPicture = next->IconRef.Key;
}

void MapCompleteUnlockPopup::PlayNext() {
    // A world without a classic map requests nothing, but the popup still closes.
    if (const MapData* map = ClassicMap(*next)) RequestMap(*map, "map_complete_popup", "progression");
    Close();
}

void AddMapCompletePopups(Interface& interface) {
    interface.AddClass<MapCompletePopup>();
    interface.AddClass<MapCompleteUnlockPopup>();
}
