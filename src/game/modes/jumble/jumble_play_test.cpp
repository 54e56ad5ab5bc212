/*
 * Plays the jumble mode in a running test game and checks the rules that show only in play, from
 * the packing of the board to the best score kept after a restart. Tests on JumbleRun begin with a
 * step in progress; they change records or tap items, run frames and read the result from the
 * records. Tests on the plain Jumble fixture give text scripts to Play instead, one session for
 * each call, so what must outlast a session is checked in a later call.
 */
#include <gtest/gtest.h>

#include "app/config/config.h"
#include "base/math/random.h"
#include "engine/canvas/interface.h"
#include "game/map/camera/camera_service.h"
#include "game/map/level_timer_records.h"
#include "game/map/map_records.h"
#include "game/map/map_service.h"
#include "game/map/timer/level_timer.h"
#include "game/model/config/trovara_config.h"
#include "game/model/items/item_data.h"
#include "game/model/items/items.h"
#include "game/model/modes/game_mode_data.h"
#include "game/model/progression/game_mode_rules.h"
#include "game/model/worlds/map_user_data.h"
#include "game/model/worlds/world_data.h"
#include "game/modes/jumble/jumble_service.h"
#include "game/modes/jumble/level_generator_jumble.h"
#include "testing/play_script.h"
#include "testing/test_game.h"
#include "ui/views/create_view.h"
#include "ui/views/ui_view.h"

using namespace JumbleService;

namespace {

class Jumble : public PlayerTest {};

// A run whose first step is in progress.
class JumbleRun : public Jumble {
protected:
    void SetUp() override {
        ASSERT_TRUE(game.RunUntilPlaying());
        // Must come before the map is requested: a new player meets a tutorial popup on the way
        // into the run, and SkipToSearch clears away only the stage and step popups.
        SetTutorialComplete(*Settings().JumbleMode);
        RequestMap(*JumbleMap(), "test", "test");
        ASSERT_TRUE(SkipToSearch());
    }

    // Play waits while a stage or step popup exists, so they are destroyed each time the condition
    // is asked and not just once. False means that no search began.
    bool SkipToSearch() {
        return game.RunUntil([] {
            for (const GameEntity popup : Game().Group(Any<JumbleUIStageCompleted, JumbleUIStepCompleted>()))
                popup.Set<Destroyed>(true);
            return IsSearching();
        });
    }

    // The place is filled again, and not with the same thing.
    static void CheckRefill(const Rect& place, const ItemData& found) {
        std::vector<const ItemData*> refill;
        for (const GameEntity item : Game().Group(UncollectedItemsMatcher)) {
            // An overlap is enough, because the gap may be filled by several smaller items or by
            // one that lies partly beyond it.
            if (place.Overlaps(BoundsOnBoard(item))) refill.push_back(item.Get<ItemDataRecord>().Value);
        }
        EXPECT_FALSE(refill.empty()) << found.Id << " leaves a hole";
        // Compares addresses, which works because items of one kind share one ItemData.
        EXPECT_EQ(std::ranges::count(refill, &found), 0) << found.Id << " comes back at once";
    }

    // Returns false if the board has no such item.
    bool Tap(bool isRequired) {
        for (const GameEntity item : Game().Group(UncollectedJumbleItemsMatcher).Entities()) {
            if (IsRequiredItem(item) != isRequired) continue;
            // Both are read before the frame runs, since the tap may move the item or take it
            // away.
            const ItemData* found = item.Get<ItemDataRecord>().Value;
            const Rect place = BoundsOnBoard(item);
            item.Set<CollectableClicked>(true);
            game.Runs.Frame();
            if (isRequired) CheckRefill(place, *found);
            return true;
        }
        return false;
    }

    // The folder comes from the base fixture, so it exists before the game is built on it and
    // outlives the game.
    TestGame game{folder.Path};
};

testing::AssertionResult LieApartOnBoard(const std::vector<Rect>& pictures) {
    // The board lies around the origin. The margin of 0.01 keeps a picture that touches the edge
    // from failing through rounding.
    const Rect board = Rect::Around({}, BoardSize()).Grown(0.01f);
    for (std::size_t i = 0; i < pictures.size(); ++i) {
        // Joining a picture to the board leaves the board unchanged only if the picture lies
        // within it.
        if (board.Joined(pictures[i]) != board) return testing::AssertionFailure() << i << " leaves the board";
        // Looking only at earlier pictures compares each pair once.
        for (std::size_t j = 0; j < i; ++j) {
            if (pictures[i].Overlaps(pictures[j])) return testing::AssertionFailure() << i << " overlaps " << j;
        }
    }
    return testing::AssertionSuccess();
}

}  // namespace

TEST_F(JumbleRun, TheBoardsOfAHundredSeedsAreFullAndWithoutOverlap) {
    const std::vector<const ItemData*> items = AllItems(*JumbleMap()->ItemsRef);
    for (int seed = 0; seed < 100; ++seed) {
        The<RandomServices>().Game = RandomService(seed);
        // BoardSize returns this record while there is one, so seeds 50 to 99 are packed and
        // measured with the sides swapped.
        if (seed == 50) Game().Replace(JumbleBoardSize{{BoardSize().Y, BoardSize().X}});  // as on a landscape screen
        std::vector<Rect> pictures;
        float covered = 0;
        for (const CollectableItemInfo& placed : LevelGeneratorJumble().PackBoard(items)) {
            const Rect bounds = JumbleItemBounds(*FindItemDataById(placed.Id), placed.Position.XY(), placed.Scale);
            ASSERT_GE(std::min(bounds.Width(), bounds.Height()), 0.7f) << placed.Id << " is too small for a finger";
            covered += bounds.Width() * bounds.Height();
            pictures.push_back(bounds);
        }
        ASSERT_TRUE(LieApartOnBoard(pictures)) << "seed " << seed;
        EXPECT_GE(pictures.size(), 65u) << "seed " << seed;
        // The areas can simply be added up because the check above has ruled out overlaps.
        EXPECT_GE(covered / (BoardSize().X * BoardSize().Y), 2 / 3.0f) << "seed " << seed;
    }
}

TEST_F(JumbleRun, TheBoardFitsTheScreenAgainWhenItHasTurned) {
    const auto onScreen = [&](Vec2 size) {
        game.Runs.Resize(size);
        // The new size needs some frames to reach the camera before the view is measured.
        for (int i = 0; i < 3; ++i) game.Runs.Frame();
        return SeenByPlayer();
    };
    const Rect upright = SeenByPlayer();
    const Rect landscape = onScreen({1920, 1080});
    // Each orientation is seen twice, so a turn that did not bring back the earlier view exactly
    // would show here.
    EXPECT_EQ(onScreen({1080, 1920}), upright);
    EXPECT_EQ(onScreen({1920, 1080}), landscape);

    RequestMap(*JumbleMap(), "test", "test");
    // The old run is still searching when the map is requested. Without first waiting for that to
    // end, SkipToSearch would succeed at once and the old board would be measured.
    ASSERT_TRUE(game.RunUntil([] { return !IsSearching(); }) && SkipToSearch());
    EXPECT_GT(BoardSize().X, BoardSize().Y) << "the next run's board lies on its side";
}

TEST_F(JumbleRun, AFindInTheFrameInWhichTheTimeRunsOutWinsItsSecond) {
    const auto seconds = [] { return Game().Get<LevelTimer>().Value; };
    PauseLevelTimer(false);  // as the popup that counts the stage in does
    const float before = seconds();
    // The timer moves in whole seconds. Waiting for a change lines up the frames counted below
    // with the start of a second.
    ASSERT_TRUE(game.RunUntil([&] { return seconds() != before; }));
    Game().Replace(LevelTimer{1});
    // These 59 frames and the one inside Tap make 60, so the find falls in the very frame that
    // ends the last second.
    for (int frame = 0; frame < 59; ++frame) game.Runs.Frame();
    ASSERT_TRUE(Tap(true));
    EXPECT_FALSE(Game().Has<Timeout>());
    EXPECT_EQ(seconds(), 1);
}

TEST_F(JumbleRun, ANewRecordIsShownWhenTheTimeHasRunOut) {
    PauseLevelTimer(false);
    ASSERT_TRUE(Tap(true));
    Game().Replace(LevelTimer{1});
    ASSERT_TRUE(
        game.RunUntil([] { return The<Interface>().OpenViews().front()->TemplateName() == "JumbleTimeOutPopup"; }));
    EXPECT_EQ(The<Interface>().OpenViews().front()->Find("HighestScoreText").Text(), "Highest Score: 10");
    const int needed = Settings().JumbleStarRewardScores.front();
    // A threshold counts as reached at its exact score, so one point less must still give no star.
    EXPECT_EQ(GetJumbleStarsBasedOnScore(needed - 1), 0);
    EXPECT_EQ(GetJumbleStarsBasedOnScore(needed), 1);
}

TEST_F(JumbleRun, ACardBetweenStagesDoesNotCoverThePopupThatAsksWhetherToLeave) {
    const auto open = [&](GameEntity made) {
        EXPECT_TRUE(game.RunUntil([&] { return ViewOf<UiView>(made) != nullptr; }));
        return ViewOf<UiView>(made)->Root();
    };
    // The question is opened before the cards, so it would end up beneath them if the order of
    // opening decided. A lower index means further back.
    const Widget question = open(CreateGamePopup("HomeConfirmPopup"));
    using namespace JumbleKeyedAssetsCatalog;
    for (const char* card : {JumbleStageStartPopupRef, JumbleNextStepPopupRef, JumbleStageCompletePopupRef}) {
        EXPECT_LT(open(CreateView(card, OnCanvas{CanvasType::Game})).Index(), question.Index()) << card;
    }
}

TEST_F(JumbleRun, FifteenStagesCanBeMetAndLeaveNothingBehind) {
    std::vector<int> stepsLeft;
    // One pass plays one step, not one stage, so a stage with two steps takes two passes.
    while (*TryGetCurrentStageIndex() < 15) {
        const int stage = *TryGetCurrentStageIndex();
        if (stage == 4 || stage == 5) stepsLeft.push_back(TryGetCurrentStageStep()->LeftStepsToCompleteStage);
        EXPECT_EQ(TryGetCurrentStageStep()->StepRequirements.size(), stage < 2 ? 1u : 2u);
        const int score = CurrentScore();
        ASSERT_TRUE(Tap(false));
        ASSERT_EQ(CurrentScore(), score);
        while (IsSearching()) ASSERT_TRUE(Tap(true)) << "stage " << stage << " asks for more than the board has";

        // The count has already dropped for the finished step. A single step goes from 1 to 0 and
        // ends its stage; of two steps the first goes from 2 to 1 and does not, while the second
        // goes from 0 to -1 and does.
        const bool endsStage = TryGetCurrentStageStep()->LeftStepsToCompleteStage <= 0;
        // Within this loop the board is reshuffled after stages 3, 6, 9 and 12; stage 0 divides by
        // three as well and has to be excluded.
        EXPECT_EQ(GetJumbleState() == JumbleStateType::BoardReshuffle, endsStage && stage > 0 && stage % 3 == 0);
        std::vector<Rect> pictures;
        for (const GameEntity item : Game().Group(UncollectedItemsMatcher)) pictures.push_back(BoundsOnBoard(item));
        ASSERT_TRUE(LieApartOnBoard(pictures)) << "after the refills of stage " << stage;
        // Starting from 1 leaves room below the timer's upper limit, so the bonus can be read off
        // in full.
        Game().Replace(LevelTimer{1});
        ASSERT_TRUE(SkipToSearch());
        const int won = endsStage ? GetSecondsToAddOnStageComplete(stage) : 0;
        EXPECT_EQ(Game().Get<LevelTimer>().Value, static_cast<float>(1 + won)) << "stage " << stage;
    }
    EXPECT_EQ(stepsLeft, (std::vector{1, 2, 0}));
    EXPECT_TRUE(game.RunUntil([] { return Game().Group(All<Collected>()).IsEmpty(); }));
    EXPECT_FALSE(Game().Has<MapComplete>());
}

TEST_F(JumbleRun, AReshuffleEndsWithItsMap) {
    Game().Replace(JumbleGameState{JumbleStateType::BoardReshuffle});
    game.Runs.Frame();
    RequestMap(*Config<TrovaraConfig>().Worlds.front()->Maps.front(), "test", "test");
    // Waits for the new map's items as well, or the list taken next could be incomplete.
    ASSERT_TRUE(game.RunUntil([] { return !IsPlayingJumbleMap() && Game().Has<MapPopulated>(); }));
    const std::vector<GameEntity> items = Game().Group(CollectableItemsMatcher).Entities();
    // At 60 frames a second this is over two seconds, time for a leftover of the reshuffle to
    // touch the new map's items.
    for (int frame = 0; frame < 140; ++frame) game.Runs.Frame();
    EXPECT_EQ(Game().Group(CollectableItemsMatcher).Entities(), items);
    EXPECT_EQ(GetJumbleState(), JumbleStateType::Inactive);
}

TEST_F(Jumble, ANewPlayerIsInvitedPlaysGoesOnAndKeepsTheBestScore) {
    // One find unlocks the invitation, and a wrong tap costs 60 seconds. As the script expects 60
    // on the timer, its first wrong tap leaves 0 and brings up the time-out popup.
    SetRemote({R"("TrovaraJumble_JumbleAnnouncementPopupUnlockItemCollected": 1,
                  "TrovaraJumble_JumbleTimerPenaltyWrongTap": 60,
                  "SkelvarFest_UnlockAfterItemsCollectedCount": 2)"});
    EXPECT_TRUE(Play(R"(
        go-on
        load-map harbour
        tap item any
        wait-for JumbleSurfacingPopupView
        go-on
        wait 1
        tap card jumble
        wait-for TutorialPopup_Jumble
        expect jumble.state Inactive
        go-on
        wait 1.5
        tap 540 500
        tap 100 1000
        wait 0.2
        expect jumble.state StageStepCompletedUI
        expect jumble.seconds 60
        tap unasked-item
        wait-for JumbleTimeOutPopup
        give Hourglass 1
        wait 1
        tap ContinueButton
        wait 0.2
        expect jumble.state StageStepInProgress
        tap asked-item
        wait 2
        go-on
        expect jumble.score 10
        expect jumble.best 10
        tap asked-item
        wait 2
        go-on
        tap unasked-item
        wait-for JumbleTimeOutPopup
        wait 2.5
        tap MissOutButton
        wait-for SkelvarFestAnnouncementPopupView
        expect jumble.state Inactive
        quit)"));
    // The two finds of the first session were worth 10 each, and the second came after the last
    // look at the best score.
    EXPECT_TRUE(Play("go-on\nexpect jumble.best 20"));
}

// Twelve finds are waited for, six in each of two sessions.
TEST_F(Jumble, APlayerWhoIsPastItsUnlockWaitsOnceAndNotAnewInEachSession) {
    const auto findOn = [](const std::string& map, int items) {
        std::string script = "go-on\nload-map " + map + "\nwait 1\n";
        for (int i = 0; i < items; ++i) script += "tap item any\nwait 1\n";
        return script;
    };
    SetRemote({R"("TrovaraJumble_IsJumbleEnabled": false)"});
    // With the mode switched off, these two finds take the player to the coming unlock of 2
    // without an invitation.
    ASSERT_TRUE(Play(findOn("harbour", 2) + "quit"));

    SetRemote({R"("TrovaraJumble_JumbleAnnouncementPopupUnlockItemCollected": 2)"});
    // After six of the twelve finds the game's own UI must still be the first open view, so no
    // invitation has come yet.
    ASSERT_TRUE(Play(findOn("harbour", 6) + "wait 4\nexpect views.open.0 \"Trovara GameUi\"\nquit"));
    EXPECT_TRUE(Play(findOn("park", 6) + "wait-for JumbleSurfacingPopupView"));
}

TEST_F(Jumble, ARecordIsKeptHoweverTheRunEnds) {
    EXPECT_TRUE(PlayAndKill(R"(
        go-on
        open-map jumble
        go-on
        tap asked-item
        expect jumble.score 10
        go-home
        expect jumble.best 10
        open-map jumble
        go-on
        find 2
        wait 1
    )",
                            folder.Path));
    // The second run had made two finds when the game was killed, so its 20 must have been saved
    // without the run coming to an end.
    EXPECT_TRUE(Play("go-on\nexpect jumble.best 20"));
}
