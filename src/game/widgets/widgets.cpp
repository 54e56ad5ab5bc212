/*
 * Makes the widget classes that several screens can use, such as chests, currency panels, page
 * dots and stars, known to the interface; a new class of this kind is added to the list here.
 */
#include "game/widgets/widgets.h"

#include "engine/canvas/interface.h"
#include "game/widgets/banner.h"
#include "game/widgets/chest_view.h"
#include "game/widgets/currency_panel.h"
#include "game/widgets/dots_and_stars.h"
#include "game/widgets/reward_tip.h"
#include "game/widgets/stuck_highlight.h"

void AddWidgets(Interface& interface) {
    interface.AddClass<ChestView>();
    interface.AddClass<CurrencyPanel>();
    interface.AddClass<HighlightWhenUncollectedItems>();
    interface.AddClass<PageDots>();
    interface.AddClass<RewardTip>();
    interface.AddClass<SlidingBanner>();
    interface.AddClass<StarsView>();
}
