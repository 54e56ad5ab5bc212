// Tutorials, played over a real map.
#include <gtest/gtest.h>

#include <span>

#include "app/config/config.h"
#include "engine/input/input.h"
#include "game/boosters/activation/booster_queries.h"
#include "game/boosters/activation/booster_records.h"
#include "game/level/navigation/home_records.h"
#include "game/level/tutorial/tutorial_records.h"
#include "game/level/tutorial/tutorial_service.h"
#include "game/map/camera/camera_service.h"
#include "game/map/map_queries.h"
#include "game/map/map_records.h"
#include "game/map/map_service.h"
#include "game/model/config/trovara_config.h"
#include "game/model/config/tutorial_config.h"
#include "game/model/products/consumable_data.h"
#include "game/model/progression/progression_service.h"
#include "game/model/progression/world_progress.h"
#include "game/model/worlds/map_user_data.h"
#include "game/model/worlds/world_data.h"
#include "testing/test_game.h"
#include "ui/loading/async_loading.h"
#include "ui/modals/modal_service.h"
#include "ui/views/ui_view.h"

namespace {

const TutorialData& Intro() { return *Config<TutorialConfig>().IntroTutorial; }
const MapData& FirstMap() { return *ClassicMap(*FindWorld("park")); }

// The context is checked first, because this is also polled while the game is still starting.
bool IsReady() { return Maybe<GameContext>() && Game().Has<MapPopulated>(); }
bool IsTeaching() { return Game().Has<ActiveTutorial>(); }

// Marks the item as clicked without any input, so it works wherever the camera is. There must be
// an item left to find.
void FindOne(TestGame&) { ItemsToFindOnUnlockedAreas().front().Set<CollectableClicked>(true); }
void Drag(TestGame&) { PlaceCamera(SeenByPlayer().Centre() - Vec2{0, 3}); }
void Zoom(TestGame&) { SetZoom(CurrentZoom() * 0.7f); }
// Finds items one per frame until a second area is unlocked, then marks the unlocked areas as
// discovered. It expects to begin with exactly one unlocked area; with two the loop would not run.
void GoToNextArea(TestGame& game) {
    while (Game().Group(UnlockedAreaMatcher).Count() == 1) {
        FindOne(game);
        game.Runs.Frame();
    }
    for (const GameEntity area : Game().Group(UnlockedAreaMatcher)) area.Set<AreaDiscovered>(true);
}

// Probes a single point, 0.55 of the way along each axis of the screen, so just off its centre.
bool IsMapCovered() { return The<Interface>().Covers(Engine::ScriptedScreen * 0.55f); }

// Meant to be called on each frame of a wait: it presses whatever go-on button is there, and does
// nothing when there is none.
void PressMainButton() {
    const Widget button = The<Interface>().FindGoOnButton();
    // Acts on one frame in 30, which leaves the interface time to respond between presses.
    if (!button || The<Clock>().Frame() % 30 != 0) return;
    // Input is given in screen coordinates, while the centre of the button is in those of its
    // canvas.
    const Vec2 at = button.Owner()->OwnCanvas().ToScreen(button.Centre());
    The<Input>().Press(0, at);
    The<Input>().Release(0, at);
}

// Pairs the last part of a text key with the deed that completes the lesson.
struct Lesson {
    const char* Text;
    void (*Deed)(TestGame&);
};
// Kept in the order in which the intro shows them. Tests take the first three or four and use
// index 3 for Zoom, so a new order breaks them. NewArea needs no deed, hence the empty function.
const Lesson Lessons[] = {
    {"Tap", FindOne}, {"Card", FindOne},     {"Drag", Drag},
    {"Zoom", Zoom},   {"Bar", GoToNextArea}, {"NewArea", [](TestGame&) {}},
};

// "Tap" is matched as the full key Trovara.Tutorial.Tap. The camera must be free as well, since
// some deeds move or zoom it.
bool WaitsIn(TestGame& game, const Lesson& lesson) {
    return game.RunUntil([&] {
        const TutorialShown* shown = Game().Find<TutorialShown>();
        return shown && shown->Text == fmt::format("Trovara.Tutorial.{}", lesson.Text) && !IsCameraLocked();
    });
}

TEST(Tutorial, EachLessonWaitsForItsDeed) {
    const TemporaryFolder folder;
    TestGame game(folder.Path);
    ASSERT_TRUE(game.RunUntilPlaying());
    StartTutorial(Intro());
    for (const Lesson& lesson : Lessons) {
        ASSERT_TRUE(WaitsIn(game, lesson)) << lesson.Text;
        lesson.Deed(game);
    }
    EXPECT_TRUE(game.RunUntil([] { return !IsTeaching(); }));
}

TEST(Tutorial, WhoHasAMouseIsToldOfItsWheel) {
    const TemporaryFolder folder;
    TestGame game(folder.Path);
    ASSERT_TRUE(game.RunUntilPlaying());
    // Hovering makes a mouse known without a press, and comes before the tutorial so that the zoom
    // lesson can take it into account.
    The<Input>().Hover({});
    StartTutorial(Intro());
    // Does the deeds of Tap, Card and Drag, which brings the intro to Zoom, the lesson with the
    // wheel.
    for (const Lesson& lesson : std::span(Lessons).first(3)) {
        ASSERT_TRUE(WaitsIn(game, lesson)) << lesson.Text;
        lesson.Deed(game);
    }
    EXPECT_TRUE(WaitsIn(game, Lessons[3]));
    EXPECT_EQ(Game().Get<TutorialShown>().Hand, TutorialHand::TurnsWheel);
}

TEST(Tutorial, ATapWhereTheHandPointsFindsTheItem) {
    const TemporaryFolder folder;
    TestGame game(folder.Path);
    ASSERT_TRUE(game.RunUntilPlaying());
    // The saved mark does not stop the intro from being started below, because
    // TutorialSystem::Start does not read it.
    saved::TutorialDone["Intro"].Set(true);
    // Clears away open popups and waits for a free camera, so that the later tap lands on the map
    // and not on a modal.
    ASSERT_TRUE(game.RunUntil([] {
        PressMainButton();
        return !The<ModalService>().HasAnyModalUi() && !IsCameraLocked();
    }));
    StartTutorial(Intro());
    ASSERT_TRUE(WaitsIn(game, Lessons[0]));
    // The hand is read after these frames, so their number decides which of its positions is
    // tested.
    for (int frame = 0; frame < 27; ++frame) game.Runs.Frame();

    UiView& screen = *ViewOf<UiView>(Game().Holder<TutorialShown>());
    const Vec2 fingertip = screen.OwnCanvas().ToScreen(screen.Root().Find("Hand").Centre());
    The<Input>().Press(0, fingertip);
    // Puts the press and the release in different frames, as with a real finger.
    game.Runs.Frame();
    The<Input>().Release(0, fingertip);
    // The item is found by input alone here, so a count of 1 shows that the hand pointed at it.
    EXPECT_TRUE(game.RunUntil([] { return FoundCount() == 1; }));
}

TEST(Tutorial, CanBeLeftInEachLesson) {
    // EndsMap tells whether this way out also leaves the map: going home does, the back key ends
    // only the tutorial.
    struct Way {
        const char* Name;
        void (*Leave)();
        bool EndsMap;
    };
    const Way ways[] = {
        {"home", [] { Game().Create(HomeRequest{}); }, true},
        {"back key",
         [] {
             The<Input>().KeyDown("Escape");
             The<Input>().KeyUp("Escape");
         },
         false},
    };
    const TemporaryFolder folder;
    TestGame game(folder.Path);
    ASSERT_TRUE(game.RunUntilPlaying());
    for (const Way& way : ways) {
        // Two ways and four lessons make eight rounds. The round for Zoom does the deeds of Tap,
        // Card and Drag, then leaves while Zoom is shown.
        for (const Lesson& last : std::span(Lessons).first(4)) {
            SCOPED_TRACE(fmt::format("{}: {}", last.Text, way.Name));
            // Needed after a round that went home. After the back key the same map goes on, with
            // the items found so far.
            if (!IsPlayingMap()) RequestMap(FirstMap(), "test", "progression");
            ASSERT_TRUE(game.RunUntil([] { return IsReady() && !The<AppContext>().Has<AsyncLoading>(); }));
            StartTutorial(Intro());
            for (const Lesson& lesson : Lessons) {
                ASSERT_TRUE(WaitsIn(game, lesson)) << lesson.Text;
                // Compared by address, so both loops must walk the same array. It stops before the
                // deed, while the lesson is still waiting.
                if (&lesson == &last) break;
                lesson.Deed(game);
            }
            game.Runs.Frame();  // until it is seen
            way.Leave();
            // For home this asks for no map being played (false != true), for the back key for one
            // that still is (true != false).
            EXPECT_TRUE(game.RunUntil([&] { return !IsTeaching() && IsPlayingMap() != way.EndsMap; }));
            game.Runs.Frame();
            EXPECT_FALSE(Game().Has<TutorialShown>());
            // Waited for rather than checked at once, as the camera may be released later than the
            // text disappears.
            EXPECT_TRUE(game.RunUntil([] { return !IsCameraLocked(); }));
        }
    }
    // Every round was left early, yet the mark is there, because it is saved at the start.
    EXPECT_TRUE(saved::TutorialDone["Intro"].Get());
}

TEST(Tutorial, StepsThatActThemselves) {
    const TemporaryFolder folder;
    TestGame game(folder.Path);
    ASSERT_TRUE(game.RunUntil([] { return IsReady() && !IsCameraLocked(); }));
    saved::TutorialDone["Intro"].Set(true);
    ASSERT_TRUE(game.RunUntil([] {
        PressMainButton();
        return !The<ModalService>().HasAnyModalUi();
    }));
    const BoosterData& booster = *Config<TrovaraConfig>().AllBoosters->Consumables.front();
    const GameEntity last = ItemsToFindOnUnlockedAreas().back();
    // Each step here runs without a lesson text. The item id and the index together pick the item
    // to focus, as items of one group share an id. The data is a local, and the test waits below
    // until the tutorial has ended.
    const TutorialData acting{.Id = "Acting",
                              .Steps = {{.Action = TutorialAction::CollectNearestItem},
                                        {.Action = TutorialAction::AnimateItemsList, .Seconds = 0.1f},
                                        {.Action = TutorialAction::MoveCameraTowardsNearestItem, .Seconds = 0.1f},
                                        {.Action = TutorialAction::FocusItem,
                                         .Target = last.Get<ItemId>().Value,
                                         .Index = last.Get<CollectableIndex>().Value},
                                        {.Action = TutorialAction::InputBlocker},
                                        {.Action = TutorialAction::ActivateBooster, .Booster = {"", &booster}},
                                        {.Action = TutorialAction::WaitBoosterEnd, .Booster = {"", &booster}},
                                        {.Action = TutorialAction::Arrow},
                                        {.Action = TutorialAction::WaitArrowClick}}};
    StartTutorial(acting);
    const BoosterData* asked = nullptr;
    // Looks on every frame and keeps the booster it saw, so the result does not depend on how long
    // the request exists.
    ASSERT_TRUE(game.RunUntil([&] {
        for (const GameEntity request : Game().Group(All<UseBoosterRequest>())) {
            asked = request.Get<UseBoosterRequest>().Booster;
        }
        return asked != nullptr;
    }));
    EXPECT_EQ(asked, &booster);
    // The booster step comes after the collecting and the camera steps, so their results can be
    // checked now: one item found, and the focused one within half the width and half the height
    // of the view from its centre.
    EXPECT_EQ(FoundCount(), 1);
    const Vec2 away = last.Get<Position3>().Value.XY() - SeenByPlayer().Centre();
    EXPECT_LT(std::abs(away.X), SeenByPlayer().Width() / 2);
    EXPECT_LT(std::abs(away.Y), SeenByPlayer().Height() / 2);

    // The booster is started directly, so that WaitBoosterEnd has something to wait for.
    StartBooster(booster);
    for (int frame = 0; frame < 5; ++frame) game.Runs.Frame();
    // The blocker from the earlier step still covers the map, and the arrow is not offered before
    // the booster has ended.
    EXPECT_TRUE(IsMapCovered());
    EXPECT_EQ(Game().Get<TutorialShown>().Offer, TutorialOffer::None);
    // Lets the waiting step finish, so that the arrow steps can follow.
    EndActiveBooster();

    // The arrow step waits for a click, which the repeated presses supply.
    EXPECT_TRUE(game.RunUntil([] {
        PressMainButton();
        return !IsTeaching();
    }));
    game.Runs.Frame();
    EXPECT_FALSE(IsMapCovered());
}

// What it holds ends with it, and at most one step that ends at once is done in a frame.
TEST(Tutorial, HoldsNothingWhenItEnds) {
    const TemporaryFolder folder;
    TestGame game(folder.Path);
    ASSERT_TRUE(game.RunUntil([] { return IsReady() && !IsCameraLocked(); }));
    // No step here waits for the player, so only the pause of a frame between steps spreads them
    // out.
    const TutorialData quick{.Id = "Quick",
                             .Steps = {{.Action = TutorialAction::CameraLock},
                                       {.Action = TutorialAction::InputBlocker},
                                       {.Action = TutorialAction::HideUi}}};
    StartTutorial(quick);
    // Both requests are made before a frame runs. The first is played, and the check in the loop
    // shows that the intro does not take over in any frame.
    StartTutorial(Intro());  // one at a time
    std::string frames;
    for (int frame = 0; frame < 5; ++frame) {
        game.Runs.Frame();
        const TutorialShown* shown = Game().Find<TutorialShown>();
        frames +=
            fmt::format("{}{} ", IsCameraLocked() ? "locked" : "free", shown && shown->BlocksInput ? "+blocked" : "");
        EXPECT_FALSE(IsTutorialActive(Intro()));
    }
    // Frame by frame: the camera is locked, then input is blocked, then the interface is hidden
    // with both still held. In the fourth frame the steps have run out and everything is released,
    // and the fifth stays free.
    EXPECT_EQ(frames, "locked locked+blocked locked+blocked free free ");
    EXPECT_TRUE(saved::TutorialDone["Quick"].Get());
}

}  // namespace
