/*
 * Builds the row of cards, flies their icons in and answers each find by scrolling to its card and
 * sending the item's icon there. Rebuild first clears the old cards, then reopens `intro`, creates
 * the new cards and schedules their icons, and the later steps depend on the earlier ones.
 * `entities` holds the cards' entities and `leading` repeats one of them, so both must change
 * together. HideIcon marks a card whose icon has yet to arrive, and focusing on request waits
 * until no card has it.
 */
#include "game/level/hud/items_list.h"

#include "app/config/config.h"
#include "engine/canvas/canvas.h"
#include "engine/canvas/interface.h"
#include "engine/canvas/tree/theme.h"
#include "game/boosters/video_offers/rv_offer_config.h"
#include "game/boosters/video_offers/rv_offers.h"
#include "game/level/hud/flying_elements.h"
#include "game/level/hud/hud_records.h"
#include "game/level/hud/item_card.h"
#include "game/map/camera/camera_records.h"
#include "game/map/map_queries.h"
#include "game/map/map_records.h"
#include "game/map/map_service.h"
#include "game/model/items/collectables_config.h"
#include "game/model/items/item_data.h"
#include "game/model/items/items.h"
#include "game/model/modes/game_mode_data.h"
#include "game/model/worlds/world_data.h"
#include "ui/texts/localization.h"
#include "ui/views/create_view.h"

namespace {

constexpr int FewestToScroll = 5;  // fewer cards all fit on the screen
constexpr double FollowSeconds = 0.5, SelectSeconds = 0.3;

// How many icons fly in: those that are seen. On a landscape screen the cards fill the panel.
std::size_t FlyingIcons() { return The<Interface>().IsLandscape() ? 24 : 5; }

bool ShowsOpenAreasOnly() { return Config<CollectablesConfig>().ShowOnlyUnlockedAreaItemsOnProgressView; }

// A group without items counts as complete, since all_of is true for an empty range.
bool IsComplete(const ItemGroup& group) { return std::ranges::all_of(group.Items, &GameEntity::Has<Collected>); }

// The order within both halves is kept: A (complete), B, C (complete), D becomes B, D, A, C.
std::vector<ItemGroup> CompleteGroupsLast() {
    std::vector<ItemGroup> groups = ItemGroups(ShowsOpenAreasOnly());
    std::ranges::stable_partition(groups, std::not_fn(IsComplete));
    return groups;
}

// The item rises from the map before it goes.
float SecondsOnMap() {
    const Theme& theme = The<Interface>().CurrentTheme();
    return theme.TransitionOf("findPop").Seconds + theme.TransitionOf("findHold").Seconds;
}

}  // namespace

void ItemsListView::OnLinked() {
    const GameEntity bar = LinkedEntity();
    // The coroutine takes the group's name by value, because it may wait for many frames and the
    // record behind `focus` need not last that long.
    Listeners.On<Added<CollectableFocused>>(
        bar, [this](const CollectableFocused& focus) { FocusAfterIntro(intro, focus.Group).Forget(); });
    Listeners.On<Added<Collected>>(bar, [this](GameEntity found) { Follow(found); });
    // An unlocked area matters only if the list is limited to open areas. The rebuild waits until
    // the area is discovered.
    Listeners.On<Removed<AreaLocked>>(bar, [this] { hasNewArea = ShowsOpenAreasOnly(); });
    Listeners.On<Added<AreaDiscovered>>(bar, [this] {
        // The exchange makes one unlock cause one rebuild, however many discoveries follow.
        // ShownItems is evaluated before Rebuild destroys the cards, so only the icons of items
        // new to the list fly in.
        if (std::exchange(hasNewArea, false)) Rebuild(ShownItems());
    });
    Listeners.On<Removed<MapDataRecord>>(bar, [this] { Clear(); });
    const auto updateLeadingCard = [this] {
        // The list may not be built yet, or its bar may have been closed in this frame.
        if (!entities.empty() && !LinkedEntity().Has<Destroyed>()) UpdateLeadingCard();
    };
    Listeners.On<Added<LeadingItemCard>>(bar, updateLeadingCard);
    Listeners.On<Removed<LeadingItemCard>>(bar, updateLeadingCard);
}

std::set<std::string> ItemsListView::ShownItems() const {
    std::set<std::string> shown;
    for (const CollectableGroupProgressView* card : Cards()) shown.insert(card->ItemGroupID());
    return shown;
}

void ItemsListView::Rebuild(const std::set<std::string>& known) {
    Clear();
    // The map may have been left in this frame, or replaced by one with another bar.
    if (!IsPlayingMap() || LinkedEntity().Has<Destroyed>()) return;
    intro.Reopen(WhileLinked);
    // A scroll still running would overwrite the position set on the next line.
    scrolling.Kill();
    cards.SetScroll({0, 1});
    hasNewArea = false;
    CreateCards(known);
    FlyIconsIn();
}

void ItemsListView::Clear() {
    // The scope ends first, so that no icon still waiting for its turn takes off towards a card
    // that is about to go.
    intro.End();
    EndItemFlights();
    DestroyCards();
}

// Another bar may take the place of this one before the map is left.
void ItemsListView::OnUnlinked() { DestroyCards(); }

void ItemsListView::DestroyCards() {
    // `leading` is also in `entities`, so it is only reset here and destroyed by the loop. If it
    // kept its value, UpdateLeadingCard would take the card for present and create none after a
    // rebuild.
    leading = {};
    for (const GameEntity card : std::exchange(entities, {})) {
        if (card) card.Set<Destroyed>(true);
    }
}

void ItemsListView::CreateCards(const std::set<std::string>& known) {
    // This comes first so that the leading card has index 0 and the limits on flying icons can
    // count it. Afterwards `leading` is set exactly if the LeadingItemCard record exists, which is
    // why the next line can use Get.
    UpdateLeadingCard();
    if (leading) leading.Set<HideIcon>(Game().Get<LeadingItemCard>().JoinsIntro());
    const GameModeData* mode = GetCurrentMode();
    // CreateCard uses the mode without checking it, so no item card may be created past this point
    // without one.
    if (!mode) return;
    ShowsSingleItems(*mode) ? CreateItemCards(known) : CreateGroupCards(known);
    Game().Replace(TotalActiveCollectableGroupProgressViewCount{static_cast<int>(entities.size())});
}

GameEntity ItemsListView::CreateCard(const std::string& itemId) {
    const std::string& own = GetCurrentMode()->CustomCollectableGroupProgressViewTemplate.Key;
    return entities.emplace_back(
        CreateView(own.empty() ? "ItemCard" : own, Parent{LinkedEntity(), "Cards"}, Pooled{}, ItemId{itemId}));
}

void ItemsListView::CreateGroupCards(const std::set<std::string>& known) {
    // A leading card that does not fly takes index 0, so the limit moves up by one. In portrait
    // the limit becomes 6 and the cards 1 to 5 can fly; if the leading card flies too, it stays 5
    // and covers the cards 0 to 4.
    const std::size_t flyingEnd = FlyingIcons() + (leading && !leading.Has<HideIcon>());
    for (const ItemGroup& group : CompleteGroupsLast()) {
        // Before the card is created, the size of `entities` is the index it will get.
        const bool fliesIn = entities.size() < flyingEnd && !IsComplete(group) && !known.contains(group.Id);
        CreateCard(group.Id).Set<HideIcon>(fliesIn);
    }
}

void ItemsListView::CreateItemCards(const std::set<std::string>& known) {
    std::vector<GameEntity> items;
    for (const ItemGroup& group : CompleteGroupsLast()) {
        items.insert(items.end(), group.Items.begin(), group.Items.end());
    }
    // Found items go last even if their group is not complete, and the order is kept otherwise.
    // With a1 (found) and a2 in one group and b1 in the next, the row becomes a2, b1, a1.
    std::ranges::stable_sort(items, {}, &GameEntity::Has<Collected>);
    for (const GameEntity item : items) {
        const std::size_t index = entities.size();
        const std::string& id = item.Get<ItemId>().Value;
        const bool isFound = item.Has<Collected>();
        const GameEntity card = CreateCard(id);
        // Several cards can have the same item id here, so the index serves to tell them apart.
        card.Add(SingleItemCard{std::to_string(index), isFound});
        card.Set<HideIcon>(index < FlyingIcons() && !isFound && !known.contains(id));
    }
}

// Acts only if the record and `leading` disagree, so it can be called repeatedly without creating
// a second card.
void ItemsListView::UpdateLeadingCard() {
    const auto* wanted = Game().Find<LeadingItemCard>();
    if (wanted && !leading) {
        leading = CreateView(wanted->Template, Parent{LinkedEntity(), "Cards"}, ItemId{});
        entities.insert(entities.begin(), leading);
    } else if (!wanted && leading) {
        std::erase(entities, leading);
        std::exchange(leading, {}).Set<Destroyed>(true);
    }
}

// From beyond the right edge, one after the other.
void ItemsListView::FlyIconsIn() {
    // The icons start at most 0.1 seconds apart, and closer if there are many, so that the last
    // starts no later than 1 second in. Four icons start at 0.3, 0.4, 0.5 and 0.6; sixteen start
    // every 0.05 from 0.25 to 1.0. With none, the division gives infinity, the step is 0.1 and the
    // loop schedules nothing.
    const double step =
        std::min(0.1, 0.8 / static_cast<double>(std::ranges::count_if(entities, &GameEntity::Has<HideIcon>)));
    double at = 0.2;
    for (const GameEntity entity : entities) {
        if (!entity.Has<HideIcon>()) continue;
        at += step;
        Later(intro, at, [this, entity] {
            // The view is looked up when the icon's turn comes, not when it is scheduled.
            const auto* card = ViewOf<CollectableGroupProgressView>(entity);
            const ItemData* item = card ? card->Item() : nullptr;
            // Without an item nothing can fly, so the icon is shown at once. Left hidden, it would
            // keep FocusAfterIntro waiting.
            if (!item) return entity.Set<HideIcon>(false);
            FlyingElementInfo info = FlyingItem(*item);
            info.StartPosition = {OwnCanvas().Size().X * 1.1f, card->GroupImage().Centre().Y};
            info.Target = card->GroupImage();
            const GameModeData* mode = GetCurrentMode();
            if (mode && !card->HasAtLeastOneCollected()) info.Material = mode->UiItemsMaterial;
            const SingleItemCard* single = entity.Find<SingleItemCard>();
            SpawnFlyingItem(item->Id, std::move(info), single ? single->Id : std::string());
        });
    }
}

std::vector<CollectableGroupProgressView*> ItemsListView::Cards() const {
    std::vector<CollectableGroupProgressView*> found;
    // Reads the widget's children instead of `entities`, which does not follow cards that change
    // places. Children with another kind of view are skipped.
    for (int i = 0; i < cards.ChildCount(); ++i) {
        if (auto* card = dynamic_cast<CollectableGroupProgressView*>(cards.Child(i).Owner())) found.push_back(card);
    }
    return found;
}

CollectableGroupProgressView* ItemsListView::CardOf(std::string_view itemId) const {
    CollectableGroupProgressView* first = nullptr;
    for (CollectableGroupProgressView* card : Cards()) {
        if (card->ItemGroupID() != itemId) continue;
        // With one card per item, the same id can occur several times, and each find should fill
        // the next open card. A complete one is returned only if no open one is left.
        if (!card->IsComplete()) return card;
        if (!first) first = card;
    }
    return first;
}

void ItemsListView::Follow(GameEntity found) {
    const ItemId* id = found.Find<ItemId>();
    CollectableGroupProgressView* const card =
        id && found.Has<Collectable>() && !found.Has<Initializing>() ? CardOf(id->Value) : nullptr;
    if (!card) return;
    if (found.Has<RequestRvOfferForCollectedItem>()) {
        found.Set<RequestRvOfferForCollectedItem>(false);
        FocusIndex(Config<RvOfferConfig>().TargetIndexForRvOption);  // the card is on its way there
    } else {
        // Focus looks the card up again through CardOf, so it must run before the card is marked
        // complete below, or it could scroll to another card of the same item.
        Focus(id->Value);
    }
    SendToCard(found, *card);
    // A single card is complete as soon as its item is found, not when the icon lands. A second
    // find of the same item during the flight then gets the next card.
    if (card->LinkedEntity().Has<SingleItemCard>() && !card->IsComplete()) {
        card->SetProgressComplete(true);
        card->PlayMoveToLastSiblingAnim();
    }
}

// If the panel is closed, the find flies to the button that opens it. Special modes may have no cards.
void ItemsListView::SendToCard(GameEntity found, const CollectableGroupProgressView& card) {
    const ItemDataRecord* item = found.Find<ItemDataRecord>();
    const GameModeData* mode = GetCurrentMode();
    if (!item || !mode || !mode->PlayFlyingCollectables) return;
    FlyingElementInfo info = FlyingItem(*item->Value);
    info.StartInWorld = found.Get<Position3>().Value.XY();
    // This is checked first, so a special mode sends its finds to the area progress even while the
    // panel is open.
    if (IsSpecial(mode->Type)) {
        info.TargetElementId = "NextAreaProgress";
    } else if (Game().Has<BottomPanelActive>()) {
        info.Target = card.GroupImage();
    } else {
        info.TargetElementId = "BottomPanelShowButton";
    }
    info.Delay = SecondsOnMap();
    info.ShowTrail = true;
    // Sets the flights of finds apart from those of FlyIconsIn, which do not get this mark.
    SpawnFlyingItem(item->Value->Id, std::move(info)).Set<FindInTheAir>(true);
}

void ItemsListView::Focus(std::string_view itemId) {
    const CollectableGroupProgressView* card = cards.ChildCount() < FewestToScroll ? nullptr : CardOf(itemId);
    if (card) ScrollTo(card->Root(), FollowSeconds);
}

void ItemsListView::FocusIndex(int index) {
    const int count = cards.ChildCount();
    if (count >= FewestToScroll && index >= 0 && index < count) ScrollTo(cards.Child(index), FollowSeconds);
}

// Scrolling earlier would make the icons land outside the screen.
Task<> ItemsListView::FocusAfterIntro(Scope&, std::string itemId) {
    while (std::ranges::any_of(entities, &GameEntity::Has<HideIcon>)) co_await NextFrame();
    Focus(itemId);
}

Tween ItemsListView::ScrollTo(const Widget& card, double seconds) {
    const Vec2 to = cards.ScrollFor(card);
    // A card already in place needs no time, so whatever waits for the tween, such as the tip in
    // Select, is not held up.
    if (Distance(to, cards.Scroll()) < 1e-4f) seconds = 0;
    scrolling.Kill();
    return scrolling = The<Tweens>().To<WidgetScroll>({WhileLinked, cards}, to, seconds).On(Time::Real);
}

void ItemsListView::Select(CollectableGroupProgressView& card) {
    const Tween scroll = ScrollTo(card.Root(), SelectSeconds);
    const ItemData* item = FindItemDataById(card.ItemGroupID());
    const GameModeData* mode = GetCurrentMode();
    if (!item || !mode || !mode->ShowItemsTooltip) return;
    // The tip appears over the card once it has stopped moving. The lambda keeps the root widget
    // and the text key, not the reference to the card.
    scroll.OnDone([over = card.Root(), key = TextKey(*item)] { The<Interface>().ShowTip(over, Localized(key)); });
}
