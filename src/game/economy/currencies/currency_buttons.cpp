#include "game/economy/currencies/currency_buttons.h"

#include "base/core/log.h"
#include "engine/tween/ease.h"
#include "game/economy/currencies/balance_label_view.h"
#include "game/economy/currencies/currencies_service.h"
#include "game/model/products/currency_data.h"
#include "services/ads/paid_video.h"
#include "ui/sound/sounds.h"
#include "ui/texts/localization.h"

static const Logger logger{"Currencies"};

static void Pay(const CurrencyClaimButtonData& claim, std::optional<FlyingCurrencyOrigin> from) {
    The<CurrenciesService>().CollectCurrencyAtPosition(from, claim.Amount, *claim.CurrencyData,
                                                       claim.TransactionRequest);
    if (claim.OnPaid) claim.OnPaid();
}

void CurrencyClaimButtonView::Describe(Names& names) {
    names("LabelText", LabelText)("CurrencyIcon", CurrencyIcon)("IsAvailable", IsAvailable)("RvRequired", RvRequired);
    names("Claim", &CurrencyClaimButtonView::Tap);
}

void CurrencyClaimButtonView::OnEnabled() {
    if (SetupOnEnable) Setup(*SetupOnEnable);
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
        const auto pay = [claim = *data, from = OriginAt(Root())] { Pay(claim, from); };
        PayForVideo(*this, data->RvAdCallParameters, {}, pay, [](CurrencyClaimButtonView& button, bool isEarned) {
            button.isVideoPending = false;
            if (isEarned) button.OnClaimed();
        });
    } else {
        Pay(*data, OriginAt(Root()));
        OnClaimed();
    }
    return true;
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

void CurrencyPurchaseButtonView::OnEnabled() {
    if (SetupOnEnable) Setup(*SetupOnEnable);
}

CurrencyPurchaseButtonView& CurrencyPurchaseButtonView::Setup(CurrencyPurchaseButtonItemData item) {
    data = std::move(item);
    purchasedCount = 0;
    CurrencyIcon = data->CurrencyData->IconSprite.Key;
    const auto refresh = [this](const CurrencyData&, double) { UpdateVisuals(); };
    balanceListener = The<CurrenciesService>().BalanceChanged(*data->CurrencyData).Connect(refresh);
    UpdateVisuals();
    return *this;
}

bool CurrencyPurchaseButtonView::RequireSetup() const {
    if (!data) logger.Error("please setup first");
    return data.has_value();
}

CurrencyPurchaseButtonView& CurrencyPurchaseButtonView::SetLimitedStock(int stockCount) {
    if (RequireSetup()) {
        data->HasLimitedStock = true;
        data->StockCount = stockCount;
    }
    return *this;
}

CurrencyPurchaseButtonView& CurrencyPurchaseButtonView::SetUnlimitedStock() {
    if (RequireSetup()) data->HasLimitedStock = false;
    return *this;
}

CurrencyPurchaseButtonView& CurrencyPurchaseButtonView::SetTracked(CurrencyTransactionRequest request) {
    if (RequireSetup()) data->TransactionRequest = std::move(request);
    return *this;
}

CurrencyPurchaseButtonView& CurrencyPurchaseButtonView::SetOnPurchaseSuccess(std::function<void()> action) {
    if (RequireSetup()) data->OnPurchaseSuccess = std::move(action);
    return *this;
}

CurrencyPurchaseButtonView& CurrencyPurchaseButtonView::SetOnPurchaseFailed(std::function<void()> action) {
    if (RequireSetup()) data->OnPurchaseFailed = std::move(action);
    return *this;
}

bool CurrencyPurchaseButtonView::CheckIfAffordable() const {
    return data && The<CurrenciesService>().GetBalance(*data->CurrencyData) >= data->Cost;
}

bool CurrencyPurchaseButtonView::CheckIfSoldOut() const {
    return !data || (data->HasLimitedStock && purchasedCount >= data->StockCount);
}

void CurrencyPurchaseButtonView::Tap() {
    if (pause.IsOver() && TryPurchase()) pause.Begin();
}

bool CurrencyPurchaseButtonView::TryPurchase() {
    if (!IsOn() || CheckIfSoldOut()) return false;
    const bool isPaid =
        The<CurrenciesService>().TrySpendCurrency(data->Cost, *data->CurrencyData, data->TransactionRequest);
    if (isPaid) {
        ++purchasedCount;
        CreateAppAudio("coins");
    }
    UpdateVisuals();
    if (const auto action = isPaid ? data->OnPurchaseSuccess : data->OnPurchaseFailed) action();
    return isPaid;
}

void CurrencyPurchaseButtonView::UpdateVisuals() {
    CostLabelText = DisplayedAmount(*data->CurrencyData, data->Cost);
    SoldOut = CheckIfSoldOut();
    NotAffordable = !*SoldOut && !CheckIfAffordable();
}

void CurrencyPurchaseButtonTooltip::Show() {
    if (std::exchange(isShown, true)) return;
    Tweens& tweens = The<Tweens>();
    animation.Kill();
    Image.Show();
    Image.SetScale(0.1f);
    animation = tweens.Sequence(Life)
                    .Append(tweens.To<WidgetScale>({Life, Image}, {1.1f, 1.1f}, 0.2).Curve(ease::InQuart))
                    .Append(tweens.To<WidgetScale>({Life, Image}, {1, 1}, 0.1).Curve(ease::OutQuart))
                    .On(Time::Real);
    if (HideAfterShown) animation.Interval(HideInSeconds).OnDone([this] { Hide(); });
}

void CurrencyPurchaseButtonTooltip::Hide() {
    Tweens& tweens = The<Tweens>();
    animation.Kill();
    Image.SetScale(1);
    animation = tweens.Sequence(Life)
                    .Append(tweens.To<WidgetScale>({Life, Image}, {1.1f, 1.1f}, 0.1).Curve(ease::OutQuart))
                    .Append(tweens.To<WidgetScale>({Life, Image}, {0.01f, 0.01f}, 0.15).Curve(ease::InQuart))
                    .On(Time::Real)
                    .OnDone([this] {
                        Image.Hide();
                        isShown = false;
                    });
}
