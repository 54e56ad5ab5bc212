/*
 * Shows SkelvarFest to the player, from the event cards at home to the result of a race and the
 * offer of its map. A card or the announcement keeps a copy of its event and hands it to
 * StartSkelvarFestBeingPlayed(); from then on the views read the running race through
 * EventBeingPlayed() and Standings(). The bottom bar redraws the standings when the player's
 * record is replaced. The result popup records the prize as it opens and has it paid on the way
 * out. Closing the result or the offer also tells the race code to move on, so both do this before
 * the popup itself is closed.
 */
#include "game/liveops/skelvar_fest/fest_views.h"

#include <algorithm>
#include <cmath>

#include "base/containers/lists.h"
#include "base/math/curve.h"
#include "base/text/text.h"
#include "engine/canvas/canvas.h"
#include "game/economy/premium_maps/premium_map_service.h"
#include "game/economy/widgets/bullets_and_stars.h"
#include "game/economy/widgets/buy_button.h"
#include "game/level/flow/confetti.h"
#include "game/level/hud/booster_button.h"
#include "game/level/hud/items_list.h"
#include "game/level/hud/timers.h"
#include "game/level/navigation/going_home.h"
#include "game/level/navigation/main_menu_service.h"
#include "game/liveops/skelvar_fest/fest_events.h"
#include "game/liveops/skelvar_fest/fest_race.h"
#include "game/liveops/skelvar_fest/fest_service.h"
#include "game/map/input_records.h"
#include "game/map/map_queries.h"
#include "game/map/map_records.h"
#include "game/map/taps/find_sound.h"
#include "game/menu/premium/premium_views.h"
#include "game/model/menus/ui_slots.h"
#include "game/model/progression/world_progress.h"
#include "game/model/worlds/world_data.h"
#include "game/modes/pvp/pvp_records.h"

using namespace SkelvarFestService;

namespace {

// The popups that end a race ask this first in Close(), so that a second Close() on a popup
// already marked as destroyed does not run the end of the race again.
bool IsOpen(const UiView& popup) { return popup.LinkedEntity() && !popup.LinkedEntity().Has<Destroyed>(); }
const WorldData& WorldOf(const SkelvarFestEventData& event) { return WorldShownBy(*event.MapConfig().MapData); }

void ShowTimeLeft(CountdownTimerView& timer, const SkelvarFestEventData& event) {
    timer.Format.Days.Shown = timer.Format.Hours.Shown = DigitDisplayType::ShowIfAboveZero;
    timer.Format.MaxTimeUnitsDisplayed = 2;
    // An event that is over has a negative time left, which is shown as zero.
    timer.Setup(std::max(CalculateTimeLeftForEvent(event), TimeSpan{}));
}

std::string MedalFor(int rank) {
    static constexpr const char* Medals[WinningPlaces] = {"gold", "silver", "bronze"};
    // Rank 1 reads index 0, "gold". Rank 4 reads index 3, past the end, where At() yields null and
    // the medal stays empty.
    const auto* medal = At(Medals, rank - 1);
    return medal ? *medal : "";
}

}  // namespace

// --- a card

void SkelvarFestEventItemView::Describe(Names& names) {
    names("EventName", EventName)("EventColor", EventColor)("Character", Character)("Preview", Preview);
    names("PlayersOnline", PlayersOnline)("PrizeAmount", PrizeAmount)("EntryFee", EntryFee);
    names("HasPlayButton", HasPlayButton)("HasTimer", HasTimer);
    names("Race", &SkelvarFestEventItemView::PlayButtonClicked);
}

void SkelvarFestEventItemView::Setup(const SkelvarFestEventData& eventData, bool hasPlayButton, bool hasTimer) {
    HasPlayButton = hasPlayButton;
    HasTimer = hasTimer;
    ShowEvent(eventData);
    // The loop runs in its own scope, which is reopened here so that a repeated Setup() does not
    // leave two loops working on one card. ShowEvent() comes first because the loop reads the
    // stored event.
    updating.Reopen(Life);
    KeepUpToDate(updating).Forget();
}

void SkelvarFestEventItemView::ShowEvent(const SkelvarFestEventData& eventData) {
    event = eventData;
    Character = event.ItemConfig().CharacterSprite.Key;
    Preview = WorldOf(event).IconRef.Key;
    EventColor = ToText(event.EventColor());
    EventName = "@" + event.ItemConfig().NameKey;
    PrizeAmount = GetCoinRewardForTierAndRank(event.CostTier, 1);
    EntryFee = GetCoinCostForTier(event.CostTier);
    UpdateOnlinePlayerCount();
}

// The time left is set before the first wait, so the timer is right at once and not a second
// later. The player count was just set by ShowEvent() and is renewed at seconds 30, 60 and so on.
// A card without a timer also skips the change to the tier's next event, which UpdateTimeLeft()
// makes.
Task<> SkelvarFestEventItemView::KeepUpToDate(Scope&) {
    constexpr int PlayersOnlineSeconds = 30;
    for (int second = 1;; ++second) {
        if (HasTimer) UpdateTimeLeft();
        co_await Seconds(1, Time::Real);
        if (second % PlayersOnlineSeconds == 0) UpdateOnlinePlayerCount();
    }
}

void SkelvarFestEventItemView::UpdateOnlinePlayerCount() {
    PlayersOnline = CalculatePlayersOnlineForEventAndSave(event.CostTier);
}

void SkelvarFestEventItemView::UpdateTimeLeft() {
    // If the tier has no next event, the card keeps the old one with its timer at zero, and asks
    // again a second later.
    if (CalculateTimeLeftForEvent(event) < TimeSpan{}) RefreshEvent();
    ShowTimeLeft(*Part<CountdownTimerView>(), event);
}

void SkelvarFestEventItemView::RefreshEvent() {
    if (const std::optional<SkelvarFestEventData> next = GetEventForTier(event.CostTier)) ShowEvent(*next);
}

void SkelvarFestEventItemView::PlayButtonClicked() {
    // A refusal means too few coins, so the player is led to the coins in the store.
    if (StartSkelvarFestBeingPlayed(event)) return;
    MoveMainMenuActiveTabTo(UiTab::Store, {.Section = std::string(CoinsSection)});
}

// --- the pages at home

void SkelvarFestMainMenuInjector::Describe(Names& names) {
    names("HasPremiumPage", HasPremiumPage)("Scroll", Scroll)("ItemViewsParent", ItemViewsParent);
    names("PremiumPage", PremiumPage);
}

// A touch listener on the pages would keep vertical drags from the Home page, so presses are taken from the input.
void SkelvarFestMainMenuInjector::OnLinked() {
    // Presses arrive in screen pixels. They are turned into canvas units, in which the bounds of
    // the pages and the swipe distance are measured.
    const auto place = [this](Vec3 pixels) { return OwnCanvas().FromScreen({pixels.X, pixels.Y}); };
    Listeners.On<Added<InputDown>>(Game(),
                                   [=, this](GameEntity e) { OnPointerDown(place(e.Get<InputDown>().Position)); });
    Listeners.On<Added<InputUp>>(Game(), [=, this](GameEntity e) { OnPointerUp(place(e.Get<InputUp>().Position)); });
    Listeners.On<Added<UiSlotsChanged>>(Game(), [this] { SetupTabsContent(); });
    Part<PaginationBulletGroup>()->OnChosen = [this](int tab) {
        SetCurrentTab(tab);
        SlideToTab();
    };
    SetupContent();
}

void SkelvarFestMainMenuInjector::OnFrame() {
    const float width = Root().Bounds().Width();
    // The width differs from the filled one after the first layout and whenever the screen changes
    // shape. The page sizes and the number of tabs then change, so the scroll has to be brought
    // back to the current page.
    if (width > 0 && width != filledWidth) {
        FillWidth(width);
        SlideToTab();
    }
    HidePagesOutOfSight();
}

// On a wide screen, several pages stand side by side.
void SkelvarFestMainMenuInjector::FillWidth(float width) {
    constexpr float LeastPage = 984, Gap = 24;
    filledWidth = width;
    // A width of 2000 holds two pages: 2000 / 984 is cut to 2, and each page gets (2000 - 24) / 2
    // = 988. A width of 700 gives 0, which is raised to 1, so a single page takes all 700.
    tabsInSight = std::max(static_cast<int>(width / LeastPage), 1);
    const auto count = static_cast<float>(tabsInSight);
    const float own = (width - Gap * (count - 1)) / count;
    for (const SkelvarFestEventItemView* card : cards) card->Root().SetSize({own, -1});
    PremiumPage.SetSize({own, -1});
    SetupTabsContent();
}

// There is some room beside the pages in sight, for their soft shadows. Those of the next pages would end in it.
void SkelvarFestMainMenuInjector::HidePagesOutOfSight() const {
    for (int i = 0; i < TabsCount(); ++i) {
        // The premium page is the last tab, after the cards, so an index past the cards means that
        // page.
        const Widget tab =
            i < static_cast<int>(cards.size()) ? cards[static_cast<std::size_t>(i)]->Root() : PremiumPage;
        // With two tabs in sight and page 1, tabs 1 and 2 count as in sight. While the pages move,
        // all of them stay visible, since a neighbour may be sliding in.
        const bool isInSight = i >= page && i < page + tabsInSight;
        tab.SetAlpha(isInSight || !IsOnPage() ? 1 : 0);
    }
}

void SkelvarFestMainMenuInjector::SetupContent() {
    for (const SkelvarFestEventData& event : GetAvailableEvents(true)) {
        cards.push_back(&OwnCanvas().Make<SkelvarFestEventItemView>("SkelvarFestEventItemView", ItemViewsParent));
        cards.back()->Setup(event, true, true);
    }
    // A provisional width of one page, until OnFrame() can measure the real one. It must follow
    // the loop, because it sizes the cards made there.
    FillWidth(984);
}

void SkelvarFestMainMenuInjector::SetupTabsContent() {
    const PremiumMapData* premium = PremiumMapForBanner();
    // Set before the tabs are counted, since TabsCount() includes the premium page by this flag.
    HasPremiumPage = premium != nullptr;
    Part<UIPremiumMapBannerUnlockableView>()->RefreshUI(premium != nullptr, premium);
    // With LastTab() at 2 there are 3 bullets; with nothing to slide there are none. The page is
    // then selected anew, because the number of bullets may have changed under it.
    Part<PaginationBulletGroup>()->Setup(LastTab() > 0 ? LastTab() + 1 : 0);
    SetCurrentTab(page);
}

int SkelvarFestMainMenuInjector::TabsCount() const { return static_cast<int>(cards.size()) + (HasPremiumPage ? 1 : 0); }

// False while the pages slide or follow the finger.
bool SkelvarFestMainMenuInjector::IsOnPage() const {
    // The scroll runs from 0 to 1 over all tabs. With LastTab() at 4, a scroll of 0.5 stands for
    // 2.0 and matches page 2, while 0.504 gives 2.016 and counts as moving.
    return std::abs(Scroll.Scroll().X * static_cast<float>(LastTab()) - static_cast<float>(page)) <= 0.01f;
}

void SkelvarFestMainMenuInjector::OnPointerDown(Vec2 at) {
    // The last press is forgotten first, so the release of a press that began outside the pages
    // finds nothing to act on. A press on the pages stops a running slide, which would otherwise
    // pull against the finger.
    pressedX.reset();
    if (LastTab() == 0 || !Scroll.IsSeen() || !Scroll.Bounds().Contains(at)) return;
    pressedX = at.X;
    sliding.Kill();
}

void SkelvarFestMainMenuInjector::OnPointerUp(Vec2 at) {
    constexpr float SwipeDistance = 250;
    if (!pressedX || LastTab() == 0) return;
    // Taking the value out also empties it, so one press serves one release. A press at 800
    // released at 500 gives -300, which is beyond 250 to the left and leads to the next page.
    // After a shorter drag the page stays and SlideToTab() brings it back into place.
    const float moved = at.X - *std::exchange(pressedX, std::nullopt);
    // The pages have not followed the finger if a popup covers them, or if the drag scrolled the Home page.
    if (!IsOnPage() && std::abs(moved) > SwipeDistance) SetCurrentTab(moved > 0 ? page - 1 : page + 1);
    SlideToTab();
}

void SkelvarFestMainMenuInjector::SlideToTab() {
    // The reverse of the sum in IsOnPage(): page 1 with LastTab() at 4 lies at 0.25. With a single
    // position there is nothing to divide by, and the place is 0.
    const float place = LastTab() > 0 ? static_cast<float>(page) / static_cast<float>(LastTab()) : 0;
    sliding.Kill();
    sliding = The<Tweens>().To<WidgetScroll>({Life, Scroll}, {place, 0}, 0.25).On(Time::Real);
}

void SkelvarFestMainMenuInjector::SetCurrentTab(int index) {
    Part<PaginationBulletGroup>()->Select(index);
    // The page is read back from the bullets instead of taken from the index, because a swipe at
    // either end asks for a page that does not exist. The page and the chosen bullet thus stay the
    // same.
    page = Part<PaginationBulletGroup>()->Page();
}

// --- the announcement

void SkelvarFestAnnouncementPopupView::Describe(Names& names) {
    ModeSurfacingPopup::Describe(names);
    names("EntryFee", EntryFee)("FirstPrize", FirstPrize)("SecondPrize", SecondPrize)("ThirdPrize", ThirdPrize);
}

void SkelvarFestAnnouncementPopupView::OnLinked() {
    ModeSurfacingPopup::OnLinked();
    // The announcement presents the event of the first tier. Without one it closes before anything
    // is filled in or the countdown starts.
    const std::optional<SkelvarFestEventData> first = GetEventForTier(0);
    if (!first) return Close();
    event = *first;
    // The card comes without its own button and timer, since the popup has both. It therefore does
    // not move on to a next event either, and stays in step with the copy that the popup would
    // start.
    Part<SkelvarFestEventItemView>()->Setup(event, false, false);
    EntryFee = GetCoinCostForTier(event.CostTier);
    FirstPrize = GetCoinRewardForTierAndRank(event.CostTier, 1);
    SecondPrize = GetCoinRewardForTierAndRank(event.CostTier, 2);
    ThirdPrize = GetCoinRewardForTierAndRank(event.CostTier, 3);
    CountDown(WhileLinked).Forget();
}

Task<> SkelvarFestAnnouncementPopupView::CountDown(Scope&) {
    for (;;) {
        ShowTimeLeft(*Part<CountdownTimerView>(), event);
        co_await Seconds(1, Time::Real);
    }
}

void SkelvarFestAnnouncementPopupView::OnPlayClicked() {
    if (StartSkelvarFestBeingPlayed(event)) return;
    GoBackHome(UiTab::Store, {.Section = std::string(CoinsSection)});
}

// --- the standings

void SkelvarFestSingleOpponentView::Describe(Names& names) {
    names("Rank", Rank)("ItemsCollected", ItemsCollected)("IsSelf", IsSelf);
}

void SkelvarFestSingleOpponentView::Setup(const PlayerProfile& profile, bool isSelf, int rank, int itemsCollected,
                                          int totalItemsToCollect) {
    // A row belongs to a place, not to an entrant, so it punches when the count at that place
    // grows, whoever holds it now. The exchange stores the new count even when it is lower. The
    // running punch is completed first, so that the next one starts from the normal scale.
    if (itemsCollected > std::exchange(shownCount, itemsCollected)) {
        punch.Complete();
        punch = The<Tweens>().Punch<WidgetScale>({Life, Root()}, Vec2{0.15f, 0.15f}, 0.15, 1, 1);
    }
    Setup(profile, !isSelf);
    IsSelf = isSelf;
    Rank = rank;
    ItemsCollected = FormatText("{0}/{1}", {itemsCollected, totalItemsToCollect});
}

void SkelvarFestSingleOpponentBigGroupView::Describe(Names& names) {
    SkelvarFestSingleOpponentView::Describe(names);
    names("Medal", Medal)("CoinBag", CoinBag)("FillImg", FillImg)("PlayerViewTr", PlayerViewTr);
}

void SkelvarFestSingleOpponentBigGroupView::Setup(const PlayerProfile& profile, bool isSelf, int rank,
                                                  int itemsCollected, int totalItemsToCollect) {
    constexpr float MaxWidth = 560, AdditionalWidth = 50, FillHeight = 30;  // they fit the template's track
    // SetGradient() is given an address, so the gradients are static and outlive this call.
    static const Gradient OwnColors{{{0, {1, 0.44f, 0.35f, 1}}, {1, {0.78f, 0.27f, 0.23f, 1}}}};
    static const Gradient OpponentColors{{{0, {0.39f, 0.81f, 0.76f, 1}}, {1, {0.12f, 0.61f, 0.59f, 1}}}};

    SkelvarFestSingleOpponentView::Setup(profile, isSelf, rank, itemsCollected, totalItemsToCollect);
    Medal = MedalFor(rank);
    // Rank 1 gets "coins-3" and rank 3 "coins-1"; from rank 4 on there is no bag.
    CoinBag = rank <= WinningPlaces ? fmt::format("coins-{}", WinningPlaces + 1 - rank) : "";
    // With 5 of 20 items found, the way is 560 * 5 / 20 = 140: the bar becomes 190 wide and the
    // player's picture moves by 140. The maximum with 1 prevents a division by zero on a map
    // without items.
    const float way =
        MaxWidth * static_cast<float>(itemsCollected) / static_cast<float>(std::max(totalItemsToCollect, 1));
    FillImg.SetSize({way + AdditionalWidth, FillHeight});
    FillImg.SetGradient(isSelf ? &OwnColors : &OpponentColors, 0);
    PlayerViewTr.SetShift({way, 0});
}

void SkelvarFestBottomBarView::Describe(Names& names) {
    BaseBottomBarView::Describe(names);
    names("IsBigGroupVisible", IsBigGroupVisible);
    names("OpponentViewsParent", OpponentViewsParent)("OpponentViewsParentBigGroup", OpponentViewsParentBigGroup);
    names("OpenStandings", &SkelvarFestBottomBarView::OpenButtonClicked);
    names("CloseStandings", &SkelvarFestBottomBarView::CloseButtonClicked);
}

void SkelvarFestBottomBarView::OnLinked() {
    BaseBottomBarView::OnLinked();
    // Each find of an opponent also replaces the player's record, with the new rank.
    Listeners.On<Added<SkelvarFestPlayerCollectedItem>>(LinkedEntity(), [this] { SetupPlayers(); });
    Listeners.On<Added<InputDown>>(LinkedEntity(), [this] {
        if (IsBigGroupVisible) SetBigGroupVisibility(false);
    });
    // The rows are made once, so linking again does not add a second set.
    if (smallRows.empty()) SetupPlayerViews();
}

void SkelvarFestBottomBarView::SetupMap(const MapData& map) {
    BaseBottomBarView::SetupMap(map);
    // This also fills the small rows for the new map, through SetupPlayers().
    SetBigGroupVisibility(false);
}

std::string SkelvarFestBottomBarView::TitleOf(const MapData& map) const {
    const SkelvarFestEventData* event = EventBeingPlayed();
    return event ? "@" + event->ItemConfig().NameKey : BaseBottomBarView::TitleOf(map);
}

void SkelvarFestBottomBarView::SetupItemsList() {
    Part<ItemsListView>()->Setup();
    SetupPlayers();
}

void SkelvarFestBottomBarView::Refresh() {
    for (BoosterButton* button : BoosterButtons()) button->RefreshVisibility();
}

// In the strip the race runs to the right, so the leader is at its right end.
void SkelvarFestBottomBarView::SetupPlayerViews() {
    using Row = SkelvarFestSingleOpponentView;
    // The bound is inclusive to leave a row for the player beside the five opponents.
    for (int i = 0; i <= SkelvarFestOpponentCount; ++i) {
        smallRows.push_back(&OwnCanvas().Make<Row>("SkelvarFestSingleOpponentView", OpponentViewsParent));
        // A new small row goes in front of the earlier ones, which leaves smallRows[0], the
        // leader, as the last child. The big rows keep the order in which they are made, so there
        // the leader comes first.
        smallRows.back()->Root().MoveTo(0);
        bigRows.push_back(&OwnCanvas().Make<Row>("SkelvarFestSingleOpponentBigGroupView", OpponentViewsParentBigGroup));
    }
}

void SkelvarFestBottomBarView::SetupPlayers() {
    const std::vector<Standing> standings = Standings();
    // The hidden group is left with old values, which is why a switch between the groups has to
    // come through SetBigGroupVisibility().
    const auto& rows = IsBigGroupVisible ? bigRows : smallRows;
    // Outside a race the standings are empty, and the rows then keep what they show.
    for (std::size_t i = 0; i < std::min(rows.size(), standings.size()); ++i) {
        const auto& [opponent, found, rank] = standings[i];
        rows[i]->Setup(opponent ? opponent.Get<PvpPlayerProfileData>().Value : PlayerProfileService::OwnProfile(),
                       !opponent, rank, found, ItemsCount());
    }
}

void SkelvarFestBottomBarView::SetBigGroupVisibility(bool isVisible) {
    // The flag has to change first, because SetupPlayers() picks the rows to fill by it.
    IsBigGroupVisible = isVisible;
    SetupPlayers();
}

// --- the result

void SkelvarFestRaceConcludedPopupView::Describe(Names& names) {
    names("Title", Title)("ContinueText", ContinueText)("Avatar", Avatar)("Medal", Medal);
    names("Rank", Rank)("Found", Found)("Total", Total)("CoinsEarned", CoinsEarned);
    names("IsWin", IsWin)("IsLeaving", IsLeaving);
    names("Continue", &SkelvarFestRaceConcludedPopupView::ContinueButtonClicked);
}

// The debug panel can open it outside a race; it then shows the last place.
void SkelvarFestRaceConcludedPopupView::OnOpened() {
    const auto* own = Game().Find<SkelvarFestPlayerCollectedItem>();
    Rank = own ? own->Rank : SkelvarFestOpponentCount + 1;
    Found = own ? own->CollectedItemCount : 0;
    Total = ItemsCount();
    IsWin = *Rank <= WinningPlaces;
    IsLeaving = false;
    // From here on the prize is owed, so it is not lost if the game ends while the popup is open.
    // The coins are paid when the player leaves.
    CoinsEarned = RecordPrize();
    Medal = MedalFor(*Rank);
    Avatar = PlayerProfileService::OwnProfile().AvatarSprite();
    Title = IsWin ? "@SkelvarFest.Popups.RaceConcludedPopup.Title.Win"
                  : "@SkelvarFest.Popups.RaceConcludedPopup.Title.Lose";
    ContinueText = IsWin ? "@SkelvarFest.Popups.RaceConcludedPopup.Button.Win"
                         : "@SkelvarFest.Popups.RaceConcludedPopup.Button.Lose";
    // Covers the ways of closing that do not pass the button. After the button has paid, nothing
    // is owed any more and this pays nothing.
    Listeners.On<SelfAdded<Destroyed>>(LinkedEntity(), [] { PayOwedPrize(); });
    PlayAfterFind(IsWin ? "stage-won" : "stage-lost");
    if (IsWin) ThrowConfetti();
}

void SkelvarFestRaceConcludedPopupView::ContinueButtonClicked() {
    // Set before anything else, so that GoBack() does not start a second payment and a second
    // delayed close during the wait below.
    IsLeaving = true;
    if (!*IsWin) return Close();
    PayOwedPrize(FlyingCurrencyOrigin{OwnCanvas().ToScreen((*this)["ContinueButton"].Centre())});
    // The delay leaves the coins time to fly from the button before the popup goes. A loser has
    // nothing to watch and has already left above.
    Later(WhileLinked, 1.5, [this] { Close(); });
}

void SkelvarFestRaceConcludedPopupView::GoBack() {
    // Going back counts as pressing the button, so a winner still sees the coins fly.
    if (!*IsLeaving) ContinueButtonClicked();
}

void SkelvarFestRaceConcludedPopupView::Close() {
    if (IsOpen(*this)) RaceConcludedPopupClosed();
    MapPopup::Close();
}

// --- the offer

void SkelvarFestOneTimeOfferPopupView::OnOpened() {
    const SkelvarFestEventData* event = EventBeingPlayed();
    // Close() then finds no event either, and so leaves out the cleanup.
    if (!event) return Close();
    MapName = "@" + TextKey(WorldOf(*event));
    MapPreview = WorldOf(*event).IconRef.Key;
    BuyButton& buy = *Part<BuyButton>();
    buy.Setup({.BuyType = BuyType::IAP, .IapProduct = event->MapConfig().ProductData}, "skelvar_fest");
    // A purchase leaves by the same Close() as a refusal, so both end the race and go home.
    buy.Bought.Connect(WhileLinked, [this] { Close(); });
}

void SkelvarFestOneTimeOfferPopupView::Close() {
    // The race's event has to last until now, since the offer is built from it. The cleanup runs
    // before the popup closes, while IsOpen() still holds.
    if (IsOpen(*this) && EventBeingPlayed()) CleanupSkelvarFestBeingPlayed();
    MapPopup::Close();
}
