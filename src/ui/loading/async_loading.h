// Covers everything while the game waits, for a map, an ad, a purchase. The back key does nothing meanwhile.
//
//     const LoadingOverlay overlay;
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

struct LoadingLook {
    bool FadesIn = false, IsCancelable = false;
};

// For as long as it lives, unless the player gives up before.
class LoadingOverlay {
public:
    explicit LoadingOverlay(LoadingLook look = {});
    ~LoadingOverlay();
    LoadingOverlay(const LoadingOverlay&) = delete;
    LoadingOverlay& operator=(const LoadingOverlay&) = delete;
};

class Interface;
void AddLoadingView(Interface& interface);

class AsyncLoadingSystem : public Reactive {
public:
    AsyncLoadingSystem();
};
