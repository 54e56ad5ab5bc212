// Gives the coins of a product for a rewarded video.
#pragma once

#include "base/tasks/signal.h"
#include "game/economy/coins/coin_views.h"

struct ProductData;

class TrovaraRvCurrencyClaimButtonView : public TrovaraCurrencyEnabledView {
public:
    bool ShowConfirmationPopup = false;  // the success popup follows each claim
    Signal<> OnClaimed;

    void Describe(Names& names) override;
    // `location` is reported with the video and with the coins. A negative count allows any number of claims.
    void Setup(const ProductData& freeRvClaimProduct, const std::string& location, int allowedClaimsCount = -1,
               std::function<void()> onPaid = {});

private:
    Value<std::string> AmountString;
};
