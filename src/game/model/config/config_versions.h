// Records of which the master configuration holds several versions, and a number from afar chooses one. A number beyond
// the list chooses its nearest end; of an empty list there is none.
#pragma once

#include "base/records/asset_ref.h"

struct AdBreakData;
struct ProgressChestData;

AssetRef<ProgressChestData> CurrentProgressChest();
AssetRef<AdBreakData> CurrentAdBreak();
