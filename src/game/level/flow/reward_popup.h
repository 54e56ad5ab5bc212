// Shows what a completed map has paid: a chest that the player opens. The reward is theirs already.
#pragma once

#include "game/level/flow/map_popup.h"

class GameModeRewardPopup : public MapPopup {
public:
    void Describe(Names& names) override { names("IsOpen", IsOpen)("OpenChest", &GameModeRewardPopup::OpenChest); }

private:
    void OnLinked() override;
    void OpenChest();

    Value<bool> IsOpen;
};
