/*
 * Registers the views of the product popups and the free coins button, and a script command that
 * grants a product by its id without a payment.
 */
#include "game/economy/products/register.h"

#include "app/startup/registry.h"
#include "engine/script/script_player.h"
#include "game/economy/products/compensation_popup.h"
#include "game/economy/products/free_coins_button.h"
#include "game/economy/products/products.h"
#include "game/economy/products/success_popup.h"

static bool GrantProduct(ScriptCall& call) {
    const std::string& id = call.Word(0, "the product's id");
    const ProductData* product = TryGetProductData(id);
    // The lookup also gives null for a disabled product, so the command fails for it.
    if (!product) Fail("the shop has no product '{}'", id);
    Grant(*product);
    return true;
}

void RegisterProductGrants(Registry& registry) {
    // The name must match the one that ShowSuccessPopup passes to CreateGamePopup.
    registry.AddView<StorePurchaseSuccessPopupView>("StorePurchaseSuccessPopup");
    registry.AddView<CurrencyCompensationPopup>();
    registry.AddView<TrovaraRvCurrencyClaimButtonView>();
    registry.AddCommand("grant-product", GrantProduct);
}
