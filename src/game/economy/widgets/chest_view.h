// A chest and its rewards. It starts closed and stays open once opened.
#pragma once

#include "engine/tween/tween.h"
#include "game/economy/widgets/reward_rows.h"
#include "ui/views/ui_view.h"

struct ChestDisplayData;

class ChestView : public UiView {
public:
    void Describe(Names& names) override { names("Picture", Picture)("IsOpen", IsOpen)("Rewards", Rewards); }
    void Setup(std::vector<RewardRow> rewards, const ChestDisplayData& display);
    void Open(std::function<void()> onOpened = {});  // called when the opening has played
    void ShowOpening();                              // only the animation, without sound and haptics

    static constexpr double LidSeconds = 0.3;  // it shakes for so long before its lid springs open

private:
    Value<std::string> Picture;
    Value<bool> IsOpen;
    List<RewardRow> Rewards;
    std::string openPicture;
    Tween lid;
};
