// An overlay that covers everything and disables the back key while the game waits for a map, an ad or a purchase:
//
//   const LoadingOverlay overlay;
#pragma once

#include "ecs/reactive.h"

struct AsyncLoading {
    static constexpr ecs::Row Row{
        .Context = In::App, .Name = "AsyncLoading", .Unique = true, .Events = {{On::Added, 3}, {On::Removed, 4}}};
};

// Options on the AsyncLoading entity: the overlay fades in; the player may cancel it after a while.
struct AsyncLoadingFadeIn {
    static constexpr ecs::Row Row{.Context = In::App, .Name = "AsyncLoadingFadeIn"};
};
struct Cancelable {
    static constexpr ecs::Row Row{.Context = In::App, .Name = "Cancelable"};
};

struct LoadingLook {
    bool FadesIn = false, IsCancelable = false;
};

// Shows the overlay for the lifetime of this object, or until the player cancels it. After that, a newer overlay may be
// up, which this object leaves alone.
class LoadingOverlay {
public:
    explicit LoadingOverlay(LoadingLook look = {});
    ~LoadingOverlay();
    LoadingOverlay(const LoadingOverlay&) = delete;
    LoadingOverlay& operator=(const LoadingOverlay&) = delete;

private:
    AppEntity request;
};

class Interface;
void AddLoadingView(Interface& interface);

class AsyncLoadingSystem : public Reactive {
public:
    AsyncLoadingSystem();
};
