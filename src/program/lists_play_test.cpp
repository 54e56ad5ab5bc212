/*
 * Pins the order that LoaderOrder works out from the real table of AllLoaders, so that a changed
 * dependency or a moved row shows up as a changed list of ids. It checks two results: the full
 * sequence, and the smaller group that leads to the end of the splash screen. No loader is run.
 */
#include "program/lists.h"

#include <gtest/gtest.h>

#include "app/loading/loader_order.h"

namespace {

using Ids = std::vector<std::string_view>;

// A failure does not have to mean a broken dependency. Moving a row can change how ties are
// broken, and then the expected lists need an update after a look at the new order.
TEST(Lists, LoadersHaveTheirOrder) {
    // Kept in a variable because the places in the order are indices into this very list, and
    // idsOf looks them up in it.
    const std::vector<Loader> loaders = AllLoaders();
    // The second argument is the loader that Preferred starts from.
    const LoaderOrder order(loaders, "disable_splash_screen");
    const auto idsOf = [&](const std::vector<int>& places) {
        Ids ids;
        // Comparing ids instead of indices keeps the expected lists valid when a row moves without
        // effect on the order, and makes a failure readable.
        for (const int place : places) ids.push_back(loaders[place].Id);
        return ids;
    };
    // The 22 loaders before disable_splash_screen are those that it waits for, directly or through
    // others. The 19 after it keep the order of their rows in the table.
    EXPECT_EQ(idsOf(order.Sorted), (Ids{"keyedassets_async",
                                        "configs_keyedassets",
                                        "create_tracking",
                                        "init_fendral",
                                        "create_local_backend",
                                        "local_backend_user_data_async",
                                        "ltv_service",
                                        "remote_config_async",
                                        "init_themes_keyedassets",
                                        "create_app_systems",
                                        "init_app_systems",
                                        "ui_async",
                                        "reachability",
                                        "create_iap_service",
                                        "init_first_session",
                                        "init_app_install",
                                        "create_ads_async",
                                        "ShowAppOpenAds",
                                        "set_default_ads_disabled_strategy",
                                        "prewarm_keyedassets",
                                        "init_localization",
                                        "set_banner_background",
                                        "disable_splash_screen",
                                        "analytics_async",
                                        "locale_service_async",
                                        "initialize_analytics",
                                        "initialize_ads",
                                        "stage_services_async",
                                        "stage_crash_reporter",
                                        "init_notifications",
                                        "init_session_service",
                                        "check_notifications_permissions_ui",
                                        "app_rating",
                                        "taptic_feedback",
                                        "attribution_service",
                                        "destroy_temp_splash_screen_loader",
                                        "init_iap_service_async",
                                        "environment_impression_tracker",
                                        "game_switcher",
                                        "init_audio_keyedassets",
                                        "safe_area",
                                        "keyed_assets_catalog"}));
    // Follows After alone, level by level: first the three ids that disable_splash_screen names,
    // then what those name, without repeats. Loaders tied in only through Before, such as
    // init_localization, are absent.
    EXPECT_EQ(idsOf(order.Preferred),
              (Ids{"disable_splash_screen", "ltv_service", "create_iap_service", "ShowAppOpenAds", "create_tracking",
                   "local_backend_user_data_async", "configs_keyedassets", "init_fendral", "remote_config_async",
                   "ui_async", "reachability", "keyedassets_async", "create_ads_async", "create_local_backend",
                   "init_app_systems", "init_first_session", "init_app_install", "create_app_systems"}));
}

}  // namespace
