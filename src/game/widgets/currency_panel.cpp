/*
 * Shows the icon and the held amount of one currency, chosen by Setup and refreshed whenever the
 * inventory reports a change of its type.
 */
#include "game/widgets/currency_panel.h"

#include "game/boosters/inventory.h"
#include "game/content/consumable_data.h"

void CurrencyPanel::OnLinked() {
    Heard.On<Added<InventoryConsumableChange>>(LinkedEntity(), [this](const InventoryConsumableChange& change) {
        if (currency && change.Type == currency->Type) Refresh();
    });
}

void CurrencyPanel::Setup(const ConsumableCurrencyData& shown) {
    // Only the address is kept, so the data must outlive its use here.
    currency = &shown;
    Refresh();
}

void CurrencyPanel::Refresh() {
    Icon = currency->Icon.Key;
    Amount = HeldAmount(currency->Type);
}
