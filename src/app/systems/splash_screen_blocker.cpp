/*
 * Keeps one entry in a shared multiset for as long as each blocker object lives.
 */
#include "app/systems/splash_screen_blocker.h"

#include "ecs/contexts.h"

SplashScreenBlocker::SplashScreenBlocker(SplashScreenBlockerReason reason) : reason(reason) {
    AppContext& app = The<AppContext>();
    if (!app.Has<SplashScreenBlockers>()) app.Add(SplashScreenBlockers{});
    app.Get<SplashScreenBlockers>().Value.insert(reason);
    app.Touch<SplashScreenBlockers>();
}

SplashScreenBlocker::~SplashScreenBlocker() {
    AppContext& app = The<AppContext>();
    auto& reasons = app.Get<SplashScreenBlockers>().Value;
    // Erasing by iterator removes one entry; erasing by value would also drop those of other
    // blockers with the same reason.
    reasons.erase(reasons.find(reason));
    app.Touch<SplashScreenBlockers>();
}
