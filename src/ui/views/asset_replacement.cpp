/*
 * Swaps the asset name of an entity for its replacement before a view is made from it. Initialise
 * fills the map from the active sets, and the reaction to an added Asset looks names up in it.
 * Until Initialise has run, or with no active set, names stay as they are.
 */
#include "ui/views/asset_replacement.h"

#include "app/config/config.h"
#include "base/core/log.h"
#include "base/text/text.h"
#include "ui/views/view_records.h"

static const Logger logger{"AssetReplacement"};

AssetReplacementSystem::AssetReplacementSystem()
    : Reactive(
          Added<Asset>(), [](GameEntity entity) { return entity.Has<Asset>() && !entity.Has<ViewRecord>(); },
          [this](GameEntity entity) {
              const auto found = replacements.find(entity.Get<Asset>().Value);
              // Looked up once per reaction, so a replacement is not itself replaced in the same
              // step.
              if (found != replacements.end()) entity.Get<Asset>().Value = found->second;
          }) {}

void AssetReplacementSystem::Initialise() {
    const AssetReplacementMainConfig& config = Config<AssetReplacementMainConfig>();
    std::string active = LowerCase(config.ActiveAssetReplacements);
    // " Winter, Snow Day" becomes "winter,snowday", so the key of a set must contain no spaces
    // either.
    std::erase_if(active, [](unsigned char letter) { return std::isspace(letter); });
    if (active.empty()) return;

    const auto add = [this](const auto& all, std::string_view set) {
        for (const auto& [replaced, by] : all) {
            // emplace keeps the existing entry: the set named first wins, and the later one is
            // only logged.
            if (replacements.emplace(replaced, by.Key).second) continue;
            logger.Error("Duplicate replacement assets tried to be loaded: '{}' of '{}'", replaced, set);
        }
    };
    for (const std::string_view name : Split(active)) {
        const AssetReplacementsData* set = config.AssetReplacementConfigs.Find(std::string(name));
        if (!set) {
            logger.Error("Could not find replacement asset collection for key {}", name);
            continue;
        }
        add(set->ReplacementResources, name);
        add(set->ReplacementAssetReferences, name);
    }
}
