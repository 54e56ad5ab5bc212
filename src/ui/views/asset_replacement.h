// Dresses the game for a season or a sponsor: other templates take the place of the usual ones, as a set of
// content/config/AssetReplacementMain.json says. The publisher chooses the sets.
#pragma once

#include <map>
#include <string>

#include "base/containers/ordered_map.h"
#include "base/records/asset_ref.h"
#include "ecs/reactive.h"

class Object;
class View;

// By the templates that they replace.
struct AssetReplacementsData {
    OrderedMap<std::string, AssetRef<View>> ReplacementResources;          // screens, popups and their parts
    OrderedMap<std::string, AssetRef<Object>> ReplacementAssetReferences;  // things of the world
};
template <class F>
void Fields(F& f, AssetReplacementsData& a) {
    f("ReplacementResources", a.ReplacementResources), f("ReplacementAssetReferences", a.ReplacementAssetReferences);
}

struct AssetReplacementMainConfig {
    std::string ActiveAssetReplacements;  // names of sets, with commas; spaces and capitals do not matter
    OrderedMap<std::string, AssetReplacementsData> AssetReplacementConfigs;  // by names in small letters
};
template <class F>
void Fields(F& f, AssetReplacementMainConfig& c) {
    f("ActiveAssetReplacements", c.ActiveAssetReplacements).Remote();
    f("AssetReplacementConfigs", c.AssetReplacementConfigs);
}

// Behind the systems that ask for views, and before the views are made.
class AssetReplacementSystem : public Reactive {
public:
    AssetReplacementSystem();
    void Initialise();

private:
    std::map<std::string, std::string, std::less<>> replacements;
};
