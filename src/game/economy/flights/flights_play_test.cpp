#include <gtest/gtest.h>

#include "ecs/contexts.h"
#include "game/economy/flights/fly_to_target.h"
#include "game/economy/flights/flying_elements_service.h"
#include "game/economy/flights/flying_records.h"
#include "game/economy/rewards/reward_kinds.h"
#include "game/map/map_records.h"
#include "game/model/products/boosters.h"
#include "testing/test_game.h"

namespace {

TEST(Flights, TheControlPointTurnsWithTheDirection) {
    EXPECT_EQ(ControlPoint({0, 0}, {0, 100}, {}), (Vec2{0, 50}));
    EXPECT_EQ(ControlPoint({0, 0}, {0, 100}, {.BezierMultiplier = {0.25f, 0.5f}}), (Vec2{25, 100}));
    EXPECT_EQ(ControlPoint({100, 0}, {0, 0}, {.BezierMultiplier = {0.25f, 0}}), (Vec2{50, 25}));
}

TEST(Flights, RewardsFlyOneAfterAnotherAndAWidgetReachesItsTarget) {
    const TemporaryFolder folder;
    TestGame game(folder.Path);
    ASSERT_TRUE(game.RunUntil([] { return Game().Has<MapPopulated>(); }));

    const CurrencyRewardData coins;
    BoosterRewardData hourglass;
    hourglass.BoosterData = {"Hourglass", FindBooster(ConsumableType::Hourglass)};
    std::vector<ProductReward> rewards(8, {.RewardData = {"Hourglass", &hourglass}});
    rewards[0].RewardData = {"Coins", &coins};
    SpawnFlyingElementsFromCenter(rewards);
    std::string delays;
    for (const GameEntity flight : Game().Group(All<ConsumableDataRecord>())) {
        delays += fmt::format("{:.1f} ", flight.Get<FlyingElementInfoRecord>().Value.Delay);
    }
    EXPECT_EQ(delays, "0.0 0.5 0.9 1.2 1.4 1.5 1.6 ");
    EXPECT_TRUE(game.RunUntil([] { return Game().Group(All<ConsumableDataRecord>()).Count() == 0; }));

    // A flight without its target ends at once, however long it would take.
    const GameEntity lost =
        Game().Create(FlyingElementInfoRecord{{.TargetElementId = "Missing", .MoveAnimDuration = 3600}});
    ASSERT_TRUE(game.RunUntil([&] { return !lost; }));

    Scope life{"test"};
    const Widget crown = The<Interface>().FindById("Crown_slot"), target = The<Interface>().FindById("ItemsList");
    bool hasLanded = false;
    FlyTransformToUiElementId(life, crown, "ItemsList",
                              {.MoveDuration = 0.5f, .OnComplete = [&] { hasLanded = true; }});
    ASSERT_TRUE(game.RunUntil([&] { return hasLanded; }));
    EXPECT_LT(Distance(crown.Centre(), target.Centre()), 1);
}

}  // namespace
