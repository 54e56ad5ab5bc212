/*
 * Ties a view to an entity for as long as WhileLinked is open: Link opens that scope, and Forget,
 * deferred in it, undoes the link when it ends. Only the view that put its ViewRecord on the
 * entity listens for the entity's end.
 */
#include "ui/views/entity_view.h"

#include "ui/views/views.h"

void EntityView::Link(GameEntity next) {
    Unlink();
    entity = next;
    isLeaving = false;
    WhileLinked.Reopen(life);
    WhileLinked.Defer([this] { Forget(); });
    if (!entity.Has<ViewRecord>()) {
        entity.Add(ViewRecord{this});
        Heard.On<SelfAdded<Destroyed>>(entity, [this] { EntityEnds(); });
        Heard.On<Gone>(entity, [this] { EntityEnds(); });  // the entity was destroyed without the Destroyed flag
    }
    LinkParts();
    Connect();
    OnLinked();
}

void EntityView::LinkParts() {
    for (EntityView* part : entity ? InnerViews() : std::vector<EntityView*>()) {
        if (!part->entity) part->Link(entity);
    }
}

void EntityView::Unlink() { WhileLinked.End(); }

void EntityView::Forget() {
    Heard.End();
    const GameEntity before = std::exchange(entity, {});
    if (ViewOf<EntityView>(before) == this) before.Remove<ViewRecord>();
    for (EntityView* part : InnerViews()) {
        if (part->entity == before) part->Unlink();
    }
    OnUnlinked();
}

void EntityView::EntityEnds() {
    // The flag and the entity's removal can both be heard, but Leave must start only once.
    if (isLeaving) return;
    isLeaving = true;
    const bool pooled = entity.Has<Pooled>();
    Leave([this, pooled] { The<Views>().Release(*this, pooled); });
}
