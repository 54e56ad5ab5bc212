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
};

GameEntity CreateGenericChestPopup(GenericChestRewards request);

// The player is taken home when it closes.
class GenericChestPopupView : public ChestPopupView {
public:
    void Describe(Names& names) override;

private:
    void OnLinked() override;
    void OnClosed() override;

    Value<std::string> Title;
};

void RegisterGenericChest(Registry& registry);
