/*
 * Adds the view classes to the interface by their types, and keeps nothing itself. RewardTip is
 * among them because ShowRewardTip asks the interface for a view of that name and fills it only if
 * it has that class.
 */
#include "game/economy/widgets/widgets.h"

#include "engine/canvas/interface.h"
#include "game/economy/widgets/banner.h"
#include "game/economy/widgets/chest_view.h"
#include "game/economy/widgets/currency_panel.h"
#include "game/economy/widgets/dots_and_stars.h"
#include "game/economy/widgets/reward_tip.h"
#include "game/economy/widgets/stuck_highlight.h"

void AddWidgets(Interface& interface) {
    interface.AddClass<ChestView>();
    interface.AddClass<CurrencyPanel>();
    interface.AddClass<HighlightWhenUncollectedItems>();
    interface.AddClass<PageDots>();
    interface.AddClass<RewardTip>();
    interface.AddClass<SlidingBanner>();
    interface.AddClass<StarsView>();
}
