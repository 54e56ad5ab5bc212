// Announces that enough finds have unlocked the next world before this map is complete. The popup's entity carries that
// world.
#pragma once

#include "game/level/flow/map_popup.h"

class EarlyUnlockNextMapPopupView : public MapPopup {
public:
    void Describe(Names& names) override;

private:
    void OnOpened() override;
    void OnShown() override;
    void KeepPlaying();
    void PlayNext();
};
