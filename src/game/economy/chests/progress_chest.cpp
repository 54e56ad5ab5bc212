#include "game/economy/chests/progress_chest.h"

#include "app/config/config.h"
#include "app/data/persistent.h"
#include "base/core/clock.h"
#include "game/model/config/progress_chest_config.h"

static const Persistent<DateTime> LastOpened{"Game.Trovara.LastDateChestOpenedKey"};

bool IsChestOpenedWithVideo() {
    enum Version { Never, AllButTheFirst, AllButTheFirstOfEachDay, Always };
    const int version = Config<ProgressChestConfig>().ProgressChestClaimRvVersion;
    if (version == Never) return false;
    const bool wasOpened = LastOpened.Exists();
    const auto dayOf = [](DateTime time) { return std::chrono::floor<std::chrono::days>(time); };
    const DateTime now = The<Clock>().LocalNow();
    const bool wasOpenedToday = wasOpened && dayOf(LastOpened.Get()) >= dayOf(now);
    LastOpened.Set(now);
    return version == Always || (version == AllButTheFirst && wasOpened) ||
           (version == AllButTheFirstOfEachDay && wasOpenedToday);
}
