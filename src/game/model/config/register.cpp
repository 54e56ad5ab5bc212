/*
 * Makes the shared configuration types known to the registry. All of them are registered under the
 * one name "Trovara", so they are views of the same JSON file, split by feature. Code then asks
 * for a section by its type, as config_versions.cpp does with Config<AdBreakConfig>().
 */
#include "game/model/config/register.h"

#include "app/startup/registry.h"
#include "game/model/config/ad_break_config.h"
#include "game/model/config/black_and_white_config.h"
#include "game/model/config/compass_config.h"
#include "game/model/config/daily_config.h"
#include "game/model/config/darts_config.h"
#include "game/model/config/less_free_boosters_config.h"
#include "game/model/config/night_mode_config.h"
#include "game/model/config/no_ads_config.h"
#include "game/model/config/progress_chest_config.h"
#include "game/model/config/special_offers_config.h"
#include "game/model/config/starter_pack_config.h"
#include "game/model/config/trovara_config.h"
#include "game/model/config/tutorial_config.h"
#include "game/model/config/user_stuck_config.h"

// A new section needs its header above and a line here, with the same name as the others as long
// as its values stay in Trovara.json.
void RegisterSharedConfigs(Registry& registry) {
    registry.AddConfig<TrovaraConfig>("Trovara");

    // Sections of single features.
    registry.AddConfig<AdBreakConfig>("Trovara");
    registry.AddConfig<BlackAndWhiteConfig>("Trovara");
    registry.AddConfig<CompassConfig>("Trovara");
    registry.AddConfig<DailyConfig>("Trovara");
    registry.AddConfig<DartsConfig>("Trovara");
    registry.AddConfig<LessFreeBoostersConfig>("Trovara");
    registry.AddConfig<NightModeConfig>("Trovara");
    registry.AddConfig<NoAdsConfig>("Trovara");
    registry.AddConfig<ProgressChestConfig>("Trovara");
    registry.AddConfig<SpecialOffersConfig>("Trovara");
    registry.AddConfig<StarterPackConfig>("Trovara");
    registry.AddConfig<UserStuckConfig>("Trovara");
    registry.AddConfig<TutorialConfig>("Trovara");
}
