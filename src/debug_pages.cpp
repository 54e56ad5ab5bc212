// What testers can do in the debug panel. Each page stands with its feature; src/app/README.md tells how.
#include "app/debug/app_pages.h"
#include "app/debug/debug_page.h"
#include "game/cheats/cheats.h"
#include "game/device_time/device_time.h"
#include "game/performance/frame_log.h"
#include "lists.h"
#include "ui/debug/ui_pages.h"

std::vector<DebugPageMaker> AllDebugPages() {
    return {
        GeneralCheats, BoosterCheats,    DeviceTimePage,    CurrencyPage,  UserDataPage,    LocalizationPage, ThemePage,
        UiPage,        GameSwitcherPage, NotificationsPage, RecordingPage, PerformancePage, BuildPage,
    };
}
