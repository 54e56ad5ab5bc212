// The popup that announces a new area and moves the camera there. Its entity carries the area's id.
#pragma once

#include "game/level/flow/map_popup.h"
#include "game/level/flow/next_area_reward.h"

// On a popup's entity: the template of another popup to open when this one closes.
struct UiNextPopup {
    static constexpr ecs::Row Row{.Context = In::Game, .Name = "UiNextPopup"};
    std::string Value;
};

// The coins of a new area. They are paid when the map is left, or at the next start, if the popup has not paid them.
void OweNewAreaCoins();
void PayNewAreaCoins();

class UnlockNextAreaPopupView : public MapPopup {
public:
    void Describe(Names& names) override;
    void Close() override;
    bool CanGoBack() const override { return *HasMultiplier; }

private:
    void OnOpened() override;
    void SetupCoinMultiplierView();
    void Dismiss();
    void GoThere();
    void Stay();
    void Claim();
    GameEntity Area() const;

    BoosterAmountData reward;
    Value<std::string> Picture, Reward;
    Value<int> Amount;
    Value<bool> CanStay, HasMultiplier;
};
