// Ads are off unless remote values turn them on, and every video then pays at once.
#pragma once

#include <filesystem>
#include <string>

#include "base/files/files.h"

// These write remote.json into a player's folder. `more` holds further members, as R"("AdFreeSkips": 0)".
inline void EnableVideos(const std::filesystem::path& data, const std::string& more = {}) {
    WriteFile(data / "remote.json", R"({"fendral_rewarded_enabled": true)" + (more.empty() ? "" : ", " + more) + "}");
}

inline void EnableAllAds(const std::filesystem::path& data, const std::string& more = {}) {
    EnableVideos(data, R"("fendral_interstitial_enabled": true, "fendral_banner_enabled": true)" +
                           (more.empty() ? "" : ", " + more));
}
