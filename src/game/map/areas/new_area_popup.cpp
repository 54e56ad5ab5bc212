/*
 * Fills the popup about a newly opened area and carries out the player's answer. OnLinked supplies
 * the preview picture and decides whether staying is offered. Either answer marks the area as
 * discovered and closes the popup; going there first requests a camera move.
 */
#include "game/map/areas/new_area_popup.h"

#include <algorithm>

#include "app/config/config.h"
#include "game/content/trovara_config.h"
#include "game/content/world_data.h"
#include "game/content/world_progress.h"
#include "game/map/camera/camera_records.h"
#include "game/map/map_queries.h"
#include "game/map/map_records.h"

namespace {

int CompletedMapsCount() {
    int count = 0;
    for (const AssetRef<WorldData>& world : Config<TrovaraConfig>().Worlds) {
        count += static_cast<int>(
            std::ranges::count_if(world->Maps, [](const AssetRef<MapData>& map) { return IsCompleted(*map); }));
    }
    return count;
}

// At first the player is led on; who knows the way may choose.
bool MayStay() {
    const TrovaraConfig& config = Config<TrovaraConfig>();
    const int maps = config.AreaUnlockStayButtonMinCompletedMaps, areas = config.AreaUnlockStayButtonMinAreaUnlocks;
    // For both limits, 0 always allows staying and a negative number takes that condition out.
    // Otherwise it is enough to meet one of the two.
    if (maps == 0 || (maps > 0 && CompletedMapsCount() >= maps)) return true;
    const auto unlocked = static_cast<int>(The<GameContext>().Group(UnlockedAreas).Count());
    // With a limit of 2, three unlocked areas are not enough but four are.
    return areas == 0 || (areas > 0 && unlocked > areas + 1);
}

}  // namespace

void UnlockNextAreaPopupView::Describe(Names& names) {
    names("Picture", Picture)("CanStay", CanStay);
    names("GoThere", &UnlockNextAreaPopupView::GoThere)("Stay", &UnlockNextAreaPopupView::Stay);
}

void UnlockNextAreaPopupView::OnLinked() {
    // It opened together with the last find: there is nothing to go there for.
    if (The<GameContext>().Has<MapComplete>()) return Close();
    Picture = Area().Get<AreaDataRecord>().Value->AreaPreviewAtlasRef.Key;
    CanStay = MayStay();
}

void UnlockNextAreaPopupView::GoThere() {
    // The request comes first, because Area() reads the id from the popup's entity and Stay closes
    // the popup.
    The<GameContext>().Create(CameraMoveToAreaRequest{Area().Get<AreaId>().Value});
    Stay();
}

void UnlockNextAreaPopupView::Stay() {
    Area().Set<AreaDiscovered>(true);
    Close();
}

GameEntity UnlockNextAreaPopupView::Area() const { return AreaById(LinkedEntity().Get<AreaId>().Value); }
