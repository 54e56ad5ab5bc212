/*
 * Checks booster lookup, the choice of product variants, conditional rewards and weighted amounts
 * against small records built in each test. Configs and condition classes are put in place by
 * local objects, which therefore have to exist before the code that looks them up runs.
 */
#include "game/model/config/compass_config.h"
#include "game/model/config/trovara_config.h"
#include "game/model/products/boosters.h"
#include "game/model/products/conditional_rewards.h"
#include "game/model/products/product_data.h"
#include "game/model/products/weighted_amount.h"

#include "app/config/test_config.h"
#include "base/records/json.h"

#include <gtest/gtest.h>

namespace {

// Acts as if the player stood at level 3: a condition for level 2 holds, one for level 9 fails.
struct LevelReached : BaseConditionData {
    int Level = 0;
    bool Evaluate() const override { return Level <= 3; }
};
template <class F>
void Fields(F& f, LevelReached& c) {
    Fields(f, static_cast<BaseConditionData&>(c));
    f("Level", c.Level);
}

}  // namespace

TEST(Consumables, BoostersSayWhatIsConfigured) {
    // The inner braces fill the ConsumableData base of the booster.
    const BoosterData compass{{.Type = ConsumableType::Compass, .Description = "Points for {0} seconds"}};
    const ConsumableListData all{{{"Compass", &compass}}};
    const TestConfig<CompassConfig> compassConfig({.CompassDuration = 45});
    const TrovaraConfig config{.AllBoosters = {"All", &all}};
    // FindBooster reads its list through Config, so this has to come before the first lookup.
    const Provide<const TrovaraConfig> here{config};
    EXPECT_EQ(FindBooster(ConsumableType::Compass), &compass);
    EXPECT_EQ(FindBooster(ConsumableType::Lantern), nullptr);
    EXPECT_EQ(GetFilledDescription(compass), "Points for 45 seconds");
}

TEST(Consumables, BoostersAreSoldInVersions) {
    ProductData off, coins;
    off.IsEnabled = false;
    coins.BuyMethod = ProductBuyMethod::Currency;
    const auto product = [](BoosterProductType type, const auto&... variants) {
        // Gives every variant the same key; the tests tell variants apart by address.
        return BoosterProduct{type, {{"variant", &variants}...}};
    };
    BoosterData booster;
    // Two entries share the type Small: the first holds a disabled variant and then coins, the
    // second only coins.
    booster.Products = {product(BoosterProductType::Small, off, coins), product(BoosterProductType::Small, coins)};
    EXPECT_EQ(ProductOf(booster, BoosterProductType::Small), nullptr) << "the first of its type decides";
    EXPECT_EQ(ProductOf(booster, BoosterProductType::Small, 1), &coins);
    // Version 7 is out of range, so version 0 is taken, and that one is disabled.
    EXPECT_EQ(ProductOf(booster, BoosterProductType::Small, 7), nullptr) << "the first version stands in";
    EXPECT_EQ(ProductOf(booster, BoosterProductType::Big), nullptr);
    // The search by method passes over the disabled variant and reaches coins in the same entry.
    EXPECT_EQ(ProductOf(booster, BoosterProductType::Small, ProductBuyMethod::Currency), &coins);
    EXPECT_EQ(ProductOf(booster, BoosterProductType::Small, ProductBuyMethod::Fiat), nullptr) << "it is off";
}

TEST(Consumables, RewardsWaitForAllConditions) {
    Classes<BaseConditionData> classes;
    // Conditions are read by their "Class" name, so the class is added before any JSON is parsed.
    classes.Add<LevelReached>();
    const Provide<Classes<BaseConditionData>> here{classes};
    const auto read = [](std::string_view json) {
        ConditionalRewardsData rewards;
        Problems problems;
        EXPECT_TRUE(ReadJson(json, rewards, problems)) << problems.Text();
        return rewards;
    };
    EXPECT_TRUE(read("{}").AreConditionsFulfilled());
    const ConditionalRewardsData both = read(R"({"BaseRewards": [{"Amount": 5}], "Conditions": [
        {"Class": "LevelReached", "Description": "Level 2", "Level": 2}, {"Class": "LevelReached", "Level": 9}]})");
    // Level 2 passes but level 9 does not, and one failure is enough.
    EXPECT_FALSE(both.AreConditionsFulfilled());
    EXPECT_EQ(both.ConditionsDescription(), "Level 2");
    // No override was set, so Rewards falls back to BaseRewards.
    EXPECT_EQ(both.Rewards()[0].Amount, 5);
}

TEST(Consumables, AWeightedRewardKeepsItsAmountUntilItIsCleared) {
    ProductRewardRandomWeighted reward;
    // A single choice makes the draw certain, whatever the seed.
    reward.WeightedRandomAmounts = {{{.Amount = 5, .WeightChancePercentage = 1}}};
    RandomService random(1);
    EXPECT_EQ(*reward.GetProductReward(random).Amount, 5);
    reward.WeightedRandomAmounts = {{{.Amount = 9, .WeightChancePercentage = 1}}};
    // The new list is ignored while the earlier 5 is remembered; only clearing it lets 9 be drawn.
    EXPECT_EQ(reward.CalculateWeightedRandomAmount(random), 5);
    reward.ClearPreviousCalculateWeightedRandomAmount();
    EXPECT_EQ(reward.CalculateWeightedRandomAmount(random), 9);
}
