// The daily set's card in the items list, its popup, and what scripts can do.
#include "app/startup/registry.h"
#include "base/core/clock.h"
#include "base/core/enums.h"
#include "base/records/json.h"
#include "ecs/value_of.h"
#include "engine/canvas/canvas.h"
#include "game/level/flow/reward_popup.h"
#include "game/level/hud/item_card.h"
#include "game/level/hud/items_list.h"
#include "game/liveops/daily_collections/daily_collections.h"
#include "game/map/item_records.h"
#include "game/map/taps/tap_item_command.h"
#include "game/model/items/item_data.h"
#include "ui/texts/localization.h"

namespace {

// Null between sets. The component is replaced on each find, so ask again instead of keeping the
// pointer.
const DailyCollectionsActiveQuest* ActiveQuest() { return Game().Find<DailyCollectionsActiveQuest>(); }

int FindsToGo() { return ValueOf<DailyCollectionsLeftToCollectForNextQuest>(); }

// The tooltip over the daily card. The interface closes every tooltip as soon as a finger comes down.
class DailyCollectionsToolTipUIView {
public:
    void Show(const Widget& card, std::string_view textKey) {
        const View* shown = The<Interface>().ShowTip(card, Localized(textKey));
        tip = shown ? shown->Root() : Widget();
        isShown = shown != nullptr;
    }

    // Clearing isShown here keeps Update from taking this for a tap: closedAt stays as it was, and
    // the next tap can open the tooltip at once.
    void Hide() {
        if (tip) tip.Hide();
        isShown = false;
    }

    // The tap that toggles it off has closed it already.
    void Toggle(const Widget& card, std::string_view textKey) {
        constexpr double TapSeconds = 0.4;
        // Notes a tooltip that this same tap has just closed. If the finger came down at 10.0 and
        // the click arrives at 10.2, only 0.2 seconds have passed and it stays closed; a click at
        // 11.0 opens it.
        Update();
        if (The<Clock>().UnscaledTime() - closedAt > TapSeconds) Show(card, textKey);
    }

    bool IsShown() const { return isShown; }
    void Update() {
        // An empty tip while isShown is still true means that the interface has closed it.
        if (!isShown || tip) return;
        isShown = false;
        closedAt = The<Clock>().UnscaledTime();
        // Ends the tutorial early if it was the tutorial's tooltip that closed.
        Game().Set<DailyCollectionsShowTutorialTooltip>(false);
    }

private:
    Widget tip;
    bool isShown = false;
    // Below zero, so that a tap right at the start of the clock can still open the tooltip.
    double closedAt = -1;
};

class DailyCollectionGroupProgressView : public CollectableGroupProgressView {
public:
    void Describe(Names& names) override {
        CollectableGroupProgressView::Describe(names);
        names("IsWaiting", IsWaiting)("FindsToGo", FindsLeft);
    }

    void OnFrame() override {
        CollectableGroupProgressView::OnFrame();
        tooltip.Update();
        if (tooltip.IsShown()) Wake();  // to see it close
    }

    // The card stays in the list between sets. It then has no item and counts 0 of 1.
    const ItemData* Item() const override { return ActiveQuest() ? ActiveQuest()->QuestData->ItemData.Get() : nullptr; }
    int TotalItemsInGroup() const override { return ActiveQuest() ? ActiveQuest()->TotalToCollectAmount : 1; }
    int CollectedItemsInGroup() const override { return ActiveQuest() ? ActiveQuest()->CollectedAmount : 0; }

private:
    void OnLinked() override {
        // The card goes first in the list; the calls to FocusIndex(0) below rely on that.
        Root().MoveTo(0);
        CollectableGroupProgressView::OnLinked();
        const GameContext& game = Game();
        Listeners.On<Added<DailyCollectionsActiveQuest>>(game, [this] { OnQuestChanged(); });
        Listeners.On<Removed<DailyCollectionsActiveQuest>>(game, [this] { OnQuestChanged(); });
        Listeners.On<Added<DailyCollectionsShowTutorialTooltip>>(game, [this] { ShowTutorial(); });
        Listeners.On<Removed<DailyCollectionsShowTutorialTooltip>>(game, [this] { tooltip.Hide(); });
    }

    // The card takes the set's id here, so that the things of a set that starts later can fly to it.
    void SetupItemLayout() override {
        const ItemData* item = Item();
        LinkedEntity().Replace(ItemId{item ? item->Id : ""});
        Picture = item ? item->Icon.Key : "gift";
        IsWaiting = !item;
        FindsLeft = FindsToGo();
    }

    void OnQuestChanged() {
        // Compared before SetupItemLayout overwrites IsWaiting. The card bumps when a set starts
        // or ends, but not when a find takes it from 2 to 3.
        if (*IsWaiting != !Item()) PlayBumpAnim();
        SetupItemLayout();
        // The base version is called directly, because the override below would only look for a
        // thing to send to the card, and there is none here.
        CollectableGroupProgressView::OnAnyCollected({});  // recounts
    }

    void OnAnyCollected(GameEntity found) override {
        // Any find can lower the countdown, but only a thing of the set goes on to fly to the
        // card. The set's own count follows later, through OnQuestChanged, when SetQuest replaces
        // the component.
        FindsLeft = FindsToGo();
        if (!found.Has<DailyCollectionsCollectableItem>() || !ItemsList()) return;
        ItemsList()->FocusIndex(0);
        ItemsList()->SendToCard(found, *this);
    }

    void ShowTutorial() {
        constexpr double ScrollSeconds = 0.5;
        if (ItemsList()) ItemsList()->FocusIndex(0);
        // Gives the list time to scroll, so that the tooltip opens over the card in its final
        // place.
        Later(WhileLinked, ScrollSeconds, [this] {
            tooltip.Show(Root(), "DailyCollections.Tutorial");
            // Gets OnFrame going, which then watches for the tooltip's closing.
            Wake();
        });
    }

    void OnPointerClick() override {
        tooltip.Toggle(Root(), "DailyCollections.Tooltip");
        Wake();
    }

    // Null when the card's parent does not belong to an items list, so the result is tested before
    // use.
    ItemsListView* ItemsList() const { return dynamic_cast<ItemsListView*>(Root().Parent().Owner()); }

    Value<bool> IsWaiting;
    Value<int> FindsLeft;
    DailyCollectionsToolTipUIView tooltip;
};

class DailyCollectionsCompletedPopupView : public QuestRewardPopup {
public:
    void Describe(Names& names) override { names("Picture", Picture); }

private:
    void OnOpened() override {
        // The set may be gone by now, and without it there is neither a picture nor a reward to
        // show.
        if (!ActiveQuest()) return Close();
        Picture = ActiveQuest()->QuestData->ItemData->Icon.Key;
        ShowRewards(ActiveQuest()->QuestData->Rewards);
    }
    // Until this call the state stays Completed and the popup remains due. The rewards were
    // granted with the last find, so nothing is paid here.
    void OnAcknowledged() override { DailyCollectionsService::MarkRewardSeen(); }

    Value<std::string> Picture;
};

struct SetLine {
    std::string State, Id;
    int FindsToGo = 0, Found = 0, Total = 0;
};
template <class F>
void Fields(F& f, SetLine& l) {
    f("state", l.State);
    f("id", l.Id);
    f("findsToGo", l.FindsToGo);
    f("found", l.Found);
    f("total", l.Total);
}

std::string PrintSet() {
    // Without a set an empty one is printed, with counts of 0, while the state and the finds to go
    // are still real.
    const DailyCollectionsActiveQuest quest = ActiveQuest() ? *ActiveQuest() : DailyCollectionsActiveQuest{};
    return WriteJson(SetLine{.State = std::string(NameOf(DailyCollectionsService::GetState())),
                             .Id = quest.QuestData ? quest.QuestData->ID : "",
                             .FindsToGo = FindsToGo(),
                             .Found = quest.CollectedAmount,
                             .Total = quest.TotalToCollectAmount});
}

}  // namespace

void RegisterDailyCollections(Registry& registry) {
    registry.AddConfig<TrovaraDailyCollectionsConfig>("TrovaraDailyCollections");
    registry.AddAsset<DailyCollectionQuestData>("daily-sets");
    // LeadingItemCard names its template by the same constant, so the list creates this view.
    registry.AddView<DailyCollectionGroupProgressView>(DailyCollectionCardTemplate);
    registry.AddView<DailyCollectionsCompletedPopupView>("DailyCollectionsCompletedPopup");
    registry.AddPrint("daily.set", PrintSet);
    AddTapCommand(registry, "daily-item",
                  [](GameEntity thing) { return thing.Has<DailyCollectionsCollectableItem>(); });
}
