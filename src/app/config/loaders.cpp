/*
 * Fills the templates, assets and configurations from the content folders, and applies remote
 * values to the configurations in a separate step. The objects for remote values are looked up
 * globally, while the readers mostly get theirs as arguments.
 */
#include "app/config/loaders.h"

#include "app/assets/asset_files.h"
#include "app/config/app_config.h"
#include "app/config/config.h"
#include "app/config/config_catalog.h"
#include "app/config/remote_values.h"
#include "app/hub/fendral_service.h"
#include "app/loading/loader.h"
#include "engine/frame/folders.h"
#include "engine/scene/templates.h"

void ReadThings(const Folders& folders, Problems& problems) {
    Templates& templates = The<Templates>();
    templates.Load(folders.Content / "things", problems);
    templates.Load(folders.Content / "effects", problems);
    templates.Load(folders.Generated / "things", problems);
}

void ReadContent(const Folders& folders, AssetFiles& assets, ConfigCatalog& configs, Problems& problems) {
    const std::vector<std::string> contents = {folders.Content, folders.Generated / "records"};
    // Assets are read first because reading the configurations uses them.
    assets.Read(contents, problems);
    configs.Read(contents, assets, problems);
}

void LoadRemoteValues(Loading&) {
    const bool isSandbox = The<FendralService>().CurrentPlatform.IsSandbox();
    // Outside the sandbox remote values are applied regardless of UseRemoteConfig; the setting
    // decides only within it.
    if (!isSandbox || Config<AppConfig>().UseRemoteConfig) The<ConfigCatalog>().Refresh(The<RemoteValues>());
}
