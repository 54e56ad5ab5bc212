/*
 * Carries saves of older app versions over to the current key names. At the start it compares the
 * version number left in the store with that of the running app, renames the keys that changed in
 * between, and stores the new number. This has to come before anything reads the renamed keys.
 */
#include "game/model/worlds/save_conversion.h"

#include "app/hub/fendral_service.h"
#include "base/core/error.h"
#include "base/core/log.h"
#include "base/core/the.h"
#include "base/text/text.h"
#include "engine/device/device.h"
#include "engine/store/store.h"

static const Logger logger{"SaveConversion"};
static constexpr std::string_view VersionKey = "LastSaveVersion";

namespace {

// The areas of pairs maps have lost their suffix.
void ConvertToVersion39(Store& store) {
    logger.Info("Convert Version 39");
    for (int map = 1; map <= 8; ++map) {
        for (int area = 1; area <= 4; ++area) {
            // Only the area loses its suffix; the map in the same key keeps its own.
            const std::string start = fmt::format("Game.Trovara.Map.Map_0{}_Pairs.Area.Area_0{}", map, area);
            store.Rename(start + "_Pairs.CollectedItems", start + ".CollectedItems");
        }
    }
}

// Old keys of calendar days had no year. All of them date from the same summer.
void ConvertToVersion50(Store& store) {
    logger.Info("Convert Version 50");
    for (const auto& [month, days] : {std::pair{6, 30}, {7, 31}, {8, 31}}) {
        for (int day = 1; day <= days; ++day) {
            for (const char* what : {"Completed", "Unlocked"}) {
                store.Rename(fmt::format("Game.Trovara.Daily.Event.{}.{}.{}", month, day, what),
                             fmt::format("Game.Trovara.Daily.Event.2022.{}.{}.{}", month, day, what));
            }
        }
    }
}

}  // namespace

// Takes the first number, or the second after a leading 0: "0.39.2" gives 39 and "50.1" gives 50.
// Fails if there is no number in that position.
int SaveVersionOf(std::string_view appVersion) {
    const std::vector<std::string_view> parts = Split(appVersion, '.');
    const std::size_t counted = parts[0] == "0" ? 1 : 0;
    int version = 0;
    if (counted >= parts.size() || !FromText(parts[counted], version)) Fail("'{}' is no version", appVersion);
    return version;
}

void SaveConverterSystem::Initialise(Store& store) {
    const int now = SaveVersionOf(The<Device>().App.Version);
    // The oldest versions left no number.
    const int before = store.GetInt(VersionKey, The<FendralService>().IsFirstSession ? now : 0);
    if (before != now) {
        if (before < 39) ConvertToVersion39(store);
        if (before < 50) ConvertToVersion50(store);
    }
    // Written last, so that a start cut short during the conversions leaves the old number and
    // they run again.
    store.SetInt(VersionKey, now);
}
