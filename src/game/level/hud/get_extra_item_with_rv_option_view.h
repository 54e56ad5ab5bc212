// Offers more of a collected consumable for a rewarded video. It slides in at the side and expires after a while.
#pragma once

#include "services/ads/ad_service.h"
#include "ui/views/ui_view.h"

struct ConsumableData;

class GetExtraItemWithRVOptionView : public UiView {
public:
    void Describe(Names& names) override;

    // Replaces any current offer. After the video, the reward flies to the widget with the id `targetId`.
    void Offer(const ConsumableData& item, int multiplier, float seconds, AdCallParameters where, std::string targetId);

private:
    Task<> CountDown(Scope& waiting, double delay);
    void Watch();
    Task<> WatchForMore(Scope& scope);
    void Wiggle();

    const ConsumableData* item = nullptr;
    AdCallParameters where;
    std::string targetId;
    float total = 0, left = 0;  // seconds
    Scope waiting{"offer"};
    Value<std::string> Picture;
    Value<int> Multiplier;
    Value<float> Share;
    Value<bool> IsOffered;
};
