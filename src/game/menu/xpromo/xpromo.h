// The panel at the foot of the settings that promotes the maker's other games.
#pragma once

#include <string>
#include <string_view>
#include <vector>

#include "base/records/asset_ref.h"

class Registry;
class View;

struct XpromoEntry {
    std::string Name;
    std::string StoreAppId;      // the promoted game's package id
    std::string AndroidTracker;  // the attribution service's token for this promotion
    AssetRef<View> VideoClip;    // a template with an animation; Seconds= in its first line is its length

    // Read and shown, but without an effect.
    std::string IosStoreAppId, IosTracker;
};
template <class F>
void Fields(F& f, XpromoEntry& e) {
    f("Name", e.Name);
    f("StoreAppId", e.StoreAppId);
    f("AndroidTracker", e.AndroidTracker);
    f("IosStoreAppId", e.IosStoreAppId);
    f("IosTracker", e.IosTracker);
    f("VideoClip", e.VideoClip);
}

struct XpromoConfig {
    std::vector<XpromoEntry> XpromoEntries;
};
template <class F>
void Fields(F& f, XpromoConfig& c) {
    f("XpromoEntries", c.XpromoEntries);
}

std::string BuildAttributedXpromoUrl(std::string_view tracker);

void RegisterXpromo(Registry& registry);
