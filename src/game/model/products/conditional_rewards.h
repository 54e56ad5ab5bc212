// Rewards that are paid when all their conditions hold: a level was reached, an event runs.
#pragma once

#include "base/records/choice.h"
#include "game/model/products/consumable_data.h"

#include <string>
#include <vector>

class BaseConditionData {
public:
    virtual ~BaseConditionData() = default;
    std::string Description;

    virtual std::string FormattedDescription() const { return Description; }
    virtual bool Evaluate() const = 0;
};

struct ConditionalRewardsData {
    std::vector<ProductReward> BaseRewards;
    std::vector<Choice<BaseConditionData>> Conditions;
    std::vector<ProductReward> OverrideRewards;  // replaces BaseRewards at run time; never authored

    const std::vector<ProductReward>& Rewards() const {
        return OverrideRewards.empty() ? BaseRewards : OverrideRewards;
    }
    bool AreConditionsFulfilled() const;
    std::string ConditionsDescription() const;  // describes the first condition
};

template <class F>
void Fields(F& f, BaseConditionData& c) {
    f("Description", c.Description);
}
template <class F>
void Fields(F& f, ConditionalRewardsData& r) {
    f("BaseRewards", r.BaseRewards);
    f("Conditions", r.Conditions);
}
