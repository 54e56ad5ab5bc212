// The splash screen covers everything. Code that shows a dialog during start-up hides it with a blocker:
//
//   SplashScreenBlocker hidden{SplashScreenBlockerReason::Gdpr};
//   co_await popup->Answered();
#pragma once

#include <set>

#include "ecs/row.h"

enum class SplashScreenBlockerReason {
    Gdpr,
    ConsentAlert,
    ForceUpdate,
    NoInternet,
    BlockedRegionAccess,
    TosNotification
};

struct SplashScreenBlockers {
    static constexpr ecs::Row Row{
        .Context = In::App, .Name = "SplashScreenBlockers", .Unique = true, .Events = {{On::Added, 8}}};
    std::multiset<SplashScreenBlockerReason> Value;
};

class SplashScreenBlocker {
public:
    explicit SplashScreenBlocker(SplashScreenBlockerReason reason);
    ~SplashScreenBlocker();
    SplashScreenBlocker(const SplashScreenBlocker&) = delete;
    SplashScreenBlocker& operator=(const SplashScreenBlocker&) = delete;

private:
    const SplashScreenBlockerReason reason;
};
