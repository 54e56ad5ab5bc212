// A map under the player's fingers, and by the rules of other modes.
#include <gtest/gtest.h>

#include <set>

#include "base/math/random.h"
#include "base/records/fields.h"
#include "engine/device/device.h"
#include "engine/input/input.h"
#include "engine/input/pointers.h"
#include "engine/scene/camera.h"
#include "engine/scene/sprite_view.h"
#include "game/boosters/activation/booster_records.h"
#include "game/economy/inventory/inventory.h"
#include "game/level/flow/level_end_animation.h"
#include "game/level/flow/timeout_popup.h"
#include "game/level/navigation/going_home.h"
#include "game/level/navigation/home_records.h"
#include "game/map/areas/area_view.h"
#include "game/map/camera/camera_records.h"
#include "game/map/camera/camera_service.h"
#include "game/map/device_time/device_time.h"
#include "game/map/input_records.h"
#include "game/map/items/collectable_view.h"
#include "game/map/level_timer_records.h"
#include "game/map/loading/custom_level_provider.h"
#include "game/map/loading/population.h"
#include "game/map/map_queries.h"
#include "game/map/map_records.h"
#include "game/map/map_service.h"
#include "game/map/pickup_records.h"
#include "game/map/tracking/level_tracking_info.h"
#include "game/model/items/item_data.h"
#include "game/model/levels/level_design.h"
#include "game/model/levels/level_generator.h"
#include "game/model/modes/game_mode_data.h"
#include "game/model/products/boosters.h"
#include "game/model/products/consumable_data.h"
#include "game/model/progression/progression_service.h"
#include "game/model/progression/world_progress.h"
#include "game/model/worlds/map_user_data.h"
#include "game/model/worlds/post_effect_data.h"
#include "game/model/worlds/world_data.h"
#include "game/modes/journey/orders.h"
#include "game/modes/pvp/pvp_records.h"
#include "testing/map_test.h"
#include "ui/modals/modal_service.h"
#include "ui/views/create_view.h"
#include "ui/views/views.h"

namespace {

// Hides the first item of the list.
struct OneInEachArea : LevelGenerator {
    // Keeps only the id of the drawn content and puts one placement into the first batch. The item
    // list must not be empty, as its front is read unchecked.
    AreaContentData Generate(const AreaContentData& drawn, const AreaData&, const ItemListData& items) const override {
        AreaContentData made{.Id = drawn.Id};
        made.Batches[0].Collectables.push_back({.Id = items.Items.front()->Id});
        return made;
    }
};
template <class F>
void Fields(F&, OneInEachArea&) {}

}  // namespace

// Drags with one finger and pinches with two, and checks after each step that the world point
// first touched is still within 0.1 of a pixel of its finger.
TEST_F(MapTest, TheMapStaysUnderTheFingers) {
    Play();
    RandomService random(3);
    const Vec2 middle = The<Stage>().Screen() / 2;
    for (int gesture = 0; gesture < 20; ++gesture) {
        // Each gesture starts from the same centre and zoom, so that earlier ones cannot bring the
        // view to an edge, where it could no longer follow.
        PlaceCamera(Game().Get<MoveAreaBounds>().Value.Centre());
        SetZoom(4);
        const int fingers = gesture % 2 + 1;
        Vec2 at[2] = {middle - Vec2{150, 0}, middle + Vec2{150, 0}};
        for (int i = 0; i < fingers; ++i) The<Input>().Press(i, at[i]);
        Frames(1);
        // Taken after the press and before the first move: these world points have to stay under
        // the fingers.
        Vec2 held[2] = {MapCamera().ToWorld(at[0]), MapCamera().ToWorld(at[1])};
        for (int step = 0; step < 8; ++step) {
            // The first step is long enough to begin a drag.
            const Vec2 way = step == 0 ? Vec2{0, 40} : random.Point(Vec2{-12, -12}, Vec2{12, 12});
            // way moves both fingers alike, apart spreads them: with 5 the left one goes 5 further
            // left and the right one 5 further right, which widens the pinch by 10.
            const float apart = random.Float(-8, 8);
            at[0] += way - Vec2{apart, 0};
            at[1] += way + Vec2{apart, 0};
            for (int i = 0; i < fingers; ++i) The<Input>().Move(i, at[i]);
            Frames(1);
            for (int i = 0; i < fingers; ++i) {
                EXPECT_LT(Distance(MapCamera().ToScreen(held[i]), at[i]), 0.1f) << "gesture " << gesture;
            }
        }
        for (int i = 0; i < fingers; ++i) The<Input>().Release(i, at[i]);
        Frames(40);
    }
}

// The finger moves 30 pixels a frame to 90 and is lifted either at once or after 12 frames at
// rest. Only in the first case may the map glide on.
TEST_F(MapTest, GlidesOnUnlessTheFingerRested) {
    Play();
    for (const int rest : {0, 12}) {
        PlaceCamera(Game().Get<MoveAreaBounds>().Value.Centre());
        const Vec2 from = The<Stage>().Screen() / 2;
        The<Input>().Press(0, from);
        Frames(1);
        for (int step = 1; step <= 3; ++step) {
            The<Input>().Move(0, from + Vec2{0, 30.0f * static_cast<float>(step)});
            Frames(1);
        }
        Frames(rest);
        The<Input>().Release(0, from + Vec2{0, 90});
        std::vector<float> ways;
        for (int frame = 0; frame < 3; ++frame) {
            // The world origin serves as a mark on the map: how far it moves on the screen in a
            // frame is the speed of the glide.
            const Vec2 before = MapCamera().ToScreen({});
            Frames(1);
            ways.push_back(MapCamera().ToScreen({}).Y - before.Y);
        }
        // The glide starts at the finger's 30 pixels a frame and keeps 0.7225 of its speed with
        // each frame: 30, 21.675, 15.66.
        const std::vector<float> wanted = rest ? std::vector<float>{0, 0, 0} : std::vector<float>{30, 21.675f, 15.66f};
        for (int i = 0; i < 3; ++i) EXPECT_NEAR(ways[i], wanted[i], 0.1f) << "rested " << rest << ", frame " << i;
    }
}

// misses counts across the whole test, so each expectation builds on the taps before it: 1 after
// the closed item, 2 after the trembling finger, 3 after the tap beside a find.
TEST_F(MapTest, OnlyTapsOnWhatCanBeFoundFindSomething) {
    Play();
    const auto itemIn = [](bool unlocked) {
        for (const GameEntity item : Game().Group(UncollectedItemsMatcher)) {
            if (IsOnUnlockedArea(item) == unlocked) return item;
        }
        return GameEntity();
    };
    const GameEntity open = itemIn(true), closed = itemIn(false);
    // Nobody can look there with fingers, yet.
    const auto lookAt = [](GameEntity item) {
        Game().Replace(MoveAreaBounds{Rect::Around({}, {1000, 1000})});
        PlaceCamera(item.Get<Position3>().Value.XY());
    };

    lookAt(closed);
    Frames(2);
    Tap(OnScreen(closed));
    Frames(6);
    EXPECT_FALSE(closed.Has<Collected>());
    EXPECT_EQ(misses, 1) << "under the clouds";

    lookAt(open);
    Frames(2);
    const Vec2 at = OnScreen(open);
    // A path of 60 pixels makes this a drag, so it is neither a find nor a miss even though it
    // starts on the item.
    The<Input>().Press(0, at);
    Frames(1);
    The<Input>().Move(0, at + Vec2{0, 60});
    Frames(1);
    The<Input>().Release(0, at + Vec2{0, 60});
    Frames(40);
    EXPECT_FALSE(open.Has<Collected>()) << "the map was dragged by it";
    EXPECT_EQ(misses, 1);

    Tap(OnScreen(open));
    Frames(1);
    EXPECT_FALSE(open.Has<Collected>()) << "not before the finger is lifted";
    Frames(1);
    EXPECT_TRUE(open.Has<Collected>()) << "in the frame of the tap";
    Frames(5);
    // About 8.5 pixels from the find and shortly after it, so it passes as the second half of a
    // double tap.
    Tap(OnScreen(open) + Vec2{6, 6});
    Frames(6);
    EXPECT_EQ(misses, 1) << "by a double tap";
    // Nothing is left there, and only one tap is excused.
    The<Input>().Press(0, at);
    Frames(1);
    // Too short a way for a drag, unlike the 60 pixels above. It therefore still counts as a tap,
    // and as a miss where nothing lies.
    The<Input>().Move(0, at + Vec2{2, 2});
    Frames(1);
    The<Input>().Release(0, at + Vec2{2, 2});
    Frames(6);
    EXPECT_EQ(misses, 2) << "by a finger that trembles";

    const GameEntity other = itemIn(true);
    TapOn(other);
    // 45 pixels away is too far to be excused as a double tap of the find.
    Tap(OnScreen(other) + Vec2{0, 45});
    Frames(6);
    EXPECT_TRUE(other.Has<Collected>());
    EXPECT_EQ(misses, 3) << "beside a find";
}

// A finger rests on a thing to find.
TEST_F(MapTest, APressTapsUnlessAPinchOrAPopupComesBetween) {
    Play();
    const GameEntity item = ItemsToFindOnUnlockedAreas().front();
    const Vec2 other{700, 1200}, moved{760, 1260};
    const auto pressOther = [&] {
        The<Input>().Press(1, other);
        Frames(1);
    };
    const auto pinch = [&] {
        pressOther();
        The<Input>().Move(1, moved);
        Frames(1);
    };
    const auto liftOther = [&] {
        The<Input>().Release(1, moved);
        Frames(1);
    };
    struct Case {
        const char* Name;
        std::function<void()> Meanwhile;
        bool IsFound = false;
    };
    // The cases share one item, so the one that finds it has to be last; the three before must
    // leave it unfound.
    const Case cases[] = {
        {"a pinch that it ends", pinch},
        {"a pinch that the other finger ends", [&] { pinch(), liftOther(); }},
        {"a popup opens", [] { CreateGamePopup("HomeConfirmPopup"); }},
        {"another finger rests elsewhere", pressOther, true},
    };
    for (const Case& c : cases) {
        PlaceCamera(item.Get<Position3>().Value.XY());
        Frames(2);
        The<Input>().Press(0, OnScreen(item));
        Frames(1);
        c.Meanwhile();
        Frames(10);
        The<Input>().Release(0, OnScreen(item));
        Frames(2);
        // Runs in each case, even if finger 1 was lifted before or did not touch at all, so the
        // next case starts with no finger down.
        liftOther();
        Frames(6);
        EXPECT_EQ(item.Has<Collected>(), c.IsFound) << c.Name;
        EXPECT_EQ(misses, 0) << c.Name;
        The<ModalService>().CloseAllPopups();
        Frames(60);
    }
}

// The second tap of a double click falls on the map. It may find something there, and is no miss otherwise.
TEST_F(MapTest, ADoubleClickThatClosesAPopupMissesNothing) {
    Play();
    Game().Replace(MoveAreaBounds{Rect::Around({}, {1000, 1000})});
    const GameEntity item = ItemsToFindOnUnlockedAreas().front();
    // The empty place comes first: the round with the item finds it, and it must be unfound until
    // then.
    for (const bool isThere : {false, true}) {
        CreateGamePopup("HomeConfirmPopup");
        Frames(60);
        const Widget button = The<Interface>().FindToTap("HomeConfirmPopup/Close");
        const Vec2 at = The<Views>().On(CanvasType::Game).ToScreen(button.Centre());
        const Vec2 place = item.Get<Position3>().Value.XY() + Vec2{0, isThere ? 0.0f : 500.0f};
        // Moves the camera so that place lies under the button and not in the middle of the
        // screen. If the button is 2 units right of the middle, the camera goes 2 units left of
        // place.
        PlaceCamera(place + MapCamera().ToWorld(The<Stage>().Screen() / 2) - MapCamera().ToWorld(at));
        Frames(2);
        Tap(at);
        Frames(15);
        // The popup took the first tap; this one at the same spot reaches the map.
        Tap(at);
        Frames(6);
        EXPECT_EQ(item.Has<Collected>(), isThere);
        EXPECT_EQ(misses, 0);
    }
}

// Whatever fingers do, nothing gets lost, locked or doubled.
TEST_F(MapTest, SurvivesAnyFingers) {
    Play();
    RandomService random(7);
    for (int frame = 0; frame < 6000; ++frame) {
        const int finger = random.Int(0, 5);
        const Vec2 at = random.Point(Vec2{0, 0}, The<Stage>().Screen());
        switch (random.Int(0, 6)) {
            case 0:
                The<Input>().Press(finger, at);
                break;
            case 1:
                The<Input>().Release(finger, at);
                break;
            case 2:
                The<Input>().Cancel(finger);
                break;
            case 3:
                The<Input>().Scroll({0, random.Float(-2, 2)});
                break;
            default:
                The<Input>().Move(finger, at);
        }
        Frames(1);
        // Sets the size of the screen twelve times, at frames 0, 500 and so on to 5500, also while
        // fingers may be down.
        if (frame % 500 == 0) Resize(random.Bool(0.5f) ? Vec2{1080, 1920} : Vec2{900, 1200});
        // The view must not leave the open part of the map. The bounds are grown by 0.01 to allow
        // for rounding.
        const Rect seen = SeenByPlayer(), open = Game().Get<MoveAreaBounds>().Value.Grown(0.01f);
        ASSERT_TRUE(open.Contains(seen.Min) && open.Contains(seen.Max)) << "frame " << frame;
    }
    // Lifts what may still be down. Only then can the map come to rest and a plain tap be tried.
    for (int finger = 0; finger < 5; ++finger) The<Input>().Release(finger, {});
    Resize({1080, 1920});
    ASSERT_TRUE(game.RunUntil([] { return !IsCameraLocked(); }));
    Frames(60);

    EXPECT_FALSE(Game().Has<InputCurrentFingerId>());
    // The random taps may have found things, so the tap below is measured against this count.
    const int found = FoundCount();
    const GameEntity item = ItemsToFindOnUnlockedAreas().front();
    PlaceCamera(item.Get<Position3>().Value.XY());
    Frames(2);
    Tap(OnScreen(item));
    Frames(2);
    EXPECT_EQ(FoundCount(), found + 1);
}

TEST_F(MapTest, PairsAreFoundTogether) {
    Play([](GameModeData& mode) { mode.HasPairGameplay = true; });
    const std::vector<ItemGroup> groups = ItemGroups(true);
    const GameEntity bell = groups[0].Items[0], otherBell = groups[0].Items[1], key = groups[1].Items[0];
    struct Case {
        const char* Name;
        std::vector<GameEntity> Tapped;  // in one frame
        std::vector<GameEntity> Selected, Found;
    };
    // Each case goes on from the state that the one before has left, so their order matters.
    const Case cases[] = {
        {"the first half is selected", {bell}, {bell}, {}},
        {"another item takes over", {key}, {key}, {}},
        {"and so does the first one again", {bell}, {bell}, {}},
        {"the other half finds both; more than one tap cannot count", {otherBell, key}, {}, {bell, otherBell}},
        {"what did not count can be tapped again", {key}, {key}, {bell, otherBell}},
    };
    // Leaves bell selected, which is also where the first case begins: a click on the selected
    // half keeps it selected.
    for (int tap = 0; tap < 2; ++tap) {
        TapOn(bell);
        Frames(40);
    }
    EXPECT_EQ(misses, 0) << "the selected half is tapped again";
    for (const Case& c : cases) {
        // Sets the mark of a click directly, because this allows two clicks in one frame. Of
        // otherBell and key only the first counts, so key ends neither found nor selected.
        for (const GameEntity item : c.Tapped) item.Set<CollectableClicked>(true);
        Frames(2);
        EXPECT_EQ(Game().Group(All<PairModeSelected>()).Entities(), c.Selected) << c.Name;
        EXPECT_EQ(Game().Group(CollectedItemsMatcher).Entities(), c.Found) << c.Name;
        EXPECT_EQ(Game().Has<PairModeSelectedGroup>(), !c.Selected.empty()) << c.Name;
    }
}

TEST_F(MapTest, BoostersMarkItems) {
    Play();
    const GameEntity item = ItemsToFindOnUnlockedAreas().front();
    CollectableView& view = *ViewOf<CollectableView>(item);
    const auto has = [&](const char* mark) { return view.Owner().Find(mark) != nullptr; };
    const auto white = [&] { return view.Sprites().front()->Shown().White; };
    const Vec3 size = view.Shape().LocalScale();

    item.Set<CompassTarget>(true);
    Frames(2);
    EXPECT_FALSE(has("CollectableTargetArrowView")) << "only who learns the compass is shown what it means";
    // The target is taken away and set anew, so that it is marked while the tutorial is on.
    item.Set<CompassTarget>(false);
    Game().Set<CompassTutorialActive>(true);
    item.Set<CompassTarget>(true);
    item.Set<DartTarget>(true);
    Frames(2);
    EXPECT_TRUE(has("CollectableTargetArrowView") && has("DartsTargetCircleView"));

    item.Add(LanternAffectedCollectable{.HighlightTimerValue = 10});
    Frames(80);
    EXPECT_GT(white(), 0.1f);
    EXPECT_GT(view.Shape().LocalScale().X, size.X);
    item.Remove<LanternAffectedCollectable>();
    // The white fades: 5 frames after the removal some is left, 65 frames after it there is none
    // and the size is back.
    Frames(5);
    EXPECT_GT(white(), 0.1f) << "it does not go out at once";
    Frames(60);
    EXPECT_EQ(white(), 0);
    EXPECT_EQ(view.Shape().LocalScale(), size);

    // Takes the colour out of the map. The outline must then be dark, with red below 0.3, to stand
    // out from the grey.
    MapCamera().Grade.Saturation = 0;
    item.Add(LanternAffectedCollectable{.HighlightTimerValue = 10});
    item.Set<Outline>(true);
    Frames(20);
    EXPECT_LT(view.Sprites().front()->Shown().OutlineTint.R, 0.3f) << "orange would be as grey as the map";
    item.Set<CollectableClicked>(true);
    Frames(3);
    EXPECT_FALSE(has("CollectableTargetArrowView") || has("DartsTargetCircleView"));
    EXPECT_FALSE(item.Has<CompassTarget>() || item.Has<DartTarget>());
    EXPECT_EQ(white(), 0);
}

TEST_F(MapTest, AModeChangesThePictureOfItsMapsOnly) {
    // Declared outside the lambda because the mode keeps a pointer to it, which has to stay valid
    // while the map is played.
    PostEffectData night;
    Play([&](GameModeData& mode) {
        // Of three overrides the first one for park applies alone: saturation becomes 0, the blur
        // of 9 from the second is ignored, and the brightness of the default profile is not mixed
        // in.
        night = {.DefaultVolumeProfile = {.Grade = {.Brightness = 0.5f}},
                 .VolumeOverrides = {{{"harbour", FindWorld("harbour")}, {.Blur = 3}},
                                     {{"park", FindWorld("park")}, {.Grade = {.Saturation = 0}}},
                                     {{"park", FindWorld("park")}, {.Blur = 9}}}};
        mode.HasPostEffects = true;
        mode.PostEffectData = {"Night", &night};
    });
    EXPECT_EQ(MapCamera().Grade, ColorGrade{.Saturation = 0}) << "the first that names the world";
    EXPECT_EQ(MapCamera().Blur, 0);
    GoBackHome();
    ASSERT_TRUE(game.RunUntil([] { return !IsPlayingMap(); }));
    EXPECT_EQ(MapCamera().Grade, ColorGrade{});
}

TEST_F(MapTest, AnEventAndADailyChallengeEndWithTheirMapAndNoLater) {
    Play();
    GameContext& context = Game();
    const MapData* harbour = ClassicMap(*FindWorld("harbour"));
    // The first round runs on the loaded map, the second while the load requested by the first is
    // still going on.
    for (const char* when : {"on a map", "during a load"}) {
        context.Replace(DailyEventMonthDataRecord{});
        context.Replace(PlayableTimeLimitedEvent{});
        // Clears both records at once, without a frame in between. Records set after this belong
        // to the next map and must survive its load.
        The<CustomLevelProvider>().UnloadCurrentMap();
        EXPECT_FALSE(context.Has<DailyEventMonthDataRecord>()) << when;
        EXPECT_FALSE(context.Has<PlayableTimeLimitedEvent>()) << when;

        // The next challenge is asked for in the same moment.
        context.Replace(DailyEventMonthDataRecord{});
        context.Create(LoadMapRequest{.MapData = harbour});
        Frames(3);
        EXPECT_TRUE(context.Has<LevelLoading>()) << when;
        EXPECT_TRUE(context.Has<DailyEventMonthDataRecord>()) << when;
    }
    ASSERT_TRUE(game.RunUntil([&] { return CurrentMap() == harbour && context.Has<MapPopulated>(); }));
    EXPECT_TRUE(context.Has<DailyEventMonthDataRecord>());
}

TEST_F(MapTest, OneOfSeveralRequestsIsLoadedAndNoneStays) {
    Play();
    GameContext& context = Game();
    const MapData *harbour = ClassicMap(*FindWorld("harbour")), *station = ClassicMap(*FindWorld("station"));
    // The request without a map is passed over, and harbour, the first that names one, gets
    // loaded. The cast gives the list one element type, since a bare nullptr would not match the
    // other pointers.
    for (const MapData* map : {static_cast<const MapData*>(nullptr), harbour, station}) {
        context.Create(LoadMapRequest{.MapData = map});
    }
    ASSERT_TRUE(game.RunUntil([&] { return CurrentMap() == harbour && context.Has<MapPopulated>(); }));
    EXPECT_TRUE(context.Group(All<LoadMapRequest>()).IsEmpty());
}

TEST_F(MapTest, AnAreaIsCompleteWithItsLastFindAndAfterAReload) {
    Play([](GameModeData& mode) { mode.HasTutorial = false; });
    const std::string id = CurrentMap()->Areas.front()->Id;
    // Looks the area up anew each time, as the entity may be another one after the second Play().
    const auto isComplete = [&] { return AreaById(id).Has<AreaComplete>(); };
    const auto time = saved::AreaCompletedDateTime[id];
    for (const GameEntity item : ItemsInArea(id)) {
        // Checked before each find, so also right before the last: one missing item keeps the area
        // incomplete and its time unset.
        EXPECT_FALSE(isComplete() || time.Exists());
        item.Set<Collected>(true);
        Frames(1);
    }
    EXPECT_TRUE(isComplete());
    const DateTime completed = time.Get();
    EXPECT_LT(DeviceTimeUtc() - completed, std::chrono::seconds(1));

    // Loads the map again with its finds. The area must come back as complete, yet the saved time
    // must stay that of the real last find.
    Play([](GameModeData& mode) { mode.HasTutorial = false; });
    EXPECT_TRUE(isComplete());
    EXPECT_EQ(time.Get(), completed);
}

TEST_F(MapTest, HintRequestsOfOneFrameCountOnce) {
    Play();
    // Two requests are made in each round, but the total goes to 1 and then 2, not to 2 and then
    // 4.
    for (const int total : {1, 2}) {
        Game().Create(HintRequest{});
        Game().Create(HintRequest{});
        Frames(2);
        EXPECT_EQ(Game().Get<MapTotalHints>().Value, total);
    }
}

TEST_F(MapTest, AModeThatCollectsGroupsItselfReportsNone) {
    for (const bool overrides : {false, true}) {
        Play([&](GameModeData& mode) {
            mode.HasTutorial = false;
            // Without it the second round would begin with the finds of the first.
            mode.AlwaysResetProgress = true;
            mode.HasCustomCollectLogic = true;
            mode.HasCustomCollectLogicOverrideGroupCollection = overrides;
        });
        const std::vector<GameEntity> items = Game().Group(UncollectedItemsMatcher).Entities();
        for (const GameEntity item : items) {
            if (item.Get<ItemId>().Value == items.front().Get<ItemId>().Value) item.Set<Collected>(true);
        }
        Frames(2);
        EXPECT_EQ(Game().Get<LevelTrackingInfo>().CollectedGroups, overrides ? 0 : 1);
    }
}

TEST_F(MapTest, ASegmentKeepsThePlacesThatLieInItsMiddle) {
    Play();
    const GameEntity area = Game().Group(PlayableAreaMatcher).Entities().front();
    AreaData segment = *area.Get<AreaDataRecord>().Value;
    segment.IsAreaSegmented = true;
    const Vec2 origin = area.Get<Position3>().Value.XY();
    const Vec3 far{500, 0, 0};
    // Stands 500 units to the right of the area's origin, so a placement whose parent it is gets
    // shifted by that much.
    ViewOf<MapAreaView>(area)->Owner().NewChild("Cart").SetWorldPosition(origin + far.XY());

    const std::string id = Game().Get<MapItemsData>().Value.begin()->first;
    auto content = std::make_shared<AreaContentData>();
    // 0 lies at the origin and 1 far outside. 2 hangs on the cart and is carried out to 500, while
    // 3 starts at -500 and is carried back to the origin. 4 names a parent that does not exist and
    // has no position. That leaves 0 and 3.
    content->Batches[0].Collectables = {
        {.Id = id}, {.Id = id, .Position = far}, {.Id = id}, {.Id = id, .Position = {-500, 0, 0}}, {.Id = id}};
    content->Batches[0].Collectables[2].Parent = content->Batches[0].Collectables[3].Parent = "/Area park/Cart";
    content->Batches[0].Collectables[4].Parent = "Missing";
    // Remembers the real data, because segment is a local variable; the pointer is put back at the
    // end, before segment goes out of scope.
    const AreaData* whole = std::exchange(area.Get<AreaDataRecord>().Value, &segment);
    area.Replace(AreaContentDataRecord{content});
    DestroyMapObjects();
    Frames(2);
    Population population(*CurrentMap());
    while (population.HideNext()) {
    }

    std::set<int> kept;
    for (const GameEntity item : Game().Group(CollectableItemsMatcher)) {
        // The shuffle may carry items to other areas. The original area and the index stay with
        // the item and so tell which placement was kept.
        if (item.Get<CollectableOriginalAreaId>().Value == segment.Id) kept.insert(item.Get<CollectableIndex>().Value);
    }
    EXPECT_EQ(kept, (std::set{0, 3}));
    area.Get<AreaDataRecord>().Value = whole;
}

TEST_F(MapTest, AMatchFindsOnlyWhileItIsOn) {
    Play([](GameModeData& mode) {
        mode.Type = GameMode::Pvp;
        mode.HasTutorial = false;
    });
    GameContext& game = Game();
    const std::vector<GameEntity> items = ItemsToFindOnUnlockedAreas();
    const GameEntity coin = game.Create(Collectable{}, HiddenCoin{});
    const auto tap = [&](GameEntity thing) {
        thing.Set<CollectableClicked>(true);
        Frames(2);
        return thing.Has<Collected>();
    };
    const GameEntity pickup =
        game.Create(Collectable{}, CollectableConsumable{FindBooster(ConsumableType::Compass), 1});
    // || tries the pickup only after the item was refused, which is the outcome wanted here, so
    // both are tried.
    EXPECT_FALSE(tap(items[0]) || tap(pickup));
    EXPECT_TRUE(tap(coin)) << "coins are found at any time";
    // From here on the match collects, and the clicks refused before must not block new ones.
    game.Replace(PvpActiveGameState{PvpGameState::Collecting});
    EXPECT_TRUE(tap(items[0]) && tap(pickup)) << "they can be tapped again";
}

TEST_F(MapTest, AJourneyServesWhoHasTheLeastPatience) {
    Play([](GameModeData& mode) {
        mode.Type = GameMode::Journey;
        mode.HasTutorial = false;
    });
    GameContext& game = Game();
    const std::vector<GameEntity> bells = ItemGroups(true)[0].Items;
    const auto canBeTapped = [&] { return ViewOf<CollectableView>(bells[0])->CanBeTapped(); };
    const auto order = [&](float patience) {
        return game.Create(JourneyOrder{.OrderStatus = JourneyOrderStatus::WaitingForOrder,
                                        .RequiredOrderCount = 1,
                                        .OrderItemData = bells[0].Get<ItemDataRecord>().Value,
                                        .CustomerPatiencePercentage = patience});
    };
    EXPECT_FALSE(canBeTapped());
    // The patient order is created first, so serving by age would pick the wrong one.
    const GameEntity patient = order(0.8f), hasty = order(0.2f);
    EXPECT_TRUE(canBeTapped());
    bells[0].Set<CollectableClicked>(true);
    Frames(2);
    EXPECT_TRUE(bells[0].Has<Collected>());
    EXPECT_EQ(hasty.Get<JourneyOrder>().OrderStatus, JourneyOrderStatus::OrderFinished);
    EXPECT_EQ(patient.Get<JourneyOrder>().OrderStatus, JourneyOrderStatus::WaitingForOrder);
}

TEST_F(MapTest, AModeMayMakeUpWhatIsHidden) {
    Play([](GameModeData& mode) {
        mode.HasCustomLevelGenerator = true;
        mode.CustomLevelGenerator = Choice<LevelGenerator>(std::make_shared<OneInEachArea>());
    });
    // The generator hides one thing in each area, so 3 is the number of areas.
    EXPECT_EQ(ItemsCount(), 3);
    EXPECT_EQ(ItemGroups()[0].Items.size(), 3) << "all of one kind";
}

TEST_F(MapTest, ItsEndIsPlayedBeforeThePopupComes) {
    Play();
    GameContext& game = Game();
    const auto find = [&] {
        for (const GameEntity item : game.Group(UncollectedItemsMatcher).Entities()) item.Set<Collected>(true);
        Frames(2);
    };
    // The end is being played while an entity with a TaskCompletionSource exists that is not
    // marked as destroyed.
    const auto isPlayed = [&] { return !game.Group(All<TaskCompletionSource>().None<Destroyed>()).IsEmpty(); };
    find();
    EXPECT_TRUE(isPlayed());
    The<Input>().KeyDown("Escape");  // it must not lead past the reward
    The<Input>().KeyUp("Escape");
    Frames(60);
    EXPECT_FALSE(The<ModalService>().HasAnyModalUi());
    ASSERT_TRUE(this->game.RunUntil([] { return The<ModalService>().HasAnyModalUi(); }));
    ASSERT_TRUE(this->game.RunUntil([&] { return !isPlayed(); }));

    // Whoever goes home meanwhile hears no more of it.
    The<ModalService>().CloseAllPopups();
    // Starts the map over, as its end can only be played again with items left to find.
    game.Create(MapRespawnRequest{});
    ASSERT_TRUE(this->game.RunUntil([&] { return game.Has<MapPopulated>() && FoundCount() == 0; }));
    find();
    game.Create(HomeRequest{});
    ASSERT_TRUE(this->game.RunUntil([&] { return !CurrentMap(); }));
    // Long enough for a late popup to appear, which the exact list of open views below would
    // reveal.
    Frames(300);
    EXPECT_FALSE(isPlayed());
    std::vector<std::string_view> open;
    for (const View* view : The<Interface>().OpenViews()) open.push_back(view->TemplateName());
    // The gift comes with the first completed world.
    EXPECT_EQ(open, (std::vector<std::string_view>{"DailyBonusPopup", "Trovara MainMenu"}));
}

TEST_F(MapTest, ANewRoundBeginsWhereTheFirstDid) {
    Play([](GameModeData& mode) { mode.HasTutorial = false; });
    const Vec2 start = SeenByPlayer().Centre();
    PlaceCamera(Game().Get<MoveAreaBounds>().Value.Min);
    Frames(2);
    // Makes sure the camera has really left the start, or the last check would prove nothing.
    EXPECT_GT(Distance(SeenByPlayer().Centre(), start), 2);
    Game().Create(MapRespawnRequest{});
    Frames(150);
    EXPECT_LT(Distance(SeenByPlayer().Centre(), start), 0.5f);
}

// When time has run out there is an hourglass, one for a video, or a new beginning.
TEST_F(MapTest, ACountdownEndsAndThePlayerGoesOnOrBeginsAgain) {
    The<RemoteValues>().Set("fendral_rewarded_enabled", "true");
    Play(
        [](GameModeData& mode) {
            mode.HasTutorial = false;  // the timer stands still during one
            mode.HasTimer = mode.UseHourglassPercentSeconds = true;
            mode.HourglassPercentSeconds = 2;
        },
        3);
    GameContext& state = Game();
    SetConsumableAmount(ConsumableType::Hourglass, 1, "test");
    // One find, so that going on can be told from beginning again: the count stays 1 in the first
    // three cases and falls to 0 in the last.
    ItemsToFindOnUnlockedAreas().front().Set<CollectableClicked>(true);
    // Waits until the widget can be tapped and then taps it at its place on the screen. A failed
    // ASSERT_TRUE leaves only this lambda, not the test.
    const auto press = [this](const char* widget) {
        ASSERT_TRUE(game.RunUntil([&] { return The<Interface>().FindToTap(widget); })) << widget;
        const Widget button = The<Interface>().FindToTap(widget);
        Tap(button.Owner()->OwnCanvas().ToScreen(button.Centre()));
        Frames(3);
    };

    struct Case {
        const char* Name;
        bool HasVideo;
        std::vector<const char*> Pressed;
        float Seconds;  // on the clock then
        int Found;
    };
    // The cases follow on from each other. The first spends the only hourglass, so the later ones
    // depend on a video; after the second the clock still stands at 0, which is where the third
    // begins.
    const Case cases[] = {
        {"an hourglass", false, {"AddTime"}, 10, 1},
        {"no video", false, {"AddTime", "NoAdsPopup/Close"}, 0, 1},
        {"a video", true, {"AddTime"}, 10, 1},
        {"once more from the beginning", true, {"MissOut"}, 3, 0},
    };
    for (const Case& c : cases) {
        SCOPED_TRACE(c.Name);
        ASSERT_TRUE(game.RunUntil([&] { return state.Has<LevelTimerStopped>(); }));
        Frames(3);
        EXPECT_EQ(state.Get<LevelTimerStoppedTime>().Value, 0);
        EXPECT_EQ(saved::TimeModeCountdown["park"].Get(), 0);
        EXPECT_TRUE(IsFailed(*CurrentMap()));
        using enum SimulatedAnswer::Kind;
        The<AdNetworkOnDesk>().SetAnswer("rewarded", "", {c.HasVideo ? Fill : FailsToShow});
        Frames(60);  // the next video loads
        const View& timeout = *ViewOf<UiView>(The<ModalService>().GetTopModalEntity());
        const Widget score = timeout.Part<TimeoutScoreView>()->Root();
        EXPECT_EQ(score.Child(score.Child(0).IsShown() ? 0 : 1).Text(), "1 of 63 found");
        for (const char* widget : c.Pressed) press(widget);
        // In the case that ends at 0 seconds the timer stays stopped, so there is nothing to wait
        // for.
        ASSERT_TRUE(game.RunUntil([&] { return c.Seconds == 0 || !state.Has<LevelTimerStopped>(); }));
        Frames(2);
        EXPECT_EQ(state.Get<LevelTimer>().Value, c.Seconds);
        EXPECT_EQ(IsFailed(*CurrentMap()), c.Seconds == 0);
        EXPECT_EQ(FoundCount(), c.Found);
        EXPECT_EQ(HeldAmount(ConsumableType::Hourglass), 0);
    }
}
