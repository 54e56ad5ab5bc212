/*
 * Answers each added WrongTap with a sound and a mark that lasts two seconds. The spawner decides
 * whether and which mark appears, and gives the new entity its place on the map; the linked view
 * reads that place and later marks its entity as destroyed.
 */
#include "game/level/wrong_taps/wrong_tap_view.h"

#include "app/config/config.h"
#include "engine/scene/animator.h"
#include "engine/scene/camera.h"
#include "game/level/tutorial/tutorial_service.h"
#include "game/level/wrong_taps/wrong_taps_config.h"
#include "game/map/camera/camera_config.h"
#include "game/map/camera/camera_records.h"
#include "game/map/camera/camera_service.h"
#include "game/map/input_records.h"
#include "game/map/map_records.h"
#include "game/map/map_service.h"
#include "game/map/placement_records.h"
#include "game/model/modes/game_mode_data.h"
#include "game/model/worlds/world_data.h"
#include "ui/sound/sounds.h"
#include "ui/views/create_view.h"

void WrongTapViewSpawner::Initialise(GameContext& game) {
    listeners.On<Added<WrongTap>>(game, [](const WrongTap& tap) {
        const MapData* map = CurrentMap();
        // Wrong taps are not marked while a tutorial shows a text.
        if (!map || !Game().Has<MapPopulated>() || IsTutorialSpeaking()) return;
        // A mode's own mark takes precedence over the configured default.
        const GameModeData& mode = ModeOf(*map);
        const AssetRef<Object>& mark =
            mode.HasCustomWrongTapView ? mode.CustomWrongTapViewRef : Config<WrongTapsConfig>().DefaultWrongTapViewRef;
        CreateGameAudio("wrong-tap");
        // The tap is converted to a map position once, so the mark stays on its spot when the
        // camera moves.
        CreateView(mark.Key, Position3{Vec3(MapCamera().ToWorld(tap.Position.XY()))}, Pooled{});
    });
}

void WrongTapView::OnLinked() {
    // Marks are created as Pooled, so place, size and animation are all set again on linking.
    Owner().SetWorldPosition(LinkedEntity().Get<Position3>().Value);
    FitToZoom();
    Listeners.On<Added<CameraZoom>>(Game(), [this] { FitToZoom(); });
    Owner().Get<Animator>()->Trigger("Play");
    constexpr double Seconds = 2;
    Later(WhileLinked, Seconds, [this] { LinkedEntity().Set<Destroyed>(true); });
}

// The scale grows with the zoom: at one and a half times WorldUiCameraZoom it is 1.5.
void WrongTapView::FitToZoom() { Owner().SetLocalScale(CurrentZoom() / Config<CameraConfig>().WorldUiCameraZoom); }
