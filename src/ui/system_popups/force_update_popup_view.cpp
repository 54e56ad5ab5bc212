/*
 * Extends the plain update popup with a flag that says whether it can be skipped. The derived view
 * lets its base bind and fill the name first and then adds CanSkip, computed from the device's app
 * version and the configured minimum.
 */
#include "ui/system_popups/force_update_popup_view.h"

#include <charconv>
#include <ranges>

#include "app/config/app_config.h"
#include "app/config/config.h"
#include "base/core/error.h"
#include "engine/device/device.h"
#include "ui/rating/app_rating.h"

void TrovaraForceUpdatePopupView::OnLinked() { GameName = std::string(The<Device>().App.Name); }
void TrovaraForceUpdatePopupView::Update() { The<AppRatingService>().UpdateApp(); }

void ForceUpdatePopupView::Describe(Names& names) {
    TrovaraForceUpdatePopupView::Describe(names);
    names("CanSkip", CanSkip);
}

void ForceUpdatePopupView::OnLinked() {
    TrovaraForceUpdatePopupView::OnLinked();
    // Equal versions can be skipped. A malformed version on either side throws from here.
    CanSkip = !IsOlderVersion(The<Device>().App.Version, Config<AppConfig>().MinimumAppVersion);
}

static std::vector<int> PartsOf(std::string_view version) {
    std::vector<int> parts;
    for (const auto part : std::views::split(version, '.')) {
        int& number = parts.emplace_back();
        const char* const end = part.data() + part.size();
        const auto [stop, problem] = std::from_chars(part.data(), end, number);
        // An empty part, as in "1..2", and a number too large for int are both reported through
        // `problem`.
        if (problem != std::errc() || stop != end || number < 0) Fail<ArgumentError>("'{}' is no version", version);
    }
    if (parts.size() < 2) Fail<ArgumentError>("'{}' is no version", version);
    return parts;
}

// If all shared parts are equal the shorter list is less, so "1.4" is older than "1.4.0".
bool IsOlderVersion(std::string_view version, std::string_view than) { return PartsOf(version) < PartsOf(than); }
