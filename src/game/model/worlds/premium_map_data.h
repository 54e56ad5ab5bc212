// A world that is bought or earned instead of unlocked by progress.
#pragma once

#include "app/config/rc_value_reference.h"
#include "base/records/asset_ref.h"

#include <string>
#include <vector>

class Object;
struct ConsumableCurrencyData;
struct Picture;
struct ProductData;
struct WorldData;

enum class PremiumMapImageType { ICON, BANNER, IAP_AREA };

// Its rules are in economy/premium_maps.
struct PremiumMapData {
    AssetRef<::WorldData> WorldData;
    bool IsVisibleWhenLocked = true;
    AssetRef<Picture> BannerImageRef, IapAreaImageRef;  // without them, the world's icon is shown

    bool UnlockWithIAP = true;
    std::vector<AssetRef<ProductData>> IAPProductDatas;  // at the full price, then at the reduced one

    // The items that unlock it, which appear as pickups on other maps. The durations are in seconds.
    bool UnlockWithPremiumItems = true;
    std::string PremiumItemUseDescription;  // the key of a text
    AssetRef<ConsumableCurrencyData> PremiumItemCurrencyData;
    AssetRef<Object> PremiumItemCollectableTemplate;
    IntRcValueReference PremiumItemsRequiredToUnlock = 0;
    IntRcValueReference PremiumItemsSpawnTimerDuration = 0, PremiumItemsSpawnTimerDurationIfUniqueOnQueue = 0;
    IntRcValueReference PremiumItemsSpawnRetryCountdown = 0;
};

struct TrovaraPremiumMapsConfig {
    std::vector<AssetRef<PremiumMapData>> PremiumMapDatas;
    bool IsBoostersPrioritiseCollectables = false;  // hints prefer the unlock items
    bool PremiumMapsEnabled = false;
    int PremiumMapsUnlockItemsCollected = 0;   // the finds after which the unlock items appear
    int PremiumMapsItemsRequiredToUnlock = 0;  // a premium map may refer to it, to follow a remote value

    bool PremiumMapsEnableMultiplyPremiumItemWithRv = false;
    int PremiumMapsMultiplyPremiumItemWithRvMultiplier = 0;
    int PremiumMapsMultiplyPremiumItemWithRvTimerSeconds = 0;

    int PremiumMapsSaleVersion = 0;                        // 0 means no sale; each version opens its popup once
    std::string PremiumMapsSaleStart, PremiumMapsSaleEnd;  // in UTC, such as 2027-01-02T08:00:00

    bool EndOfContentEnabled = false;
    int EndOfContentOfferHours = 0;
};

template <class F>
void Fields(F& f, PremiumMapData& m) {
    f("WorldData", m.WorldData);
    f("IsVisibleWhenLocked", m.IsVisibleWhenLocked);
    f("BannerImageRef", m.BannerImageRef);
    f("IapAreaImageRef", m.IapAreaImageRef);
    f("UnlockWithIAP", m.UnlockWithIAP);
    f("IAPProductDatas", m.IAPProductDatas);
    f("UnlockWithPremiumItems", m.UnlockWithPremiumItems);
    f("PremiumItemUseDescription", m.PremiumItemUseDescription);
    f("PremiumItemCurrencyData", m.PremiumItemCurrencyData);
    f("PremiumItemCollectableTemplate", m.PremiumItemCollectableTemplate);
    f("PremiumItemsRequiredToUnlock", m.PremiumItemsRequiredToUnlock);
    f("PremiumItemsSpawnTimerDuration", m.PremiumItemsSpawnTimerDuration);
    f("PremiumItemsSpawnTimerDurationIfUniqueOnQueue", m.PremiumItemsSpawnTimerDurationIfUniqueOnQueue);
    f("PremiumItemsSpawnRetryCountdown", m.PremiumItemsSpawnRetryCountdown);
}
template <class F>
void Fields(F& f, TrovaraPremiumMapsConfig& c) {
    f("PremiumMapDatas", c.PremiumMapDatas);
    f("IsBoostersPrioritiseCollectables", c.IsBoostersPrioritiseCollectables).Remote();
    f("PremiumMapsEnabled", c.PremiumMapsEnabled).Remote();
    f("PremiumMapsUnlockItemsCollected", c.PremiumMapsUnlockItemsCollected).Remote();
    f("PremiumMapsItemsRequiredToUnlock", c.PremiumMapsItemsRequiredToUnlock).Remote().Positive();
    f("PremiumMapsEnableMultiplyPremiumItemWithRv", c.PremiumMapsEnableMultiplyPremiumItemWithRv).Remote();
    f("PremiumMapsMultiplyPremiumItemWithRvMultiplier", c.PremiumMapsMultiplyPremiumItemWithRvMultiplier)
        .Remote()
        .NotNegative();
    f("PremiumMapsMultiplyPremiumItemWithRvTimerSeconds", c.PremiumMapsMultiplyPremiumItemWithRvTimerSeconds).Remote();
    f("PremiumMapsSaleVersion", c.PremiumMapsSaleVersion).Remote();
    f("PremiumMapsSaleStart", c.PremiumMapsSaleStart).Remote();
    f("PremiumMapsSaleEnd", c.PremiumMapsSaleEnd).Remote();
    f("EndOfContentEnabled", c.EndOfContentEnabled).Remote();
    f("EndOfContentOfferHours", c.EndOfContentOfferHours).Remote();
}
