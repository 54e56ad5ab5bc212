/*
 * Answers questions about a game mode from its authored record, the configuration and the saved
 * tutorial flags. The popup and timer functions are chains of early returns, so the order of their
 * tests decides the result. Timers ask the loading options first, then the mode's own rules from
 * RulesOfMode, and then the shared timer settings. The tutorial functions go through one helper
 * that picks the saved key, except for the classic mode, which follows the intro tutorial.
 */
#include "game/model/progression/game_mode_rules.h"

#include "app/config/config.h"
#include "base/core/enums.h"
#include "base/text/text.h"
#include "game/model/config/trovara_config.h"
#include "game/model/config/tutorial_config.h"
#include "game/model/modes/game_mode_data.h"
#include "game/model/modes/mode_timers_config.h"
#include "game/model/progression/mode_rules.h"
#include "game/model/progression/progression_service.h"
#include "game/model/progression/world_progress.h"
#include "game/model/tutorials/tutorial_data.h"
#include "game/model/worlds/map_loading_options.h"
#include "game/model/worlds/map_user_data.h"
#include "ui/texts/localization.h"

#include <cmath>

namespace {

const ModeTimersConfig& TimerSettings() { return Config<ModeTimersConfig>(); }

bool IsTimed(GameMode mode) { return IsModeOrEquivalent(mode, GameMode::Time); }

}  // namespace

const GameModeData* FindMode(GameMode type) {
    // If two configured modes had the same type, the earlier one would be returned.
    for (const AssetRef<GameModeData>& mode : Config<TrovaraConfig>().GameModes) {
        if (mode->Type == type) return mode.Get();
    }
    return nullptr;
}

std::vector<const GameModeData*> ModesUnlockedBy(const GameModeData& mode) {
    std::vector<const GameModeData*> modes;
    for (const AssetRef<GameModeData>& other : Config<TrovaraConfig>().GameModes) {
        // Elite hunt modes are left out once their feature is unlocked, since they are no news to
        // the player then.
        const bool isKnownAnyway = IsModeOrEquivalent(other->Type, GameMode::EliteHunt) && IsEliteHuntFeatureUnlocked();
        // Requirements are compared by address, so the argument must be the configured record
        // itself, as FindMode returns it. A copy would match nothing.
        if (other->UnlockRequirement.Get() == &mode && !isKnownAnyway) modes.push_back(other.Get());
    }
    return modes;
}

std::string TextKey(const GameModeData& mode, std::string_view of) {
    return fmt::format("Trovara.Modes.{}.{}", mode.Id, of);
}

std::string UnderscoreTypeName(GameMode mode) { return UnderscoreCase(NameOf(mode)); }

std::string CodeName(const GameModeData& mode) {
    // An id such as "Special_Thief" becomes "Thief", while the id of an ordinary mode is returned
    // as it is.
    return IsSpecial(mode.Type) ? ReplaceFirst(mode.Id, "Special_", "") : mode.Id;
}

std::string TutorialDescriptionFormatted(const GameModeData& mode) {
    // Seven characters is the length of "#RRGGBB", and anything after them is dropped.
    const std::string color = ToText(mode.UiColor).substr(0, 7);
    return ReplaceAll(Localized(mode.TutorialDescription), "{color}", color);
}

// Special and hard modes return first, so neither new content nor an override changes their popup.
// Hunt frenzy counts only when content was unlocked, and then it goes before the mode's override.
std::string MapCompletePopup(const GameModeData& mode, bool newContentUnlocked, bool isPlayingHuntFrenzy) {
    const auto either = [](const std::string& own, const char* usual) { return own.empty() ? usual : own; };
    if (IsSpecial(mode.Type)) return "MapResultPopup SpecialMode Success";
    if (mode.Type == GameMode::Hard) return "MapResultPopup HardMode Success";
    if (!newContentUnlocked) return either(mode.MapCompletePopupOverride, "MapCompletePopup");
    if (isPlayingHuntFrenzy) return "MapCompleteUnlockPopup_HuntFrenzy";
    return either(mode.MapCompleteUnlockPopupOverride, "MapCompleteUnlockPopup");
}

std::string TimeoutPopup(const GameModeData& mode) {
    // A popup named by the mode's rules wins even for special and hard modes.
    if (const std::string& own = RulesOfMode(mode.Type).TimeoutPopup; !own.empty()) return own;
    if (IsSpecial(mode.Type)) return "MapResultPopup SpecialMode Failure";
    if (mode.Type == GameMode::Hard) return "MapResultPopup HardMode Failure";
    return "TimeModeTimeoutPopup";
}

bool HasRivals(const GameModeData& mode) { return mode.Type == GameMode::Pvp || mode.Type == GameMode::SkelvarFest; }

bool BelongsToMainFlow(const GameModeData& mode) { return mode.Type != GameMode::Jumble && mode.Type != GameMode::Pvp; }

bool UnlocksContentOnEveryWin(const GameModeData& mode) { return IsModeOrEquivalent(mode.Type, GameMode::EliteHunt); }

static Persistent<bool> ModeTutorialDone(const GameModeData& mode) {
    // A sharing mode uses the flag of the mode it points to, so a tutorial seen in one is not
    // shown again in the other. Without such a mode it falls back to its own id.
    const bool isShared = mode.IsSharingTutorialKey && mode.ModeForTutorial;
    return saved::ModeTutorialDone[isShared ? mode.ModeForTutorial->Id : mode.Id];
}

bool IsTutorialComplete(const GameModeData& mode) {
    // Classic ignores HasTutorial and reads a different flag from the one SetTutorialComplete
    // writes.
    if (mode.Type == GameMode::Classic)
        return saved::TutorialDone[Config<TutorialConfig>().IntroTutorial->Id].GetAndStore();
    return !mode.HasTutorial || ModeTutorialDone(mode).GetAndStore();
}

void SetTutorialComplete(const GameModeData& mode) { ModeTutorialDone(mode).Set(true); }

bool HasPauseTimerOnLevelStart(const GameModeData& mode) {
    // While a tutorial is still to be done, the tap-to-start screen alone does not hold the timer.
    // HasTutorial is tested first because IsTutorialComplete would consult the intro tutorial for
    // a classic mode.
    return mode.ForcePauseTimerOnStart || (mode.HasTapToStartUI && (!mode.HasTutorial || IsTutorialComplete(mode)));
}

float TotalTimerSeconds(const GameModeData& mode, const MapLoadingOptions* options) {
    // Zero is a valid override, and a negative value means that the options set no time.
    if (options && options->TimerSeconds >= 0) return static_cast<float>(options->TimerSeconds);
    if (const auto& own = RulesOfMode(mode.Type).TotalSeconds) return own();
    if (IsTimed(mode.Type)) return static_cast<float>(TimerSettings().TimeModeMinutes * 60);
    if (mode.Type == GameMode::SpecialThief) return static_cast<float>(TimerSettings().ThiefModeTimerSeconds);
    if (mode.Type == GameMode::SpecialBalloons) return static_cast<float>(TimerSettings().BalloonModeTimerSeconds);
    // This covers the remaining special modes, so it must stay below the tests for thief and
    // balloons.
    if (IsSpecial(mode.Type)) return static_cast<float>(TimerSettings().CleanupModeTimerSeconds);
    if (mode.Type == GameMode::Hard) return static_cast<float>(TimerSettings().HardModeTimerSeconds);
    return 0;
}

float InitialTimerValue(const GameModeData& mode, const MapLoadingOptions* options) {
    // A timer that does not count down starts at zero, whatever its total is.
    return mode.TimerType == TimerType::Countdown ? TotalTimerSeconds(mode, options) : 0;
}

int SecondsToAdd(const GameModeData& mode, const MapLoadingOptions* options) {
    if (mode.UseHourglassPercentSeconds && options && options->TimerSeconds >= 0) {
        const float share = mode.HourglassPercentSeconds * static_cast<float>(options->TimerSeconds);
        // Rounds up to a multiple of five: a share of 0.25 of 90 seconds is 22.5, which makes 4.5
        // steps, then 5, and so 25 seconds.
        return 5 * static_cast<int>(std::ceil(share / 5));
    }
    // Also reached by percentage modes when the options set no time, as there is then nothing to
    // take a share of.
    if (const auto& own = RulesOfMode(mode.Type).SecondsToAdd) return own();
    if (mode.Type == GameMode::SpecialThief) return TimerSettings().ThiefModeRvAddSeconds;
    if (mode.Type == GameMode::SpecialBalloons) return TimerSettings().BalloonModeRvAddSeconds;
    if (IsSpecial(mode.Type)) return TimerSettings().CleanupModeRvAddSeconds;
    if (mode.Type == GameMode::Hard) return TimerSettings().HardModeRvAddSeconds;
    return IsTimed(mode.Type) ? TimerSettings().TimeModeRvAddSeconds : 0;
}
