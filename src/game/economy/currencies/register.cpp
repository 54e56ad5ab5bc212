#include "game/economy/currencies/register.h"

#include "app/startup/registry.h"
#include "game/economy/currencies/balance_label_animator.h"
#include "game/economy/currencies/balance_label_view.h"
#include "game/economy/currencies/currency_buttons.h"

void RegisterCurrencies(Registry& registry) {
    registry.AddConfig<CurrencyBalanceLabelAnimator>("CurrencyBalanceLabelAnimationConfig");
    registry.AddView<GenericCurrencyBalanceLabelView>();
    registry.AddView<CurrencyClaimButtonView>();
    registry.AddView<CurrencyPurchaseButtonView>();
    registry.AddView<CurrencyPurchaseButtonTooltip>();
}
