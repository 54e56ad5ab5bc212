/*
 * Plays a small game on the level loop. CreateLevel puts the stars of the level on a board entity,
 * whose Asset leads to the view registered under the same name. Taps in that view count the stars
 * down on the entity or set LevelFailed, a reactive system turns zero stars into LevelComplete,
 * and the level loop takes it from there. Initialize has to come before CreateLevel, because the
 * board hangs in the view that Initialize makes.
 */
#include "sampler/sampler.h"

#include "app/startup/registry.h"
#include "app/systems/app_systems.h"
#include "app/systems/game_state_service.h"
#include "engine/scene/camera.h"
#include "engine/scene/templates.h"
#include "level_loop/level_end_popups.h"
#include "level_loop/level_feature.h"
#include "level_loop/level_records.h"
#include "level_loop/level_service.h"
#include "services/ads/ad_service.h"
#include "services/no_ads/no_ads.h"
#include "ui/screens/main_menu.h"
#include "ui/sound/sounds.h"
#include "ui/views/camera_record.h"
#include "ui/views/create_view.h"
#include "ui/views/world_view.h"

namespace {

// Also the number of star widgets. The last level already uses Star3, so a fourth level needs a
// fourth star and its name in Describe.
constexpr int SamplerLevelCount = 3;

// The number of stars that are still to be tapped, on the entity of the level's board.
struct SamplerStars {
    static constexpr ecs::Row Row{.Context = In::Game, .Name = "SamplerStars"};
    int Left = 0;
};

class SamplerBoardView : public UiView {
public:
    void Describe(Names& names) override {
        names("HasHint", HasHint)("Star1", stars[0])("Star2", stars[1])("Star3", stars[2]);
        names("TapStar", &SamplerBoardView::TapStar)("TapWrong", &SamplerBoardView::TapWrong);
    }

private:
    void OnLinked() override {
        // With 2 stars left, Star1 and Star2 are shown and Star3 is hidden.
        for (int i = 0; i < SamplerLevelCount; ++i) stars[i].Show(i < LinkedEntity().Get<SamplerStars>().Left);
        HasHint = Game().Has<LevelHint>();
    }

    void TapStar(const Act& act) {
        if (!LevelService::AttemptInPlay()) return;
        act.Widget.Hide();
        CreateGameAudio("reward");
        // Replaces the record instead of changing it in place, since SamplerCompleteSystem reacts
        // to Added<SamplerStars>.
        LinkedEntity().Replace(SamplerStars{LinkedEntity().Get<SamplerStars>().Left - 1});
    }

    void TapWrong() {
        if (!LevelService::AttemptInPlay()) return;
        PlayAnimation("Shake");
        Game().Set<LevelFailed>(true);
    }

    Value<bool> HasHint;
    Widget stars[SamplerLevelCount];
};

class SamplerCompleteSystem : public Reactive {
public:
    SamplerCompleteSystem()
        : Reactive(Added<SamplerStars>(), [](GameEntity board) {
              // Runs for the first record of a board too, which does not complete it, because
              // CreateLevel starts with at least one star.
              if (board.Get<SamplerStars>().Left == 0) Game().Set<LevelComplete>(true);
          }) {}
};

class SamplerMainMenuView : public MainMenuView {
public:
    void Describe(Names& names) override {
        MainMenuView::Describe(names);
        names("HasNoAds", HasNoAds)("BuyNoAds", [] { BuyNoAds("main_menu"); });
    }

    void OnCreated() override {
        HasNoAds = OffersNoAds();
        // Tied to Life, because the lambda keeps `this`.
        The<AdService>().AdsDisabledChanged.Connect(Life, [this](bool) { HasNoAds = OffersNoAds(); });
    }

private:
    Value<bool> HasNoAds;
};

// The camera is the view of its entity, so it ends with the game.
struct SamplerCameraSystem {
    void Initialise(GameContext& game, Templates& templates) {
        Object& eye = templates.Make("Sampler Camera");
        game.Replace(CameraRecord{eye.Get<Camera>()});
        // Has to follow the Replace above, which gives CameraRecord its holder.
        eye.Add<WorldView>().Link(game.Holder<CameraRecord>());
    }
};

}  // namespace

void SamplerLevelProvider::Initialize() {
    Game().Replace(LevelCount{SamplerLevelCount});
    gameUi = CreateView("Sampler GameUi");
    The<GameStateService>().SetGameReady(true);
}

// `level` counts from zero: level 0 has one star, level 2 has three.
void SamplerLevelProvider::CreateLevel(int level) {
    const GameEntity board = CreateGameEntity();
    board.Add(SamplerStars{level + 1});
    board.Add(Parent{gameUi, "Board"});
    board.Add(Asset{"Sampler Board"});
}

void Sampler::AddSystems(ViewBarrier& systems, AfterEventsBarrier&) {
    systems.Add<SamplerCameraSystem>();
    // Stands before LevelFeature, so that LevelComplete is set before the level loop has its turn.
    systems.Add<SamplerCompleteSystem>();
    systems.Add<LevelFeature>();
}

void RegisterSampler(Registry& registry) {
    registry.AddView<UiView>("Sampler GameUi");
    registry.AddView<SamplerBoardView>("Sampler Board");
    registry.AddView<SamplerMainMenuView>("Sampler MainMenu");
    registry.AddView<LevelCompletePopupView>("Sampler LevelCompletePopup");
    registry.AddView<LevelFailPopupView>("Sampler LevelFailPopup");
}
