/*
 * Answers the lookups on the journey's config: dishes and customers by day, costs and upgrades by
 * restaurant. The customers and upgrades are returned as pointers into the config, so they hold
 * only while its lists stay unchanged.
 */
#include "game/modes/journey/journey_config.h"

#include "base/containers/lists.h"
#include "base/text/text.h"
#include "game/model/items/item_data.h"

std::vector<std::pair<std::string, int>> JourneyModeLevelDesignData::GetItemUnlockData() const {
    std::vector<std::pair<std::string, int>> unlocks;
    for (int index = 0; index < std::ssize(LevelConfig); ++index) {
        const JourneyModeLevelConfig& day = LevelConfig[index];
        // The index counts from 0 within the restaurant. A day without its dish still gets an
        // entry, with an empty id.
        if (day.NewItemUnlock) unlocks.emplace_back(day.Item.Get() ? day.Item->Id : "", index);
    }
    return unlocks;
}

std::vector<const JourneyCustomerData*> JourneyCustomerDataList::GetUnlockedJourneyCustomerDatas(
    int currentLevel) const {
    std::vector<const JourneyCustomerData*> customers;
    const auto add = [&](const JourneyCustomerData& customer) {
        const auto isSame = [&](const JourneyCustomerData* other) {
            return other->CustomerName == customer.CustomerName;
        };
        if (std::ranges::none_of(customers, isSame)) customers.push_back(&customer);
    };
    // These go first, so one who shares a name with a default customer replaces that one from the
    // joining day on.
    for (const auto& [day, customer] : LevelJourneyCustomerDataDictionary) {
        if (day <= currentLevel) add(customer);
    }
    for (const JourneyCustomerData& customer : DefaultCustomerDatas) add(customer);
    return customers;
}

// With the costs 0, 100 and 250, restaurant 5 costs 250.
int JourneyCosts::Of(int mapIndex) const { return Values.empty() ? 0 : Values[ClampedIndex(mapIndex, Values.size())]; }

bool FromText(std::string_view text, JourneyCosts& costs) {
    if (!Trimmed(text).empty()) return FromText(text, static_cast<CommaList&>(costs));
    // Blank text is valid and must also clear earlier values.
    costs.Values.clear();
    return true;
}

const JourneyModeItemUpgradeData* JourneyModeConfig::UpgradesOf(const ItemData& dish, int restaurant) const {
    const JourneyModeItemUpgradeData* found = nullptr;
    for (const JourneyModeItemUpgradeData& entry : ItemUpgradeData) {
        if (!entry.Item.Get() || entry.Item->Id != dish.Id) continue;
        // With entries for 0 and 2, restaurant 2 gets its own and restaurant 1 the first.
        if (!found || entry.MapIndex == restaurant) found = &entry;
    }
    return found;
}

std::string DishPicture(const ItemData& dish) { return "dish-" + dish.Id; }
