// Popups that show a reward which has already been granted.
#pragma once

#include <span>

#include "game/level/flow/map_popup.h"

struct ProductReward;

// The reward of a completed map, as a chest to open.
class GameModeRewardPopup : public MapPopup {
public:
    void Describe(Names& names) override;
    bool CanGoBack() const override { return true; }
    void GoBack() override;

private:
    void OnOpened() override;
    void OpenChest();
    void OfferToClaim();

    Value<bool> IsOpen, CanClaim;
    int coins = 0;  // the part of the reward that flies into the purse
};

// The reward of a quest. Its template includes RewardViews and a purse. The coins fly into the purse when the popup has
// opened, and boosters fly to their buttons when it closes.
class QuestRewardPopup : public MapPopup {
public:
    void Close() override;

protected:
    void ShowRewards(std::span<const ProductReward> paid);  // they must outlive the popup
    virtual void OnAcknowledged() = 0;                      // the player closes the popup

private:
    void OnShown() override;

    std::span<const ProductReward> rewards;
    int coinsToFly = 0;
};
