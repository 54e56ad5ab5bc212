// The chest that fills with finds. A section of content/config/Trovara.json.
#pragma once

#include <vector>

#include "base/records/asset_ref.h"

struct ProgressChestData;

struct ProgressChestConfig {
    // The :: is needed because the member has the same name as the global type.
    // CurrentProgressChest chooses one entry.
    std::vector<AssetRef<::ProgressChestData>> ProgressChestData;
    int ProgressChestUnlockMapsCountRequirement = 0;
    int ProgressChestUnlockCollectableCountRequirement = 0;
    // The index into ProgressChestData, clamped when used: with two entries, 7 selects the second.
    // It is passed over while the smaller rewards of LessFreeBoostersConfig apply.
    int ProgressChestVersion = 0;
    bool ProgressChestDoubleClaimEnabled = false;
    int ProgressChestClaimRvVersion = 0;
    int ProgressChestOpenPopupWhenReadyChestsCount = 0;

    bool ChestToolTipsEnabled = false;

    // Read and shown, but without an effect.
    bool ProgressChestClaimRvEnabled = false;
};

// Everything except the list of chests is marked Remote.
template <class F>
void Fields(F& f, ProgressChestConfig& c) {
    f("ProgressChestData", c.ProgressChestData).Under("Progress Chest");
    f("ProgressChestUnlockMapsCountRequirement", c.ProgressChestUnlockMapsCountRequirement).Remote();
    f("ProgressChestUnlockCollectableCountRequirement", c.ProgressChestUnlockCollectableCountRequirement).Remote();
    f("ProgressChestVersion", c.ProgressChestVersion).Remote();
    f("ProgressChestDoubleClaimEnabled", c.ProgressChestDoubleClaimEnabled).Remote();
    // WithoutEffect applies to this switch alone; ProgressChestClaimRvVersion in the next line
    // does not have the mark.
    f("ProgressChestClaimRvEnabled", c.ProgressChestClaimRvEnabled).Remote().WithoutEffect();
    f("ProgressChestClaimRvVersion", c.ProgressChestClaimRvVersion).Remote();
    f("ProgressChestOpenPopupWhenReadyChestsCount", c.ProgressChestOpenPopupWhenReadyChestsCount).Remote();
    f("ChestToolTipsEnabled", c.ChestToolTipsEnabled).Under("Chest Tooltips").Remote();
}
