// The boosters as a player meets and uses them.
#include "base/core/enums.h"
#include "base/files/files.h"
#include "engine/script/script_player.h"
#include "game/boosters/activation/booster_queries.h"
#include "game/boosters/activation/booster_records.h"
#include "game/boosters/activation/booster_triggers.h"
#include "game/boosters/compass/compass_service.h"
#include "game/economy/inventory/inventory.h"
#include "game/level/tutorial/tutorial_records.h"
#include "game/map/level_timer_records.h"
#include "game/map/placement/map_objects.h"
#include "game/model/events/event_data.h"
#include "game/model/products/boosters.h"
#include "game/model/products/consumable_data.h"
#include "testing/map_test.h"
#include "testing/play_script.h"
#include "testing/test_ads.h"
#include "ui/modals/modal_service.h"

namespace {

// Starts a new player's map and dismisses the first tutorial.
const std::string Start = "go-on\nwait 3\nkey Escape\n";

}  // namespace

// The remote values shorten the way: two finds unlock the compass and it runs for 5 seconds. The
// unlocking and the claim give one compass each, so the lesson and one more tap empty the button.
// The bought one is in the inventory at once, but the button counts it only after it has flown
// there.
TEST(Boosters, ANewPlayerEarnsTheCompassLearnsItRunsOutAndBuysOne) {
    const TemporaryFolder folder;
    WriteFile(folder.Path / "remote.json",
              R"({"Trovara_CompassUnlockCollectCount": "2", "Trovara_CompassDuration": "5"})");
    // The settings screen stays open for 6 seconds, longer than the compass runs, yet 4 seconds
    // are left: its clock stands still meanwhile. The next 6 seconds are played and end it.
    EXPECT_TRUE(PlayScript(Start + R"(
tap item any
wait 2
expect boosters.buttons.Compass.shown false
tap item any
wait-for CompassUnlockedPopup
key Escape
wait-for "CompassTutorial View"
load-map harbour  # leaves the tutorial, which comes again with the first use
wait 3
expect boosters.buttons.Compass.count 1
tap CompassButton
tap CompassUnlockedPopup/ClaimButton
tap TutorialButton
wait 0.5
expect boosters.active Compass
expect boosters.buttons.Compass.state running
expect boosters.buttons.MagnifyingGlass.state blocked
open "Trovara SettingsScreen"
wait 6
expect boosters.secondsLeft 4
key Escape
wait 6
expect boosters.active ""
tap CompassButton
wait 6
expect boosters.buttons.Compass.state empty
tap CompassButton
tap CurrencyPurchaseButtonView
wait-for StorePurchaseSuccessPopup
wait 2
expect player.consumables.Compass 1
key Escape
wait 0.4
expect boosters.buttons.Compass.count 0  # it is still flying
wait 2
expect boosters.buttons.Compass.count 1
expect player.coins 10
quit)",
                           folder.Path));
    // A second run in the same folder finds what the first one saved, so the unlocking must have
    // survived the restart.
    EXPECT_TRUE(PlayScript("go-on\nexpect boosters.unlocked.Compass true", folder.Path));
}

// The first lantern is over after the 32 seconds; the second is lit just before the lesson could
// open, and the lesson must wait until it has gone out. The player holds two compasses, one given
// and one claimed. Both are spent in the duel without a lesson, so back in the harbour the empty
// button opens the offer instead.
TEST(Boosters, TheCompassTutorialWaitsForAQuietMapAndACompass) {
    const TemporaryFolder folder;
    WriteFile(folder.Path / "remote.json", R"({"Trovara_CompassDuration": "1"})");
    EXPECT_TRUE(PlayScript(Start + R"(
give Compass 1
give Lantern 2
tap LanternButton
wait 32
tap CompassButton
tap CompassUnlockedPopup/ClaimButton  # which gives one to try
tap LanternButton  # before the tutorial covers it
wait-for "CompassTutorial View"
expect boosters.active ""
open-map duel-1
wait 3
tap CompassButton  # the rivals would not wait for a tutorial
wait 0.5
expect boosters.active Compass
wait 2
tap CompassButton
wait 2
expect boosters.buttons.Compass.state empty
load-map harbour
wait 3
tap CompassButton
wait-for BoosterCurrencyOfferPopupView
)",
                           folder.Path));
}

// Claiming adds the one that the tutorial spends. For the darts that is 1 given + 1 rewarded + 1
// claimed - 1 thrown = 2, and for the lantern 1 + 1 - 1 = 1.
TEST(Boosters, WhoeverGetsDartsOrALanternCanUseThemAndTheirTutorialsAreFree) {
    const TemporaryFolder folder;
    EXPECT_TRUE(PlayScript(Start + R"(
give Darts 1
wait 0.1
expect boosters.buttons.Darts.shown true
reward Darts 1
reward Lantern 1
# Its bar lacks both buttons, so both wait for another map.
load-map snow SkelvarFest
wait 5
expect views.open.0 "Trovara GameUi"
load-map harbour
tap DartsUnlockedPopup/ClaimButton
tap SpotButton
wait 5.5
expect map.found 3
expect player.consumables.Darts 2
tap LanternUnlockedPopup/ClaimButton
tap SpotButton
wait 2
expect boosters.active Lantern
expect player.consumables.Lantern 1
quit)",
                           folder.Path));
    // The same folder again: the lesson is not repeated, so the button throws at once. Three more
    // finds make 6, and one of the two darts is left.
    EXPECT_TRUE(PlayScript(R"(
load-map harbour
wait 3
expect boosters.unlocked.Lantern true
tap DartsButton
wait 5.5
expect map.found 6
expect boosters.buttons.Darts.count 1
expect boosters.cameraLocked false)",
                           folder.Path));
}

TEST(Boosters, TheirTutorialsPointAtTheirButtonsAlsoAboveABanner) {
    const TemporaryFolder folder;
    EnableAllAds(folder.Path, R"("Trovara_CompassUnlockCollectCount": "1")");
    TestGame game(folder.Path);
    // The script itself only waits; the commands are started one by one through Start, so that the
    // test can measure between them.
    ScriptPlayer script(game.Runs, ParseScript("wait 100000", "tutorials"), folder.Path);
    AddAllCommands(script);
    // Runs the lines, waits until the tutorial's own button can be tapped, and compares its centre
    // with that of the booster's button. The compass lesson names its button differently from the
    // other two.
    const auto pointsAt = [&](std::string_view target, std::initializer_list<std::string_view> lines) {
        for (const std::string_view line : lines) EXPECT_TRUE(game.RunUntil(script.Start(line))) << line;
        Widget touched;
        EXPECT_TRUE(game.RunUntil([&] {
            touched = The<Interface>().FindToTap(target.ends_with("Compass") ? "TutorialButton" : "SpotButton");
            return touched.Exists();
        })) << target;
        game.Runs.Frame();
        EXPECT_LT(Distance(touched.Centre(), The<Interface>().FindById(target).Centre()), 1) << target;
    };
    pointsAt("UI_Target_Booster_Compass",
             {"go-on", "wait 3", "key Escape", "tap item any", "tap CompassUnlockedPopup/ClaimButton"});
    // From here on each list begins by tapping the previous lesson away, so the three calls depend
    // on their order.
    pointsAt("UI_Target_Booster_Darts",
             {"tap TutorialButton", "reward Darts 1", "load-map harbour", "tap DartsUnlockedPopup/ClaimButton"});
    pointsAt("UI_Target_Booster_Lantern",
             {"tap SpotButton", "wait 6", "reward Lantern 1", "load-map park", "tap LanternUnlockedPopup/ClaimButton"});
    for (const char* line : {"tap SpotButton", "wait 1.5"}) EXPECT_TRUE(game.RunUntil(script.Start(line)));
    const View& lesson = *ViewOf<UiView>(Game().Holder<TutorialShown>());
    const Widget lamp = lesson.OwnCanvas().Find("Lantern")->Root().Find("Lamp");
    // The smallest Y of the bubble must exceed the lamp's centre, so the bubble lies wholly on one
    // side of it.
    EXPECT_GT(lesson["Bubble"].Bounds().Min.Y, lamp.Centre().Y) << "the text covers the lamp";
}

TEST(Boosters, ATimedOneGoesOnAfterAKillOnItsMapOnly) {
    const TemporaryFolder folder;
    // An assertion, because the second script means nothing without the state that this one leaves
    // at the kill.
    ASSERT_TRUE(PlayAndKill(Start + R"(
cheat Trovara "Collect all"
wait 3
go-on
load-map harbour
give Compass 2
wait 4
go-on
tap CompassButton
wait 10)",
                            folder.Path));
    // The station must not take over the harbour's compass, and using one there must not replace
    // what was saved for the harbour. The 47 seconds left, the 10 before the kill and the 3 after
    // the return make one minute. Going home is a regular exit, which ends the booster, so nothing
    // resumes the second time.
    EXPECT_TRUE(PlayScript(R"(
load-map station
wait 3
expect boosters.active ""
give Compass 1
tap CompassButton
wait 1
load-map harbour
wait 3
expect boosters.active Compass
expect boosters.secondsLeft 47
expect boosters.targets.0 telescope
go-home
load-map harbour
wait 3
expect boosters.active ""
expect player.consumables.Compass 1)",
                           folder.Path));
}

TEST(Boosters, ADoubleClickUsesOneMagnifierAndStartsTheClockThatWaitsForATap) {
    const TemporaryFolder folder;
    // The wait of 4 seconds is longer than the 3 on the clock, so a timer still at 3 proves that
    // it stands. Only the taps on the magnifying glass set it going, and then it runs out.
    EXPECT_TRUE(PlayScript(Start + R"(
open-map park-time
go-on
load-map park
open-map park-time  # the clock waits, now that the mode is known
wait 3
cheat Trovara "Reduce timer to three seconds"
wait 4
expect map.timer 3
tap MagnifyingGlassButton
tap MagnifyingGlassButton
wait-for TimeModeTimeoutPopup
expect player.consumables.MagnifyingGlass 2)",
                           folder.Path));
}

TEST(Boosters, AnEmptyButtonOffersAVideoAfterAWhileWithoutAFind) {
    const TemporaryFolder folder;
    EnableVideos(folder.Path,
                 R"("Shop_IdleSecondsUntilShowRvOnBoosterButton": "4", "Shop_SecondsUntilHideRvOnBoosterButton": "3")");
    // The video comes after 4 seconds without a find and would go 3 seconds later. Both looks at
    // it, 2 + 3 = 5 seconds after the find and 5.5 after the map is loaded, fall between 4 and 7.
    // A video that fails to show must leave the button empty and give nothing.
    EXPECT_TRUE(PlayScript(Start + R"(
cheat Boosters "Reset all boosters"
tap item any
wait 2
expect boosters.buttons.MagnifyingGlass.state empty
wait 3
expect boosters.buttons.MagnifyingGlass.state video
ad-network rewarded fails-to-show
tap MagnifyingGlassButton
tap NoAdsPopup/Close
expect boosters.buttons.MagnifyingGlass.state empty
ad-network rewarded fill
load-map harbour
wait 5.5
expect boosters.buttons.MagnifyingGlass.state video
tap MagnifyingGlassButton
wait-for StorePurchaseSuccessPopup
expect player.consumables.MagnifyingGlass 1)",
                           folder.Path));
}

class BoosterTest : public MapTest {
protected:
    void PlayWithoutTutorial() {
        Play([](GameModeData& mode) { mode.HasTutorial = false; });
    }
    // Sets the amount to exactly 1 instead of adding, so afterwards 0 means that the booster was
    // spent and 1 that it was not.
    void Use(ConsumableType type) {
        SetConsumableAmount(type, 1, "test");
        Game().Create(UseBoosterRequest{FindBooster(type)});
        Frames(2);
    }
    // Entities marked Destroyed can still carry the mark, so they are left out.
    template <class Mark>
    static std::vector<GameEntity> Marked() {
        return Game().Group(All<Mark>().template None<Destroyed>()).Entities();
    }
};

// Each case uses a booster, interrupts it early and then looks for traces: a running booster, a
// locked camera, an open popup, marked items, changed zoom limits or finds. The cases follow each
// other in one game, so what one leaves behind can also trip the next.
TEST_F(BoosterTest, AnInterruptedBoosterLeavesNothingBehind) {
    PlayWithoutTutorial();
    GameContext& state = Game();
    // Read before any lantern is lit, as the lantern narrows the limits.
    const ZoomLimits usual = CurrentZoomLimits();
    struct Case {
        const char* Name;
        ConsumableType Booster;
        std::function<void()> Interrupt;
    };
    const auto restart = [&] { state.Create(MapRespawnRequest{}); };
    // Starts the lantern directly, past the request and the inventory. It ends the lantern itself,
    // because the common checks below expect no booster at all.
    const auto replaceByLantern = [&] {
        StartBooster(*FindBooster(ConsumableType::Lantern));
        Frames(5);
        EXPECT_TRUE(Marked<DartTarget>().empty() && Marked<CompassTarget>().empty());
        EndActiveBooster();
    };
    const Case cases[] = {
        {"darts, time runs out", ConsumableType::Darts, [&] { state.Set<Timeout>(true); }},
        {"darts, restart", ConsumableType::Darts, restart},
        {"compass, restart", ConsumableType::Compass, restart},
        {"lantern, restart before its limits are set", ConsumableType::Lantern, restart},
        {"lantern, another map", ConsumableType::Lantern, [&] { PlayWithoutTutorial(); }},
        {"darts, the lantern takes their place", ConsumableType::Darts, replaceByLantern},
        {"compass, the lantern takes its place", ConsumableType::Compass, replaceByLantern},
    };
    for (const Case& c : cases) {
        SCOPED_TRACE(c.Name);
        SetZoom(usual.Nearest);
        Use(c.Booster);
        Frames(10);
        // Without a running booster the interruption would prove nothing.
        ASSERT_TRUE(state.Has<ActiveBooster>());
        c.Interrupt();
        // Long enough for a dart still in flight to land, which the count of finds below would
        // reveal.
        Frames(120);
        EXPECT_FALSE(state.Has<ActiveBooster>() || IsCameraLocked() || The<ModalService>().HasAnyModalUi());
        EXPECT_TRUE(Marked<DartTarget>().empty() && Marked<CompassTarget>().empty() && Marked<Outline>().empty());
        EXPECT_EQ(CurrentZoomLimits(), usual);
        EXPECT_EQ(FoundCount(), 0);
    }
}

TEST_F(BoosterTest, SystemsThatStandBeforeTheBoostersHearOfTheEnd) {
    PlayWithoutTutorial();
    Use(ConsumableType::Darts);
    int ends = 0;
    // It is executed by hand ahead of each frame and so stands before the boosters. It can learn
    // of the end only in a later frame than the one in which it happens, and must then report it
    // once, not on each of the three turns.
    OnBoosterEnd early(ConsumableType::Darts, [&ends] { ++ends; });
    Game().Set<Timeout>(true);
    for (int frame = 0; frame < 3; ++frame) {
        early.Execute();
        Frames(1);
    }
    EXPECT_EQ(ends, 1);
}

TEST_F(BoosterTest, OneThatIsBoundToAnEventIsNotTaughtOutsideOfIt) {
    // Static, because the booster's data keeps a pointer to it beyond this function.
    static const TimeLimitedEventData event;
    PlayWithoutTutorial();
    const_cast<BoosterData&>(*FindBooster(ConsumableType::Darts)).AvailableDuringEventData = {"event", &event};
    SetConsumableAmount(ConsumableType::Darts, 1, "test");
    // The map is played anew, so that it starts with the darts already held and bound to the
    // event. The 150 frames then give a tutorial time to open.
    PlayWithoutTutorial();
    Frames(150);
    EXPECT_FALSE(The<ModalService>().HasAnyModalUi()) << "the tutorial would point at a button that is not there";
}

TEST_F(BoosterTest, NothingIsSpentWithoutATarget) {
    PlayWithoutTutorial();
    // With every item ignored by hints, no booster finds a target.
    for (const GameEntity item : ItemsToFindOnUnlockedAreas()) item.Set<IgnoredByHints>(true);
    for (const ConsumableType type :
         {ConsumableType::Compass, ConsumableType::Darts, ConsumableType::MagnifyingGlass}) {
        // CanBeUsed holds back only the magnifying glass. The compass and the darts pass it, so
        // for them the 1 has to be restored after it was taken.
        Use(type);
        EXPECT_EQ(HeldAmount(type), 1) << NameOf(type);
        EXPECT_FALSE(Game().Has<ActiveBooster>()) << NameOf(type);
    }
    // With the map complete and no side hunt running, Use returns before it looks at the
    // inventory.
    Game().Set<MapComplete>(true);
    Use(ConsumableType::Lantern);
    EXPECT_EQ(HeldAmount(ConsumableType::Lantern), 1) << "everything is found, but the map is still seen";
    SetConsumableAmount(ConsumableType::Lantern, 0, "test");
    // The request is created by hand, because the helper would put a lantern back into the
    // inventory and the offer would never be tried.
    Game().Create(UseBoosterRequest{FindBooster(ConsumableType::Lantern)});
    Frames(2);
    EXPECT_FALSE(The<ModalService>().HasAnyModalUi()) << "an offer would cover the celebration";
}

TEST_F(BoosterTest, EachHintShowsAnotherItemAndThePreferredOneFirst) {
    PlayWithoutTutorial();
    // The last item of the list, so that merely taking the first one would fail the test.
    const GameEntity preferred = ItemsToFindOnUnlockedAreas().back();
    preferred.Set<HighPriorityHintTarget>(true);
    Use(ConsumableType::MagnifyingGlass);
    EXPECT_EQ(Marked<CollectableHintCircle>(), std::vector{preferred});
    Frames(70);
    Use(ConsumableType::MagnifyingGlass);
    // The first circle is still there, so two circles mean that the second hint chose another
    // item.
    EXPECT_EQ(Marked<CollectableHintCircle>().size(), 2u);
    EXPECT_EQ(Game().Get<HintUsageMetadata>().UsedInTotal, 2);
    Frames(2);
    EXPECT_EQ(Game().Get<MapTotalHints>().Value, 2);
}

TEST_F(BoosterTest, OnALandscapeScreenAHintStandsInTheMiddleOfTheVisibleMap) {
    PlayWithoutTutorial();
    Resize({1440, 900});
    Frames(60);
    Use(ConsumableType::MagnifyingGlass);
    Frames(70);
    // The part that the player sees need not be centred on the screen, so the target is compared
    // with the centre of that part.
    EXPECT_NEAR(Marked<HintTarget>().at(0).Get<Position3>().Value.X, SeenByPlayer().Centre().X, 0.1);
}

TEST_F(BoosterTest, AHintShowsTheOtherHalfOfTheSelectedPair) {
    Play([](GameModeData& mode) {
        mode.HasTutorial = false;
        mode.HasPairGameplay = true;
    });
    const std::vector<GameEntity> items = ItemsToFindOnUnlockedAreas();
    // Only a group of exactly two has a single other half, which makes the expected item certain.
    const auto hasPartner = [](GameEntity item) { return ItemsOfGroup(item.Get<ItemId>().Value).size() == 2; };
    const auto half = std::ranges::find_if(items, hasPartner);
    ASSERT_NE(half, items.end());
    half->Set<CollectableClicked>(true);
    Frames(2);
    Use(ConsumableType::MagnifyingGlass);
    const std::vector<GameEntity> shown = Marked<HintTarget>();
    ASSERT_EQ(shown.size(), 1u);
    // Another entity with the same item id: the partner, not the selected half itself.
    EXPECT_NE(shown.front(), *half);
    EXPECT_EQ(shown.front().Get<ItemId>().Value, half->Get<ItemId>().Value);
}

TEST_F(BoosterTest, DartsFindPairsThoughPickupsAreNearerAndTheAppIsLeft) {
    Play([](GameModeData& mode) {
        mode.HasTutorial = false;
        mode.HasPairGameplay = true;
    });
    // Three pickups lie exactly where the camera looks, nearer than any item could be, in the area
    // of an item that can be found. The darts must pass them over.
    for (int i = 0; i < 3; ++i) {
        const Vec3 place = MapCamera().Owner().WorldPosition();
        CreateBaseCollectableEntity(place, place.XY()).Add(ItemsToFindOnUnlockedAreas().front().Get<AreaId>());
    }
    Use(ConsumableType::Darts);
    Frames(30);
    game.Runs.Leave(60);
    Frames(600);
    // Three darts, each finding both halves of a pair: 3 * 2 = 6.
    EXPECT_EQ(FoundCount(), 6);
}

TEST_F(BoosterTest, TheCompassMovesOnAfterAFindAndWhenThePlayerPansAway) {
    PlayWithoutTutorial();
    Use(ConsumableType::Compass);
    const GameEntity first = Marked<CompassTarget>().at(0);
    first.Set<CollectableClicked>(true);
    Frames(3);
    ASSERT_EQ(Marked<CompassTarget>().size(), 1u);
    const GameEntity second = Marked<CompassTarget>()[0];
    EXPECT_NE(second, first);

    const Vec2 left = second.Get<Position3>().Value.XY();
    SetZoom(CurrentZoomLimits().Nearest);
    // Sends the camera to the side opposite the target. For a target at (3, -2) it is sent towards
    // (-100, 100).
    PlaceCamera(Vec2{left.X > 0 ? -100.0f : 100.0f, left.Y > 0 ? -100.0f : 100.0f});
    Frames(30);
    // Strictly nearer than the old target, which only another item can be.
    EXPECT_LT(Distance(Marked<CompassTarget>().at(0).Get<Position3>().Value.XY(), GetCompassWorldPos()),
              Distance(left, GetCompassWorldPos()));
}

TEST_F(BoosterTest, TheLanternLightsWhatItCoversAndHoldsTheZoom) {
    PlayWithoutTutorial();
    const GameEntity item = ItemsToFindOnUnlockedAreas().front();
    const ZoomLimits usual = CurrentZoomLimits();
    Use(ConsumableType::Lantern);
    const ZoomLimits narrowed = CurrentZoomLimits();
    EXPECT_EQ(narrowed, (ZoomLimits{3.6f, 5.65f}));
    Frames(120);
    // Lit a second time while it burns, it must start again at 30 seconds and must not narrow the
    // already narrowed limits further.
    StartBooster(*FindBooster(ConsumableType::Lantern));
    Frames(2);
    EXPECT_EQ(BoosterSecondsLeft(), 30) << "it is lit anew while it burns";
    EXPECT_EQ(CurrentZoomLimits(), narrowed);
    UpdateMoveAreaBounds();  // as when an area opens
    EXPECT_EQ(CurrentZoomLimits(), narrowed);

    const Vec2 place = item.Get<Position3>().Value.XY();
    SetZoom(narrowed.Nearest);
    PlaceCamera(place);
    Frames(65);
    EXPECT_TRUE(item.Has<Outline>());
    // Moves 8 units away across the middle line's direction, so an item at Y 5 is viewed from -3
    // and one at -5 from 3. The outline outlasts the first 60 frames in the dark and is gone after
    // 240 more.
    PlaceCamera(place + Vec2{0, place.Y > 0 ? -8.0f : 8.0f});
    Frames(60);
    EXPECT_TRUE(item.Has<Outline>());
    Frames(240);
    EXPECT_FALSE(item.Has<Outline>());

    Resize({1440, 900});
    Frames(120);
    EXPECT_FALSE(Marked<Outline>().empty());
    for (const GameEntity lit : Marked<Outline>()) {
        // The light keeps its size on a wide screen: an item further than 3 units from the point
        // looked at must stay unlit.
        EXPECT_LT(Distance(lit.Get<Position3>().Value.XY(), LookedAt()), 3) << "the light fills a wide screen";
    }
    // The usual limits were read at this screen size, so it is restored before they are compared.
    Resize(Engine::ScriptedScreen);
    EndActiveBooster();
    Frames(2);
    EXPECT_EQ(CurrentZoomLimits(), usual);
}
