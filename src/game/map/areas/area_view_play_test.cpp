/*
 * Plays maps to check area views with real scenery. One test writes a scenery file that names its
 * own view class and gives components to its props, another checks that the cloud shadows follow
 * the mode. The last needs no map and checks how props are divided among frames.
 */
#include "game/map/areas/area_view.h"

#include "base/files/files.h"
#include "engine/frame/folders.h"
#include "engine/scene/particle_view.h"
#include "game/map/areas/ambient_motion.h"
#include "testing/map_test.h"

namespace {

class SmallAreaView : public MapAreaView {
public:
    // The smaller bounds show up in UnlockedAreasBounds, which proves that the derived view was
    // created and asked.
    Rect Bounds() const override { return MapAreaView::Bounds().Grown(-1); }
};

using AreaViewTest = MapTest;

TEST_F(AreaViewTest, SceneryNamesItsViewAndTheComponentsOfItsProps) {
    Play();
    The<Templates>().AddClass<SmallAreaView>("SmallAreaView");
    const std::filesystem::path file = std::filesystem::path(folder.Path) / "test-scenery";
    WriteFile(file.string() + ".json", R"({"Background": "ground-park", "Components": {"SmallAreaView": {}}, "Props": [
        {"Picture": "effect-ring", "Components": {"RandomMovement": {"Config": "RandomMovement_Buoy"}}},
        {"Components": {"EnableChildrenForGameMode": {"Mode": "Classic"}},
         "Children": [{"Picture": "effect-star", "Active": false}]},
        {"Components": {"EnableChildrenForGameMode": {"Mode": "Pairs"}},
         "Children": [{"Picture": "effect-star", "Active": false}]}]})");
    // The first Play has provided the templates and the map that are changed here; the second one
    // loads that map with the new scenery. The key is a path relative to the scenery folder,
    // without the extension.
    const_cast<AreaData&>(*CurrentMap()->Areas.front()).AreaTemplateRef.Key =
        std::filesystem::relative(file, The<const Folders>().Generated / "scenery");
    Play([](GameModeData& mode) { mode.HasTutorial = false; });
    Frames(120);

    const GameEntity area = AreaById("park");
    const SmallAreaView* view = ViewOf<SmallAreaView>(area);
    ASSERT_TRUE(view);
    EXPECT_EQ(UnlockedAreasBounds().Size(), AuthoredAreaBounds(area).Grown(-1).Size());
    const std::span<Object* const> props = view->Props->Children();
    // The prop has no position in the file, so its distance from the origin is the drift alone.
    const float drifted = Length(props[0]->LocalPosition().XY());
    EXPECT_GT(drifted, 0);
    EXPECT_LE(drifted, EffectiveValues(RandomMovementOverrides{.Config = {"RandomMovement_Buoy"}}).Distance);
    // Both children are written as inactive, so the one that is on must have been activated by the
    // component whose mode is being played.
    EXPECT_TRUE(props[1]->Children()[0]->IsOn());
    EXPECT_FALSE(props[2]->Children()[0]->IsOn());

    const RandomRotationConfig shared = EffectiveValues(RandomRotationOverrides{.Config = {"RandomRotation_Sign"}});
    // A field given beside Config replaces just that field: Speed becomes 9 while MaxAngleDelta
    // still comes from the named config. The last check shows that this config differs from the
    // defaults, without which the comparison would prove little.
    const RandomRotationConfig own =
        EffectiveValues(RandomRotationOverrides{.Config = {"RandomRotation_Sign"}, .Speed = 9});
    EXPECT_EQ(std::pair(own.MaxAngleDelta, own.Speed), std::pair(shared.MaxAngleDelta, 9.0f));
    EXPECT_NE(shared.MaxAngleDelta, EffectiveValues(RandomRotationOverrides{}).MaxAngleDelta);
}

TEST_F(AreaViewTest, CloudShadowsPassUnlessTheModeSwitchesThemOff) {
    struct Case {
        const char* Name;
        bool Disables, IsStatic, HasShadows;
    };
    const Case cases[] = {
        {"classic", false, false, true}, {"switched off", true, false, false}, {"static map", false, true, false}};
    for (const Case& c : cases) {
        Play([&](GameModeData& mode) {
            mode.DisableCloudsFx = c.Disables;
            mode.IsStaticMap = c.IsStatic;
        });
        for (const GameEntity area : Game().Group(AreaMatcher)) {
            const ParticleView* shadows = ViewOf<MapAreaView>(area)->CloudsFX->Down<ParticleView>();
            EXPECT_EQ(shadows && shadows->Particles.Count() > 0, c.HasShadows) << c.Name;
        }
    }
}

TEST(AreaProps, AreBuiltInEvenSlices) {
    struct Case {
        int Props, MaxFrames, PerFrame;
    };
    // 240 props with a maximum of 7 frames go 80 at a time, in three frames. One more prop raises
    // the slice to 81 and does not add a frame. With a maximum of 4 or -1 all are built at once,
    // and no props still give a slice of 1.
    const Case cases[] = {{10, 13, 2}, {240, 7, 80}, {241, 7, 81}, {240, 4, 240}, {240, -1, 240}, {0, 7, 1}};
    for (const Case& c : cases) {
        EXPECT_EQ(PropsPerFrame(c.Props, c.MaxFrames), c.PerFrame) << c.Props << " in " << c.MaxFrames;
    }
}

}  // namespace
