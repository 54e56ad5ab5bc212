#include "app/assets/asset_files.h"
#include "app/config/app_config.h"
#include "app/config/config_catalog.h"
#include "app/config/iap_config.h"
#include "app/config/service_config.h"
#include "app/downloads/prewarm_download_group.h"
#include "app/startup/registry.h"
#include "base/records/fields.h"
#include "editor/editor_app.h"
#include "program/lists.h"
#include "ui/downloads/prewarm.h"
#include "ui/queue/popup_queue.h"
#include "ui/themes/theme_config.h"
#include "ui/views/asset_replacement.h"

// The name of a configuration is that of its file in content/config, and the first part of its fields' remote keys.
void AddAllConfigs(ConfigCatalog& configs) {
    configs.Add<AppConfig>("App");
    configs.Add<ServiceConfig>("Service");
    configs.Add<IapConfig>("Iap");
    configs.Add<PopupQueueConfig>("PopupQueue");
    configs.Add<PreWarmConfig>("PreWarm");
    configs.Add<AssetReplacementMainConfig>("AssetReplacementMain");
    configs.Add<ThemeConfig>("Theme");

    Registry registry({.Configs = &configs});
    RegisterFeatures(registry);
}

// A class is added with the name of its folder in content.
void AddAllAssets(AssetFiles& assets) {
    assets.Add<PreWarmDownloadGroup>("packages");

    Registry registry({.Assets = &assets});
    RegisterFeatures(registry);
}

ContentLists ListsForEditor() { return {AddAllAssets, AddAllConfigs, AddAllViews, AddAllThings}; }
