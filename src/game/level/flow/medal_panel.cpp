/*
 * Shows a medal or an empty slot for each playable map of the completed map's world. Setup gathers
 * the maps on the same progression, makes sure that the given one is among them, and turns each
 * into a row that Show hands to the list.
 */
#include "game/level/flow/medal_panel.h"

#include <algorithm>

#include "base/records/fields.h"
#include "game/model/modes/game_mode_data.h"
#include "game/model/progression/progression_service.h"
#include "game/model/progression/world_progress.h"
#include "game/model/worlds/world_data.h"

template <class F>
void Fields(F& f, MedalRow& r) {
    f("Icon", r.Icon);
    f("IsWon", r.IsWon);
}

void LevelMedalPanel::Setup(const MapData& map) {
    std::vector<const MapData*> maps = PlayableMaps(*map.WorldData, ProgressionTypeOrDefault(ModeOf(map).Type));
    // The elite hunt takes the classic map's place as soon as that is complete, which is just when its medal is won.
    if (std::ranges::find(maps, &map) == maps.end()) maps.insert(maps.begin(), &map);
    std::vector<MedalRow> medals;
    for (const MapData* other : maps) {
        const GameModeData& mode = ModeOf(*other);
        const bool isWon = IsCompleted(*other);
        // A mode without a picture of its own for this state falls back to its icon.
        const AssetRef<Picture>& own = isWon ? mode.MedalSprite : mode.MedalSlotSprite;
        medals.push_back({own ? own.Key : mode.Icon.Key, isWon});
    }
    Show(std::move(medals));
}

void LevelMedalPanel::Show(std::vector<MedalRow> medals) {
    // Read before the move below empties the vector.
    HasSeveral = medals.size() > 1;
    Medals.Show(std::move(medals));
}
