// The base of the popups that open a chest and pay its rewards when they are claimed.
#pragma once

#include <string>
#include <vector>

#include "base/tasks/task.h"
#include "game/economy/chests/chest_reward_data.h"
#include "ui/modals/modal_stage_view.h"

class ChestPopupView : public ModalStageView {
public:
    void Describe(Names& names) override;
    // The back key: it declines a chest that waits for its video, and claims an open one.
    void Close() override;
    bool CanGoBack() const override { return true; }

protected:
    // Enable the double claim only in a variant that overrides OnDoubleClaimButtonClicked.
    void Setup(ChestRewardData rewardData, bool openWithRv, std::string trackingLocation, bool offersDoubleClaim);
    virtual void OnDoubleClaimButtonClicked() {}
    virtual void OnClaimed() {}  // in the frame of the grant, so what it writes is in the same save
    virtual void OnClosed() {}
    void Claim(int multiplier);  // pays once, and closes the popup a moment later
    // For OnDoubleClaimButtonClicked: claims with this multiplier if the video is watched to its end.
    void ClaimForVideo(int multiplier);

private:
    enum class Stage { WaitingToOpen, Opening, ClaimOffer, WatchingToClaim, Granted, Closed };

    void SetStage(Stage next);
    void OnOpenButtonClicked();
    Task<> WatchAndOpen(Scope& scope);
    Task<> WatchAndClaim(Scope& scope, int multiplier);
    void OpenChest();
    void ShowClaimButtons();
    bool ClaimAllButCoins();
    void Finish();

    Value<bool> OpenPanel, ClaimPanel, CanClaim, DoubleClaimPanel, HasMultiplier;
    ChestRewardData chest;
    std::string location;
    bool isDoubleClaimEnabled = false;
    bool usesCoinMultiplier = false;  // in place of the double claim; it pays the first reward
    Stage stage = Stage::Closed;
};
