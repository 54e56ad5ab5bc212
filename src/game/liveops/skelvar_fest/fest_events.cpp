/*
 * Keeps one stored race event for each fee tier and replaces it when its time is over.
 * GetAvailableEvents walks the tiers, loads each record and compares its end with the clock, then
 * creates and saves a new event or deletes the ended one. CreateNewEvent calls it back without
 * creation to learn which worlds, themes and colours are taken, and the missing creation is what
 * ends the recursion. A record holds positions in the lists of Settings() and times in
 * milliseconds, so what an event shows depends on the current config.
 */
#include "game/liveops/skelvar_fest/fest_events.h"

#include <algorithm>

#include "app/data/persistent.h"
#include "base/math/random.h"
#include "game/liveops/skelvar_fest/fest_service.h"
#include "game/model/progression/world_progress.h"

using namespace SkelvarFestService;
namespace chrono = std::chrono;

namespace {

Persistent<SkelvarFestEventData> EventInProgress(int tier) {
    return Persistent<SkelvarFestEventData>(SaveKey(fmt::format("EventInProgress.{}", tier)));
}

RandomService& Random() { return The<RandomServices>().Game; }
DateTime Now() { return The<Clock>().UtcNow(); }
std::int64_t UnixMilliseconds(DateTime time) {
    return chrono::floor<chrono::milliseconds>(time.time_since_epoch()).count();
}

// The indices below `count` that are not used, or all of them if every one is.
std::vector<int> UnusedIndices(std::size_t count, const std::function<bool(int)>& isUsed) {
    std::vector<int> all, unused;
    for (int index = 0; index < static_cast<int>(count); ++index) {
        all.push_back(index);
        if (!isUsed(index)) unused.push_back(index);
    }
    // With three entries and 0 and 2 used this gives 1; with all three used it gives 0, 1 and 2,
    // so the caller still has something to draw from.
    return unused.empty() ? all : unused;
}

int DrawUnused(std::size_t count, const std::vector<SkelvarFestEventData>& others, int SkelvarFestEventData::* field) {
    const std::vector<int> unused =
        UnusedIndices(count, [&](int index) { return std::ranges::count(others, index, field) > 0; });
    return Random().Element(unused);
}

// Races prefer the worlds that the player has not opened yet.
int DrawMap(const std::vector<SkelvarFestEventData>& others) {
    constexpr float OpenWorldChance = 0.3f;
    const std::vector<SkelvarFestMapConfig>& maps = Settings().AvailableMapConfigs;
    const auto isUsed = [&](int index) {
        // An entry listed twice counts once: in A, B, A the search for index 2 stops at 0, so the
        // second A is passed over and does not double that map's chance.
        const bool isRepeat = std::ranges::find(maps, maps[index]) - maps.begin() != index;
        return isRepeat || std::ranges::count(others, maps[index], &SkelvarFestEventData::MapConfig) > 0;
    };
    std::vector<int> locked, open;
    for (const int index : UnusedIndices(maps.size(), isUsed)) {
        (IsWorldUnlocked(maps[index]) ? open : locked).push_back(index);
    }
    const bool takesLocked = !locked.empty() && (open.empty() || Random().Float() > OpenWorldChance);
    return Random().Element(takesLocked ? locked : open);
}

}  // namespace

DateTime SkelvarFestEventData::EventEndDateTime() const {
    // A damaged number in the save could overflow when turned into a DateTime, so it is held
    // within what TimeSpan can express. A negative one becomes 0, which counts as ended.
    constexpr std::int64_t Latest = chrono::floor<chrono::milliseconds>(TimeSpan::max()).count();
    return DateTime(chrono::milliseconds(std::clamp<std::int64_t>(EventEndDateTicks, 0, Latest)));
}
const SkelvarFestMapConfig& SkelvarFestEventData::MapConfig() const {
    return EntryAt(Settings().AvailableMapConfigs, MapConfigIndex);
}
const SkelvarFestItemConfig& SkelvarFestEventData::ItemConfig() const {
    return EntryAt(Settings().AvailableItemConfigs, ItemConfigIndex);
}
Color SkelvarFestEventData::EventColor() const { return EntryAt(Settings().EventColors, EventColorIndex); }

namespace SkelvarFestService {

std::vector<SkelvarFestEventData> GetAvailableEvents(bool createIfNotExists) {
    std::vector<SkelvarFestEventData> events;
    if (!IsEnabled()) return events;
    const DateTime latestEnd = CalculateEndDateForNewEvent();  // later ones began while the clock was ahead
    for (int tier = 0; tier < GetTierCount(); ++tier) {
        std::optional<SkelvarFestEventData> event = LoadEventData(tier);
        // With a daily interval, at 15:00 UTC the coming midnight is accepted, an end at 15:00
        // sharp is over, and the midnight a day later is refused.
        const bool isCurrent = event && event->EventEndDateTime() > Now() && event->EventEndDateTime() <= latestEnd;
        if (!isCurrent && createIfNotExists) {
            event = CreateNewEvent(tier);
            // Saved before the next tier is looked at, because that tier's draw reads the stored
            // events to avoid this one's choices.
            SaveEventData(*event);
        } else if (!isCurrent && EventInProgress(tier).Exists()) {
            EventInProgress(tier).Delete();
        }
        if (event) events.push_back(*event);
    }
    return events;
}

std::optional<SkelvarFestEventData> GetEventForTier(int tier) {
    const std::vector<SkelvarFestEventData> events = GetAvailableEvents(true);
    const auto found = std::ranges::find(events, tier, &SkelvarFestEventData::CostTier);
    return found == events.end() ? std::nullopt : std::optional(*found);
}

// A missing or unreadable text gives the default record, which has no end.
std::optional<SkelvarFestEventData> LoadEventData(int costTier) {
    const SkelvarFestEventData event = EventInProgress(costTier).Get();
    return event.EventEndDateTicks == 0 ? std::nullopt : std::optional(event);
}

void SaveEventData(const SkelvarFestEventData& eventData) { EventInProgress(eventData.CostTier).Set(eventData); }

SkelvarFestEventData CreateNewEvent(int tier) {
    using Event = SkelvarFestEventData;
    const SkelvarFestConfig& config = Settings();
    // Ended events are still in this list although the call deletes them, so the first tier to be
    // renewed also avoids what has just ended.
    const std::vector<Event> others = GetAvailableEvents(false);
    return {.CostTier = tier,
            .MapConfigIndex = DrawMap(others),
            .ItemConfigIndex = DrawUnused(config.AvailableItemConfigs.size(), others, &Event::ItemConfigIndex),
            .EventEndDateTicks = UnixMilliseconds(CalculateEndDateForNewEvent()),
            .EventColorIndex = DrawUnused(config.EventColors.size(), others, &Event::EventColorIndex),
            .LastKnownPlayerCount = Random().Int(config.FakePlayerBaseCountMin, config.FakePlayerBaseCountMax),
            .LastKnownPlayerCountUpdateTicks = UnixMilliseconds(Now())};
}

DateTime CalculateEndDateForNewEvent() {
    // An interval of 0 would divide by zero below.
    const chrono::seconds period(std::max(Settings().EventIntervalSeconds, 1));
    // Whole periods since the epoch, plus one: with a period of 100 s, second 250 gives 300 and
    // second 300 gives 400. The end depends on the clock and the interval alone, so tiers created
    // in the same period end together.
    return DateTime(period * (Now().time_since_epoch() / period + 1));
}

TimeSpan CalculateTimeLeftForEvent(const SkelvarFestEventData& eventData) {
    return eventData.EventEndDateTime() - Now();
}

int CalculatePlayersOnlineForEventAndSave(int tier) {
    const SkelvarFestConfig& config = Settings();
    std::optional<SkelvarFestEventData> event = LoadEventData(tier);
    if (!event) return config.FakePlayerBaseCountMin;
    // Drawn from View, so a refresh of the number does not advance the Game generator that draws
    // events and opponents.
    const int change =
        The<RandomServices>().View.Int(-config.FakePlayerVariancePerRefresh, config.FakePlayerVariancePerRefresh);
    event->LastKnownPlayerCount =
        std::clamp(event->LastKnownPlayerCount + change, config.FakePlayerBaseCountMin, config.FakePlayerBaseCountMax);
    event->LastKnownPlayerCountUpdateTicks = UnixMilliseconds(Now());
    SaveEventData(*event);
    return event->LastKnownPlayerCount;
}

bool IsWorldUnlocked(const SkelvarFestMapConfig& map) { return IsUnlocked(WorldShownBy(*map.MapData)); }

}  // namespace SkelvarFestService
