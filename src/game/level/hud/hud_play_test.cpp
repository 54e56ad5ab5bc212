// What the player reads round a map, while finds, fingers and popups come in quick succession.
#include <gtest/gtest.h>

#include "app/config/config.h"
#include "app/config/config_catalog.h"
#include "app/systems/safe_area.h"
#include "engine/device/device.h"
#include "engine/input/input.h"
#include "engine/scene/camera.h"
#include "game/economy/inventory/inventory.h"
#include "game/level/flow/confetti.h"
#include "game/level/hud/bottom_bar.h"
#include "game/level/hud/flying_elements.h"
#include "game/level/hud/get_extra_item_with_rv_option_view.h"
#include "game/level/hud/hud_records.h"
#include "game/level/hud/item_card.h"
#include "game/level/hud/trovara_game_ui_view.h"
#include "game/level/navigation/home_records.h"
#include "game/map/camera/camera_records.h"
#include "game/map/camera/camera_service.h"
#include "game/map/map_queries.h"
#include "game/map/map_records.h"
#include "game/model/config/no_ads_config.h"
#include "game/model/products/boosters.h"
#include "game/model/products/consumable_data.h"
#include "services/ads/ad_service.h"
#include "testing/test_game.h"
#include "ui/effects/effect_view.h"
#include "ui/views/create_view.h"

namespace {

constexpr Vec2 Wide{1440, 900};

class Hud : public testing::Test {
protected:
    // Each test starts on a running map with the HUD open. An ASSERT cannot be used in a
    // constructor, so a start that fails is reported here and the test still runs on.
    Hud() {
        EXPECT_TRUE(game.RunUntil([] { return The<Interface>().FindToTap("Play"); }));
        Tap("Play");
        EXPECT_TRUE(game.RunUntil([] { return IsOpen() && Game().Has<MapPopulated>(); }));
        Wait(2);  // for the icons that fly in
    }

    // Runs whole frames until the time is reached, so the last one may go a little past it.
    void Wait(double seconds) {
        for (double t = 0; t < seconds; t += Engine::FrameSeconds) game.Runs.Frame();
    }
    // Press and release fall into separate frames, as with a real finger. The centre is converted
    // from the widget's own canvas to the screen. If the widget is missing, ASSERT leaves only
    // this helper, and the test goes on.
    void Tap(std::string_view widget) {
        const Widget found = The<Interface>().FindToTap(widget);
        ASSERT_TRUE(found) << widget;
        const Vec2 at = found.Owner()->OwnCanvas().ToScreen(found.Centre());
        The<Input>().Press(0, at);
        game.Runs.Frame();
        The<Input>().Release(0, at);
        game.Runs.Frame();
    }
    // Marks an item as clicked without touching the screen, so no widget or finger is involved.
    // The frame that follows lets the game take the find, so a second call with the same id gets
    // another item of the group.
    void Find(std::string_view id) {
        std::vector<GameEntity> items = ItemsToFindOnUnlockedAreas();
        std::erase_if(items, [&](GameEntity item) { return item.Get<ItemId>().Value != id; });
        ASSERT_FALSE(items.empty()) << id;
        items.front().Set<CollectableClicked>(true);
        game.Runs.Frame();
    }

    static bool IsOpen() { return bool(The<Interface>().FindToTap("Trovara GameUi/GoHome")); }
    // The order of the entities says nothing about the list, so the cards are sorted by their
    // place in it; back() is then the last card. Cards already marked as destroyed are left out.
    static std::vector<CollectableGroupProgressView*> Cards() {
        std::vector<CollectableGroupProgressView*> cards;
        for (const GameEntity entity : Game().Group(All<ItemId, ViewRecord>().None<Destroyed>())) {
            if (auto* card = ViewOf<CollectableGroupProgressView>(entity)) cards.push_back(card);
        }
        std::ranges::sort(cards, {}, [](const auto* card) { return card->Root().Index(); });
        return cards;
    }
    // As it lies there: "teddy-bear 1/2", complete ones without numbers.
    static std::string Read(const CollectableGroupProgressView& card) {
        const Widget counter = card.Root().Find("Counter");
        return card.ItemGroupID() +
               (counter.IsShown() ? " " + counter.Child(0).Text() + counter.Child(1).Text() : std::string());
    }
    static std::string Read(std::string_view id) {
        for (const CollectableGroupProgressView* card : Cards()) {
            if (card->ItemGroupID() == id) return Read(*card);
        }
        return "no card";
    }
    static std::string Bar() { return The<Interface>().FindById("NextAreaProgress").Text(); }

    // Members are built in this order and destroyed in reverse: the folder has to exist before the
    // game and outlive it.
    const TemporaryFolder folder;
    TestGame game{folder.Path};
};

TEST_F(Hud, FindsCountWhereTheyLand) {
    EXPECT_EQ(Read("old-key"), "old-key 0/2");
    Find("old-key");
    Wait(0.5);
    // The item is collected, but its icon is still flying, and neither the card nor the bar may
    // count it before it lands.
    EXPECT_EQ(Read("old-key") + ", " + Bar(), "old-key 0/2, 0/14");
    Wait(0.7);
    EXPECT_EQ(Read("old-key") + ", " + Bar(), "old-key 1/2, 1/14");

    // The second one completes it, and the card goes to the end of the list.
    const std::size_t cards = Cards().size();
    Find("old-key");
    // The icon lands within 1.2 seconds, the card then waits for 1 and glides for 0.35, so 3 are
    // enough.
    Wait(3);
    EXPECT_EQ(Cards().size(), cards);
    EXPECT_EQ(Read(*Cards().back()), "old-key");
}

// Nothing is lost or counted twice, whatever happens while finds are in the air.
TEST_F(Hud, QuickFindsAllLand) {
    // Each of these runs right after two new finds, while their icons are under way. The first
    // does nothing, for comparison.
    const std::function<void()> disturbances[] = {
        [] {},
        [this] {
            Tap("HideButton");
            Tap("BottomPanelShowButton");
        },
        [this] {
            game.Runs.SetPaused(true);
            game.Runs.SetPaused(false);
        },
        [this] {
            Tap("Modes");
            Wait(1);
            The<Input>().KeyDown("Escape");
            The<Input>().KeyUp("Escape");
            game.Runs.Frame();
        },
        [this] {
            game.Runs.Resize({1536, 2048});
            game.Runs.Frame();
        },
    };
    int found = 0;
    for (const auto& disturb : disturbances) {
        // The id is read anew each time, since a find changes what is left. Five disturbances with
        // two finds each make 10, so the bar must end at 10/14.
        for (int i = 0; i < 2; ++i, ++found) Find(ItemsToFindOnUnlockedAreas().back().Get<ItemId>().Value);
        disturb();
    }
    // Without finds in the air at this point the disturbances would have tested nothing.
    EXPECT_GT(FindsInTheAir(), 0);
    Wait(4);
    EXPECT_EQ(FindsInTheAir(), 0);
    EXPECT_EQ(Bar(), fmt::format("{}/14", found));
    for (const CollectableGroupProgressView* card : Cards()) {
        const std::string& id = card->ItemGroupID();
        const std::vector<GameEntity> items = ItemsOfGroup(id);
        const auto of = std::ssize(items), mine = std::ranges::count_if(items, &GameEntity::Has<Collected>);
        EXPECT_EQ(Read(*card), mine == of ? id : fmt::format("{} {}/{}", id, mine, of));
    }
}

// A tap tells beside the thing how much of its kind that makes, until the next touch; what a booster finds does not.
TEST_F(Hud, AFindSaysHowMuchOfItsKindItMakes) {
    // The progress popup is created at the start with no record to mark it, so it is looked up by
    // its asset name.
    const auto isPopup = [](GameEntity view) { return view.Get<Asset>().Value == "Trovara ProgressPopup"; };
    const std::vector<GameEntity> views = Game().Group(All<Asset, ViewRecord>()).Entities();
    const Widget bubble = ViewOf<UiView>(*std::ranges::find_if(views, isPopup))->Root().Find("Bubble");
    // A bubble that is still fading counts as not shown.
    const auto read = [&] { return bubble.Alpha() < 1 ? std::string() : bubble.Child(0).Child(1).Text(); };
    Find("old-key");
    EXPECT_EQ(read(), "");
    Wait(1);
    EXPECT_EQ(read(), "1/2");
    The<Input>().Press(0, {540, 1300});
    Wait(0.5);
    The<Input>().Release(0, {540, 1300});
    Wait(0.1);
    EXPECT_EQ(read(), "");
    // Collected without a click, in place of a booster's find.
    ItemsToFindOnUnlockedAreas().front().Set<Collected>(true);
    Wait(1);
    EXPECT_EQ(read(), "");
}

TEST_F(Hud, MoreOfAFindIsOfferedForAWhile) {
    const TrovaraGameUiView& hud = *ViewOf<TrovaraGameUiView>(Game().Holder<MainGameUi>());
    GetExtraItemWithRVOptionView& offer = *hud.Part<GetExtraItemWithRVOptionView>();
    const BoosterData& compass = *FindBooster(ConsumableType::Compass);
    const auto show = [&] {
        // Three times the item, for 2 seconds. The offer stays away for 3 seconds and slides for
        // 0.4, so after 3.5 it is in place with about 1.9 seconds left.
        offer.Offer({&compass, 3, 2, {"test", "extra_item"}, "extra_item", "Crown_slot"});
        Wait(3.5);
        EXPECT_TRUE(offer.Root().IsSeen());
    };
    show();
    Tap("Watch");
    Wait(2);
    EXPECT_FALSE(offer.Root().IsSeen());
    // A multiplier of 3 adds 2; the test never gave the first one.
    EXPECT_EQ(HeldAmount(ConsumableType::Compass), 2);

    for (const Vec2 screen : {Engine::ScriptedScreen, Wide}) {
        game.Runs.Resize(screen);
        show();
        const GameEntity popup = CreateGamePopup("HomeConfirmPopup");
        // Longer than the whole countdown, so an offer that kept counting behind the popup would
        // be gone.
        Wait(4);
        popup.Set<Destroyed>(true);
        Wait(0.5);
        EXPECT_TRUE(offer.Root().IsSeen()) << "the countdown stands still behind a popup";
        Wait(2.5);
        EXPECT_FALSE(offer.Root().IsSeen());
        EXPECT_EQ(HeldAmount(ConsumableType::Compass), 2);
    }
}

TEST_F(Hud, NoButtonLiesUnderANotch) {
    The<Device>().NotchTop = 130;
    The<Device>().NotchBottom = 95;
    for (const Vec2 screen : {Vec2{1080, 2400}, Wide}) {
        const auto isClear = [&](std::string_view name) {
            // Screen heights count from the bottom here: on 2400 the centre has to lie between 95
            // and 2270, on 900 between 95 and 770. Only the centre is tested, not the button's
            // edges.
            const float y = MainHud()->OwnCanvas().ToScreen(The<Interface>().FindToTap(name).Centre()).Y;
            return y > 95 && y < screen.Y - 130;
        };
        game.Runs.Resize(screen);
        UpdateSafeArea();
        Wait(1);
        for (const char* name : {"HomeButton", "MagnifyingGlassButton", "HideButton"})
            EXPECT_TRUE(isClear(name)) << name << " at " << screen.X;
        Tap("HideButton");
        Wait(1);
        EXPECT_TRUE(isClear("BottomPanelShowButton")) << screen.X;
        Tap("BottomPanelShowButton");
    }
}

// The cards fill a panel beside the map there, which stays visible under popups.
TEST_F(Hud, OnALandscapeScreenFindsAndCardsStayInSight) {
    game.Runs.Resize(Wide);
    Wait(2);
    const Canvas& canvas = MainHud()->OwnCanvas();
    const Widget panel = MainHud()->BottomBarView()->Tray();
    const Widget flights = canvas.Find("FlyingElementsSpawnerView")->Root();
    const auto flying = [&] {
        std::vector<Vec2> places;
        for (int i = 0; i < flights.ChildCount(); ++i) {
            const Widget icon = flights.Child(i);
            if (icon.IsSeen() && icon.Alpha() > 0) places.push_back(icon.Centre());
        }
        return places;
    };
    const auto heightOf = [](GameEntity item) { return item.Get<Position3>().Value.Y; };
    std::vector<GameEntity> items = ItemsToFindOnUnlockedAreas();
    // Of the items not above the visible part of the map the highest is taken, so its icon starts
    // as near as possible to the upper edge, where it could most easily leave the canvas.
    std::erase_if(items, [&](GameEntity item) { return heightOf(item) > SeenByPlayer().Max.Y; });
    std::ranges::max(items, {}, heightOf).Set<CollectableClicked>(true);
    Find("bell");
    Find("bell");  // its card goes to the end
    std::size_t seen = 0;
    for (int frame = 0; frame < 180; ++frame) {
        game.Runs.Frame();
        for (const Vec2 icon : flying()) EXPECT_TRUE(Rect({}, canvas.Size()).Contains(icon)) << frame;
        seen += flying().size();
        for (const CollectableGroupProgressView* card : Cards()) {
            // A card may glide to another place, but not stick out over the right edge of the
            // panel.
            EXPECT_LT(card->Root().Bounds().Max.X, panel.Bounds().Max.X) << Read(*card) << " in frame " << frame;
        }
    }
    // One icon seen in 30 frames adds 30 to the sum. Without a minimum the test would also pass if
    // nothing flew.
    EXPECT_GT(seen, 60);

    Find("mushroom");
    Wait(0.6);
    // One icon must be in the air before the popup opens, or the empty list below would prove
    // nothing.
    EXPECT_EQ(flying().size(), 1);
    CreateGamePopup("HomeConfirmPopup");
    Wait(0.1);
    EXPECT_TRUE(flying().empty()) << "it would fly over the popup";
}

TEST_F(Hud, MakesRoomForPopups) {
    Find("old-key");
    const GameEntity popup = CreateGamePopup("HomeConfirmPopup");
    Wait(2);
    EXPECT_FALSE(IsOpen());
    popup.Set<Destroyed>(true);
    Wait(1);
    EXPECT_TRUE(IsOpen());
    // The popup opened right after the find, and the find still has to be counted once.
    EXPECT_EQ(Read("old-key"), "old-key 1/2");

    // A map that is left takes its finds along.
    Find("old-key");
    Tap("GoHome");
    ASSERT_TRUE(game.RunUntil([] { return !Game().Has<MapDataRecord>(); }));
    game.Runs.Frame();
    EXPECT_EQ(FindsInTheAir(), 0);
    EXPECT_TRUE(Cards().empty());
    EXPECT_FALSE(IsOpen());
}

TEST_F(Hud, TheConfettiOfACompleteCardStaysBelowPopups) {
    // Through gives a running count over the layers, so the difference leaves what is drawn over
    // the interface.
    const auto overInterface = [] {
        const VisibleSprites& seen = MapCamera().Sprites();
        return seen.Through(SortingLayer::AboveUi) - seen.Through(SortingLayer::Ui);
    };
    Find("old-key");
    Find("old-key");
    Wait(0.8);
    EXPECT_GT(overInterface(), 0u);
    CreateGamePopup("HomeConfirmPopup");
    Wait(0.1);
    EXPECT_EQ(overInterface(), 0u);
    BurstConfetti({540, 960});
    Wait(0.1);
    EXPECT_EQ(overInterface(), 0u) << "it comes from the map, though a popup is open";
    BurstConfetti({540, 960}).Set<EffectOfPopup>(true);
    Wait(0.1);
    EXPECT_GT(overInterface(), 0u);
}

TEST_F(Hud, ThePanelMakesRoomForTheMap) {
    GameContext& state = Game();
    // The flag and the factor must agree once a slide is over: false with 0, true with 1.
    const auto isOpen = [&] {
        return std::pair(state.Has<BottomPanelActive>(), state.Get<BottomPanelOpenFactor>().Value);
    };
    const float height = state.Get<BottomPanelHeight>().Value;
    EXPECT_GT(height, 250);
    Tap("HideButton");
    EXPECT_FALSE(The<Interface>().FindToTap("HideButton"));  // one slide, however often it is tapped
    Wait(0.5);
    EXPECT_EQ(isOpen(), std::pair(false, 0.0f));
    Tap("BottomPanelShowButton");
    Wait(0.5);
    EXPECT_EQ(isOpen(), std::pair(true, 1.0f));

    // A new map opens it, even while it slides.
    Tap("HideButton");
    // Active and immediate: the panel must be open after one frame, although the slide from the
    // tap has only just begun.
    state.Replace(RequestChangeBottomPanelActivation{true, true, -height});
    game.Runs.Frame();
    EXPECT_EQ(isOpen(), std::pair(true, 1.0f));
    // Time for the interrupted slide to show up again, if it were still running.
    Wait(1);
    EXPECT_EQ(isOpen(), std::pair(true, 1.0f));
}

TEST_F(Hud, TheOfferToPlayWithoutAdsGoesWhenItIsTaken) {
    NoAdsConfig config = Config<NoAdsConfig>();
    config.NoAdsGameplay = true;
    The<ConfigCatalog>().Replace(std::move(config));
    // Both directions are tried on a running HUD, as the offer has to come back too.
    for (const bool isTaken : {true, false, true}) {
        SetAdsDisabledPermanently(isTaken);
        Wait(0.1);
        EXPECT_EQ(bool(The<Interface>().FindToTap("Trovara GameUi/BuyNoAds")), !isTaken);
    }
}

}  // namespace
