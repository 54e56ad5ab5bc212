/*
 * Gives a short-lived effect its look and its end. When a view is linked, Connect applies the
 * entity's optional records to the object, then starts a timer that marks the entity Destroyed. If
 * the object is destroyed first, OnDestroyed removes the entity instead. Because views are pooled,
 * Connect may run many times on one object.
 */
#include "ui/effects/effect_view.h"

#include "base/core/log.h"
#include "base/records/fields.h"
#include "engine/scene/animator.h"
#include "engine/scene/particle_view.h"
#include "engine/scene/sprite_view.h"
#include "engine/scene/templates.h"
#include "engine/tween/tween.h"
#include "ui/game_ui/game_ui_view.h"

static const Logger logger{"Effects"};

namespace {

struct EffectSettings {
    float Duration = 1;
    bool StaysBelowPopups = false;
};
template <class F>
void Fields(F& f, EffectSettings& s) {
    f("Duration", s.Duration);
    f("StaysBelowPopups", s.StaysBelowPopups);
}

}  // namespace

void CheckEffectTemplate(std::string_view asset) {
    if (The<Templates>().Facts<EffectSettings>(asset, "EffectView")) return;
    logger.Error("template '{}' has no EffectView, so the effect never ends", asset);
}

void EffectView::Connect() {
    const GameEntity entity = LinkedEntity();
    Object& object = Owner();
    if (const auto* position = entity.Find<EffectPosition>()) object.SetLocalPosition(position->Value);
    if (const auto* rotation = entity.Find<EffectRotation>()) object.SetLocalAngle(rotation->Degrees);
    if (const auto* scale = entity.Find<EffectScale>()) object.SetLocalScale(scale->Value);

    // Inactive sprites are included so that switching one off does not shift the indices that
    // match sprites to tints. The tints are saved on the first link and reused later, when a
    // pooled object may still wear the last effect's colour.
    const std::vector<SpriteView*> sprites = object.AllDown<SpriteView>(Inactive::Include);
    if (tints.empty()) {
        for (const SpriteView* sprite : sprites) tints.push_back(sprite->Shown().Tint);
    }
    const auto* color = entity.Find<EffectColor>();
    for (std::size_t i = 0; i < sprites.size(); ++i) {
        sprites[i]->Change().Tint = color ? color->Value.WithAlpha(tints[i].A) : tints[i];
    }
    if (Animator* animator = object.Get<Animator>()) animator->Play(animator->State());
    if (staysBelowPopups) {
        const auto place = [&object, entity] {
            const SortingLayer layer = entity.Has<EffectOfPopup>() ? SortingLayer::AboveUi : LayerOverGameUi();
            for (ParticleView* particles : object.AllDown<ParticleView>()) particles->SetLayer(layer, 0);
        };
        Listeners.On<Added<GameUiBlockers>>(Game(), place);
        // The listener hears later changes of the blockers, so the first placing is done by hand.
        place();
    }

    // Bound to the link, so that the timer of an earlier effect cannot end a later one in the
    // reused view.
    The<Tweens>().After(WhileLinked, seconds, [entity] { entity.Set<Destroyed>(true); });
}

// The object was destroyed directly, so its entity must be destroyed here.
void EffectView::OnDestroyed() {
    // Read before Unlink, which ends the view's hold on the entity.
    const GameEntity entity = LinkedEntity();
    Unlink();
    if (entity) entity.Destroy();
}

void AddEffects(Templates& templates) {
    templates.AddClass<EffectSettings>(
        "EffectView", [](Object& to, const auto& s) { to.Add<EffectView>(s.Duration, s.StaysBelowPopups); });
}
