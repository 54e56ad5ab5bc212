// The events of SkelvarFest: one for each tier of the entry fee, with a world and a theme drawn by chance.
#pragma once

#include <optional>
#include <vector>

#include "game/liveops/skelvar_fest/fest_records.h"

namespace SkelvarFestService {

// In tier order. Without creation, an expired event is listed one last time and deleted.
std::vector<SkelvarFestEventData> GetAvailableEvents(bool createIfNotExists);
std::optional<SkelvarFestEventData> GetEventForTier(int tier);
std::optional<SkelvarFestEventData> LoadEventData(int costTier);
void SaveEventData(const SkelvarFestEventData& eventData);
SkelvarFestEventData CreateNewEvent(int tier);
DateTime CalculateEndDateForNewEvent();
TimeSpan CalculateTimeLeftForEvent(const SkelvarFestEventData& eventData);  // negative once it has ended
int CalculatePlayersOnlineForEventAndSave(int tier);

bool IsWorldUnlocked(const SkelvarFestMapConfig& map);  // the one that the map shows

}  // namespace SkelvarFestService
