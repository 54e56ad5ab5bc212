// GameModeData holds the rules of a mode, which the HUD, the loader, collecting, the timer and the rewards read.
#pragma once

#include "base/math/math.h"
#include "base/records/asset_ref.h"
#include "base/records/choice.h"
#include "game/model/modes/game_mode.h"

#include <string>

// GameModeData refers to these types through AssetRef and Choice, so declarations are enough and
// the many readers of this header do not depend on views, pictures or tutorials.
class IMagnifyingGlassBehavior;
class LevelGenerator;
class Object;
class View;
struct AudioClip;
struct CameraSettingsData;
struct GameModeRewardData;
struct ItemListData;
struct Picture;
struct PostEffectData;
struct TutorialData;

// JSON holds enums as numbers, as the Mask and SortingLayer of a level design show. Append new
// values here and in CollectInputType; putting one in between changes the meaning of stored modes.
enum class TimerType { Countdown, Stopwatch };
// Pointer down is the earliest moment of a tap, when it is still open whether a drag will follow.
enum class CollectInputType { OnPointerDown, OnPointerUp, OnClick };

// Plain data without logic. Nothing here ties a flag to the value it governs, so a mode has to
// give both, for example UseCustomBottomBar together with CustomBottomBarTemplate. The
// initializers are what a mode gets for each field its data leaves out, so changing one changes
// all modes that rely on it.
struct GameModeData {
    std::string Id;
    // This value, not Id, is what functions such as IsMainMode and IsChallenge classify.
    // EliteHuntNight is 78 and so a main mode; Hard is 200 and so a challenge, but not special. A
    // mode whose data leaves the type out counts as Classic.
    GameMode Type = GameMode::Classic;
    std::string Name;         // in the level editor; players read the texts of game_mode_rules.h
    std::string Description;  // has no effect

    // --- menus, HUD, results
    AssetRef<Picture> Icon, ExperimentIcon;
    Color UiColor, NameLabelColor, NameTagTextColor;
    bool OverrideStoreButtonPlacementOnTopRight = false;
    // On by default, like ShowItemsTooltip and PlayFlyingCollectables. A mode has to turn these
    // off explicitly, while the other flags that have an effect must be turned on.
    bool ShowMapCompletePopup = true;
    std::string MapCompleteUnlockPopupOverride, MapCompletePopupOverride;  // popups by name; empty: the usual ones
    std::string LevelEndAnimationRes;                                      // the victory animation; empty: none
    bool IsAdvertisedInMapCompletePopup = false;
    bool HasCategoryCompleteConfetti = false;
    bool HasScorePanelOnGameUI = false;
    AssetRef<View> ScorePanelView;
    AssetRef<Picture> MedalSlotSprite, MedalSprite;
    bool UseCustomGameUi = false;
    AssetRef<View> CustomGameUiRef;
    bool UseCustomBottomBar = false;
    AssetRef<View> CustomBottomBarTemplate;
    bool RemoveHideButton = false;
    AssetRef<View> CustomCollectableGroupProgressViewTemplate;
    bool HasTapToStartUI = false;  // the timer waits for a tap
    bool HideModesButton = false, HideCollectionsButton = false, HideRightSideButtons = false;
    bool HasCustomInGameButtonColorTheme = false;
    Color InGameButtonIconColor, InGameButtonBackgroundColor;
    bool HasCustomWrongTapView = false;
    AssetRef<Object> CustomWrongTapViewRef;

    // --- items and collecting
    AssetRef<ItemListData> CustomItemsRef;  // replaces the map's item list
    bool UseCustomCollectableViewContainer = false;
    AssetRef<Object> CustomCollectableViewContainer;
    std::string UiItemsMaterial;  // the name of a PictureLook for the cards; empty for none
    bool ShowItemsTooltip = true;
    bool PlayFlyingCollectables = true;  // what was found flies to the item list
    AssetRef<Object> ItemsCollectEffectTemplateRef;
    AssetRef<AudioClip> FindSound;  // replaces the usual sound of a find
    bool UseItemColorsOnCollectEffect = false;
    // The flag is needed beside the colour because the default colour could also be a deliberate
    // choice. The colours of the in-game buttons have a flag of their own for the same reason.
    bool HasCustomHintCircleColor = false;
    Color CustomHintCircleColor;
    bool ForceSingleItemInsteadOfGroupsOnBottomProgressView = false;
    bool KeepItemsVisibleAfterCollected = false;
    int CollectedItemsLayer = 0;
    float ItemCollectedPopupShowDelay = 0;                     // seconds
    Choice<IMagnifyingGlassBehavior> MagnifyingGlassBehavior;  // none: the usual one
    ::CollectInputType CollectInputType = ::CollectInputType::OnPointerDown;
    bool HasCustomCollectLogic = false;  // the mode's feature handles collecting
    // A separate switch: setting HasCustomCollectLogic does not set this one.
    bool HasCustomCollectLogicOverrideGroupCollection = false;

    // --- rules of the level design
    bool UseExclusiveItemGroupPerLevel = false;
    // CollectableItemInfo::SkipShuffle is true by default, so a design that says nothing about it
    // has no items to shuffle. This flag is set for the whole mode, not per item.
    bool ForceShuffleAllItems = false;
    bool RandomizeGroups = false;
    // Both start at 0 and nothing here compares them, so the data must keep the minimum at or
    // below the maximum for the range to hold a size.
    int MinRandomGroupSize = 0, MaxRandomGroupSize = 0;
    // The flag tells no limit from a limit of 0, which the number alone could not do. The same
    // goes for the limit on interactable items.
    bool UseSpawnItemsLimit = false;
    int SpawnItemsLimit = 0;  // the maximum number of items placed
    bool UseInteractableItemsLimit = false;
    // Counts within the items placed: with a spawn limit of 40 and 25 here, 25 of the 40 can be
    // found. A number above the spawn limit restricts nothing.
    int InteractableItemsLimit = 0;  // how many of the placed items can be found
    bool HasLevelEditorItemsFilter = false;
    bool HasCustomLevelGenerator = false;
    // Its Generate receives the drawn content of one area and returns the content to play instead.
    // It is const, so a generator cannot count its calls in ordinary members.
    Choice<LevelGenerator> CustomLevelGenerator;
    bool HasInfiniteAmountOfItems = false;

    // --- play, camera, clouds
    bool HasAreaUnlockRequirements = false;
    bool HasPairGameplay = false;
    bool HasCameraSettingOverride = false;
    AssetRef<CameraSettingsData> CameraSettingsOverride;
    // Has nothing to act on where the camera settings set ShowsWholeArea, because their zoom
    // limits are then without effect.
    bool ForceCameraSettingsForThisMode = false;  // use the authored zoom limit, whatever the map's size
    bool HideBorderClouds = false;
    Vec3 CustomBorderCloudsOffset;
    bool DisableCloudsFx = false;

    // --- tutorial and timer
    bool HasTutorial = false;
    AssetRef<TutorialData> Tutorial;  // has no effect: a mode is explained by the popup TutorialPopupRes
    std::string TutorialPopupRes;
    bool AlwaysShowTutorial = false;
    bool HighlightTutorialCollectables = false;
    std::string TutorialDescription;  // a localization key that overrides Description; {color} is the mode's colour
    bool IsSharingTutorialKey = false;
    // A reference to another record of this same type. The struct is still incomplete at this
    // point, so it could not hold a GameModeData by value.
    AssetRef<GameModeData> ModeForTutorial;
    // TimerType starts as Countdown even in modes without a timer, so the type alone does not tell
    // that a mode is timed.
    bool HasTimer = false;
    bool ForcePauseTimerOnStart = false;
    bool UseBigTimer = false, HasTopTimer = false;
    ::TimerType TimerType = ::TimerType::Countdown;
    bool UseHourglassPercentSeconds = false;
    float HourglassPercentSeconds = 0;

    // --- progress, rewards, features
    AssetRef<GameModeData> UnlockRequirement;  // must be completed first in the same world
    bool AlwaysResetProgress = false;
    bool ConfirmQuit = false;
    std::string ConfirmQuitMessage;
    AssetRef<GameModeRewardData> Reward;
    bool HasCompass = false;  // has no effect
    bool HasStarterPackOffer = false;
    bool HasChest = false;
    bool HasPostEffects = false;
    // The leading :: names the global type, which the member of the same name would otherwise hide
    // within the struct. TimerType and CollectInputType are written that way for the same reason.
    AssetRef<::PostEffectData> PostEffectData;
    bool IsStaticMap = false;
    bool HasInterstitials = false;
    AssetRef<Picture> EditorIcon;
    bool DisableConsumableCollectedSpawn = false;

    // Read, but without an effect.
    bool DestroyDefaultBottomBar = false, PostEffectIgnoreCollectedItems = true;
};

// The one list of fields, through which data both fills a mode and is written from it; hence the
// reference that is not const. A new member needs a line here, or data cannot set it and it keeps
// its initializer. The strings are the keys in the data, so renaming one leaves values stored
// under the old key unread.
template <class F>
void Fields(F& f, GameModeData& m) {
    f("Id", m.Id);
    f("Type", m.Type);
    f("Name", m.Name);
    f("Description", m.Description);
    // Only the first field of a section carries Under. When a field is added in front of it, the
    // call has to move to the new first line.
    f("Icon", m.Icon).Under("Presentation");
    f("ExperimentIcon", m.ExperimentIcon);
    f("UiColor", m.UiColor);
    f("NameLabelColor", m.NameLabelColor);
    f("NameTagTextColor", m.NameTagTextColor);
    f("OverrideStoreButtonPlacementOnTopRight", m.OverrideStoreButtonPlacementOnTopRight);
    f("ShowMapCompletePopup", m.ShowMapCompletePopup);
    f("MapCompleteUnlockPopupOverride", m.MapCompleteUnlockPopupOverride);
    f("MapCompletePopupOverride", m.MapCompletePopupOverride);
    f("LevelEndAnimationRes", m.LevelEndAnimationRes);
    f("IsAdvertisedInMapCompletePopup", m.IsAdvertisedInMapCompletePopup);
    f("HasCategoryCompleteConfetti", m.HasCategoryCompleteConfetti);
    f("HasScorePanelOnGameUI", m.HasScorePanelOnGameUI);
    f("ScorePanelView", m.ScorePanelView);
    f("MedalSlotSprite", m.MedalSlotSprite);
    f("MedalSprite", m.MedalSprite);
    f("UseCustomGameUi", m.UseCustomGameUi);
    f("CustomGameUiRef", m.CustomGameUiRef);
    f("UseCustomBottomBar", m.UseCustomBottomBar);
    // Stands with the other fields of the bottom bar, although the member is declared at the end
    // of the struct. The order of the calls sets the order in the written data, not that of the
    // members, so moving a line changes the text of saved modes.
    f("DestroyDefaultBottomBar", m.DestroyDefaultBottomBar);
    f("CustomBottomBarTemplate", m.CustomBottomBarTemplate);
    f("RemoveHideButton", m.RemoveHideButton);
    f("CustomCollectableGroupProgressViewTemplate", m.CustomCollectableGroupProgressViewTemplate);
    f("HasTapToStartUI", m.HasTapToStartUI);
    f("HideModesButton", m.HideModesButton);
    f("HideCollectionsButton", m.HideCollectionsButton);
    f("HideRightSideButtons", m.HideRightSideButtons);
    f("HasCustomInGameButtonColorTheme", m.HasCustomInGameButtonColorTheme);
    f("InGameButtonIconColor", m.InGameButtonIconColor);
    f("InGameButtonBackgroundColor", m.InGameButtonBackgroundColor);
    f("HasCustomWrongTapView", m.HasCustomWrongTapView);
    f("CustomWrongTapViewRef", m.CustomWrongTapViewRef);
    f("CustomItemsRef", m.CustomItemsRef).Under("Items");
    f("UseCustomCollectableViewContainer", m.UseCustomCollectableViewContainer);
    f("CustomCollectableViewContainer", m.CustomCollectableViewContainer);
    f("UiItemsMaterial", m.UiItemsMaterial);
    f("ShowItemsTooltip", m.ShowItemsTooltip);
    f("PlayFlyingCollectables", m.PlayFlyingCollectables);
    f("ItemsCollectEffectTemplateRef", m.ItemsCollectEffectTemplateRef);
    f("FindSound", m.FindSound);
    f("UseItemColorsOnCollectEffect", m.UseItemColorsOnCollectEffect);
    f("HasCustomHintCircleColor", m.HasCustomHintCircleColor);
    f("CustomHintCircleColor", m.CustomHintCircleColor);
    f("ForceSingleItemInsteadOfGroupsOnBottomProgressView", m.ForceSingleItemInsteadOfGroupsOnBottomProgressView);
    f("KeepItemsVisibleAfterCollected", m.KeepItemsVisibleAfterCollected);
    f("CollectedItemsLayer", m.CollectedItemsLayer);
    f("ItemCollectedPopupShowDelay", m.ItemCollectedPopupShowDelay);
    f("MagnifyingGlassBehavior", m.MagnifyingGlassBehavior);
    f("CollectInputType", m.CollectInputType);
    f("HasCustomCollectLogic", m.HasCustomCollectLogic);
    f("HasCustomCollectLogicOverrideGroupCollection", m.HasCustomCollectLogicOverrideGroupCollection);
    f("UseExclusiveItemGroupPerLevel", m.UseExclusiveItemGroupPerLevel).Under("Level Design");
    f("ForceShuffleAllItems", m.ForceShuffleAllItems);
    f("RandomizeGroups", m.RandomizeGroups);
    f("MinRandomGroupSize", m.MinRandomGroupSize);
    f("MaxRandomGroupSize", m.MaxRandomGroupSize);
    f("UseSpawnItemsLimit", m.UseSpawnItemsLimit);
    f("SpawnItemsLimit", m.SpawnItemsLimit);
    f("UseInteractableItemsLimit", m.UseInteractableItemsLimit);
    f("InteractableItemsLimit", m.InteractableItemsLimit);
    f("HasLevelEditorItemsFilter", m.HasLevelEditorItemsFilter);
    f("HasCustomLevelGenerator", m.HasCustomLevelGenerator);
    f("CustomLevelGenerator", m.CustomLevelGenerator);
    f("HasInfiniteAmountOfItems", m.HasInfiniteAmountOfItems);
    f("HasAreaUnlockRequirements", m.HasAreaUnlockRequirements).Under("Play");
    f("HasPairGameplay", m.HasPairGameplay);
    f("HasCameraSettingOverride", m.HasCameraSettingOverride);
    f("CameraSettingsOverride", m.CameraSettingsOverride);
    f("ForceCameraSettingsForThisMode", m.ForceCameraSettingsForThisMode);
    f("HideBorderClouds", m.HideBorderClouds);
    f("CustomBorderCloudsOffset", m.CustomBorderCloudsOffset);
    f("DisableCloudsFx", m.DisableCloudsFx);
    f("HasTutorial", m.HasTutorial).Under("Tutorial and Timer");
    f("Tutorial", m.Tutorial);
    f("TutorialPopupRes", m.TutorialPopupRes);
    f("AlwaysShowTutorial", m.AlwaysShowTutorial);
    f("HighlightTutorialCollectables", m.HighlightTutorialCollectables);
    f("TutorialDescription", m.TutorialDescription);
    f("IsSharingTutorialKey", m.IsSharingTutorialKey);
    f("ModeForTutorial", m.ModeForTutorial);
    f("HasTimer", m.HasTimer);
    f("ForcePauseTimerOnStart", m.ForcePauseTimerOnStart);
    f("UseBigTimer", m.UseBigTimer);
    f("HasTopTimer", m.HasTopTimer);
    f("TimerType", m.TimerType);
    f("UseHourglassPercentSeconds", m.UseHourglassPercentSeconds);
    f("HourglassPercentSeconds", m.HourglassPercentSeconds);
    f("UnlockRequirement", m.UnlockRequirement).Under("Progress");
    f("AlwaysResetProgress", m.AlwaysResetProgress);
    f("ConfirmQuit", m.ConfirmQuit);
    f("ConfirmQuitMessage", m.ConfirmQuitMessage);
    f("Reward", m.Reward);
    f("HasCompass", m.HasCompass);
    f("HasStarterPackOffer", m.HasStarterPackOffer);
    f("HasChest", m.HasChest);
    f("HasPostEffects", m.HasPostEffects);
    f("PostEffectData", m.PostEffectData);
    // Still listed although the value has no effect, so a mode that contains it keeps it when it
    // is read and written again.
    f("PostEffectIgnoreCollectedItems", m.PostEffectIgnoreCollectedItems);
    f("IsStaticMap", m.IsStaticMap);
    f("HasInterstitials", m.HasInterstitials);
    f("EditorIcon", m.EditorIcon);
    f("DisableConsumableCollectedSpawn", m.DisableConsumableCollectedSpawn);
}
