#include "game/model/levels/area_scenery.h"

#include "base/files/files.h"
#include "base/records/json.h"

AreaScenery ReadScenery(const std::filesystem::path& made, std::string_view key, Problems& problems) {
    const std::string file = made / fmt::format("scenery/{}.json", key);
    AreaScenery scenery;
    if (const std::optional<std::string> text = ReadFile(file)) {
        ReadJson(*text, scenery, problems, {.File = file, .ReportUnknown = true});
    } else {
        problems.Add(file, 0, "cannot be read");
    }
    return scenery;
}
