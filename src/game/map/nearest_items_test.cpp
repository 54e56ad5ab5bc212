/*
 * Tests the nearest searches and the map queries beneath them on a tiny map. The search point is
 * the origin and everything lies on the x axis, so a thing's distance is the absolute value of its
 * x. PlacesOf reduces a result to its x values, so that one comparison checks both the choice and
 * the order.
 */
#include "game/map/nearest_items.h"

#include <gtest/gtest.h>

#include "game/map/pickup_records.h"

namespace {

// Things along the x axis, on an open lawn or at a locked fair.
class NearestItems : public testing::Test {
protected:
    // Only the fair is locked, so what is hidden there turns up when a search names it, includes
    // locked areas or looks for a partner.
    NearestItems() {
        contexts.Game.Create(Area{}, AreaInteractive{}, AreaId{"lawn"});
        contexts.Game.Create(Area{}, AreaInteractive{}, AreaId{"fair"}, AreaLocked{});
    }

    // Each thing starts as a BoosterTarget, so BoosterTargetsMatcher can select it until a test
    // takes that away.
    GameEntity Hide(const char* id, float x, const char* area = "lawn") {
        return contexts.Game.Create(Collectable{}, BoosterTarget{}, ItemId{id}, AreaId{area}, Position3{{x, 0, 0}});
    }
    using Places = std::vector<float>;
    static Places PlacesOf(const std::vector<GameEntity>& things) {
        Places places;
        for (const GameEntity thing : things) places.push_back(thing.Get<Position3>().Value.X);
        return places;
    }
    static bool IsOnTheLeft(GameEntity thing) { return thing.Get<Position3>().Value.X < 0; }

    Contexts contexts;
};

TEST_F(NearestItems, TheNearestComeFirst) {
    Hide("bell", 4);
    Hide("key", -3);
    Hide("bell", 1);
    Hide("bell", 1.5f);
    Hide("crown", 9);
    Hide("key", 0.5f, "fair");
    struct Case {
        const char* Name;
        NearestSearch Search;
        Places Found;
    };
    // For one of each kind, the order 1, 1.5, -3, 4, 9 is walked: the bell at 1 is kept, those at
    // 1.5 and 4 are skipped as known, and the key and the crown fill the remaining two places.
    const Case cases[] = {
        {"one", {}, {1}},
        {"none", {.Most = 0}, {}},
        {"all on unlocked areas", {.Most = 9}, {1, 1.5f, -3, 4, 9}},
        {"what lies exactly on a radius counts", {.Most = 9, .MinRadius = 1.5f, .MaxRadius = 3}, {1.5f, -3}},
        {"one of each kind", {.Most = 3, .OneOfEachKind = true}, {1, -3, 9}},
        {"a named area may be locked", {.Most = 9, .Area = "fair"}, {0.5f}},
        {"a filter", {.Filter = IsOnTheLeft}, {-3}},
    };
    for (const Case& c : cases) EXPECT_EQ(PlacesOf(GetNearestCollectables({}, c.Search)), c.Found) << c.Name;

    // The radius drops the bells at 1 and 1.5 and the filter drops the key, which leaves the bell
    // at 4 and the crown. Only the bell finds a partner, so the result is one pair.
    EXPECT_EQ(PlacesOf(GetNearestPairs({}, {.Most = 3, .MinRadius = 2, .Filter = std::not_fn(IsOnTheLeft)})).size(), 2)
        << "the crown has no partner";
    // The filter and the lock bind the first item only: the key at -3 is paired with the key at
    // 0.5 in the locked fair.
    EXPECT_EQ(PlacesOf(GetNearestPairs({}, {.Filter = IsOnTheLeft})), (Places{-3, 0.5f}));
    contexts.Game.Add(CurrentAreaId{"fair"});
    EXPECT_EQ(PlacesOf(GetNearestCollectablesByArea({})), Places{0.5f});
}

TEST_F(NearestItems, FallbackTargetsAreSearchedOnlyWhenTheMatcherSelectsNothing) {
    const GameEntity bell = Hide("bell", 5);
    for (const float x : {-1.0f, -2.0f, 3.0f}) {
        const GameEntity star = Hide("star", x);
        star.Set<FallbackHintTarget>(true);
        // Without BoosterTarget the stars escape the matcher, so they can be found only as
        // fallbacks.
        star.Set<BoosterTarget>(false);
    }
    const auto targets = [](const NearestSearch& search) {
        return PlacesOf(GetNearestCollectables({}, search, BoosterTargetsMatcher));
    };
    // The bell matches, so the nearer stars are not considered.
    EXPECT_EQ(targets({.Most = 9}), Places{5});
    // The matcher did select the bell, and the filter removes it too late for the fallback to step
    // in.
    EXPECT_EQ(targets({.Filter = IsOnTheLeft}), Places{});
    // Nothing lies at the fair, so the fallback search leaves the named area and finds the star on
    // the lawn.
    EXPECT_EQ(targets({.Area = "fair"}), Places{-1});
    bell.Set<IgnoredByHints>(true);
    // Both stars share an id, yet both are kept, because fallback targets are exempt from the rule
    // of one per kind.
    EXPECT_EQ(targets({.Most = 9, .Filter = IsOnTheLeft, .OneOfEachKind = true}), (Places{-1, -2}));
}

TEST_F(NearestItems, QueriesTakeAMatcher) {
    Hide("bell", 1);
    Hide("bell", -2, "fair");
    Hide("bell", 3).Set<Collected>(true);
    const GameEntity pickup = Hide("", 4);
    // Hide gives everything an ItemId; this pickup must do without one.
    pickup.Remove<ItemId>();
    pickup.Add(CollectableConsumable{});

    EXPECT_EQ(PlacesOf(GetUncollectedCollectables()), Places{1});
    // The three are the bells at 1 and -2 and the pickup; the bell at 3 is already collected.
    EXPECT_EQ(GetUncollectedCollectables(BoosterTargetsMatcher, LockedAreas::Include).size(), 3);
    EXPECT_EQ(PlacesOf(GetUncollectedCollectablesByArea("lawn", CollectableConsumablesMatcher)), Places{4});
    EXPECT_EQ(PlacesOf(GetUncollectedCollectablesByGroup("bell", LockedAreas::Include, IsOnTheLeft)), Places{-2});
    EXPECT_EQ(PlacesOf(GetUncollectedCollectablesByGroup("bell", LockedAreas::Exclude, {}, BoosterTargetsMatcher)),
              Places{1});

    // A pickup counts as active from being collected until it is destroyed, as the three checks
    // show in turn.
    EXPECT_FALSE(IsAnyCollectedConsumableActive());
    pickup.Set<Collected>(true);
    EXPECT_TRUE(IsAnyCollectedConsumableActive());
    pickup.Set<Destroyed>(true);
    EXPECT_FALSE(IsAnyCollectedConsumableActive());
}

}  // namespace
