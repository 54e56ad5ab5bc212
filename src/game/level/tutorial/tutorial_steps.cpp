/*
 * Carries out the steps of a tutorial on a Lesson, which owns the screen entity and the
 * TutorialShown record on it. PlayStep picks a helper by the step's action: some change the record
 * or raise a request and are done at once, others return a task that lasts until a time or a
 * condition is reached. Steps depend on each other through the Lesson: focusing steps leave the
 * item in Focused for later pointing steps, and a new text takes the snapshot in Before that the
 * waits for finds, drags and zooms compare with. A text step therefore has to come before those
 * waits.
 */
#include "game/level/tutorial/tutorial_steps.h"

#include "base/core/log.h"
#include "engine/canvas/interface.h"
#include "engine/input/input.h"
#include "engine/scene/camera.h"
#include "engine/tween/tween.h"
#include "game/boosters/activation/booster_queries.h"
#include "game/boosters/activation/booster_records.h"
#include "game/map/camera/camera_records.h"
#include "game/map/map_queries.h"
#include "game/map/map_service.h"
#include "game/map/nearest_items.h"
#include "game/model/items/item_data.h"
#include "game/model/products/consumable_data.h"
#include "game/model/worlds/map_loading_options.h"
#include "game/model/worlds/world_data.h"
#include "ui/views/create_view.h"
#include "ui/views/ui_view.h"

namespace {

Logger logger{"Tutorial"};

Vec2 CameraPlace() { return MapCamera().Owner().WorldPosition().XY(); }

// --- says and points

void PointAt(TutorialShown& shown, const TutorialStepData& step, GameEntity thing) {
    // Both targets are written each time, so neither is left over from an earlier step. The screen
    // prefers the entity and uses the widget id only if the entity is empty.
    shown.Thing = thing;
    shown.Element = step.Target;
    // Set even if the thing is empty. The screen then stays clear when nothing can be seen at the
    // target, instead of darkening as a whole.
    shown.HasTarget = true;
    shown.Tint = step.Tint;
    shown.Hand = step.Hand;
}

// Pickups and the items of a hunt frenzy have no card, so a lesson never points at them.
bool HasCard(GameEntity item) { return item.Has<ItemId>(); }

void ShowPicture(TutorialShown& shown, GameEntity item) {
    // An empty entity or an id without data clears the picture, so the one of an earlier item
    // doesn't stay.
    const ItemData* data = item ? FindItemDataById(item.Get<ItemId>().Value) : nullptr;
    shown.Picture = data ? data->Icon.Key : std::string();
}

GameEntity CardOf(const std::string& itemId) {
    // Items on the map carry an ItemId as well. Leaving out Collectable and asking for a UiView
    // keeps the cards only.
    for (const GameEntity card : Game().Group(All<ItemId, ViewRecord>().None<Collectable, Destroyed>())) {
        if (card.Get<ItemId>().Value == itemId && ViewOf<UiView>(card)) return card;
    }
    return {};
}

// Points at the card of a nearby item of another kind than the last find.
void PointAtCard(Lesson& lesson, const TutorialStepData& step) {
    // Reads the ItemId of the last find, so whatever is stored in Focused must have one.
    const auto isOtherKind = [&](GameEntity item) {
        return HasCard(item) && (!lesson.Focused || item.Get<ItemId>().Value != lesson.Focused.Get<ItemId>().Value);
    };
    const Vec3 middle(SeenByPlayer().Centre());
    std::vector<GameEntity> nearest = GetNearestCollectables(middle, {.Filter = isOtherKind});
    // If just one kind is left nearby, a card of the same kind is better than none. If no item
    // qualifies at all, the record keeps its earlier target.
    if (nearest.empty()) nearest = GetNearestCollectables(middle, {.Filter = HasCard});
    if (nearest.empty()) return;
    lesson.Focused = nearest.front();
    const std::string& id = lesson.Focused.Get<ItemId>().Value;
    Game().Create(CollectableFocused{id});
    ShowPicture(lesson.Shown(), lesson.Focused);
    PointAt(lesson.Shown(), step, CardOf(id));
}

void HideUi(TutorialShown& shown, const TutorialStepData& step) {
    // An awaited tap is withdrawn whatever the flags say, which also ends a WaitArrowClick that is
    // polling for it.
    shown.Offer = TutorialOffer::None;
    if (step.HideArrow) shown.Hand = TutorialHand::None;
    if (step.HideMasks) shown.Tint = 0;
    if (step.HideText) {
        shown.Text.clear();
        shown.Picture.clear();
    }
    // The hand and the hole in the tint share one target.
    if (step.HideArrow && step.HideMasks) {
        shown.Thing = {};
        shown.Element.clear();
        shown.HasTarget = false;
    }
}

Task<> AnimateItemsList(Scope& tutorial, const TutorialStepData& step) {
    const Widget list = The<Interface>().FindById("ItemsList");
    Tweens& tweens = The<Tweens>();
    // The list moves 40 units to one side, 40 to the other and back to its place, 0.35 + 0.35 +
    // 0.5 = 1.2 seconds in all. The step itself lasts for step.Seconds, independently of that
    // length and of the delay.
    const Tween slide = tweens.Sequence(tutorial);
    slide.Append(tweens.To<WidgetShift>(list, {-40, 0}, 0.35)).Append(tweens.To<WidgetShift>(list, {40, 0}, 0.35));
    slide.Append(tweens.To<WidgetShift>(list, {}, 0.5)).Delay(step.Delay).On(Time::Real);
    // A list that was left half way would stay there.
    slide.OnKill([list] { list.SetShift({}); });
    co_await Seconds(step.Seconds, Time::Real);
}

// --- moves

void MoveCamera(Vec2 to) { Game().Holder<CameraRecord>().Replace(CameraTargetPosition{Vec3(to)}); }

Task<> Focus(Scope&, Lesson& lesson, GameEntity item) {
    // Without an item the step ends at once, and Focused and the picture keep their earlier
    // values.
    if (!item) co_return;
    lesson.Focused = item;
    ShowPicture(lesson.Shown(), item);
    Game().Create(CollectableFocused{item.Get<ItemId>().Value});
    MoveCamera(item.Get<Position3>().Value.XY());
    // A fixed wait: the camera isn't asked whether it has arrived.
    constexpr double UntilThere = 1.5;
    co_await Seconds(UntilThere);
}

GameEntity ItemWith(const std::string& id, int index) {
    // Several items can share one group id, and the index tells them apart. If none matches, the
    // empty result makes Focus do nothing.
    for (const GameEntity item : ItemsOfGroup(id)) {
        if (item.Get<CollectableIndex>().Value == index) return item;
    }
    return {};
}

// A quick player may have found everything there, so it is only a warning.
GameEntity StartItem(std::string_view step) {
    // The first area in the map's options counts as the start, so a map with at least one area
    // must be loaded.
    const AreaData& start = *CurrentMapOptions()->Areas.front();
    const std::vector<GameEntity> nearest =
        GetNearestCollectables(Vec3(PositionOf(start)), {.Area = start.Id, .Filter = HasCard});
    if (!nearest.empty()) return nearest.front();
    logger.Warn("{}: can't find nearest collectables", step);
    return {};
}

// Picks another item if the player has already found it.
Task<> FocusStartItem(Scope& tutorial, Lesson& lesson) {
    GameEntity item;
    // The item can be found during the wait inside Focus, so this is checked afterwards. The loop
    // ends with an item that is still there, or when the start area has none left.
    do {
        item = StartItem("TutorialStepFocusStartItemData");
        co_await Focus(tutorial, lesson, item);
    } while (item && item.Has<Collected>());
}

void CollectNearestItem() {
    // Marks the item as clicked rather than removing it here.
    if (const GameEntity item = StartItem("TutorialStepCollectNearestItemData")) item.Set<CollectableClicked>(true);
}

// Stops short of the item and leaves the rest to the player.
Task<> MoveCameraTowardsNearestItem(Scope&, const TutorialStepData& step) {
    constexpr float Short = 6;
    const Vec2 from = LookedAt();
    const std::vector<GameEntity> nearest = GetNearestCollectables(Vec3(from));
    if (!nearest.empty()) {
        const Vec2 to = nearest.front().Get<Position3>().Value.XY();
        // With an item 20 units away the camera moves 14 and stops 6 short of it.
        MoveCamera(MoveTowards(from, to, Distance(from, to) - Short));
    }
    // The step takes its time even if there was no item to move to.
    co_await Seconds(step.Seconds, Time::Real);
}

// --- waits

bool HasNewArea() { return Game().Group(UnlockedAreaMatcher).Count() > 1; }

// PlayStep asks this before a step begins, and Delay asks it again on each poll. A find counts if
// the number differs from the snapshot taken with the current text.
bool IsNeedless(const Lesson& lesson, const TutorialStepData& step) {
    switch (step.SkipCause) {
        case TutorialSkipCause::Never:
            return false;
        case TutorialSkipCause::Found:
            return FoundCount() != lesson.Before.Found;
        case TutorialSkipCause::HasNewArea:
            return HasNewArea();
    }
    return false;
}

Task<> Delay(Scope&, const Lesson& lesson, const TutorialStepData& step) {
    const Clock& clock = The<Clock>();
    // The end is computed once, when the wait begins, and in unscaled time. The delay is cut short
    // as soon as the step's skip cause comes true.
    co_await Until([&, end = clock.UnscaledTime() + step.Seconds] {
        return clock.UnscaledTime() >= end || IsNeedless(lesson, step);
    });
}

Task<> WaitArrowClick(Scope&, const Lesson& lesson) {
    // Ends at once if no offer was made before, so an Arrow step has to precede it.
    co_await Until([&lesson] { return lesson.Shown().Offer == TutorialOffer::None; });
}

Task<> WaitBoosterEnd(Scope&, const TutorialStepData& step) {
    bool hasEnded = false;
    // The subscription lives in the coroutine and ends with it, also when the task is dropped
    // early. Only removals after this point are noticed.
    Subscriptions listeners;
    // The removal of another booster type doesn't count, and the |= keeps an earlier match from
    // being overwritten.
    listeners.On<Removed<ActiveBooster>>(Game(), [&] { hasEnded |= IsLastActiveBooster(step.Booster->Type); });
    co_await Until([&hasEnded] { return hasEnded; });
}

Task<> WaitForFind(Scope&, const Lesson& lesson) {
    // A find made after the text appeared but before this step ends the wait immediately.
    co_await Until([&lesson] { return FoundCount() != lesson.Before.Found; });
}

// Whoever finds one thing after the other, or has unlocked the next area, gets along without the lesson.
bool GetsAlong(const Lesson& lesson) { return HasNewArea() || FoundCount() >= lesson.Before.Found + 3; }

Task<> WaitForDrag(Scope&, Lesson& lesson) {
    constexpr float Far = 1.5f;
    // The start is held by reference, so moving it changes the lesson's snapshot itself. While the
    // camera is locked the start follows it, and after that only movement from the place of
    // release counts.
    co_await Until([&lesson, &from = lesson.Before.Place] {
        const Vec2 now = CameraPlace();
        if (IsCameraLocked()) from = now;  // ignores moves that the player did not make
        return Distance(from, now) > Far || GetsAlong(lesson);
    });
}

Task<> WaitForZoom(Scope&, Lesson& lesson) {
    constexpr float Much = 1.15f;
    co_await Until([&lesson, &from = lesson.Before.Zoom] {
        const float now = CurrentZoom();
        if (IsCameraLocked()) from = now;
        // The ratio works in both directions: from a zoom of 10, going above 11.5 or below about
        // 8.7 is enough.
        return now > from * Much || now < from / Much || GetsAlong(lesson);
    });
}

Task<> WaitForNewArea(Scope&) {
    co_await Until([] {
        // One such area isn't enough. An area counts here only if it is interactive, discovered
        // and no longer locked.
        return Game().Group(All<Area, AreaInteractive, AreaDiscovered>().None<AreaLocked, Destroyed>()).Count() > 1;
    });
}

}  // namespace

// Only a reference to the data is kept, and ActiveTutorial and TutorialComplete carry its address,
// so the data must outlive the lesson and those records. The TutorialShown record is passed to
// CreateView so that the screen has something to show as soon as it is linked.
Lesson::Lesson(const TutorialData& tutorial) : tutorial(tutorial) {
    logger.Info("Start tutorial: {}", tutorial.Id);
    Game().Replace(ActiveTutorial{&tutorial});
    screen = CreateView("TutorialScreen", TutorialShown{});
}

Lesson::~Lesson() {
    // The screen's OnFrame stops working once this record is gone, even while the entity still
    // exists.
    screen.Remove<TutorialShown>();
    screen.Set<Destroyed>(true);
    // Stop may have removed it already. It is gone before TutorialComplete is created, so whoever
    // reacts to that event finds no active tutorial. The camera lock is a member and is released
    // only after this body has run.
    Game().RemoveIfPresent<ActiveTutorial>();
    Game().Create(TutorialComplete{&tutorial});
}

void Lesson::ShowText(const TutorialStepData& step) {
    TutorialShown& shown = Shown();
    // Must come before the text is assigned, since it compares the old one with the new. Repeating
    // the same text keeps the snapshot, and progress made since it appeared still counts.
    if (shown.Text != step.Text) Before = {FoundCount(), CameraPlace(), CurrentZoom()};
    shown.Text = step.Text;
    shown.IsHigh = step.IsHigh;
    // With a mouse there are no two fingers to show, so a pinch becomes a turn of the wheel.
    const bool turnsWheel = step.Hand == TutorialHand::Pinches && The<Input>().HasMouse();
    shown.Hand = turnsWheel ? TutorialHand::TurnsWheel : step.Hand;
}

// The returned task may hold references to the lesson and the step, so both must stay alive until
// it has finished. Steps that are done at once return an empty task, as does a step whose skip
// cause already holds.
Task<> PlayStep(Scope& tutorial, Lesson& lesson, const TutorialStepData& step) {
    if (IsNeedless(lesson, step)) return {};
    TutorialShown& shown = lesson.Shown();
    switch (step.Action) {
        case TutorialAction::Text:
            lesson.ShowText(step);
            break;
        case TutorialAction::Tint:
            shown.Tint = step.Tint;
            break;
        case TutorialAction::Highlight:
            PointAt(shown, step, {});
            break;
        case TutorialAction::PointAtItem:
            // Uses the item from an earlier focusing or card step. If there is none, the step's
            // widget id becomes the target.
            PointAt(shown, step, lesson.Focused);
            break;
        case TutorialAction::PointAtCard:
            PointAtCard(lesson, step);
            break;
        case TutorialAction::Arrow:
            // Only makes the offer. The tutorial goes on without a tap unless a WaitArrowClick
            // step follows.
            shown.Offer = step.IsOn ? TutorialOffer::Anywhere : TutorialOffer::OnSpot;
            break;
        case TutorialAction::HideUi:
            HideUi(shown, step);
            break;
        case TutorialAction::InputBlocker:
            shown.BlocksInput = step.IsOn;
            break;
        case TutorialAction::AnimateItemsList:
            return AnimateItemsList(tutorial, step);

        case TutorialAction::FocusItem:
            return Focus(tutorial, lesson, ItemWith(step.Target, step.Index));
        case TutorialAction::FocusStartItem:
            return FocusStartItem(tutorial, lesson);
        case TutorialAction::MoveCameraTowardsNearestItem:
            return MoveCameraTowardsNearestItem(tutorial, step);
        case TutorialAction::CameraLock:
            // The lock lasts until a step switches it off or the lesson is destroyed. The cast to
            // void gives both branches the same type.
            step.IsOn ? void(lesson.Lock.emplace()) : lesson.Lock.reset();
            break;
        case TutorialAction::CollectNearestItem:
            CollectNearestItem();
            break;
        case TutorialAction::ActivateBooster:
            // Raises a request and doesn't wait; waiting for the booster to end is a step of its
            // own.
            Game().Create(UseBoosterRequest{step.Booster.Get()});
            break;

        case TutorialAction::Delay:
            return Delay(tutorial, lesson, step);
        case TutorialAction::WaitArrowClick:
            return WaitArrowClick(tutorial, lesson);
        case TutorialAction::WaitBoosterEnd:
            return WaitBoosterEnd(tutorial, step);
        case TutorialAction::WaitForFind:
            return WaitForFind(tutorial, lesson);
        case TutorialAction::WaitForDrag:
            return WaitForDrag(tutorial, lesson);
        case TutorialAction::WaitForZoom:
            return WaitForZoom(tutorial, lesson);
        case TutorialAction::WaitForNewArea:
            return WaitForNewArea(tutorial);
    }
    return {};
}
