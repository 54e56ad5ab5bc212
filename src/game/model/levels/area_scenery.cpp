/*
 * Loads an area's generated scenery and checks the parent paths of placements against it. A file
 * that cannot be read is reported to `problems`, and the caller still gets an empty scenery.
 */
#include "game/model/levels/area_scenery.h"

#include "base/files/files.h"
#include "base/records/json.h"
#include "base/text/text.h"

AreaScenery ReadScenery(const std::filesystem::path& generated, std::string_view key, Problems& problems) {
    const std::string file = generated / fmt::format("scenery/{}.json", key);
    AreaScenery scenery;
    if (const std::optional<std::string> text = ReadFile(file)) {
        ReadJson(*text, scenery, problems, {.File = file, .ReportUnknown = true});
    } else {
        problems.Add(file, 0, "cannot be read");
    }
    return scenery;
}

bool HasProp(const AreaScenery& scenery, std::string_view areaId, std::string_view parent) {
    const std::string start = fmt::format("/Area {}/Props/", areaId);
    if (!parent.starts_with(start)) return false;
    const std::vector<SceneryThing>* things = &scenery.Props;
    // Goes down one level per name: for "/Area park/Props/a/b" it finds a among the props, then b
    // among the children of a.
    for (const std::string_view name : Split(parent.substr(start.size()), '/')) {
        const auto found = std::ranges::find(*things, name, ObjectName);
        if (found == things->end()) return false;
        things = &found->Children;
    }
    return true;
}
