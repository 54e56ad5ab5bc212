/*
 * Fills the popup when it is linked to its entity, with three localized texts about the converted
 * coins and a row of three booster amounts. OnLinked reads the CurrencyCompensationData once, so
 * it must be on the entity before that.
 */
#include "game/economy/products/compensation_popup.h"

#include "base/core/log.h"
#include "game/economy/coins/coin_views.h"
#include "game/economy/coins/currencies_feature.h"
#include "game/economy/widgets/reward_rows.h"
#include "game/model/products/currency_data.h"
#include "ui/texts/localization.h"

static const Logger logger{"Coins"};

void CurrencyCompensationPopup::Describe(Names& names) {
    names("Title", Title)("Description", Description)("ConversionText", ConversionText);
}

void CurrencyCompensationPopup::OnLinked() {
    const CurrencyCompensationData* given = LinkedEntity().Find<CurrencyCompensationData>();
    if (!given) {
        // Without the data no text could be formed, so the popup closes before any value is set.
        logger.Error("no coin compensation data assigned");
        return Close();
    }
    const std::string name = LocalizedName(*given->CurrencyData);
    // Amount and name are joined here because the translated sentence has one placeholder for
    // both.
    const std::string converted = DisplayedAmount(*given->CurrencyData, given->ConvertedAmount) + " " + name;
    Title = Localized("Compensation.Title", {{"currency", name}});
    Description = Localized("Compensation.Description", {{"currency", name}});
    ConversionText = Localized("Compensation.Converted", {{"amount", converted}});
    Part<RewardViews>()->Show({RowOf("magnifier", given->MagnifyingGlasses), RowOf("compass", given->Compasses),
                               RowOf("hourglass", given->Hourglasses)});
}
