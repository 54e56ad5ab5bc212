/*
 * Fills the home page from the sections that are shown and scrolls it to the card that matters.
 * Opening, a tap on the strip, a purchase or a turn of the screen all end in Refresh, which reads
 * the sections anew and passes the chosen one's worlds to a panel of cards. Opening a section also
 * starts a task that scrolls once the layout is known and parts the clouds of a world that has
 * just opened. The section id is the state that lasts between refreshes; locks and card data are
 * read again each time.
 */
#include "game/menu/home/level_tab.h"

#include <algorithm>

#include "base/records/fields.h"
#include "engine/canvas/canvas.h"
#include "engine/canvas/interface.h"
#include "game/economy/all_maps_access/all_maps_access.h"
#include "game/economy/map_purchases/map_purchases.h"
#include "game/economy/world_cards/level_grid_element.h"
#include "game/level/navigation/home_records.h"
#include "game/model/menus/ui_slots.h"
#include "game/model/progression/game_mode_rules.h"
#include "game/model/progression/progression_service.h"
#include "game/model/progression/world_progress.h"
#include "game/model/worlds/map_user_data.h"
#include "game/model/worlds/world_data.h"
#include "ui/modals/modal_stage_view.h"

void AddMainSection() {
    // Data is a function and not a value, so each refresh lists the worlds as they stand then.
    AddHomeSection({.Id = std::string(MainSection), .Data = [] {
                        HomeLevelTabSectionData data{.TabTitle = "Home.Title", .TabSprite{"home-day"}};
                        data.AddLevels(WorldsOnProgression(ProgressionType::Default), FindMode(GameMode::Classic),
                                       ProgressionType::Default);
                        return data;
                    }});
    // The dot on the tab stands for all sections that are shown: news in one of them is enough.
    SetTabRules(UiTab::Home, {.HasNews = [] {
                    return std::ranges::any_of(ShownHomeSections(),
                                               [](const HomeSection& section) { return section.Rules.ShowsNews(); });
                }});
}

// A hidden widget hides all below it, so the walk stops there. It also stops at a card, whose own
// children are not searched, and leaves out a card that has no map.
static void CollectCards(Widget widget, std::vector<HomeLevelGridElement*>& cards) {
    if (!widget.IsShown()) return;
    if (auto* card = dynamic_cast<HomeLevelGridElement*>(widget.Owner())) {
        if (card->Map()) cards.push_back(card);
        return;
    }
    for (int i = 0; i < widget.ChildCount(); ++i) CollectCards(widget.Child(i), cards);
}

std::vector<HomeLevelGridElement*> CardsIn(const View& view) {
    std::vector<HomeLevelGridElement*> cards;
    CollectCards(view.Root(), cards);
    return cards;
}

// Goes from left to right and takes two cards where neither is the large one, otherwise one wide
// card. With 6 cards and 2 large: 0 and 1 pair, 2 is wide, 3 and 4 pair, and 5 is wide as it has
// no neighbour. A large of -1 matches no card.
std::vector<bool> WideCards(int cards, int large) {
    std::vector<bool> wide(static_cast<std::size_t>(cards));
    for (int first = 0; first < cards;) {
        const bool isPair = first != large && first + 1 != large && first + 1 < cards;
        if (!isPair) wide[static_cast<std::size_t>(first)] = true;
        first += isPair ? 2 : 1;
    }
    return wide;
}

void HomeLevelsPanel::Setup(const HomeLevelTabSectionData& section) {
    const HomeLevelTabElementData* next = section.Current();
    const int worlds = static_cast<int>(section.LevelsData.size());
    // Current returns a pointer into LevelsData, so the difference is its index. The index is kept
    // because the section is only lent for this call. -1 means that there is no world.
    current = next ? static_cast<int>(next - section.LevelsData.data()) : -1;

    std::vector<LevelSlot> slots;
    for (const bool isWide : WideCards(worlds, current)) slots.push_back({isWide});
    // A landscape page has more columns, and the others flow round the large card.
    for (int i = 0; The<Interface>().IsLandscape() && i < worlds; ++i) {
        slots[static_cast<std::size_t>(i)].IsWide = i == current;
    }
    // The rows must exist before Card can reach them below.
    Levels.Show(std::move(slots));
    for (int i = 0; i < worlds; ++i) {
        // A row that is kept from the last refresh is linked already and only gets new data.
        if (!Card(i).LinkedEntity()) Card(i).Link(LinkedEntity());
        Card(i).Setup(section.LevelsData[static_cast<std::size_t>(i)], i == current);
    }
}

// The index must be that of a shown row. The cast to a reference throws if the template of the row
// is not a card.
HomeLevelGridElement& HomeLevelsPanel::Card(int index) const {
    return dynamic_cast<HomeLevelGridElement&>(*Levels.Row(index).Owner());
}
HomeLevelGridElement* HomeLevelsPanel::CurrentCard() const { return current < 0 ? nullptr : &Card(current); }

void TabSwipeLevel::Describe(Names& names) {
    names("Sections", Sections)("IsOpen", IsOpen)("IsMainSection", IsMainSection);
    names("Scroller", Scroller)("Panels", Panels)("Strip", Strip)("ChangeSection", &TabSwipeLevel::ChangeSection);
}

// Purchases, changed access and changed slots refresh the page in place, without scrolling, so the
// player stays where they were.
void TabSwipeLevel::OnLinked() {
    if (auto* comingSoon = FindPart<HomeLevelGridElement>()) comingSoon->Setup(nullptr, nullptr, true);
    Listeners.On<Added<MapPurchased>>(LinkedEntity(), [this] { Refresh(); });
    Listeners.On<Added<AllMapAccessStateChanged>>(LinkedEntity(), [this] { Refresh(); });
    Listeners.On<Added<UiSlotsChanged>>(LinkedEntity(), [this] { Refresh(); });
    The<Interface>().OrientationChanged.Connect(WhileLinked, [this] {
        if (LinkedEntity()) Refresh();  // false while the screen slides away
    });
}

// The section that lists the target's world on its progression.
static std::string SectionOf(const HomeTarget& target) {
    // A section named by the target wins. Otherwise the first shown section with a matching level
    // is taken; without a map, the progression alone must match.
    if (!target.Section.empty()) return target.Section;
    const auto isTarget = [&](const HomeLevelTabElementData& level) {
        return level.ProgressionType == target.Progression &&
               (!target.Map || level.World == target.Map->WorldData.Get());
    };
    for (const HomeSection& section : ShownHomeSections()) {
        if (std::ranges::any_of(section.Data().LevelsData, isTarget)) return section.Id;
    }
    // A map that no section lists, or whose section is not shown, leads to the main one.
    return std::string(MainSection);
}

// A target with neither map nor section and with the default progression counts as none. The page
// then returns to the section that was open last.
void TabSwipeLevel::OnForeground(const HomeTarget& target) {
    const bool hasTarget = target.Map || !target.Section.empty() || target.Progression != ProgressionType::Default;
    OpenSection(hasTarget ? SectionOf(target) : sectionId, target.Map);
}

void TabSwipeLevel::ChangeSection(const Act& act) { OpenSection(Sections[act.Row].Id, nullptr); }

Widget TabSwipeLevel::SectionButton(std::string_view id) const {
    for (int i = 0; i < Sections.Count(); ++i) {
        if (Sections[i].Id == id) return Sections.Row(i);
    }
    // An empty widget tells the caller that the section is not in the strip.
    return {};
}

void TabSwipeLevel::OpenSection(std::string id, const MapData* scrollTo) {
    // The id is taken by value because it may come from a row of the strip, and Refresh replaces
    // those rows.
    sectionId = std::move(id);
    for (const HomeSection& section : ShownHomeSections()) {
        // Runs before Refresh, so that what it changes is already seen in the strip and the cards.
        // A locked section does not count as opened.
        if (section.Id == sectionId && section.OnOpened && !section.Rules.CurrentLock()) section.OnOpened();
    }
    Refresh();
    RefreshUiSlots();  // for the dot on the tab
    shown.Reopen(Life);
    // Refresh has just set IsOpen. The scroll needs a panel, and for a locked section there may be
    // none yet.
    if (IsOpen) ScrollToCard(shown, scrollTo).Forget();
}

void TabSwipeLevel::Refresh() {
    const std::vector<HomeSection> sections = ShownHomeSections();
    // The chosen section can vanish between two refreshes. The search below is dereferenced
    // unchecked, so the main section must be among those shown.
    if (std::ranges::count(sections, sectionId, &HomeSection::Id) == 0) sectionId = MainSection;
    const HomeSection& section = *std::ranges::find(sections, sectionId, &HomeSection::Id);
    const HomeLevelTabSectionData data = section.Data();
    const std::optional<PageLock> lock = section.Rules.CurrentLock();
    IsOpen = !lock;
    IsMainSection = sectionId == MainSection;
    Part<PageLockView>()->Setup(data.TabTitle, lock);
    ShowStrip(sections);
    // For a locked section the panel is left as it was, which is null if no open section has been
    // shown yet.
    if (!lock) ShowPanel(data);
}

void TabSwipeLevel::ShowStrip(const std::vector<HomeSection>& sections) {
    std::vector<SectionRow> rows;
    for (const HomeSection& section : sections) {
        // The id is not a field of the template. It is kept in the row for ChangeSection and
        // SectionButton, which look it up there.
        rows.push_back({.Id = section.Id,
                        .Icon = section.Data().TabSprite.Key,
                        .IsChosen = section.Id == sectionId,
                        .IsLocked = section.Rules.CurrentLock().has_value(),
                        .HasNews = section.Rules.ShowsNews()});
    }
    Sections.Show(std::move(rows));
}

void TabSwipeLevel::ShowPanel(const HomeLevelTabSectionData& section) {
    // Sections with the same template share one panel, which is only filled again. A new one is
    // made just when the template differs.
    if (!panel || panel->TemplateName() != section.LevelsPanelTemplate) {
        if (panel) {
            // CardsIn passes over hidden widgets, so the cards of the old panel no longer count
            // from here on.
            panel->SetShown(false);
            OwnCanvas().End(*panel);
        }
        panel = &OwnCanvas().Make<HomeLevelsPanel>(section.LevelsPanelTemplate, Panels);
        // Must come before Setup, which hands the panel's entity on to the cards.
        panel->Link(LinkedEntity());
    }
    panel->Setup(section);
}

// Whether the world was unlocked since the last visit, so that its clouds part while the player watches.
static bool HasJustOpened(const HomeLevelGridElement& card) {
    // The mark is stored per world and set at the first visit after the unlock, so this returns
    // true at most once for each. It is set even if the map was already played, in which case no
    // clouds are shown, now or later.
    const auto seen = saved::OpeningSeen[card.World()->Id];
    if (card.Progression() != ProgressionType::Default || seen.GetAndStore() || !IsUnlocked(*card.World()))
        return false;
    seen.Set(true);
    return card.Map() && !saved::Played[card.Map()->Id].GetAndStore();
}

// Puts the card's line directly below the strip, which then also hides the dots of the banners above. Beside the large
// card, the line begins where that one does.
void TabSwipeLevel::ScrollToLine(Widget card) {
    constexpr float Gap = 34;
    const HomeLevelGridElement* large = panel->CurrentCard();
    // The y axis points up, so Min.Y is a lower edge. If the large card reaches as low as this one
    // or lower, the card lies beside it, and the top of the large one is lined up instead.
    if (large && large->Root().Bounds().Min.Y <= card.Bounds().Min.Y) card = large->Root();
    const Rect page = Scroller.Bounds();
    // With the strip's lower edge at 1000 and a card 300 high, the centre goes to 1000 - 34 - 150
    // = 816, so the card's top lies at 966, 34 below the strip.
    const float centre = Strip.Bounds().Min.Y - Gap - card.Bounds().Height() / 2;
    // ScrollFor takes the place as a fraction of the page: 816 on a page that begins at 0 and is
    // 1200 high gives 0.68.
    Scroller.SetScroll(Scroller.ScrollFor(card, {0.5f, (centre - page.Min.Y) / page.Height()}));
}

// A world that has just opened comes first, then the map that was left, then the world to play next.
Task<> TabSwipeLevel::ScrollToCard(Scope&, const MapData* map) {
    HomeLevelGridElement* card = panel->CurrentCard();
    const bool hasOpened = card && HasJustOpened(*card);
    // Covered before the first wait, so that the world is not seen open for a frame.
    if (hasOpened) card->CoverWithClouds();
    for (HomeLevelGridElement* other : CardsIn(*this)) {
        // Compared by world and not by map, so leaving another mode of a world still finds its
        // card.
        if (map && !hasOpened && other->World() == map->WorldData.Get()) card = other;
    }
    // A map that has no card, such as a race's, was started from the banner at the top.
    if (!card || (map && !hasOpened && card->World() != map->WorldData.Get())) co_return;
    // Kept to tell after each wait whether the card still exists; the bare pointer cannot show
    // that.
    const Widget root = card->Root();
    co_await NextFrame();  // where it lies is known once the page has been laid out
    if (The<Interface>().IsLandscape()) {
        ScrollToLine(root);
    } else {
        Scroller.SetScroll(Scroller.ScrollFor(root));
    }
    if (!hasOpened) co_return;
    if (root) card->CoverWithClouds();  // a refresh in the first frame takes them away
    // Home may still be sliding in or lie under a popup. The clouds wait until it takes input, so
    // that the player sees them part.
    co_await Until([this] {
        const ModalStageView* home = ViewOf<ModalStageView>(LinkedEntity());  // null when it was closed again at once
        return home && home->TakesInput();
    });
    if (root) card->PartClouds();
}
