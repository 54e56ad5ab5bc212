#include "game/menu/home/main_menu_view.h"

#include <algorithm>

#include "base/records/fields.h"
#include "engine/canvas/canvas.h"
#include "engine/canvas/interface.h"
#include "engine/canvas/theme.h"
#include "engine/tween/tween.h"
#include "game/level/hud/no_ads_button.h"
#include "game/level/navigation/main_menu_service.h"
#include "game/menu/home/tab_screen.h"

template <class F>
void Fields(F& f, TabRow& r) {
    f("Title", r.Title);
    f("Icon", r.Icon);
}

void TrovaraMainMenuView::Describe(Names& names) {
    names("HasSteps", HasSteps)("Tabs", Tabs)("Pages", Pages);
    names("ChangeTab", &TrovaraMainMenuView::ChangeTab)("GoBackOneStep", &TrovaraMainMenuView::GoBackOneStep);
}

void TrovaraMainMenuView::OnLinked() {
    Part<NoAdsButton>()->Setup(NoAdsButtonPlace::main_menu);

    GameContext& game = The<GameContext>();
    game.Replace(MainMenuNavigationSteps{});  // drops steps left over from an earlier home screen
    ShowTabs();
    ShowSteps();
    OpenTab(game.Get<ActiveMainUiTab>().Value, false);
    Heard.On<Added<MainMenuTabDisplayed>>(game, [this] { ShowTabs(); });
    Heard.On<Added<MainMenuNavigationSteps>>(game, [this] { ShowSteps(); });
    Heard.On<Added<ForceMoveToActiveMainMenuUiTab>>(
        game, [this] { OpenTab(The<GameContext>().Get<ActiveMainUiTab>().Value, true); });
}

// --- pages

void TrovaraMainMenuView::ShowTabs() {
    std::vector<GameEntity> tabs = The<GameContext>().Group(All<MainMenuTab, MainMenuTabDisplayed>()).Entities();
    std::erase_if(tabs, [](GameEntity tab) { return !tab.Get<MainMenuTabDisplayed>().Value; });
    std::ranges::sort(tabs, {}, [](GameEntity tab) { return tab.Get<MainMenuTabSortingOrder>().Value; });
    std::vector<TabRow> rows;
    for (const GameEntity tab : tabs) {
        const TabData& data = *tab.Get<MainMenuTab>().Data;
        rows.push_back({"@" + data.TitleKey, data.IconRef.Key, data.Type});
    }
    Tabs.Show(std::move(rows));
    if (open) Tabs.Row(IndexOf(*open)).SetOn(true);
}

void TrovaraMainMenuView::ChangeTab(const Act& act) { OpenTab(Tabs[act.Row].Type, true); }

int TrovaraMainMenuView::IndexOf(UiTab tab) const {
    for (int i = 0; i < Tabs.Count(); ++i) {
        if (Tabs[i].Type == tab) return i;
    }
    return 0;
}

void TrovaraMainMenuView::OpenTab(UiTab tab, bool animated) {
    The<GameContext>().Replace(CurrentActiveMainMenuUiTab{tab});
    Tabs.Row(IndexOf(tab)).SetOn(true);
    View& page = PageOf(tab);
    slide.Reopen(Life);
    for (const auto& [type, other] : pages) {
        other->SetOn(type == tab || (animated && type == open));
        other->Root().SetShift({});
    }
    if (animated && open != tab) SlideTo(page, IndexOf(tab) > IndexOf(*open) ? 1 : -1);
    open = tab;
    Part<NoAdsButton>()->RefreshVisibility();

    HomeTarget target;
    if (const HomeTarget* given = LinkedEntity().Find<HomeTarget>()) {
        target = *given;
        LinkedEntity().Remove<HomeTarget>();
    }
    if (TabScreen* screen = dynamic_cast<TabScreen*>(&page)) screen->OnForeground(target);
}

// The new page comes from the side on which its tab stands, and the old one makes room.
void TrovaraMainMenuView::SlideTo(View& page, float side) {
    const ThemeMotion motion = The<Interface>().CurrentTheme().MotionOf("screenSlide");
    const Vec2 width{Pages.Bounds().Width() * side, 0};
    View& old = *pages.at(*open);
    page.Root().SetShift(width);
    The<Tweens>().To<WidgetShift>({slide, page.Root()}, {}, motion.Seconds).Curve(ease::OutCubic).On(Time::Real);
    The<Tweens>()
        .To<WidgetShift>({slide, old.Root()}, -width, motion.Seconds)
        .Curve(ease::OutCubic)
        .On(Time::Real)
        .OnDone([&old] { old.SetOn(false); });
}

View& TrovaraMainMenuView::PageOf(UiTab tab) {
    View*& page = pages[tab];
    if (!page) {
        const TabData& data = *The<GameContext>().FindBy<MainMenuTab>(tab).Get<MainMenuTab>().Data;
        page = &On().Make(data.ScreenTemplate.Key, Pages);
        if (StageView* view = dynamic_cast<StageView*>(page)) view->Link(LinkedEntity());
    }
    return *page;
}

// --- steps deeper into a page

void TrovaraMainMenuView::ShowSteps() {
    HasSteps = !The<GameContext>().Get<MainMenuNavigationSteps>().Value.empty();
    stepBack.reset();
    if (HasSteps) stepBack.emplace([] { ::GoBackOneStep(); });
}

void TrovaraMainMenuView::GoBackOneStep() { ::GoBackOneStep(); }
