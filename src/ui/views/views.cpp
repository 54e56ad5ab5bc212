/*
 * Chooses, makes, reuses and ends the views of entities. AddViewSystem passes a new entity with an
 * Asset to MakeFor, which takes a rested view from the pool of that template or makes one, on a
 * canvas or in the world, and links it. When the entity ends, the view calls Release, which puts
 * it back under the same template name or ends it. Pools hold only unlinked views, and ClearPools
 * ends them.
 */
#include "ui/views/views.h"

#include "app/hub/fendral_service.h"
#include "app/loading/loader.h"
#include "base/core/error.h"
#include "base/core/log.h"
#include "ecs/value_of.h"
#include "engine/canvas/interface.h"
#include "engine/scene/templates.h"
#include "ui/views/ui_view.h"
#include "ui/views/world_view.h"

static const Logger logger{"Views"};

Views::Views()
    : game(The<Interface>(), {.Name = "Game", .Mode = CanvasMode::Camera}),
      app(The<Interface>(), {.Name = "App", .Order = 1}),
      appUnsafe(The<Interface>(), {.Name = "AppUnsafe", .Order = 2}) {}

// Things in the world outlive the entities that they show.
Views::~Views() {
    for (const GameEntity entity : Game().Group(All<ViewRecord>())) {
        entity.Get<ViewRecord>().Value->Unlink();
    }
}

Canvas& Views::On(CanvasType type) {
    switch (type) {
        case CanvasType::Game:
            return game;
        case CanvasType::App:
            return app;
        case CanvasType::AppUnsafe:
            return appUnsafe;
    }
    Fail<OutOfRange>("there is no canvas {}", static_cast<int>(type));
}

void Views::MakeFor(GameEntity entity) {
    const std::string name = entity.Get<Asset>().Value;
    // A name that both know is taken from the interface; one that neither knows goes to the canvas
    // as well.
    const bool isThing = !The<Interface>().HasTemplate(name) && The<Templates>().Has(name);
    StageView& view = isThing ? static_cast<StageView&>(TakeThing(name, entity)) : TakeUi(name, entity);
    view.pool = name;
    try {
        view.Link(entity);
    } catch (...) {
        entity.Set<Destroyed>(true);
        // Not pooled either, even if the entity is Pooled, or the next entity would get the
        // half-made view.
        Release(view, false);  // at once, because a view that is only half set up must not be shown
        throw;
    }
}

StageView* Views::TakeFromPool(const std::string& name) {
    std::vector<StageView*>& idle = pools[name];
    if (idle.empty()) return nullptr;
    StageView* const view = idle.back();
    idle.pop_back();
    return view;
}

static UiView& AsUiView(View& view) {
    if (UiView* const ours = dynamic_cast<UiView*>(&view)) return *ours;
    // Ended here, because the caller gets no reference by which to release it.
    view.OwnCanvas().End(view);
    Fail("'{}' cannot be the view of an entity: its class is no UiView", view.TemplateName());
}

UiView& Views::TakeUi(const std::string& name, GameEntity entity) {
    // OnCanvas counts only without a Parent; a nested view lies on its parent's canvas.
    Canvas* canvas = &On(ValueOf<OnCanvas>(entity, CanvasType::Game));
    Widget inside;
    if (const Parent* parent = entity.Find<Parent>()) {
        UiView* const around = ViewOf<UiView>(parent->Value);
        if (!around) Fail("'{}' shall lie in {}, which has no view on a canvas", name, ToString(parent->Value));
        inside = parent->PartName.empty() ? around->Root() : around->Root().Find(parent->PartName);
        if (!inside)
            Fail("'{}' shall lie in '{}' of {}, which has none", name, parent->PartName, around->TemplateName());
        canvas = &around->OwnCanvas();
    }
    if (StageView* const rested = TakeFromPool(name)) {
        UiView& view = dynamic_cast<UiView&>(*rested);
        canvas->Move(view, inside);
        // Undoes the Away pose from UiView::Rest.
        view.TakePose(Pose::Shown, {}, false);
        return view;
    }
    return AsUiView(canvas->Make(name, inside));
}

WorldView& Views::TakeThing(const std::string& name, GameEntity entity) {
    Object* around = nullptr;
    if (const Parent* parent = entity.Find<Parent>()) {
        WorldView* const view = ViewOf<WorldView>(parent->Value);
        around = view ? view->Owner().Find(parent->PartName) : nullptr;
        if (!around)
            Fail("'{}' shall lie in {}, '{}', which is not there", name, ToString(parent->Value), parent->PartName);
    }
    if (StageView* const rested = TakeFromPool(name)) {
        WorldView& view = dynamic_cast<WorldView&>(*rested);
        view.Owner().SetParent(around, Keep::Local);
        // The last entity may have moved the object.
        view.Owner().SetLocal(view.authored);
        view.Owner().SetActive(true);
        return view;
    }
    Object& made = The<Templates>().Make(name, around);
    WorldView& view = made.GetOrAdd<WorldView>();
    view.authored = made.Local();
    return view;
}

void Views::Release(StageView& view, bool pooled) {
    // Unlinked first, so that a resting view has no entity, listeners or tweens left from this
    // one.
    view.Unlink();
    if (pooled) {
        view.Rest();
        pools[view.pool].push_back(&view);
    } else {
        view.End();
    }
}

void Views::ClearPools() {
    // The pools are emptied first, so none holds a view that has ended.
    for (const auto& [name, views] : std::exchange(pools, {})) {
        for (StageView* view : views) view->End();
    }
}

void CreateViews(Loading& loading) {
    Views& views = loading.Make<Views>();
    The<FendralService>().UnloadingUnused.Connect(loading.Life, [&views] { views.ClearPools(); });
}

// The filter skips entities that were destroyed or got a view in the meantime. Guarded logs a
// failure under the asset's name, and the other entities still get their views.
AddViewSystem::AddViewSystem()
    : Reactive(
          Added<Asset>(),
          [](GameEntity entity) {
              return entity.Has<Asset>() && !entity.Has<ViewRecord>() && !entity.Has<Destroyed>();
          },
          [](GameEntity entity) {
              Guarded(logger, entity.Get<Asset>().Value, [entity] { The<Views>().MakeFor(entity); });
          }) {}
