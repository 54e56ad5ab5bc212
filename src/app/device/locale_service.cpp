/*
 * Finds the player's country from the store or the device when the service is built, and answers
 * the consent questions by looking it up in fixed lists. Later changes of the locale reach only a
 * newly built service.
 */
#include "app/device/locale_service.h"

#include <algorithm>
#include <string_view>

#include "engine/device/device.h"
#include "engine/store/store.h"

// Stored values under these keys override the device's locale, for tests.
static constexpr std::string_view RegionKey = "Fendral.Locale.Region", SubRegionKey = "Fendral.Locale.SubRegion";

static std::string Read(std::string_view key) {
    return The<Store>().Has(RegionKey) ? The<Store>().GetText(key) : The<Device>().Country();
}

LocaleService::LocaleService() : Region(Read(RegionKey)), SubRegion(Read(SubRegionKey)) {}

// An empty region, from a phone that does not know its country, matches no entry and gives false.
bool LocaleService::NeedsGdprConsent() const {
    constexpr std::string_view Countries[] = {"AT", "BE", "BG", "HR", "CY", "CZ", "DK", "EE", "FI", "FR", "DE",
                                              "GR", "HU", "IE", "IT", "LV", "LT", "LU", "MT", "NL", "PL", "PT",
                                              "RO", "SK", "SI", "ES", "SE", "GB", "IS", "NO", "LI", "CH"};
    return std::ranges::find(Countries, Region) != std::end(Countries);
}

bool LocaleService::NeedsCcpaConsent() const {
    // Without a stored override the subregion is the plain country, so "US" has to be listed
    // beside the longer codes.
    constexpr std::string_view Regions[] = {"US", "USCA", "USCO", "USCT", "USFL", "USOR", "USTX"};
    return std::ranges::find(Regions, SubRegion) != std::end(Regions);
}
