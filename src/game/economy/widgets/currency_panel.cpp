/*
 * Copies a currency's icon and held amount into the view at Setup and after each change of that
 * currency. Changes before Setup are ignored, and the currency data must outlive its use here, as
 * only its address is kept.
 */
#include "game/economy/widgets/currency_panel.h"

#include "game/economy/inventory/inventory.h"
#include "game/model/products/consumable_data.h"

void CurrencyPanel::OnLinked() {
    Listeners.On<Added<InventoryConsumableChange>>(LinkedEntity(), [this](const InventoryConsumableChange& change) {
        if (currency && change.Type == currency->Type) Refresh();
    });
}

void CurrencyPanel::Setup(const ConsumableCurrencyData& shown) {
    currency = &shown;
    Refresh();
}

void CurrencyPanel::Refresh() {
    Icon = currency->Icon.Key;
    Amount = HeldAmount(currency->Type);
}
