// The player's country, and which consent laws apply there.
#pragma once

#include <string>

class LocaleService {
public:
    LocaleService();

    const std::string Region;  // two letters; empty when the phone does not know it
    const std::string SubRegion;

    bool NeedsGdprConsent() const;
    bool NeedsCcpaConsent() const;
};
