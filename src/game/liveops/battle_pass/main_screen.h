// The track of a pass: one row for each level, the last level at the top.
#pragma once

#include <string>
#include <vector>

#include "engine/tween/tween.h"
#include "game/liveops/battle_pass/battle_pass_popups.h"
#include "game/liveops/battle_pass/battle_pass_records.h"

class BattlePassRewardsRowView;
class Registry;

class BattlePassMainScreenView : public BattlePassModalView {
public:
    void Describe(Names& names) override;
    void Show(std::function<void()> done) override;
    void OnRebuilt() override;
    void OnDestroyed() override;

    // Scrolls to a reward and returns its button. That is empty if the track has no such reward.
    Widget Reveal(BattlePassRewardTrackType track, int levelIndex);

private:
    void OnBound() override;
    void BuildRows();
    void Refresh();
    void RefreshProgress();
    void RefreshBoosterPanel();
    Task<> ScrollToCurrentLevel(Scope& scope, bool isAnimated);

    void Claim(BattlePassEntity reward, Widget button);
    Task<> ClaimAfterVideo(Scope& scope, BattlePassEntity reward, Widget button);
    void ExplainWhyNot(BattlePassEntity reward, Widget button);

    void ShowInstructions();
    void OfferAllRewards();
    void OfferGoldenTicket();
    void TapBooster();

    Value<std::string> TokenIcon, SmallTokenIcon, LevelLabel, ProgressLabel, ProgressColor, BoosterTooltip, ToastText;
    Value<float> Progress;
    Value<bool> AllRewardCollected{false}, OffersAllRewards{false}, HasFooter{true}, OffersGoldenTicket{false},
        HasGoldenTicket{false};
    Value<bool> HasBoosterPanel{false}, IsBoosterActive{false}, ToastCountsTokens{false};
    Widget Scroll, Rows, Toast, Tooltip;

    std::vector<BattlePassRewardsRowView*> rows;  // in level order
    Scope scrolling{"scrolling of the track"};
    Tween toast;
};

void RegisterBattlePassMainScreen(Registry& registry);
