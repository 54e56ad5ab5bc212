#include "game/level/flow/timeout_popup.h"

#include "engine/tween/tween.h"
#include "game/boosters/activation/booster_records.h"
#include "game/economy/inventory/inventory.h"
#include "game/economy/tracking/trovara_tracking.h"
#include "game/map/map_records.h"
#include "game/map/map_service.h"
#include "game/model/modes/game_mode_data.h"
#include "game/model/products/boosters.h"
#include "game/model/products/consumable_data.h"
#include "game/model/progression/game_mode_rules.h"
#include "game/model/worlds/world_data.h"
#include "services/ads/ad_service.h"

static constexpr const char* FlowName = "time_mode_timeout";

void TimeModeTimeoutPopupView::Describe(Names& names) {
    names("HasHourglass", HasHourglass)("CanMissOut", CanMissOut);
    names("SecondsToAdd", SecondsToAdd)("MissOutButton", missOut)("AddTime", &TimeModeTimeoutPopupView::AddTime);
    names("MissOut", &TimeModeTimeoutPopupView::MissOut);
}

void TimeModeTimeoutPopupView::OnLinked() {
    MapPopup::OnLinked();
    const MapData* map = CurrentMap();
    if (!map) return;
    SecondsToAdd = ::SecondsToAdd(ModeOf(*map), CurrentMapOptions());
    const auto count = [this] { HasHourglass = HeldAmount(ConsumableType::Hourglass) > 0; };
    Heard.On<Added<InventoryConsumableChange>>(LinkedEntity(), count);
    count();
    Heard.On<Added<BoosterUsed>>(LinkedEntity(), [this](const BoosterUsed& used) {
        if (used.Booster->Type != ConsumableType::Hourglass) return;
        TrackTrovaraPopupFlow(FlowName, "use_hourglass");
        Close();
    });
    missOut.SetAlpha(0);
}

// A player who was still tapping when time ran out must not restart by accident or miss the offer.
void TimeModeTimeoutPopupView::OnShown() {
    if (CanMissOut) return;
    The<Tweens>().To<WidgetAlpha>({WhileLinked, missOut}, 1, 0.3).Delay(1.7).On(Time::Real).OnDone([this] {
        CanMissOut = true;
    });
}

void TimeModeTimeoutPopupView::AddTime(const Act& act) {
    if (HeldAmount(ConsumableType::Hourglass) == 0) return WatchForHourglass(WhileLinked, act.By).Forget();
    The<GameContext>().Create(UseBoosterRequest{FindBooster(ConsumableType::Hourglass)});
}

Task<> TimeModeTimeoutPopupView::WatchForHourglass(Scope& scope, Widget button) {
    const GameModeData* mode = GetCurrentMode();
    if (!mode) co_return;
    const std::string place = "rv_add_time_" + UnderscoreTypeName(mode->Type);
    if (!co_await The<AdService>().ShowRewardedVideo(scope, {"adventure_mode", place}, button)) co_return;
    AddConsumable(ConsumableType::Hourglass, 1, place);
    The<GameContext>().Create(UseBoosterRequest{FindBooster(ConsumableType::Hourglass)});
}

void TimeModeTimeoutPopupView::MissOut() {
    TrackTrovaraPopupFlow(FlowName, "miss_out");
    The<GameContext>().Create(MapRespawnRequest{});
    Close();
}
