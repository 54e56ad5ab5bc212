/*
 * Runs the home screen: builds the row of tab buttons, creates a page when its tab is first
 * opened, and brings pages to the front, with or without a slide. A change of tab goes through
 * MoveToTab, which gets the page or its lock from PageOf and then updates open and front. Events
 * on the screen's entity and the app context lead back to ShowTabs, Refresh or RemakePages. After
 * a short pause the screen opens a popup that is due, provided nothing else stands in front.
 */
#include "game/menu/home/main_menu_view.h"

#include <algorithm>

#include "base/core/log.h"
#include "base/records/fields.h"
#include "engine/canvas/canvas.h"
#include "engine/canvas/interface.h"
#include "engine/canvas/tree/theme.h"
#include "engine/tween/tween.h"
#include "game/economy/automatic_popups/automatic_popups.h"
#include "game/level/hud/no_ads_button.h"
#include "game/level/navigation/main_menu_service.h"
#include "game/map/map_records.h"
#include "game/map/sessions/interruption_records.h"
#include "game/menu/home/tab_screen.h"
#include "game/model/menus/ui_slots.h"
#include "ui/queue/popup_queue.h"
#include "ui/texts/localization.h"

static const Logger logger{"Home"};

template <class F>
void Fields(F& f, TabRow& r) {
    f("Title", r.Title);
    f("Icon", r.Icon);
    f("HasNews", r.HasNews);
}

void TrovaraMainMenuView::Describe(Names& names) {
    names("HasSteps", HasSteps)("Tabs", Tabs)("Pages", Pages);
    names("ChangeTab", &TrovaraMainMenuView::ChangeTab)("GoBackOneStep", &TrovaraMainMenuView::GoBackOneStep);
}

void TrovaraMainMenuView::OnLinked() {
    if (NoAdsButton* noAds = FindPart<NoAdsButton>()) noAds->Setup(NoAdsButtonPlace::main_menu);

    GameContext& game = Game();
    game.Replace(MainMenuNavigationSteps{});  // drops steps left over from an earlier home screen
    if (const GameEntity closing = game.Holder<HomeVisit>()) closing.Remove<HomeVisit>();
    const GameEntity home = LinkedEntity();
    // Captures the entity rather than this and looks the view up at each call, so a missing view
    // simply gives false.
    home.Add(HomeVisit{[home] {
        const auto* view = ViewOf<TrovaraMainMenuView>(home);
        return view && view->IsHomePageInFront();
    }});
    stepBack.emplace(*this, [this] { GoBackOneStep(); });
    ShowTabs();
    // The first move must not slide: open is empty and front still null, and a slide reads both.
    MoveToWantedTab(false);
    // These end with the entity, so they do not reach a screen that slides away.
    Listeners.On<Added<MainMenuTabDisplayed>>(home, [this] { ShowTabs(); });
    Listeners.On<Added<MainMenuNavigationSteps>>(home, [this] { ShowSteps(); });
    Listeners.On<Added<ForceMoveToActiveMainMenuUiTab>>(home, [this] { MoveToWantedTab(true); });
    Listeners.On<Added<UiSlotsChanged>>(home, [this] { Refresh(); });
    Listeners.On<Added<ModalStack>>(The<AppContext>(), [this] { AskForPopups(); });
    Listeners.On<Added<LocalizationRecord>>(The<AppContext>(), [this] { RemakePages(); });
}

void TrovaraMainMenuView::OnRebuilt() {
    ModalStageView::OnRebuilt();
    if (!LinkedEntity()) return;  // the screen slides away
    if (NoAdsButton* noAds = FindPart<NoAdsButton>()) noAds->Setup(NoAdsButtonPlace::main_menu);
    RemakePages();
}

// Their cards also show texts that code has put together, which do not follow a change of the language.
void TrovaraMainMenuView::RemakePages() {
    if (!LinkedEntity()) return;  // the screen slides away
    // The maps are emptied before the views end, so MoveToTab finds no entries and builds fresh
    // pages.
    for (auto* views : {&pages, &locks}) {
        for (const auto& [tab, page] : std::exchange(*views, {})) OwnCanvas().End(*page);
    }
    // front points to an ended page here, so this move must not slide; MoveToTab then replaces it.
    MoveToTab(*open, false);
}

void TrovaraMainMenuView::Refresh() {
    ShowTabs();
    // IndexOf gives 0 for a tab without a row, so the type is compared again: if the open tab is
    // gone, row 0 has another type and Home is taken.
    const UiTab tab = Tabs[IndexOf(*open)].Type == open ? *open : UiTab::Home;  // its tab may have been hidden
    // For the same tab PageOf may now answer with the page instead of its lock, or the reverse. It
    // also brings a lock's progress up to date.
    if (&PageOf(tab) != front) MoveToTab(tab, false);
    AskForPopups();
}

// --- pages

void TrovaraMainMenuView::ShowTabs() {
    std::vector<GameEntity> tabs = Game().Group(All<MainMenuTab, MainMenuTabDisplayed>()).Entities();
    std::erase_if(tabs, [](GameEntity tab) {
        return !tab.Get<MainMenuTabDisplayed>().Value || !RulesOfTab(tab.Get<MainMenuTab>().TabType).Shows();
    });
    std::ranges::sort(tabs, {}, [](GameEntity tab) { return tab.Get<MainMenuTabSortingOrder>().Value; });
    std::vector<TabRow> rows;
    for (const GameEntity tab : tabs) {
        const TabData& data = *tab.Get<MainMenuTab>().Data;
        rows.push_back({"@" + data.TitleKey, data.IconRef.Key, data.Type, RulesOfTab(data.Type).ShowsNews()});
    }
    Tabs.Show(std::move(rows));
    if (open) Tabs.Row(IndexOf(*open)).SetOn(true);
}

void TrovaraMainMenuView::ChangeTab(const Act& act) { MoveToTab(Tabs[act.Row].Type, true); }

int TrovaraMainMenuView::IndexOf(UiTab tab) const {
    for (int i = 0; i < Tabs.Count(); ++i) {
        if (Tabs[i].Type == tab) return i;
    }
    return 0;
}

void TrovaraMainMenuView::MoveToWantedTab(bool animated) {
    ActiveMainUiTab& wanted = Game().Get<ActiveMainUiTab>();
    // The target is taken out, so it serves one move; the wanted tab itself stays.
    MoveToTab(wanted.Value, animated, std::exchange(wanted.Target, {}));
}

void TrovaraMainMenuView::MoveToTab(UiTab tab, bool animated, const HomeTarget& target) {
    Game().Replace(CurrentActiveMainMenuUiTab{tab});
    View& page = PageOf(tab);
    const bool slides = animated && open != tab;
    // Drops a slide that is still running, whose OnDone could otherwise hide a page that has just
    // come back.
    slide.Reopen(Life);
    for (const auto* views : {&pages, &locks}) {
        for (const auto& [type, other] : *views) {
            // During a slide the old page stays visible too, until its tween is done.
            other->SetShown(other == &page || (slides && other == front));
            other->Root().SetShift({});
        }
    }
    // Must come before open and front change, as both still describe the old page. From row 0 to
    // row 2 the side is 1, and on the way back it is -1.
    if (slides) SlideTo(page, IndexOf(tab) > IndexOf(*open) ? 1 : -1);
    open = tab;
    front = &page;
    if (NoAdsButton* noAds = FindPart<NoAdsButton>()) noAds->RefreshVisibility();

    // A page that lacks a part must not keep the home screen from opening.
    TabScreen* const screen = dynamic_cast<TabScreen*>(&page);
    // A PageLockView is no TabScreen, so the cast gives null and a locked page gets no call.
    if (screen) Guarded(logger, page.TemplateName(), [&] { screen->OnForeground(target); });
    ShowTabs();
    ShowSteps();
    // front is already set, so a Refresh that follows from this finds its page in place and does
    // not move again.
    RefreshUiSlots();
}

// The new page comes from the side on which its tab stands, and the old one makes room.
void TrovaraMainMenuView::SlideTo(View& page, float side) {
    const TransitionStyle transition = The<Interface>().CurrentTheme().TransitionOf("screenSlide");
    // With a width of 1000 and side -1, the new page starts at -1000 and moves to 0, while the old
    // one goes from 0 to 1000.
    const Vec2 width{Pages.Bounds().Width() * side, 0};
    View& old = *front;
    page.Root().SetShift(width);
    The<Tweens>().To<WidgetShift>({slide, page.Root()}, {}, transition.Seconds).Curve(ease::OutCubic).On(Time::Real);
    The<Tweens>()
        .To<WidgetShift>({slide, old.Root()}, -width, transition.Seconds)
        .Curve(ease::OutCubic)
        .On(Time::Real)
        .OnDone([&old] { old.SetShown(false); });
}

View& TrovaraMainMenuView::PageOf(UiTab tab) {
    const TabData& data = *Game().FindBy<MainMenuTab>(tab).Get<MainMenuTab>().Data;
    const std::optional<PageLock> lock = RulesOfTab(tab).CurrentLock();
    View*& page = lock ? locks[tab] : pages[tab];
    if (!page) page = &MakePage(lock ? "PageLockView" : data.ScreenTemplate.Key);
    if (lock) dynamic_cast<PageLockView&>(*page).Setup(data.TitleKey, lock);
    return *page;
}

View& TrovaraMainMenuView::MakePage(std::string_view templateName) {
    View& page = OwnCanvas().Make(templateName, Pages);
    StageView* const view = dynamic_cast<StageView*>(&page);
    if (view) Guarded(logger, templateName, [&] { view->Link(LinkedEntity()); });
    return page;
}

// --- going back

void TrovaraMainMenuView::ShowSteps() { HasSteps = !Game().Get<MainMenuNavigationSteps>().Value.empty(); }

void TrovaraMainMenuView::GoBackOneStep() {
    // Steps go first, through the free function. The :: matters, because the plain name would call
    // this method again.
    if (HasSteps) {
        ::GoBackOneStep();
    } else if (open != UiTab::Home) {
        MoveToTab(UiTab::Home, true);
    }
}

// --- popups that open by themselves

bool TrovaraMainMenuView::IsHomePageInFront() const {
    GameContext& game = Game();
    if (open != UiTab::Home || !TakesInput() || game.Has<ActiveTutorial>() || game.Has<LevelLoading>()) return false;
    const bool isLeaving = !game.Group(All<HomeRequest>()).IsEmpty() || !game.Group(All<LoadMapRequest>()).IsEmpty();
    if (isLeaving || !game.Group(All<QueuedPopup>().None<Destroyed>()).IsEmpty()) return false;
    // Exactly this screen may be in the modal list; one more entry means that something covers it.
    return game.Group(All<ModalCategoryRecord>().None<Destroyed>()).Entities() == std::vector{LinkedEntity()};
}

void TrovaraMainMenuView::AskForPopups() {
    // A new request restarts the wait: asked at 0 and again at 0.3 seconds, the check comes at
    // 0.7.
    asking.Reopen(WhileLinked);
    OpenPopupWhenReady(asking).Forget();
}

// The pause lets the page or the last popup settle, and lets a tap's own popup come first.
Task<> TrovaraMainMenuView::OpenPopupWhenReady(Scope&) {
    co_await Seconds(0.4);
    // Checked after the pause, since a popup, a tutorial or a map load may have started in the
    // meantime.
    if (IsHomePageInFront()) OpenDueHomePopup();
}
