/*
 * Plays a whole level loop against a stub game and checks progress, saving, counters and events.
 * The fixture builds the contexts and services; a test sets options and saved values first, calls
 * Begin, then drives the loop with Complete, Play or LevelService. Requests and end flags take
 * effect when the loop executes, so a test settles it before it checks them.
 */
#include <gtest/gtest.h>

#include "app/config/test_config.h"
#include "app/systems/app_systems.h"
#include "app/systems/game_records.h"
#include "app/systems/game_state_service.h"
#include "app/systems/game_switcher_service.h"
#include "app/tracking/tracking.h"
#include "base/core/log.h"
#include "base/files/temporary_folder.h"
#include "engine/store/store.h"
#include "level_loop/level_config.h"
#include "level_loop/level_feature.h"
#include "level_loop/level_provider.h"
#include "level_loop/level_service.h"
#include "level_loop/level_user_data.h"
#include "services/ads/ad_service.h"
#include "services/lifetime_value/lifetime_value.h"
#include "ui/game_ui/game_ui_view.h"
#include "ui/modals/modal_service.h"

namespace {

using Levels = std::vector<int>;

// Game and level provider in one. It records each level it is asked to create, which is how the
// tests see the order of play.
struct Quiz : ILevelBasedGame, ILevelProvider {
    std::string_view Name() const override { return "Quiz"; }
    void AddSystems(ViewBarrier&, AfterEventsBarrier&) override {}
    ILevelProvider& LevelProvider() override { return *this; }

    // Count is copied here, so a test has to change it before Begin.
    void Initialize() override { Game().Replace(LevelCount{Count}); }
    void CreateLevel(int level) override { Created.push_back(level); }
    void CleanUp() override {}
    void OnLevelStart(int) override { Game().Replace(LevelStartTimestamp{}); }
    void OnLevelComplete(int) override {}
    void OnLevelFailed(int) override {}

    int Count = 10;
    Levels Created;
};

struct EventLog : Analytics {
    void LogEvent(std::string_view name, const FendralParameters& parameters) override {
        Events[std::string(name)].push_back(parameters);
    }
    void SetUserProperty(std::string_view, std::string_view) override {}

    std::map<std::string, std::vector<FendralParameters>> Events;
};

// Members are built in order and destroyed in reverse: the store needs the folder, the user data
// needs the store, and the loop is the first to go.
class LevelLoop : public testing::Test {
protected:
    LevelLoop() {
        contexts.App.Create(GameRecord{"Quiz", &quiz}, ActiveGame{});
        game.Replace(GameUiBlockers{});
        data.Load();
    }

    void Begin() {
        // emplace destroys a former loop without TearDown, while the user data and the game's
        // records stay. A second Begin thus acts as another run on the same save.
        loop.emplace(LevelFeatureHooks{}, true);
        loop->Initialise();
        Settle();
    }
    // Two frames, so that what a later system changes in the first can reach an earlier one in the
    // second.
    void Settle() {
        for (int frame = 0; frame < 2; ++frame) {
            loop->Execute();
            game.CleanUp();
        }
    }
    void Complete() {
        game.Set<LevelComplete>(true);
        Settle();
    }
    // Begin already starts a level, so Play(24) leaves 25 entries in Created, the last still in
    // play.
    void Play(int levels) {
        for (int i = 0; i < levels; ++i) {
            Complete();
            LevelService::StartNextLevel();
            Settle();
        }
    }
    Levels SavedProgress() { return {data.GetInt("Quiz.CompletedLevels"), data.GetInt("Quiz.HighestLevel")}; }

    const TemporaryFolder folder;
    Contexts contexts;
    GameContext& game = contexts.Game;
    Store store{folder.Path};
    Provided<UserData> data{store};
    TestConfig<LevelConfig> config{{.MinLevelForAds = 3, .RemovedLowerLevels = 0.3f, .ShuffleGroups = 2}};
    Provided<Clock> clock;
    Provided<Tracking> tracking;
    Provided<LtvService> ltv;
    Provided<AdService> ads;
    Provided<ModalService> modals;
    Provided<GameStateService> state;
    Provided<GameSwitcherService> games{std::vector<std::unique_ptr<IGame>>()};
    Quiz quiz;
    EventLog log;
    std::optional<LevelFeature> loop;
};

TEST_F(LevelLoop, RepeatsTheUpperLevelsShuffledWithinTheirGroups) {
    tracking.Open(log);
    Begin();
    Play(24);
    const auto played = [&](int first, int count) {
        return Levels(&quiz.Created[first], &quiz.Created[first] + count);
    };
    const auto sorted = [&](int first, int count) {
        Levels levels = played(first, count);
        std::ranges::sort(levels);
        return levels;
    };
    EXPECT_EQ(played(0, 10), (Levels{0, 1, 2, 3, 4, 5, 6, 7, 8, 9}));
    // Dropping 0.3 of ten levels leaves 3 to 9, so a pass has seven: two shuffled groups of three,
    // and level 9 alone. The passes begin at indexes 10 and 17.
    for (const int pass : {10, 17}) {
        EXPECT_EQ(sorted(pass, 3), (Levels{3, 4, 5}));
        EXPECT_EQ(sorted(pass + 3, 3), (Levels{6, 7, 8}));
        EXPECT_EQ(quiz.Created[pass + 6], 9);
    }
    EXPECT_NE(played(10, 7), played(17, 7));

    Levels allComplete;
    for (const FendralParameters& event : log.Events["level_all_complete"]) {
        // Entry 1 is completed_levels. The passes end at indexes 9, 16 and 23.
        allComplete.push_back(static_cast<int>(std::get<std::int64_t>(event[1].Value)));
    }
    EXPECT_EQ(allComplete, (Levels{9, 16, 23}));

    Begin();
    // Index 24 is the level in play when the first loop goes; the new loop has to create it again.
    EXPECT_EQ(quiz.Created[25], quiz.Created[24]) << "the next run resumes the same repeat";
}

TEST_F(LevelLoop, OneLevelRepeatsWhenTheSettingRemovesAll) {
    quiz.Count = 2;
    config.RemovedLowerLevels = 1;
    Begin();
    Play(4);
    EXPECT_EQ(quiz.Created, (Levels{0, 1, 1, 1, 1}));
}

TEST_F(LevelLoop, NothingStartsWithoutLevels) {
    int errors = 0;
    const LogWatch watch([&](const LogLine& line) { errors += line.Level == LogLevel::Error; });
    quiz.Count = 0;
    Begin();
    LevelService::StartNextLevel();
    Settle();
    game.Remove<LevelProvider>();
    LevelService::StartNextLevel();
    Settle();
    EXPECT_EQ(errors, 1);
    EXPECT_EQ(quiz.Created, Levels{});
    EXPECT_TRUE(game.Group(All<StartLevel>()).IsEmpty());
}

TEST_F(LevelLoop, SavesTheNextLevelWhileOneIsComplete) {
    Begin();
    Play(2);
    // MinLevelForAds is 3. Ads are expected to be blocked with 2 levels completed and free with 3.
    EXPECT_TRUE(ads.AreAdsBlocked());
    Complete();
    // The third level is complete but not left, and the save already counts it.
    EXPECT_EQ(SavedProgress(), (Levels{3, 3}));

    LevelService::StartCurrentLevel();
    Settle();
    EXPECT_EQ(SavedProgress(), (Levels{2, 2})) << "the same level was started again";

    Play(1);
    EXPECT_FALSE(ads.AreAdsBlocked());
    Complete();
    data.Load();  // as a game switch does
    Settle();
    loop->TearDown();
    EXPECT_EQ(SavedProgress(), (Levels{4, 4}));
}

TEST_F(LevelLoop, SavesThePlayTimeEveryThreeSecondsOfPlay) {
    Begin();
    const auto savedAfter = [&](int tenths) {
        for (int i = 0; i < tenths; ++i) {
            clock.Advance(0.1);
            loop->Execute();
        }
        // Reading back drops unsaved time. Of the first 2.5 seconds nothing is left, the next 4.5
        // leave the save at 3, and 4.5 more from there reach 7.5 and leave it at 6.
        LevelService::InitializeMetaData(0);  // reads the saved record back
        return LevelService::MetaData().Duration;
    };
    EXPECT_EQ(savedAfter(25), 0);
    EXPECT_NEAR(savedAfter(45), 3, 0.25);
    EXPECT_NEAR(savedAfter(45), 6, 0.25);
    game.Set<LevelComplete>(true);
    EXPECT_NEAR(savedAfter(45), 6, 0.25) << "the time stands once the level has ended";
}

TEST_F(LevelLoop, SharesItsCountersUntilItsGameEnds) {
    // -1 is the fallback for a value without a registered function.
    EXPECT_EQ(ltv.RetrieveValue(LtvParam::MaxLevel, -1), -1);
    Begin();
    Play(2);
    EXPECT_EQ(ltv.RetrieveValue(LtvParam::MaxLevel, -1), 2);
    EXPECT_EQ(ltv.RetrieveValue(LtvParam::LevelCompletes, -1), 2);
    loop->TearDown();
    EXPECT_EQ(ltv.RetrieveValue(LtvParam::MaxLevel, -1), -1);
}

TEST_F(LevelLoop, ReadsOldAndDamagedSaves) {
    data.SetInt("Game.CompletedLevels", 7);
    data.SetInt("Game.HighestLevel", 7);
    data.SetInt("Quiz.TotalLevelStart", -4);
    // The text breaks off inside the JSON, so its fails must not be taken over, and the text is
    // kept under another key.
    data.SetText("Quiz.Level.Normal.MetaData", "{\"Level\": 7, \"Data\": {\"Fails\": 2");
    Begin();
    EXPECT_EQ(quiz.Created, Levels{7});
    EXPECT_FALSE(data.Has("Game.CompletedLevels"));
    EXPECT_EQ(data.GetInt("Quiz.TotalLevelStart"), 1);
    EXPECT_EQ(data.GetInt("Quiz.TotalLevelStartsFirstSession"), 1);
    EXPECT_EQ(LevelService::MetaData().Fails, 0);
    EXPECT_TRUE(data.Has("Quiz.Level.Normal.MetaData.unreadable"));

    // Two requests before one Settle: the later one counts, and -5 is raised to 0.
    LevelService::StartLevel(5);
    LevelService::StartLevel(-5);
    Settle();
    EXPECT_EQ(quiz.Created, (Levels{7, 0}));
}

TEST_F(LevelLoop, EventsWaitForTheUiAndKeepTheirValuesUntilConsent) {
    // The popup holds back the first start event until the next level has replaced it, so one
    // event is left, with level_id 2.
    std::optional<GameUiBlocker> popup(std::in_place);
    Begin();
    LevelService::StartNextLevel();
    Settle();
    popup.reset();
    Settle();

    LevelService::MetaData().Duration = 12.5f;
    game.Set<LevelFailed>(true);
    Settle();
    // Opened only now, so both events must have waited with the values they had when tracked.
    tracking.Open(log);
    ASSERT_EQ(log.Events["level_start"].size(), 1);
    EXPECT_EQ(std::get<std::int64_t>(log.Events["level_start"][0][0].Value), 2);
    EXPECT_EQ(std::get<double>(log.Events["level_end"].at(0)[4].Value), 12.5);

    LevelService::StartCurrentLevel();
    Settle();
    EXPECT_EQ(LevelService::MetaData().Fails, 1);
    EXPECT_EQ(LevelService::MetaData().Duration, 0);
    EXPECT_EQ(data.GetInt("Quiz.TotalLevelRetries"), 1);
}

}  // namespace
