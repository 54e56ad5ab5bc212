// A race of SkelvarFest, from the fee to the prize.
#pragma once

#include <optional>
#include <string>
#include <vector>

#include "ecs/entity.h"
#include "game/economy/currencies/currency_label.h"
#include "game/liveops/skelvar_fest/fest_records.h"
#include "game/model/levels/level_generator.h"

namespace SkelvarFestService {

constexpr int SkelvarFestOpponentCount = 5;
constexpr int WinningPlaces = 3;

const SkelvarFestEventData* EventBeingPlayed();  // null outside a race

// Pays the fee and opens the lobby. Returns false if the player has too few coins.
bool StartSkelvarFestBeingPlayed(const SkelvarFestEventData& eventData);
std::vector<GameEntity> CreateAndGetDataForOpponents(const SkelvarFestEventData& eventData);
void ClearOpponentData();
float GetRandomFindPlayerDuration();
void LoadCurrentSkelvarFestBeingPlayedMap(std::string location);

int GetNextCollectionSecondsForAI(GameEntity ai, int totalItemsOnMap, int playerCollectedItemsCount);
// These two rank the entrants anew after a find, and return whether it reached the goal.
bool CountDownOpponents(int goal);  // by one second
bool CountPlayerFinds(int finds, int goal);
void UpdateRanks();

struct Standing {
    GameEntity Opponent;  // null for the player
    int Found = 0, Rank = 0;
};
std::vector<Standing> Standings();  // the leader first; empty outside a race

void FinishSkelvarFestGameplay();
void TrackSkelvarFestEnd();

// The prize is saved as owed from the finish until it is paid, so that it survives a kill and is paid only once.
int RecordPrize();  // returns the coins for the player's place
void PayOwedPrize(std::optional<FlyingCurrencyOrigin> from = {});
void ForfeitFee();    // of a race that is being run
void PayAfterKill();  // also returns the fee of a race that was cut short

void RaceConcludedPopupClosed();
void ShowMapOfferPopup();
void ClearRace();                      // pays what is owed, and removes the race's records
void CleanupSkelvarFestBeingPlayed();  // does the same, and goes home
void ShowExitInterstitial();

}  // namespace SkelvarFestService

// Puts a random item of the event's theme on each place of the design.
struct LevelGeneratorSkelvarFest : LevelGenerator {
    AreaContentData Generate(const AreaContentData& drawn, const AreaData& area,
                             const ItemListData& items) const override;
};
template <class F>
void Fields(F&, LevelGeneratorSkelvarFest&) {}
