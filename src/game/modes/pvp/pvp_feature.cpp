#include "game/modes/pvp/pvp_feature.h"

#include "game/map/collect_rule.h"
#include "game/modes/pvp/pvp_records.h"

namespace {

class PvpCollectRule : public CollectRule {
public:
    bool IsCollecting() const override {
        const PvpActiveGameState* match = The<GameContext>().Find<PvpActiveGameState>();
        return match && match->Value == PvpGameState::Collecting;
    }
};

}  // namespace

PvpFeature::PvpFeature() : Feature("PvpFeature") {
    Add<CollectRuleSystem>(GameMode::Pvp, std::make_shared<PvpCollectRule>());
}
