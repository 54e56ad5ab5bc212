/*
 * Tests the unlocking of events, the level and ads of an event in play, and the reset after half a
 * year. The fixture supplies its own configs and contexts, and each test moves saved values,
 * records or the device clock step by step and asks again after each step.
 */
#include "game/liveops/events/event_service.h"

#include "app/config/test_config.h"
#include "ecs/contexts.h"
#include "game/map/map_records.h"
#include "game/model/events/event_ads_config.h"
#include "game/model/events/event_data.h"
#include "game/model/progression/test_worlds.h"

class EventServiceTest : public TestWorlds {
protected:
    TestConfig<EventAdsConfig> eventAdsConfig;
    Contexts contexts;
    GameContext& game = contexts.Game;
    // Events unlock after one completed world. The limit of 3 levels is below the 4 that the
    // spring event has, so the tests can tell which of the two numbers counts.
    EventsConfig events{.EventsUnlockMapsCountRequirement = 1, .EventsMaxLevels = 3};
    Provide<const EventsConfig> eventsHere{events};
    TimeLimitedEventData spring{.Id = "Spring", .Levels = {{}, {}, {}, {}}, .ResetIfStartedBefore6Months = true};
};

TEST_F(EventServiceTest, KnowsTheLevelInPlay) {
    EXPECT_FALSE(AreEventsUnlocked());
    saved::CompletedCount[classic[0].Id].Set(1);
    EXPECT_TRUE(AreEventsUnlocked());

    game.Add(PlayableTimeLimitedEvent{&spring});
    EXPECT_EQ(EventInPlay(), nullptr) << "no map is played";
    game.Add(MapDataRecord{&classic[0]});
    EXPECT_EQ(EventInPlay(), &spring);
    EXPECT_FALSE(IsOnLastLevelOfEvent());
    // Levels count from 0: with a limit of 3, level 2 is the last, and level 3 beyond it still
    // counts as last.
    for (const auto& [level, isLast] : {std::pair{1, false}, {2, true}, {3, true}}) {
        game.Replace(TimeLimitedEventCurrentLevel{level});
        EXPECT_EQ(IsOnLastLevelOfEvent(), isLast) << level;
    }

    EXPECT_TRUE(CanShowInterstitialOnLevelCompleted());
    eventAdsConfig.EventsInterstitialsOptimizationEnabled = true;
    eventAdsConfig.EventsInterstitialsOptimizationShowAdInBetweenStagesTimeThreshold = 60;
    // The threshold itself is not enough: 60 seconds refuse the ad, 61 allow it.
    for (const auto& [seconds, may] : {std::pair{60, false}, {61, true}}) {
        game.Replace(TimeSinceLastAdBreak{static_cast<float>(seconds)});
        EXPECT_EQ(CanShowInterstitialOnLevelCompleted(), may) << seconds;
    }
}

TEST_F(EventServiceTest, AnEventBeginsAnewAfterHalfAYear) {
    const DateTime start{std::chrono::days{20000}};
    saved::EventStarted["Spring"].Set(start);
    saved::EventTickets["Spring"].Set(5);
    const ScheduledEvent occurrence{&spring, start, start + std::chrono::days{10}};
    saved::EventRewards(occurrence).Set(0b11);
    clock.SetDeviceTime(start + std::chrono::days{180});
    ResetTimeLimitedEventProgress(spring);
    EXPECT_EQ(saved::EventTickets["Spring"].Get(), 5);
    // One second past 180 days is the first moment at which the reset acts.
    clock.SetDeviceTime(start + std::chrono::days{180} + std::chrono::seconds{1});
    ResetTimeLimitedEventProgress(spring);
    EXPECT_EQ(saved::EventTickets["Spring"].Get(), 0);
    EXPECT_EQ(WonStarsCount(occurrence), 2) << "or turning the clock back would pay them again";
}
