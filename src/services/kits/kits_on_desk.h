// The desktop's stand-ins for the outside kits. They write to the journal and obey their collection switches.
#pragma once

#include <memory>

// Provides Analytics, AnalyticsKit, CrashReporter, Attribution, SocialKit and SupportKit.
class KitsOnDesk {
public:
    KitsOnDesk();
    ~KitsOnDesk();

private:
    struct Kits;
    std::unique_ptr<Kits> kits;
};
