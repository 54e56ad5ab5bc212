// The purse of the coins, and the popup with the gift for existing players.
#pragma once

#include "game/economy/currencies/balance_label_view.h"
#include "game/economy/currencies/currency_buttons.h"
#include "ui/modals/modal_stage_view.h"

// It hides itself while coins are switched off.
class TrovaraCurrencyBalanceLabelView : public CurrencyBalanceLabelViewBase {
public:
    bool IsForceEnabled = false;  // shown even while coins are switched off

    void OnEnabled() override;
    const CurrencyData* GetTargetCurrency() const override;
};

// Gives its template the value CurrencyEnabled.
class TrovaraCurrencyEnabledView : public View {
public:
    void Describe(Names& names) override { names("CurrencyEnabled", CurrencyEnabled); }
    void OnEnabled() override;

private:
    Value<bool> CurrencyEnabled;
};

class TrovaraCurrencyIconView : public View {
public:
    void Describe(Names& names) override { names("Icon", Icon); }
    void OnEnabled() override;

private:
    Value<std::string> Icon;
};

// Prices the button in coins.
CurrencyPurchaseButtonView& SetupTrvCurrency(CurrencyPurchaseButtonView& button, double cost,
                                             CurrencyTransactionRequest request);

// Pays the CurrencyPayload of its entity. The back key claims too.
class ExistingUserInitialCurrencyClaimPopupView : public ModalStageView {
public:
    void Describe(Names& names) override;
    void Close() override;

private:
    void OnLinked() override;

    Value<std::string> Amount, CurrencyName;
    Value<bool> IsClaimed;
    Widget FlyingCurrencyOriginPosition;
};

std::string LocalizedName(const CurrencyData& currency);
