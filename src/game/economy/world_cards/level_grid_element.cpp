#include "game/economy/world_cards/level_grid_element.h"

#include "base/core/log.h"
#include "engine/canvas/interface.h"
#include "game/economy/map_purchases/map_purchases.h"
#include "game/map/map_records.h"
#include "game/map/map_service.h"
#include "game/model/modes/game_mode_data.h"
#include "game/model/progression/progression_service.h"
#include "game/model/progression/world_progress.h"
#include "game/model/worlds/level_variants.h"
#include "game/model/worlds/map_user_data.h"
#include "game/model/worlds/world_data.h"
#include "ui/sound/sounds.h"
#include "ui/texts/localization.h"
#include "ui/views/create_view.h"

static const Logger logger{"Home"};

void HomeLevelGridElement::Describe(Names& names) {
    names("IsWide", IsWide)("IsCurrent", IsCurrent)("IsClouded", IsClouded)("IsLocked", IsLocked)("IsCompleted",
                                                                                                  IsCompleted);
    names("HasNews", HasNews)("IsComingSoon", IsComingSoon)("IsOnSale", IsOnSale);
    names("Name", Name)("Picture", Picture)("Found", Found)("Total", Total)("Share", Share)("HasLevelPanel",
                                                                                            HasLevelPanel);
    names("Play", &HomeLevelGridElement::Play)("UnlockNow", &HomeLevelGridElement::UnlockNow);
}

void HomeLevelGridElement::Setup(const HomeLevelTabElementData& shown, bool isCurrent) {
    level = shown;
    map = ClassicMap(*level.World, level.ProgressionType);
    IsCurrent = isCurrent;
    Refresh(level.IsUnlocked());
}

void HomeLevelGridElement::Setup(const WorldData* world, const MapData* played, bool isComingSoon,
                                 CustomHomeLevelData custom) {
    IsComingSoon = isComingSoon;
    Root().SetEnabled(!isComingSoon);
    if (isComingSoon) return;
    map = played;
    level = {.World = world, .CustomData = std::move(custom)};
    if (map) {
        level.GameMode = &ModeOf(*map);
        level.ProgressionType = ProgressionTypeOrDefault(level.GameMode->Type);
    }
    Refresh(IsUnlocked(*world, level.ProgressionType));
}

void HomeLevelGridElement::Refresh(bool isUnlocked) {
    PrepareCustomData(*level.World, map, level.CustomData);
    ShowWorld();
    RefreshLevelPanel(isUnlocked);
}

void HomeLevelGridElement::RefreshLevelPanel(bool isUnlocked) {
    SetLocked(!isUnlocked);
    IsOnSale = !isUnlocked && CanUnlockWithMoney(*level.World);
    IsCompleted = map && ::IsCompleted(*map);
    if (!map) return;
    const int variant = CurrentVariationIndex(*map);
    HasNews = isUnlocked && !IsCompleted && !IsCurrent && saved::HasPendingNotifications[map->Id].Get();
    Found = CollectedItemsCount(*map);
    Total = TotalItemsCount(*map, variant);
    Share = ProgressPercent(*map, variant);
}

HomeLevelGridElement::State HomeLevelGridElement::CurrentState() const {
    if (IsLocked) return State::Locked;
    if (IsCompleted) return State::Completed;
    return IsCurrent ? State::Current : State::Open;
}

void HomeLevelGridElement::SetupPreview(const WorldData& world, bool isLocked, const MapData* shown,
                                        ProgressionType type) {
    level = {.World = &world, .ProgressionType = type};
    map = shown;
    if (map)
        level.CustomData = {.LevelIconRef = map->MapIconOverrideRef, .WorldNameOverride = LocalizedNameOverride(*map)};
    SetLocked(isLocked);
    ShowWorld();
    Root().SetEnabled(false);
}

void HomeLevelGridElement::SetLocked(bool isLocked) {
    IsLocked = isLocked;
    IsClouded = isLocked;
}

void HomeLevelGridElement::ShowWorld() {
    const CustomHomeLevelData& custom = level.CustomData;
    Picture = custom.LevelIconRef ? custom.LevelIconRef.Key : level.World->IconRef.Key;
    Name = custom.WorldNameOverride.empty() ? "@" + TextKey(*level.World) : custom.WorldNameOverride;
}

void HomeLevelGridElement::PartClouds() {
    CreateAppAudio("clouds-part");
    PlayAnimation("Part");
}

void HomeLevelGridElement::Play() {
    if (IsLocked) return Refuse();
    LoadLevel();
}

void HomeLevelGridElement::Refuse() {
    PlayAnimation("Refuse");
    const WorldData* before = WorldBehind(*level.World, level.ProgressionType, -1);
    if (!before) return;
    const std::string name = Localized(TextKey(*before));
    The<Interface>().ShowTip((*this)["Lock"], Localized("Home.FinishFirst", {{"world", name}}));
}

void HomeLevelGridElement::UnlockNow() { CreateGamePopup("IapUnlockMapPopup", Pooled{}, WorldDataRecord{level.World}); }

void HomeLevelGridElement::LoadLevel() {
    if (level.CustomData.StartLevelAction) return level.CustomData.StartLevelAction();
    if (!map) return logger.Error("world '{}' has no classic map", level.World->Id);
    saved::HasPendingNotifications[map->Id].Set(false);
    RequestMap(*map, "home_menu", "progression");
}
