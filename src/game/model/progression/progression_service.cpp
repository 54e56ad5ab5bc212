/*
 * Answers queries by walking the configured progressions anew on each call; nothing is cached
 * here. ProgressionOf finds the entry of a type, and the queries for its worlds, modes and
 * equivalents build on it. ProgressionTypeOrDefault and IsModeOrEquivalent start from a mode
 * instead and go through PlaceOnProgressions. Entries and worlds are handed out as pointers into
 * the configuration, not as copies.
 */
#include "game/model/progression/progression_service.h"

#include "app/config/config.h"
#include "base/core/enums.h"
#include "base/core/log.h"
#include "game/model/config/trovara_config.h"
#include "game/model/progression/progression_data.h"
#include "game/model/progression/world_progress.h"
#include "game/model/worlds/world_data.h"

static const Logger logger{"Progression"};

namespace {

const std::vector<ProgressionEntry>& Entries() { return Config<TrovaraProgressionConfig>().ProgressionsData; }

// Reached both when the type is not configured and when its list lacks the mode. The caller cannot
// tell this Classic from a real match; only the log shows it.
GameMode ClassicInstead(ProgressionType type, GameMode missing) {
    logger.Error("Cannot find on progression {}, equivalent mode {}", NameOf(type), NameOf(missing));
    return GameMode::Classic;
}

}  // namespace

std::vector<ProgressionType> AllProgressionTypes() {
    std::vector<ProgressionType> types;
    for (const ProgressionEntry& entry : Entries()) types.push_back(entry.ProgressionType);
    return types;
}

const ProgressionEntry* ProgressionOf(ProgressionType type) {
    const auto found = std::ranges::find(Entries(), type, &ProgressionEntry::ProgressionType);
    // The pointer outlives this call because Entries() returns a reference to the configured list,
    // not a copy.
    return found == Entries().end() ? nullptr : &*found;
}

std::vector<const WorldData*> WorldsOnProgression(ProgressionType type) {
    const ProgressionEntry* progression = ProgressionOf(type);
    // This holds for the default type too: without an entry of its own it has no worlds, although
    // its worlds come from another config.
    if (!progression) return {};
    std::vector<const WorldData*> worlds;
    const bool isDefault = type == ProgressionType::Default;
    for (const auto& world : isDefault ? Config<TrovaraConfig>().Worlds : progression->WorldsOnProgression) {
        if (!isDefault || !IsPremium(*world)) worlds.push_back(world.Get());
    }
    return worlds;
}

std::vector<GameMode> ModesOnProgression(ProgressionType type) {
    std::vector<GameMode> modes;
    if (const ProgressionEntry* progression = ProgressionOf(type)) {
        for (const ProgressionGameMode& mode : progression->ModesOnProgression) modes.push_back(mode.Mode);
    }
    return modes;
}

const WorldData* FindWorld(std::string_view id) {
    for (const AssetRef<WorldData>& world : Config<TrovaraConfig>().Worlds) {
        if (world->Id == id) return world.Get();
    }
    return nullptr;
}

ProgressionPlace PlaceOnProgressions(GameMode mode) {
    ProgressionPlace place;
    for (const ProgressionEntry& entry : Entries()) {
        for (const ProgressionGameMode& listed : entry.ModesOnProgression) {
            // There is no break, so a later match overwrites an earlier one. Both pointers are set
            // together, so testing either is enough.
            if (listed.Mode == mode) place = {&entry, &listed};
        }
    }
    return place;
}

ProgressionType ProgressionTypeOrDefault(GameMode mode) {
    const ProgressionEntry* progression = PlaceOnProgressions(mode).Progression;
    return progression ? progression->ProgressionType : ProgressionType::Default;
}

bool IsModeOnMainProgression(GameMode mode) {
    // The empty check has to come first, as front() needs at least one entry.
    return !Entries().empty() &&
           std::ranges::find(Entries().front().ModesOnProgression, mode, &ProgressionGameMode::Mode) !=
               Entries().front().ModesOnProgression.end();
}

bool IsModeOrEquivalent(GameMode mode, GameMode onDefaultProgression) {
    if (mode == onDefaultProgression) return true;
    const ProgressionGameMode* listed = PlaceOnProgressions(mode).Mode;
    // Works in one direction only: ClassicNight passes for Classic, but Classic does not pass for
    // ClassicNight.
    return listed && listed->EquivalentOnDefaultProgression == onDefaultProgression;
}

GameMode EquivalentOnProgression(GameMode onDefaultProgression, ProgressionType type) {
    if (const ProgressionEntry* progression = ProgressionOf(type)) {
        for (const ProgressionGameMode& mode : progression->ModesOnProgression) {
            // If several modes share an equivalent, the first one listed wins.
            if (mode.EquivalentOnDefaultProgression == onDefaultProgression) return mode.Mode;
        }
    }
    return ClassicInstead(type, onDefaultProgression);
}

GameMode EquivalentOnDefaultProgression(GameMode mode, ProgressionType type) {
    if (const ProgressionEntry* progression = ProgressionOf(type)) {
        for (const ProgressionGameMode& listed : progression->ModesOnProgression) {
            if (listed.Mode == mode) return listed.EquivalentOnDefaultProgression;
        }
    }
    return ClassicInstead(type, mode);
}
