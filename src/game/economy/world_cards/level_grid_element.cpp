/*
 * Fills a card from a world or a map and turns a tap on it into a map request, a popup or a
 * refusal. Both Setup overloads store the level and the map, then share Refresh for name, picture,
 * lock and progress. SetupPreview bypasses Refresh and disables the card. Play, Refuse and
 * LoadLevel work from the stored level and map, so a setup call has to come before them.
 */
#include "game/economy/world_cards/level_grid_element.h"

#include "base/core/log.h"
#include "base/records/fields.h"
#include "engine/canvas/interface.h"
#include "game/economy/coins/coins_service.h"
#include "game/economy/map_purchases/map_purchases.h"
#include "game/economy/world_cards/progression_look.h"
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

template <class F>
void Fields(F& f, CardMedal& m) {
    f("Icon", m.Icon);
}

// Templates refer to values and actions by these strings, so a renamed string has to be changed
// there too.
void HomeLevelGridElement::Describe(Names& names) {
    names("IsWide", IsWide)("IsCurrent", IsCurrent)("IsClouded", IsClouded)("IsLocked", IsLocked)("IsCompleted",
                                                                                                  IsCompleted);
    names("HasNews", HasNews)("IsComingSoon", IsComingSoon)("IsOnSale", IsOnSale);
    names("Name", Name)("Picture", Picture)("Found", Found)("Total", Total)("Share", Share)("HasLevelPanel",
                                                                                            HasLevelPanel);
    names("ModeIcon", ModeIcon)("Coins", Coins)("Medals", Medals);
    names("Play", &HomeLevelGridElement::Play)("UnlockNow", &HomeLevelGridElement::UnlockNow);
}

// Shows an entry of a worlds page. Progress comes from the classic map of the entry's progression,
// which may be null; the lock comes from the entry itself.
void HomeLevelGridElement::Setup(const HomeLevelTabElementData& shown, bool isCurrent) {
    level = shown;
    map = ClassicMap(*level.World, level.ProgressionType);
    standsForWorld = true;
    // Set before Refresh, because HasNews is worked out from it.
    IsCurrent = isCurrent;
    Refresh(level.IsUnlocked());
    ShowMedals();
}

// A card that is coming soon is disabled and returns before the world or map is read. Otherwise
// the world must not be null, while the map may be.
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
    standsForWorld = false;
    const bool isChallenge = map && IsChallenge(level.GameMode->Type);
    // A challenge is open even if its world is still locked. The map test in isChallenge also
    // protects GameMode, which is set only when there is a map.
    Refresh(isChallenge || IsUnlocked(*world, level.ProgressionType));
    if (!isChallenge) return;
    ModeIcon = level.GameMode->Icon.Key;
    // Needs the IsCompleted that Refresh has just set: a completed challenge shows 0 coins.
    const bool pays = !IsCompleted && IsCurrenciesEnabledIn(SideMode::Challenges);
    Coins = pays ? GetCurrencyRewardAmount(SideMode::Challenges) : 0;
}

void HomeLevelGridElement::Refresh(bool isUnlocked) {
    // The hook may replace icon and name, so it has to run before ShowWorld reads them.
    PrepareCustomData(*level.World, map, level.CustomData);
    ShowWorld();
    RefreshLevelPanel(isUnlocked);
}

void HomeLevelGridElement::RefreshLevelPanel(bool isUnlocked) {
    SetLocked(!isUnlocked);
    IsOnSale = !isUnlocked && CanUnlockWithMoney(*level.World);
    // The leading colons pick the free function; inside the class the plain name means the member
    // value.
    IsCompleted = map && ::IsCompleted(*map);
    if (!map) return;
    const int variant = CurrentVariationIndex(*map);
    // GetAndStore stands last so that it is not reached for a locked, completed or current card.
    HasNews = isUnlocked && !IsCompleted && !IsCurrent && saved::HasPendingNotifications[map->Id].GetAndStore();
    Found = CollectedItemsCount(*map);
    Total = TotalItemsCount(*map, variant);
    Share = ProgressPercent(*map, variant);
}

// The order of the tests decides: a card that is both completed and current reports Completed, and
// a locked one is Locked whatever else holds.
HomeLevelGridElement::State HomeLevelGridElement::CurrentState() const {
    if (IsLocked) return State::Locked;
    if (IsCompleted) return State::Completed;
    return IsCurrent ? State::Current : State::Open;
}

// Leaves IsCompleted, counts and medals alone and does not call the hooks of subclasses. Assigning
// the whole level drops earlier overrides, so without a map the world's own name and icon show.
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

// Clouds follow the lock, so CoverWithClouds has to come after a setup call; before it, an
// unlocked world would lose its clouds again here.
void HomeLevelGridElement::SetLocked(bool isLocked) {
    IsLocked = isLocked;
    IsClouded = isLocked;
}

void HomeLevelGridElement::ShowWorld() {
    const CustomHomeLevelData& custom = level.CustomData;
    Picture = custom.LevelIconRef ? custom.LevelIconRef.Key : level.World->IconRef.Key;
    // A text key is passed on with a leading "@", an override as it stands.
    Name = custom.WorldNameOverride.empty() ? "@" + TextKey(*level.World) : custom.WorldNameOverride;
    ApplyProgressionLook(TileBackground(), level.ProgressionType);
}

// The classic map has the tick instead of a medal.
void HomeLevelGridElement::ShowMedals() {
    std::vector<CardMedal> medals;
    for (const AssetRef<MapData>& other : level.World->Maps) {
        const GameModeData& mode = *other->GameMode;
        if (other.Get() == map || ProgressionTypeOrDefault(mode.Type) != level.ProgressionType) continue;
        // A mode without a medal sprite is represented by its ordinary icon.
        if (::IsCompleted(*other)) medals.push_back({mode.MedalSprite ? mode.MedalSprite.Key : mode.Icon.Key});
    }
    Medals.Show(std::move(medals));
}

void HomeLevelGridElement::PartClouds() {
    CreateAppAudio("clouds-part");
    PlayAnimation("Part");
}

// Of two cards that are tapped in one frame, only the first may act.
static bool HasTapPending() {
    // A tap leaves its mark before its result is visible: a LoadMapRequest, or a Modal entity that
    // has no ViewRecord yet. Either one blocks the next tap, as does a level that is loading.
    GameContext& game = Game();
    return game.Has<LevelLoading>() || !game.Group(All<LoadMapRequest>()).IsEmpty() ||
           !game.Group(All<Modal>().None<ViewRecord, Destroyed>()).IsEmpty();
}

// The pending check comes first, so even the refusal of a locked card waits. Subclasses change
// what follows through Refuse and LoadLevel.
void HomeLevelGridElement::Play() {
    if (HasTapPending()) return;
    if (IsLocked) return Refuse();
    LoadLevel();
}

void HomeLevelGridElement::Refuse() {
    PlayAnimation("Refuse");
    const WorldData* before = WorldBehind(*level.World, level.ProgressionType, -1);
    // With no world to finish first, the refusal is the animation alone.
    if (!before) return;
    const std::string name = Localized(TextKey(*before));
    The<Interface>().ShowTip((*this)["Lock"], Localized("Home.FinishFirst", {{"world", name}}));
}

void HomeLevelGridElement::UnlockNow() { CreateGamePopup("IapUnlockMapPopup", Pooled{}, WorldDataRecord{level.World}); }

void HomeLevelGridElement::LoadLevel() {
    // A custom action replaces everything below, so such an entry needs no map and its news flag
    // is left as it is.
    if (level.CustomData.StartLevelAction) return level.CustomData.StartLevelAction();
    if (!map) return logger.Error("world '{}' has no classic map", level.World->Id);
    // The news ends with the tap, even if the player then only gets the popup with the choice of
    // modes.
    saved::HasPendingNotifications[map->Id].Set(false);
    // A card set up for one particular map skips the choice and requests that map directly.
    if (standsForWorld && AreAdditionalModesAccessibleFromUI(*level.World, level.ProgressionType)) {
        CreateGamePopup("EliteHuntLevelSelectionPopup", WorldDataRecord{level.World},
                        ProgressionTypeRecord{level.ProgressionType});
    } else {
        RequestMap(*map, "home_menu", "progression");
    }
}
