// Reskins the game for a season or a sponsor by replacing templates. content/config/AssetReplacementMain.json defines
// the sets of replacements, and a remote value selects the active ones. A replacement for a template with a class
// names that template in its first line: screen WinterSettings Class="Trovara SettingsScreen".
#pragma once

#include <map>
#include <string>

#include "base/containers/ordered_map.h"
#include "base/records/asset_ref.h"
#include "ecs/reactive.h"

class Object;
class View;

// One set of replacements, keyed by the template that is replaced.
struct AssetReplacementsData {
    OrderedMap<std::string, AssetRef<View>> ReplacementResources;          // screens, popups and their parts
    OrderedMap<std::string, AssetRef<Object>> ReplacementAssetReferences;  // things of the world
};
template <class F>
void Fields(F& f, AssetReplacementsData& a) {
    f("ReplacementResources", a.ReplacementResources);
    f("ReplacementAssetReferences", a.ReplacementAssetReferences);
}

struct AssetReplacementMainConfig {
    std::string ActiveAssetReplacements;  // comma-separated set names; spaces and case are ignored
    OrderedMap<std::string, AssetReplacementsData> AssetReplacementConfigs;  // keyed by lower-case name
};
template <class F>
void Fields(F& f, AssetReplacementMainConfig& c) {
    f("ActiveAssetReplacements", c.ActiveAssetReplacements).Remote();
    f("AssetReplacementConfigs", c.AssetReplacementConfigs);
}

// Must run after the systems that request views and before the views are created.
class AssetReplacementSystem : public Reactive {
public:
    AssetReplacementSystem();
    void Initialise();

private:
    std::map<std::string, std::string, std::less<>> replacements;
};
