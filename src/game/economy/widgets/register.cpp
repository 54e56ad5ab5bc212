/*
 * Adds the view classes of the shared widgets to the registry by their types. It has to run before
 * a screen that nests one of them is created, as the widgets test does for
 * HighlightWhenUncollectedItems. BoosterItem is registered beside its base RewardViews, because
 * templates can use either one.
 */
#include "game/economy/widgets/register.h"

#include "app/startup/registry.h"
#include "game/economy/widgets/banner.h"
#include "game/economy/widgets/bullets_and_stars.h"
#include "game/economy/widgets/buy_button.h"
#include "game/economy/widgets/chest_view.h"
#include "game/economy/widgets/currency_panel.h"
#include "game/economy/widgets/stuck_highlight.h"
#include "game/economy/widgets/tooltip_product_rewards_view.h"

void RegisterWidgets(Registry& registry) {
    registry.AddView<AdventureModeStarGroupView>();
    registry.AddView<AdventureModeStarView>();
    registry.AddView<BoosterItem>();
    registry.AddView<BuyButton>();
    registry.AddView<ChestView>();
    registry.AddView<CurrencyPanel>();
    registry.AddView<HighlightWhenUncollectedItems>();
    registry.AddView<PaginationBulletGroup>();
    registry.AddView<RewardViews>();
    registry.AddView<ToolTipProductRewardsView>();
    registry.AddView<UISlidingBannerView>();
    registry.AddView<StarsView>();
}
