// How a mode changes what a tap finds. The mode's feature hands its rule to the map, which knows no mode by name:
//
//     Add<CollectRuleSystem>(GameMode::Journey, std::make_shared<JourneyCollectRule>());
#pragma once

#include <memory>

#include "ecs/contexts.h"
#include "game/model/modes/game_mode.h"

// The defaults are the rule of every mode that has none of its own: whatever is tapped is found.
class CollectRule {
public:
    virtual ~CollectRule() = default;

    // While this is false, taps find nothing but hidden coins.
    virtual bool IsCollecting() const { return true; }
    // A finger passes through an item for which this is false.
    virtual bool CanBeTapped(GameEntity) const { return true; }
    // Called for a tapped item. Returns whether it is found; if not, it can be tapped again.
    virtual bool Accept(GameEntity) const { return true; }
    // Whether the mode wants this item now. While it is collecting, a tap on another one is a wrong tap.
    virtual bool IsAskedFor(GameEntity) const { return true; }
    // False for a mode that decides itself when it is over: the last find then completes nothing and pays nothing.
    virtual bool LastFindCompletesMap() const { return true; }
    virtual bool SavesFinds() const { return true; }
};

// The rule of the mode in play, or the default rule where the mode has none or no map is played.
const CollectRule& CurrentCollectRule();

// Registers the rule for one mode when the game starts.
class CollectRuleSystem {
public:
    CollectRuleSystem(GameMode mode, std::shared_ptr<const CollectRule> rule) : mode(mode), rule(std::move(rule)) {}
    void Initialise(GameContext& game);

private:
    GameMode mode;
    std::shared_ptr<const CollectRule> rule;
};
