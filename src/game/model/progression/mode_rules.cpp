/*
 * Keeps each mode's rules as a record in the game context and looks them up by mode. Without a
 * game or a matching record, readers get a shared empty value, so the reference stays usable.
 */
#include "game/model/progression/mode_rules.h"

#include "ecs/contexts.h"

struct ModeRulesRecord {
    static constexpr ecs::Row Row{.Context = In::Game, .Name = "ModeRules", .Lookup = ecs::Lookup::One};
    GameMode Mode = GameMode::None;
    ModeRules Value;
};

void SetModeRules(GameMode mode, ModeRules rules) { Game().Create(ModeRulesRecord{mode, std::move(rules)}); }

const ModeRules& RulesOfMode(GameMode mode) {
    static const ModeRules none;
    GameContext* game = Maybe<GameContext>();  // the content check runs without a game
    const GameEntity own = game ? game->FindBy<ModeRulesRecord>(mode) : GameEntity();
    return own ? own.Get<ModeRulesRecord>().Value : none;
}
