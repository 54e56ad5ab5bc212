// Buttons that give an amount of a currency, or buy something with it.
#pragma once

#include <functional>
#include <optional>

#include "engine/canvas/view.h"
#include "engine/tween/tween.h"
#include "game/economy/currencies/currency_label.h"
#include "game/economy/currencies/currency_transaction.h"
#include "services/ads/ad_service.h"

struct CurrencyClaimButtonData {
    const ::CurrencyData* CurrencyData = nullptr;
    double Amount = 0;
    bool RequireRv = false;  // a rewarded video must be watched first
    bool AllowMultipleClaims = false;
    int AllowedClaimsCount = -1;  // with multiple claims; negative for no limit
    CurrencyTransactionRequest TransactionRequest = {};
    AdCallParameters RvAdCallParameters = {};
    std::function<void()> OnPaid = {};
    std::function<void()> OnCurrencyClaimed = {};  // not called if the button is gone when its video ends
};

class CurrencyClaimButtonView : public View {
public:
    std::optional<CurrencyClaimButtonData> SetupOnEnable;  // applied each time the button is switched on

    void Describe(Names& names) override;
    void OnEnabled() override;
    void Setup(CurrencyClaimButtonData claim);
    bool TryClaim();  // true also while the video is still to be watched
    bool CheckIfAvailable() const;

private:
    void Tap() { TryClaim(); }
    void OnClaimed();
    void Refresh();

    Value<std::string> LabelText, CurrencyIcon;
    Value<bool> IsAvailable, RvRequired;
    std::optional<CurrencyClaimButtonData> data;
    int claimedCount = 0;
    bool isVideoPending = false;
};

struct CurrencyPurchaseButtonItemData {
    const ::CurrencyData* CurrencyData = nullptr;
    double Cost = 0;
    bool HasLimitedStock = false;
    int StockCount = 0;
    CurrencyTransactionRequest TransactionRequest = {};
    std::function<void()> OnPurchaseSuccess = {}, OnPurchaseFailed = {};
};

// A second purchase begins only after the player has seen the first one, so that a double tap does not buy twice.
class PurchasePause {
public:
    void Begin() { end = The<Clock>().UnscaledTime() + 1; }
    bool IsOver() const { return The<Clock>().UnscaledTime() >= end; }

private:
    double end = 0;
};

// It can be tapped also when the balance is too low; such a tap runs OnPurchaseFailed.
class CurrencyPurchaseButtonView : public View {
public:
    std::optional<CurrencyPurchaseButtonItemData> SetupOnEnable;  // applied each time the button is switched on

    void Describe(Names& names) override;
    void OnEnabled() override;
    CurrencyPurchaseButtonView& Setup(CurrencyPurchaseButtonItemData item);

    // These change the setup without refreshing the button.
    CurrencyPurchaseButtonView& SetLimitedStock(int stockCount);
    CurrencyPurchaseButtonView& SetUnlimitedStock();
    CurrencyPurchaseButtonView& SetTracked(CurrencyTransactionRequest request);
    CurrencyPurchaseButtonView& SetUntracked() { return SetTracked(CurrencyTransactionRequest::Untracked()); }
    CurrencyPurchaseButtonView& SetOnPurchaseSuccess(std::function<void()> action);
    CurrencyPurchaseButtonView& SetOnPurchaseFailed(std::function<void()> action);

    bool TryPurchase();
    bool CheckIfAffordable() const;
    bool CheckIfSoldOut() const;

private:
    void Tap();
    void UpdateVisuals();
    bool RequireSetup() const;

    Value<std::string> CostLabelText, CurrencyIcon;
    Value<bool> NotAffordable, SoldOut;
    std::optional<CurrencyPurchaseButtonItemData> data;
    int purchasedCount = 0;
    PurchasePause pause;
    Connection balanceListener;
};

// A bubble that pops up beside a purchase button.
class CurrencyPurchaseButtonTooltip : public View {
public:
    bool HideAfterShown = true;
    double HideInSeconds = 2;

    void Describe(Names& names) override { names("Image", Image); }
    void Show();
    void Hide();

private:
    Widget Image;
    Tween animation;
    bool isShown = false;
};
