// Makes the views of entities, from templates or out of their pools, and has the canvases on which they stand.
#pragma once

#include <map>
#include <string>
#include <vector>

#include "ecs/reactive.h"
#include "engine/canvas/canvas.h"
#include "ui/views/view_records.h"

class EntityView;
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
    void Release(EntityView& view, bool pooled);  // its entity has ended
    void EndResting();                            // all that wait in pools

private:
    UiView& TakeUi(const std::string& name, GameEntity entity);
    WorldView& TakeThing(const std::string& name, GameEntity entity);
    EntityView* TakeResting(const std::string& name);

    Canvas game, app, foreground;
    std::map<std::string, std::vector<EntityView*>, std::less<>> resting;  // by their templates
};

void CreateViews(Loading& loading);

class AddViewSystem : public Reactive {
public:
    AddViewSystem();
};
