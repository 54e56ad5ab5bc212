#include "game/level/flow/timeout_popup.h"

#include "engine/tween/tween.h"
#include "game/boosters/activation/booster_records.h"
#include "game/economy/tracking/trovara_tracking.h"
#include "game/map/map_records.h"
#include "game/model/products/consumable_data.h"

static constexpr const char* FlowName = "time_mode_timeout";

void TimeModeTimeoutPopupView::Describe(Names& names) {
    names("CanMissOut", CanMissOut)("MissOutButton", missOut);
    names("MissOut", &TimeModeTimeoutPopupView::MissOut);
}

void TimeModeTimeoutPopupView::OnLinked() {
    MapPopup::OnLinked();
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

void TimeModeTimeoutPopupView::MissOut() {
    TrackTrovaraPopupFlow(FlowName, "miss_out");
    The<GameContext>().Create(MapRespawnRequest{});
    Close();
}
