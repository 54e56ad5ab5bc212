// The state of the hunt frenzy. None of these records is saved.
#pragma once

#include "ecs/row.h"
#include "engine/canvas/widget.h"

struct HuntFrenzyEventData;
struct HuntFrenzyQuestData;

enum class HuntFrenzyState { Inactive, Active, Completed };
enum class HuntFrenzyResultType { Success, Failed };

struct HuntFrenzyStateRecord {
    static constexpr ecs::Row Row{
        .Context = In::Game, .Name = "HuntFrenzyState", .Unique = true, .Events = {{On::Added, 85}}};
    HuntFrenzyState State = HuntFrenzyState::Inactive;
};
// The finds that are still needed before the next stage starts. Absent during a stage.
struct HuntFrenzyCollectAmountLeftToNextEvent {
    static constexpr ecs::Row Row{.Context = In::Game,
                                  .Name = "HuntFrenzyCollectAmountLeftToNextEvent",
                                  .Unique = true,
                                  .Events = {{On::Added, 80}}};
    int Value = 0;
};
struct HuntFrenzyStartEventRequest {
    static constexpr ecs::Row Row{.Context = In::Game, .Name = "HuntFrenzyStartEventRequest"};
    const HuntFrenzyQuestData* QuestData = nullptr;
    const HuntFrenzyEventData* EventData = nullptr;
};
struct HuntFrenzyEventDismissRequest {
    static constexpr ecs::Row Row{.Context = In::Game, .Name = "HuntFrenzyEventDismissRequest"};
};

// --- the running stage

struct HuntFrenzyActiveEvent {
    static constexpr ecs::Row Row{
        .Context = In::Game, .Name = "HuntFrenzyActiveEvent", .Unique = true, .Events = {{On::Added, 78}}};
    const HuntFrenzyQuestData* QuestData = nullptr;
    const HuntFrenzyEventData* EventData = nullptr;
};
// The seconds that are left.
struct HuntFrenzyActiveEventTimerCountdown {
    static constexpr ecs::Row Row{.Context = In::Game,
                                  .Name = "HuntFrenzyActiveEventTimerCountdown",
                                  .Unique = true,
                                  .Events = {{On::Added, 79}}};
    float Value = 0;
};
// On the entity of the active event, and on that of the last result.
struct HuntFrenzyEventProgress {
    static constexpr ecs::Row Row{.Context = In::Game, .Name = "HuntFrenzyEventProgress", .Events = {{On::Added, 81}}};
    int CollectedAmount = 0, TotalAmountToCollect = 0;
};
// On each item that a stage has added to the map.
struct HuntFrenzyCollectableItem {
    static constexpr ecs::Row Row{.Context = In::Game, .Name = "HuntFrenzyCollectableItem"};
    const HuntFrenzyQuestData* QuestData = nullptr;
    const HuntFrenzyEventData* EventData = nullptr;
};
// On the flight of a found item, until it lands on the widget.
struct HuntFrenzyFlyingElement {
    static constexpr ecs::Row Row{.Context = In::Game, .Name = "HuntFrenzyFlyingElement"};
};

// --- after a stage

// Kept until the next stage starts.
struct HuntFrenzyLastEventResult {
    static constexpr ecs::Row Row{
        .Context = In::Game, .Name = "HuntFrenzyLastEventResult", .Unique = true, .Events = {{On::Added, 84}}};
    const HuntFrenzyQuestData* QuestData = nullptr;
    const HuntFrenzyEventData* EventData = nullptr;
    HuntFrenzyResultType Result = HuntFrenzyResultType::Success;
};
// The seconds for which the widget still shows the failure.
struct HuntFrenzyFailedEventCooldown {
    static constexpr ecs::Row Row{.Context = In::Game,
                                  .Name = "HuntFrenzyFailedEventCooldown",
                                  .Unique = true,
                                  .Events = {{On::Added, 82}, {On::Removed, 83}}};
    float CooldownCountdown = 0;
};

// --- views

// Requests the tutorial popup, and exists until that closes.
struct HuntFrenzyTutorialPopup {
    static constexpr ecs::Row Row{
        .Context = In::Game, .Name = "HuntFrenzyTutorialPopup", .Events = {{On::Added, 86}, {On::Removed, 87}}};
};
// On the entity of the open progress popup.
struct HuntFrenzyUIProgress {
    static constexpr ecs::Row Row{
        .Context = In::Game, .Name = "HuntFrenzyUIProgress", .Events = {{On::Added, 88}, {On::Removed, 89}}};
};
// Where found items fly. The widget removes this record when it has finished hiding.
struct HuntFrenzyUIWidget {
    static constexpr ecs::Row Row{.Context = In::Game, .Name = "HuntFrenzyUIWidget", .Unique = true};
    Widget Target;
};
