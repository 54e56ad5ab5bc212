// Covers everything while the game waits, for a map, an ad, a purchase. The back key does nothing meanwhile.
//
//     The<AppContext>().Set<AsyncLoading>(true);
#pragma once

#include "ecs/reactive.h"

struct AsyncLoading {
    static constexpr ecs::Row Row{
        .Context = In::App, .Name = "AsyncLoading", .Unique = true, .Events = {{On::Added, 3}, {On::Removed, 4}}};
};

// On the same entity: it comes slowly; the player may give up after a while.
struct AsyncLoadingFadeIn {
    static constexpr ecs::Row Row{.Context = In::App, .Name = "AsyncLoadingFadeIn"};
};
struct Cancelable {
    static constexpr ecs::Row Row{.Context = In::App, .Name = "Cancelable"};
};

class Interface;
void AddLoadingView(Interface& interface);

class AsyncLoadingSystem : public Reactive {
public:
    AsyncLoadingSystem();
};
