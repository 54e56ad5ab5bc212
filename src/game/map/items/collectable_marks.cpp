/*
 * Turns flags on an item into what the player sees: marks made from templates, a shine, a pulse of
 * the size and an outline. OnLinked connects each flag to its effect, so other code sets or clears
 * flags and the listeners do the rest. Marks are kept by template name in one map, while the shine
 * and the pulse are one tween each, which the hint, glow and selection effects share. Collecting
 * the item ends them all.
 */
#include "game/map/items/collectable_marks.h"

#include "engine/scene/sprite_view.h"
#include "engine/scene/templates.h"
#include "game/map/items/collectable_view.h"
#include "game/map/map_queries.h"
#include "game/map/map_service.h"
#include "game/model/modes/game_mode_data.h"

namespace {

const std::string HintCircle = "CollectableHintCircleView", Selection = "CollectableSelectionView";

constexpr double HalfPulse = 0.5;  // seconds
constexpr float SelectedScale = 1.25f, LitScale = 1.33f, OutlineWidth = 0.05f;

}  // namespace

template <class Flag>
void CollectableMarks::ShowFor(const std::string& mark) {
    Listeners.On<SelfAdded<Flag>>(LinkedEntity(), [this, mark] { Show(mark); });
    Listeners.On<SelfRemoved<Flag>>(LinkedEntity(), [this, mark] { Hide(mark); });
}

void CollectableMarks::OnLinked() {
    const GameEntity item = LinkedEntity();
    ShowFor<CollectableHintCircle>(HintCircle);
    ShowFor<CollectableLockedCloud>("CollectableLockedCloudView");
    ShowFor<TargetArrow>(Arrow);
    // This comes after ShowFor for the same flag, since ColorHintCircle needs the mark that Show
    // has put into the map.
    Listeners.On<SelfAdded<CollectableHintCircle>>(item, [this] { ColorHintCircle(); });
    Listeners.On<SelfAdded<CollectableShine>>(item, [this] { Shine({}); });
    Listeners.On<SelfAdded<PairModeSelected>>(item, [this] { Select(); });
    Listeners.On<SelfRemoved<PairModeSelected>>(item, [this] { Deselect(); });
    Listeners.On<SelfAdded<Outline>>(item, [this] { SetOutline(OutlineWidth); });
    Listeners.On<SelfRemoved<Outline>>(item, [this] { SetOutline(0); });

    // The area's own clouds have parted.
    Listeners.On<Added<AreaDiscovered>>(Game(), [item](GameEntity area) {
        const AreaId* id = item.Find<AreaId>();
        // Clearing the flag is enough: its listener then hides the cloud.
        if (id && id->Value == area.Get<AreaId>().Value) item.Set<CollectableLockedCloud>(false);
    });
    // A found item may stay visible, but it needs no marks.
    Listeners.On<SelfAdded<Collected>>(item, [this] {
        while (!marks.empty()) Hide(marks.begin()->first);
        // Killing the tweens also resets the brightness and the size, through their OnKill
        // handlers.
        shine.Kill();
        pulse.Kill();
        SetOutline(0);
    });
}

CollectableView& CollectableMarks::Item() const { return *Owner().Get<CollectableView>(); }

void CollectableMarks::Show(const std::string& mark) {
    ObjectRef& shown = marks[mark];
    // A mark that is already shown is kept, so a second call makes no second object.
    if (!shown) shown = The<Templates>().Make(mark, &Owner()).Ref();
}

void CollectableMarks::Hide(const std::string& mark) {
    // The entry leaves the map first, which ends the loop over the marks when the item is
    // collected. A mark that was not shown is ignored.
    const auto shown = marks.extract(mark);
    if (shown && shown.mapped()) shown.mapped()->Destroy();
}

void CollectableMarks::GlowWhile(std::function<bool()> condition, const ShineLook& look) {
    // The condition is stored before the tweens start, and is asked when a pulse ends. If a shine
    // is already running, it keeps its own colour and peak.
    glowCondition = std::move(condition);
    outlineColor = look.Outline;
    Shine(look);
    Throb();
}

void CollectableMarks::ColorHintCircle() {
    const GameModeData* mode = GetCurrentMode();
    if (!mode || !mode->HasCustomHintCircleColor) return;
    marks[HintCircle]->Get<SpriteView>()->Change().Tint = mode->CustomHintCircleColor;
}

// Pulses the brightness while the item is lit. A pulse in progress always finishes.
void CollectableMarks::Shine(const ShineLook& look) {
    if (shine.IsActive()) return;
    shine = The<Tweens>().Each(WhileLinked, 0.0f, look.Peak, HalfPulse,
                               [&view = Item(), color = look.Shine](float now) { view.SetShine(color, now); });
    // Two loops go up to the peak and back, one second in all. Keep lets OnDone restart the same
    // tween.
    shine.Curve(ease::Linear).Loops(2, true).Keep().OnKill([this] { Item().SetShine({}, 0); }).OnDone([this] {
        const GameEntity item = LinkedEntity();
        const bool isLit = item.Has<CollectableShine>() || IsGlowing();
        isLit ? shine.Restart() : shine.Kill();
    });
}

void CollectableMarks::Throb() {
    if (pulse.IsActive()) return;
    Pulse(LitScale).Loops(2, true).Keep().OnDone([this] { IsGlowing() ? pulse.Restart() : pulse.Kill(); });
}

Tween CollectableMarks::Pulse(float scale) {
    Object& shape = Item().Shape();
    // The present size is taken as the normal one, so no other pulse may be running here.
    // Otherwise an enlarged size would be restored at the end.
    const Vec3 size = shape.LocalScale();
    pulse = The<Tweens>().To<ObjectScale>(shape, size * scale, HalfPulse);
    return pulse.Curve(ease::Linear).OnKill([&shape, size] { shape.SetLocalScale(size); });
}

// Over everything, so that both halves of a pair are seen.
void CollectableMarks::Select() {
    LinkedEntity().Set<CollectableHintCircle>(false);
    shine.Kill();
    Show(Selection);
    for (SpriteView* sprite : Item().Sprites()) sprite->Change().Layer = SortingLayer::AboveAll;
    // Ends a throb first, so that Pulse measures the item at its normal size.
    pulse.Kill();
    Pulse(SelectedScale).Loops(Tween::Endless, true);
}

void CollectableMarks::Deselect() {
    Hide(Selection);
    pulse.Kill();
    // Select has overwritten the layer of the sprites, so it is read back from the item's record.
    const SortingLayer layer = LinkedEntity().Get<SortingLayerRecord>().Value;
    for (SpriteView* sprite : Item().Sprites()) sprite->Change().Layer = layer;
}

void CollectableMarks::SetOutline(float width) {
    for (SpriteView* sprite : Item().Sprites()) {
        sprite->Change().Outline = width;
        sprite->Change().OutlineTint = outlineColor;
    }
}
