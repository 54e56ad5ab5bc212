/*
 * Gathers the store products that a theme names and checks an authored pass for content that would
 * fail or show wrongly at run time. The check goes from the theme to the levels, then to the
 * fallback rewards and the products, and adds what it finds to the given Problems without changing
 * the configuration.
 */
#include "game/liveops/battle_pass/battle_pass_config.h"

#include <algorithm>

#include "app/config/config.h"
#include "app/config/iap_config.h"
#include "base/records/problems.h"
#include "base/records/type.h"
#include "game/model/products/product_data.h"

std::vector<const ProductData*> BattlePassThemeConfiguration::Products() const {
    std::vector products{GetAllRewardsIapProduct.Get(), TokensBoosterIapProduct.Get(), ExtraDurationIap.Get(),
                         GoldenTicketIap.Get()};
    for (const AssetRef<ProductData>& previous : PreviousGetAllRewardsIapProducts) products.push_back(previous.Get());
    // An unset reference yields null, so optional products drop out here and callers can
    // dereference what they get.
    std::erase(products, nullptr);
    return products;
}

void CheckBattlePass(const IBattlePassConfig& config, const std::string& file, Problems& problems) {
    const BattlePassThemeConfiguration* theme = config.ThemeConfig.Get();
    // The checks below read the theme, so a pass without one ends here with a single problem.
    if (!theme) return problems.Add(file, 0, "the pass has no theme");

    const auto checkReward = [&](const Choice<IBattlePassRewardConfiguration>& reward, const std::string& name) {
        if (!reward) return problems.Add(file, 0, "{} is missing", name);
        // An empty reward has nothing to display, so the theme needs no entry for it.
        if (dynamic_cast<const EmptyBattlePassRewardConfiguration*>(&*reward)) return;
        const auto describesIt = [&](const auto& data) {
            return data && data->RewardConfigType.Class() == reward.Class();
        };
        if (std::ranges::none_of(theme->RewardsData, describesIt)) {
            problems.Add(file, 0, "{} is a {}, for which the theme has no display asset", name, reward.Class()->Name);
        }
    };
    for (int index = 0;
         const auto& level : config.BattlePassSettingsConfiguration.BattlePassInstanceLevelConfigurations) {
        // The index counts from 0, so "level 0" is the step from level 0 to level 1.
        if (level.LevelUpCost < 1) problems.Add(file, 0, "level {} costs less than 1 token", index);
        checkReward(level.FreeBattlePassRewardConfiguration, fmt::format("the free reward of level {}", index));
        checkReward(level.PremiumBattlePassRewardConfiguration, fmt::format("the premium reward of level {}", index));
        ++index;
    }
    for (const Choice<BattlePassRewardData>& data : theme->RewardsData) {
        const auto* parts = data ? dynamic_cast<const PremiumMapPartsBattlePassReward*>(&*data) : nullptr;
        if (parts) checkReward(parts->FallbackReward, "the fallback reward");
    }
    for (const ProductData* product : theme->Products()) {
        // Compares addresses, not ids: the store must refer to the same product object.
        if (std::ranges::count(Config<IapConfig>().Items, product, &AssetRef<IapItem>::Get) == 0) {
            problems.Add(file, 0, "the product '{}' is not among the store's items in Iap.json", product->Id);
        }
    }
}
