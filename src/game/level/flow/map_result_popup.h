// The end of a challenge: the popup of its success or failure, and the coins for its first completion.
#pragma once

#include "base/tasks/task.h"
#include "ecs/reactive.h"
#include "game/level/flow/map_popup.h"

struct MapData;

// A first completion is saved together with the coins that it owes. The popup pays them on its claim. If it never gets
// that far, they are paid when the map is left or at the next start.
class ChallengeCoinsSystem : public Reactive {
public:
    ChallengeCoinsSystem();
    void Initialise();

private:
    Subscriptions listeners;
};

// The class of the four templates "MapResultPopup SpecialMode Success" to "MapResultPopup HardMode Failure". A template
// can grey the map's picture: GrayscaleAmount=0.85. The back key is its Continue or Miss out, or
// declines its coin multiplier.
class MapResultPopupView : public MapPopup {
public:
    void Describe(Names& names) override;
    bool CanGoBack() const override { return TakesInput(); }
    void GoBack() override;

private:
    void OnOpened() override;
    void ShowMap(const MapData& map);
    void SetupForCurrencies();
    void SetupCoinMultiplier();

    void OnContinueButtonClicked();
    void OnMissOutButtonClicked();
    Task<> Claim(Scope& whileLinked);
    Task<> ShowInterBeforeClosingPopup(Scope& whileLinked, std::string suffix, std::string details);

    Value<std::string> Title, TitleColor, Picture, Icon, Fill, ContinueText;
    Value<int> Coins;
    Value<bool> HasCoins, HasPurse, HasMultiplier, CanContinue, IsLeaving;
};
