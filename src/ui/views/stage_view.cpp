/*
 * Links a view, together with its nested ones, to an entity and releases it when the entity ends.
 * A link lasts as long as the WhileLinked scope, so Unlink merely ends that scope and Forget does
 * the cleaning up.
 */
#include "ui/views/stage_view.h"

#include "ui/views/views.h"

void StageView::Link(GameEntity next) {
    Unlink();
    entity = next;
    isLeaving = false;
    WhileLinked.Reopen(life);
    WhileLinked.Defer([this] { Forget(); });
    if (!entity.Has<ViewRecord>()) {
        entity.Add(ViewRecord{this});
        Listeners.On<SelfAdded<Destroyed>>(entity, [this] { EntityEnds(); });
        Listeners.On<Gone>(entity, [this] { EntityEnds(); });  // the entity was destroyed without the Destroyed flag
    }
    LinkParts();
    Connect();
    OnLinked();
}

void StageView::LinkParts() {
    for (StageView* part : entity ? InnerViews() : std::vector<StageView*>()) {
        if (!part->entity) part->Link(entity);
    }
}

void StageView::Unlink() { WhileLinked.End(); }

void StageView::Forget() {
    Listeners.End();
    const GameEntity before = std::exchange(entity, {});
    if (ViewOf<StageView>(before) == this) before.Remove<ViewRecord>();
    for (StageView* part : InnerViews()) {
        // A part that has since been linked to another entity keeps it.
        if (part->entity == before) part->Unlink();
    }
    OnUnlinked();
}

void StageView::EntityEnds() {
    if (isLeaving) return;
    isLeaving = true;
    // Read now, since the entity may be gone when Leave calls back.
    const bool pooled = entity.Has<Pooled>();
    Leave([this, pooled] { The<Views>().Release(*this, pooled); });
}
