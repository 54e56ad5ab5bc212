// The tutorial that is played, and what others may ask of it.
#pragma once

#include <string>

#include "ecs/entity.h"
#include "game/model/tutorials/tutorial_data.h"

// Dropped while another one is played.
struct StartTutorialRequest {
    static constexpr ecs::Row Row{.Context = In::Game, .Name = "StartTutorialRequest", .Cleanup = {Ends::Entity, 55}};
    const TutorialData* Tutorial = nullptr;
};

// Whoever removes it ends the tutorial.
struct ActiveTutorial {
    static constexpr ecs::Row Row{
        .Context = In::Game, .Name = "ActiveTutorial", .Unique = true, .Events = {{On::Added, 6}, {On::Removed, 7}}};
    const TutorialData* Value = nullptr;
};

// The player does not need it any more: told when it begins, and again when it ends.
struct TutorialComplete {
    static constexpr ecs::Row Row{
        .Context = In::Game, .Name = "TutorialComplete", .Events = {{On::Added, 257}}, .Cleanup = {Ends::Entity, 17}};
    const TutorialData* Tutorial = nullptr;
};

// Where a tap goes on. None: nothing was offered, or the player took it.
enum class TutorialOffer { None, OnSpot, Anywhere };

// What the tutorial's screen shows. It ends with the tutorial, so nothing of it can be left over.
struct TutorialShown {
    static constexpr ecs::Row Row{.Context = In::Game, .Name = "TutorialShown", .Unique = true};

    std::string Text;     // by its key; while there is none, the player is left alone
    std::string Picture;  // of what is to be found
    float Tint = 0;
    TutorialHand Hand = TutorialHand::None;
    GameEntity Thing;     // pointed at: an item on the map or its card
    std::string Element;  // else a widget by its id
    TutorialOffer Offer = TutorialOffer::None;
    bool BlocksInput = false;
};
