// The widget on the map, the tutorial, the progress popup with its chest, and the end of a map during a stage.
#include "app/startup/registry.h"
#include "base/core/log.h"
#include "base/math/numbers.h"
#include "engine/canvas/canvas.h"
#include "game/economy/currencies/balance_label_view.h"
#include "game/economy/flights/flying_elements_service.h"
#include "game/economy/rewards/rewards.h"
#include "game/economy/widgets/chest_view.h"
#include "game/economy/widgets/tooltip_view.h"
#include "game/level/flow/map_complete_popups.h"
#include "game/level/flow/map_modes_popup.h"
#include "game/level/navigation/going_home.h"
#include "game/map/map_service.h"
#include "game/map/tracking/level_tracking_info.h"
#include "game/model/menus/ui_slots.h"
#include "game/model/modes/game_mode_data.h"
#include "game/model/progression/progression_service.h"
#include "game/model/progression/world_progress.h"
#include "game/model/worlds/world_data.h"
#include "game/modes/hunt_frenzy/hunt_frenzy_service.h"
#include "game/modes/hunt_frenzy/register.h"
#include "services/ads/ad_service.h"
#include "ui/texts/durations.h"
#include "ui/texts/localization.h"
#include "ui/widgets/double_tap_button.h"

namespace {

using namespace HuntFrenzyService;

// Tags this part's log lines, among them the widget's tap traces and the error for a progress
// popup without a result.
const Logger logger{"HuntFrenzyViews"};

// Cuts the countdown down to whole seconds, so 4.9 reads as 4. Without a countdown it gives 0,
// which looks the same as time run out; callers that need the difference ask
// IsPlayingHuntFrenzyEvent first.
int SecondsLeft() {
    const auto* countdown = Game().Find<HuntFrenzyActiveEventTimerCountdown>();
    return countdown ? static_cast<int>(countdown->Value) : 0;
}

// Sets the scale back to 1 before the punch, so a bump that interrupts another doesn't start from
// a half-swollen size. The tween is returned so that callers can delay it, stop it or chain a step
// to its end.
Tween Bump(Widget widget, float strength) {
    widget.SetScale(1);
    return The<Tweens>().Punch<WidgetScale>(widget, {strength, strength}, 0.75, 6);
}

// Exists only while it is shown in its slot of the HUD.
class HuntFrenzyUIWidgetView : public UiView {
public:
    void Describe(Names& names) override {
        names("Icon", Icon)("Time", Time)("Amount", Amount)("TimerColor", TimerColor)("IsFailed", IsFailed);
        names("FrenzyWidget", Container)("ItemImage", ItemImage)("ProgressCircleImage", Circle);
    }

private:
    static constexpr double DoubleTapSeconds = 0.33;

    // Publishes the item image in a game record, wires the taps and subscribes to the game's
    // records. ShowOrHide removes that record again once the widget has shrunk.
    void OnLinked() override {
        Game().Replace(HuntFrenzyUIWidget{ItemImage});
        Tooltip().Setup("@Frenzy.Tooltip.Title", "@Frenzy.Tooltip.Message", "@Frenzy.Tooltip.Dismiss");
        taps.emplace(Container, DoubleTapSeconds);
        taps->OnSingle.Connect(WhileLinked, [this] { Tap(); });
        taps->OnDouble.Connect(WhileLinked, [] { DoubleTap(); });

        // The records bound to this lambda affect whether and how the widget is shown, but not the
        // number of items found. A new state record and a landed item go through ShowState, which
        // updates the progress as well.
        const auto refresh = [this] { RefreshActiveState(); };
        Listeners.On<Added<HuntFrenzyFailedEventCooldown>>(Game(), refresh);
        Listeners.On<Removed<HuntFrenzyFailedEventCooldown>>(Game(), refresh);
        Listeners.On<Added<HuntFrenzyTutorialPopup>>(Game(), refresh);
        Listeners.On<Removed<HuntFrenzyTutorialPopup>>(Game(), refresh);
        Listeners.On<Added<HuntFrenzyUIProgress>>(Game(), refresh);
        Listeners.On<Added<HuntFrenzyActiveEventTimerCountdown>>(Game(), refresh);
        Listeners.On<Added<HuntFrenzyStateRecord>>(Game(), [this] { ShowState(); });
        Listeners.On<Added<FlyingAnimationComplete>>(Game(), [this](GameEntity flight) { OnLanded(flight); });
        // The listeners hear only of later changes, so the state at the time of linking is drawn
        // here.
        ShowState();
    }

    UITooltipView& Tooltip() const { return *Part<UITooltipView>(); }

    // The order matters: RefreshProgress reads IsFailed, which RefreshActiveState sets. The other
    // way round, the circle would be filled according to the previous result.
    void ShowState() {
        RefreshActiveState();
        RefreshProgress();
    }

    // Works everything out anew from the game's records, so it can be called after any change and
    // as often as needed. Only a change of visibility starts the show or hide animation.
    void RefreshActiveState() {
        const bool wanted = GetEventWidgetActiveState();
        // The exchange stores the new value and compares the old one with it. As isActive starts
        // as false, the first refresh that wants the widget plays its entrance.
        if (std::exchange(isActive, wanted) != wanted) ShowOrHide();
        // Without an active stage, the icon, item ID and time keep their last values. The widget
        // can thus still show a stage that has just ended, and OnLanded still recognises its
        // items.
        if (const HuntFrenzyActiveEvent* stage = TryGetHuntFrenzyEventComponent()) {
            Icon = stage->EventData->ItemData->Icon.Key;
            itemId = stage->EventData->ItemData->Id;
            Time = StopwatchText(SecondsLeft());
        }
        const HuntFrenzyLastEventResult* last = TryGetLatestEventResult();
        IsFailed = last && last->Result == HuntFrenzyResultType::Failed;
        // After a failed stage there is nothing to dismiss, only a result to open, so the interval
        // leaves no time for a second tap.
        taps->MaxInterval = IsFailed ? 0 : DoubleTapSeconds;

        // The threshold itself counts as late: with a threshold of 10, the warning starts when
        // SecondsLeft gives 10, that is, just before 11 seconds have become 10. The check for a
        // running stage keeps the 0 of a missing countdown from counting as late.
        const bool isLate = IsPlayingHuntFrenzyEvent() && SecondsLeft() <= Settings().AlmostRunOutOfTimeThreshold;
        // A failure takes precedence over running late. The green applies to the circle only, as
        // the time text is plum in the normal case.
        const Color color = IsFailed ? Settings().RedColor
                            : isLate ? Settings().AlmostRunOutOfTimeColor
                                     : Settings().GreenColor;
        TimerColor = IsFailed || isLate ? ToText(color) : "plum";
        // Starts no tween if the circle already has the colour, since this method runs on many
        // events.
        if (color != Circle.Tint()) The<Tweens>().To<WidgetTint>(Circle, color, 0.2);
    }

    void ShowOrHide() {
        // Reopening the scope ends what an earlier change left pending, so a tooltip planned on
        // showing can't pop up after the widget has been hidden again.
        transition.Reopen(WhileLinked);
        // Starts from the opposite end of the animation: from 0 when growing to 1, from 1 when
        // shrinking to 0.
        Container.SetScale(isActive ? 0 : 1);
        const Tween scaling = The<Tweens>()
                                  .To<WidgetScale>({transition, Container}, isActive ? Vec2{1, 1} : Vec2{}, 0.45)
                                  .Curve(isActive ? ease::OutBack : ease::InBack);
        if (isActive) {
            // Waits until the 0.45 second entrance is over. Whether the tooltip opens is decided
            // only then, by whether a stage is running at that moment; TooltipShown is saved in
            // either case.
            Later(transition, 1, [this] {
                Tooltip().ShowOrHideTooltip(IsPlayingHuntFrenzyEvent());
                saved::frenzy::TooltipShown.Set(true);
            });
        } else {
            Tooltip().SetUIActive(false);
            // The record goes and the slots are refreshed only after the shrinking is done. Done
            // at once, the widget could lose its slot in the middle of the animation.
            scaling.OnDone([] {
                Game().Remove<HuntFrenzyUIWidget>();
                RefreshUiSlots();
            });
        }
    }

    // Fills the circle by the share of items found: 2 of 5 gives 0.4. The share is capped at 1,
    // and a failed stage fills the whole circle, which is red by then. Without a progress record,
    // the text and the circle stay as they are.
    void RefreshProgress() {
        const auto* progress = TryGetLastCompletedOrCurrentEventEntity().Find<HuntFrenzyEventProgress>();
        if (!progress) return;
        Amount = GetCurrentEventItemCollectionProgressText();
        const float share = Ratio(progress->CollectedAmount, progress->TotalAmountToCollect);
        The<Tweens>().To<WidgetFill>(Circle, IsFailed ? 1 : std::min(share, 1.0f), 0.2);
        // A player who has found one has understood the tooltip, which covers a part of the map.
        if (IsFailed || share > 0) Tooltip().ShowOrHideTooltip(false);
    }

    // Reacts to a finished flight only if it carried this stage's item; other flying elements and
    // those without an ID are ignored.
    void OnLanded(GameEntity flight) {
        const auto* id = flight.Find<FlyingElementId>();
        if (!id || id->Value != itemId) return;
        ShowState();
        // Two bumps at once would both drive the scale, so the earlier one is stopped when items
        // land in quick succession.
        bump.Kill();
        bump = Bump(ItemImage, 0.18f).Delay(0.05);
    }

    // During a stage a tap toggles the tooltip. After a failed stage it opens the result, but only
    // while the cooldown record exists. That record is removed first, so a second tap doesn't open
    // the popup again, and its removal also refreshes the widget through the listener in OnLinked.
    void Tap() {
        logger.Debug("[Hunt Frenzy Widget UI] tap");
        if (IsPlayingHuntFrenzyEvent()) {
            logger.Debug("[Hunt Frenzy Widget UI] tap: toggle tooltip");
            Tooltip().ToggleTooltip();
        } else if (IsFailed && Game().Has<HuntFrenzyFailedEventCooldown>()) {
            Game().Remove<HuntFrenzyFailedEventCooldown>();
            ShowProgressPopup();
        }
    }

    // Gives up the stage without asking. This needs no widget state, as the service finds the
    // active stage itself.
    static void DoubleTap() {
        logger.Debug("[Hunt Frenzy Widget UI] double tap: dismiss hunt frenzy event");
        DismissHuntFrenzyEvent();
    }

    Value<std::string> Icon, Time, Amount, TimerColor;
    Value<bool> IsFailed;
    Widget Container, ItemImage, Circle;
    std::optional<UIDoubleTapButton> taps;
    std::string itemId;
    Scope transition{"show or hide"};
    Tween bump;
    bool isActive = false;
};

class HuntFrenzyUITutorialPopupView : public MapPopup {
public:
    void Describe(Names& names) override { names("MapImage", MapImage)("Icon", Icon)("Time", Time); }

private:
    // Introduces the whole quest, so it shows the icon and duration of the quest's first stage,
    // whichever stage is active. Without an active stage there is nothing to explain and the popup
    // closes at once.
    void OnOpened() override {
        const HuntFrenzyActiveEvent* stage = TryGetHuntFrenzyEventComponent();
        if (!stage) return Close();
        const auto& areas = CurrentMap()->Areas;
        // Prefers the second area's preview and falls back to the first on a map with a single
        // area. The map needs at least one area, or at() throws.
        MapImage = areas.at(areas.size() > 1 ? 1 : 0)->AreaPreviewAtlasRef.Key;
        const HuntFrenzyEventData& first = stage->QuestData->EventsData.front();
        Icon = first.ItemData->Icon.Key;
        Time = StopwatchText(static_cast<int>(first.EventDurationInSeconds()));
    }

    Value<std::string> MapImage, Icon, Time;
};

// Closing it returns to the map, where the stage goes on.
class HuntFrenzyMapCompleteUnlockPopupView : public MapCompleteUnlockPopupView {
public:
    void Describe(Names& names) override {
        MapCompleteUnlockPopupView::Describe(names);
        names("TimerOnButton", TimerOnButton);
    }
    void GoBack() override { Close(); }

private:
    // Runs the base setup first, so that hiding the elite hunt panel has the last word. The time
    // on the button is the one left at setup; it doesn't count down here.
    void Setup(const MapData& completed) override {
        MapCompleteUnlockPopupView::Setup(completed);
        Part<EliteHuntButtonPanel>()->SetShown(false);
        TimerOnButton = StopwatchText(SecondsLeft());
    }

    Value<std::string> TimerOnButton;
};

// --- the progress popup

// The tile of one stage.
class HuntFrenzyUIProgressItemView : public View {
public:
    void Describe(Names& names) override {
        names("Icon", Icon)("OutlineColor", OutlineColor)("Progress", Progress);
        names("IsStarted", IsStarted)("IsCompleted", IsCompleted);
    }

    // Shows the tile as it was before the result: sand outline, no completed mark. SetFinalState
    // or AnimateToFinalState must follow. The stage is kept by pointer, so it has to outlive the
    // tile.
    void Setup(const HuntFrenzyEventData& stage, int collected) {
        const int total = stage.TotalItemsToCollect();
        event = &stage;
        Icon = stage.ItemData->Icon.Key;
        IsStarted = stage.IsStarted();
        IsCompleted = false;
        OutlineColor = "sand";
        // A completed stage shows its full total whatever was passed in. With a total of 5, a won
        // stage gives "5/5", one failed after 3 finds "3/5", and one not yet played, for which 0
        // is passed, "0/5".
        Progress = fmt::format("{}/{}", stage.IsCompleted() ? total : collected, total);
    }

    // Green marks a completed stage and red one that was started but not completed. A stage never
    // started keeps the sand outline from Setup.
    void SetFinalState() {
        IsCompleted = event->IsCompleted();
        if (IsStarted) OutlineColor = ToText(IsCompleted ? Settings().GreenColor : Settings().RedColor);
    }

    // Meant for a stage that was just won, as it turns the outline green without checking. The
    // completed mark waits for the bump to end and then appears together with the animation.
    void AnimateToFinalState(double delay) {
        Later(Life, delay, [this] {
            OutlineColor = ToText(Settings().GreenColor);
            Bump(Root(), 0.18f).OnDone([this] {
                SetFinalState();
                PlayAnimation("Complete");
            });
        });
    }

private:
    const HuntFrenzyEventData* event = nullptr;
    Value<std::string> Icon, OutlineColor, Progress;
    Value<bool> IsStarted, IsCompleted;
};

// A stage's marker on the line below the tiles. It is a silhouette until the stage is won.
class HuntFrenzyUIProgressMilestoneImageView : public View {
public:
    void Describe(Names& names) override { names("Icon", Icon)("IsVisible", IsVisible); }

    // Keeps the stage by pointer, as the tile does, and starts as a silhouette even if the stage
    // is won; the final state must be set afterwards.
    void Setup(const HuntFrenzyEventData& stage) {
        event = &stage;
        Icon = stage.ItemData->Icon.Key;
        IsVisible = false;
    }

    void SetFinalState() { IsVisible = event->IsCompleted(); }

    // Unlike the tile, it reveals the icon first and then bumps, so the bump shows the real
    // picture.
    void AnimateToFinalState(double delay) {
        Later(Life, delay, [this] {
            SetFinalState();
            Bump(Root(), 0.25f);
        });
    }

private:
    const HuntFrenzyEventData* event = nullptr;
    Value<std::string> Icon;
    Value<bool> IsVisible;
};

// Finds where the player can go after a finished map, within the progression of the current map's
// mode. The result is null if no map is loaded, there is no further world or that world is still
// locked. The label of the continue button and the trip in Close both use it, so they agree.
const MapData* NextWorldClassicMap() {
    const MapData* map = CurrentMap();
    if (!map) return nullptr;
    const ProgressionType type = ProgressionTypeOrDefault(ModeOf(*map).Type);
    const WorldData* next = WorldBehind(*map->WorldData, type);
    return next && IsUnlocked(*next, type) ? ClassicMap(*next, type) : nullptr;
}

// Shows the result of the last stage. If the quest goes on, the player continues or watches a
// video to start the next stage. If the quest is complete, the way leads through Claim to the
// chest page, where OnChestOpened pays the rewards and only then allows continuing, with a video
// to double them if the settings permit.
class HuntFrenzyUIProgressPopupView : public MapPopup {
public:
    void Describe(Names& names) override {
        names("HeaderStepText", HeaderStepText)("HeaderColor", HeaderColor)("PopupTitleText", PopupTitleText);
        names("ProgressDescriptionText", ProgressDescriptionText)("ContinueInstructionText", ContinueInstructionText);
        names("RVButtonText", RVButtonText)("ContinueButtonText", ContinueButtonText);
        names("ChestImage", ChestImage)("Share", Share)("IsQuestFullyCompleted", IsQuestFullyCompleted);
        names("IsOnChestPage", IsOnChestPage)("HasVideo", HasVideo)("HasVideoCaption", HasVideoCaption);
        names("CanClaim", CanClaim)("CanContinue", CanContinue);
        names("Claim", &HuntFrenzyUIProgressPopupView::Claim)("WatchVideo", &HuntFrenzyUIProgressPopupView::WatchVideo);
    }

    // The continue button, and the back key while that is shown.
    void Close() override {
        // Holds the popup open until the chest of a completed quest has been opened. Code that
        // must close it regardless calls MapPopup::Close directly.
        if (!CanContinue) return;
        MapPopup::Close();
        // For an unfinished quest the list is empty, so there is nothing to fly.
        SpawnFlyingElementsFromCenter(rewards);
        if (!IsPlayingMapCompleted()) return;
        if (const MapData* next = NextWorldClassicMap())
            return RequestMap(*next, "hunt_frenzy_next_world", "progression");
        GoBackHome();
    }

private:
    void OnOpened() override {
        const HuntFrenzyLastEventResult* last = TryGetLatestEventResult();
        if (!last) {
            logger.Error("LastEventResult is null on HuntFrenzyUIProgressPopupView");
            return MapPopup::Close();
        }
        // A copy, so the result stays the same for the whole setup even if the game's record is
        // replaced meanwhile. The next line already sets off listeners, such as the widget's
        // refresh.
        const HuntFrenzyLastEventResult result = *last;
        LinkedEntity().Set<HuntFrenzyUIProgress>(true);
        // These two flags come first because the methods called below read them.
        isFailed = result.Result == HuntFrenzyResultType::Failed;
        IsQuestFullyCompleted = result.QuestData->IsQuestCompleted();
        ShowResult(result);
        ShowButtons();
        ShowStages(result);
        SetUpChest();
    }

    void ShowResult(const HuntFrenzyLastEventResult& result) {
        const int stages = static_cast<int>(result.QuestData->EventsData.size());
        // Stages are counted from 1 here. A failed stage counts as not won while those before it
        // do: failing stage 3 gives 2 won, completing it gives 3.
        const int stage = result.QuestData->TryGetIndexOf(*result.EventData) + 1;
        const int won = isFailed ? stage - 1 : stage;
        // The first stage lies at the start of the line and the chest at its end. With 5 stages,
        // winning the third gives (3 - 1) / 5 = 0.4, and completing the quest gives 5 / 5 = 1.
        Share = Ratio(IsQuestFullyCompleted ? won : won - 1, stages);
        HeaderColor = ToText(isFailed ? Settings().RedColor : Settings().GreenColor);
        PopupTitleText = isFailed ? "@Frenzy.TimeIsOut" : "@Frenzy.FoundAll";
        if (IsQuestFullyCompleted) {
            HeaderStepText = "@Frenzy.AllStagesCompleted";
            ProgressDescriptionText = "@Frenzy.QuestCompleted";
        } else {
            HeaderStepText =
                Localized(isFailed ? "Frenzy.StageFailed" : "Frenzy.StageCompleted", {{"stage", ToText(stage)}});
            // With 5 stages, completing the third leaves 2, while failing it leaves 3, as it has
            // to be played again.
            ProgressDescriptionText = Localized("Frenzy.StagesLeft", {{"count", ToText(stages - won)}});
        }
    }

    // Sets up the first page. A completed quest offers only the claim button; the others wait for
    // the chest.
    void ShowButtons() {
        const bool isMapCompleted = IsPlayingMapCompleted();
        IsOnChestPage = false;
        CanClaim = *IsQuestFullyCompleted;
        CanContinue = !IsQuestFullyCompleted;
        // The video leads to another stage on this map, so it isn't offered once the map is
        // finished. For a completed quest, OnChestOpened may switch it on later; its text for
        // doubling the rewards is already set here.
        HasVideo = !IsQuestFullyCompleted && !isMapCompleted;
        HasVideoCaption = HasVideo && !isFailed;
        RVButtonText = IsQuestFullyCompleted ? "@Frenzy.CollectTwice" : isFailed ? "@Frenzy.TryAgain" : "@Frenzy.Title";
        ContinueButtonText = IsQuestFullyCompleted   ? "@Frenzy.Collect"
                             : !isMapCompleted       ? "@Frenzy.Continue"
                             : NextWorldClassicMap() ? "@Frenzy.NextWorld"
                                                     : "@Frenzy.Home";
        // Tells how many finds start the next stage. The text stays empty if the map is finished
        // or no quest is left to play.
        const std::string finds = ToText(Settings().HuntFrenzyNextEventsStartAtCollectedAmount);
        ContinueInstructionText =
            isMapCompleted || !HasAnyUncompletedQuest() ? "" : Localized("Frenzy.NextAfter", {{"count", finds}});
    }

    void ShowStages(const HuntFrenzyLastEventResult& result) {
        const int collected = TryGetLastCompletedOrCurrentEventProgress()->CollectedAmount;
        for (const HuntFrenzyEventData& event : result.QuestData->EventsData) {
            auto& tile = OwnCanvas().Make<HuntFrenzyUIProgressItemView>("HuntFrenzyUIProgressItemView", Find("Tiles"));
            auto& marker = OwnCanvas().Make<HuntFrenzyUIProgressMilestoneImageView>(
                "HuntFrenzyUIProgressMilestoneImageView", Find("Milestones"));
            // Compares addresses, so the result must point at the stage inside the quest's own
            // list, not at a copy. Only this stage gets the collected amount, since the progress
            // record belongs to it.
            const bool isLast = &event == result.EventData;
            tile.Setup(event, isLast ? collected : 0);
            marker.Setup(event);
            // Only a stage just won is animated, with its marker one second behind the tile. The
            // others, and a failed one, show their final state at once.
            if (isLast && !isFailed) {
                tile.AnimateToFinalState(0.4);
                marker.AnimateToFinalState(1.4);
            } else {
                tile.SetFinalState();
                marker.SetFinalState();
            }
        }
    }

    void SetUpChest() {
        ChestImage = Settings().ChestDisplayData->ChestOff.Key;
        if (!IsQuestFullyCompleted) return;
        // Drawn once and kept, as each call draws anew. The chest, the grant, the doubling and the
        // flying elements must all use the same rewards.
        rewards = GetRandomWeightProductRewards();
        Part<ChestView>()->Setup(RowsOf(rewards), *Settings().ChestDisplayData);
    }

    // Switches the button off first, so a second press can't open the chest twice. The chest page
    // follows after 0.2 seconds, unless the popup is gone by then.
    void Claim() {
        CanClaim = false;
        PlayAnimation("LeaveProgress");
        Later(WhileLinked, 0.2, [this] {
            IsOnChestPage = true;
            PlayAnimation("ShowChest");
            Part<ChestView>()->Open([this] { OnChestOpened(); });
        });
    }

    // Pays the chest only while the saved debt exists and deletes the debt before paying, so one
    // debt is paid once. Without it the popup closes with no reward, through the base method
    // because Close still refuses at this point.
    void OnChestOpened() {
        if (!saved::frenzy::ChestOwed.Exists()) return MapPopup::Close();
        saved::frenzy::ChestOwed.Delete();
        Grant();
        HasVideo = Settings().DoubleChestRewardRVEnabled;
        CanContinue = true;
    }

    void Grant() { GrantRewards(rewards, "hunt_frenzy_reward", 1, OriginAt(Part<ChestView>()->Root())); }

    void WatchVideo(const Act& act) { WatchAndGoOn(WhileLinked, act.Widget).Forget(); }

    // Does nothing unless the video call reports success, so the popup stays as it was and the
    // player can try again or continue.
    Task<> WatchAndGoOn(Scope& scope, Widget button) {
        const char* location = IsQuestFullyCompleted ? "chest_claim_double" : isFailed ? "retry" : "next_event";
        AdCallParameters where = GetAdCallParameters("HuntFrenzy", location, "HuntFrenzyProgressUI");
        if (!co_await The<AdService>().ShowRewardedVideo(scope, std::move(where), button)) co_return;
        if (IsQuestFullyCompleted) {
            // OnChestOpened has already paid once; a second grant of the same rewards doubles
            // them.
            Grant();
            Close();
        } else {
            // Goes past the own Close, which could also leave the map. A stage may have become
            // active while the video ran, so the next one starts only if there is none.
            MapPopup::Close();
            if (!HasActiveHuntFrenzyEvent()) TryStartNextHuntFrenzyEvent();
        }
    }

    Value<std::string> HeaderStepText, HeaderColor, PopupTitleText, ProgressDescriptionText, ContinueInstructionText;
    Value<std::string> RVButtonText, ContinueButtonText, ChestImage;
    Value<float> Share;  // of the line from the first stage to the chest
    Value<bool> IsQuestFullyCompleted, IsOnChestPage, HasVideo, HasVideoCaption, CanClaim, CanContinue;
    std::vector<ProductReward> rewards;  // empty unless the quest is completed
    bool isFailed = false;
};

}  // namespace

// Two of the popups are registered under names that differ from their class names, so a search for
// the class name alone won't find where they are opened.
void AddHuntFrenzyViews(Registry& registry) {
    registry.AddView<UITooltipView>();
    registry.AddView<HuntFrenzyUIWidgetView>();
    registry.AddView<HuntFrenzyUITutorialPopupView>();
    registry.AddView<HuntFrenzyMapCompleteUnlockPopupView>("MapCompleteUnlockPopup_HuntFrenzy");
    registry.AddView<HuntFrenzyUIProgressItemView>();
    registry.AddView<HuntFrenzyUIProgressMilestoneImageView>();
    registry.AddView<HuntFrenzyUIProgressPopupView>("HuntFrenzyProgressPopupView");
}
