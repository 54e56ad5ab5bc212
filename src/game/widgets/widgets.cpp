#include "game/widgets/widgets.h"

#include "engine/canvas/interface.h"
#include "game/widgets/banner.h"
#include "game/widgets/chest_view.h"
#include "game/widgets/dots_and_stars.h"
#include "game/widgets/reward_tip.h"

void AddWidgets(Interface& interface) {
    interface.AddClass<ChestView>();
    interface.AddClass<PageDots>();
    interface.AddClass<RewardTip>();
    interface.AddClass<SlidingBanner>();
    interface.AddClass<StarsView>();
}
