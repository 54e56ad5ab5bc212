// Shows the player's balance of a currency and updates with it.
#pragma once

#include "ui/views/ui_view.h"

struct ConsumableCurrencyData;

class CurrencyPanel : public UiView {
public:
    void Describe(Names& names) override { names("Icon", Icon)("Amount", Amount); }
    void Setup(const ConsumableCurrencyData& shown);

private:
    void OnLinked() override;
    void Refresh();

    const ConsumableCurrencyData* currency = nullptr;
    Value<std::string> Icon;
    Value<int> Amount;
};
