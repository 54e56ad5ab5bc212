// How many finds open each area of a map. A section of content/config/Trovara.json.
#pragma once

#include <string>
#include <vector>

struct AreaUnlocksConfig {
    std::string UnlockRequirements_3_Areas;  // a remote value that replaces the default: "14, 28"
    std::string UnlockRequirements_4_Areas;
    std::vector<int> UnlockRequirements_3_Areas_Default;  // the finds that open the second area, the third ...
    std::vector<int> UnlockRequirements_4_Areas_Default;
};

template <class F>
void Fields(F& f, AreaUnlocksConfig& c) {
    f("UnlockRequirements_3_Areas", c.UnlockRequirements_3_Areas).Under("Areas Unlock Requirements").Remote();
    f("UnlockRequirements_4_Areas", c.UnlockRequirements_4_Areas).Remote();
    f("UnlockRequirements_3_Areas_Default", c.UnlockRequirements_3_Areas_Default);
    f("UnlockRequirements_4_Areas_Default", c.UnlockRequirements_4_Areas_Default);
}
