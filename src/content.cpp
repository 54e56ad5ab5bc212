#include "app/assets/asset_files.h"
#include "app/config/app_config.h"
#include "app/config/configs.h"
#include "app/config/service_config.h"
#include "base/fields.h"
#include "lists.h"

// Each lies in the file of its name in content/config; so also begin the remote keys of its fields.
void AddAllConfigs(Configs& configs) {
    configs.Add<AppConfig>("App");
    configs.Add<ServiceConfig>("Service");
}

// Each class has its folder in content.
void AddAllAssets(AssetFiles&) {}
