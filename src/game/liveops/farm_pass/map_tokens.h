// The tokens that lie on maps: when they appear, their limits for a day, and what finding one does.
#pragma once

#include <string>
#include <string_view>

#include "base/math/math.h"
#include "ecs/feature.h"
#include "game/liveops/battle_pass/battle_pass_records.h"

struct GameModeData;
struct ITrovaraBattlePassConfig;

// On a pass. It counts seconds on maps that may get a token, outlasts maps and is not saved.
struct BattlePassSpawnTokenCountdown {
    static constexpr ecs::Row Row{.Context = In::BattlePass, .Name = "BattlePassSpawnTokenCountdown"};
    double Value = 0;
};

// Tells how many tokens were found today.
struct BattlePassCollectionNotification {
    static constexpr ecs::Row Row{.Context = In::Game,
                                  .Name = "BattlePassCollectionNotification",
                                  .Unique = true,
                                  .Events = {{On::Added, 14}},
                                  .Cleanup = {Ends::Entity, 47}};
    std::string Message;
    Color BannerColor;
};

namespace TrovaraBattlePassService {

const ITrovaraBattlePassConfig* TokenRulesOf(BattlePassEntity pass);  // null for a pass without tokens on maps
bool IsBattlePassEnabledInMode(BattlePassEntity pass, const GameModeData& mode);

bool IsTokenSpawningCountdownActive();
bool CanSpawnTokensOnCurrentMap(BattlePassEntity pass);
void SpawnBattlePassToken(BattlePassEntity pass);

ecs::Group<In::Game> TokensToFind();  // of all passes
int GetSpawnedCollectableTokensCount(BattlePassEntity pass);
bool HasValidConsumableTokenForGivenBattlePassId(GameEntity thing, std::string_view passId);

}  // namespace TrovaraBattlePassService

// The counts lapse at local midnight.
namespace BattlePassTokensDailyLimitService {

int GetCollectedTokensAmountToday(std::string_view passId);
int GetCollectedTokensOnWorldToday(std::string_view passId, std::string_view worldId);
void SaveCollectedTokensAmount(BattlePassEntity pass, std::string_view worldId, int amount);

}  // namespace BattlePassTokensDailyLimitService

// Stands before BattlePassFeature, which awards a found token in the same frame.
class BattlePassMapTokensFeature : public Feature {
public:
    BattlePassMapTokensFeature();
};
