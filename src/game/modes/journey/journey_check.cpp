/*
 * Goes through the journey's loaded config and reports what would keep a player from finishing it.
 * The lists are compared first, because the later checks use one index for both the restaurants
 * and their days. Each restaurant is then checked with its dishes and its days, and a day reports
 * only its first mistake. The rules come from the same JourneyModeService functions that other
 * journey code calls, so the config has to be loaded before the check; the file itself is read
 * only to find line numbers.
 */
#include "game/modes/journey/journey_check.h"

#include <algorithm>
#include <climits>

#include "app/assets/asset_files.h"
#include "app/config/config.h"
#include "base/files/files.h"
#include "base/math/random.h"
#include "base/records/problems.h"
#include "game/model/items/item_data.h"
#include "game/model/items/items.h"
#include "game/model/levels/level_design.h"
#include "game/model/worlds/level_variants.h"
#include "game/model/worlds/world_data.h"
#include "game/modes/journey/journey_config.h"
#include "game/modes/journey/journey_service.h"

using namespace JourneyModeService;

namespace {

struct Check {
    // Not taken from File: this is the config in memory, which the service's functions are
    // expected to share.
    const JourneyModeConfig& Journey = Config<JourneyModeConfig>();
    const std::string& File;
    const std::function<bool(std::string_view)>&HasPicture, &HasText;
    Problems& Found;

    // The line is that of the member, not of the faulty entry, so messages about one entry have to
    // name the restaurant, day or dish themselves.
    void Report(std::string_view member, const std::string& message) const {
        Found.Add(File, LineOf(ReadFile(File).value_or(""), {member}), "{}: {}", member, message);
    }

    void Text(std::string_view member, const std::string& key) const {
        if (!HasText(key)) Report(member, fmt::format("there is no text '{}'", key));
    }

    void Customers() const {
        const JourneyCustomerDataList& list = Journey.JourneyCustomerDataList;
        if (list.DefaultCustomerDatas.empty()) Report("JourneyCustomerDataList", "nobody comes on the first day");
        // INT_MAX lies past every day, so customers who join late are included.
        for (const JourneyCustomerData* customer : list.GetUnlockedJourneyCustomerDatas(INT_MAX)) {
            Text("JourneyCustomerDataList", customer->CustomerName);
        }
    }

    void Dish(const ItemData& dish, int restaurant) const {
        const JourneyModeItemUpgradeData* upgrades = Journey.UpgradesOf(dish, restaurant);
        // UpgradesOf falls back to another restaurant's entry, so a result alone proves nothing. A
        // dish with an entry only for restaurant 0 is found for restaurant 2 as well, and the
        // differing MapIndex gives it away.
        if (!upgrades || upgrades->MapIndex != restaurant ||
            upgrades->CoinsData.size() != JourneyModeItemUpgradeData::Levels) {
            Report("ItemUpgradeData",
                   fmt::format("dish '{}' needs an entry with MapIndex {} and three price rows", dish.Id, restaurant));
        }
        if (!HasPicture(DishPicture(dish))) {
            Report("ItemUpgradeData", fmt::format("there is no picture '{}'", DishPicture(dish)));
        }
    }

    // The first mistake of a day, or an empty text.
    std::string MistakeOf(JourneyPosition position, const MapData& map) const {
        // The position must exist, as the result is not checked. The caller stays below
        // GetTotalStepsForMap.
        const JourneyModeLevelConfig& day = *GetStepConfig(position.MapIndex, position.StepIndex);
        // Comes before the draws below: with a random seed and a MaxSeed of 0 they would try
        // nothing and find no mistake.
        if (day.Duration <= 0 || day.ItemCollectionGoal <= 0 || day.CustomerPatience <= 0 || day.MaxSeed < 1) {
            return "Duration, ItemCollectionGoal, CustomerPatience and MaxSeed must be above 0";
        }
        // The same id is not enough; it must be the very record that the restaurant's items hold.
        if (day.NewItemUnlock && (!day.Item.Get() || FindItem(*map.ItemsRef, day.Item->Id) != day.Item.Get())) {
            return "its new dish is not one of the restaurant";
        }
        // Customers join by the overall day. If the first restaurant has 5 days, day 2 of the next
        // one is looked up as 7.
        if (day.NewItemUnlock &&
            Journey.JourneyCustomerDataList.LevelJourneyCustomerDataDictionary.Find(TotalIndexOf(position))) {
            return "a customer joins on it, so its new dish would not be shown";
        }
        if (day.StarsUpTo.size() != 3 || !std::ranges::is_sorted(day.StarsUpTo))
            return "it needs three ascending StarsUpTo";

        const auto& placed = LevelContentOf(map, 0).Areas.at(0).Batches.at(0).Collectables;
        const auto isUnlocked = [&](const CollectableItemInfo& item) { return IsItemUnlockedOn(position, item.Id); };
        // A random seed can be any from 0 to MaxSeed - 1, so all of them are tried; a fixed one
        // needs a single round. Each round begins with a fresh generator, since the result tells
        // something about the day only if the map draws the same items from the same seed.
        for (int drawn = 0; drawn < (day.GenerateSeedRandomly ? day.MaxSeed : 1); ++drawn) {
            const int seed = day.GenerateSeedRandomly ? drawn : day.RandomSeed;
            RandomService random(seed);
            const std::vector<CollectableItemInfo> kept = TakeRandom(placed, day.TotalItemCount, random);
            if (std::ssize(kept) < day.ItemCollectionGoal) {
                return fmt::format("with seed {} it keeps {} items, fewer than its goal", seed, kept.size());
            }
            if (std::ranges::none_of(kept, isUnlocked))
                return fmt::format("with seed {} it keeps no unlocked dish", seed);
        }

        // The player does not choose the orders, so the cheapest dish counts.
        int lowest = INT_MAX;
        for (const ItemData* dish : AllItems(*map.ItemsRef)) {
            const JourneyModeItemUpgradeData* upgrades = Journey.UpgradesOf(*dish, position.MapIndex);
            // Dishes without prices are reported by Dish already. If no dish is left, lowest stays
            // INT_MAX and the star counts as in reach, so there is no second message.
            if (!upgrades || upgrades->CoinsData.empty() || !IsItemUnlockedOn(position, dish->Id)) continue;
            lowest = std::min(lowest, upgrades->CoinsData.back().PricePerPortion);
        }
        // At 12 coins and a goal of 30, the last star may need up to 360. The product is taken in
        // 64 bits because INT_MAX times a goal does not fit an int.
        const bool isInReach = std::int64_t{lowest} * day.ItemCollectionGoal >= day.StarsUpTo.back();
        return isInReach ? "" : "its last star cannot be earned with all upgrades";
    }

    void Restaurant(int index, int starsBefore) const {
        const MapJourneyData& restaurant = Journey.AllJourneyMapViews[index].MapData;
        const MapData* map = restaurant.Map.Get();
        // The null checks stand first, as the rest reads the map. A failure ends this restaurant's
        // check, because its dishes and days cannot be looked at without them.
        if (!map || !map->ItemsRef.Get() || map->Areas.size() != 1 || TotalItemsCount(*map) == 0 ||
            GetTotalStepsForMap(index) == 0) {
            return Report("AllJourneyMapViews",
                          fmt::format("restaurant {} needs days and a map of one area with items", index));
        }
        Text("AllJourneyMapViews", restaurant.RestaurantNameForUser);
        if (const int needed = Journey.LevelUnlockStarCosts.Of(index); needed > starsBefore) {
            Report("LevelUnlockStarCosts",
                   fmt::format("restaurant {} needs {} stars, but there are {} before it", index, needed, starsBefore));
        }
        for (const ItemData* dish : AllItems(*map->ItemsRef)) Dish(*dish, index);
        for (int step = 0; step < GetTotalStepsForMap(index); ++step) {
            const std::string mistake = MistakeOf({index, step}, *map);
            if (!mistake.empty())
                Report("LevelDesignData", fmt::format("restaurant {}, day {}: {}", index, step, mistake));
        }
    }

    void All() const {
        Customers();
        const auto& views = Journey.AllJourneyMapViews;
        // If the sizes match there is at least one view, so back() is read only when it exists.
        if (views.size() != Journey.LevelDesignData.size() + 1 || !views.back().MapData.IsComingSoon) {
            return Report("AllJourneyMapViews",
                          "it needs one entry for each of LevelDesignData, then one that IsComingSoon");
        }
        // The last view is the one that is coming soon and is left out. Each earlier day gives up
        // to 3 stars: after 5 days a restaurant may cost 15, but not 16.
        for (int index = 0; index + 1 < std::ssize(views); ++index) Restaurant(index, 3 * TotalIndexOf({index, 0}));
    }
};

}  // namespace

void CheckJourney(const std::string& file, const std::function<bool(std::string_view)>& hasPicture,
                  const std::function<bool(std::string_view)>& hasText, Problems& problems) {
    Check{.File = file, .HasPicture = hasPicture, .HasText = hasText, .Found = problems}.All();
}
