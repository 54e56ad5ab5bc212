// The master configuration: what is authored in content/config/Trovara.json and, where remote, changed from afar by the
// key Trovara_<field>. Read it where it is needed: Config<TrovaraConfig>().AreaSize
#pragma once

#include "base/math/math.h"
#include "base/records/asset_ref.h"

#include <string>
#include <vector>

class Object;
struct AdBreakData;
struct AlmostThereSpecialOfferConfiguration;
struct AreaData;
struct AudioClip;
struct CameraSettingsData;
struct ConsumableListData;
struct CurrencyData;
struct DailyEventData;
struct DefaultInventoryData;
struct ExpirableSpecialOfferConfiguration;
struct GameModeData;
struct ItemData;
struct MainMenuData;
struct MapData;
struct MapListData;
struct MaskListData;
struct ProgressChestData;
struct StarterPackData;
struct TimeLimitedEventData;
struct TutorialData;
struct WorldData;

// So many finds bring an offer, one after the other.
struct SpecialOfferItemsTriggers {
    std::vector<int> Triggers;
};

struct TrovaraConfig {
    // --- BlackAndWhite
    bool IsBlackAndWhiteMainModeActive = false, IsBlackAndWhiteMapsStatic = false;
    int BlackAndWhiteUnlockItemCollectCount = 0, BlackAndWhiteSurfacingPopupItemCollectRequirement = 0,
        BlackAndWhiteSurfacingPopupTotalShowCount = 0, BlackAndWhiteItemCollectCountForExistingUser = 0;

    // --- Compass
    Vec2 CompassViewportPosition;
    float CompassDuration = 0, CompassUnlockCollectCount = 0, CompassTargetMaxDistance = 0, CompassMinScale = 0,
          CompassMaxScale = 0, CompassMinScaleCameraZoom = 0, CompassMaxScaleCameraZoom = 0;

    // --- Darts
    int DartsTargetsCount = 0;
    float DartsUnlockCollectCount = 0, DartsTargetAnimDuration = 0, DartsTargetAnimSpeedMultiplier = 0,
          DartsNextTargetDelay = 0;

    // --- Camera
    AssetRef<CameraSettingsData> CameraSettings;
    bool ZoomOnInputPosition = false;

    // --- Version
    std::string VersionTextAsset;  // a file

    // --- Preload
    bool PreloadFirstPageIcons = false;
    int PreloadFirstPageIconsCount = 0;

    // --- MainMenu
    AssetRef<::MainMenuData> MainMenuData;
    int MainMenuTabsConfigVersion = 0;
    bool EnableTapToPlayOnFirstLaunch = false;

    // --- World Ui
    float WorldUiCameraZoom = 0;

    // --- Tutorials
    AssetRef<TutorialData> IntroTutorial;

    // --- Default Inventory
    AssetRef<DefaultInventoryData> DefaultInventory;

    // --- Map Setup
    Vec2 AreaSize;
    AssetRef<MaskListData> AllMasksData;

    // --- Clouds
    AssetRef<Object> CloudsTemplate, CloudsBottomTemplate, CloudsTopTemplate;

    // --- Flying animations
    float FlyingItemAnimDuration = 0;
    std::string FlyingItemAnimEase;  // by its name: OutQuad
    float FlyingConsumableAnimDuration = 0;
    std::string FlyingConsumableAnimEase;

    // --- Popups
    float PopupNextAreaUnlockedOpenDelay = 0, PopupAreaCompleteOpenDelay = 0;
    int AreaUnlockStayButtonMinAreaUnlocks = 0, AreaUnlockStayButtonMinCompletedMaps = 0;

    // --- Collectables
    AssetRef<Object> DefaultCollectableViewTemplate;
    float CollectableColliderMinSizeMultiplier = 0, CollectableColliderMaxSizeMultiplier = 0,
          CollectableColliderMinSizeCameraZoom = 0, CollectableColliderMaxSizeCameraZoom = 0;
    std::string CollectableShiningMaterial;  // a look
    float CollectableColliderMinRadius = 0;
    AssetRef<AudioClip> CollectedElementAudioClip;

    // --- Boosters
    AssetRef<ConsumableListData> AllBoosters;

    // --- Game Modes
    std::vector<AssetRef<GameModeData>> GameModes;
    bool EarlierUnlockModesEnabled = false;
    int EarlierUnlockModesItemsCollectedRequirement = 0;
    bool EarlierUnlockNextMapEnabled = false;
    int EarlierNextMapItemsCollectedRequirement = 0;

    // --- Time Mode
    int TimeModeRvAddSeconds = 0, TimeModeMinutes = 0;

    // --- Thief Levels Mode
    int ThiefModeRvAddSeconds = 0, ThiefModeTimerSeconds = 0;

    // --- Balloon Levels Mode
    int BalloonModeRvAddSeconds = 0, BalloonModeTimerSeconds = 0;

    // --- Cleanup Levels Mode
    int CleanupModeRvAddSeconds = 0, CleanupModeTimerSeconds = 0;

    // --- Hard Levels Mode
    int HardModeRvAddSeconds = 0, HardModeTimerSeconds = 0;

    // --- Tutorial
    int TutorialNbHintedItems = 0;
    float TutorialPopupDelay = 0;

    // --- Levels
    std::vector<AssetRef<WorldData>> Worlds;
    AssetRef<WorldData> SpecialWorld;
    AssetRef<MapListData> SpecialLevelsBalloons, SpecialLevelsCleanup, SpecialLevelsThief;
    AssetRef<WorldData> HardWorld;
    AssetRef<MapListData> HardLevels;

    // --- Generic Items
    AssetRef<ItemData> GenericItemData;

    // --- Daily
    int DailyUnlockMapsCountRequirement = 0;
    AssetRef<DailyEventData> DailyLevels;
    AssetRef<WorldData> DailyWorld;

    // --- Progress Chest
    std::vector<AssetRef<::ProgressChestData>> ProgressChestData;
    int ProgressChestUnlockMapsCountRequirement = 0, ProgressChestUnlockCollectableCountRequirement = 0,
        ProgressChestVersion = 0;
    bool ProgressChestDoubleClaimEnabled = false, ProgressChestClaimRvEnabled = false;
    int ProgressChestClaimRvVersion = 0, ProgressChestOpenPopupWhenReadyChestsCount = 0;

    // --- Chest Tooltips
    bool ChestToolTipsEnabled = false;

    // --- Music
    bool MusicEnabled = false;

    // --- User Stuck
    int StuckUserTestGroup = 0, InactivityTimeToShowHintInSeconds = 0, HintShowTimeInSeconds = 0,
        PostponeHintTimeInSeconds = 0;

    // --- Starter Pack
    AssetRef<::StarterPackData> StarterPackData;

    // --- AdConfig
    std::vector<AssetRef<::AdBreakData>> AdBreakData;
    float InterstitialTimeInterval = 0;
    int InterstitialCollectedItemsCount = 0;
    bool ProgressBasedInterstitialsEnabled = false;
    int InitialProgressInterstitialCollectedThreshold = 0;
    float InitialProgressInterstitialTimeInterval = 0;
    int InitialProgressInterstitialCollectedItemsInterval = 0;
    bool ProgressBasedInterstitialsFixMissingUserdataUntilFirstAd = false;
    std::string InterstitialIntervalData;
    bool NewInterstitialIntervalLogicEnabled = false;

    // --- Rate Me
    AssetRef<AreaData> RateMeAreaUnlock;
    int RateMeDelaySeconds = 0;

    // --- Async Loading
    int AsyncAreaAwakeMaxFrames = 0;

    // --- Old Experiments
    bool AdaptiveItemsCollider = false;

    // --- Experiments
    bool ShopIconOnRight = false, WiggleMagIcon = false, BuyDartsWithRv = false, ShopOffer = false;
    int AdBreakConfigVersionIOS = 0, AdBreakConfigVersionAndroid = 0;
    bool ConfettiOnCategoryComplete = false, StarterPackEnabled = false, InterstitialFixEnabled = false,
         EliteHuntEnabled = false;
    int EliteHuntVersion = 0, EliteHuntUnlockMapsCount = 0, BoosterShopVersion = 0;
    bool UnlockMapsWithIapEnabled = false, SpecialHardPopupEnabled = false;
    int SpecialHardPopupOnMapNumber = 0, SpecialHardPopupOnAreaNumber = 0;
    bool ShowOnlyUnlockedAreaItemsOnProgressView = false;

    // --- NoAds Experiment
    bool NoAdsGameplay = false, BetterNoAdsButton = false;

    // --- NoAds Popup
    bool NoAdsPopupEnabled = false;
    int NoAdsPopupShowAfterXItemsCollected = 0, NoAdsPopupShowAfterXInterstitialsShown = 0;
    bool ShouldNoAdsPopupRemindMultipleTimes = false;
    int NoAdsPopupRemindMultipleTimesInterstitialInterval = 0;

    // --- Unlock Next Area Popup
    bool UnlockNextAreaPopupRewardEnabled = false;
    int UnlockNextAreaPopupRewardBoosterAmount = 0, UnlockNextAreaPopupRewardMagnifierProbability = 0,
        UnlockNextAreaPopupRewardCompassProbability = 0, UnlockNextAreaPopupRewardHourglassProbability = 0;

    // --- Events Interstitials Optimization
    bool EventsInterstitialsOptimizationEnabled = false;
    int EventsInterstitialsOptimizationShowAdInBetweenStagesTimeThreshold = 0;

    // --- RV Offer on Items List
    bool RvButtonOnBottomBarEnabled = false;
    int RvButtonOnBottomBarMaxActiveCount = 0, RvButtonBottomBarSeconds = 0;
    bool RvOfferButtonInEventsEnabled = false;
    int RvOfferButtonShowAfterXSecondsInEvents = 0, RvOfferButtonTotalActiveSecondsInEvents = 0,
        TargetIndexForRvOption = 0;

    // --- Special Offers
    bool SpecialOffersEnabled = false;
    AssetRef<ExpirableSpecialOfferConfiguration> StartSpecialOfferConfiguration, ProSpecialOfferConfiguration;
    AssetRef<::AlmostThereSpecialOfferConfiguration> AlmostThereSpecialOfferConfiguration;
    int StarterSpecialOfferEnableAfterXItemsCollected = 0, StarterSpecialOfferDurationSeconds = 0;
    SpecialOfferItemsTriggers StarterSpecialOfferItemsTriggers;
    int ProSpecialOfferEnableAfterXItemsCollected = 0, ProSpecialOfferEnableAfterXMapsCompleted = 0,
        ProSpecialOfferEnableAfterXMapAreaCompleted = 0;
    float ProSpecialOfferEnableOverPayingThreshold = 0;
    int ProSpecialOfferDurationSeconds = 0;
    SpecialOfferItemsTriggers ProSpecialOfferItemsTriggers;
    int AlmostThereSpecialOfferEnableAfterXItemsLeftToCompleteMap = 0,
        AlmostThereSpecialOfferEnableAfterXIdleSeconds = 0, AlmostThereSpecialOfferUserTarget = 0;
    bool StarterPacksInShopEnabled = false;

    // --- Less Free Boosters Experiment
    bool LessFreeBoosterExperimentEnabled = false;
    int LessFreeBoostersOnProgressChestsVersion = 0, LessFreeBoostersOnHuntFeverVersion = 0;
    std::vector<AssetRef<::ProgressChestData>> LessRewardsForProgressChestData;
    std::vector<AssetRef<TimeLimitedEventData>> LessRewardsForHuntFeverEventData;

    // --- Challenges UI Experiment
    int ChallengesTabExperimentVersion = 0;

    // --- Wrong Tap
    AssetRef<Object> DefaultWrongTapViewRef;

    // --- Toy Map Animations
    bool AreAnimatedObjectDisabledOnToyMap = false;

    // --- Currencies
    bool IsCurrencyEnabled = false;
    AssetRef<CurrencyData> Currency;
    int FreeRvCurrencyAmount = 0, CurrencyIapPouchAmount = 0, CompensationCoinsPerBooster = 0;
    std::string SideModeCurrencyData, CoinMultiplierForCurrenciesInSideModes;
    int MinimumTotalItemCollectedForProgressChestMultiplier = 0, MinimumTotalItemCollectedForNewAreaMultiplier = 0,
        SeasonalEventCurrencyGoldReward = 0, SeasonalEventCurrencySilverReward = 0,
        SeasonalEventCurrencyBronzeReward = 0;

    // --- Force Update Popup
    int ForceUpdatePopupShowAfterItemsCollected = 0;  // below 0: never
    int ForceUpdatePopupSessionsToReappear = 0;

    // --- Input
    float InputMaxClickDuration = 0, InputClickCancelDistance = 0, InputMaxSwipeDuration = 0, InputMinSwipeDistance = 0;

    // --- Areas Unlock Requirements
    std::string UnlockRequirements_3_Areas;  // from afar, in place of the defaults: "14, 28"
    std::string UnlockRequirements_4_Areas;
    std::vector<int> UnlockRequirements_3_Areas_Default;  // finds that open the second area, the third ...
    std::vector<int> UnlockRequirements_4_Areas_Default;

    // --- Map Variations
    std::string MapMainVariationIndices;  // "park:1, harbour:2"

    // --- Night Mode
    bool IsNightModeEnabled = false;
    int NightModeSurfacingPopupCollectInterval = 0, NightModeSurfacingPopupMaxOccurs = 0;
    AssetRef<MapData> DebugNightMap;
    Color NightModeOverlayColor, NightUIColorOverlay;
};

template <class F>
void Fields(F& f, SpecialOfferItemsTriggers& t) {
    f("Triggers", t.Triggers);
}
template <class F>
void Fields(F& f, TrovaraConfig& c) {
    f("IsBlackAndWhiteMainModeActive", c.IsBlackAndWhiteMainModeActive).Under("BlackAndWhite").Remote();
    f("IsBlackAndWhiteMapsStatic", c.IsBlackAndWhiteMapsStatic).Remote();
    f("BlackAndWhiteUnlockItemCollectCount", c.BlackAndWhiteUnlockItemCollectCount).Remote();
    f("BlackAndWhiteSurfacingPopupItemCollectRequirement", c.BlackAndWhiteSurfacingPopupItemCollectRequirement)
        .Remote();
    f("BlackAndWhiteSurfacingPopupTotalShowCount", c.BlackAndWhiteSurfacingPopupTotalShowCount);
    f("BlackAndWhiteItemCollectCountForExistingUser", c.BlackAndWhiteItemCollectCountForExistingUser);
    f("CompassViewportPosition", c.CompassViewportPosition).Under("Compass");
    f("CompassDuration", c.CompassDuration).Remote();
    f("CompassUnlockCollectCount", c.CompassUnlockCollectCount).Remote();
    f("CompassTargetMaxDistance", c.CompassTargetMaxDistance);
    f("CompassMinScale", c.CompassMinScale);
    f("CompassMaxScale", c.CompassMaxScale);
    f("CompassMinScaleCameraZoom", c.CompassMinScaleCameraZoom);
    f("CompassMaxScaleCameraZoom", c.CompassMaxScaleCameraZoom);
    f("DartsTargetsCount", c.DartsTargetsCount).Under("Darts").Remote();
    f("DartsUnlockCollectCount", c.DartsUnlockCollectCount).Remote();
    f("DartsTargetAnimDuration", c.DartsTargetAnimDuration);
    f("DartsTargetAnimSpeedMultiplier", c.DartsTargetAnimSpeedMultiplier);
    f("DartsNextTargetDelay", c.DartsNextTargetDelay);
    f("CameraSettings", c.CameraSettings).Under("Camera");
    f("ZoomOnInputPosition", c.ZoomOnInputPosition);
    f("VersionTextAsset", c.VersionTextAsset).Under("Version");
    f("PreloadFirstPageIcons", c.PreloadFirstPageIcons).Under("Preload");
    f("PreloadFirstPageIconsCount", c.PreloadFirstPageIconsCount);
    f("MainMenuData", c.MainMenuData).Under("MainMenu");
    f("MainMenuTabsConfigVersion", c.MainMenuTabsConfigVersion).Remote();
    f("EnableTapToPlayOnFirstLaunch", c.EnableTapToPlayOnFirstLaunch).Remote();
    f("WorldUiCameraZoom", c.WorldUiCameraZoom).Under("World Ui");
    f("IntroTutorial", c.IntroTutorial).Under("Tutorials");
    f("DefaultInventory", c.DefaultInventory).Under("Default Inventory");
    f("AreaSize", c.AreaSize).Under("Map Setup");
    f("AllMasksData", c.AllMasksData);
    f("CloudsTemplate", c.CloudsTemplate).Under("Clouds");
    f("CloudsBottomTemplate", c.CloudsBottomTemplate);
    f("CloudsTopTemplate", c.CloudsTopTemplate);
    f("FlyingItemAnimDuration", c.FlyingItemAnimDuration).Under("Flying animations");
    f("FlyingItemAnimEase", c.FlyingItemAnimEase);
    f("FlyingConsumableAnimDuration", c.FlyingConsumableAnimDuration);
    f("FlyingConsumableAnimEase", c.FlyingConsumableAnimEase);
    f("PopupNextAreaUnlockedOpenDelay", c.PopupNextAreaUnlockedOpenDelay).Under("Popups");
    f("PopupAreaCompleteOpenDelay", c.PopupAreaCompleteOpenDelay);
    f("AreaUnlockStayButtonMinAreaUnlocks", c.AreaUnlockStayButtonMinAreaUnlocks).Remote();
    f("AreaUnlockStayButtonMinCompletedMaps", c.AreaUnlockStayButtonMinCompletedMaps).Remote();
    f("DefaultCollectableViewTemplate", c.DefaultCollectableViewTemplate).Under("Collectables");
    f("CollectableColliderMinSizeMultiplier", c.CollectableColliderMinSizeMultiplier);
    f("CollectableColliderMaxSizeMultiplier", c.CollectableColliderMaxSizeMultiplier);
    f("CollectableColliderMinSizeCameraZoom", c.CollectableColliderMinSizeCameraZoom);
    f("CollectableColliderMaxSizeCameraZoom", c.CollectableColliderMaxSizeCameraZoom);
    f("CollectableShiningMaterial", c.CollectableShiningMaterial);
    f("CollectableColliderMinRadius", c.CollectableColliderMinRadius);
    f("CollectedElementAudioClip", c.CollectedElementAudioClip);
    f("AllBoosters", c.AllBoosters).Under("Boosters");
    f("GameModes", c.GameModes).Under("Game Modes");
    f("EarlierUnlockModesEnabled", c.EarlierUnlockModesEnabled).Remote();
    f("EarlierUnlockModesItemsCollectedRequirement", c.EarlierUnlockModesItemsCollectedRequirement).Remote();
    f("EarlierUnlockNextMapEnabled", c.EarlierUnlockNextMapEnabled).Remote();
    f("EarlierNextMapItemsCollectedRequirement", c.EarlierNextMapItemsCollectedRequirement).Remote();
    f("TimeModeRvAddSeconds", c.TimeModeRvAddSeconds).Under("Time Mode");
    f("TimeModeMinutes", c.TimeModeMinutes);
    f("ThiefModeRvAddSeconds", c.ThiefModeRvAddSeconds).Under("Thief Levels Mode").Remote();
    f("ThiefModeTimerSeconds", c.ThiefModeTimerSeconds).Remote();
    f("BalloonModeRvAddSeconds", c.BalloonModeRvAddSeconds).Under("Balloon Levels Mode").Remote();
    f("BalloonModeTimerSeconds", c.BalloonModeTimerSeconds).Remote();
    f("CleanupModeRvAddSeconds", c.CleanupModeRvAddSeconds).Under("Cleanup Levels Mode").Remote();
    f("CleanupModeTimerSeconds", c.CleanupModeTimerSeconds).Remote();
    f("HardModeRvAddSeconds", c.HardModeRvAddSeconds).Under("Hard Levels Mode").Remote();
    f("HardModeTimerSeconds", c.HardModeTimerSeconds).Remote();
    f("TutorialNbHintedItems", c.TutorialNbHintedItems).Under("Tutorial");
    f("TutorialPopupDelay", c.TutorialPopupDelay);
    f("Worlds", c.Worlds).Under("Levels");
    f("SpecialWorld", c.SpecialWorld);
    f("SpecialLevelsBalloons", c.SpecialLevelsBalloons);
    f("SpecialLevelsCleanup", c.SpecialLevelsCleanup);
    f("SpecialLevelsThief", c.SpecialLevelsThief);
    f("HardWorld", c.HardWorld);
    f("HardLevels", c.HardLevels);
    f("GenericItemData", c.GenericItemData).Under("Generic Items");
    f("DailyUnlockMapsCountRequirement", c.DailyUnlockMapsCountRequirement).Under("Daily").Remote();
    f("DailyLevels", c.DailyLevels);
    f("DailyWorld", c.DailyWorld);
    f("ProgressChestData", c.ProgressChestData).Under("Progress Chest");
    f("ProgressChestUnlockMapsCountRequirement", c.ProgressChestUnlockMapsCountRequirement).Remote();
    f("ProgressChestUnlockCollectableCountRequirement", c.ProgressChestUnlockCollectableCountRequirement).Remote();
    f("ProgressChestVersion", c.ProgressChestVersion).Remote();
    f("ProgressChestDoubleClaimEnabled", c.ProgressChestDoubleClaimEnabled).Remote();
    f("ProgressChestClaimRvEnabled", c.ProgressChestClaimRvEnabled).Remote();
    f("ProgressChestClaimRvVersion", c.ProgressChestClaimRvVersion).Remote();
    f("ProgressChestOpenPopupWhenReadyChestsCount", c.ProgressChestOpenPopupWhenReadyChestsCount).Remote();
    f("ChestToolTipsEnabled", c.ChestToolTipsEnabled).Under("Chest Tooltips").Remote();
    f("MusicEnabled", c.MusicEnabled).Under("Music").Remote();
    f("StuckUserTestGroup", c.StuckUserTestGroup).Under("User Stuck").Remote();
    f("InactivityTimeToShowHintInSeconds", c.InactivityTimeToShowHintInSeconds).Remote();
    f("HintShowTimeInSeconds", c.HintShowTimeInSeconds).Remote();
    f("PostponeHintTimeInSeconds", c.PostponeHintTimeInSeconds).Remote();
    f("StarterPackData", c.StarterPackData).Under("Starter Pack");
    f("AdBreakData", c.AdBreakData).Under("AdConfig");
    f("InterstitialTimeInterval", c.InterstitialTimeInterval).Remote();
    f("InterstitialCollectedItemsCount", c.InterstitialCollectedItemsCount).Remote();
    f("ProgressBasedInterstitialsEnabled", c.ProgressBasedInterstitialsEnabled).Remote();
    f("InitialProgressInterstitialCollectedThreshold", c.InitialProgressInterstitialCollectedThreshold).Remote();
    f("InitialProgressInterstitialTimeInterval", c.InitialProgressInterstitialTimeInterval).Remote();
    f("InitialProgressInterstitialCollectedItemsInterval", c.InitialProgressInterstitialCollectedItemsInterval)
        .Remote();
    f("ProgressBasedInterstitialsFixMissingUserdataUntilFirstAd",
      c.ProgressBasedInterstitialsFixMissingUserdataUntilFirstAd)
        .Remote();
    f("InterstitialIntervalData", c.InterstitialIntervalData).Remote();
    f("NewInterstitialIntervalLogicEnabled", c.NewInterstitialIntervalLogicEnabled).Remote();
    f("RateMeAreaUnlock", c.RateMeAreaUnlock).Under("Rate Me");
    f("RateMeDelaySeconds", c.RateMeDelaySeconds);
    f("AsyncAreaAwakeMaxFrames", c.AsyncAreaAwakeMaxFrames).Under("Async Loading");
    f("AdaptiveItemsCollider", c.AdaptiveItemsCollider).Under("Old Experiments").Remote();
    f("ShopIconOnRight", c.ShopIconOnRight).Under("Experiments").Remote();
    f("WiggleMagIcon", c.WiggleMagIcon).Remote();
    f("BuyDartsWithRv", c.BuyDartsWithRv).Remote();
    f("ShopOffer", c.ShopOffer).Remote();
    f("AdBreakConfigVersionIOS", c.AdBreakConfigVersionIOS).Remote();
    f("AdBreakConfigVersionAndroid", c.AdBreakConfigVersionAndroid).Remote();
    f("ConfettiOnCategoryComplete", c.ConfettiOnCategoryComplete).Remote();
    f("StarterPackEnabled", c.StarterPackEnabled).Remote();
    f("InterstitialFixEnabled", c.InterstitialFixEnabled).Remote();
    f("EliteHuntEnabled", c.EliteHuntEnabled).Remote();
    f("EliteHuntVersion", c.EliteHuntVersion).Remote();
    f("EliteHuntUnlockMapsCount", c.EliteHuntUnlockMapsCount).Remote();
    f("BoosterShopVersion", c.BoosterShopVersion).Remote();
    f("UnlockMapsWithIapEnabled", c.UnlockMapsWithIapEnabled).Remote();
    f("SpecialHardPopupEnabled", c.SpecialHardPopupEnabled).Remote();
    f("SpecialHardPopupOnMapNumber", c.SpecialHardPopupOnMapNumber).Remote();
    f("SpecialHardPopupOnAreaNumber", c.SpecialHardPopupOnAreaNumber).Remote();
    f("ShowOnlyUnlockedAreaItemsOnProgressView", c.ShowOnlyUnlockedAreaItemsOnProgressView).Remote();
    f("NoAdsGameplay", c.NoAdsGameplay).Under("NoAds Experiment").Remote();
    f("BetterNoAdsButton", c.BetterNoAdsButton).Remote();
    f("NoAdsPopupEnabled", c.NoAdsPopupEnabled).Under("NoAds Popup").Remote();
    f("NoAdsPopupShowAfterXItemsCollected", c.NoAdsPopupShowAfterXItemsCollected).Remote();
    f("NoAdsPopupShowAfterXInterstitialsShown", c.NoAdsPopupShowAfterXInterstitialsShown).Remote();
    f("ShouldNoAdsPopupRemindMultipleTimes", c.ShouldNoAdsPopupRemindMultipleTimes).Remote();
    f("NoAdsPopupRemindMultipleTimesInterstitialInterval", c.NoAdsPopupRemindMultipleTimesInterstitialInterval)
        .Remote();
    f("UnlockNextAreaPopupRewardEnabled", c.UnlockNextAreaPopupRewardEnabled).Under("Unlock Next Area Popup").Remote();
    f("UnlockNextAreaPopupRewardBoosterAmount", c.UnlockNextAreaPopupRewardBoosterAmount).Remote();
    f("UnlockNextAreaPopupRewardMagnifierProbability", c.UnlockNextAreaPopupRewardMagnifierProbability).Remote();
    f("UnlockNextAreaPopupRewardCompassProbability", c.UnlockNextAreaPopupRewardCompassProbability).Remote();
    f("UnlockNextAreaPopupRewardHourglassProbability", c.UnlockNextAreaPopupRewardHourglassProbability).Remote();
    f("EventsInterstitialsOptimizationEnabled", c.EventsInterstitialsOptimizationEnabled)
        .Under("Events Interstitials Optimization")
        .Remote();
    f("EventsInterstitialsOptimizationShowAdInBetweenStagesTimeThreshold",
      c.EventsInterstitialsOptimizationShowAdInBetweenStagesTimeThreshold)
        .Remote();
    f("RvButtonOnBottomBarEnabled", c.RvButtonOnBottomBarEnabled).Under("RV Offer on Items List").Remote();
    f("RvButtonOnBottomBarMaxActiveCount", c.RvButtonOnBottomBarMaxActiveCount).Remote();
    f("RvButtonBottomBarSeconds", c.RvButtonBottomBarSeconds).Remote();
    f("RvOfferButtonInEventsEnabled", c.RvOfferButtonInEventsEnabled).Remote();
    f("RvOfferButtonShowAfterXSecondsInEvents", c.RvOfferButtonShowAfterXSecondsInEvents).Remote();
    f("RvOfferButtonTotalActiveSecondsInEvents", c.RvOfferButtonTotalActiveSecondsInEvents).Remote();
    f("TargetIndexForRvOption", c.TargetIndexForRvOption);
    f("SpecialOffersEnabled", c.SpecialOffersEnabled).Under("Special Offers").Remote();
    f("StartSpecialOfferConfiguration", c.StartSpecialOfferConfiguration);
    f("ProSpecialOfferConfiguration", c.ProSpecialOfferConfiguration);
    f("AlmostThereSpecialOfferConfiguration", c.AlmostThereSpecialOfferConfiguration);
    f("StarterSpecialOfferEnableAfterXItemsCollected", c.StarterSpecialOfferEnableAfterXItemsCollected).Remote();
    f("StarterSpecialOfferDurationSeconds", c.StarterSpecialOfferDurationSeconds).Remote();
    f("StarterSpecialOfferItemsTriggers", c.StarterSpecialOfferItemsTriggers).Remote();
    f("ProSpecialOfferEnableAfterXItemsCollected", c.ProSpecialOfferEnableAfterXItemsCollected).Remote();
    f("ProSpecialOfferEnableAfterXMapsCompleted", c.ProSpecialOfferEnableAfterXMapsCompleted).Remote();
    f("ProSpecialOfferEnableAfterXMapAreaCompleted", c.ProSpecialOfferEnableAfterXMapAreaCompleted).Remote();
    f("ProSpecialOfferEnableOverPayingThreshold", c.ProSpecialOfferEnableOverPayingThreshold).Remote();
    f("ProSpecialOfferDurationSeconds", c.ProSpecialOfferDurationSeconds).Remote();
    f("ProSpecialOfferItemsTriggers", c.ProSpecialOfferItemsTriggers).Remote();
    f("AlmostThereSpecialOfferEnableAfterXItemsLeftToCompleteMap",
      c.AlmostThereSpecialOfferEnableAfterXItemsLeftToCompleteMap)
        .Remote();
    f("AlmostThereSpecialOfferEnableAfterXIdleSeconds", c.AlmostThereSpecialOfferEnableAfterXIdleSeconds).Remote();
    f("AlmostThereSpecialOfferUserTarget", c.AlmostThereSpecialOfferUserTarget).Remote();
    f("StarterPacksInShopEnabled", c.StarterPacksInShopEnabled).Remote();
    f("LessFreeBoosterExperimentEnabled", c.LessFreeBoosterExperimentEnabled)
        .Under("Less Free Boosters Experiment")
        .Remote();
    f("LessFreeBoostersOnProgressChestsVersion", c.LessFreeBoostersOnProgressChestsVersion).Remote();
    f("LessFreeBoostersOnHuntFeverVersion", c.LessFreeBoostersOnHuntFeverVersion).Remote();
    f("LessRewardsForProgressChestData", c.LessRewardsForProgressChestData);
    f("LessRewardsForHuntFeverEventData", c.LessRewardsForHuntFeverEventData);
    f("ChallengesTabExperimentVersion", c.ChallengesTabExperimentVersion).Under("Challenges UI Experiment").Remote();
    f("DefaultWrongTapViewRef", c.DefaultWrongTapViewRef).Under("Wrong Tap");
    f("AreAnimatedObjectDisabledOnToyMap", c.AreAnimatedObjectDisabledOnToyMap).Under("Toy Map Animations").Remote();
    f("IsCurrencyEnabled", c.IsCurrencyEnabled).Under("Currencies").Remote();
    f("Currency", c.Currency);
    f("FreeRvCurrencyAmount", c.FreeRvCurrencyAmount).Remote();
    f("CurrencyIapPouchAmount", c.CurrencyIapPouchAmount).Remote();
    f("CompensationCoinsPerBooster", c.CompensationCoinsPerBooster).Remote();
    f("SideModeCurrencyData", c.SideModeCurrencyData).Remote();
    f("CoinMultiplierForCurrenciesInSideModes", c.CoinMultiplierForCurrenciesInSideModes).Remote();
    f("MinimumTotalItemCollectedForProgressChestMultiplier", c.MinimumTotalItemCollectedForProgressChestMultiplier)
        .Remote();
    f("MinimumTotalItemCollectedForNewAreaMultiplier", c.MinimumTotalItemCollectedForNewAreaMultiplier).Remote();
    f("SeasonalEventCurrencyGoldReward", c.SeasonalEventCurrencyGoldReward).Remote();
    f("SeasonalEventCurrencySilverReward", c.SeasonalEventCurrencySilverReward).Remote();
    f("SeasonalEventCurrencyBronzeReward", c.SeasonalEventCurrencyBronzeReward).Remote();
    f("ForceUpdatePopupShowAfterItemsCollected", c.ForceUpdatePopupShowAfterItemsCollected)
        .Under("Force Update Popup")
        .Remote();
    f("ForceUpdatePopupSessionsToReappear", c.ForceUpdatePopupSessionsToReappear).Remote();
    f("InputMaxClickDuration", c.InputMaxClickDuration).Under("Input");
    f("InputClickCancelDistance", c.InputClickCancelDistance);
    f("InputMaxSwipeDuration", c.InputMaxSwipeDuration);
    f("InputMinSwipeDistance", c.InputMinSwipeDistance);
    f("UnlockRequirements_3_Areas", c.UnlockRequirements_3_Areas).Under("Areas Unlock Requirements").Remote();
    f("UnlockRequirements_4_Areas", c.UnlockRequirements_4_Areas).Remote();
    f("UnlockRequirements_3_Areas_Default", c.UnlockRequirements_3_Areas_Default);
    f("UnlockRequirements_4_Areas_Default", c.UnlockRequirements_4_Areas_Default);
    f("MapMainVariationIndices", c.MapMainVariationIndices).Under("Map Variations").Remote();
    f("IsNightModeEnabled", c.IsNightModeEnabled).Under("Night Mode").Remote();
    f("NightModeSurfacingPopupCollectInterval", c.NightModeSurfacingPopupCollectInterval).Remote();
    f("NightModeSurfacingPopupMaxOccurs", c.NightModeSurfacingPopupMaxOccurs);
    f("DebugNightMap", c.DebugNightMap);
    f("NightModeOverlayColor", c.NightModeOverlayColor);
    f("NightUIColorOverlay", c.NightUIColorOverlay);
}
