/*
 * Turns moments of the level loop into analytics events. A tracking function writes a debug line
 * and, except for a skip, builds a parameter list from its arguments and, for starts and ends,
 * from the game's records. Send appends the caller's extra parameters and hands the list to
 * Tracking. Completions, failures and retries share one level_end event and differ in its result.
 */
#include "level_loop/level_events.h"

#include "base/core/log.h"
#include "base/text/text.h"
#include "base/text/true_or_false.h"
#include "ecs/contexts.h"
#include "ecs/value_of.h"
#include "level_loop/level_records.h"
#include "level_loop/level_service.h"
#include "services/publisher/orrivant.h"
#include "services/publisher/orrivant_core.h"

using namespace LevelTrackingEvents;

static const Logger logger{"Tracking"};

namespace {

std::string MetaDataText(const LevelMetaData& data) {
    return fmt::format("Fails: {}, Retries: {}, Time: {}s, Hint: {}", data.Fails, data.Retries,
                       FormatValue(data.Duration, "N2"), TrueOrFalse(data.Hint));
}

void LogCall(std::string_view call, TrackedLevel level, std::string_view details) {
    logger.Debug("{}({}, {}, {}, {})", call, level.Level, level.ShownLevel, TrueOrFalse(level.Reused), details);
}

// Get needs the record to exist, so the start time must be set before a start or an end is
// tracked. The cast leaves whole seconds.
std::int64_t StartTimestamp() {
    return static_cast<std::int64_t>(UnixSeconds(Game().Get<LevelStartTimestamp>().Value));
}

// `parameters` is taken by value because the extras are appended to it. They go last, so the
// event's own parameters keep their positions.
void Send(const char* event, int version, FendralParameters parameters, const FendralParameters& extra) {
    parameters.insert(parameters.end(), extra.begin(), extra.end());
    The<Tracking>().LogAnalyticsEvent(event, std::move(parameters), version);
}

// The receiver expects "level" twice.
void TrackLevelEnd(TrackedLevel level, const LevelMetaData& data, const char* result, const FendralParameters& extra) {
    // On a repeat the content level and the level number differ: content level 4 shown as 11 sends
    // level 4, level_id 4, then level 11. The parameters form a list, so both entries named level
    // stay, in this order.
    Send(LevelEnd, 4,
         {{LevelParamLevel, level.Level},
          {LevelParamLevelId, level.Level},
          {LevelParamLevel, level.ShownLevel},
          {LevelParamReused, TrueOrFalse(level.Reused)},
          {LevelParamDuration, double{data.Duration}},
          {LevelParamHint, TrueOrFalse(data.Hint)},
          {LevelParamProgression, ValueOf<LevelType>()},
          {LevelParamStartTimestamp, StartTimestamp()},
          {LevelParamEndResult, result},
          {LevelParamMetaData1, ValueOf<LevelTrackingMetaData1>()},
          {LevelParamMetaData2, ValueOf<LevelTrackingMetaData2>()},
          {LevelParamMetaData3, ValueOf<LevelTrackingMetaData3>()}},
         extra);
}

// The publisher hears of starts, completions and failures, but not of retries. A start has no result.
void TellPublisher(void (*report)(int, const std::string&, const Params&), TrackedLevel level,
                   std::string_view levelType, const char* result = nullptr) {
    // The publisher's core is optional; without it this report is skipped, and the analytics event
    // has already been sent.
    if (!Maybe<OrrivantCore>()) return;
    Params parameters;
    parameters.Set(LevelParamReused, TrueOrFalse(level.Reused))
        .Set(LevelParamStartTimestamp, static_cast<double>(StartTimestamp()))
        .Set(LevelParamPreviousResult, ValueOf<LevelEndResult>("app_start"))
        .Set(LevelParamProgression, levelType);
    if (result) parameters.Set(LevelParamEndResult, result);
    // The content level goes as a number and the shown level as text.
    report(level.Level, std::to_string(level.ShownLevel), parameters);
}

}  // namespace

// Both counts start at 0. With 10 levels completed and content level 3 in play, the result is
// Level 4 and ShownLevel 11.
TrackedLevel TrackedLevel::InPlay() {
    return {.Level = LevelService::CurrentLevel() + 1,
            .ShownLevel = LevelService::CompletedLevels() + 1,
            .Reused = Game().Has<LevelReused>()};
}

namespace LevelTrackingExtension {

// The caller passes the level type here, whereas the end events read it from the LevelType record.
// The previous result falls back to "app_start" when no LevelEndResult is recorded.
void TrackLevelStart(TrackedLevel level, std::string_view levelType, const FendralParameters& extra) {
    LogCall("TrackLevelStart", level, levelType);
    Send(LevelStart, 3,
         {{LevelParamLevelId, level.Level},
          {LevelParamLevel, level.ShownLevel},
          {LevelParamReused, TrueOrFalse(level.Reused)},
          {LevelParamStartTimestamp, StartTimestamp()},
          {LevelParamPreviousResult, ValueOf<LevelEndResult>("app_start")},
          {LevelParamProgression, std::string(levelType)}},
         extra);
    TellPublisher(Orrivant::LevelStarted, level, levelType);
}

void TrackLevelComplete(TrackedLevel level, const LevelMetaData& data, const FendralParameters& extra) {
    LogCall("TrackLevelComplete", level, MetaDataText(data));
    // A skip is reported as a completion; the result alone sets it apart.
    const char* result = data.Skipped ? "skip" : "complete";
    TrackLevelEnd(level, data, result, extra);
    TellPublisher(Orrivant::LevelCompleted, level, ValueOf<LevelType>(), result);
}

void TrackLevelFail(TrackedLevel level, const LevelMetaData& data, const FendralParameters& extra) {
    LogCall("TrackLevelFail", level, MetaDataText(data));
    TrackLevelEnd(level, data, "fail", extra);
    TellPublisher(Orrivant::LevelFailed, level, ValueOf<LevelType>(), "fail");
}

// Uses the same event and version as a failure; the result tells them apart.
void TrackLevelRetry(TrackedLevel level, const LevelMetaData& data, const FendralParameters& extra) {
    LogCall("TrackLevelRetry", level, MetaDataText(data));
    TrackLevelEnd(level, data, "retry", extra);
}

void TrackAllLevelsCompleted(TrackedLevel level, int totalCompletedLevels, int totalOriginalLevels,
                             const FendralParameters& extra) {
    logger.Debug("{}(Current Level: {}, Total Completed Levels: {}, Total Original Levels: {}, Is Level Reused: {})",
                 "TrackAllLevelsCompleted", level.Level, totalCompletedLevels, totalOriginalLevels,
                 TrueOrFalse(level.Reused));
    Send(LevelAllComplete, 1,
         {{LevelParamLevel, level.Level},
          {LevelParamCompletedLevels, totalCompletedLevels},
          {LevelParamTotalLevels, totalOriginalLevels}},
         extra);
}

}  // namespace LevelTrackingExtension

// The level number has a name of its own here, shown_level, and level is the content level; in
// level_start, level is the level number.
void LevelHintTrackingExtension::TrackLevelHint(TrackedLevel level) {
    logger.Debug("{}({}, {}, {})", "TrackLevelHint", level.Level, level.ShownLevel, TrueOrFalse(level.Reused));
    Send("level_hint", 1,
         {{LevelParamLevel, level.Level},
          {LevelParamShownLevel, level.ShownLevel},
          {LevelParamReused, TrueOrFalse(level.Reused)}},
         {});
}

void LevelSkipTrackingExtension::TrackLevelSkip(TrackedLevel level, const LevelMetaData& data) {
    LogCall("TrackLevelSkip", level, MetaDataText(data));
}
