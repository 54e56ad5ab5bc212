// The poster on the HUD, the two popups, and what scripts can do.
#include "app/startup/registry.h"
#include "base/records/json.h"
#include "ecs/value_of.h"
#include "engine/tween/tween.h"
#include "game/economy/flights/flying_records.h"
#include "game/level/flow/reward_popup.h"
#include "game/map/taps/tap_item_command.h"
#include "game/model/items/item_data.h"
#include "game/model/items/items.h"
#include "game/model/menus/ui_slots.h"
#include "game/modes/wanted/wanted.h"

namespace {

// The poster shown is a copy of game state taken by Refresh, which runs on linking, on a new quest
// or notification, and when the runaway's flight lands.
class WantedWidgetView : public UiView {
public:
    void Describe(Names& names) override {
        names("Picture", Picture)("HasNews", HasNews)("IsFound", IsFound)("OpenPoster", &WantedWidgetView::OpenPoster);
    }

private:
    void OnLinked() override {
        GameContext& game = Game();
        // The row is unique, so a view that links again replaces the earlier root instead of
        // adding a second one.
        game.Replace(WantedUIWidget{Root()});
        Listeners.On<Added<WantedActiveQuest>>(game, [this] { Refresh(); });
        Listeners.On<Added<WantedQuestSkippable>>(game, [this] { Refresh(); });
        // No listener here answers the removal of WantedActiveQuest, so after a find the picture
        // turns to found when the flight reaches the poster. Flights of other things end here too
        // and are left out by their missing mark.
        Listeners.On<Added<FlyingAnimationComplete>>(game, [this](GameEntity flight) {
            if (!flight.Has<WantedFlyingElement>()) return;
            Refresh();
            The<Tweens>().Punch<WidgetScale>({WhileLinked, Root()}, {0.25f, 0.25f}, 0.6, 6);
        });
        Refresh();
    }

    // An active quest wins over a result. With a result alone, the found runaway stays on the
    // poster with IsFound true; with neither, the last values remain.
    void Refresh() {
        const GameContext& game = Game();
        const auto* active = game.Find<WantedActiveQuest>();
        const auto* result = game.Find<WantedQuestResult>();
        if (!active && !result) return;
        Picture = (active ? active->Quest : result->QuestData)->ItemData->Icon.Key;
        IsFound = !active;
        HasNews = game.Has<WantedQuestSkippable>();
    }

    // WantedQuestSkippable has an event for being added but none for its removal, so the view must
    // refresh itself once the notification is off.
    void OpenPoster() {
        WantedService::DeactivateNotification();
        Refresh();
        WantedService::OpenPoster();
    }

    Value<std::string> Picture;
    Value<bool> HasNews, IsFound;
};

// The values of the template WantedPoster.
struct Poster {
    void Describe(Names& names) { names("Portrait", Portrait)("Name", Name)("Story", Story); }
    void Show(const WantedQuestData& quest) {
        Portrait = quest.Portrait.Key;
        // Name and Story are keys of texts and get a leading @, so a story key "tale" becomes
        // "@tale". Portrait is a picture's key and goes without.
        Name = "@" + TextKey(*quest.ItemData);
        Story = "@" + quest.Story;
    }

    Value<std::string> Portrait, Name, Story;
};

// After a skip it stays open and shows the next runaway.
class WantedQuestInProgressPopupView : public MapPopup {
public:
    void Describe(Names& names) override {
        poster.Describe(names);
        names("Logo", Logo)("CanSkip", CanSkip)("SkipCurrentQuest", &WantedQuestInProgressPopupView::SkipCurrentQuest);
    }

private:
    void OnOpened() override {
        // A skip brings a new active quest while the popup is open, and this puts it on show.
        Listeners.On<Added<WantedActiveQuest>>(Game(), [this] { Refresh(); });
        Refresh();
    }

    void Refresh() {
        const auto* active = Game().Find<WantedActiveQuest>();
        if (!active) return Close();
        poster.Show(*active->Quest);
        Logo = active->Quest->Logo.Key;
        CanSkip = WantedService::CanSkipQuest();
    }

    void SkipCurrentQuest() {
        // CanSkip dates from the last Refresh, so the press asks the service again.
        if (!WantedService::CanSkipQuest()) return;
        GameContext& game = Game();
        // Reward is left null, and WantedQuestCompletedPopupView closes itself on such a result.
        game.Replace(WantedQuestResult{WantedResultType::Skipped, game.Get<WantedActiveQuest>().Quest});
    }

    Poster poster;
    Value<std::string> Logo;
    Value<bool> CanSkip;
};

class WantedQuestCompletedPopupView : public QuestRewardPopup {
public:
    void Describe(Names& names) override { poster.Describe(names); }

private:
    void OnOpened() override {
        const auto* result = Game().Find<WantedQuestResult>();
        if (!result || !result->Reward) return MapPopup::Close();
        poster.Show(*result->QuestData);
        ShowRewards({result->Reward, 1});
    }

    // The result is removed before the slots are refreshed, so that they are judged without it.
    // Until then the poster and this popup can still read the finished quest.
    void OnAcknowledged() override {
        Game().RemoveIfPresent<WantedQuestResult>();
        RefreshUiSlots();
    }

    Poster poster;
};

struct WantedLine {
    std::string Quest;
    int FindsToGo = 0;
    bool OnMap = false, Skippable = false;
    int Completed = 0;
};
template <class F>
void Fields(F& f, WantedLine& l) {
    f("quest", l.Quest);
    f("findsToGo", l.FindsToGo);
    f("onMap", l.OnMap);
    f("skippable", l.Skippable);
    f("completed", l.Completed);
}

// Without an active quest, "quest" is empty and "onMap" is false; an active quest whose runaway is
// on no map also gives false.
std::string PrintWanted() {
    const auto* active = Game().Find<WantedActiveQuest>();
    return WriteJson(WantedLine{.Quest = active ? active->Quest->Id : "",
                                .FindsToGo = ValueOf<WantedCollectedItemsLeftForNextQuest>(),
                                .OnMap = active && active->NullableWantedCharacterCollectable,
                                .Skippable = WantedService::CanSkipQuest(),
                                .Completed = WantedService::CompletedQuestsCount()});
}

}  // namespace

void RegisterWanted(Registry& registry) {
    registry.AddConfig<WantedConfig>("Wanted");
    registry.AddAsset<WantedQuestData>("wanted-quests");
    registry.AddView<WantedWidgetView>("WantedButton");
    registry.AddView<WantedQuestInProgressPopupView>("WantedQuestPopup");
    registry.AddView<WantedQuestCompletedPopupView>("WantedCompletedPopup");
    registry.AddPrint("wanted", PrintWanted);
    // The mark WantedCollectableItem picks out the runaway, so a script can tap it without knowing
    // which item it is.
    AddTapCommand(registry, "wanted", [](GameEntity thing) { return thing.Has<WantedCollectableItem>(); });
}
