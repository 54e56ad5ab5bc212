// Offers more of a collected consumable for a rewarded video. It slides in at the side and expires after a while.
#pragma once

#include <functional>

#include "services/ads/ad_service.h"
#include "ui/views/ui_view.h"

struct ConsumableData;
struct PremiumItemReceived;

struct ExtraItemOffer {
    const ConsumableData* Item = nullptr;
    int Multiplier = 0;
    float Seconds = 0;
    AdCallParameters Video;
    std::string GrantLocation;             // for analytics
    std::string TargetId;                  // of the widget that the reward flies to
    std::function<void()> OnGranted = {};  // called after the items were added
};

class GetExtraItemWithRVOptionView : public UiView {
public:
    void Describe(Names& names) override;

    void Offer(ExtraItemOffer offered);  // replaces any current offer

private:
    void OnLinked() override;
    void OfferPremiumItem(const PremiumItemReceived& received);
    void Withdraw();
    Task<> CountDown(Scope& waiting, double delay);
    void Watch();
    Task<> WatchForMore(Scope& scope);
    void Wiggle();

    ExtraItemOffer offer;
    float left = 0;  // seconds
    Scope waiting{"offer"};
    Value<std::string> Picture;
    Value<int> Multiplier;
    Value<float> Share;
    Value<bool> IsOffered;
};
