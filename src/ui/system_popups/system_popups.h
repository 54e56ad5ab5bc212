// Popups of the app itself, which services open.
#pragma once

#include <string>

#include "base/task.h"
#include "ecs/row.h"

class Interface;

// Something cannot go on without the internet. Ends when the player has seen it; during the start, too.
Task<> ShowNoInternetPopup(Scope& scope);

// What a popup says that has no texts of its own. Those that begin with @ are keys.
struct GenericPopupData {
    static constexpr ecs::Row Row{.Context = In::Game, .Name = "GenericPopupData", .Events = {{On::SelfAdded, 75}}};
    std::string Title, Description, ButtonText = "@Generic.OkButton";
};
void ShowGenericPopup(GenericPopupData texts);

void AddSystemPopups(Interface& interface);  // with those of ads and purchases
