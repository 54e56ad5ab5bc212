// The HUD, the rewards and the tutorial under rules and settings that the authored modes do not use.
#include <gtest/gtest.h>

#include <deque>

#include "app/assets/assets.h"
#include "app/config/config.h"
#include "app/config/config_catalog.h"
#include "base/core/log.h"
#include "engine/input/input.h"
#include "game/economy/coins/coins_service.h"
#include "game/economy/inventory/inventory.h"
#include "game/economy/rewards/reward_kinds.h"
#include "game/level/hud/flying_elements.h"
#include "game/level/hud/hud_records.h"
#include "game/level/hud/item_card.h"
#include "game/level/hud/trovara_game_ui_view.h"
#include "game/level/tutorial/tutorial_records.h"
#include "game/level/tutorial/tutorial_service.h"
#include "game/map/camera/camera_records.h"
#include "game/map/camera/camera_service.h"
#include "game/map/map_queries.h"
#include "game/map/map_records.h"
#include "game/map/map_service.h"
#include "game/model/items/collectables_config.h"
#include "game/model/modes/game_mode_data.h"
#include "game/model/products/consumable_data.h"
#include "game/model/progression/progression_service.h"
#include "game/model/progression/unlocks_config.h"
#include "game/model/progression/world_progress.h"
#include "game/model/worlds/map_user_data.h"
#include "game/model/worlds/world_data.h"
#include "testing/test_game.h"
#include "ui/modals/modal_service.h"

namespace {

// Edits a copy of the current config and puts it in place of the old one, so fields that `change`
// does not touch keep their values.
template <class T, class F>
void Configure(F change) {
    T config = Config<T>();
    change(config);
    The<ConfigCatalog>().Replace(std::move(config));
}

// Runs the game frame by frame on a temporary folder. Play loads a map with a changed copy of its
// rules, FindOne and Tap stand in for the player, and Wait gives animations and delayed effects
// the time to finish. Log lines of level Error and above collect in `errors`, so a test can demand
// none, or exactly the one it provokes.
class ModeRules : public testing::Test {
protected:
    // Marks the intro as done so that its tutorial does not interfere with the steps of a test.
    // ANewPlayerSeesTheIconsFlyIn needs that tutorial and therefore does not call this.
    void WaitForFirstMap() {
        ASSERT_TRUE(game.RunUntilPlaying());
        saved::TutorialDone["Intro"].Set(true);
    }

    // Loads the park with some rules of the classic mode changed.
    void Play(const std::function<void(GameModeData&)>& change = [](GameModeData&) {}) {
        WaitForFirstMap();
        const MapData& map = *ClassicMap(*FindWorld("park"));
        // The map gets a pointer to these rules, so the copy has to outlive it. A deque leaves
        // earlier elements where they are when a second Play adds one; a vector could move them.
        GameModeData& rules = modes.emplace_back(*map.GameMode);
        change(rules);
        Game().Create(LoadMapRequest{.MapData = &map, .Options = {.GameModeOverride = &rules}});
        // Comparing addresses tells this copy from the rules of an earlier Play, whose
        // MapPopulated could otherwise end the wait too soon.
        ASSERT_TRUE(game.RunUntil([&] { return &ModeOf(map) == &rules && Game().Has<MapPopulated>(); }));
        Wait(3);  // for the loading screen, the camera and the icons that fly in
    }

    // Counts game time in whole frames and rounds up: if a frame took 0.02 seconds, Wait(0.05)
    // would run three.
    void Wait(double seconds) {
        for (double t = 0; t < seconds; t += Engine::FrameSeconds) game.Runs.Frame();
    }
    void Tap(Widget widget) {
        ASSERT_TRUE(widget);
        // The centre is in canvas units, but input expects screen coordinates. Press and release
        // get a frame each, so that the game sees the finger go down before it goes up.
        const Vec2 at = widget.Owner()->OwnCanvas().ToScreen(widget.Centre());
        The<Input>().Press(0, at);
        game.Runs.Frame();
        The<Input>().Release(0, at);
        game.Runs.Frame();
    }
    // Returns the id of the item.
    std::string FindOne() {
        // At least one item must be left on the unlocked areas, since front() needs a non-empty
        // list. The click is set as a record, without a tap on the map, and the frame after it
        // lets the systems react.
        const GameEntity item = ItemsToFindOnUnlockedAreas().front();
        item.Set<CollectableClicked>(true);
        game.Runs.Frame();
        return item.Get<ItemId>().Value;
    }

    // Entities whose view is of another type are skipped. The group's order says nothing about the
    // tray, so the cards are sorted by the index of their root widget, and tests can pick them by
    // place.
    static std::vector<CollectableGroupProgressView*> Cards() {
        std::vector<CollectableGroupProgressView*> cards;
        for (const GameEntity entity : Game().Group(All<ItemId, ViewRecord>().None<Destroyed>())) {
            if (auto* card = ViewOf<CollectableGroupProgressView>(entity)) cards.push_back(card);
        }
        std::ranges::sort(cards, {}, [](const auto* card) { return card->Root().Index(); });
        return cards;
    }
    static std::string Progress() { return The<Interface>().FindById("NextAreaProgress").Text(); }

    std::deque<GameModeData> modes;
    std::vector<std::string> errors;
    // The order of these members matters. They are built from top to bottom and destroyed in
    // reverse, so `errors` and the watch exist before the game starts and until it has ended, and
    // the rules and the folder outlive the game too.
    const LogWatch watch{[this](const LogLine& line) {
        if (line.Level >= LogLevel::Error) errors.emplace_back(line.Text);
    }};
    const TemporaryFolder folder;
    TestGame game{folder.Path};
};

TEST_F(ModeRules, ARewardLineThatFailsLeavesTheOthersPaid) {
    GameModeRewardData reward;
    Play([&](GameModeData& mode) {
        reward = *mode.Reward;
        // The line that fails has a name but no data. It goes to the front, so that the original
        // reward and the darts behind it are paid only if the failure does not stop the rest.
        reward.Rewards.insert(reward.Rewards.begin(), {.RewardData = {"Lost"}, .Amount = 1});
        reward.Rewards.push_back({.RewardData = {"Darts", Assets<BoosterRewardData>().Find("Darts")}, .Amount = 2});
        mode.Reward = {"test", &reward};
        // FindOne takes items from unlocked areas only, so no area may hold items back while the
        // loop below runs.
        mode.HasAreaUnlockRequirements = false;
    });
    while (ItemsLeftToFind() > 0) FindOne();
    EXPECT_EQ(MainCurrencyBalance(), 200) << "the starting coins and the reward";
    EXPECT_EQ(HeldAmount(ConsumableType::Darts), 2);
    EXPECT_TRUE(game.RunUntil([] { return The<Interface>().FindToTap("GameModeRewardPopup/OpenChest"); }));
    EXPECT_EQ(errors.size(), 1);
}

// The first round uses the mode's own HUD, the second returns to the default one. The text must
// not count a find until its icon has landed: the first round expects "0/14" and then "1/14", the
// second "1/14" and then "2/14", so the earlier find also has to survive the new load.
TEST_F(ModeRules, OnlyTheMainHudFollowsTheMap) {
    int found = 0;
    for (const bool hasOwnHud : {true, false}) {
        SCOPED_TRACE(hasOwnHud ? "the mode's own HUD" : "the default HUD again");
        Play([&](GameModeData& mode) {
            mode.UseCustomGameUi = hasOwnHud;
            mode.CustomGameUiRef = {"Trovara GameUi"};
        });
        // Both records are on one entity exactly when the default HUD is in use.
        EXPECT_EQ(Game().Holder<MainGameUi>() != Game().Holder<DefaultGameUi>(), hasOwnHud);
        EXPECT_EQ(Cards().size(), ItemGroups(true).size());
        FindOne();
        Wait(0.5);
        EXPECT_EQ(FindsInTheAir(), 1);
        EXPECT_EQ(Progress(), fmt::format("{}/14", found));
        Wait(1);
        EXPECT_EQ(Progress(), fmt::format("{}/14", ++found));

        Tap(The<Interface>().FindToTap("HideButton"));
        Wait(0.5);
        EXPECT_EQ(Game().Get<BottomPanelOpenFactor>().Value, 0);
    }
    EXPECT_EQ(errors, std::vector<std::string>{});
}

TEST_F(ModeRules, EnoughFindsSaveThatTheOtherModesAreAccessible) {
    Play();
    Configure<UnlocksConfig>([](UnlocksConfig& config) {
        config.EarlierUnlockModesEnabled = true;
        config.EarlierUnlockModesItemsCollectedRequirement = 3;
    });
    // One find is below the requirement of 3; the four that follow bring the total to 5.
    FindOne();
    EXPECT_FALSE(saved::AdditionalModesAccessible["park"].Get());
    for (int find = 0; find < 4; ++find) FindOne();
    EXPECT_TRUE(saved::AdditionalModesAccessible["park"].Get());
}

TEST_F(ModeRules, APickupIsACollectableButIsNotShuffled) {
    Play();
    const auto before = Game().Group(CollectablesMatcher).Count();
    // This entity carries nothing but Collectable. The respawn has to pass over it, and the check
    // of `errors` would show a complaint about it.
    Game().Create(Collectable{});
    EXPECT_EQ(Game().Group(CollectablesMatcher).Count(), before + 1);
    Game().Create(MapRespawnRequest{});
    Wait(2);
    EXPECT_EQ(errors, std::vector<std::string>{});
}

TEST_F(ModeRules, ATutorialDarkensTheScreenUnlessItsTargetIsMissing) {
    Play();
    const TutorialData tutorial{.Id = "Dark",
                                .Steps = {{.Action = TutorialAction::Tint, .Tint = 0.5f},
                                          {.Action = TutorialAction::Delay, .Seconds = 1},
                                          {.Action = TutorialAction::Highlight, .Target = "Nowhere", .Tint = 0.5f},
                                          {.Action = TutorialAction::Delay, .Seconds = 5}}};
    StartTutorial(tutorial);
    // At 0.8 seconds the first delay is still running, so the tint must be complete. After one
    // more second the highlight has failed to find its target and the veil must be clear again,
    // while the last delay keeps the tutorial open.
    Wait(0.8);
    const Widget veil = ViewOf<UiView>(Game().Holder<TutorialShown>())->Root().Find("Veil");
    EXPECT_FLOAT_EQ(veil.Alpha(), 0.5f);
    Wait(1);
    EXPECT_NEAR(veil.Alpha(), 0, 1e-5);
    EXPECT_EQ(errors, std::vector<std::string>{"Can't find UiElementId Nowhere"});
    Game().Remove<ActiveTutorial>();
    Wait(0.1);
}

TEST_F(ModeRules, ATutorialHidesOnlyWhatTheStepNames) {
    struct Case {
        bool HideArrow, HideText, HideMasks;
    };
    Play();
    // The first two steps bring up the veil, the bubble and the hand, and each case then hides one
    // of them. Comparing with the negated flag checks both that the named part is gone and that
    // the other two remain.
    for (const Case& c : {Case{true, false, false}, {false, true, false}, {false, false, true}}) {
        const TutorialData tutorial{
            .Id = "Hiding",
            .Steps = {{.Action = TutorialAction::Highlight, .Target = "NextAreaProgress", .Tint = 0.5f},
                      {.Action = TutorialAction::Text, .Text = "Trovara.Tutorial.Bar", .Hand = TutorialHand::Taps},
                      {.Action = TutorialAction::HideUi,
                       .HideArrow = c.HideArrow,
                       .HideText = c.HideText,
                       .HideMasks = c.HideMasks},
                      {.Action = TutorialAction::Delay, .Seconds = 5}}};
        StartTutorial(tutorial);
        Wait(1);
        const Widget screen = ViewOf<UiView>(Game().Holder<TutorialShown>())->Root();
        EXPECT_EQ(screen.Find("Hand").IsSeen(), !c.HideArrow);
        EXPECT_EQ(screen.Find("Bubble").IsSeen(), !c.HideText);
        EXPECT_EQ(screen.Find("Veil").Alpha() > 0.1f, !c.HideMasks);
        // Ends this tutorial during its last delay, so that the next case starts from a screen
        // without one.
        Game().Remove<ActiveTutorial>();
        Wait(0.1);
    }
}

TEST_F(ModeRules, ACardIsASilhouetteUntilOneOfItsItemsIsFound) {
    std::vector<std::string> flights;
    Subscriptions listeners;
    // The first map is up before the listener is added, which keeps flights during its start out
    // of the list.
    WaitForFirstMap();
    listeners.On<Added<FlyingElementInfoRecord>>(
        Game(), [&](const FlyingElementInfoRecord& flight) { flights.push_back(flight.Value.Material); });
    Play([](GameModeData& mode) { mode.UiItemsMaterial = "Silhouette"; });
    const std::string found = FindOne();
    Wait(2);
    for (const CollectableGroupProgressView* card : Cards()) {
        // Comparing the two conditions checks both directions: the card of the found item must
        // have this tint, and no other card may have it.
        EXPECT_EQ(card->GroupImage().Tint() == Color{}, card->ItemGroupID() == found) << card->ItemGroupID();
    }
    EXPECT_EQ(std::ranges::count(flights, "Silhouette"), 5);
    EXPECT_EQ(flights.back(), "");
}

TEST_F(ModeRules, ATappedCardScrollsToTheMiddleWithoutATooltip) {
    Play([](GameModeData& mode) { mode.ShowItemsTooltip = false; });
    // Cards are in tray order, so this is the fifth one. The tap must bring its centre to within 2
    // units of the middle.
    const Widget card = Cards().at(4)->Root();
    Tap(card);
    Wait(0.5);
    EXPECT_NEAR(card.Centre().X, 540, 2);
}

TEST_F(ModeRules, ANewPlayerSeesTheIconsFlyIn) {
    ASSERT_TRUE(game.RunUntilPlaying());
    Wait(3);
    Tap(The<Interface>().FindToTap("Play"));

    // The tutorial scrolls to the card of its first item, but only after they have landed.
    int landings = 0;
    Subscriptions listeners;
    listeners.On<Added<FlyingAnimationComplete>>(Game(), [&](GameEntity flight) {
        // Adds 1 if the target is right of the canvas's left edge at the moment of landing. After
        // the scroll the first card lies left of that edge, as the last check shows, so a scroll
        // that came too early would lower the count.
        landings += flight.Get<FlyingElementInfoRecord>().Value.Target.Centre().X > 0;
    });
    Wait(3);
    EXPECT_EQ(landings, 5);
    EXPECT_LT(Cards().front()->Root().Centre().X, 0);
}

TEST_F(ModeRules, OnlyANumberedFindSoundRises) {
    Play();
    // The second find with each clip is the one whose sound could rise. "find-1" has a number to
    // count up from and "reward" has none; neither may cause an error.
    for (const std::string clip : {"find-1", "reward"}) {
        Configure<CollectablesConfig>([&](CollectablesConfig& config) { config.CollectedElementAudioClip = {clip}; });
        FindOne();
        FindOne();
    }
    EXPECT_EQ(errors, std::vector<std::string>{});
}

TEST_F(ModeRules, TheCameraCanLiftTheMapAboveTheTrayAndTheSafeArea) {
    Play();
    for (const float inset : {0.0f, 90.0f}) {
        The<Interface>().Resize(Engine::ScriptedScreen, {.Bottom = inset});
        Wait(0.2);
        SetZoom(3);
        // Asks for a place far below, so that the camera stops at its limit. There the lower edge
        // of what the player sees must meet that of the move area, with and without the inset.
        PlaceCamera({0, -1000});
        EXPECT_NEAR(SeenByPlayer().Min.Y, Game().Get<MoveAreaBounds>().Value.Min.Y, 1e-3) << inset;
    }
}

}  // namespace
