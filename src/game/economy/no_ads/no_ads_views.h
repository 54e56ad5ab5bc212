// The card of a no-ads product in the popup, and the button of the timed offer on the HUD.
#pragma once

#include "base/tasks/task.h"
#include "ui/views/ui_view.h"

struct ProductData;

class NoAdsProductCardView : public UiView {
public:
    void Describe(Names& names) override;

    // A discounted product shows the price of its original. A timed one shows a running period in place of its button.
    void Setup(const ProductData& product, std::string location);

private:
    void ShowDiscount(const ProductData& product);
    Task<> ShowPeriod(Scope& scope);

    Value<std::string> Icon, Name, Description, Discount, OriginalPrice, RemainingTime;
    Value<bool> HasRewards{false};
};

class NoAdsForXDaysWidgetView : public UiView {
public:
    void Describe(Names& names) override;

private:
    void OnLinked() override;

    Value<std::string> Icon;
};
