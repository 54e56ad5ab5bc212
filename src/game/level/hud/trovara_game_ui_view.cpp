#include "game/level/hud/trovara_game_ui_view.h"

#include "app/config/config.h"
#include "engine/canvas/canvas.h"
#include "engine/canvas/interface.h"
#include "game/economy/widgets/no_ads.h"
#include "game/level/hud/bottom_bar.h"
#include "game/level/hud/find_popup.h"
#include "game/level/hud/flying_elements.h"
#include "game/level/hud/get_extra_item_with_rv_option_view.h"
#include "game/level/hud/hud_config.h"
#include "game/level/hud/hud_records.h"
#include "game/level/hud/item_card.h"
#include "game/level/hud/items_list.h"
#include "game/level/hud/tap_to_start_timer_panel_view.h"
#include "game/level/hud/timers.h"
#include "game/level/navigation/going_home.h"
#include "game/level/navigation/home_records.h"
#include "game/map/map_records.h"
#include "game/map/map_service.h"
#include "game/model/config/no_ads_config.h"
#include "game/model/modes/game_mode_data.h"
#include "game/model/worlds/world_data.h"
#include "services/ads/ad_service.h"
#include "ui/views/create_view.h"

namespace {

constexpr std::string_view UsualBar = "BottomBarView";

// A button is hidden if the template of its popup does not exist.
constexpr std::string_view ModesPopup = "MapModesPopup", StorePopup = "StorePopup";

// Events may colour the buttons round their maps.
void Dress(const Widget& button, const GameModeData& mode) {
    button.SetLook(mode.HasCustomInGameButtonColorTheme ? "quiet" : "second");
    button.SetTint(mode.HasCustomInGameButtonColorTheme ? mode.InGameButtonBackgroundColor : Color{1, 1, 1, 1});
}

}  // namespace

void TrovaraGameUiView::Describe(Names& names) {
    names("HasTopTimer", HasTopTimer)("HasRightSide", HasRightSide)("HasModes", HasModes)("HasStore", HasStore)(
        "HasNoAds", HasNoAds)("Modes", modes)("Store", store)("BottomPanel", panel);
    names("OpenModes", &TrovaraGameUiView::OpenModes)("OpenStore", &TrovaraGameUiView::OpenStore)(
        "BuyNoAds", [] { BuyNoAds("game"); });
}

bool TrovaraGameUiView::IsVisible() const {
    return GameUiView::IsVisible() && The<GameContext>().Get<DefaultGameUiBlockers>().Value.empty() &&
           LinkedEntity().Has<MainGameUi>();
}

void TrovaraGameUiView::OnLinked() {
    const GameEntity self = LinkedEntity();
    Heard.On<Added<DefaultGameUiBlockers>>(self, [this] { UpdateVisible(); });
    Heard.On<Added<MapDataRecord>>(self, [this] { SetupMap(); });
    Heard.On<Removed<MapDataRecord>>(self, [this] { CloseScores(); });
    Heard.On<Added<MapRespawnRequest>>(self, [this] { PlayAnimation("Fade"); });
    The<AdService>().AdsDisabledChanged.Connect(WhileLinked, [this](bool) { ShowButtons(); });
    HasStore = The<Interface>().HasTemplate(StorePopup);
    bottomPanel.Setup(panel);
    SetupBar();
}

void TrovaraGameUiView::SetupMap() {
    if (!LinkedEntity().Has<MainGameUi>()) return;
    const GameModeData& mode = ModeOf(*CurrentMap());
    HasTopTimer = mode.HasTimer && mode.HasTopTimer;
    HasRightSide = !mode.HideRightSideButtons;
    ShowButtons();
    for (const Widget& button : {modes, store}) Dress(button, mode);
    store.MoveTo(Config<HudConfig>().ShopIconOnRight || mode.OverrideStoreButtonPlacementOnTopRight ? 0 : 1);
    CloseScores();
    if (mode.HasScorePanelOnGameUI) scores = CreateView(mode.ScorePanelView.Key, Parent{LinkedEntity(), "Scores"});
    SetupBar();
}

void TrovaraGameUiView::ShowButtons() {
    const MapData* map = CurrentMap();
    HasNoAds = Config<NoAdsConfig>().NoAdsGameplay && OffersNoAds();
    HasModes = map && !ModeOf(*map).HideModesButton && !*HasNoAds && The<Interface>().HasTemplate(ModesPopup);
}

void TrovaraGameUiView::CloseScores() {
    if (scores) scores.Set<Destroyed>(true);
    scores = {};
}

// A mode may have a bar of its own.
void TrovaraGameUiView::SetupBar() {
    const MapData* map = CurrentMap();
    const GameModeData* mode = map ? &ModeOf(*map) : nullptr;
    std::string wanted(mode && mode->UseCustomBottomBar ? mode->CustomBottomBarTemplate.Key : UsualBar);
    if (bar && bar.Get<Asset>().Value == wanted) return;
    if (bar) bar.Set<Destroyed>(true);
    bar = CreateView(std::move(wanted), Parent{LinkedEntity(), "BottomPanel"});
}

void TrovaraGameUiView::OpenModes() {
    CreateGamePopup(std::string(ModesPopup), WorldDataRecord{The<GameContext>().Get<CurrentWorldData>().Value});
}
void TrovaraGameUiView::OpenStore() { CreateGamePopup(std::string(StorePopup)); }

void HomeButton::OnLinked() {
    GameContext& game = The<GameContext>();
    Heard.On<Added<MainMenuNotificationEnabled>>(LinkedEntity(), [this] { TellOfNews(true); });
    Heard.On<Removed<MainMenuNotificationEnabled>>(LinkedEntity(), [this] { TellOfNews(false); });
    Heard.On<Added<MapDataRecord>>(LinkedEntity(),
                                   [this](const MapDataRecord& map) { Dress(Root(), ModeOf(*map.Value)); });
    TellOfNews(game.Has<MainMenuNotificationEnabled>());
}

void HomeButton::TellOfNews(bool isOn) {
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
    const MapData* map = CurrentMap();
    if (map && ModeOf(*map).ConfirmQuit) {
        CreateGamePopup("HomeConfirmPopup");
    } else {
        GoBackHome();
    }
}
