/*
 * Shows how a challenge or daily map ended and settles the coins for its first completion.
 * ChallengeCoinsSystem records the amount in ChallengeCoins when the map is won, and the popup and
 * the system share that debt: whichever comes first takes it. OnOpened picks one of three forms: a
 * plain Continue, a claim of coins, or the coin multiplier. Each form ends in GoBackHome and
 * Close, in most cases after an interstitial.
 */
#include "game/level/flow/map_result_popup.h"

#include "base/core/enums.h"
#include "base/text/text.h"
#include "engine/canvas/interface.h"
#include "game/boosters/activation/booster_records.h"
#include "game/economy/coin_multiplier/coin_multiplier_view.h"
#include "game/economy/coins/coins_service.h"
#include "game/economy/coins/owed_coins.h"
#include "game/economy/currencies/balance_label_view.h"
#include "game/economy/currencies/currencies_service.h"
#include "game/level/hud/mode_colors.h"
#include "game/level/navigation/going_home.h"
#include "game/map/daily_records.h"
#include "game/map/level_timer_records.h"
#include "game/map/map_exit.h"
#include "game/map/map_records.h"
#include "game/map/map_service.h"
#include "game/map/tracking/level_tracking_info.h"
#include "game/model/daily/daily_event_month_data.h"
#include "game/model/modes/game_mode_data.h"
#include "game/model/products/consumable_data.h"
#include "game/model/progression/game_mode_rules.h"
#include "game/model/worlds/world_data.h"
#include "services/ads/ad_service.h"
#include "ui/views/view_records.h"

namespace {

const OwedCoins ChallengeCoins{"Game.Trovara.Challenges.CoinsOwed"};

bool IsDaily() { return Game().Has<DailyEventMonthDataRecord>(); }
SideMode CurrentSideMode() { return IsDaily() ? SideMode::Dailies : SideMode::Challenges; }

// The count already includes the completion that is being shown.
bool CanShowAndCollectCurrencies() {
    // The first completion makes the count 1 and earns coins; a replay makes it 2 and earns none.
    return IsCurrenciesEnabledIn(CurrentSideMode()) && Game().Get<MapCompletedCount>().Value < 2;
}

int GetRewardAmount() { return GetCurrencyRewardAmount(CurrentSideMode()); }

CurrencyTransactionRequest Transaction() { return {"challenges", "currencies", GetAdditionalTrackingParameters()}; }

void PayCoinsOwed() { ChallengeCoins.Pay(Transaction()); }

std::string TitleOf(const MapData& map) {
    const GameContext& game = Game();
    if (IsDaily()) {
        const DailyEventMonthData& month = *game.Get<DailyEventMonthDataRecord>().Value;
        const int day = game.Get<DailyEventCurrentDay>().Value;
        // Day 5 of a month named May gives "5.May".
        return fmt::format("{}.{}", day, month.GetMonthName());
    }
    return IsSpecial(ModeOf(map).Type) ? "@" + TextKey(ModeOf(map)) : LocalizedNameOverride(map);
}

}  // namespace

// Only notes the debt at the win. Paying is left to the popup or to PayCoinsOwed, so the coins
// survive a popup that is never claimed.
ChallengeCoinsSystem::ChallengeCoinsSystem()
    : Reactive(Added<MapWon>(), [](GameEntity) {
          const GameModeData* mode = GetCurrentMode();
          if (mode && IsChallenge(mode->Type) && CanShowAndCollectCurrencies()) ChallengeCoins.Set(GetRewardAmount());
      }) {}

void ChallengeCoinsSystem::Initialise() {
    // Settles what an earlier session left owing before any new map can be won.
    PayCoinsOwed();
    OnMapExit(listeners, PayCoinsOwed);
}

void MapResultPopupView::Describe(Names& names) {
    names("Title", Title)("TitleColor", TitleColor)("Picture", Picture)("Icon", Icon)("Fill", Fill);
    names("Coins", Coins)("HasCoins", HasCoins)("ContinueText", ContinueText);
    names("HasPurse", HasPurse)("HasMultiplier", HasMultiplier);
    names("CanContinue", CanContinue)("IsLeaving", IsLeaving);
    names("Continue", &MapResultPopupView::OnContinueButtonClicked);
    names("MissOut", &MapResultPopupView::OnMissOutButtonClicked);
}

void MapResultPopupView::OnOpened() {
    Listeners.On<Added<BoosterUsed>>(LinkedEntity(), [this](const BoosterUsed& used) {
        if (used.Booster->Type == ConsumableType::Hourglass) Close();
    });
    const LevelTimerStoppedTime* left = Game().Find<LevelTimerStoppedTime>();
    // Without a timer the player can go on. With one, time must be left or the map complete: a
    // timer stopped at 0 on an unfinished map leaves only Miss out.
    CanContinue = !left || left->Value > 0 || Game().Has<MapComplete>();
    ContinueText = "@MapResult.Continue";
    // Follows the defaults above, because it replaces ContinueText or turns CanContinue off.
    if (ChallengeCoins.Amount() > 0) SetupForCurrencies();
    ShowMap(*CurrentMap());
}

void MapResultPopupView::ShowMap(const MapData& map) {
    const GameModeData& mode = ModeOf(map);
    Title = TitleOf(map);
    TitleColor = ToText(mode.NameLabelColor);
    Picture = map.MapIconOverrideRef.Key;
    Icon = mode.Icon.Key;
    Fill = FillOf(mode);
    float grey = 0;
    FromText(The<Interface>().Attribute(LinkedEntity().Get<Asset>().Value, "GrayscaleAmount"), grey);
    if (const Widget preview = Find("PreviewImage")) preview.SetGrey(grey);
}

void MapResultPopupView::SetupForCurrencies() {
    HasPurse = true;
    HasMultiplier = FindPart<InteractiveCoinMultiplierView>() && IsCoinMultiplierAvailable() &&
                    IsCoinMultiplierEnabledFor(CurrentSideMode());
    // The multiplier shows the reward itself, so Coins and HasCoins are set only for the plain
    // claim.
    if (*HasMultiplier) return SetupCoinMultiplier();
    ContinueText = "@MapResult.Claim";
    Coins = ChallengeCoins.Amount();
    HasCoins = true;
}

void MapResultPopupView::SetupCoinMultiplier() {
    // The multiplier's callbacks lead out of the popup in place of the Continue button.
    CanContinue = false;
    const auto goHome = [this] {
        // The callback may come after the popup has gone, and must not send the player home then.
        if (!LinkedEntity()) return;
        GoBackHome();
        Close();
    };
    const auto showAdAndGoHome = [this] {
        if (LinkedEntity()) ShowInterBeforeClosingPopup(WhileLinked, "_continue", "Level Success").Forget();
    };
    // Amount only reads the debt. It stays owed until OnPaying takes it, and OnPaying returns
    // false if nothing was left to take.
    Part<InteractiveCoinMultiplierView>()->Setup(WhileLinked, {.Host = CoinMultiplierHost::ChallengeResult,
                                                               .BaseReward = ChallengeCoins.Amount(),
                                                               .OnPaying = [] { return ChallengeCoins.Take() > 0; },
                                                               .OnSuccess = goHome,
                                                               .OnCancel = showAdAndGoHome});
}

void MapResultPopupView::GoBack() {
    // Asked first, because the multiplier also turns CanContinue off and the next line would treat
    // a win as Miss out.
    if (*HasMultiplier) return Part<InteractiveCoinMultiplierView>()->Cancel();
    CanContinue ? OnContinueButtonClicked() : OnMissOutButtonClicked();
}

void MapResultPopupView::OnContinueButtonClicked() {
    // Both buttons share this flag, so repeated taps or a tap on the other one can't start a
    // second exit.
    if (IsLeaving) return;
    IsLeaving = true;
    Claim(WhileLinked).Forget();
}

void MapResultPopupView::OnMissOutButtonClicked() {
    if (IsLeaving) return;
    IsLeaving = true;
    ShowInterBeforeClosingPopup(WhileLinked, "_miss_out", "Level Failed").Forget();
}

Task<> MapResultPopupView::Claim(Scope& whileLinked) {
    // Taken before the flight starts, so that leaving the map during the animation doesn't pay the
    // same coins again. With nothing owed, the ad follows directly.
    if (const int coins = ChallengeCoins.Take(); coins > 0) {
        // Shared with the callback, which can therefore still answer if this task has ended before
        // the coins land.
        const auto landed = std::make_shared<Answer<bool>>();
        The<CurrenciesService>().CollectCurrencyAtPosition(OriginAt(Find("ContinueButton")), coins, MainCurrency(),
                                                           Transaction(), [landed] { landed->Give(true); });
        constexpr double CountSeconds = 0.9;
        for (double passed = 0; passed < CountSeconds;) {
            co_await NextFrame();
            // Capped at 0.9 seconds, so the label ends on exactly 0 and never below. With 100
            // coins it shows 50 after 0.45 seconds.
            passed = std::min(passed + The<Clock>().UnscaledDelta(), CountSeconds);
            Coins = static_cast<int>(coins * (1 - passed / CountSeconds));
        }
        // The flight may take longer than the count, and the ad must not cover it.
        co_await landed->Asked();
    }
    co_await ShowInterBeforeClosingPopup(whileLinked, "_continue", "Level Success");
}

Task<> MapResultPopupView::ShowInterBeforeClosingPopup(Scope& whileLinked, std::string suffix, std::string details) {
    // Needs a current mode, so it is built before the ad and before GoBackHome.
    const std::string location = std::string(NameOf(GetCurrentMode()->Type)) + suffix;
    co_await The<AdService>().ShowInterstitial(whileLinked, GetAdCallParameters("Level", location, details));
    // The outcome of the ad isn't looked at; the player goes home either way.
    GoBackHome();
    Close();
}
