// Popups of the app itself, which services open.
#pragma once

#include <functional>
#include <string>

#include "base/tasks/task.h"
#include "ecs/row.h"

class Interface;

// Something cannot go on without the internet. Ends when the player has seen it; during the start, too.
Task<> ShowNoInternetPopup(Scope& scope);

// What a popup says and does that has no texts of its own. Those that begin with @ are keys.
struct GenericPopupData {
    static constexpr ecs::Row Row{.Context = In::Game, .Name = "GenericPopupData", .Events = {{On::SelfAdded, 75}}};
    std::string Title, Description, ButtonText = "@Generic.OkButton";
    std::function<void()> ButtonAction = {};  // after the button has closed it; the back key does without
};
void ShowGenericPopup(GenericPopupData data);

void AddSystemPopups(Interface& interface);  // with those of ads and purchases
