/*
 * Opens a RewardTip over a widget and fills in its rows; if ShowTip returns no such view, the
 * rewards are dropped.
 */
#include "game/economy/widgets/reward_tip.h"

#include "base/core/the.h"
#include "base/records/fields.h"
#include "engine/canvas/interface.h"

void ShowRewardTip(Widget over, std::vector<RewardRow> rewards) {
    if (auto* tip = dynamic_cast<RewardTip*>(The<Interface>().ShowTip(over, {}, "RewardTip"))) {
        tip->Rewards.Show(std::move(rewards));
    }
}
