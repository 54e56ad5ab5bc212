// Shows the reward of a completed map as a chest to open. The reward has already been granted.
#pragma once

#include "game/level/flow/map_popup.h"

class GameModeRewardPopup : public MapPopup {
public:
    void Describe(Names& names) override { names("IsOpen", IsOpen)("OpenChest", &GameModeRewardPopup::OpenChest); }

private:
    void OnLinked() override;
    void OpenChest();

    Value<bool> IsOpen;
    int coins = 0;  // the part of the reward that flies into the purse
};
