/*
 * Fills the store tab whenever it comes to the foreground and marks the tab with news while a free
 * gift is waiting. The view is registered separately from the rule for the news.
 */
#include "game/menu/store_tab/store_tab.h"

#include "app/startup/registry.h"
#include "game/economy/coins/coins_service.h"
#include "game/economy/store/store_content.h"
#include "game/economy/store/store_view.h"
#include "game/level/navigation/home_records.h"
#include "game/menu/home/tab_screen.h"
#include "services/purchases/iap_service.h"

namespace {

class TabSwipeShop : public TabScreen {
public:
    void Describe(Names& names) override { names("Scroller", Scroller); }

    void OnForeground(const HomeTarget& target) override {
        The<IapService>().Initialize().Forget();  // the device may have been offline until now
        StoreView& store = *Part<StoreView>();
        store.Setup();
        // Comes after Setup, which prepares the store's content. Any other target leaves the
        // scroll position alone.
        if (target.Section == CoinsSection) store.ScrollToSection(WhileOn, Scroller, CoinsSectionUuid).Forget();
    }

private:
    Widget Scroller;
};

bool HasGiftWaiting() {
    // The gift counts only while both the currency and the daily gift are enabled, even if one is
    // ready.
    return IsCurrencyEnabled() && IsDailyFreeCoinGiftEnabled() && IsDailyFreeCoinGiftReadyOnStore();
}

}  // namespace

void InitializeStoreTabSystem::Initialise() { SetTabRules(UiTab::Store, {.HasNews = HasGiftWaiting}); }

void RegisterStoreTab(Registry& registry) { registry.AddView<TabSwipeShop>(); }
