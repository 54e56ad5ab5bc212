// The home screen and the way there.
#pragma once

#include "ecs/row.h"

enum class UiTab {
    Store,
    Events,
    Home,
    Challenges,
    Daily,
    Adventure_Side_Mode,
    Classic_Side_Mode,
    Activities,
    Journey,
};

struct HomeRequest {
    static constexpr ecs::Row Row{.Context = In::Game, .Name = "HomeRequest", .Cleanup = {Ends::Entity, 31}};
    UiTab Value = UiTab::Home;
};

// There is news on the home screen.
struct MainMenuNotificationEnabled {
    static constexpr ecs::Row Row{.Context = In::Game,
                                  .Name = "MainMenuNotificationEnabled",
                                  .Unique = true,
                                  .Events = {{On::Added, 134}, {On::Removed, 135}}};
};
