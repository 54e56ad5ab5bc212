#include "app/assets/asset_files.h"
#include "app/config/app_config.h"
#include "app/config/configs.h"
#include "app/config/iap_config.h"
#include "app/config/service_config.h"
#include "app/downloads/content_package.h"
#include "base/records/fields.h"
#include "game/economy/shop/booster_offer.h"
#include "game/level/hud/timer_style.h"
#include "game/level/performance/performance_monitoring.h"
#include "game/level/tutorial/tutorial_data.h"
#include "game/liveops/events/event_data.h"
#include "game/map/music/music_records.h"
#include "game/map/scene/scene_config.h"
#include "game/menu/home/main_menu_data.h"
#include "game/model/config/level_config.h"
#include "game/model/config/trovara_config.h"
#include "game/model/items/item_data.h"
#include "game/model/modes/camera_settings_data.h"
#include "game/model/modes/game_mode_data.h"
#include "game/model/products/consumable_data.h"
#include "game/model/products/product_data.h"
#include "game/model/progression/progression_data.h"
#include "game/model/worlds/post_effect_data.h"
#include "game/model/worlds/world_data.h"
#include "program/lists.h"
#include "ui/loading/prewarm.h"
#include "ui/queue/popup_queue.h"
#include "ui/themes/theme_config.h"
#include "ui/views/asset_replacement.h"

// Each lies in the file of its name in content/config; so also begin the remote keys of its fields.
void AddAllConfigs(Configs& configs) {
    configs.Add<AppConfig>("App");
    configs.Add<ServiceConfig>("Service");
    configs.Add<IapConfig>("Iap");
    configs.Add<LevelConfig>("Level");
    configs.Add<PopupQueueConfig>("PopupQueue");
    configs.Add<PreWarmConfig>("PreWarm");
    configs.Add<AssetReplacementMainConfig>("AssetReplacementMain");
    configs.Add<TrovaraConfig>("Trovara");
    configs.Add<TrovaraProgressionConfig>("TrovaraProgression");
    configs.Add<EventsConfig>("TrovaraEvents");
    configs.Add<ShopConfig>("Shop");
    configs.Add<MusicConfig>("Music");
    configs.Add<TimerStyleData>("TimerStyle");
    configs.Add<ThemeConfig>("Theme");
    configs.Add<LightingConfig>("Lighting");
    configs.Add<PhysicsConfig>("Physics");
    configs.Add<PerformanceMonitoringConfig>("PerformanceMonitoring");
}

// Each class has its folder in content.
void AddAllAssets(AssetFiles& assets) {
    assets.Add<ContentPackage>("packages");
    assets.Add<WorldData>("worlds");
    assets.Add<MapData>("maps");
    assets.Add<AreaData>("areas");
    assets.Add<ItemData>("items");
    assets.Add<ItemListData>("item-lists");
    assets.Add<GameModeData>("modes");
    assets.Add<CameraSettingsData>("cameras");
    assets.Add<PostEffectData>("post-effects");
    assets.Add<BoosterData>("boosters");
    assets.Add<ConsumableListData>("booster-lists");
    assets.Add<GameModeRewardData>("rewards");
    assets.Add<RewardData>("reward-kinds");
    assets.Add<MapProductData>("map-products");
    assets.Add<ChestDisplayData>("chests");
    assets.Add<MainMenuData>("main-menus");
    assets.Add<TutorialData>("tutorials");
}
