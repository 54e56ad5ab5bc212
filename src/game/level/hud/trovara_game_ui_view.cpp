/*
 * Drives the HUD by events. OnLinked subscribes and then calls SetupMap, which sets the flags, the
 * score panel and the bar to suit the mode. Once the map is populated, ShowItems fills the bar;
 * finds and completed areas then pass through UpdateProgress and RefreshLayout to the bar's view.
 * UpdateVisible decides whether all this shows. Work that has to wait runs in a scope that is
 * reopened for each request, so only the newest one goes through. HomeButton is a separate view
 * that leaves the map.
 */
#include "game/level/hud/trovara_game_ui_view.h"

#include <algorithm>
#include <vector>

#include "app/config/config.h"
#include "engine/canvas/canvas.h"
#include "engine/canvas/interface.h"
#include "game/level/hud/bottom_bar.h"
#include "game/level/hud/hud_config.h"
#include "game/level/hud/hud_records.h"
#include "game/level/hud/no_ads_button.h"
#include "game/level/navigation/going_home.h"
#include "game/level/navigation/home_records.h"
#include "game/map/area_records.h"
#include "game/map/camera/camera_service.h"
#include "game/map/item_records.h"
#include "game/map/map_queries.h"
#include "game/map/map_records.h"
#include "game/map/map_service.h"
#include "game/model/menus/page_rules.h"
#include "game/model/menus/ui_slots.h"
#include "game/model/modes/camera_settings_data.h"
#include "game/model/modes/game_mode_data.h"
#include "game/model/worlds/world_data.h"
#include "services/ads/ad_service.h"
#include "ui/modals/modal_service.h"
#include "ui/modals/modal_stage_view.h"
#include "ui/screens/main_menu.h"
#include "ui/views/create_view.h"
#include "ui/views/views.h"

namespace {

constexpr std::string_view UsualBar = "BottomBarView";

// The store button is hidden if this template does not exist.
constexpr std::string_view StorePopup = "StorePopup";

// A completed map goes on by itself: to its reward, or to the next level of an event.
bool IsAboutToGoOn() {
    GameContext& game = Game();
    if (game.Has<PlayableTimeLimitedEvent>()) return game.Has<MapComplete>();
    // Outside an event a complete map is not enough: an entity with a TaskCompletionSource must
    // exist.
    return !game.Group(All<TaskCompletionSource>()).IsEmpty();
}

std::vector<GameEntity> OpenScreens() {
    std::vector<GameEntity> screens;
    // Leaves out screens that are marked Destroyed but whose entities still exist, and modals of
    // other categories such as popups.
    for (const GameEntity modal : Game().Group(All<ModalCategoryRecord>().None<Destroyed>())) {
        if (modal.Get<ModalCategoryRecord>().Value == ModalCategory::Screen) screens.push_back(modal);
    }
    return screens;
}

// On a landscape screen the panel takes a quarter of it. Without it, each popup would uncover white clouds there.
bool StaysUnderPopups() { return The<Interface>().IsLandscape() && OpenScreens().empty(); }

// For the same reason it stays until a screen has slid in.
bool IsScreenSlidingIn() {
    const std::vector<GameEntity> screens = OpenScreens();
    const auto hasArrived = [](GameEntity screen) {
        const auto* view = ViewOf<ModalStageView>(screen);
        // A screen without a view yet counts as not arrived.
        return view && view->TakesInput();
    };
    // none_of is true for an empty list, so the check for open screens is needed. Otherwise the
    // HUD would wait for a screen that does not exist.
    return The<Interface>().IsLandscape() && !screens.empty() && std::ranges::none_of(screens, hasArrived);
}

}  // namespace

TrovaraGameUiView* MainHud() {
    const GameEntity hud = Game().Holder<MainGameUi>();
    return hud ? ViewOf<TrovaraGameUiView>(hud) : nullptr;
}

void PlaceOverHud(Widget view) {
    // Asks for a plain UiView, so the holder of MainGameUi need not be a TrovaraGameUiView.
    const auto* hud = ViewOf<UiView>(Game().Holder<MainGameUi>());
    if (!hud) return;
    const int index = hud->Root().Index();
    // A view below the HUD leaves a gap that moves the HUD down by one. With the HUD at 5, a view
    // from 2 goes to 5, above the HUD now at 4; a view from 8 goes to 6.
    view.MoveTo(view.Index() < index ? index : index + 1);
}

void TrovaraGameUiView::Describe(Names& names) {
    names("HasTopTimer", HasTopTimer)("HasRightSide", HasRightSide)("HasModes", HasModes)("HasStore", HasStore);
    names("HasStoreNews", HasStoreNews);
    names("HasLeftSide", HasLeftSide)("Store", store)("BottomPanel", panel)("BesidePanel", besidePanel);
    names("OpenModes", &TrovaraGameUiView::OpenModes)("OpenStore", &TrovaraGameUiView::OpenStore);
    buttons.Describe(names);
}

bool TrovaraGameUiView::IsVisible() const {
    // A popup blocks the game UI, yet in landscape the HUD stays as long as no screen is open. An
    // entry in DefaultGameUiBlockers hides it in either orientation.
    return (!IsGameUiBlocked() || StaysUnderPopups()) && Game().Get<DefaultGameUiBlockers>().Value.empty() &&
           LinkedEntity().Has<MainGameUi>();
}

void TrovaraGameUiView::UpdateVisible() {
    // Ends a hide that is still waiting, which could otherwise hide the HUD after it was shown
    // again.
    waitingForScreen.Reopen(WhileLinked);
    if (IsVisible()) return SetShown(true);
    HideBehindScreen(waitingForScreen).Forget();
}

// Looks again in each frame until a screen takes input. In portrait IsScreenSlidingIn is false, so
// there is no wait.
Task<> TrovaraGameUiView::HideBehindScreen(Scope&) {
    while (IsScreenSlidingIn()) co_await NextFrame();
    SetShown(false);
}

void TrovaraGameUiView::OnLinked() {
    const GameEntity self = LinkedEntity();
    Listeners.On<Added<DefaultGameUiBlockers>>(self, [this] { UpdateVisible(); });
    Listeners.On<Added<ModalStack>>(The<AppContext>(), [this] { UpdateVisible(); });
    The<Interface>().OrientationChanged.Connect(WhileLinked, [this] { UpdateVisible(); });
    // Stops the wait to fill the item list, which belongs to the map that is gone. The bar stays
    // and can serve the next map.
    Listeners.On<Removed<MapDataRecord>>(self, [this] {
        if (IsPlayingMap()) return;  // the next map has been set up already
        waitingForMenu.End();
        CloseScores();
    });
    Listeners.On<Added<MapRespawnRequest>>(self, [this] { PlayAnimation("Fade"); });
    Listeners.On<Added<MapPopulated>>(self, [this] { ShowItems(); });
    Listeners.On<Added<Collected>>(self, [this] {
        UpdateProgress();
        ShowButtons();
    });
    Listeners.On<Added<UiSlotsChanged>>(self, [this] { ShowButtons(); });
    Listeners.On<Added<AreaDiscovered>>(self, [this] { UpdateProgress(); });
    const auto showCompletion = [this] {
        UpdateProgress();
        // The bar is laid out again 0.1 seconds after the configured delay of the area popup,
        // while the progress changes at once.
        RefreshLayoutDelayed(Config<HudConfig>().PopupAreaCompleteOpenDelay + 0.1);
    };
    Listeners.On<Added<AreaComplete>>(self, [showCompletion](GameEntity area) {
        // An area completed elsewhere on the map does not refresh this layout.
        if (area == CurrentArea()) showCompletion();
    });
    Listeners.On<Added<MapComplete>>(self, showCompletion);
    The<AdService>().AdsDisabledChanged.Connect(WhileLinked, [this](bool) { ShowButtons(); });
    HasStore = The<Interface>().HasTemplate(StorePopup);
    // The back key does what the home button does, but only while that button is seen, a map is in
    // play and nothing blocks the game UI.
    backKey.emplace(*this, [this] {
        HomeButton* const home = FindPart<HomeButton>();
        if (!IsGameUiBlocked() && home && home->Root().IsSeen() && IsPlayingMap()) home->GoHome();
    });
    if (NoAdsButton* noAds = FindPart<NoAdsButton>()) noAds->Setup(NoAdsButtonPlace::game);
    // A map may be in play already. This comes after the subscriptions, so that no later change is
    // missed.
    SetupMap();
}

void TrovaraGameUiView::OnRebuilt() {
    GameUiView::OnRebuilt();
    // A view that is not linked yet gets its setup from OnLinked.
    if (!LinkedEntity()) return;
    if (NoAdsButton* noAds = FindPart<NoAdsButton>()) noAds->Setup(NoAdsButtonPlace::game);
    // SetupBar keeps a bar whose template still fits, so the old one must go first for a new one
    // to be made in the rebuilt widgets.
    CloseBar();
    SetupMap();
    // The map was populated before the rebuild, so no MapPopulated event will fill the new bar.
    ShowItems();
}

void TrovaraGameUiView::SetupMap() {
    UpdateVisible();
    CloseScores();
    // Without MainGameUi this is not the HUD in use, so it lets go of the shared panel and its
    // bar.
    if (!LinkedEntity().Has<MainGameUi>()) {
        bottomPanel.Release();
        return CloseBar();
    }
    bottomPanel.Setup(panel, besidePanel);
    const MapData* map = CurrentMap();
    if (!map) return;
    const GameModeData& mode = ModeOf(*map);
    HasTopTimer = mode.HasTimer && mode.HasTopTimer;
    HasLeftSide = !CurrentCameraSettings().ShowsWholeArea;  // items could not be dragged out from under it
    HasRightSide = !mode.HideRightSideButtons;
    RefreshUiSlots();
    ShowButtons();
    buttons.Apply(mode);
    // Either condition moves the store button to index 0 among its siblings; otherwise it takes
    // index 2.
    store.MoveTo(Config<HudConfig>().ShopIconOnRight || mode.OverrideStoreButtonPlacementOnTopRight ? 0 : 2);
    if (mode.HasScorePanelOnGameUI) scores = CreateView(mode.ScorePanelView.Key, Parent{LinkedEntity(), "Scores"});
    SetupBar(*map);
}

void TrovaraGameUiView::ShowButtons() {
    const MapData* map = CurrentMap();
    // The modes button shares its corner with the no-ads button and the HudCorner slot, and gives
    // way to both.
    const bool isCornerFree = !IsNoAdsButtonInGameplay() && ShownInSlot(UiSlot::HudCorner).empty();
    HasStoreNews = RulesOfTab(UiTab::Store).ShowsNews();
    HasModes = map && !ModeOf(*map).HideModesButton && isCornerFree && !map->WorldData->Maps.empty();
}

void TrovaraGameUiView::CloseScores() {
    // Marks the entity for removal; clearing the handle then makes a second call harmless.
    if (scores) scores.Set<Destroyed>(true);
    scores = {};
}

BaseBottomBarView* TrovaraGameUiView::BottomBarView() const { return bar ? ViewOf<BaseBottomBarView>(bar) : nullptr; }

// A mode may have a bar of its own.
void TrovaraGameUiView::SetupBar(const MapData& map) {
    const GameModeData& mode = ModeOf(map);
    std::string wanted(mode.UseCustomBottomBar ? mode.CustomBottomBarTemplate.Key : UsualBar);
    // Two maps in a row that want the same template share one bar, and only SetupMap of its view
    // runs again.
    if (!bar || bar.Get<Asset>().Value != wanted) {
        CloseBar();
        bar = CreateView(std::move(wanted), Parent{LinkedEntity(), "BottomPanel"});
        The<Views>().MakeFor(bar);  // at once, because the map may be populated in this frame
    }
    if (BaseBottomBarView* view = BottomBarView()) {
        bottomPanel.SetTray(view->Tray());
        view->SetupMap(map);
    }
}

void TrovaraGameUiView::CloseBar() {
    if (bar) bar.Set<Destroyed>(true);
    bar = {};
}

void TrovaraGameUiView::ShowItems() {
    // Drops an earlier wait, so that two requests do not both fill the list.
    waitingForMenu.Reopen(WhileLinked);
    SetupItemsList(waitingForMenu).Forget();
}

// A new player's map is populated behind the start screen, which would hide the icons that fly in.
Task<> TrovaraGameUiView::SetupItemsList(Scope&) {
    while (The<ModalService>().HasScreen<MainMenuView>()) co_await NextFrame();
    // Looked up after the wait, because the bar may have been replaced or the map left in the
    // meantime.
    BaseBottomBarView* const view = BottomBarView();
    if (!view || !Game().Has<MapPopulated>()) co_return;
    view->SetupItemsList();
    RefreshLayout();
}

void TrovaraGameUiView::RefreshLayout() {
    // The bar is refreshed before the progress is written into it.
    if (BaseBottomBarView* view = BottomBarView()) view->Refresh();
    UpdateProgress();
}

void TrovaraGameUiView::RefreshLayoutDelayed(double seconds) {
    // Runs in real time, so a halt of the game's clock does not hold it up, and it lapses if the
    // view is unlinked.
    The<Tweens>().After(WhileLinked, seconds, [this] { RefreshLayout(); }).On(Time::Real);
}

void TrovaraGameUiView::UpdateProgress() {
    if (BaseBottomBarView* view = BottomBarView()) view->UpdateProgress();
}

void TrovaraGameUiView::OpenModes() {
    // The popup learns which world's modes to offer from the record passed along.
    if (const MapData* map = CurrentMap()) CreateGamePopup("MapModesPopup", WorldDataRecord{map->WorldData.Get()});
}
void TrovaraGameUiView::OpenStore() { CreateGamePopup(std::string(StorePopup)); }

void HomeButton::Describe(Names& names) {
    names("HasNews", HasNews)("GoHome", &HomeButton::GoHome);
    colors.Describe(names);
}

// The events report changes only, so the mode's colours and both kinds of news are also read once
// here.
void HomeButton::OnLinked() {
    GameContext& game = Game();
    Listeners.On<Added<MainMenuNotificationEnabled>>(LinkedEntity(), [this] { TellOfNews(true); });
    Listeners.On<Removed<MainMenuNotificationEnabled>>(LinkedEntity(), [this] { TellOfNews(false); });
    Listeners.On<Added<MapDataRecord>>(LinkedEntity(),
                                       [this](const MapDataRecord& map) { colors.Apply(ModeOf(*map.Value)); });
    if (const MapData* map = CurrentMap()) colors.Apply(ModeOf(*map));
    TellOfNews(game.Has<MainMenuNotificationEnabled>());
    Listeners.On<Added<UiSlotsChanged>>(LinkedEntity(), [this] { ShowNews(); });
    ShowNews();
}

// The daily gift waits at home, also for a player who returns to a map.
void HomeButton::ShowNews() { HasNews = RulesOfTab(UiTab::Daily).ShowsNews(); }

void HomeButton::TellOfNews(bool isOn) {
    // Ends the running pulse and restores the size first. The button would otherwise stay at a
    // scale between 1 and 1.08 when the news is gone.
    calling.Kill();
    Root().SetScale(1);
    if (!isOn) return;
    calling = The<Tweens>()
                  .To<WidgetScale>({WhileLinked, Root()}, {1.08f, 1.08f}, 0.6)
                  .Curve(ease::InOutSine)
                  .Loops(Tween::Endless, true)
                  .On(Time::Real);
}

void HomeButton::GoHome() {
    // Ignored while the map is about to go on, so that leaving does not cut into that step.
    if (!IsAboutToGoOn()) LeaveMap([] { GoBackHome(); });
}
