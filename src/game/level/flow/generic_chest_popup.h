// A chest that any feature can open with rewards of its choice.
#pragma once

#include "game/economy/chests/chest_popup_view.h"

class Registry;

enum class ChestDisplayType { Bronze, Silver, Gold };

struct GenericChestRewards {
    static constexpr ecs::Row Row{.Context = In::Game, .Name = "GenericChestRewards", .Unique = true};
    std::vector<ProductReward> Rewards;
    bool OpenWithRv = false;
    std::string TrackingId;  // the location of the grant
    ChestDisplayType DisplayType = ChestDisplayType::Bronze;
    std::string CustomTitleText = {};  // replaces the template's title
    bool IsDoubleClaimEnabled = false;
    bool GoHomeAfterPopupClosed = true;
    std::function<void()> OnClaimed = {};  // runs in the frame of the grant: save here that the chest was given
    std::function<void()> OnClosed = {};   // runs instead of going home, unless GoHomeAfterPopupClosed is set
};

GameEntity CreateGenericChestPopup(GenericChestRewards request);

class GenericChestPopupView : public ChestPopupView {
public:
    void Describe(Names& names) override;

private:
    void OnLinked() override;
    void OnDoubleClaimButtonClicked() override { ClaimForVideo(2); }
    void OnClaimed() override;
    void OnClosed() override;

    Value<std::string> Title;
    GenericChestRewards request;  // a copy, since the next request replaces the record
};

void RegisterGenericChest(Registry& registry);
