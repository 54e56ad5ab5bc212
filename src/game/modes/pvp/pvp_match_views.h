// The views of a running match: the bar with everybody's finds, the start of a stage, and its result.
#pragma once

#include <vector>

#include "engine/tween/tween.h"
#include "game/level/flow/map_popup.h"
#include "game/level/hud/bottom_bar.h"
#include "game/model/products/consumable_data.h"
#include "game/modes/openings/mode_openings.h"
#include "game/modes/profile/profile_cards.h"

class PvpStageStartPopup : public StageStartPopup {
    void OnLinked() override;
};

// A player's finds in the stage.
class PlayerProfileUIViewPvpBottomBar : public PlayerProfileUIViewBase {
public:
    void Describe(Names& names) override { names("Progression", Progression)("IsAboutToWin", IsAboutToWin); }
    void Follow(GameEntity player);

private:
    void OnCountChanged(GameEntity player);

    Value<std::string> Progression;
    Value<bool> IsAboutToWin;
    Subscriptions scores;
    Tween counting;
};

class BottomBarPvp : public BaseBottomBarView {
public:
    void Describe(Names& names) override;
    void SetupMap(const MapData& map) override;
    void SetupItemsList() override;
    void Refresh() override;

private:
    void OnLinked() override;
    void OnStateChanged();
    void CreateOpponentsUI();
    void ClearCards();

    Value<bool> HasCompass;
    Widget PvpPlayersContainer, UIBackground;
    std::vector<Widget> cards;
};

// A line of the stage's result.
class PlayerProfileUIViewPvpRoundResult : public UiView {
public:
    void Describe(Names& names) override { names("IsEliminated", IsEliminated)("HasCup", HasCup); }
    void SetupWithEntity(GameEntity player);
    void ShowCup() { HasCup = true; }

private:
    Value<bool> IsEliminated, HasCup;
};

// Between stages it counts down to the next one. After the last it offers the prize or another match.
class PvpStageCompletedPopupView : public MapPopup {
public:
    void Describe(Names& names) override;
    bool CanGoBack() const override { return IsMatchOver; }
    void GoBack() override;

private:
    void OnOpened() override;
    void SetTitle();
    void SetPlayerUIs();
    Task<> CountDown(Scope& scope);
    void ClaimPrize();
    void NotNow() { ShowAdAndLeave(WhileLinked, false).Forget(); }
    void PlayAgain() { ShowAdAndLeave(WhileLinked, true).Forget(); }
    Task<> ShowAdAndLeave(Scope& scope, bool playsAgain);

    Value<std::string> Title;
    Value<int> SecondsLeft;
    Value<bool> IsMatchOver, HasWon, IsLeaving;
    Widget Players;
    ProductReward reward;
};
