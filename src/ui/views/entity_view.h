// What an entity shows: a screen, a popup, a part of the interface (UiView) or a thing in the world (WorldView). A view
// is linked to one entity at a time, hears what changes there and ends with it; that of a pooled entity rests then,
// until another entity wants one like it.
#pragma once

#include <functional>
#include <string>
#include <vector>

#include "base/tasks/scope.h"
#include "ecs/subscriptions.h"
#include "ui/views/view_records.h"

class EntityView {
public:
    virtual ~EntityView() = default;
    EntityView(const EntityView&) = delete;
    EntityView& operator=(const EntityView&) = delete;

    // The first view that is linked to an entity is its view and ends with it. Parts, which are linked together with
    // the view they lie in, and all others only hear of the entity.
    void Link(GameEntity next);
    void Unlink();

    // A dead one while the view says goodbye.
    GameEntity LinkedEntity() const { return entity; }

protected:
    explicit EntityView(Scope& life) : life(life) {}
    void LinkParts();  // those that have no entity yet

    // For the views of features; none of them needs to call its base.
    virtual void OnLinked() {}
    virtual void OnUnlinked() {}

private:
    friend class Views;

    // For the bases between this one and the features.
    virtual void Connect() {}
    virtual void Leave(std::function<void()> gone) { gone(); }  // the entity has ended
    virtual std::vector<EntityView*> InnerViews() const { return {}; }
    virtual void Rest() = 0;  // unseen, in no other view
    virtual void End() = 0;

    void EntityEnds();
    void Forget();

    Scope& life;
    GameEntity entity;
    std::string pool;  // the template's name
    bool isLeaving = false;

protected:
    // What the view hears until it is unlinked: Heard.On<SelfAdded<Collected>>(LinkedEntity(), [this] { ... });
    Subscriptions Heard;

    // Ends when the view is unlinked. Tasks and tweens of a pooled view start here; in its Life they would go on under
    // the next entity.
    Scope WhileLinked{"while linked"};
};

// The view of an entity, if it has one of this class.
template <class V>
V* ViewOf(GameEntity entity) {
    const ViewRecord* record = entity.Find<ViewRecord>();
    return record ? dynamic_cast<V*>(record->Value) : nullptr;
}
