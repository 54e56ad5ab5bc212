/*
 * Answers progress questions for the entries of a page of worlds and keeps the sections of the
 * Home page. An entry looks its classic map up anew on each call, so its answers follow the
 * progress. Sections live as entities in the game context, from which ShownHomeSections copies
 * those whose rules allow them.
 */
#include "game/economy/world_cards/level_tab_data.h"

#include <algorithm>

#include "ecs/contexts.h"
#include "game/model/menus/ui_slots.h"
#include "game/model/progression/world_progress.h"
#include "game/model/worlds/world_data.h"

bool HomeLevelTabElementData::IsStarted() const {
    const MapData* map = ClassicMap(*World, ProgressionType);
    // A world without a classic map on this progression counts as not started, and below as not
    // completed.
    return map && ::IsStarted(*map);
}
bool HomeLevelTabElementData::IsCompleted() const {
    const MapData* map = ClassicMap(*World, ProgressionType);
    return map && ::IsCompleted(*map);
}
bool HomeLevelTabElementData::IsUnlocked() const { return ::IsUnlocked(*World, ProgressionType); }

void HomeLevelTabSectionData::AddLevels(const std::vector<const WorldData*>& worlds, const GameModeData* mode,
                                        ProgressionType type) {
    for (const WorldData* world : worlds) AddLevel(*world, mode, type);
}

HomeLevelTabElementData& HomeLevelTabSectionData::AddLevel(const WorldData& world, const GameModeData* mode,
                                                           ProgressionType type, CustomHomeLevelData custom) {
    // The arguments fill the aggregate in the order of its fields. The returned reference lasts
    // only until LevelsData grows again.
    return LevelsData.emplace_back(&world, mode, type, std::move(custom));
}

// With entries completed, open, locked this gives the second; with completed, locked it falls back
// to the last, although that is locked. The pointer leads into LevelsData, and is null for an
// empty section.
const HomeLevelTabElementData* HomeLevelTabSectionData::Current() const {
    if (LevelsData.empty()) return nullptr;
    const auto next = std::ranges::find_if(
        LevelsData, [](const HomeLevelTabElementData& level) { return level.IsUnlocked() && !level.IsCompleted(); });
    return next == LevelsData.end() ? &LevelsData.back() : &*next;
}

void AddHomeSection(HomeSection section) {
    Game().Create(std::move(section));
    RefreshUiSlots();
}

std::vector<HomeSection> ShownHomeSections() {
    std::vector<HomeSection> sections;
    for (const GameEntity entity : Game().Group(All<HomeSection>())) {
        if (entity.Get<HomeSection>().Rules.Shows()) sections.push_back(entity.Get<HomeSection>());
    }
    // Sections with the same Order keep the sequence in which the group gave them.
    std::ranges::stable_sort(sections, {}, &HomeSection::Order);
    return sections;
}
