/*
 * Keeps the found items of an area as one record in the user data, under a key built from the ids
 * of the map and the area. Reading, replacing and clearing all build that key in the same
 * function, so they agree on where a list lies.
 */
#include "game/model/worlds/map_user_data.h"

namespace {

struct SavedData {
    std::vector<CollectedItemData> CollectedItems;
};

std::string KeyOf(std::string_view mapId, std::string_view areaId) {
    return fmt::format("Game.Trovara.Map.{}.Area.{}.CollectedItems", mapId, areaId);
}

}  // namespace

template <class F>
void Fields(F& f, CollectedItemData& i) {
    f("Id", i.Id);
    f("Index", i.Index);
    f("BatchIndex", i.BatchIndex);
}
template <class F>
void Fields(F& f, SavedData& d) {
    f("CollectedItems", d.CollectedItems);
}

// Without a record the list is empty.
std::vector<CollectedItemData> CollectedItems(std::string_view mapId, std::string_view areaId) {
    return GetRecord<SavedData>(The<UserData>(), KeyOf(mapId, areaId)).value_or(SavedData{}).CollectedItems;
}

// Leaves out the batch index, so finds that differ only in it become one place.
std::set<std::pair<std::string, int>> CollectedItemPlaces(std::string_view mapId, std::string_view areaId) {
    std::set<std::pair<std::string, int>> places;
    for (const CollectedItemData& item : CollectedItems(mapId, areaId)) places.emplace(item.Id, item.Index);
    return places;
}

// Replaces the whole list; earlier finds that are not in `items` are lost.
void SetCollectedItems(std::string_view mapId, std::string_view areaId, std::vector<CollectedItemData> items) {
    SetRecord(The<UserData>(), KeyOf(mapId, areaId), SavedData{std::move(items)});
}

void ClearCollectedItems(std::string_view mapId, std::string_view areaId) {
    The<UserData>().SetText(KeyOf(mapId, areaId), "");
}
