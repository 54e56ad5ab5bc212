// What an entity says of its view. Whoever wants to show something makes an entity with these, by one of the calls in
// create_view.h; its view is there later in the same frame.
#pragma once

#include <string>

#include "app/systems/game_records.h"
#include "ecs/entity.h"

class EntityView;

// The name of the template that its view is made from: a screen, a popup or a thing in the world.
struct Asset {
    static constexpr ecs::Row Row{.Context = In::Game, .Name = "Asset"};
    std::string Value;
};

struct ViewRecord {
    static constexpr ecs::Row Row{.Context = In::Game, .Name = "View"};
    EntityView* Value = nullptr;
};

enum class CanvasType {
    Game,        // the map's: things of the world may lie above it
    App,         // over it, whatever game is played
    Foreground,  // over everything
};

// Where a view of the interface stands that has no parent.
struct OnCanvas {
    static constexpr ecs::Row Row{.Context = In::Game, .Name = "OnCanvas"};
    CanvasType Value = CanvasType::Game;
};

// Its view lies in that of another entity, there in the widget or object of this name.
struct Parent {
    static constexpr ecs::Row Row{.Context = In::Game, .Name = "Parent"};
    GameEntity Value;
    std::string Inside;
};
