#include "game/economy/widgets/register.h"

#include "app/startup/registry.h"
#include "game/economy/widgets/banner.h"
#include "game/economy/widgets/chest_view.h"
#include "game/economy/widgets/currency_panel.h"
#include "game/economy/widgets/dots_and_stars.h"
#include "game/economy/widgets/reward_tip.h"
#include "game/economy/widgets/stuck_highlight.h"

void RegisterWidgets(Registry& registry) {
    registry.AddView<ChestView>();
    registry.AddView<CurrencyPanel>();
    registry.AddView<HighlightWhenUncollectedItems>();
    registry.AddView<PageDots>();
    registry.AddView<RewardTip>();
    registry.AddView<SlidingBanner>();
    registry.AddView<StarsView>();
}
