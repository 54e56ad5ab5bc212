// The coin multiplier inside a reward popup. The popup's template includes it, and its class offers the reward:
//
//   HasMultiplier = IsCoinMultiplierAvailable() && IsCoinMultiplierEnabledFor(SideMode::NewArea);
//   if (*HasMultiplier) Part<InteractiveCoinMultiplierView>()->Setup(WhileLinked, offer);
//
// From then on the view pays the coins, exactly once, and the popup must not. The popup hands the back key to Cancel.
#pragma once

#include <functional>
#include <optional>
#include <string>

#include "app/tracking/tracking.h"
#include "ecs/subscriptions.h"
#include "engine/canvas/view.h"
#include "game/economy/currencies/currency_label.h"

enum class CoinMultiplierHost : std::uint8_t { ChallengeResult, Chest, AreaUnlocked, HiddenCoins };

bool IsCoinMultiplierAvailable();  // if not, a popup pays plainly

struct CoinMultiplierOffer {
    CoinMultiplierHost Host = {};
    int BaseReward = 0;
    // Called in the frame of the payment, so that the popup can save that it has paid. False prevents the payment.
    std::function<bool()> OnPaying = {};
    // One of these follows 1.5 seconds later, unless the popup is gone by then.
    std::function<void()> OnSuccess = {}, OnCancel = {};
};

// What analytics and the ad request are told. It differs by host and by the map in play.
struct CoinMultiplierTracking {
    std::string CustomTracking, CustomTrackingAdLocationForRV, AdTrackingDetails;
    std::string LevelType, SecondaryLevelType;
    int CurrentLevelValue = 0;
    FendralParameters TrackEndParams;
};
CoinMultiplierTracking TrackingFor(CoinMultiplierHost host);

struct InteractiveCoinMultiplierPiece {
    int Multiplier = 0;
    std::string Color;
};
template <class F>
void Fields(F& f, InteractiveCoinMultiplierPiece& r) {
    f("Multiplier", r.Multiplier);
    f("Color", r.Color);
}

class InteractiveCoinMultiplierView : public View {
public:
    // If the scope ends before the player has chosen, the plain reward is paid.
    void Setup(Scope& popup, CoinMultiplierOffer given);
    void Cancel();  // takes the plain reward, unless a video is under way

    static std::string Print();  // of the one that is open

    void Describe(Names& names) override;
    void OnFrame() override;
    void OnDestroyed() override;

private:
    enum class Stage : std::uint8_t { Choosing, WaitingForVideo, Paid };

    void SetStage(Stage next);
    void ShowState();
    void ShowCancelButtonLater();
    void OnRvButtonClicked();
    Task<> WatchVideo(Scope& scope);
    void Finish(bool isAccepted);
    void Pay(int multiplier, std::string location, std::optional<FlyingCurrencyOrigin> from);
    void TrackCoinMultiplierEnd(std::string_view result) const;

    List<InteractiveCoinMultiplierPiece> Pieces;
    Value<int> Multiplier, MultipliedReward, BaseReward;
    Value<bool> CanChoose, CanCancel;
    Widget strip, marker, rvButton, cancelButton;

    CoinMultiplierOffer offer;
    CoinMultiplierTracking tracking;
    GameEntity entity;
    Stage stage = Stage::Paid;
    std::optional<Subscriptions> listeners;
    Scope whileOffered{"coin multiplier"};
};
