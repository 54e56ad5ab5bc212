// More of what was just found, for a video. It slides in beside the map, waits for a while and goes.
#pragma once

#include "services/ads/ad_service.h"
#include "ui/views/ui_view.h"

struct ConsumableData;

class ExtraItemOffer : public UiView {
public:
    void Describe(Names& names) override;

    // A newer one takes the place of the last. It flies to the widget of that id when the video has paid for it.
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
