/*
 * Lists the maps of one world by mode and loads the one that the player picks. OnLinked settles
 * the progression, sets up the elite hunt panel if the template has one, and then builds a row for
 * each other playable map. Picks from the list and from the panel both end in Finish, which
 * reports the result and closes the popup. The panel is also usable by itself: its owner calls
 * Setup, sets ContextLocation and listens to OnLevelLoadRequested.
 */
#include "game/level/flow/map_modes_popup.h"

#include "app/config/config.h"
#include "base/records/fields.h"
#include "game/economy/tracking/trovara_tracking.h"
#include "game/level/hud/mode_colors.h"
#include "game/map/map_records.h"
#include "game/map/map_service.h"
#include "game/model/modes/game_mode_data.h"
#include "game/model/progression/game_mode_rules.h"
#include "game/model/progression/progression_records.h"
#include "game/model/progression/progression_service.h"
#include "game/model/progression/unlocks_config.h"
#include "game/model/progression/world_progress.h"
#include "game/model/worlds/level_variants.h"
#include "game/model/worlds/map_user_data.h"
#include "game/model/worlds/world_data.h"

void EliteHuntButtonPanel::Describe(Names& names) {
    names("IsCompleted", IsCompleted)("Found", Found)("Total", Total)("Play", &EliteHuntButtonPanel::Play);
}

void EliteHuntButtonPanel::Setup(const WorldData& world, ProgressionType type) {
    hunt = Config<UnlocksConfig>().EliteHuntEnabled ? MapByMode(world, GameMode::EliteHunt, type) : nullptr;
    SetShown(hunt != nullptr);  // a small world may have none
    // Undoes the disabling in Play, in case the panel is set up again.
    Root().SetEnabled(true);
    if (hunt) {
        IsCompleted = ::IsCompleted(*hunt);
        // A completed hunt reports 0 found instead of its full count.
        Found = IsCompleted ? 0 : CollectedItemsCount(*hunt);
        Total = TotalItemsCount(*hunt, CurrentVariationIndex(*hunt));
    }
}

void EliteHuntButtonPanel::Play() {
    if (!hunt) return;
    // Disabled before the request, so a second tap can't ask for the map twice.
    Root().SetEnabled(false);
    RequestMap(*hunt, ContextLocation, "progression");
    OnLevelLoadRequested.Raise();
}

static MapModeRow RowFor(const MapData& map, bool areOtherModesOpen) {
    const GameModeData& mode = *map.GameMode;
    const int variant = CurrentVariationIndex(map);
    // While the other modes are closed, only the classic map can be played. Exactly one of
    // IsLocked, IsCompleted and HasProgress is true for a row.
    const bool isLocked = !areOtherModesOpen && !IsClassicMap(map);
    const bool isCompleted = !isLocked && IsCompleted(map);
    // In a pair mode two items make one find: 6 of 20 collected items are shown as 3 of 10. An odd
    // item is dropped by the integer division until its partner is found.
    const int itemsPerFind = mode.HasPairGameplay ? 2 : 1;  // as the map counts them
    return {.Map = &map,
            .Icon = mode.Icon.Key,
            .Name = "@" + TextKey(mode),
            .Text = "@" + TextKey(mode, "Text"),
            .Fill = FillOf(mode),
            .IsPlaying = &map == CurrentMap(),
            .IsLocked = isLocked,
            .IsCompleted = isCompleted,
            .HasProgress = !isLocked && !isCompleted,
            .Found = CollectedItemsCount(map) / itemsPerFind,
            .Total = TotalItemsCount(map, variant) / itemsPerFind,
            .Share = ProgressPercent(map, variant)};
}

void MapModesPopupView::Describe(Names& names) {
    names("Title", Title)("Maps", Maps)("Play", &MapModesPopupView::Play);
}

void MapModesPopupView::OnLinked() {
    const GameEntity self = LinkedEntity();
    // Calls the base Close, here and when a level loads, because the override would report the
    // popup as closed by the player.
    if (!self.Has<WorldDataRecord>()) return ModalStageView::Close();
    const WorldData& world = *self.Get<WorldDataRecord>().Value;
    ProgressionType type = ProgressionType::Default;
    if (const GameModeData* mode = GetCurrentMode()) type = ProgressionTypeOrDefault(mode->Type);
    if (const auto* given = self.Find<ProgressionTypeRecord>()) type = given->Value;

    Title = "@" + TextKey(world);
    Listeners.On<Added<LevelLoading>>(self, [this] { ModalStageView::Close(); });
    EliteHuntButtonPanel* const panel = FindPart<EliteHuntButtonPanel>();
    location = panel ? "level_selection_popup" : "map_modes_popup";
    // Must come before the rows are built, since the loop leaves out the map that the panel holds
    // by then.
    if (panel) SetupHunt(*panel, world, type);

    const bool areOpen =
        AreAdditionalModesAccessibleFromUI(world, type) || The<AppContext>().Has<AllMapsUnlockedCheat>();
    std::vector<MapModeRow> rows;
    for (const MapData* map : PlayableMaps(world, type)) {
        if (!panel || map != panel->Map()) rows.push_back(RowFor(*map, areOpen));  // the panel is the hunt's row
    }
    Maps.Show(std::move(rows));
}

void MapModesPopupView::SetupHunt(EliteHuntButtonPanel& panel, const WorldData& world, ProgressionType type) {
    // The hunt is offered only after the world's classic map. If Setup is skipped, the panel's
    // Map() stays null and the loop in OnLinked filters nothing out.
    if (!IsModeCompleted(world, GameMode::Classic, type)) return panel.SetShown(false);
    panel.Setup(world, type);
    panel.ContextLocation = location;
    panel.OnLevelLoadRequested.Connect(WhileLinked,
                                       [this, &panel] { Finish(UnderscoreTypeName(panel.Map()->GameMode->Type)); });
}

Widget MapModesPopupView::RowOf(std::string_view mapId) const {
    for (int i = 0; i < Maps.Count(); ++i) {
        if (Maps[i].Map->Id == mapId) return Maps.Row(i);
    }
    // The hunt has no row in the list when the panel shows it, so the panel is searched as well.
    const EliteHuntButtonPanel* const panel = FindPart<EliteHuntButtonPanel>();
    return panel && panel->Map() && panel->Map()->Id == mapId ? panel->Root() : Widget();
}

void MapModesPopupView::Play(const Act& act) {
    const MapData& map = *Maps[act.Row].Map;
    saved::HasPendingNotifications[map.Id].Set(false);
    // Picking the map already in play loads nothing and just closes the popup.
    if (&map != CurrentMap()) RequestMap(map, location, "progression");
    Finish(UnderscoreTypeName(map.GameMode->Type));
}

void MapModesPopupView::Close() { Finish("close"); }

void MapModesPopupView::Finish(const std::string& result) {
    // An entity that is gone or already marked Destroyed is left alone, so one popup doesn't
    // report two results.
    if (!LinkedEntity() || LinkedEntity().Has<Destroyed>()) return;
    TrackTrovaraPopupFlow("map_modes", result);
    ModalStageView::Close();
}
