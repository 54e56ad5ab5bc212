#include "game/map/taps/wrong_taps.h"

#include "app/config/config.h"
#include "engine/input/pointers.h"
#include "engine/scene/animator.h"
#include "engine/scene/camera.h"
#include "game/level/tutorial/tutorial_service.h"
#include "game/map/camera/camera_records.h"
#include "game/map/camera/camera_service.h"
#include "game/map/input_records.h"
#include "game/map/map_records.h"
#include "game/map/map_service.h"
#include "game/map/placement_records.h"
#include "game/model/config/trovara_config.h"
#include "game/model/modes/game_mode_data.h"
#include "game/model/worlds/world_data.h"
#include "ui/modals/modal_service.h"
#include "ui/sound/sounds.h"
#include "ui/views/create_view.h"

WrongTapSystem::WrongTapSystem()
    : Reactive(Added<InputDown>() | Added<InputMove>() | Added<InputClick>() | Added<InputUp>(),
               [this](GameEntity touch) { Take(touch); }) {}

void WrongTapSystem::Take(GameEntity touch) {
    GameContext& game = The<GameContext>();
    if (touch.Has<InputDown>()) {
        Judge();  // before this tap takes the place of the last one
        game.Set<ValidTap>(The<ModalService>().HasAnyModalUi() || The<Pointers>().IsAnyInputOverInterface());
    }
    if (!IsPlayingMap() || game.Has<LevelLoading>()) return;
    if (touch.Has<InputMove>()) game.Set<ValidTap>(true);

    const bool endsWithUp = ModeOf(*CurrentMap()).CollectInputType == CollectInputType::OnPointerUp;
    const InputUp* up = touch.Find<InputUp>();
    const InputClick* click = touch.Find<InputClick>();
    if (endsWithUp ? !up : !click) return;
    waiting = endsWithUp ? up->Position : click->Position;
    JudgeSoon(life).Forget();
}

// Whoever decides about the tap may need a moment.
Task<> WrongTapSystem::JudgeSoon(Scope&) {
    co_await Frames(2);
    Judge();
}

void WrongTapSystem::Judge() {
    if (!waiting) return;
    GameContext& game = The<GameContext>();
    if (!game.Has<ValidTap>()) game.Create(WrongTap{*waiting});
    waiting.reset();
}

void WrongTapMarksSystem::Initialise(GameContext& game) {
    heard.On<Added<WrongTap>>(game, [](const WrongTap& tap) {
        const MapData* map = CurrentMap();
        // Whoever is still learning is not told of mistakes.
        if (!map || !The<GameContext>().Has<MapPopulated>() || IsTutorialSpeaking()) return;
        const GameModeData& mode = ModeOf(*map);
        const AssetRef<Object>& mark =
            mode.HasCustomWrongTapView ? mode.CustomWrongTapViewRef : Config<TrovaraConfig>().DefaultWrongTapViewRef;
        CreateGameAudio("wrong-tap");
        CreateView(mark.Key, Position3{Vec3(MapCamera().ToWorld(tap.Position.XY()))}, Pooled{});
    });
}

void WrongTapView::OnLinked() {
    Owner().SetWorldPosition(LinkedEntity().Get<Position3>().Value);
    FitToZoom();
    Heard.On<Added<CameraZoom>>(The<GameContext>(), [this] { FitToZoom(); });
    Owner().Get<Animator>()->Trigger("Play");
    constexpr double Seconds = 2;
    Later(WhileLinked, Seconds, [this] { LinkedEntity().Set<Destroyed>(true); });
}

void WrongTapView::FitToZoom() { Owner().SetLocalScale(CurrentZoom() / Config<TrovaraConfig>().WorldUiCameraZoom); }
