// Popups of the app itself, which services open.
#pragma once

#include <functional>
#include <string>

#include "base/tasks/task.h"
#include "ecs/row.h"

class Interface;

// Tells the player that a connection is needed, and completes when the popup closes. It also works during start-up.
Task<> ShowNoInternetPopup(Scope& scope);

// The texts and the action of the generic popup. Texts that begin with @ are localization keys.
struct GenericPopupData {
    static constexpr ecs::Row Row{.Context = In::Game, .Name = "GenericPopupData", .Events = {{On::SelfAdded, 75}}};
    std::string Title, Description, ButtonText = "@Generic.OkButton";
    std::function<void()> ButtonAction = {};  // runs after the button closes the popup, but not on the back key
};
void ShowGenericPopup(GenericPopupData data);

void AddSystemPopups(Interface& interface);  // includes the ad and purchase popups
