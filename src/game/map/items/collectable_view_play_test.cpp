/*
 * Plays maps in different modes and checks how item views are drawn, take taps and react to a
 * find. One test swaps in a generated level, so that masks and a generic place lie at known
 * positions. Others add a pickup from a template registered on the spot, or use an item that the
 * level has anyway. Records are changed directly, and frames are run before the results are
 * checked where the views need time to follow.
 */
#include "game/map/items/collectable_view.h"

#include "base/core/log.h"
#include "base/records/fields.h"
#include "base/records/problems.h"
#include "engine/scene/sprite_view.h"
#include "engine/scene/templates.h"
#include "game/map/nearest_items.h"
#include "game/map/pickup_records.h"
#include "game/map/placement/map_objects.h"
#include "game/model/items/item_data.h"
#include "game/model/levels/level_design.h"
#include "game/model/levels/level_generator.h"
#include "game/model/products/boosters.h"
#include "game/model/products/consumable_data.h"
#include "game/model/worlds/map_user_data.h"
#include "testing/map_test.h"

namespace {

// In the first area: an item inside a mask, one outside another mask, a plain one, and a generic place.
struct MaskedDesign : LevelGenerator {
    // Areas other than the park come out empty, so the test's counts rest on the park alone. The
    // list of items must not be empty.
    AreaContentData Generate(const AreaContentData& drawn, const AreaData& area,
                             const ItemListData& items) const override {
        AreaContentData made{.Id = drawn.Id};
        if (area.Id != "park") return made;
        // The items share one id, so the test tells them apart by their index in the batch.
        const std::string& id = items.Items.front()->Id;
        made.Batches[0] = {.Collectables = {{.Id = id, .Position = {-1, 0, 0}, .Mask = Masking::Inside},
                                            {.Id = id, .Position = {1, 0, 0}, .Mask = Masking::Outside},
                                            {.Id = id, .Position = {0, 2, 0}}},
                           .GenericCollectables = {{.Position = {0, -2, 0}}},
                           .Masks = {{.Id = "Mask_Round", .Position = {-1, 0.4f}, .Scale = {1, 1}},
                                     {.Id = "Mask_Round", .Position = {1, -0.6f}, .Scale = {1, 1}}}};
        return made;
    }
};
// The design has no settings, so there are no fields to describe.
template <class F>
void Fields(F&, MaskedDesign&) {}

// Needs two taps, floats above its place and stays when it is found.
class StubbornView : public CollectableView {
public:
    void SetClicked() override {
        // The first tap is swallowed, because the item is marked as clicked only by the base
        // class.
        if (++taps == 2) CollectableView::SetClicked();
    }
    std::function<void()> Ended;

private:
    void Place() override {
        // The base must run first: it sets the position from the entity's record, so the 0.25 is
        // added once and does not pile up with each call.
        CollectableView::Place();
        Owner().SetLocalPosition(Owner().LocalPosition() + Vec3{0, 0.25f, 0});
    }
    // Leaving out the base class means no effect and no hiding.
    void ShowFound() override { SetInteractable(false); }
    void OnUnlinked() override {
        if (Ended) Ended();
    }

    int taps = 0;
};

class CollectableViewTest : public MapTest {
protected:
    // A pickup in the middle of the screen, whose template has a sprite and a collider of its own.
    GameEntity AddPickup(std::string_view viewClass) {
        // The template names the view's class, so a class of the test's own must be registered
        // before this is called.
        Problems problems;
        // Doubled braces are literal ones for the formatter. Only the single pair takes the class
        // name.
        The<Templates>().Add("Pickup",
                             fmt::format(R"({{"Components": {{"{}": {{}}, "CircleCollider": {{}},
            "SpriteView": {{"Picture": "mark-hint", "Layer": "Flying", "Order": 7}}}}}})",
                                         viewClass),
                             "pickup.json", problems);
        EXPECT_EQ(problems.Text(), "");
        const Vec2 middle = SeenByPlayer().Centre();
        const GameEntity pickup = CreateBaseCollectableEntity(Vec3(middle), middle);
        pickup.Add(CollectableConsumable{FindBooster(ConsumableType::Compass), 1});
        pickup.Add(Asset{"Pickup"});
        // The view is made and linked during these frames, and the tests look it up right
        // afterwards.
        Frames(2);
        return pickup;
    }

    // A member, because the view may call back after the locals of the test body are gone.
    bool hasEnded = false;
};

TEST_F(CollectableViewTest, GenericPlacesStayHiddenAndMasksCutItems) {
    Play([](GameModeData& mode) {
        // Without unlock requirements the park is open from the start and its items can be tapped.
        mode.HasTutorial = mode.HasAreaUnlockRequirements = false;
        mode.HasCustomLevelGenerator = true;
        mode.CustomLevelGenerator = Choice<LevelGenerator>(std::make_shared<MaskedDesign>());
    });
    const GameContext& state = Game();
    const GameEntity place = state.Group(GenericCollectableItemsMatcher).First();
    const CollectableView& placeView = *ViewOf<CollectableView>(place);
    // A tap on the hidden place has to count as a miss.
    TapOn(place);
    EXPECT_EQ(placeView.Sprites().size(), 1) << "it has a template";
    EXPECT_FALSE(placeView.Owner().IsOn() || place.Has<CollectableClicked>());
    EXPECT_EQ(misses, 1);
    EXPECT_EQ(ItemsCount(), 3);

    const auto masks = [&] {
        std::vector<Vec2> centres;
        for (const GameEntity mask : state.Group(All<Mask>())) {
            const SpriteView& sprite = *ViewOf<WorldView>(mask)->Owner().Get<SpriteView>();
            if (sprite.Shown().Masking == Masking::Mask) centres.push_back(sprite.Owner().WorldPosition().XY());
        }
        // Sorted from left to right, so that the comparison does not depend on the order of the
        // group.
        std::ranges::sort(centres, {}, &Vec2::X);
        return centres;
    };
    // The design's positions are relative to the area, so its origin is added.
    const Vec2 origin = AreaById("park").Get<Position3>().Value.XY();
    const std::vector<Vec2> placed = {origin + Vec2{-1, 0.4f}, origin + Vec2{1, -0.6f}};
    EXPECT_EQ(masks(), placed);
    for (const GameEntity item : ItemsInArea("park")) {
        const int index = item.Get<CollectableIndex>().Value;
        // In the order of the batch, which is also that of the item's index.
        const Masking wanted[] = {Masking::Inside, Masking::Outside, Masking::None};
        EXPECT_EQ(ViewOf<CollectableView>(item)->Sprites().front()->Shown().Masking, wanted[index]);
        // The plain item is left alone, so two of the three are found.
        if (wanted[index] != Masking::None) TapOn(item);
    }
    EXPECT_EQ(FoundCount(), 2);
    EXPECT_EQ(CollectedItemPlaces("park", "park").size(), 2) << "the place is not saved";

    Restart();
    // The level is generated again after the restart, and must yield the place and the masks once,
    // not twice.
    EXPECT_EQ(state.Group(All<GenericCollectable>()).Count(), 1);
    EXPECT_EQ(masks(), placed);
}

TEST_F(CollectableViewTest, APickupShowsItsOwnSpriteAndCanBeTapped) {
    Play([](GameModeData& mode) { mode.HasTutorial = false; });
    const GameEntity pickup = AddPickup("CollectableView");
    const CollectableView* view = ViewOf<CollectableView>(pickup);
    ASSERT_TRUE(view && view->Sprites().size() == 1);
    // A reference to the live sprite, so the checks below see the order after the record was
    // added.
    const Sprite& sprite = view->Sprites().front()->Shown();
    EXPECT_EQ(view->Owner().WorldPosition().XY(), pickup.Get<Position3>().Value.XY());
    // Added to the 7 of the template, which makes 17.
    pickup.Add(SortingOrder{10});
    Frames(1);
    EXPECT_EQ(std::pair(sprite.Layer, sprite.Order), std::pair(SortingLayer::Flying, 17));

    // While this lives, a logged error fails the test.
    const LogWatch watch{[](const LogLine& line) { EXPECT_LT(line.Level, LogLevel::Error) << line.Text; }};
    TapOn(pickup);
    EXPECT_TRUE(pickup.Has<Collected>());
    EXPECT_FALSE(view->Owner().IsOn());
    // A pickup does not count towards the found items of the map.
    EXPECT_EQ(FoundCount(), 0);
}

TEST_F(CollectableViewTest, ADerivedViewReplacesTapPlaceAndFind) {
    Play([](GameModeData& mode) { mode.HasTutorial = false; });
    The<Templates>().AddClass<StubbornView>("StubbornView");
    const GameEntity pickup = AddPickup("StubbornView");
    StubbornView& view = *ViewOf<StubbornView>(pickup);
    const Vec2 above = pickup.Get<Position3>().Value.XY() + Vec2{0, 0.25f};
    // The tolerance is well below the shift of 0.25, so a view without the shift would fail.
    EXPECT_LT(Distance(view.GetRenderersBounds().Centre(), above), 0.05f);

    // The first tap must leave the pickup alone and the second must collect it.
    for (const bool isFound : {false, true}) {
        TapOn(pickup);
        EXPECT_EQ(pickup.Has<Collected>(), isFound);
    }
    EXPECT_TRUE(view.IsVisible());
    // The found view still shows but no longer takes taps.
    EXPECT_TRUE(The<Stage>().CollidersAt(above).empty());
    view.SetVisible(false);
    EXPECT_FALSE(view.IsVisible());

    view.Ended = [this] { hasEnded = true; };
    pickup.Set<Destroyed>(true);
    // The view is not ended at once when its entity is marked.
    Frames(2);
    EXPECT_TRUE(hasEnded);
}

TEST_F(CollectableViewTest, AModeMayKeepFoundItemsVisible) {
    for (const bool keeps : {false, true}) {
        SCOPED_TRACE(keeps);
        Play([&](GameModeData& mode) {
            mode.HasTutorial = false;
            mode.KeepItemsVisibleAfterCollected = keeps;
            mode.CollectedItemsLayer = ObjectLayer::Collected;
        });
        const GameEntity item = GetNearestCollectables(Vec3(SeenByPlayer().Centre())).front();
        const CollectableView& view = *ViewOf<CollectableView>(item);
        item.Set<CollectableHintCircle>(true);
        const int found = FoundCount();
        TapOn(item);
        // The second tap must not count, whether the found item is hidden or still visible.
        TapOn(item);
        EXPECT_EQ(FoundCount(), found + 1);
        EXPECT_EQ(view.IsVisible(), keeps);
        EXPECT_EQ(view.Shape().Layer(), keeps ? ObjectLayer::Collected : ObjectLayer::Default);
        EXPECT_FALSE(view.Owner().Find("CollectableHintCircleView"));
        // The second round also meets items that were found in the first, so their views are
        // linked to entities that are found already.
        for (const GameEntity saved : Game().Group(CollectedItemsMatcher)) {
            EXPECT_EQ(ViewOf<CollectableView>(saved)->Owner().IsOn(), keeps) << "also a find of an earlier visit";
        }
    }
}

}  // namespace
