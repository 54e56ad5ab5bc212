#include "configs.h"

#include "app/config/app_config.h"
#include "app/config/configs.h"
#include "app/config/service_config.h"
#include "base/fields.h"

// The name is that of the file in content/config, and how the fields' remote keys begin.
void AddConfigs(Configs& configs) {
    configs.Add<AppConfig>("App");
    configs.Add<ServiceConfig>("Service");
}
