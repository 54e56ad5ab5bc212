// The records that describe an entity's view. The functions in create_view.h create entities with them.
#pragma once

#include <string>

#include "app/systems/game_records.h"
#include "ecs/entity.h"

class StageView;

// The name of the template that its view is made from: a screen, a popup or a thing in the world.
struct Asset {
    static constexpr ecs::Row Row{.Context = In::Game, .Name = "Asset"};
    std::string Value;
};

struct ViewRecord {
    static constexpr ecs::Row Row{.Context = In::Game, .Name = "View"};
    StageView* Value = nullptr;
};

enum class CanvasType {
    Game,       // the map's canvas; world objects may be drawn above it
    App,        // above the game's canvas
    AppUnsafe,  // over everything
};

// The canvas of an interface view that has no parent.
struct OnCanvas {
    static constexpr ecs::Row Row{.Context = In::Game, .Name = "OnCanvas"};
    CanvasType Value = CanvasType::Game;
};

// Nests the view in the view of another entity, inside the widget or object named by PartName.
struct Parent {
    static constexpr ecs::Row Row{.Context = In::Game, .Name = "Parent"};
    GameEntity Value;
    std::string PartName;
};
