/*
 * Counts the finds of an item group and shows them on that group's card in the HUD list, together
 * with the video offer that can hang on a card. Finds and landings wake a card; its next frame
 * counts the collected items, takes off those whose icons are still flying, plays the sound and,
 * when the group has just become complete, moves the card to the end. The offer is a view of its
 * own with the card as its parent, and goes when its time, the card or the map is gone.
 */
#include "game/level/hud/item_card.h"

#include <algorithm>
#include <limits>
#include <vector>

#include "app/config/config.h"
#include "base/core/log.h"
#include "engine/canvas/interface.h"
#include "engine/canvas/tree/theme.h"
#include "game/boosters/video_offers/rv_offer_config.h"
#include "game/boosters/video_offers/rv_offers.h"
#include "game/level/hud/flying_elements.h"
#include "game/level/hud/hud_records.h"
#include "game/level/hud/items_list.h"
#include "game/level/hud/picture_look.h"
#include "game/map/map_queries.h"
#include "game/map/map_records.h"
#include "game/map/map_service.h"
#include "game/model/items/item_data.h"
#include "game/model/items/items.h"
#include "game/model/modes/game_mode_data.h"
#include "ui/game_ui/game_ui_view.h"
#include "ui/sound/sounds.h"
#include "ui/texts/localization.h"
#include "ui/views/create_view.h"
#include "ui/views/views.h"

namespace {

const Logger logger{"ItemCard"};

constexpr double AppearSeconds = 0.25, CounterSeconds = 0.5, GlowSeconds = 0.8;
constexpr double SecondsBeforeMove = 1, MoveSeconds = 0.35;

constexpr double OfferSlideSeconds = 0.5;
constexpr Vec2 OfferAway{0, -50};

// All special items of a map share one counter.
template <class F>
void ForEachSharing(const std::string& group, F add) {
    // An ordinary or unknown id is passed on alone. With two special ids of 3 and 2 items on the
    // map, the cards of both show a total of 5.
    const ItemData* item = FindItemDataById(group);
    if (!item || !item->IsSpecialItem) return add(group);
    for (const auto& [id, other] : Game().Get<MapItemsData>().Value) {
        if (other->IsSpecialItem) add(id);
    }
}

}  // namespace

bool ShowsSingleItems(const GameModeData& mode) {
    return mode.UseExclusiveItemGroupPerLevel || mode.ForceSingleItemInsteadOfGroupsOnBottomProgressView;
}

GroupProgress ProgressOfGroup(const std::string& group) {
    GroupProgress progress;
    ForEachSharing(group, [&](const std::string& id) {
        const std::vector<GameEntity> items = ItemsOfGroup(id);
        progress.Total += static_cast<int>(items.size());
        progress.Found += static_cast<int>(std::ranges::count_if(items, &GameEntity::Has<Collected>));
    });
    return progress;
}

void CollectableGroupProgressView::Describe(Names& names) {
    names("Picture", Picture)("Look", Look)("Found", Found)("Total", Total)("Complete", Complete);
    names("Image", image)("Counter", counter)("Select", &CollectableGroupProgressView::OnPointerClick);
}

const std::string& CollectableGroupProgressView::ItemGroupID() const {
    if (const ItemId* id = LinkedEntity().Find<ItemId>()) return id->Value;
    logger.Error("Can't find ItemId");
    // A reference is returned, so the empty id has to outlive the call.
    static const std::string none;
    return none;
}

const ItemData* CollectableGroupProgressView::Item() const { return FindItemDataById(ItemGroupID()); }

int CollectableGroupProgressView::TotalItemsInGroup() const { return ProgressOfGroup(ItemGroupID()).Total; }
int CollectableGroupProgressView::CollectedItemsInGroup() const { return ProgressOfGroup(ItemGroupID()).Found; }

bool CollectableGroupProgressView::IsMine(GameEntity entity) const {
    const ItemId* id = entity.Find<ItemId>();
    return id && CheckId(id->Value);
}

void CollectableGroupProgressView::OnLinked() {
    const GameEntity card = LinkedEntity();
    // The view may have served another card before, so the state starts afresh.
    isComplete = hasLanded = false;
    Sleep();
    SetupItemLayout();
    // Counted before the first frame: a group already complete sets isComplete here, and OnFrame
    // does not take it for one that has just been completed.
    UpdateProgress();

    // Recounted at the end of the frame, when all flights of new finds have been registered.
    const auto changed = [this](GameEntity entity) {
        if (!entity || IsMine(entity)) Wake();
    };
    Listeners.On<Added<Collected>>(card, [this](GameEntity entity) { OnAnyCollected(entity); });
    Listeners.On<Removed<Collected>>(card, changed);
    Listeners.On<Removed<FindInTheAir>>(card, [this, changed](GameEntity find) {
        changed(find);
        if (!IsMine(find)) return;
        // This only notes the landing; OnFrame plays the sound after the recount, when it is known
        // whether the group is complete. While something covers the card, no sound is noted.
        hasLanded = IsUncovered(Root());
        Glow();
    });
    Listeners.On<Added<FlyingAnimationComplete>>(card,
                                                 [this](GameEntity flight) { OnAnyFlyingAnimationComplete(flight); });
    Listeners.On<Added<UiBumpItemGroupRequest>>(card, [this](const UiBumpItemGroupRequest& request) {
        if (CheckId(request.GroupId)) PlayBumpAnim();
    });
    Listeners.On<Added<RequestRvOfferForCollectedItem>>(card,
                                                        [this](GameEntity asking) { OnRvOfferRequested(asking); });
    Listeners.On<SelfRemoved<HideIcon>>(card, [this] { RevealIcon(); });
    // Half a pair was tapped: here the other half is looked for.
    Listeners.On<Added<PairModeSelectedGroup>>(card, [this] { ShowState(); });
    Listeners.On<Removed<PairModeSelectedGroup>>(card, [this] { ShowState(); });
    Appear();
}

void CollectableGroupProgressView::SetupItemLayout() {
    const ItemData* item = FindItemDataById(ItemGroupID());
    if (!item) logger.Error("Missing ItemsData: {}", ItemGroupID());
    Picture = item ? item->Icon.Key : std::string();
    image.SetOutline(item && item->IsFullWhite ? 2.0f : 0.0f, The<Interface>().CurrentTheme().ColorOf("inkSoft"));
    const GameModeData* mode = GetCurrentMode();
    SetPictureLook(image, mode ? mode->UiItemsMaterial : std::string());
}

void CollectableGroupProgressView::OnAnyCollected(GameEntity entity) {
    if (entity && !IsMine(entity)) return;
    Wake();
    // The card of a single item keeps its look until the list completes it.
    if (entity && !entity.Has<Initializing>() && !LinkedEntity().Has<SingleItemCard>()) SetPictureLook(image, {});
}

void CollectableGroupProgressView::OnAnyFlyingAnimationComplete(GameEntity flight) {
    const FlyingElementId* wanted = flight.Find<FlyingElementId>();
    const SingleItemCard* own = LinkedEntity().Find<SingleItemCard>();
    // A flight that names an element is meant for the single-item card with that id; one without a
    // name is for each card of its group. Removing HideIcon then brings RevealIcon.
    if (!IsMine(flight) || (wanted && (!own || own->Id != wanted->Value))) return;
    LinkedEntity().Set<HideIcon>(false);
    PlayBumpAnim();
}

// A find that keeps the request tells the list to follow the card to its new place.
void CollectableGroupProgressView::OnRvOfferRequested(GameEntity asking) {
    if (!IsMine(asking) || asking.Has<Initializing>() || !Game().Has<MapPopulated>()) return;
    const bool isSingle = LinkedEntity().Has<SingleItemCard>();
    // Of the single-item cards only the one at place 0 answers, so that one request does not
    // create an offer on several cards.
    if (isSingle && Root().Index() != 0) return;
    CreateRvOfferView();
    // Here the card keeps its place, so the request is taken back and the list has nothing to
    // follow.
    if (isSingle || IsOnEventMap()) return asking.Set<RequestRvOfferForCollectedItem>(false);
    PlayMoveToFocusPositionAnim();
}

void CollectableGroupProgressView::CreateRvOfferView() {
    const ItemData* item = FindItemDataById(ItemGroupID());
    if (!item || LinkedEntity().Has<Destroyed>()) return;
    const RvOfferConfig& config = Config<RvOfferConfig>();
    const int seconds =
        IsOnEventMap() ? config.RvOfferButtonTotalActiveSecondsInEvents : config.RvButtonBottomBarSeconds;
    const GameEntity offer =
        CreateView("RvOfferView", Parent{LinkedEntity()}, RvOfferForCollectedItem{item->Id, Localized(TextKey(*item))},
                   RvOfferButtonCountdown{static_cast<float>(seconds)});
    // At once, because the list may be rebuilt before the next frame, and the offer must then go with its card.
    The<Views>().MakeFor(offer);
}

void CollectableGroupProgressView::Appear() {
    const float alpha = LinkedEntity().Has<HideIcon>() ? 0 : 1;
    image.SetAlpha(alpha);
    counter.SetAlpha(alpha);
    Root().SetShift({});
    Root().SetScale(0);
    // Kept in bump, so that a jump during the first 0.25 seconds stops this tween instead of both
    // driving the scale.
    bump = The<Tweens>().To<WidgetScale>({WhileLinked, Root()}, {1, 1}, AppearSeconds).On(Time::Real);
}

void CollectableGroupProgressView::RevealIcon() {
    // The flying icon has just arrived, so the picture must be there at once; only the counter
    // fades in.
    image.SetAlpha(1);
    The<Tweens>().To<WidgetAlpha>({WhileLinked, counter}, 1, CounterSeconds).On(Time::Real);
}

void CollectableGroupProgressView::OnFrame() {
    // Asleep first, so that a Wake during the work below still brings another frame.
    Sleep();
    const bool wasComplete = isComplete;
    UpdateProgress();
    const bool completesNow = isComplete && !wasComplete;
    // Reading the flag also clears it, so several landings before one frame make a single sound.
    if (std::exchange(hasLanded, false)) CreateAppAudio(LandingSound(completesNow));
    if (completesNow) PlayMoveToLastSiblingAnim();
}

std::string_view CollectableGroupProgressView::LandingSound(bool completesNow) const {
    // The last card of a map leaves the fanfare to the celebration.
    if (!completesNow || Game().Has<MapComplete>()) return "item-lands";
    return *Total > 2 ? "group-complete" : "card-complete";
}

void CollectableGroupProgressView::UpdateProgress() {
    if (const SingleItemCard* single = LinkedEntity().Find<SingleItemCard>()) {
        Found = 0;
        Total = 1;
        // Once complete, a single card stays so; its Found is fixed at 0, and only IsFound of the
        // record finishes it.
        return SetProgressComplete(isComplete || single->IsFound);
    }
    GroupProgress progress{.Found = CollectedItemsInGroup(), .Total = TotalItemsInGroup()};
    // Finds that are still flying are not counted yet.
    ForEachSharing(ItemGroupID(), [&](const std::string& id) { progress.Found -= FindsInTheAir(id); });
    Found = progress.Found;
    Total = progress.Total;
    // The two counts are equal only when nothing is in the air, so the card is complete with the
    // last landing, not with the last tap.
    SetProgressComplete(IsGroupCompleted() && progress.Found == CollectedItemsInGroup());
}

void CollectableGroupProgressView::SetProgressComplete(bool value) {
    isComplete = value;
    if (isComplete) SetPictureLook(image, {});
    // During the glow of a landing the look stays; the end of the glow calls ShowState itself.
    if (!glow.IsActive()) ShowState();
}

void CollectableGroupProgressView::ShowState() {
    const PairModeSelectedGroup* pair = Game().Find<PairModeSelectedGroup>();
    Look = isComplete ? "done" : pair && pair->Value == ItemGroupID() ? "gold" : "plain";
    Complete = isComplete;
}

void CollectableGroupProgressView::Glow() {
    Look = "now";
    // A second landing within 0.8 seconds starts the time anew; the old timer would end the new
    // glow too early.
    glow.Kill();
    glow = The<Tweens>().After(WhileLinked, GlowSeconds, [this] { ShowState(); }).On(Time::Real);
}

void CollectableGroupProgressView::PlayBumpAnim() {
    bump.Kill();
    // The stopped tween may have left the scale anywhere, and the punch should start from the
    // normal size.
    Root().SetScale(1);
    bump = The<Tweens>().Punch<WidgetScale>({WhileLinked, Root()}, {0.15f, 0.15f}, 0.75, 6).Delay(0.1).On(Time::Real);
}

void CollectableGroupProgressView::PlayMoveToLastSiblingAnim() {
    MoveToTargetIndex(std::numeric_limits<int>::max(), SecondsBeforeMove);
}

void CollectableGroupProgressView::PlayMoveToFocusPositionAnim() {
    MoveToTargetIndex(Config<RvOfferConfig>().TargetIndexForRvOption, 0.1);
}

void CollectableGroupProgressView::MoveToTargetIndex(int targetIndex, double delay) {
    // Runs after the delay and reads the places only then, as the list may have changed in the
    // meantime.
    const auto start = [this, targetIndex] {
        const Widget list = Root().Parent();
        // A leading card keeps place 0 and the others stay behind it. Past the next test the list
        // holds more than first children, so the bounds of the clamp are in order: 8 children and
        // a leading card give 1 to 7.
        const int first = Game().Has<LeadingItemCard>() ? 1 : 0, from = Root().Index();
        if (from < first) return;
        const int to = std::clamp(targetIndex, first, list.ChildCount() - 1);
        if (from == to) return;
        std::vector<std::pair<CollectableGroupProgressView*, Vec2>> moved;
        // A move from 2 to 5 changes the places of cards 2 to 5 and no others. Their centres are
        // noted before MoveTo, because afterwards the old places are lost.
        for (int i = std::min(from, to); i <= std::max(from, to); ++i) {
            auto* card = dynamic_cast<CollectableGroupProgressView*>(list.Child(i).Owner());
            if (card) moved.emplace_back(card, list.Child(i).Centre());
        }
        Root().MoveTo(to);
        for (const auto& [card, place] : moved) card->GlideFrom(place);
    };
    move.Kill();
    move = The<Tweens>().After(WhileLinked, delay, start).On(Time::Real);
}

// From there to its place in the list, which may be in another line.
void CollectableGroupProgressView::GlideFrom(Vec2 place) {
    glide.Kill();
    // Puts the card back at the old spot by a shift, which the tween then runs down to zero.
    Root().PlaceAt(place);
    glide = The<Tweens>().To<WidgetShift>({WhileLinked, Root()}, {}, MoveSeconds).Curve(ease::InQuad).On(Time::Real);
}

void CollectableGroupProgressView::OnPointerClick() {
    if (auto* list = dynamic_cast<ItemsListView*>(Root().Parent().Owner())) list->Select(*this);
}

void CollectableGroupRvOptionView::Describe(Names& names) {
    names("ItemName", ItemName)("IsBouncing", IsBouncing)("RvOfferButton", button);
    names("Watch", &CollectableGroupRvOptionView::Watch);
}

void CollectableGroupRvOptionView::OnLinked() {
    const GameEntity offer = LinkedEntity();
    const RvOfferForCollectedItem* item = offer.Find<RvOfferForCollectedItem>();
    if (!item || !IsRvOfferButtonFeatureActive()) return Remove();
    itemId = item->ItemId;
    ItemName = item->ItemName;

    // Coming and going share this scope, so Hide stops a slide that is still on its way in.
    moving.Reopen(WhileLinked);
    Root().SetAlpha(0);
    Root().SetShift(OfferAway);
    The<Tweens>().To<WidgetAlpha>({moving, Root()}, 1, OfferSlideSeconds);
    The<Tweens>().To<WidgetShift>({moving, Root()}, {}, OfferSlideSeconds).OnDone([this] { IsBouncing = true; });

    Listeners.On<Added<Collected>>(offer, [this](GameEntity found) { OnAnyCollected(found); });
    Listeners.On<SelfRemoved<RvOfferButtonCountdown>>(offer, [this] { Hide(0); });
    Listeners.On<SelfRemoved<RvOfferForCollectedItem>>(offer, [this] { Hide(0.8); });
    Listeners.On<Removed<MapDataRecord>>(offer, [this] { Remove(); });
    // The list has been rebuilt, and the card's view goes back to its pool.
    if (const Parent* card = offer.Find<Parent>())
        Listeners.On<SelfAdded<Destroyed>>(card->Value, [this] { Remove(); });
}

void CollectableGroupRvOptionView::OnAnyCollected(GameEntity found) {
    const ItemId* id = found.Find<ItemId>();
    if (!id || id->Value != itemId) return;
    // On an event map one find of the item ends the offer; elsewhere it stays until nothing of the
    // group is left in the unlocked areas.
    if (IsOnEventMap() || GetUncollectedCollectablesByGroup(itemId, LockedAreas::Exclude).empty()) Remove();
}

void CollectableGroupRvOptionView::Watch() {
    if (!isHiding) WatchVideoForRvOffer(LinkedEntity(), button);
}

void CollectableGroupRvOptionView::Hide(double delay) {
    isHiding = true;
    moving.Reopen(WhileLinked);
    The<Tweens>().To<WidgetAlpha>({moving, Root()}, 0, OfferSlideSeconds);
    The<Tweens>().To<WidgetShift>({moving, Root()}, OfferAway, OfferSlideSeconds);
    // The entity goes only after the fade has had its 0.5 seconds: a delay of 0 gives 0.5, one of
    // 0.8 gives 0.8.
    The<Tweens>().After(moving, std::max(delay, OfferSlideSeconds), [this] { Remove(); });
}

void CollectableGroupRvOptionView::Remove() {
    Root().Hide();
    if (const GameEntity offer = LinkedEntity()) offer.Set<Destroyed>(true);
}
