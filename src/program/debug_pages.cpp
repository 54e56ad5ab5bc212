// What testers can do in the debug panel. Each page stands with its feature; src/app/README.md tells how.
#include "app/debug/app_pages.h"
#include "app/debug/debug_page.h"
#include "app/startup/registry.h"
#include "program/lists.h"
#include "ui/debug/ui_pages.h"

std::vector<DebugPageMaker> AllDebugPages() {
    std::vector<DebugPageMaker> pages;
    Registry registry({.DebugPages = &pages});
    RegisterFeatures(registry);

    pages.insert(pages.end(), {CurrencyPage, UserDataCheats, DownloadsPage, LocalizationCheats, ThemePage, UICheats,
                               GameSwitcherCheats, NotificationsCheats, RecordingCheats, BuildPage});
    return pages;
}
