// Shows a product that has just been granted. Closing it sends the boosters flying to their places.
#pragma once

#include "base/math/curve.h"
#include "ui/modals/modal_stage_view.h"

struct StorePurchaseSuccessPopupSetupData;

class StorePurchaseSuccessPopupView : public ModalStageView {
public:
    void Describe(Names& names) override;
    void Close() override;
    bool CanGoBack() const override { return true; }

private:
    void OnLinked() override;
    void ShowProduct(const StorePurchaseSuccessPopupSetupData& setup);
    void ShowCoins(int change);

    Value<std::string> Name, NameColor, Icon, RewardIcon;
    Value<float> IconSize;
    Value<bool> CanContinue{false}, HasCoins{false};
    Widget Banner, ProductIcon;
    Gradient bannerColors;
};
