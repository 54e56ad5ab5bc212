/*
 * Makes the same small fair on maps of different modes and compares the names of the sprites that
 * can be seen. Each check needs a fair of its own, because starting the components changes the
 * object for good. The game context is shared, so the map and the editor record stay set for the
 * checks that follow.
 */
#include "game/map/areas/mode_scenery.h"

#include "app/startup/registry.h"
#include "base/records/problems.h"
#include "engine/scene/living_thing.h"
#include "engine/scene/sprite_view.h"
#include "engine/scene/templates.h"
#include "engine/scene/test_world.h"
#include "game/map/editor_records.h"
#include "game/map/items/collectable_view.h"
#include "game/map/map_records.h"
#include "game/model/progression/test_worlds.h"

class ModeSceneryTest : public TestWorlds {
protected:
    // The names of the sprites that are switched on.
    static void Seen(const Object& thing, std::string& names) {
        // An inactive object ends the walk, so nothing below it is named, while a disabled sprite
        // leaves out only its own name. Parents come before their children, and the expected texts
        // rely on that order.
        if (!thing.IsOn()) return;
        const SpriteView* sprite = thing.Get<SpriteView>();
        if (sprite && sprite->Enabled()) names += thing.Name() + " ";
        for (const Object* child : thing.Children()) Seen(*child, names);
    }

    Provided<LivingThings> livingThings;
    TestWorld world;
};

TEST_F(ModeSceneryTest, IsSeenInItsModesOnly) {
    Templates templates;
    Registry registry({.Things = &templates});
    AddModeScenery(registry);
    templates.AddClass<CollectableView>("CollectableView");
    Problems problems;
    templates.Add("Fair", R"({
        "Components": {"DisableForMode": {"Mode": "Pairs"}},
        "Children": [
            {"Name": "Tent", "Components": {"SpriteView": {}}, "Children": [{"Name": "Flag", "Components": {"SpriteView": {}}}]},
            {"Name": "Confetti", "Components": {"ParticleView": {}}, "Children": [{"Name": "Ring", "Components": {"SpriteView": {}}}]},
            {"Name": "Key", "Components": {"SpriteView": {}, "CollectableView": {}}},
            {"Name": "Night", "Components": {"EnableChildrenForGameMode": {"Mode": "ClassicNight"}},
             "Children": [{"Name": "Lamp", "Active": false, "Components": {"SpriteView": {}}}]}
        ]})",
                  "fair.json", problems);
    ASSERT_EQ(problems.Text(), "");

    const Picture picture;
    const auto seenOn = [&](const MapData* map) {
        // Null leaves the context without a map record. That works only for the first check, since
        // no later call removes the record again.
        if (map) contexts.Game.Replace(MapDataRecord{map});
        Object& fair = templates.Make("Fair");
        for (SpriteView* sprite : fair.AllDown<SpriteView>(Inactive::Include)) sprite->Change().Picture = &picture;
        // The tent is animated and stepped after the starts, so the check would fail if the
        // animation switched its hidden sprite on again.
        fair.Find("Tent")->Add<LivingThing>(Motion{});
        world.TheLifecycle.RunStarts();
        livingThings.Step(0);
        std::string names;
        Seen(fair, names);
        return names;
    };
    EXPECT_EQ(seenOn(nullptr), "Tent Flag Ring Key ");
    EXPECT_EQ(seenOn(&classic[0]), "Tent Flag Ring Key ");
    // The sprites of Tent and Flag are disabled and Ring goes with its deactivated parent, but Key
    // is an item to find and stays. Confetti is never named, as it has no sprite.
    EXPECT_EQ(seenOn(&pairs), "Key ");
    EXPECT_EQ(seenOn(&night), "Tent Flag Ring Key Lamp ");
    contexts.Game.Set<TrovaraLevelEditor>(true);
    // In the editor Lamp stays inactive although the mode matches.
    EXPECT_EQ(seenOn(&night), "Tent Flag Ring Key ");
}
