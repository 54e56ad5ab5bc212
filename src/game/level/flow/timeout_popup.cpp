#include "game/level/flow/timeout_popup.h"

#include "engine/tween/tween.h"
#include "game/boosters/activation/booster_records.h"
#include "game/economy/tracking/trovara_tracking.h"
#include "game/map/map_queries.h"
#include "game/map/map_records.h"
#include "game/model/products/consumable_data.h"

static constexpr const char* FlowName = "time_mode_timeout";

void TimeModeTimeoutPopupView::Describe(Names& names) {
    names("CanAddTime", CanAddTime)("CanMissOut", CanMissOut)("MissOutButton", missOut);
    names("MissOut", &TimeModeTimeoutPopupView::OnMissOutButtonClicked);
}

void TimeModeTimeoutPopupView::OnOpened() {
    Listeners.On<Added<BoosterUsed>>(LinkedEntity(), [this](const BoosterUsed& used) {
        if (used.Booster->Type != ConsumableType::Hourglass) return;
        TrackTrovaraPopupFlow(FlowName, "use_hourglass");
        Close();
    });
    missOut.SetAlpha(0);
}

// A player who was still tapping when time ran out must not restart by accident or miss the offer.
void TimeModeTimeoutPopupView::Show(std::function<void()> done) {
    MapPopup::Show(std::move(done));
    The<Tweens>().After(WhileLinked, 0.5, [this] { CanAddTime = true; }).On(Time::Real);
    The<Tweens>().After(WhileLinked, 2, [this] { OfferMissOut(); }).On(Time::Real);
}

// The button was only transparent, so that the popup keeps its size.
void TimeModeTimeoutPopupView::OfferMissOut() {
    CanMissOut = true;
    The<Tweens>().To<WidgetAlpha>({WhileLinked, missOut}, 1, 0.2).On(Time::Real);
}

void TimeModeTimeoutPopupView::OnMissOutButtonClicked() {
    TrackTrovaraPopupFlow(FlowName, "miss_out");
    Game().Create(MapRespawnRequest{});
    Close();
}

void TimeoutScoreView::OnEnabled() {
    if (!Maybe<GameContext>()) return;  // the template is only being checked
    Found = FoundCount();
    Total = ItemsCount();
    IsClose = *Found * 5 >= *Total * 4;
}
