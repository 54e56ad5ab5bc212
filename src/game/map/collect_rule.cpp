/*
 * Stores each mode's rule as a game record and looks up the one for the current map's mode.
 */
#include "game/map/collect_rule.h"

#include "game/map/map_service.h"
#include "game/model/modes/game_mode_data.h"
#include "game/model/worlds/world_data.h"

struct CollectRuleOfMode {
    static constexpr ecs::Row Row{.Context = In::Game, .Name = "CollectRuleOfMode", .Lookup = ecs::Lookup::One};
    GameMode Mode = GameMode::None;
    std::shared_ptr<const CollectRule> Rule;
};

const CollectRule& CurrentCollectRule() {
    // Static, because callers receive a reference that must outlive this call. It serves when
    // there is no map or no record for its mode.
    static const CollectRule usual;
    const MapData* map = CurrentMap();
    const GameEntity own = map ? Game().FindBy<CollectRuleOfMode>(ModeOf(*map).Type) : GameEntity();
    return own ? *own.Get<CollectRuleOfMode>().Rule : usual;
}

void CollectRuleSystem::Initialise(GameContext& game) { game.Create(CollectRuleOfMode{mode, rule}); }
