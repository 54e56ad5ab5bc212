/*
 * Fills the update popup and decides whether it can be put off, which depends on the running
 * version not being older than the configured minimum. Versions are compared as lists of numbers,
 * not as text.
 */
#include "ui/system_popups/force_update_popup.h"

#include <charconv>
#include <ranges>

#include "app/config/app_config.h"
#include "app/config/config.h"
#include "base/error.h"
#include "engine/device/device.h"
#include "ui/rating/app_rating.h"

void ForceUpdatePopup::Describe(Names& names) {
    names("GameName", GameName)("CanSkip", CanSkip)("Update", &ForceUpdatePopup::Update);
}

void ForceUpdatePopup::OnLinked() {
    const AppInfo& app = The<Device>().App;
    GameName = std::string(app.Name);
    CanSkip = !IsOlderVersion(app.Version, Config<AppConfig>().MinimumAppVersion);
}

void ForceUpdatePopup::Update() { The<AppRatingService>().UpdateApp(); }

static std::vector<int> PartsOf(std::string_view version) {
    std::vector<int> parts;
    for (const auto part : std::views::split(version, '.')) {
        int& number = parts.emplace_back();
        const auto [end, problem] = std::from_chars(part.data(), part.data() + part.size(), number);
        // Text left after the number, as in "2-beta", is refused, and so is a minus sign, which
        // from_chars would accept.
        if (problem != std::errc() || end != part.data() + part.size() || number < 0) {
            Fail<ArgumentError>("'{}' is no version", version);
        }
    }
    if (parts.size() < 2) Fail<ArgumentError>("'{}' is no version", version);
    return parts;
}

// Vectors compare part by part, so {1, 9} is older than {1, 10}, although "1.10" sorts first as
// text.
bool IsOlderVersion(std::string_view version, std::string_view than) { return PartsOf(version) < PartsOf(than); }
