// A tooltip that lists rewards. Any touch closes it.
#pragma once

#include "engine/canvas/view.h"
#include "game/economy/widgets/reward_rows.h"

class ToolTipProductRewardsView : public View {
public:
    void Describe(Names& names) override { names("Rewards", Rewards); }

    List<RewardRow> Rewards;
};

void ShowRewardTip(Widget target, std::vector<RewardRow> rewards);
