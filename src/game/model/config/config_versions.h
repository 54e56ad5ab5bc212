// The master configuration holds several versions of these records, and a remote value selects one. An index outside
// the list is clamped; an empty list gives a null reference.
#pragma once

#include "base/records/asset_ref.h"

struct AdBreakData;
struct ProgressChestData;

AssetRef<ProgressChestData> CurrentProgressChest();
AssetRef<AdBreakData> CurrentAdBreak();
