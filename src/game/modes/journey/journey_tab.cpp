/*
 * Draws the journey's page on the home screen: a card for each restaurant, on each card a node for
 * each day, and on each node its stars. TabSwipeJourneyMode::Refresh reads the progress from
 * JourneyModeService and passes it down through the Setup methods, so the views hold only what
 * they show. The page is redrawn when it comes to the foreground, when the room for the banner
 * changes and after a purchase. Taps lead back out to the day flow, to the popup for a new
 * restaurant or to the purchase itself.
 */
#include "game/modes/journey/journey_tab.h"

#include "app/config/config.h"
#include "app/startup/registry.h"
#include "engine/canvas/interface.h"
#include "engine/tween/tween.h"
#include "game/economy/coins/coins_service.h"
#include "game/economy/currencies/currencies_service.h"
#include "game/menu/home/home_commands.h"
#include "game/menu/home/level_tab.h"
#include "game/menu/home/tab_screen.h"
#include "game/modes/journey/day_flow.h"
#include "game/modes/journey/journey_config.h"
#include "game/modes/journey/journey_service.h"
#include "services/ads/ad_service.h"
#include "ui/sound/sounds.h"

using namespace JourneyModeService;

void JourneyStarView::Describe(Names& names) {
    names("IsFilled", IsFilled)("ToolTipTxt", ToolTipTxt)("OnClickToolTip", &JourneyStarView::OnClickToolTip);
}

void JourneyStarView::Setup(bool fill, const std::string& toolTipText, bool punchScale) {
    // The punch runs in this scope. Reopening it before the scale is reset keeps an earlier punch
    // from leaving the star at an odd size.
    animations.Reopen(Life);
    Root().SetScale(1);
    IsFilled = fill;
    // An empty text keeps the tooltip that was set before.
    if (!toolTipText.empty()) ToolTipTxt = toolTipText;
    if (!fill || !punchScale) return;
    // The sound hangs on the start of the punch, not on this call, so both come together after the
    // delay.
    The<Tweens>()
        .Punch<WidgetScale>({animations, Root()}, {1.1f, 1.1f}, 0.5, 4, 0.4f)
        .Delay(0.5)
        .On(Time::Real)
        .OnStart([] { CreateAppAudio("star-earned"); });
}

void JourneyStarView::OnClickToolTip() {
    // A tap also ends a punch that is pending or running, so that it does not compete with the
    // tooltip's animation.
    animations.Reopen(Life);
    Root().SetScale(1);
    isToolTipOpen = !isToolTipOpen;
    PlayAnimation(isToolTipOpen ? "OpenToolTip" : "CloseToolTip");
}

namespace {

// A list of rows that have a class of their own.
template <class V>
V& RowOf(const ListBase& list, int index) {
    // The list must already show this row. A row whose owner is of another class makes the cast
    // throw std::bad_cast.
    return dynamic_cast<V&>(*list.Row(index).Owner());
}

class JourneyMapNodeView : public UiView {
public:
    void Describe(Names& names) override {
        names("IndexTxt", IndexTxt)("NodeImg", NodeImg)("IsOpen", IsOpen)("IsCurrent", IsCurrent)("HasStars", HasStars);
        names("OnClick", &JourneyMapNodeView::OnClick);
    }

    void Setup(JourneyPosition shown) {
        day = shown;
        // Days are numbered through all restaurants: after a restaurant of 5 days, the first node
        // of the next one shows 6.
        IndexTxt = TotalIndexOf(day) + 1;
        IsOpen = IsDayOpen(day);
        // The saved day of a restaurant that is not yet bought is closed, so it is not marked as
        // current either.
        IsCurrent = *IsOpen && day == NextDay();
        NodeImg.SetGrey(*IsOpen ? 0 : 1);
        HasStars = *IsOpen && IsJourneyUpgradableVersionEnabled();
        const int stars = GetStarDataForLevel(day.MapIndex, day.StepIndex);
        // With 2 stars the parts compare 2 > 0, 2 > 1 and 2 > 2, so the first two are filled. Each
        // part of a node must be a JourneyStarView, or the cast throws.
        for (int star = 0; View * part : Parts())
            dynamic_cast<JourneyStarView&>(*part).Setup(stars > star++, "", false);
    }

private:
    void OnClick() { PlayFromNode(day); }

    Value<int> IndexTxt;
    Value<bool> IsOpen, IsCurrent, HasStars;
    Widget NodeImg;
    JourneyPosition day;
};

class JourneyModeNodeGenerator : public UiView {
public:
    void Describe(Names& names) override { names("NodesParent", NodesParent); }

    void Setup(int mapIndex) {
        const int days = GetTotalStepsForMap(mapIndex);
        // The slots are blank and only set the number of rows. The rows must exist before the loop
        // can reach their views.
        NodesParent.Show(std::vector<LevelSlot>(days));
        for (int step = 0; step < days; ++step) RowOf<JourneyMapNodeView>(NodesParent, step).Setup({mapIndex, step});
    }

private:
    List<LevelSlot> NodesParent;
};

class JourneyModeMapSingleLevelView : public UiView {
public:
    void Describe(Names& names) override {
        names("Picture", Picture)("Name", Name)("MapImage", MapImage)("IsComingSoon", IsComingSoon);
        names("IsCurrent", IsCurrent)("IsLocked", IsLocked)("IsFinished", IsFinished)("Day", Day)("Days", Days);
        names("HasBanner", HasBanner);
    }

    // Returns whether it shows the current restaurant.
    bool Setup(const JourneyModeSingleMapViewData& mapData, int index) {
        const auto [map, step] = NextDay();
        HasBanner = The<AdService>().HasRoomForBanner();
        IsComingSoon = mapData.MapData.IsComingSoon;
        // A "coming soon" card has no days, so the remaining values are left untouched.
        if (*IsComingSoon) return false;
        Picture = mapData.Sprite.Key;
        Name = "@" + mapData.MapData.RestaurantNameForUser;
        MapImage.SetGrey(index <= map ? 0 : 1);
        IsCurrent = index == map;
        IsFinished = index < map;
        // Only the current restaurant can be locked in this sense. Later ones are just grey,
        // because they cannot be bought yet.
        IsLocked = *IsCurrent && !HasPurchasedMap();
        // This is the day within the restaurant, counted from 1, whereas the page's own Day counts
        // through all restaurants.
        Day = step + 1;
        Days = GetTotalStepsForMap(index);
        Part<JourneyModeNodeGenerator>()->Setup(index);
        return *IsCurrent;
    }

private:
    Value<std::string> Picture, Name;
    Value<bool> IsComingSoon, IsCurrent, IsLocked, IsFinished, HasBanner;
    Value<int> Day, Days;
    Widget MapImage;
};

class TabSwipeJourneyMode : public TabScreen {
public:
    void Describe(Names& names) override {
        names("Cards", Cards)("Scroller", Scroller)("CanPlay", CanPlay)("MustBuy", MustBuy)("HasStars", HasStars);
        names("HasDay", HasDay)("Day", Day)("Price", Price)("Stars", Stars);
        names("Play", &TabSwipeJourneyMode::Play)("Unlock", &TabSwipeJourneyMode::Unlock);
    }

    void OnForeground(const HomeTarget&) override { ShowCurrent(); }

private:
    void OnLinked() override {
        // Each card stores whether there is room for a banner, so a change of that room needs all
        // cards set up again.
        The<AdService>().BannerRoomChanged.Connect(WhileLinked, [this] { ShowCurrent(); });
    }

    void ShowCurrent() {
        Refresh();
        // Nobody waits for the scrolling. It is tied to the time that the page is linked.
        ScrollToCurrent(WhileLinked).Forget();
    }

    void Refresh() {
        const auto& restaurants = Config<JourneyModeConfig>().AllJourneyMapViews;
        // One card for each restaurant, in the same order, so a restaurant's index is also its
        // row. ScrollToCurrent relies on this.
        Cards.Show(std::vector<LevelSlot>(restaurants.size()));
        for (int index = 0; index < std::ssize(restaurants); ++index) {
            RowOf<JourneyModeMapSingleLevelView>(Cards, index).Setup(restaurants[index], index);
        }
        // Must be set before the next two values, which read it. If there is a day, exactly one of
        // CanPlay and MustBuy is true; at "coming soon" both are false.
        HasDay = HasNextMap() && HasNextMapStep();
        CanPlay = *HasDay && HasPurchasedMap();
        MustBuy = *HasDay && !HasPurchasedMap();
        HasStars = IsJourneyUpgradableVersionEnabled();
        Day = TotalIndexOf(NextDay()) + 1;
        Price = GetNextMapUnlockCost();
        Stars = GetTotalStarsCollected();
    }

    Task<> ScrollToCurrent(Scope&) {
        co_await NextFrame();  // the cards' places are known once the page has been laid out
        // On a landscape screen, a card just fits between the bars, whose middle lies above the page's.
        const Vec2 middle{0.5f, The<Interface>().IsLandscape() ? 0.564f : 0.5f};
        Scroller.SetScroll(Scroller.ScrollFor(Cards.Row(NextDay().MapIndex), middle));
    }

    void Play() { LoadNextJourneyMap(); }

    void Unlock() {
        // A second tap after the purchase ends here and costs nothing.
        if (HasPurchasedMap()) return;
        // The popup also appears when the coins suffice but the stars do not.
        if (!CanUnlockNextMap()) return ShowNewRestaurantPopup();
        CurrencyTransactionRequest request = CoinTransaction("JourneyMode");
        request.Details = "unlock_map";
        // The coins are taken before the restaurant is marked as bought, so a failed payment
        // leaves the progress as it was.
        if (!The<CurrenciesService>().TrySpendCurrency(GetNextMapUnlockCost(), MainCurrency(), request)) return;
        UnlockNextMap();
        CreateAppAudio("reward");
        // Turns the page from MustBuy to CanPlay and opens the restaurant's first node, without
        // scrolling.
        Refresh();
    }

    List<LevelSlot> Cards;
    Widget Scroller;
    Value<bool> HasDay, CanPlay, MustBuy, HasStars;
    Value<int> Day, Price, Stars;
};

// The button of the node that scripts call `name`: "Day1", "Day2" and so on.
Widget FindNode(Widget within, const std::string& name) {
    // A hidden widget ends the search of its whole branch, so a script can only tap what is shown.
    if (!within.IsShown()) return {};
    if (within.Name() == "ClickButton" && within.Text() == name) return within;
    for (int child = 0; child < within.ChildCount(); ++child) {
        // The search goes depth first and stops at the first match. An empty widget counts as
        // false, which lets the loop go on to the next child.
        if (const Widget found = FindNode(within.Child(child), name)) return found;
    }
    return {};
}

}  // namespace

void RegisterJourneyTab(Registry& registry) {
    registry.AddView<JourneyStarView>();
    // The same class serves a second layout, registered under a name of its own.
    registry.AddView<JourneyStarView>("JourneyNodeStar");
    registry.AddView<JourneyMapNodeView>("JourneyMapNodeView");
    registry.AddView<JourneyModeNodeGenerator>("JourneyModeNodeGenerator");
    registry.AddView<JourneyModeMapSingleLevelView>("JourneyModeMapSingleLevelView");
    registry.AddView<TabSwipeJourneyMode>("TabSwipeJourneyMode");

    constexpr int MostDays = 99;  // commands are registered before the content is read
    // Commands run from Day1 to Day99. For a number without a node, FindNode returns an empty
    // widget.
    for (int day = 1; day <= MostDays; ++day) {
        AddScrollAndTapCommand(registry, fmt::format("Day{}", day),
                               [](const View& top, const std::string& name) { return FindNode(top.Root(), name); });
    }
}
