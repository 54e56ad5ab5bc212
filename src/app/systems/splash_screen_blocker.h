// The splash screen lies over everything. Whoever must ask something during the start hides it meanwhile:
//
//     SplashScreenBlocker hidden{SplashScreenBlockerReason::Gdpr};
//     co_await popup->Answered();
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
