#include "game/modes/journey/journey_feature.h"

#include "game/map/collect_rule.h"
#include "game/modes/journey/orders.h"

namespace {

class JourneyCollectRule : public CollectRule {
public:
    bool CanBeTapped(GameEntity item) const override { return bool(OrderFor(item)); }
    bool Accept(GameEntity item) const override { return ServeOrder(item); }
};

}  // namespace

JourneyModeFeature::JourneyModeFeature() : Feature("JourneyModeFeature") {
    Add<CollectRuleSystem>(GameMode::Journey, std::make_shared<JourneyCollectRule>());
}
