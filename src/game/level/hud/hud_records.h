// The records of the HUD.
#pragma once

#include <memory>
#include <string>

#include "base/tasks/task.h"
#include "ecs/row.h"

// DefaultGameUi marks the default HUD, and MainGameUi the one in use.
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

// The number of cards in the items list. HideIcon marks a card whose icon is still flying in.
struct TotalActiveCollectableGroupProgressViewCount {
    static constexpr ecs::Row Row{
        .Context = In::Game, .Name = "TotalActiveCollectableGroupProgressViewCount", .Unique = true};
    int Value = 0;
};
struct HideIcon {
    static constexpr ecs::Row Row{
        .Context = In::Game, .Name = "HideIcon", .Events = {{On::SelfAdded, 76}, {On::SelfRemoved, 77}}};
};

// Of the victory animation after the last find. The popups with the reward wait for it.
struct TaskCompletionSource {
    static constexpr ecs::Row Row{
        .Context = In::Game, .Name = "TaskCompletionSource", .Events = {{On::SelfAdded, 244}}};
    std::shared_ptr<Answer<bool>> Value;
};

// Makes the card of this group jump.
struct UiBumpItemGroupRequest {
    static constexpr ecs::Row Row{.Context = In::Game,
                                  .Name = "TrovaraUiBumpItemGroupRequest",
                                  .Events = {{On::Added, 228}},
                                  .Cleanup = {Ends::Entity, 3},
                                  .Record = "Trovara.UiBumpItemGroupRequestComponent"};
    std::string GroupId;
};
