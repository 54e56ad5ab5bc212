/*
 * Opens a tip over a widget and fills it with rewards, provided that the interface really gives
 * back a RewardTip.
 */
#include "game/widgets/reward_tip.h"

#include "base/fields.h"
#include "base/the.h"
#include "engine/canvas/interface.h"

void ShowRewardTip(Widget over, std::vector<RewardRow> rewards) {
    if (auto* tip = dynamic_cast<RewardTip*>(The<Interface>().ShowTip(over, {}, "RewardTip"))) {
        tip->Rewards.Show(std::move(rewards));
    }
}
