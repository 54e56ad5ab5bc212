/*
 * Sets up the tabs of the home screen and moves the game between home and the maps. A wish to go
 * home is an entity with a HomeRequest, made at the start, after an abandoned load or by other
 * code; one system answers it by choosing the tab, closing what is open, showing the screen and
 * unloading the map. The way out is driven by the map: home closes when the load has finished, and
 * the record of the current tab goes when the map is populated.
 */
#include "game/menu/home/main_menu_feature.h"

#include <algorithm>

#include "app/config/config.h"
#include "ecs/reactive.h"
#include "engine/draw/picture.h"
#include "game/level/navigation/home_records.h"
#include "game/level/navigation/main_menu_service.h"
#include "game/map/loading/custom_level_provider.h"
#include "game/menu/home/home_config.h"
#include "game/menu/home/level_tab.h"
#include "game/menu/home/main_menu_view.h"
#include "game/model/config/trovara_config.h"
#include "game/model/progression/world_progress.h"
#include "game/model/worlds/map_user_data.h"
#include "game/model/worlds/world_data.h"
#include "ui/modals/modal_service.h"
#include "ui/queue/popup_queue.h"
#include "ui/views/create_view.h"

namespace {

struct MainMenuInitializeSystem {
    void Initialise(GameContext& game) {
        game.Replace(MainMenuNavigationSteps{});
        game.Replace(ActiveMainUiTab{UiTab::Home});
        game.Replace(CurrentActiveMainMenuUiTab{UiTab::Home});
        AddMainSection();
        int order = 0;
        for (const TabData& tab : ConfiguredTabs()) {
            // The tab keeps a pointer to its data, so the loop must run over the configuration
            // itself and not over a copy. The orders are 0, 10, 20 and so on.
            game.Create(MainMenuTab{tab.Type, &tab}, MainMenuTabDisplayed{true}, MainMenuTabSortingOrder{order});
            order += 10;
        }
    }

    static const std::vector<TabData>& ConfiguredTabs() {
        const HomeConfig& config = Config<HomeConfig>();
        const std::vector<MainMenuTabs>& versions = config.MainMenuData->Versions;
        const int last = static_cast<int>(versions.size()) - 1;
        // A version outside the list is moved to the nearest one: of three versions, 7 gives the
        // last and -1 the first. The list must hold at least one.
        return versions.at(static_cast<std::size_t>(std::clamp(config.MainMenuTabsConfigVersion, 0, last))).Tabs;
    }
};

// Closes all other screens and popups, including queued ones.
void CloseOthers() {
    for (const GameEntity modal : Game().Group(All<ModalCategoryRecord>().None<Destroyed>())) {
        const ModalCategory category = modal.Get<ModalCategoryRecord>().Value;
        const bool isGame = category == ModalCategory::Popup || category == ModalCategory::Screen;
        // Home itself is spared, so that GoHome can use it again. Modals of other categories stay
        // open as well.
        if (isGame && !ViewOf<TrovaraMainMenuView>(modal)) modal.Set<Destroyed>(true);
    }
    for (const GameEntity queued : Game().Group(All<QueuedPopup>())) queued.Set<Destroyed>(true);
}

// The latest request wins: a map that is still loading is cancelled.
void GoHome(std::span<const GameEntity> requests) {
    GameContext& game = Game();
    const HomeRequest request = requests.back().Get<HomeRequest>();
    // Written before the screen is made or told to move, since both go by this record. A tab that
    // is not available becomes Home, but the target is kept.
    game.Replace(ActiveMainUiTab{IsTabAvailable(request.Value) ? request.Value : UiTab::Home, request.Target});

    CloseOthers();
    if (The<ModalService>().HasScreen<TrovaraMainMenuView>()) {
        // An open home screen is not built again; it is only told to go to the tab chosen above.
        game.Create(ForceMoveToActiveMainMenuUiTab{});
    } else {
        CreateGameScreen("Trovara MainMenu");
    }
    The<CustomLevelProvider>().UnloadCurrentMap();
    saved::MenuDiscovered.Set(true);
}

// Requests the atlas pages of the first cards, so that they are read while the home screen is being built.
void PreloadFirstPageIcons() {
    const HomeConfig& config = Config<HomeConfig>();
    if (!config.PreloadFirstPageIcons) return;
    const std::vector<AssetRef<WorldData>>& worlds = Config<TrovaraConfig>().Worlds;
    // Ends at the smaller of the two numbers: a count of 6 with four worlds fetches four pictures.
    for (int i = 0; i < config.PreloadFirstPageIconsCount && i < std::ssize(worlds); ++i) {
        The<Pictures>().Find(worlds[i]->IconRef.Key)->Prefetch();
    }
}

// The first home screen comes by the same path as later ones: the start only creates a request. A
// game that begins on a map makes none and skips the preloading.
struct HomeRequestSystem : Reactive {
    HomeRequestSystem() : Reactive(Added<HomeRequest>(), GoHome) {}
    void Initialise(GameContext& game) {
        if (BeginsOnMap()) return;
        PreloadFirstPageIcons();
        game.Create(HomeRequest{});
    }
};

struct GoHomeAfterAbandonedLoadSystem : Reactive {
    GoHomeAfterAbandonedLoadSystem()
        : Reactive(Added<MapLoadAbandoned>(), [](GameEntity) { Game().Create(HomeRequest{}); }) {}
};

// Waits for the end of the load and not for the request, so home stays open while the map is
// loading, and also if the load is abandoned.
struct CloseMainMenuOnMapSystem : Reactive {
    CloseMainMenuOnMapSystem()
        : Reactive(Added<MapLoadFinished>(),
                   [](GameEntity) { The<ModalService>().CloseModal<TrovaraMainMenuView>(); }) {}
};

struct RemoveCurrentActiveMainMenuTabOnMapPopulatedSystem : Reactive {
    RemoveCurrentActiveMainMenuTabOnMapPopulatedSystem()
        : Reactive(Added<MapPopulated>(), [](GameEntity) {
              GameContext& game = Game();
              // The record may be gone already, as when one map follows another without home in
              // between.
              game.RemoveIfPresent<CurrentActiveMainMenuUiTab>();
          }) {}
};

}  // namespace

MainMenuFeature::MainMenuFeature() : Feature("MainMenuFeature") {
    // Comes first because the request made by HomeRequestSystem at the start needs the tabs and
    // the records created here.
    Add<MainMenuInitializeSystem>();
    Add<CloseMainMenuOnMapSystem>();
    Add<GoHomeAfterAbandonedLoadSystem>();
    Add<HomeRequestSystem>();  // so that leaving in the frame in which the map appears still goes home
    Add<RemoveCurrentActiveMainMenuTabOnMapPopulatedSystem>();
}
