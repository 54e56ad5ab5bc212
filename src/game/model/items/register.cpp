/*
 * Tells the registry under which name each item, mask and list type is found, and adds the
 * collectables section to the "Trovara" config.
 */
#include "game/model/items/register.h"

#include "app/startup/registry.h"
#include "game/model/items/collectables_config.h"
#include "game/model/items/item_data.h"
#include "game/model/items/mask_data.h"

void RegisterItemData(Registry& registry) {
    registry.AddAsset<ItemData>("items");
    registry.AddAsset<ItemListData>("item-lists");
    registry.AddAsset<MaskData>("masks");
    registry.AddAsset<MaskListData>("mask-lists");
    registry.AddConfig<CollectablesConfig>("Trovara");
}
