// Creates the views of entities from templates or takes them from pools, and owns the canvases.
#pragma once

#include <map>
#include <string>
#include <vector>

#include "ecs/reactive.h"
#include "engine/canvas/canvas.h"
#include "ui/views/view_records.h"

class StageView;
class Loading;
class UiView;
class WorldView;

class Views {
public:
    Views();
    ~Views();
    Views(const Views&) = delete;
    Views& operator=(const Views&) = delete;

    Canvas& On(CanvasType type);

    void MakeFor(GameEntity entity);
    void Release(StageView& view, bool pooled);  // called when the view's entity is destroyed
    void ClearPools();                           // destroys all pooled views

private:
    UiView& TakeUi(const std::string& name, GameEntity entity);
    WorldView& TakeThing(const std::string& name, GameEntity entity);
    StageView* TakeFromPool(const std::string& name);

    Canvas game, app, appUnsafe;
    std::map<std::string, std::vector<StageView*>, std::less<>> pools;  // the pools, by template name
};

void CreateViews(Loading& loading);

class AddViewSystem : public Reactive {
public:
    AddViewSystem();
};
