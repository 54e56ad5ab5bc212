/*
 * Evaluates the conditions of a reward and supplies the text for them.
 */
#include "game/model/products/conditional_rewards.h"

#include <algorithm>

bool ConditionalRewardsData::AreConditionsFulfilled() const {
    // An empty list counts as fulfilled, so rewards without conditions are payable.
    return std::ranges::all_of(Conditions, [](const auto& condition) { return condition->Evaluate(); });
}

std::string ConditionalRewardsData::ConditionsDescription() const {
    return Conditions.empty() ? "" : Conditions.front()->FormattedDescription();
}
