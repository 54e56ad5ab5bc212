/*
 * Checks templates from the JSON text to the live objects. Each test adds templates to a registry
 * that knows Badge, then compares what Make creates, or what was reported, with what was authored.
 * Badge has settings of its own and also notes how complete its object was when it was created.
 */
#include "engine/scene/templates.h"

#include <gtest/gtest.h>

#include "base/records/fields.h"
#include "base/records/problems.h"
#include "engine/scene/collider.h"
#include "engine/scene/sprite_view.h"
#include "engine/scene/test_world.h"

namespace {

struct BadgeSettings {
    int Points = 1;
    std::string Label;
};
template <class F>
void Fields(F& f, BadgeSettings& s) {
    // The name given here is the key in the JSON, and messages show it too.
    f("Points", s.Points);
    f("Label", s.Label);
}
struct Badge : Component {
    explicit Badge(BadgeSettings s) : Settings(std::move(s)) {}
    // All of the template is there already.
    void OnCreated() override { Found = Owner().Find("Light/Glow") != nullptr; }
    BadgeSettings Settings;
    bool Found = false;
};

class TemplatesTest : public testing::Test {
protected:
    TemplatesTest() {
        templates.AddClass<BadgeSettings>("Badge", [](Object& to, const BadgeSettings& s) { to.Add<Badge>(s); });
    }

    TestWorld world;
    Templates templates;
    Problems problems;
};

TEST_F(TemplatesTest, MakesWhatWasAuthored) {
    templates.Add("Lamp", R"({
        "Layer": 9, "Position": {"x": 2}, "Components": {"Badge": {"Points": 3}, "CircleCollider": {"Radius": 2}},
        "Children": [{"Name": "Light", "Scale": {"x": 2, "y": 2},
                      "Components": {"SpriteView": {"Layer": "Flying", "Order": 4, "Tint": "#FF000080"}},
                      "Children": [{"Name": "Glow", "Active": false}]}]})",
                  "Lamp.json", problems);
    // Comes first because a template with errors is skipped, and Facts would then give null to the
    // next line.
    EXPECT_EQ(problems.Text(), "");
    EXPECT_EQ(templates.Facts<BadgeSettings>("Lamp", "Badge")->Points, 3);

    // Made twice, since the first object must leave the parsed template as it was.
    for (int i = 0; i < 2; ++i) {
        Object& lamp = templates.Make("Lamp");
        EXPECT_EQ(lamp.Name(), "Lamp");
        EXPECT_EQ(lamp.Layer(), ObjectLayer::Collected);
        EXPECT_TRUE(lamp.Get<Badge>()->Found);
        // Position 2 plus radius 2 reaches to x = 4, so 3.9 is just inside.
        EXPECT_TRUE(lamp.Get<Collider>()->Contains({3.9f, 0}));
        const Sprite& sprite = lamp.Find("Light")->Get<SpriteView>()->Shown();
        EXPECT_EQ(sprite.Layer, SortingLayer::Flying);
        EXPECT_EQ(sprite.Order, 4);
        // Light has scale 2 but no position of its own, so the offset of 2 comes from Lamp.
        EXPECT_EQ(sprite.Placement, (Affine{2, 0, 0, 2, 2, 0}));
        EXPECT_FALSE(lamp.Find("Light/Glow")->IsOn());
    }
}

TEST_F(TemplatesTest, MistakesAreNamedWithTheirPlace) {
    templates.Add("Lamp", "{\"Components\": {\"Bagde\": {},\n\"Badge\": {\"Points\":\n\"many\", \"Size\": 2}}}",
                  "Lamp.json", problems);
    templates.Add("Torch", "{\n\"Componets\": {}}", "Torch.json", problems);
    EXPECT_EQ(problems.Lines(),
              (std::vector<std::string>{
                  "Lamp.json:1: Lamp: there is no component 'Bagde'",
                  "Lamp.json:3: Points: \"many\" is no int",
                  "Lamp.json:3: Size: BadgeSettings has no such field",
                  "Torch.json:2: Componets: ThingRecord has no such field, did you mean 'Components'?",
              }));
    EXPECT_FALSE(templates.Has("Torch"));
    EXPECT_EQ(templates.Make("Nothing").Name(), "Nothing");  // the game goes on
}

}  // namespace
