// A few coins are hidden on each map of an experienced player. Each one that is found is a treasure of a random amount,
// which is saved until it is paid: by its popup, plainly if the popup is cut off, or at the next start.
#pragma once

#include <optional>
#include <string>
#include <string_view>

#include "ecs/feature.h"
#include "game/boosters/pickups/spawners.h"
#include "game/economy/currencies/currency_label.h"

class Object;

// The amount of the coin that was found last.
struct HiddenCoinCollected {
    static constexpr ecs::Row Row{.Context = In::Game, .Name = "HiddenCoinCollected", .Unique = true};
    int Value = 0;
};
// A coin that was found and is not yet paid. Its entity is destroyed by the payment.
struct UnpaidTreasure {
    static constexpr ecs::Row Row{.Context = In::Game, .Name = "UnpaidTreasure"};
    int Amount = 0;
};
// On the treasure popup: the entity with its UnpaidTreasure.
struct ShownTreasure {
    static constexpr ecs::Row Row{.Context = In::Game, .Name = "ShownTreasure"};
    GameEntity Value;
};

// Hidden coins take no turn of the spawn timer: they are all placed when a map is populated.
struct ConsumableCollectableHiddenCoinsSpawnerData : ConsumableCollectableSpawnerData {
    AssetRef<::ConsumableData> Consumable;
    AssetRef<Object> ConsumableTemplate;

    GameEntity Spawn() const;  // null if nothing was placed

    const ::ConsumableData* ConsumableData() const override { return Consumable.Get(); }
    std::string CollectableTemplate() const override { return ConsumableTemplate.Key; }
    int SpawnTimerDuration() const override { return 0; }
    int SpawnTimerOnQueueDuration() const override { return 0; }
    int SpawnTimerDurationIfUniqueOnQueue() const override { return 0; }
    int RetrySpawnDuration() const override { return 0; }
    bool CanStartConsumableSpawningTimer() const override;
    void SpawnCollectable() const override {}
};

struct CoinAmountDropPossibility {
    float Possibility = 0;  // of a rare amount, from 0 to 1
    int Amount = 1;         // the lowest rare amount; common ones are below it
};

struct HiddenCoinsConfig {
    bool IsEnabled = false;
    int MinTotalCoinCollectedToActivate = 0;  // items found on all maps
    int MaxCoinAmount = 1;                    // rare amounts are below it
    std::string NumberOfCoinsPerMapToSpawn;   // "2,4" means two or three
    AssetRef<ConsumableCollectableHiddenCoinsSpawnerData> HiddenCoinsSpawnerData;
    CoinAmountDropPossibility DropPossibility;
};

namespace HiddenCoinsService {

bool IsFeatureEnabledAndActive();
int GetNumberOfHiddenCoinsToSpawn();  // a new draw each time; 0 if the range is malformed

// The coins that were found so far in a world; `type` is the name of the game mode.
int GetNumberOfHiddenCoinsCollectedInMap(std::string_view worldId, std::string_view type);
void OnHiddenCoinCollected(std::string_view worldId, std::string_view type);
int CoinsFoundOnCurrentMap();

void SpawnCollectables(std::string_view worldId, std::string_view type);  // hides the coins that are left to find
GameEntity ShowHiddenCoinCollectedPopup(GameEntity treasure);

// Marks a treasure as paid and returns its amount, which the caller must pay in this frame. Returns 0 if it was paid.
[[nodiscard]] int TakeTreasure(GameEntity treasure);
// Pays the plain amount, once. With an origin the coins fly from there to the purse.
void PayTreasure(GameEntity treasure, std::optional<FlyingCurrencyOrigin> from = {});

}  // namespace HiddenCoinsService

// For the content check; `file` is that of the configuration.
void CheckHiddenCoins(const std::string& file, Problems& problems);

class HiddenCoinsFeature : public Feature {
public:
    HiddenCoinsFeature();
};

template <class F>
void Fields(F& f, ConsumableCollectableHiddenCoinsSpawnerData& s) {
    f("Consumable", s.Consumable);
    f("ConsumableTemplate", s.ConsumableTemplate);
}
template <class F>
void Fields(F& f, CoinAmountDropPossibility& d) {
    f("Possibility", d.Possibility);
    f("Amount", d.Amount);
}
template <class F>
void Fields(F& f, HiddenCoinsConfig& c) {
    f("IsEnabled", c.IsEnabled).Under("Hidden Coins").Remote();
    f("MinTotalCoinCollectedToActivate", c.MinTotalCoinCollectedToActivate).Remote();
    f("MaxCoinAmount", c.MaxCoinAmount).Remote();
    f("NumberOfCoinsPerMapToSpawn", c.NumberOfCoinsPerMapToSpawn);
    f("HiddenCoinsSpawnerData", c.HiddenCoinsSpawnerData);
    f("DropPossibility", c.DropPossibility);
}
