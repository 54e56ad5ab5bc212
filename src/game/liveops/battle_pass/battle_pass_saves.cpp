/*
 * Restores a pass from the device's store and writes its values back when they change. The table
 * SavedValues pairs each key pattern with an encoding, which supplies a trigger, a Restore and a
 * Save. RestoreBattlePass walks the table for one pass, while BattlePassUserDataFeature makes a
 * reactive system of each entry. Reward states stand outside the table: SetRewardState stores them
 * directly through SaveRewardState.
 */
#include "game/liveops/battle_pass/battle_pass_saves.h"

#include <algorithm>

#include "base/core/log.h"
#include "base/text/text.h"
#include "ecs/reactive.h"
#include "engine/store/store.h"
#include "engine/store/values.h"
#include "game/liveops/battle_pass/battle_pass_levels.h"
#include "game/liveops/battle_pass/battle_pass_rewards.h"

using namespace BattlePassService;

namespace {

const Logger logger{"BattlePass"};

// These patterns have names because functions below use them outside the table too. If a pattern
// changes, values already stored under the old key are no longer found.
constexpr std::string_view WasMainScreenSeenKey = "{0}_WasMainScreenSeenKey";
constexpr std::string_view StartKey = "BattlePass.{0}.Start", EndKey = "BattlePass.{0}.End";
constexpr std::string_view WasActiveLastSessionKey = "BattlePass.{0}.WasActiveLastSession";
constexpr std::int64_t LatestDate = 32'503'680'000;  // the year 3000, in Unix seconds
constexpr int MostTokens = 1'000'000;

std::string KeyOf(std::string_view pattern, BattlePassEntity pass) { return ReplaceFirst(pattern, "{0}", IdOf(pass)); }

// For the id "spring", track type 1 and level index 4 this gives
// "BattlePass.spring.1.Reward.4.State". The track is stored as its enum number, so renumbering the
// enum or moving a reward to another level ties stored states to other rewards.
std::string KeyOfState(BattlePassEntity reward) {
    return fmt::format("BattlePass.{}.{}.Reward.{}.State", IdOf(reward),
                       static_cast<int>(reward.Get<BattlePassType>().Value), LevelIndexOf(reward));
}

// Deletes the value as well, so that the next restore finds it missing and does not warn again.
template <class Number>
void Discard(const std::string& key, Number value) {
    logger.Warn("the stored value {} of '{}' is out of range and is ignored", value, key);
    The<Store>().Delete(key);
}

// With a range of 0 to 30, a stored 45 becomes 30 and is logged. std::clamp needs least to be no
// greater than most, which the callers must ensure.
int ReadClamped(const std::string& key, int missing, int least, int most) {
    const int stored = The<Store>().GetInt(key, missing), value = std::clamp(stored, least, most);
    if (value != stored) logger.Warn("the stored value {} of '{}' is out of range; {} is used", stored, key, value);
    return value;
}

// --- the encodings

// Only ever written with 1.
template <class Flag>
struct SavedFlag {
    // Reacts only when the flag appears; its removal during a run does not reach the store.
    static auto Trigger() { return Added<Flag>(); }
    static void Restore(BattlePassEntity pass, const std::string& key) {
        if (GetFlag(The<Store>(), key)) pass.Set<Flag>(true);
    }
    static void Save(BattlePassEntity, const std::string& key) { SetFlag(The<Store>(), key, true); }
};

template <class Date>
struct SavedDate {
    static auto Trigger() { return Added<Date>(); }
    static void Restore(BattlePassEntity pass, const std::string& key) {
        const std::int64_t seconds = GetLong(The<Store>(), key);
        if (seconds < 0 || seconds > LatestDate) return Discard(key, seconds);
        // Zero means that there is no date, and the component then stays absent. TryStart relies
        // on that, as it takes an end date as the sign that the pass has already begun.
        if (seconds != 0) pass.Replace(Date{seconds});
    }
    static void Save(BattlePassEntity pass, const std::string& key) {
        SetLong(The<Store>(), key, pass.Get<Date>().Value);
    }
};

template <class Number>
struct SavedNumber {
    // Holds the parts that the numbers share. Each derived encoding brings its own Restore,
    // because the bounds differ.
    static auto Trigger() { return Added<Number>(); }
    static void Save(BattlePassEntity pass, const std::string& key) {
        The<Store>().SetInt(key, pass.Get<Number>().Value);
    }
};

struct SavedLevel : SavedNumber<BattlePassLevel> {
    static void Restore(BattlePassEntity pass, const std::string& key) {
        // The initial level is itself clamped first, since it becomes the lower bound. With 30
        // levels, a configured 50 gives the range 30 to 30. A stored level below the initial one
        // is raised to it.
        const int count = LevelCountOf(pass), initial = std::clamp(ConfigOf(pass).InitialBattlePassLevel, 0, count);
        pass.Replace(BattlePassLevel{ReadClamped(key, initial, initial, count)});
    }
};

struct SavedTokens : SavedNumber<BattlePassTokenAmount> {
    static void Restore(BattlePassEntity pass, const std::string& key) {
        const int amount = ReadClamped(key, 0, 0, MostTokens);
        pass.Replace(BattlePassTokenAmount{amount});
        // Both amounts start equal, so a restore does not look like newly earned tokens.
        pass.Replace(BattlePassPreviousTokenAmount{amount});
    }
};

struct SavedActivity {
    // Unlike a plain flag, this one must also go back to false, so it reacts to the removal too.
    static auto Trigger() { return Added<BattlePassActive>() | Removed<BattlePassActive>(); }
    static void Restore(BattlePassEntity pass, const std::string& key) {
        // Restores into another component than the one it saves: the pass learns that it was
        // active last time, but does not become active through this.
        pass.Set<BattlePassActiveLastSession>(GetFlag(The<Store>(), key));
    }
    static void Save(BattlePassEntity pass, const std::string& key) {
        SetFlag(The<Store>(), key, pass.Has<BattlePassActive>());
    }
};

struct SavedBoosterDate {
    static auto Trigger() { return Added<BattlePassTokensBoosterPurchaseDate>(); }
    static void Restore(BattlePassEntity pass, const std::string& key) {
        // Zero is a valid value here, so a missing key has to be told apart by asking for it.
        if (!The<Store>().Has(key)) return;
        const double seconds = GetDouble(The<Store>(), key);
        // Written as a negated range so that NaN is discarded as well; every comparison with NaN
        // is false.
        if (!(seconds >= 0 && seconds <= static_cast<double>(LatestDate))) return Discard(key, seconds);
        pass.Replace(BattlePassTokensBoosterPurchaseDate{FromUnixSeconds(seconds)});
    }
    static void Save(BattlePassEntity pass, const std::string& key) {
        SetTime(The<Store>(), key, pass.Get<BattlePassTokensBoosterPurchaseDate>().Value);
    }
};

// --- the values

template <class Encoding>
struct BattlePassUserDataSystem : Reactive {
    // The lambda holds a view of the key and not a copy, so the text must outlive the system. The
    // string literals in the table do.
    explicit BattlePassUserDataSystem(std::string_view key)
        : Reactive(Encoding::Trigger(), [key](BattlePassEntity pass) {
              // An entity that is not a pass is skipped, as these keys are meant for passes.
              if (pass.Has<BattlePass>()) Encoding::Save(pass, KeyOf(key, pass));
          }) {}
};

// Plain function pointers let encodings of different types stand in one constexpr array.
struct SavedValue {
    std::string_view Key;  // {0} is the id of the pass
    void (*Restore)(BattlePassEntity pass, const std::string& key);
    void (*AddSystem)(Feature& feature, std::string_view key);
};

template <class Encoding>
constexpr SavedValue Saved(std::string_view key) {
    // The lambda captures nothing, or it would not convert to a function pointer. That is why the
    // key comes in again as a parameter.
    return {key, Encoding::Restore,
            [](Feature& feature, std::string_view key) { feature.Add<BattlePassUserDataSystem<Encoding>>(key); }};
}

// In the order in which they are restored.
constexpr SavedValue SavedValues[] = {
    Saved<SavedLevel>("BattlePass.{0}.Level"),
    Saved<SavedFlag<BattlePassScreenSeen>>(WasMainScreenSeenKey),
    Saved<SavedFlag<BattlePassLastChanceSeen>>("{0}_WasLastChanceSeenKey"),
    Saved<SavedDate<BattlePassPlayerStartDate>>(StartKey),
    Saved<SavedDate<BattlePassPlayerEndDate>>(EndKey),
    Saved<SavedActivity>(WasActiveLastSessionKey),
    Saved<SavedFlag<BattlePassGetAllRewardsIapPurchased>>("{0}_AllRewardsIapPurchased"),
    Saved<SavedBoosterDate>("{0}_TokensBoosterPurchaseDate"),
    Saved<SavedFlag<BattlePassAllRewardsClaimed>>("BattlePass.{0}.AllRewardsClaimed"),
    Saved<SavedTokens>("{0}_TokenAmount"),
    Saved<SavedFlag<BattlePassGoldenTicketIapPurchased>>("{0}_GoldenTicketIapPurchased"),
    Saved<SavedFlag<BattlePassExtraDurationIapPurchased>>("{0}_ExtraDurationIapPurchased"),
};

RewardState StoredState(BattlePassEntity reward) {
    const std::string key = KeyOfState(reward);
    const int state = The<Store>().GetInt(key);
    // Claimed is taken as the highest state. One added after it in the enum would be discarded
    // here unless this bound moves too.
    if (state >= 0 && state <= static_cast<int>(RewardState::Claimed)) return static_cast<RewardState>(state);
    Discard(key, state);
    return RewardState::Locked;
}

}  // namespace

void RestoreBattlePass(BattlePassEntity pass) {
    for (const SavedValue& value : SavedValues) value.Restore(pass, KeyOf(value.Key, pass));
    // Empty rewards are left without a state. If every other reward turns out to be claimed,
    // SetRewardState also sets the all-claimed flag of the pass.
    for (const BattlePassEntity reward : GetAllNonEmptyRewards(IdOf(pass))) SetRewardState(reward, StoredState(reward));
}

// Needs only the id and no pass entity. An end date of zero counts as never begun, whatever the
// start says.
std::optional<StoredDates> DatesOfBattlePass(std::string_view id) {
    const StoredDates dates{GetLong(The<Store>(), ReplaceFirst(StartKey, "{0}", id)),
                            GetLong(The<Store>(), ReplaceFirst(EndKey, "{0}", id))};
    return dates.End == 0 ? std::nullopt : std::optional(dates);
}

// Writes at once, even if the activity has not changed, while the reactive system waits for a
// change.
void SaveActivity(BattlePassEntity pass) { SavedActivity::Save(pass, KeyOf(WasActiveLastSessionKey, pass)); }

void SaveRewardState(BattlePassEntity reward) {
    The<Store>().SetInt(KeyOfState(reward), static_cast<int>(reward.Get<BattlePassRewardState>().Value));
}

// Passes in memory keep their seen flag, so the effect shows after the next restore.
void ClearDevicePrefs() {
    for (const BattlePassEntity pass : GetAllBattlePasses()) The<Store>().Delete(KeyOf(WasMainScreenSeenKey, pass));
}

BattlePassUserDataFeature::BattlePassUserDataFeature() : Feature("BattlePassUserDataFeature") {
    for (const SavedValue& value : SavedValues) value.AddSystem(*this, value.Key);
}
