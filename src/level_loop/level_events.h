// The analytics events of the level loop. All values are read when the function is called, also if the event then has
// to wait for the player's consent. `extra` parameters follow the event's own.
#pragma once

#include <string_view>

#include "app/tracking/tracking.h"

struct LevelMetaData;

namespace LevelTrackingEvents {

inline constexpr char LevelAllComplete[] = "level_all_complete", LevelStart[] = "level_start", LevelEnd[] = "level_end",
                      LevelComplete[] = "level_complete", LevelFail[] = "level_fail", LevelRetry[] = "level_retry";

inline constexpr char LevelParamLevel[] = "level", LevelParamVersion[] = "levels_version",
                      LevelParamCompletedLevels[] = "completed_levels", LevelParamTotalLevels[] = "total_levels",
                      LevelParamShownLevel[] = "shown_level", LevelParamReused[] = "reused",
                      LevelParamDuration[] = "duration", LevelParamFails[] = "fails", LevelParamRetries[] = "retries",
                      LevelParamSkipped[] = "skipped", LevelParamHint[] = "hint", LevelParamLevelId[] = "level_id",
                      LevelParamPreviousResult[] = "previous_result", LevelParamProgression[] = "progression",
                      LevelParamChallengeType[] = "challenge_type", LevelParamChallengeMoves[] = "challenge_moves_left",
                      LevelParamChallengeTime[] = "challenge_time_left", LevelParamStartTimestamp[] = "level_start_ts",
                      LevelParamEndResult[] = "result", LevelParamMetaData1[] = "meta_data1",
                      LevelParamMetaData2[] = "meta_data2", LevelParamMetaData3[] = "meta_data3",
                      LevelParamCurrentSessionLength[] = "current_session_length",
                      LevelParamCurrencyReceived[] = "currency_received";

}  // namespace LevelTrackingEvents

// A level as the events report it, counted from 1.
struct TrackedLevel {
    int Level = 1;       // the content level
    int ShownLevel = 1;  // the level number
    bool Reused = false;

    static TrackedLevel InPlay();
};

namespace LevelTrackingExtension {

void TrackLevelStart(TrackedLevel level, std::string_view levelType, const FendralParameters& extra = {});
void TrackLevelComplete(TrackedLevel level, const LevelMetaData& data, const FendralParameters& extra = {});
void TrackLevelFail(TrackedLevel level, const LevelMetaData& data, const FendralParameters& extra = {});
void TrackLevelRetry(TrackedLevel level, const LevelMetaData& data, const FendralParameters& extra = {});
void TrackAllLevelsCompleted(TrackedLevel level, int totalCompletedLevels, int totalOriginalLevels,
                             const FendralParameters& extra = {});

}  // namespace LevelTrackingExtension

namespace LevelHintTrackingExtension {
void TrackLevelHint(TrackedLevel level);
}

namespace LevelSkipTrackingExtension {
void TrackLevelSkip(TrackedLevel level, const LevelMetaData& data);  // only logs: the completion reports the skip
}
