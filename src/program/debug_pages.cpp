// What testers can do in the debug panel. Each page stands with its feature; src/app/README.md tells how.
#include "app/debug/app_pages.h"
#include "app/debug/debug_page.h"
#include "game/cheats/cheats.h"
#include "game/level/performance/frame_log.h"
#include "game/map/device_time/device_time.h"
#include "program/lists.h"
#include "ui/debug/ui_pages.h"

std::vector<DebugPageMaker> AllDebugPages() {
    return {
        GeneralCheats, BoosterCheats,    DeviceTimePage,    CurrencyPage,  UserDataPage,    LocalizationPage, ThemePage,
        UiPage,        GameSwitcherPage, NotificationsPage, RecordingPage, PerformancePage, BuildPage,
    };
}
