// What SkelvarFest shows: its cards at home, its announcement, the standings of a race, the result and the offer.
#pragma once

#include <optional>
#include <string>
#include <vector>

#include "engine/tween/tween.h"
#include "game/level/flow/map_popup.h"
#include "game/level/hud/bottom_bar.h"
#include "game/liveops/skelvar_fest/fest_records.h"
#include "game/modes/openings/mode_openings.h"
#include "game/modes/profile/profile_cards.h"

// The card of one tier's event.
class SkelvarFestEventItemView : public UiView {
public:
    void Describe(Names& names) override;
    void Setup(const SkelvarFestEventData& eventData, bool hasPlayButton, bool hasTimer);

private:
    void ShowEvent(const SkelvarFestEventData& eventData);
    Task<> KeepUpToDate(Scope& scope);
    void UpdateOnlinePlayerCount();
    void UpdateTimeLeft();
    void RefreshEvent();
    void PlayButtonClicked();

    Value<std::string> EventName, EventColor, Character, Preview;
    Value<int> PlayersOnline, PrizeAmount, EntryFee;
    Value<bool> HasPlayButton, HasTimer;
    SkelvarFestEventData event;
    Scope updating{"event card"};
};

// The banner of the Home page: a page for each event, and one for the premium map.
class SkelvarFestMainMenuInjector : public UiView {
public:
    void Describe(Names& names) override;

private:
    void OnLinked() override;
    void OnFrame() override;
    void FillWidth(float width);
    void HidePagesOutOfSight() const;
    void SetupContent();
    void SetupTabsContent();
    int TabsCount() const;
    int LastTab() const { return std::max(TabsCount() - tabsInSight, 0); }
    bool IsOnPage() const;
    void SlideToTab();
    void OnPointerDown(Vec2 at);
    void OnPointerUp(Vec2 at);
    void SetCurrentTab(int index);

    Value<bool> HasPremiumPage;
    Widget Scroll, ItemViewsParent, PremiumPage;
    std::vector<SkelvarFestEventItemView*> cards;
    std::optional<float> pressedX;
    int page = 0, tabsInSight = 1;
    float filledWidth = 0;
    Tween sliding;
};

class SkelvarFestAnnouncementPopupView : public ModeSurfacingPopup {
public:
    void Describe(Names& names) override;

private:
    void OnLinked() override;
    Task<> CountDown(Scope& scope);
    void OnPlayClicked() override;

    Value<int> EntryFee, FirstPrize, SecondPrize, ThirdPrize;
    SkelvarFestEventData event;
};

// An entrant in the strip of the bottom bar.
class SkelvarFestSingleOpponentView : public PlayerProfileUIViewBase {
public:
    void Describe(Names& names) override;

    using PlayerProfileUIViewBase::Setup;
    virtual void Setup(const PlayerProfile& profile, bool isSelf, int rank, int itemsCollected,
                       int totalItemsToCollect);

private:
    Value<std::string> ItemsCollected;
    Value<int> Rank;
    Value<bool> IsSelf;
    int shownCount = 0;
    Tween punch;
};

// An entrant in the expanded list, whose portrait moves along a bar.
class SkelvarFestSingleOpponentBigGroupView : public SkelvarFestSingleOpponentView {
public:
    void Describe(Names& names) override;

    using SkelvarFestSingleOpponentView::Setup;
    void Setup(const PlayerProfile& profile, bool isSelf, int rank, int itemsCollected,
               int totalItemsToCollect) override;

private:
    Value<std::string> Medal, CoinBag;
    Widget FillImg, PlayerViewTr;
};

class SkelvarFestBottomBarView : public BaseBottomBarView {
public:
    void Describe(Names& names) override;
    void SetupMap(const MapData& map) override;
    void SetupItemsList() override;
    void Refresh() override;

private:
    void OnLinked() override;
    std::string TitleOf(const MapData& map) const override;
    void SetupPlayerViews();
    void SetupPlayers();
    void SetBigGroupVisibility(bool isVisible);
    void OpenButtonClicked() { SetBigGroupVisibility(true); }
    void CloseButtonClicked() { SetBigGroupVisibility(false); }  // no toggle: its own press has closed the list already

    Value<bool> IsBigGroupVisible;
    Widget OpponentViewsParent, OpponentViewsParentBigGroup;
    std::vector<SkelvarFestSingleOpponentView*> smallRows, bigRows;  // the leader's first
};

class SkelvarFestRaceConcludedPopupView : public MapPopup {
public:
    void Describe(Names& names) override;
    bool CanGoBack() const override { return true; }
    void GoBack() override;
    void Close() override;  // goes on to the offer, or home

private:
    void OnOpened() override;
    void ContinueButtonClicked();

    Value<std::string> Title, ContinueText, Avatar, Medal;
    Value<int> Rank, Found, Total, CoinsEarned;
    Value<bool> IsWin, IsLeaving;
};

// Sells the locked world in which the race took place.
class SkelvarFestOneTimeOfferPopupView : public MapPopup {
public:
    void Describe(Names& names) override { names("MapName", MapName)("MapPreview", MapPreview); }
    void Close() override;  // ends the race

private:
    void OnOpened() override;

    Value<std::string> MapName, MapPreview;
};
