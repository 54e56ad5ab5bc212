// The view of an entity: a screen, a popup, a part of the interface (UiView) or a thing in the world (WorldView). A
// view is linked to one entity at a time, observes its changes and is destroyed with it. The view of a Pooled entity
// returns to a pool instead, to be reused for the same template.
#pragma once

#include <functional>
#include <string>
#include <vector>

#include "base/tasks/scope.h"
#include "ecs/subscriptions.h"
#include "ui/views/view_records.h"

class StageView {
public:
    virtual ~StageView() = default;
    StageView(const StageView&) = delete;
    StageView& operator=(const StageView&) = delete;

    // The first view linked to an entity becomes its main view and is destroyed with it. Nested views, which are linked
    // together with their parent, and any later views only observe the entity.
    void Link(GameEntity next);
    void Unlink();

    // The entity is already dead while the view plays its closing animation.
    GameEntity LinkedEntity() const { return entity; }

protected:
    explicit StageView(Scope& life) : life(life) {}
    void LinkParts();  // links the nested views that have no entity yet

    // Hooks for the views of features. Overrides need not call the base class.
    virtual void OnLinked() {}
    virtual void OnUnlinked() {}

private:
    friend class Views;

    // Hooks for the intermediate base classes, such as UiView and ModalStageView.
    virtual void Connect() {}
    virtual void Leave(std::function<void()> gone) { gone(); }  // called when the entity is destroyed
    virtual std::vector<StageView*> InnerViews() const { return {}; }
    virtual void Rest() = 0;  // hides and detaches the view for pooling
    virtual void End() = 0;

    void EntityEnds();
    void Forget();

    Scope& life;
    GameEntity entity;
    std::string pool;  // the template's name
    bool isLeaving = false;

protected:
    // Subscriptions that end on unlinking: Listeners.On<SelfAdded<Collected>>(LinkedEntity(), [this] { ... });
    Subscriptions Listeners;

    // Ends when the view is unlinked. A pooled view must start its tasks and tweens here; in Life they would keep
    // running for the next entity.
    Scope WhileLinked{"while linked"};
};

// The view of an entity, if it has one of this class.
template <class V>
V* ViewOf(GameEntity entity) {
    const ViewRecord* record = entity.Find<ViewRecord>();
    return record ? dynamic_cast<V*>(record->Value) : nullptr;
}
