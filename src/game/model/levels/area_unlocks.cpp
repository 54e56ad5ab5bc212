/*
 * Works out how many finds open each area of a map, and reports areas that can never open.
 * UnlockRequirements takes a configured list for maps of three or four areas, where a valid remote
 * value replaces the default, and spreads the finds evenly where no configured list fits. The
 * lists leave out the first area until a leading 0 is put in front at the end. AreasOutOfReach
 * then compares the finished list with the items that lie before each area.
 */
#include "game/model/levels/area_unlocks.h"

#include "app/config/config.h"
#include "base/core/log.h"
#include "base/text/text.h"
#include "game/model/levels/area_unlocks_config.h"

#include <algorithm>
#include <numeric>

static const Logger logger{"AreaUnlocks"};

namespace {

std::vector<int> Configured(const std::vector<int>& usual, const std::string& remote,
                            const std::vector<int>& itemsInAreas) {
    if (remote.empty()) return usual;
    std::vector<int> requirements;
    for (const std::string_view part : Split(remote)) {
        // A part that is no number is dropped here, so the parts are counted as well as the
        // numbers: "10,many,25" yields two numbers, but its three parts still rule it out.
        if (int finds = 0; FromText(Trimmed(part), finds)) requirements.push_back(finds);
    }
    // A list of another length does not match this map's areas.
    if (requirements.size() == usual.size() && Split(remote).size() == usual.size()) {
        // The maps differ in size. On some, too few items may lie in the areas before.
        for (int area = 0, found = 0; area < std::ssize(requirements); ++area) {
            // Entry 0 belongs to the second area, so it is capped by the items of the first. With
            // {20, 19, 24}, "21,40" becomes {20, 39}.
            found += itemsInAreas[area];
            requirements[area] = std::min(requirements[area], found);
        }
        return requirements;
    }
    logger.Error("Unable to setup Unlock Requirements for Areas count {}... Given RC value: {}", usual.size(), remote);
    return usual;
}

// Never more than what can be found by then.
std::vector<int> SpreadEvenly(const std::vector<int>& itemsInAreas, int total) {
    const int areas = static_cast<int>(itemsInAreas.size());
    std::vector<int> requirements;
    for (int i = 1, found = 0; i < areas; ++i) {
        found += itemsInAreas[i - 1];
        // Multiplying before dividing keeps the remainder: 50 items in 3 areas give 2 * 50 / 3 =
        // 33, not 2 * 16 = 32.
        requirements.push_back(std::min(found, i * total / areas));
    }
    return requirements;
}

}  // namespace

std::vector<int> UnlockRequirements(const std::vector<int>& itemsInAreas) {
    const AreaUnlocksConfig& config = Config<AreaUnlocksConfig>();
    const int areas = static_cast<int>(itemsInAreas.size());
    const int total = std::accumulate(itemsInAreas.begin(), itemsInAreas.end(), 0);
    std::vector<int> requirements;
    if (areas == 3) {
        requirements =
            Configured(config.UnlockRequirements_3_Areas_Default, config.UnlockRequirements_3_Areas, itemsInAreas);
    } else if (areas == 4) {
        requirements =
            Configured(config.UnlockRequirements_4_Areas_Default, config.UnlockRequirements_4_Areas, itemsInAreas);
    }
    // The configured numbers suit a map of the usual size. A small one hides too few items for them.
    const bool fits = !requirements.empty() && requirements.back() * areas <= total * (areas - 1);
    // For {8, 8, 8}, a last requirement of 28 gives 28 * 3 = 84 against 24 * 2 = 48, so the even
    // spread gives {8, 16}. Other area counts arrive here with an empty list.
    if (!fits) requirements = SpreadEvenly(itemsInAreas, total);
    // Must follow the check above: with the 0 already in it, the empty list of a two-area map
    // would pass as configured.
    requirements.insert(requirements.begin(), 0);
    // Without areas this removes the 0 again, so the result has one entry per area even then.
    requirements.resize(areas);
    return requirements;
}

// Remote and evenly spread lists are capped by the items before each area, so only a default list
// can lead to an entry. With {5, 5, 50} and the default {14, 28}, 84 <= 120 fits, and the result
// is {1, 14, 5} and {2, 28, 10}.
std::vector<AreaOutOfReach> AreasOutOfReach(const std::vector<int>& itemsInAreas) {
    const std::vector<int> requirements = UnlockRequirements(itemsInAreas);
    std::vector<AreaOutOfReach> areas;
    int available = 0;
    for (int area = 0; area < std::ssize(requirements); ++area) {
        if (requirements[area] > available) areas.push_back({area, requirements[area], available});
        // Added after the comparison, because an area's own items cannot help to open it.
        available += itemsInAreas[area];
    }
    return areas;
}
