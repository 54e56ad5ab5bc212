#include "game/economy/currencies/currency_buttons.h"

#include "game/economy/currencies/balance_label_view.h"
#include "game/economy/currencies/currencies_service.h"
#include "game/model/products/currency_data.h"
#include "ui/texts/localization.h"

static void Pay(const CurrencyClaimButtonData& claim, FlyingCurrencyOrigin from) {
    The<CurrenciesService>().CollectCurrencyAtPosition(from, claim.Amount, *claim.CurrencyData,
                                                       claim.TransactionRequest);
}

void CurrencyClaimButtonView::Describe(Names& names) {
    names("LabelText", LabelText)("CurrencyIcon", CurrencyIcon)("IsAvailable", IsAvailable)("RvRequired", RvRequired);
    names("Claim", &CurrencyClaimButtonView::Tap);
}

void CurrencyClaimButtonView::Setup(CurrencyClaimButtonData claim) {
    data = std::move(claim);
    claimedCount = 0;
    CurrencyIcon = data->CurrencyData->IconSprite.Key;
    Refresh();
}

bool CurrencyClaimButtonView::CheckIfAvailable() const {
    if (!data) return true;
    if (!data->AllowMultipleClaims) return claimedCount == 0;
    return data->AllowedClaimsCount < 0 || claimedCount < data->AllowedClaimsCount;
}

bool CurrencyClaimButtonView::TryClaim() {
    if (!data || isVideoPending || !CheckIfAvailable()) return false;
    if (data->RequireRv) {
        isVideoPending = true;
        ClaimAfterVideo(The<CurrenciesService>().Life, *data, Root(), OriginAt(Root())).Forget();
    } else {
        Pay(*data, OriginAt(Root()));
        OnClaimed();
    }
    return true;
}

// Runs in the service's scope, so that a watched video pays even if the button has been closed.
Task<> CurrencyClaimButtonView::ClaimAfterVideo(Scope& scope, CurrencyClaimButtonData claim, Widget button,
                                                FlyingCurrencyOrigin from) {
    const bool isRewarded = co_await The<AdService>().ShowRewardedVideo(scope, claim.RvAdCallParameters);
    if (isRewarded) Pay(claim, from);
    auto* view = button ? dynamic_cast<CurrencyClaimButtonView*>(button.Owner()) : nullptr;
    if (!view) co_return;
    view->isVideoPending = false;
    if (isRewarded) view->OnClaimed();
}

void CurrencyClaimButtonView::OnClaimed() {
    ++claimedCount;
    Refresh();
    if (const auto action = data->OnCurrencyClaimed) action();  // a copy, because it may call Setup
}

void CurrencyClaimButtonView::Refresh() {
    IsAvailable = CheckIfAvailable();
    RvRequired = *IsAvailable && data->RequireRv;
    const std::string amount = DisplayedAmount(*data->CurrencyData, data->Amount);
    LabelText = Localized(*IsAvailable ? "Currency.Claim" : "Currency.Claimed", {{"amount", amount}});
}

void CurrencyPurchaseButtonView::Describe(Names& names) {
    names("CostLabelText", CostLabelText)("CurrencyIcon", CurrencyIcon);
    names("NotAffordable", NotAffordable)("SoldOut", SoldOut)("Buy", &CurrencyPurchaseButtonView::Tap);
}

void CurrencyPurchaseButtonView::Setup(CurrencyPurchaseButtonItemData item) {
    data = std::move(item);
    purchasedCount = 0;
    CurrencyIcon = data->CurrencyData->IconSprite.Key;
    const auto refresh = [this](const CurrencyData&, double) { UpdateVisuals(); };
    balanceListener = The<CurrenciesService>().BalanceChanged(*data->CurrencyData).Connect(refresh);
    UpdateVisuals();
}

bool CurrencyPurchaseButtonView::CheckIfAffordable() const {
    return data && The<CurrenciesService>().GetBalance(*data->CurrencyData) >= data->Cost;
}

bool CurrencyPurchaseButtonView::CheckIfSoldOut() const {
    return !data || (data->HasLimitedStock && purchasedCount >= data->StockCount);
}

bool CurrencyPurchaseButtonView::TryPurchase() {
    if (!IsOn() || CheckIfSoldOut()) return false;
    const bool isPaid =
        The<CurrenciesService>().TrySpendCurrency(data->Cost, *data->CurrencyData, data->TransactionRequest);
    if (isPaid) ++purchasedCount;
    UpdateVisuals();
    if (const auto action = isPaid ? data->OnPurchaseSuccess : data->OnPurchaseFailed) action();
    return isPaid;
}

void CurrencyPurchaseButtonView::UpdateVisuals() {
    CostLabelText = DisplayedAmount(*data->CurrencyData, data->Cost);
    SoldOut = CheckIfSoldOut();
    NotAffordable = !*SoldOut && !CheckIfAffordable();
}
