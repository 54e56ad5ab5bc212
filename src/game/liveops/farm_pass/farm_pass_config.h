// The Farm pass: content/config/FarmBattlePass.json, and its theme in content/battle-pass-themes.
#pragma once

#include "game/liveops/battle_pass/battle_pass_config.h"

// Plain declarations are enough here, because this header uses these types only as arguments of
// AssetRef.
class Object;
struct ConsumableCurrencyData;
struct GameModeData;

// A pass that starts on finds and whose tokens lie on maps.
struct ITrovaraBattlePassConfig : IBattlePassConfig {
    // With this set, a new find asks the pass to start once the total of finds is at least
    // CollectedItemsUnlock. With an unlock of 162, the find that turns 161 into 162 is the first
    // to ask.
    bool StartOnCollectedItems = false;
    int CollectedItemsUnlock = 0;

    bool CanTokensSpawnInMaps = false;
    std::vector<AssetRef<GameModeData>> TokenSpawningSupportedGameModes;  // other modes also hide the button
    // Tokens that lie on the map count against all three limits.
    int MaxSpawnedTokensPerDay = 0, MaxSpawnedTokensPerWorldPerDay = 0, MaxCoexistingTokensPerMap = 0;
    int TokenSpawningIntervalSeconds = 0;
    float TokenSpawningIntervalRandomOffsetSeconds = 0;  // at most this much is added to the interval
};

// Adds no fields, but is a type of its own, by which Config<> and the Fields overload below pick
// out the Farm pass.
struct AuthoredFarmBattlePassConfig : ITrovaraBattlePassConfig {};

struct TrovaraBattlePassThemeConfiguration : BattlePassThemeConfiguration {
    AssetRef<Object> TokenCollectableTemplate;
    AssetRef<ConsumableCurrencyData> TokenConsumableCurrencyData;
    // The keys of the banner's texts.
    std::string NotificationStringDailyInProgress;  // {0} of {1} tokens in the world {2}
    std::string NotificationStringDailyCompleted;   // {0} of {1} tokens of the day
    Color NotificationBorderColor;
};

struct FarmPassThemeConfiguration : TrovaraBattlePassThemeConfiguration {
    // Must equal the name under which RegisterFarmPassViews registers TrovaraBattlePassIntroPopup,
    // so the two change together.
    std::string IntroPopup() const override { return "FarmPassIntroPopup"; }
    std::string InstructionPopup() const override { return "FarmPassInstructionPopup"; }
    std::string MainScreenPopup() const override { return "FarmPassMainScreen"; }
};

// Hands the visitor F a name and a reference for each setting, so a visitor can write as well as
// read. A field that is added to the struct but not here stays unknown to the visitor.
template <class F>
void Fields(F& f, AuthoredFarmBattlePassConfig& c) {
    // A field marked Remote can take its value from outside the content: the play tests set the
    // length of a season with the key FarmBattlePass_DurationSeconds in remote.json.
    f("BattlePassEnabled", c.BattlePassEnabled).Under("General").Remote();
    f("InitialBattlePassLevel", c.InitialBattlePassLevel);
    f("LastChanceEnabled", c.LastChanceEnabled).Under("Last Chance");
    f("LastChanceDurationSeconds", c.LastChanceDurationSeconds);
    f("TokensBoosterEnabled", c.TokensBoosterEnabled).Under("Tokens Booster");
    f("TokensBoosterMultiplier", c.TokensBoosterMultiplier);
    f("TokensBoosterDurationSeconds", c.TokensBoosterDurationSeconds);
    f("HasLimitedDateRange", c.HasLimitedDateRange).Under("Dates");
    f("StartDate", c.StartDate).Remote();
    f("EndDate", c.EndDate).Remote();
    f("DurationSeconds", c.DurationSeconds).Remote();
    f("ThemeConfig", c.ThemeConfig).Under("Other configs");
    f("BattlePassSettingsConfiguration", c.BattlePassSettingsConfiguration);
    f("StartOnCompletedLevels", c.StartOnCompletedLevels).Under("Level");
    f("BattlePassStartLevel", c.BattlePassStartLevel);
    f("BattlePassIntroPopupShowLevelOffset", c.BattlePassIntroPopupShowLevelOffset);
    f("ReceiveTokensFromLevelComplete", c.ReceiveTokensFromLevelComplete).Under("Tokens - Level Complete");
    f("TokenFromLevelComplete", c.TokenFromLevelComplete);
    f("StartOnCollectedItems", c.StartOnCollectedItems).Under("Unlock - Items");
    f("CollectedItemsUnlock", c.CollectedItemsUnlock).Remote();
    f("CanTokensSpawnInMaps", c.CanTokensSpawnInMaps).Under("Tokens Spawn rules");
    f("TokenSpawningSupportedGameModes", c.TokenSpawningSupportedGameModes);
    f("MaxSpawnedTokensPerDay", c.MaxSpawnedTokensPerDay).Remote();
    f("MaxSpawnedTokensPerWorldPerDay", c.MaxSpawnedTokensPerWorldPerDay).Remote();
    f("MaxCoexistingTokensPerMap", c.MaxCoexistingTokensPerMap);
    f("TokenSpawningIntervalSeconds", c.TokenSpawningIntervalSeconds).Remote();
    f("TokenSpawningIntervalRandomOffsetSeconds", c.TokenSpawningIntervalRandomOffsetSeconds);
}

template <class F>
void Fields(F& f, FarmPassThemeConfiguration& t) {
    // The cast picks the overload of the base, which lists the shared theme fields. Without it the
    // call would choose this same function again and never return.
    Fields(f, static_cast<BattlePassThemeConfiguration&>(t));
    f("TokenCollectableTemplate", t.TokenCollectableTemplate);
    f("TokenConsumableCurrencyData", t.TokenConsumableCurrencyData);
    f("NotificationStringDailyInProgress", t.NotificationStringDailyInProgress);
    f("NotificationStringDailyCompleted", t.NotificationStringDailyCompleted);
    f("NotificationBorderColor", t.NotificationBorderColor);
}
