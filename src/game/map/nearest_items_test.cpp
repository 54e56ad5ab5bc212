#include "game/map/nearest_items.h"

#include <gtest/gtest.h>

#include "game/map/map_queries.h"

TEST(NearestItems, TheNearestComeFirst) {
    Contexts contexts;
    const auto hide = [&](const char* id, float x) {
        return contexts.Game.Create(Collectable{}, ItemId{id}, Position3{{x, 0, 0}});
    };
    const std::vector<GameEntity> items = {hide("bell", 4), hide("key", -3), hide("bell", 1), hide("bell", 1.5f),
                                           hide("crown", 9)};
    struct Case {
        const char* Name;
        NearestSearch Search;
        std::vector<float> Found;
    };
    const Case cases[] = {
        {"one", {}, {1}},
        {"none", {.Most = 0}, {}},
        {"all", {.Most = 9}, {1, 1.5f, -3, 4, 9}},
        {"what lies exactly on a radius counts", {.Most = 9, .MinRadius = 1.5f, .MaxRadius = 3}, {1.5f, -3}},
        {"one of each kind", {.Most = 3, .OneOfEachKind = true}, {1, -3, 9}},
    };
    for (const Case& c : cases) {
        std::vector<float> found;
        for (const GameEntity item : Nearest(items, {}, c.Search)) found.push_back(item.Get<Position3>().Value.X);
        EXPECT_EQ(found, c.Found) << c.Name;
    }

    // The crown has no other half.
    const std::vector<GameEntity> pairs = NearestPairs({items[0], items[4]}, {}, {.Most = 2});
    EXPECT_EQ(pairs, (std::vector{items[0], items[2]}));
}
