/*
 * Checks the rules behind the home page without running the whole game: which cards take a full
 * row, which world is current, how steps back are undone and to which tab a map returns. The tests
 * write records and progress directly and then ask the functions. Worlds, modes and classic maps
 * come from the base fixture.
 */
#include "game/level/navigation/going_home.h"
#include "game/level/navigation/home_records.h"
#include "game/level/navigation/main_menu_service.h"
#include "game/map/map_records.h"
#include "game/menu/home/level_tab.h"
#include "game/model/progression/test_worlds.h"

class HomeTest : public TestWorlds {};

TEST_F(HomeTest, CardsStandInPairsButForTheLargeOneAndWhoIsLeftAlone) {
    struct Case {
        int Cards, Large;
        std::vector<bool> Wide;
    };
    // In the second case card 0 cannot pair with card 1, which is large, so both are wide; 2 and 3
    // then pair, as do 4 and 5.
    const Case cases[] = {
        {6, 0, {true, false, false, false, false, true}},
        {6, 1, {true, true, false, false, false, false}},
        {6, 2, {false, false, true, false, false, true}},
        {1, -1, {true}},
        {3, 2, {false, false, true}},
    };
    for (const Case& c : cases) EXPECT_EQ(WideCards(c.Cards, c.Large), c.Wide) << c.Cards << ", " << c.Large;
}

TEST_F(HomeTest, TheCurrentMapIsTheFirstOpenOneNotCompleted) {
    HomeLevelTabSectionData section;
    EXPECT_EQ(section.Current(), nullptr);
    section.AddLevels({&worlds[0], &worlds[1]}, &modes[0], ProgressionType::Default);
    EXPECT_EQ(section.Current()->World, &worlds[0]);
    saved::CompletedCount[classic[0].Id].Set(1);
    EXPECT_EQ(section.Current()->World, &worlds[1]);
    saved::CompletedCount[classic[1].Id].Set(1);
    // With all completed, the last one stays current, so the page still has a large card.
    EXPECT_EQ(section.Current()->World, &worlds[1]);
}

TEST_F(HomeTest, StepsIntoAPageLeadBackOneByOne) {
    Game().Replace(MainMenuNavigationSteps{});
    std::string back;
    for (const char* step : {"a", "b", "c", "b"}) {
        AddNavigationStep(step, [&back, step] { back += step; });
    }
    // The steps are undone from the newest: this runs the second b. Removing b then drops the
    // earlier one unrun, so c and a follow, and the last call finds nothing to do.
    GoBackOneStep();
    EXPECT_EQ(back, "b");
    RemoveNavigationSteps("b");
    GoBackOneStep();
    GoBackOneStep();
    GoBackOneStep();
    EXPECT_EQ(back, "bca");
}

TEST_F(HomeTest, AMapLeadsBackToThePageFromWhichItIsStarted) {
    GameContext& game = contexts.Game;
    EXPECT_EQ(GetTabFromPlayingMode(), UiTab::Home);
    game.Create(MainMenuTab{UiTab::Challenges});
    struct Case {
        GameMode Mode;
        UiTab Usually, InEvent;
    };
    const Case cases[] = {
        {GameMode::Classic, UiTab::Home, UiTab::Home},
        {GameMode::Adventure, UiTab::Home, UiTab::Home},
        {GameMode::Hard, UiTab::Challenges, UiTab::Challenges},
        {GameMode::TimeLimitedEvent_Spring, UiTab::Events, UiTab::Events},
        {GameMode::Journey, UiTab::Home, UiTab::Events},
    };
    game.Add(MapDataRecord{&classic[0]});
    for (const Case& c : cases) {
        // The record's map belongs to this mode, so changing the type changes what is being
        // played.
        modes[0].Type = c.Mode;
        EXPECT_EQ(GetTabFromPlayingMode(), c.Usually) << static_cast<int>(c.Mode);
        game.Add(PlayableTimeLimitedEvent{});
        EXPECT_EQ(GetTabFromPlayingMode(), c.InEvent) << static_cast<int>(c.Mode);
        game.Remove<PlayableTimeLimitedEvent>();
    }

    modes[0].Type = GameMode::Hard;
    game.Add(DailyEventMonthDataRecord{});
    EXPECT_EQ(GetTabFromPlayingMode(), UiTab::Daily);
    // While there is an Activities tab, it takes the daily map that went to Daily before.
    game.Create(MainMenuTab{UiTab::Activities});
    EXPECT_EQ(GetTabFromPlayingMode(), UiTab::Activities);
}
