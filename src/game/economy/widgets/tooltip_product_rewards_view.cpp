/*
 * Opens the tooltip at the target through the interface, then fills its list; a missing view or
 * one of another class is left alone.
 */
#include "game/economy/widgets/tooltip_product_rewards_view.h"

#include "base/core/the.h"
#include "base/records/fields.h"
#include "engine/canvas/interface.h"

void ShowRewardTip(Widget target, std::vector<RewardRow> rewards) {
    if (auto* tip = dynamic_cast<ToolTipProductRewardsView*>(
            The<Interface>().ShowTip(target, {}, "ToolTipProductRewardsView"))) {
        tip->Rewards.Show(std::move(rewards));
    }
}
