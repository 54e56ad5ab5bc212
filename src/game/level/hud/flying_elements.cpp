/*
 * Carries icons over the interface in an arc and reports the stages on the entity that asked for
 * the flight. A new FlyingElementInfoRecord leads to Prepare, which waits for the delay. Begin
 * then settles both ends and takes an icon from the pool, Place moves it on each step, and Land
 * reports the arrival and calls Finish, which gives the icon back. A flight whose entity is
 * destroyed early goes straight to Finish, without a completion. OnFrame draws the trails and
 * drops a flight once it is over and its trail has faded.
 */
#include "game/level/hud/flying_elements.h"

#include "app/config/config.h"
#include "base/core/clock.h"
#include "base/math/random.h"
#include "base/records/fields.h"
#include "engine/canvas/interface.h"
#include "engine/scene/camera.h"
#include "engine/scene/particle_view.h"
#include "engine/scene/templates.h"
#include "engine/scene/trail.h"
#include "engine/tween/tween.h"
#include "game/level/hud/hud_config.h"
#include "game/level/hud/picture_look.h"
#include "game/map/camera/camera_service.h"
#include "game/map/item_records.h"
#include "game/map/map_service.h"
#include "game/model/items/item_data.h"
#include "ui/game_ui/game_ui_view.h"
#include "ui/views/create_view.h"

namespace {

constexpr auto InTheAir = All<FindInTheAir>().None<Destroyed>();

constexpr float Swollen = 1.5f, RimWidth = 6;
constexpr double StaysAfterLanding = 0.1;  // so that listeners can still read the entity

// The trail is authored in world units.
constexpr std::string_view TrailTemplate = "FlyingItem";
constexpr float UnitsPerWorldUnit = 100;

// An unknown name falls back to InQuad, which is also the default of MoveEase.
std::function<float(float)> EaseOf(const std::string& name) {
    const ease::Function known = ease::Find(name);
    return known ? known : ease::InQuad;
}

}  // namespace

FlyingElementInfo FlyingItem(const ItemData& item) {
    const HudConfig& config = Config<HudConfig>();
    // Large at first, and as large as on its card when it lands there.
    return {.Picture = item.Icon.Key,
            .MoveAnimDuration = config.FlyingItemAnimDuration,
            .MoveEase = config.FlyingItemAnimEase,
            .ScaleDownAnimDuration = config.FlyingItemAnimDuration};
}

// Creating the entity is what starts the flight. An empty customId leaves it without a
// FlyingElementId.
GameEntity SpawnFlyingItem(std::string_view itemId, FlyingElementInfo info, std::string customId) {
    const GameEntity flight = Game().Create(ItemId{std::string(itemId)}, FlyingElementInfoRecord{std::move(info)});
    if (!customId.empty()) flight.Add(FlyingElementId{std::move(customId)});
    return flight;
}

int FindsInTheAir() {
    int count = 0;
    for (const GameEntity find : Game().Group(InTheAir)) {
        // The comparison adds 1 or 0, so finds whose id has no item data are left out. Anything
        // with FindInTheAir must also carry an ItemId.
        count += FindItemDataById(find.Get<ItemId>().Value) != nullptr;
    }
    return count;
}

int FindsInTheAir(std::string_view itemId) {
    int count = 0;
    for (const GameEntity find : Game().Group(InTheAir)) count += find.Get<ItemId>().Value == itemId;
    return count;
}

// Only marks the entities; the spawner hears of it and calls Finish, so no FlyingAnimationComplete
// is raised. Flights without an ItemId go on.
void EndItemFlights() {
    for (const GameEntity flight : Game().Group(All<FlyingElementInfoRecord, ItemId>().None<Destroyed>()))
        flight.Set<Destroyed>(true);
}

InitializeFlyingElementsSystem::InitializeFlyingElementsSystem()
    : Reactive(Added<FlyingElementInfoRecord>(), [](GameEntity flight) { flight.Set<FlyingAnimationPrepare>(true); }) {}

void InitializeFlyingElementsSystem::Initialise() { CreateView("FlyingElementsSpawnerView"); }

// The state of one flight. Info is a copy of the record, so Begin can fill in the target and the
// trail can fade after the entity has gone. Life holds the tweens and ends with the view at the
// latest.
struct FlyingElementsSpawnerView::Flight {
    Flight(GameEntity entity, Scope& parent)
        : Entity(entity), Info(entity.Get<FlyingElementInfoRecord>().Value), Life("flight", parent) {}

    void LeaveTrail();
    void Swell();

    GameEntity Entity;
    FlyingElementInfo Info;
    FlyingElementView* Element = nullptr;  // while the icon is seen
    // Bulge is how far the arc's control point lies from the middle of the straight way.
    Vec2 From, Position, Bulge;
    std::optional<Trail> Ribbon;
    std::optional<Particles> Stars;
    bool IsOver = false;  // landed, though the trail may still be visible
    Subscriptions Listeners;
    Scope Life;
};

// Icons are hidden and used again. One from the pool still has the look of its last flight, which
// is why Begin and Swell set its picture, size, scale and turn anew.
FlyingElementsSpawnerView::FlyingElementsSpawnerView()
    : pool({.Make = [this] { return &OwnCanvas().Make<FlyingElementView>("FlyingElement", Root()); },
            .OnTake = [](FlyingElementView* element) { element->SetShown(true); },
            .OnReturn = [](FlyingElementView* element) { element->SetShown(false); }}) {}
// Defined here because the vector of unique_ptr needs the complete Flight to destroy it.
FlyingElementsSpawnerView::~FlyingElementsSpawnerView() = default;

void FlyingElementsSpawnerView::OnLinked() {
    Listeners.On<Added<FlyingElementInfoRecord>>(LinkedEntity(), [this](GameEntity flight) { Prepare(flight); });
}

void FlyingElementsSpawnerView::Prepare(GameEntity entity) {
    Root().MoveTo(Root().Parent().ChildCount() - 1);  // over all that was opened since
    // OnFrame goes to sleep when there are no flights left.
    Wake();
    // Each flight has its own allocation, so the references in the callbacks below stay valid when
    // the vector grows or others are erased.
    Flight& flight = *flights.emplace_back(std::make_unique<Flight>(entity, WhileLinked));
    const auto end = [this, &flight] { Finish(flight); };
    // The entity may be marked first and vanish later, or vanish at once. Finish copes with being
    // called twice.
    flight.Listeners.On<SelfAdded<Destroyed>>(entity, end);
    flight.Listeners.On<Gone>(entity, end);
    // Always deferred, so that listeners receive the start event.
    The<Tweens>().After(flight.Life, flight.Info.Delay, [this, &flight] { Begin(flight); }).On(Time::Real);
}

void FlyingElementsSpawnerView::Begin(Flight& flight) {
    FlyingElementInfo& info = flight.Info;
    // A widget found by its id takes precedence over the given Target. If neither exists and the
    // id is empty, the flight goes to TargetPosition.
    if (const Widget named = The<Interface>().FindById(info.TargetElementId)) info.Target = named;
    if (!info.Target && !info.TargetElementId.empty()) {
        // There is nowhere to fly to. The flight ends unseen, so that its listeners do not wait for it.
        flight.Entity.Set<FlyingAnimationStarted>(true);
        return Land(flight);
    }
    // A start widget comes first, then a place in the world, then StartPosition.
    flight.From = info.Start          ? OwnCanvas().BoundsOf(info.Start).Centre()
                  : info.StartInWorld ? OwnCanvas().FromScreen(MapCamera().ToScreen(*info.StartInWorld))
                                      : info.StartPosition;
    const Vec2 anyWay{The<RandomServices>().Looks.Float(-0.5f, 0.5f), 0.8f};
    // Scaled by the distance, so short and long flights have the same shape. Over 500 units a
    // multiplier of (0.2, 0.8) gives a bulge of (100, 400).
    flight.Bulge = info.CustomBezierMultiplier.value_or(anyWay) * Distance(flight.From, TargetOf(flight));

    flight.Element = pool.Take();
    flight.Element->Picture = info.Picture;
    SetPictureLook(flight.Element->Icon, info.Material);
    flight.Element->Icon.SetOutline(info.ShowTrail ? RimWidth : 0, {1, 1, 1, 1});
    flight.Element->Root().SetSize({info.Size, info.Size});
    flight.Entity.Set<FlyingAnimationStarted>(true);
    if (info.ShowTrail) flight.LeaveTrail();
    flight.Swell();
    // Puts the icon at its start right away, since the tween may first wait for MoveDelay.
    Place(flight, 0);
    The<Tweens>()
        .Each(flight.Life, 0.0f, 1.0f, info.MoveAnimDuration, [this, &flight](float way) { Place(flight, way); })
        .Curve(EaseOf(info.MoveEase))
        .Delay(info.MoveDelay)
        .On(Time::Real)
        .OnDone([this, &flight] { Land(flight); });
}

// Either part may be absent from the template. Its optional then stays empty, and the other
// methods check for that.
void FlyingElementsSpawnerView::Flight::LeaveTrail() {
    const Templates& templates = The<Templates>();
    if (const auto* look = templates.Facts<TrailLook>(TrailTemplate, "TrailView")) Ribbon.emplace(*look);
    if (const auto* effect = templates.Facts<ParticleSettings>(TrailTemplate, "ParticleView")) {
        Stars.emplace(*effect);
        Stars->Play();
    }
}

void FlyingElementsSpawnerView::Flight::Swell() {
    // Bound to Life, so that no scaling goes on once the icon is back in the pool.
    const auto scale = [this](const Widget& widget, float to, double seconds, double delay) {
        The<Tweens>().To<WidgetScale>({Life, widget}, {to, to}, seconds).Delay(delay).On(Time::Real);
    };
    const Widget icon = Element->Root(), shine = Element->Shine;
    // With a time for growing, the icon goes from 1 to 1.5; without one it starts at 1.5. It
    // returns to 1 only if PlayScaleDownAnim is set.
    const bool growsFirst = Info.ScaleUpAnimDuration > 0;
    icon.SetScale(growsFirst ? 1 : Swollen);
    if (growsFirst) scale(icon, Swollen, Info.ScaleUpAnimDuration, 0);
    if (Info.PlayScaleDownAnim) scale(icon, 1, Info.ScaleDownAnimDuration, Info.ScaleDownDelay);

    constexpr double ShineGoes = 0.2;
    shine.Show(Info.HasShine);
    shine.SetScale(1);
    if (Info.HasShine) scale(shine, 0, ShineGoes, Info.MoveDelay);

    icon.SetTurn(0);
    // Needs a target widget. Its turn is read once here, so turning it later has no effect on the
    // flight.
    if (!Info.MatchTargetRotation) return;
    The<Tweens>()
        .To<WidgetTurn>({Life, icon}, Info.Target.Turn(), Info.MoveAnimDuration)
        .Delay(Info.MoveDelay)
        .On(Time::Real);
}

// If the target widget is gone, its last position is used.
Vec2 FlyingElementsSpawnerView::TargetOf(Flight& flight) const {
    // Stored on every call while the widget exists, which is what leaves a last position to fall
    // back on.
    if (flight.Info.Target) flight.Info.TargetPosition = OwnCanvas().BoundsOf(flight.Info.Target).Centre();
    return flight.Info.TargetPosition;
}

void FlyingElementsSpawnerView::Place(Flight& flight, float way) {
    const Vec2 to = TargetOf(flight);
    Vec2 over = Lerp(flight.From, to, 0.5f) + flight.Bulge;
    // There the cards stand beside the map, and a high arc would leave the screen.
    if (The<Interface>().IsLandscape()) over = Rect{{}, OwnCanvas().Size()}.Grown(-flight.Info.Size / 2).Clamp(over);
    // A quadratic Bezier curve with over as its control point. From (0, 0) to (500, 0) with a
    // bulge of (100, 400), over is (350, 400) and the icon is at (300, 200) half way, so the arc
    // rises by half the bulge.
    flight.Position = Lerp(Lerp(flight.From, over, way), Lerp(over, to, way), way);
    const Widget icon = flight.Element->Root();
    icon.PlaceAt(flight.Position);
    icon.SetAlpha(IsSeen(flight) ? 1 : 0);
}

// While a popup hides or covers the target, the flight continues invisibly.
bool FlyingElementsSpawnerView::IsSeen(const Flight& flight) {
    // A flight to a plain position has nothing that could be covered, so it is always seen.
    return !flight.Info.Target || IsUncovered(flight.Info.Target);
}

void FlyingElementsSpawnerView::Land(Flight& flight) {
    const GameEntity entity = flight.Entity;
    // From here on the entity's end no longer concerns this flight, which may have been erased by
    // then.
    flight.Listeners.End();
    // Cleared before the completion is raised, so that whoever answers it finds the item already
    // landed.
    entity.Set<FindInTheAir>(false);
    entity.Set<FlyingAnimationComplete>(true);
    // Uses the view's scope because Finish ends the flight's own, and captures only the entity,
    // which may itself be gone when the time comes.
    Later(WhileLinked, StaysAfterLanding, [entity] {
        if (entity) entity.Set<Destroyed>(true);
    });
    Finish(flight);
}

void FlyingElementsSpawnerView::Finish(Flight& flight) {
    // Later calls do nothing, so the icon is returned only once.
    if (std::exchange(flight.IsOver, true)) return;
    flight.Life.End();
    // Stops new pieces only. What is already in the air fades in OnFrame, which keeps the flight
    // until then.
    if (flight.Ribbon) flight.Ribbon->Emits = false;
    if (flight.Stars) flight.Stars->Stop();
    // A flight that ended before Begin, or that had nowhere to go, never took an icon.
    if (!flight.Element) return;
    pool.Return(std::exchange(flight.Element, nullptr));
}

void FlyingElementsSpawnerView::OnFrame() {
    if (flights.empty()) return Sleep();
    // After a long pause the trails advance by no more than LargestDelta.
    const float seconds = std::min(The<Clock>().UnscaledDelta(), static_cast<float>(Clock::LargestDelta));
    quads.clear();
    for (const auto& flight : flights) {
        // The trail is stepped in its own units, so 300 on the canvas becomes 3, and the finished
        // quads are scaled back up by 100 below.
        const Vec2 at = flight->Position / UnitsPerWorldUnit;
        if (flight->Ribbon) flight->Ribbon->Step(seconds, at);
        if (flight->Stars) flight->Stars->Step(seconds, Affine::Placed(at));
        // Checked after the steps, so that a covered trail still ages and its flight can be
        // dropped.
        if (!IsSeen(*flight)) continue;
        if (flight->Ribbon) flight->Ribbon->AddTo(quads);
        if (flight->Stars) flight->Stars->AddTo(quads, Affine::Placed(at));
    }
    ::Place(quads, Affine::Placed({}, 0, {UnitsPerWorldUnit, UnitsPerWorldUnit}));
    // Set even if nothing was added, so that a faded or covered trail leaves the layer.
    Root().SetQuads(quads);
    // Flights are erased here and not in Finish, which can run inside callbacks that still hold a
    // reference to the flight.
    std::erase_if(flights, [](const auto& flight) {
        return flight->IsOver && (!flight->Ribbon || flight->Ribbon->IsOver()) &&
               (!flight->Stars || flight->Stars->IsOver());
    });
}
