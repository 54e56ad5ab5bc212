#include "app/config/loaders.h"

#include "app/assets/asset_files.h"
#include "app/config/app_config.h"
#include "app/config/config.h"
#include "app/config/config_catalog.h"
#include "app/config/remote_values.h"
#include "app/startup/loader.h"
#include "engine/frame/folders.h"
#include "engine/scene/templates.h"

namespace {

#ifdef NDEBUG
constexpr bool IsDevelopmentBuild = false;
#else
constexpr bool IsDevelopmentBuild = true;
#endif

}  // namespace

void ReadThings(const Folders& folders, Problems& problems) {
    Templates& templates = The<Templates>();
    templates.Load(folders.Content / "things", problems);
    templates.Load(folders.Content / "effects", problems);
    templates.Load(folders.Made / "things", problems);
}

void ReadContent(const Folders& folders, AssetFiles& assets, ConfigCatalog& configs, Problems& problems) {
    const std::vector<std::string> contents = {folders.Content, folders.Made / "records"};
    assets.Read(contents, problems);
    configs.Read(contents, assets, problems);
}

void LoadRemoteValues(Loading&) {
    if (!IsDevelopmentBuild || Config<AppConfig>().UseRemoteConfig) The<ConfigCatalog>().Refresh(The<RemoteValues>());
}
