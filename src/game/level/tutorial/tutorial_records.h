// The records of the running tutorial, and the requests that other features may make.
#pragma once

#include <string>

#include "ecs/entity.h"
#include "game/map/sessions/interruption_records.h"
#include "game/model/tutorials/tutorial_data.h"

// Ignored while another tutorial is running.
struct StartTutorialRequest {
    static constexpr ecs::Row Row{.Context = In::Game, .Name = "StartTutorialRequest", .Cleanup = {Ends::Entity, 55}};
    const TutorialData* Tutorial = nullptr;
};

// Marks the tutorial as done. It is raised when the tutorial starts and again when it ends.
struct TutorialComplete {
    static constexpr ecs::Row Row{
        .Context = In::Game, .Name = "TutorialComplete", .Events = {{On::Added, 257}}, .Cleanup = {Ends::Entity, 17}};
    const TutorialData* Tutorial = nullptr;
};

// Where a tap continues the tutorial. None: no tap is awaited, or it has already happened.
enum class TutorialOffer { None, OnSpot, Anywhere };

// What the tutorial screen shows. The record is removed when the tutorial ends.
struct TutorialShown {
    static constexpr ecs::Row Row{.Context = In::Game, .Name = "TutorialShown", .Unique = true};

    std::string Text;     // a localization key; empty hides the bubble
    bool IsHigh = false;  // the bubble stands at the upper edge
    std::string Picture;  // the item to find
    float Tint = 0;
    TutorialHand Hand = TutorialHand::None;
    GameEntity Thing;        // the hand's target: an item on the map or its card
    std::string Element;     // otherwise the id of the target widget
    bool HasTarget = false;  // stays true when the target is gone
    TutorialOffer Offer = TutorialOffer::None;
    bool BlocksInput = false;
};
