/*
 * Builds the record that describes the level in play for tracking, and turns it into text for
 * reports and ad calls. SetupLevelTrackingInfo fills in the general fields, lets NameLevel choose
 * the names by mode and progression, and stores the result in Game(), replacing any earlier one.
 * The Add functions then count into that stored record, while the Update functions refresh the
 * record they are given. The text functions at the end read it only while a map is being played.
 */
#include "game/map/tracking/level_tracking_info.h"

#include <algorithm>
#include <cmath>
#include <limits>

#include "app/config/config.h"
#include "base/core/enums.h"
#include "base/core/error.h"
#include "base/text/text.h"
#include "game/map/device_time/device_time.h"
#include "game/map/level_timer_records.h"
#include "game/map/map_queries.h"
#include "game/map/map_records.h"
#include "game/map/map_service.h"
#include "game/map/tracking/mode_tracking_records.h"
#include "game/model/config/trovara_config.h"
#include "game/model/daily/daily_event_month_data.h"
#include "game/model/modes/game_mode_data.h"
#include "game/model/progression/game_mode_rules.h"
#include "game/model/progression/progression_service.h"
#include "game/model/progression/world_progress.h"
#include "game/model/worlds/special_levels.h"
#include "game/model/worlds/world_data.h"
#include "services/ads/ad_service.h"

namespace {

// Returns a copy, so changing it does not change the stored record. If there is none, the caller
// gets the record's default values.
template <class Record>
Record RecordOrDefault() {
    const Record* record = Game().Find<Record>();
    return record ? *record : Record{};
}

// Counts from 1, and gives 0 for something that is not in the list.
int PlaceIn(const auto& list, const auto* wanted) {
    for (int i = 0; i < std::ssize(list); ++i) {
        if (&*list[i] == wanted) return i + 1;
    }
    return 0;
}

const WorldData* WorldOf(const MapData& map) {
    // A map without a world of its own takes the world of its first area. With no areas either,
    // the result is null and callers must allow for it.
    if (map.WorldData.Get()) return map.WorldData.Get();
    return map.Areas.empty() ? nullptr : WorldOfArea(*map.Areas.front());
}

void Name(LevelTrackingInfo& level, std::string progression, std::string levelType, int number, int attempt = 1) {
    level.Progression = std::move(progression);
    level.LevelType = std::move(levelType);
    level.LevelNumber = number;
    // The third level on its second attempt gives "3_2". Some callers overwrite this id, and must
    // do so after calling Name.
    level.ProgressionId = fmt::format("{}_{}", number, attempt);
}

// The levels of a month count backwards from its latest day.
void NameDailyChallenge(LevelTrackingInfo& level, const DailyEventMonthData& data) {
    using namespace std::chrono;
    const int day = RecordOrDefault<DailyEventCurrentDay>().Value;
    const year_month_day today{floor<days>(DeviceTimeUtc())};
    const year_month played = year(data.Year) / data.Month;
    // In the current month the latest day is today in UTC, otherwise the last day of the month. If
    // today is the 10th, day 10 is level 1 and day 8 is level 10 - 8 + 1 = 3; in a past month of
    // 30 days, day 1 is level 30.
    const auto latest = unsigned(played == today.year() / today.month() ? today.day() : (played / last).day());
    Name(level, "Daily", "daily_" + UnderscoreTypeName(level.Mode), static_cast<int>(latest) - day + 1);
    level.ChallengeDate = fmt::format("{}{}{}", data.Year, data.Month, day);
    // Replaces the id that Name has just built from the level's number, so it has to come after
    // that call.
    level.ProgressionId = *level.ChallengeDate + "_1";
}

void NameJourneyStep(LevelTrackingInfo& level, const MapData& map) {
    const JourneyTracking journey = RecordOrDefault<JourneyTracking>();
    Name(level, "journey", "journey_normal", journey.MapStepIndex + 1);
    // Both indexes count from 0, so step 2 of map 1 is reported as "2_3". This and the lines below
    // replace the id, the map name and the level id that were set from the world.
    level.ProgressionId = fmt::format("{}_{}", journey.MapIndex + 1, journey.MapStepIndex + 1);
    level.MapName = map.MapNameOverride;
    level.GivenSeconds = journey.Duration;
    level.LevelId = journey.MapStepTotalIndex;
}

void NameChallenge(LevelTrackingInfo& level, const MapData& map) {
    const std::string type = UnderscoreTypeName(level.Mode);
    if (level.Mode == GameMode::Hard) {
        const MapListData* hard = Config<TrovaraConfig>().HardLevels.Get();
        // A hard level carries its map's name in its type. Its number is 0 if there is no list of
        // hard levels or the map is not in it.
        return Name(level, "Challenge", type + "_" + ToUnderscoreCase(map.MapNameOverride),
                    hard ? PlaceIn(hard->Maps, &map) : 0);
    }
    // This relies on the order of GameMode: every mode after SpecialCleanup is refused, except
    // Hard, which has returned above.
    if (level.Mode > GameMode::SpecialCleanup) Fail<OutOfRange>("{} is no challenge", static_cast<int>(level.Mode));
    Name(level, "Challenge", type, PlaceIn(SpecialLevels(level.Mode), &map));
}

// The first case that applies names the level.
void NameLevel(LevelTrackingInfo& level, const MapData& map, const WorldData* world) {
    const GameMode mode = level.Mode;
    const ProgressionType progression = ProgressionTypeOrDefault(mode);
    const std::string type = UnderscoreTypeName(mode);
    // Nothing completed yet makes this attempt 1. Only the main modes and the night and
    // black-and-white progressions pass it on; the other names keep the default of 1.
    const int attempt = CompletedCount(map) + 1;
    // A daily event comes first whatever the mode is, so its record must be gone before another
    // kind of level is set up.
    if (const DailyEventMonthData* month = RecordOrDefault<DailyEventMonthDataRecord>().Value) {
        NameDailyChallenge(level, *month);
    } else if (progression == ProgressionType::Jumble) {
        Name(level, "Jumble", type, PlaceIn(WorldsOnProgression(progression), world));
    } else if (progression != ProgressionType::Default) {
        // Any progression that is not Default, Jumble or Night is reported as BlackWhite. The type
        // is that of the equivalent mode on the default progression.
        Name(level, progression == ProgressionType::Night ? "Night" : "BlackWhite",
             UnderscoreTypeName(EquivalentOnDefaultProgression(mode, progression)),
             PlaceIn(WorldsOnProgression(progression), world), attempt);
    } else if (mode == GameMode::Pvp) {
        // A match has no place in a list, so its number is -1 and its progression id "-1_1". The
        // count of matches serves as the level id instead.
        Name(level, "PVP", type, -1);
        level.LevelId = RecordOrDefault<PvpTracking>().TotalMatchesPlayed;
    } else if (mode == GameMode::Journey) {
        NameJourneyStep(level, map);
    } else if (IsMainMode(mode)) {
        Name(level, "Normal", type, PlaceIn(Config<TrovaraConfig>().Worlds, world), attempt);
    } else if (IsChallenge(mode)) {
        NameChallenge(level, map);
    } else if (IsTimeLimitedEvent(mode)) {
        const std::string event = RecordOrDefault<TimeLimitedEventTracking>().AssetName;
        Name(level, "Events", UnderscoreCase(ReplaceFirst(event, "TimeLimitedEvent_", "")),
             RecordOrDefault<TimeLimitedEventCurrentLevel>().Value + 1);
    } else if (mode == GameMode::SkelvarFest) {
        // Sets only these two fields; the number and the progression id keep their defaults. A
        // mode that fits no case keeps the defaults of all four.
        level.Progression = "Trv_fest";
        level.LevelType = "trv_fest";
    }
}

int CountOf(const std::map<ConsumableType, int>& uses, ConsumableType type) {
    const auto found = uses.find(type);
    return found == uses.end() ? 0 : found->second;
}

// The record may still exist after the map has been left, so its presence alone does not mean that
// a level is in play.
const LevelTrackingInfo* LevelInPlay() { return IsPlayingMap() ? Game().Find<LevelTrackingInfo>() : nullptr; }

}  // namespace

void SetupLevelTrackingInfo(const MapData& map, const LoadMapTrackingInfo& opened) {
    const WorldData* world = WorldOf(map);
    const GameModeData& mode = ModeOf(map);
    LevelTrackingInfo level{
        .Mode = mode.Type,
        .LevelId = world ? world->TrackingId : 0,
        .LevelStartLocation = opened.ContextLocation,
        .UnlockType = opened.UnlockType,
        .MapName = world ? ToUnderscoreCase(world->Name) : "???",
        .TotalScore = -1,
        .LevelScore = -1,
    };
    // Must follow the general fields, because some cases replace the level id and the map name.
    NameLevel(level, map, world);
    Game().Replace(std::move(level));
}

void UpdateRemainingSeconds(LevelTrackingInfo& level) {
    // Without a timer the previous value stays.
    if (const auto* timer = Game().Find<LevelTimer>()) level.RemainingSeconds = WholeSeconds(timer->Value);
}

void UpdateTotalCollected(LevelTrackingInfo& level) {
    level.TotalCollectedItems = FoundCount();
    level.TotalCollectedGroups = CompleteGroupsCount();
}

void UpdateTotalUnlockedAreas(LevelTrackingInfo& level) {
    // A time-limited event reports the index of its current level here instead of counting
    // unlocked areas.
    level.TotalUnlockedAreas = level.Mode == GameMode::TimeLimitedEvent
                                   ? RecordOrDefault<TimeLimitedEventCurrentLevel>().Value
                                   : static_cast<int>(Game().Group(UnlockedAreaMatcher).Count());
}

void AddUsedBooster(ConsumableType type) {
    // The first use of a type creates its entry at 0 and raises it to 1. Without a level the use
    // is not counted.
    if (LevelTrackingInfo* level = Game().Find<LevelTrackingInfo>()) ++level->BoostersUsed[type];
}

void AddUsedCurrency(ConsumableType type) {
    if (LevelTrackingInfo* level = Game().Find<LevelTrackingInfo>()) ++level->CurrenciesUsed[type];
}

int GetUsedConsumables(const LevelTrackingInfo& level, ConsumableType type) {
    return CountOf(level.BoostersUsed, type);
}
int GetUsedCurrencies(const LevelTrackingInfo& level, ConsumableType type) {
    return CountOf(level.CurrenciesUsed, type);
}

std::string ToUnderscoreCase(std::string_view name) {
    std::string joined(name);
    // The spaces go first, so "Old Town" is converted as "OldTown".
    std::erase(joined, ' ');
    return UnderscoreCase(joined);
}

int WholeSeconds(float seconds) {
    constexpr int Lowest = std::numeric_limits<int>::min();
    // Casting a float outside the range of int is undefined, so such values give the lowest int
    // instead. NaN fails the comparison and ends there too. Otherwise the fraction is cut off:
    // 59.9 gives 59.
    return std::abs(seconds) < -static_cast<float>(Lowest) ? static_cast<int>(seconds) : Lowest;
}

// The second snake case drops the underscores of the map's name. Reports rely on that form.
std::string LevelLocation(const LevelTrackingInfo& level) {
    const bool isDefault = ProgressionTypeOrDefault(level.Mode) == ProgressionType::Default;
    // Doubled braces print as one, so each part stands in braces, as in "{...}_{...}_{3_2}".
    // Progressions other than the default add a fourth part, such as "_{Night}".
    return fmt::format("{{{}}}_{{{}}}_{{{}}}{}", UnderscoreCase(level.MapName), level.LevelType, level.ProgressionId,
                       isDefault ? "" : "_{" + level.Progression + "}");
}

std::string GetTrovaraMapDetails() {
    const LevelTrackingInfo* level = LevelInPlay();
    return level ? LevelLocation(*level) : "";
}

AdCallParameters GetAdCallParameters(std::string feature, std::string adLocation, std::string_view details) {
    const LevelTrackingInfo* level = LevelInPlay();
    // Outside a level the details are passed on alone. In a level they follow its location as
    // "_{details}", or are left out if empty.
    if (!level) return {std::move(feature), std::move(adLocation), std::string(details)};
    // The prefix goes in front of the caller's own location, so "Shop" becomes "Night_Mode_Shop".
    if (ProgressionTypeOrDefault(level->Mode) == ProgressionType::Night) adLocation.insert(0, "Night_Mode_");
    return {std::move(feature), std::move(adLocation),
            LevelLocation(*level) + (details.empty() ? "" : fmt::format("_{{{}}}", details))};
}
