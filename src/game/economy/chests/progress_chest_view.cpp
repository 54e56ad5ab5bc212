// The progress chest's button on the HUD, its popup, and what it offers to scripts and testers.
#include "app/config/config.h"
#include "app/debug/debug_page.h"
#include "app/startup/registry.h"
#include "base/core/enums.h"
#include "base/math/numbers.h"
#include "base/records/json.h"
#include "engine/tween/tween.h"
#include "game/economy/chests/chest_popup_view.h"
#include "game/economy/chests/progress_chest.h"
#include "game/economy/widgets/tooltip_product_rewards_view.h"
#include "game/model/config/progress_chest_config.h"
#include "ui/modals/modal_service.h"
#include "ui/texts/durations.h"

namespace {

// Redraws when the progress or the state changes. Only the countdown of a resting chest is polled,
// twice a second, since no record changes with it.
class ProgressChestView : public UiView {
public:
    void Describe(Names& names) override {
        names("Picture", Picture)("Caption", Caption)("IsFull", IsFull)("IsResting", IsResting)("Ring", Ring);
        names("Press", &ProgressChestView::Press);
    }

    void OnFrame() override {
        if (IsResting && The<Clock>().UnscaledTime() >= nextCountdownUpdate) ShowCountdown();
    }

    void OnRebuilt() override {
        UiView::OnRebuilt();
        Refresh(false);
    }

private:
    void OnLinked() override {
        const GameContext& game = Game();
        Listeners.On<Added<ProgressChestProgress>>(game, [this] { Refresh(true); });
        Listeners.On<Added<ProgressChestStateRecord>>(game, [this] { Refresh(true); });
        Refresh(false);
    }

    // With 3 of 12 found, the caption is "3/12" and the ring goes to 0.25. A full chest shows the
    // text for opening and a whole ring instead.
    void Refresh(bool glides) {
        const GameContext& game = Game();
        const int progress = game.Get<ProgressChestProgress>().Value, target = game.Get<ProgressChestTarget>().Value;
        Picture = CurrentChestRewards().ChestDisplayData->ChestOff.Key;
        IsFull = CurrentChestState() == ProgressChestState::Completed;
        IsResting = CurrentChestState() == ProgressChestState::Cooldown;
        Caption = *IsFull ? "@Reward.Open" : fmt::format("{}/{}", progress, target);
        // Has to follow the caption above, which it replaces with the time left.
        if (IsResting) ShowCountdown();

        constexpr double FillSeconds = 0.5;
        const float share = *IsFull ? 1 : Ratio(progress, target);
        // Ends a glide that is still running, which would otherwise keep pulling the ring towards
        // the old share.
        filling.Reopen(WhileLinked);
        if (glides) {
            The<Tweens>().To<WidgetFill>({filling, Ring}, share, FillSeconds);
        } else {
            Ring.SetFill(share);
        }
    }

    void ShowCountdown() {
        constexpr double UpdateSeconds = 0.5;
        nextCountdownUpdate = The<Clock>().UnscaledTime() + UpdateSeconds;
        // Rounded up, so that the text does not show zero while a part of a second is left.
        Caption = DurationText(std::chrono::seconds(SecondsRoundedUp(ChestRestLeft())), DurationFormat::Short);
    }

    // A chest that is not full shows its rewards as a tip. During the rest these are the first
    // milestone's, because the claim has already moved the index on.
    void Press() {
        if (IsFull) {
            if (!The<ModalService>().HasAnyModalUi()) OpenProgressChest();
        } else if (Config<ProgressChestConfig>().ChestToolTipsEnabled) {
            ShowRewardTip(Root(), RowsOf(CurrentChestRewards().Rewards));
        }
    }

    Value<std::string> Picture, Caption;
    Value<bool> IsFull, IsResting;
    Widget Ring;
    double nextCountdownUpdate = 0;
    Scope filling{"chest ring"};
};

class ProgressChestPopupView : public ChestPopupView {
    void OnLinked() override {
        // Calls the base of ChestPopupView directly, because the override there would decline or
        // claim a chest that Setup has not prepared.
        if (CurrentChestState() != ProgressChestState::Completed) return ModalStageView::Close();
        // Setup takes the rewards by value, so the popup keeps those of its own chest after
        // OnClaimed has moved on to the next milestone.
        Setup(CurrentChestRewards(), IsChestOpenedWithVideo(), "progress_chest",
              Config<ProgressChestConfig>().ProgressChestDoubleClaimEnabled);
    }
    void OnDoubleClaimButtonClicked() override { ClaimForVideo(2); }
    void OnClaimed() override { ConsumeProgressChest(); }
};

struct ChestLine {
    std::string State;
    int Index = 0, Progress = 0, Target = 0, SecondsLeft = 0;
};
template <class F>
void Fields(F& f, ChestLine& l) {
    f("state", l.State);
    f("index", l.Index);
    f("progress", l.Progress);
    f("target", l.Target);
    f("secondsLeft", l.SecondsLeft);
}

std::string PrintChest() {
    const GameContext& game = Game();
    // The records are missing until the user data has loaded, and Get needs them.
    if (!game.Has<ProgressChestTarget>()) return "{}";
    return WriteJson(ChestLine{.State = std::string(NameOf(CurrentChestState())),
                               .Index = game.Get<ProgressChestIndex>().Value,
                               .Progress = game.Get<ProgressChestProgress>().Value,
                               .Target = game.Get<ProgressChestTarget>().Value,
                               .SecondsLeft = SecondsRoundedUp(ChestRestLeft())});
}

// The 100 finds are capped at the target, so they fill a chest of up to 100 at once. They count
// outside the chest's modes too, as AddChestProgress does not ask IsChestInPlay.
DebugPage ChestCheats() {
    if (!Game().Has<ProgressChestTarget>()) return {};
    return {"Chest Progress",
            {{.Name = "ChestProgressAddProgress", .Run = [] { AddChestProgress(100); }},
             {.Name = "ChestProgressSkipCooldown", .Run = SkipChestRest}}};
}

}  // namespace

// The view names must match the ones used in progress_chest.cpp, for the HUD slot and for
// CreateGamePopup.
void RegisterProgressChest(Registry& registry) {
    registry.AddAsset<ProgressChestData>("progress-chests");
    registry.AddView<ProgressChestView>("ChestButton");
    registry.AddView<ProgressChestPopupView>("ProgressChestPopup");
    registry.AddPrint("daily.chest", PrintChest);
    registry.AddDebugPage(ChestCheats);
}
