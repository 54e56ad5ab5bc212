// What is open over the map.
#pragma once

#include <string>

#include "ecs/row.h"

// The usual screen over a map, and the one in use.
struct DefaultGameUi {
    static constexpr ecs::Row Row{.Context = In::Game, .Name = "DefaultGameUi", .Unique = true};
};
struct MainGameUi {
    static constexpr ecs::Row Row{.Context = In::Game, .Name = "MainGameUi", .Unique = true};
};

struct RequestChangeBottomPanelActivation {
    static constexpr ecs::Row Row{.Context = In::Game,
                                  .Name = "RequestChangeBottomPanelActivation",
                                  .Unique = true,
                                  .Events = {{On::Added, 172}}};
    bool IsActive = false, IsImmediately = false;
    float Offset = 0;
};

// Cards of the items list, and one whose icon is still on its way.
struct TotalActiveCollectableGroupProgressViewCount {
    static constexpr ecs::Row Row{
        .Context = In::Game, .Name = "TotalActiveCollectableGroupProgressViewCount", .Unique = true};
    int Value = 0;
};
struct HideIcon {
    static constexpr ecs::Row Row{
        .Context = In::Game, .Name = "HideIcon", .Events = {{On::SelfAdded, 76}, {On::SelfRemoved, 77}}};
};

// Lets the card of this group jump.
struct UiBumpItemGroupRequest {
    static constexpr ecs::Row Row{.Context = In::Game,
                                  .Name = "TrovaraUiBumpItemGroupRequest",
                                  .Events = {{On::Added, 228}},
                                  .Cleanup = {Ends::Entity, 3},
                                  .Record = "Trovara.UiBumpItemGroupRequestComponent"};
    std::string GroupId;
};
