// Shows what a completed map has paid: a chest that the player opens. The reward is theirs already.
#pragma once

#include "game/flow/map_popup.h"

struct RewardRow {
    std::string Icon;
    int Amount = 0;
};

class GameModeRewardPopup : public MapPopup {
public:
    void Describe(Names& names) override;

private:
    void OnLinked() override;
    void OpenChest();

    Value<std::string> Picture;
    Value<bool> IsOpen;
    List<RewardRow> Rewards;
};
