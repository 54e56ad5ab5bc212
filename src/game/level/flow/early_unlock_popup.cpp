/*
 * Shows the unlocked world as a card under clouds and lets the player stay or go there. OnOpened
 * fills and covers the card, and OnShown parts the clouds, so the reveal waits until the popup is
 * shown. Both buttons track the choice and close the popup.
 */
#include "game/level/flow/early_unlock_popup.h"

#include "base/core/log.h"
#include "ecs/value_of.h"
#include "game/economy/tracking/trovara_tracking.h"
#include "game/economy/world_cards/level_grid_element.h"
#include "game/map/map_records.h"
#include "game/map/map_service.h"
#include "game/model/progression/world_progress.h"

static const Logger logger{"Popups"};
static constexpr const char* FlowName = "new_map_unlocked_pop_up";

static ProgressionType TypeOf(GameEntity popup) { return ValueOf<ProgressionTypeRecord>(popup); }

void EarlyUnlockNextMapPopupView::Describe(Names& names) {
    names("KeepPlaying", &EarlyUnlockNextMapPopupView::KeepPlaying)("PlayNext", &EarlyUnlockNextMapPopupView::PlayNext);
}

void EarlyUnlockNextMapPopupView::OnOpened() {
    // Once the map is complete, there is nothing left to keep playing.
    if (Game().Has<MapComplete>()) return Close();
    const WorldDataRecord* world = LinkedEntity().Find<WorldDataRecord>();
    if (!world) {
        logger.Error("No world data component attached to UnlockNextMapPopupView");
        return Close();
    }
    HomeLevelGridElement& card = *Part<HomeLevelGridElement>();
    card.SetupPreview(*world->Value, false, nullptr, TypeOf(LinkedEntity()));
    card.CoverWithClouds();
}

void EarlyUnlockNextMapPopupView::OnShown() { Part<HomeLevelGridElement>()->PartClouds(); }

void EarlyUnlockNextMapPopupView::KeepPlaying() {
    TrackTrovaraPopupFlow(FlowName, "keep_playing");
    Close();
}

void EarlyUnlockNextMapPopupView::PlayNext() {
    // The record is read without a check, which relies on OnOpened having closed a popup that has
    // no world.
    const WorldData& world = *LinkedEntity().Get<WorldDataRecord>().Value;
    // If the world has no classic map, the choice is still tracked and the popup closes, but no
    // map is requested.
    if (const MapData* map = ClassicMap(world, TypeOf(LinkedEntity()))) {
        RequestMap(*map, "classic_map_early_unlock_world", "progression");
    }
    TrackTrovaraPopupFlow(FlowName, "go");
    Close();
}
