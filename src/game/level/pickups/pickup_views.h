// What the interface shows of pickups and hidden coins.
#pragma once

#include <optional>

#include "game/level/flow/map_popup.h"
#include "game/level/hud/find_popup.h"
#include "ui/widgets/double_tap_button.h"

struct ConsumableData;

// Announces the pickup that lies on the map. A tap toggles its tooltip, and a double tap dismisses a kind that allows
// it.
class CollectableConsumableButton : public UiView {
public:
    void Describe(Names& names) override;
    void OnRebuilt() override;

    void ResetState();
    void Setup(const ConsumableData& pickup);
    void SetSelected(bool isSelected) { IsSelected = isSelected; }

private:
    void OnLinked() override;
    void ListenToTaps();
    void CloseTooltip() { SetSelected(false); }
    void Dismiss();
    void Withdraw();
    void Animate(bool show);

    const ConsumableData* data = nullptr;  // null while no pickup is announced
    Value<std::string> Icon, Name, TitleColor{"inkDeep"}, InfoDetails;
    Value<bool> IsShown, IsSelected, CanBeDismissed;
    Widget button, animatedPanel;
    std::optional<UIDoubleTapButton> taps;
    Tween scaling;
};

// A bubble above a tapped pickup, with its name and how near it brings a premium map. The premium maps create it once,
// from the template "PremiumMap_ItemCollectedProgressPopup".
class CollectedConsumableProgressPopup : public FindBubble {
public:
    CollectedConsumableProgressPopup() { SecondsAfterCameraMove = 0.35; }
    void Describe(Names& names) override;

private:
    void Show(GameEntity found) override;

    Value<std::string> Icon, NameLabel, ProgressLabel;
    Value<std::string> MainColor{"ink"}, SecondaryColor{"cream"}, OutlineColor{"sand"};
};

// Pays the ShownTreasure of its entity. The back key claims too.
class HiddenCoinsTreasureFoundPopupView : public MapPopup {
public:
    void Describe(Names& names) override;
    void Close() override;
    bool CanGoBack() const override { return true; }

private:
    void OnOpened() override;
    void OnClaimed();

    Value<int> Amount;
    Value<bool> IsRare, IsClaimed, HasMultiplier;
    Widget coins;
    GameEntity treasure;
};
