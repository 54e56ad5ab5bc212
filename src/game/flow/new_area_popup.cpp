/*
 * Presents a newly unlocked area, with its picture and the choice to go there or, for experienced
 * players, to stay. The popup's entity carries the area's id, from which each step looks the area
 * up. Both choices mark the area as discovered and may schedule a rating request. Every way out
 * through this class's Close can bring up a follow-up popup.
 */
#include "game/flow/new_area_popup.h"

#include <algorithm>

#include "app/config/config.h"
#include "app/device/taptic_feedback.h"
#include "base/task.h"
#include "base/text.h"
#include "game/content/trovara_config.h"
#include "game/content/world_data.h"
#include "game/content/world_progress.h"
#include "game/map/camera/camera_records.h"
#include "game/map/loading/level_provider.h"
#include "game/map/map_queries.h"
#include "game/map/map_records.h"
#include "ui/rating/app_rating.h"
#include "ui/views/create_view.h"

namespace {

// Counts every completed map of the configured worlds, whatever its mode.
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
    // Each limit works alone: 0 allows staying at once, a negative value switches that limit off.
    // If both are negative, staying is not offered.
    if (maps == 0 || (maps > 0 && CompletedMapsCount() >= maps)) return true;
    const auto unlocked = static_cast<int>(The<GameContext>().Group(UnlockedAreas).Count());
    // The margin is strict: with a limit of 2, three unlocked areas are too few and four are
    // enough.
    return areas == 0 || (areas > 0 && unlocked > areas + 1);
}

// Whoever has come so far likes the game.
void AskForRating(const std::string& areaId) {
    const TrovaraConfig& config = Config<TrovaraConfig>();
    const AreaData* asked = config.RateMeAreaUnlock.Get();
    // Only the one configured area leads to a question, and not once the map is complete.
    if (!asked || asked->Id != areaId || The<GameContext>().Has<MapComplete>()) return;
    Scope& map = The<LevelProvider>().MapLife();
    // The delay and the rating call both use the scope of the loaded map, not that of the popup,
    // which closes right after this is scheduled. The id is copied for the same reason.
    Later(map, config.RateMeDelaySeconds, [&map, areaId] {
        The<AppRatingService>().RateOrganically(map, fmt::format("area_{}_unlocked", areaId), true).Forget();
    });
}

}  // namespace

void UnlockNextAreaPopupView::Describe(Names& names) {
    names("Picture", Picture)("CanStay", CanStay);
    names("GoThere", &UnlockNextAreaPopupView::GoThere)("Stay", &UnlockNextAreaPopupView::Stay);
}

void UnlockNextAreaPopupView::OnLinked() {
    MapPopup::OnLinked();
    // It opened together with the last find: there is nothing to go there for.
    if (The<GameContext>().Has<MapComplete>()) return Close();
    const GameEntity area = Area();
    if (!area) return Close();
    Picture = area.Get<AreaDataRecord>().Value->AreaPreviewAtlasRef.Key;
    CanStay = MayStay();
}

// Going there includes all that staying does, so the camera request is created first, while the
// popup is still open.
void UnlockNextAreaPopupView::GoThere() {
    The<GameContext>().Create(CameraMoveToAreaRequest{Area().Get<AreaId>().Value});
    Stay();
}

void UnlockNextAreaPopupView::Stay() {
    Area().Set<AreaDiscovered>(true);
    AskForRating(Area().Get<AreaId>().Value);
    Close();
}

// Also runs when OnLinked turns the popup away, so a waiting follow-up is not lost with it.
void UnlockNextAreaPopupView::Close() {
    GameEntity entity = LinkedEntity();
    if (entity.Has<UiNextPopup>()) {
        TapticFeedback(ImpactFeedback::Medium);
        CreateGamePopup(entity.Get<UiNextPopup>().Value);
        // Removed once used, so that a second Close does not open the same popup again.
        entity.Remove<UiNextPopup>();
    }
    MapPopup::Close();
}

GameEntity UnlockNextAreaPopupView::Area() const { return AreaById(LinkedEntity().Get<AreaId>().Value); }
