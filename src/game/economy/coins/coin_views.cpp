/*
 * Fills the coin widgets from the currency config and pays out the gift for existing players. The
 * label, the flag and the icon look for the CurrenciesService first, because a template can be
 * opened without it. The gift popup reads its CurrencyPayload when it is linked. Its Close then
 * starts the payment instead of closing, and the callback of that payment destroys the popup's
 * entity.
 */
#include "game/economy/coins/coin_views.h"

#include "app/config/config.h"
#include "game/economy/coins/coins_service.h"
#include "game/economy/coins/currencies_feature.h"
#include "game/model/products/currency_config.h"
#include "game/model/products/currency_data.h"
#include "ui/texts/localization.h"

static const Logger logger{"Coins"};

std::string LocalizedName(const CurrencyData& currency) { return Localized("Currency.Name." + currency.Id); }

void TrovaraCurrencyBalanceLabelView::OnEnabled() {
    if (!Maybe<CurrenciesService>()) return;  // the template is only being checked
    const bool isShown = IsForceEnabled || IsCurrencyEnabled();
    Root().Show(isShown);
    if (isShown) CurrencyBalanceLabelViewBase::OnEnabled();
}

const CurrencyData* TrovaraCurrencyBalanceLabelView::GetTargetCurrency() const {
    return Config<CurrencyConfig>().Currency.Get();
}

// Without the service the flag is true, so a template check sees the content for enabled coins.
void TrovaraCurrencyEnabledView::OnEnabled() { CurrencyEnabled = !Maybe<CurrenciesService>() || IsCurrencyEnabled(); }

void TrovaraCurrencyIconView::OnEnabled() {
    if (Maybe<CurrenciesService>()) Icon = MainCurrency().IconSprite.Key;
}

CurrencyPurchaseButtonView& SetupTrvCurrency(CurrencyPurchaseButtonView& button, double cost,
                                             CurrencyTransactionRequest request) {
    return button.Setup({.CurrencyData = &MainCurrency(), .Cost = cost, .TransactionRequest = std::move(request)});
}

void ExistingUserInitialCurrencyClaimPopupView::Describe(Names& names) {
    names("Amount", Amount)("CurrencyName", CurrencyName)("IsClaimed", IsClaimed);
    names("FlyingCurrencyOriginPosition", FlyingCurrencyOriginPosition);
}

void ExistingUserInitialCurrencyClaimPopupView::OnLinked() {
    const CurrencyPayload* payload = LinkedEntity().Find<CurrencyPayload>();
    if (!payload) {
        logger.Error("no currency payload assigned");
        return ModalStageView::Close();
    }
    Amount = DisplayedAmount(*payload->Value, payload->Amount);
    CurrencyName = LocalizedName(*payload->Value);
    IsClaimed = false;
}

void ExistingUserInitialCurrencyClaimPopupView::Close() {
    const GameEntity popup = LinkedEntity();
    // With no entity or no payload there is nothing to pay, so the popup closes in the ordinary
    // way.
    if (!popup || !popup.Has<CurrencyPayload>()) return ModalStageView::Close();
    if (*IsClaimed) return;
    // Set before the payment: a second back key while the coins fly returns above, and neither
    // pays again nor cuts the flight short.
    IsClaimed = true;
    const CurrencyPayload payload = popup.Get<CurrencyPayload>();
    // Deletes the stored claim, so that the next start of the game does not offer the gift again.
    SetExistingUserCurrencyAwarded(*payload.Value);
    // Holds its own handle and tests it, since the entity may be gone by the time the callback
    // runs.
    const auto close = [popup] {
        if (popup) popup.Set<Destroyed>(true);
    };
    The<CurrenciesService>().CollectCurrencyAtPosition(OriginAt(FlyingCurrencyOriginPosition), payload.Amount,
                                                       *payload.Value, CoinTransaction("existing_user_gift"), close);
}
