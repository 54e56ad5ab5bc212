/*
 * Puts the jumble's state on screen: a bar and a score over the board, popups between steps and at
 * the end of a run, and the ways into the mode. The views hold only display values, which they
 * fill from JumbleService. The bar and the score panel listen to components on their linked entity
 * and follow changes, while the popups and the grid card read once, when linked or opened. On
 * leaving, the stage complete popup creates the start popup, which then announces the new step.
 * The bar holds back its requirements until the state allows them.
 */
#include <algorithm>
#include <cmath>

#include "app/startup/registry.h"
#include "base/text/text.h"
#include "game/economy/tracking/trovara_tracking.h"
#include "game/economy/widgets/bullets_and_stars.h"
#include "game/economy/world_cards/level_grid_element.h"
#include "game/level/booster_ui/booster_views.h"
#include "game/level/flow/timeout_popup.h"
#include "game/level/hud/bottom_bar.h"
#include "game/level/hud/trovara_game_ui_view.h"
#include "game/level/navigation/going_home.h"
#include "game/level/tutorial/tutorial_screen.h"
#include "game/map/map_service.h"
#include "game/map/taps/find_sound.h"
#include "game/map/timer/level_timer.h"
#include "game/model/modes/game_mode_data.h"
#include "game/model/worlds/world_data.h"
#include "game/modes/jumble/jumble_service.h"
#include "game/modes/jumble/jumble_views.h"
#include "game/modes/openings/mode_openings.h"
#include "services/ads/ad_service.h"
#include "ui/texts/localization.h"
#include "ui/views/create_view.h"

using namespace JumbleService;
using namespace JumbleKeyedAssetsCatalog;

namespace {

// Stage indices count from 0 and players from 1, so index 2 shows as 3. With no current stage it
// gives 1.
int StageNumber() { return TryGetCurrentStageIndex().value_or(0) + 1; }

// A row of the template JumbleCollectRequirementView.
struct RequirementRow {
    std::string Text;
    // The defaults describe an empty slot, locked and without text. RefreshAll pads its list with
    // such rows, so changing them changes what an unused slot looks like.
    bool IsLocked = true, IsCompleted = false;
};

// Passes each member on under the name the template uses for it. A member without a line here does
// not reach the template.
template <class F>
void Fields(F& f, RequirementRow& r) {
    f("Text", r.Text);
    f("IsLocked", r.IsLocked);
    f("IsCompleted", r.IsCompleted);
}

// Builds one row for each requirement of the current step, in the step's order. With no step the
// list is empty, which callers must be able to show.
std::vector<RequirementRow> RowsOfCurrentStep() {
    std::vector<RequirementRow> rows;
    const JumbleCurrentStageStep* step = TryGetCurrentStageStep();
    if (!step) return rows;
    for (const JumbleStageStepRequirement& requirement : step->StepRequirements) {
        RequirementRow row{.Text = {}, .IsLocked = false, .IsCompleted = requirement.IsRequirementCompleted()};
        const std::string name = Localized(TextKeyOfTag(requirement.CategoryOrItemName));
        // A completed row keeps its text empty and is told apart by IsCompleted alone. An open one
        // gets the category's localized name and the number still to find.
        if (!row.IsCompleted)
            row.Text = FormatText(Localized("Jumble.Requirement"), {name, requirement.AmountLeftToCollect});
        rows.push_back(std::move(row));
    }
    return rows;
}

// --- on the board

class JumbleBottomBarView : public BaseBottomBarView {
public:
    void Describe(Names& names) override {
        names("MapName", MapName)("Requirements", Requirements)("HasNoAds", HasNoAds);
    }

    void SetupMap(const MapData& map) override {
        BaseBottomBarView::SetupMap(map);
        // Read only here, so a change in the ads setting reaches the bar with the next SetupMap.
        HasNoAds = AreAdsDisabled();
        RefreshAll();
    }

private:
    void OnLinked() override {
        BaseBottomBarView::OnLinked();
        // One refresh serves every event. The listeners on the game state matter most: a step that
        // arrives while RefreshAll is holding back its rows is shown only when a later change of
        // state calls it again.
        const auto refresh = [this] { RefreshAll(); };
        Listeners.On<Added<JumbleCurrentStageStep>>(LinkedEntity(), refresh);
        Listeners.On<Added<JumbleGameState>>(LinkedEntity(), refresh);
        Listeners.On<Removed<JumbleGameState>>(LinkedEntity(), refresh);
        // The texts are stored already translated, so new localization records mean building them
        // again.
        Listeners.On<Added<LocalizationRecord>>(The<AppContext>(), refresh);
    }

    std::string TitleOf(const MapData& map) const override {
        // The alpha is forced to 1, so the label is opaque whatever alpha the map's data holds.
        const std::string color = ToText(ModeOf(map).NameLabelColor.WithAlpha(1));
        return FormatText(Localized("Jumble.NameLabel"), {Localized(TextKey(*map.WorldData)), color, StageNumber()});
    }

    // Does nothing without a map. The title is set before the state is checked, so the stage
    // number moves on even while the requirements are held back.
    void RefreshAll() {
        const MapData* map = CurrentMap();
        if (!map) return;
        MapName = TitleOf(*map);

        // The popup tells the next step first. Until it has gone, the bar keeps the finished one.
        if (GetJumbleState() == JumbleStateType::StageStepCompletedUI) return;
        std::vector<RequirementRow> rows = RowsOfCurrentStep();
        // The list ends up with exactly two rows. A step with one requirement gets a locked, empty
        // second row, and a step that is missing gets two of them.
        rows.resize(2);
        Requirements.Show(std::move(rows));
    }

    List<RequirementRow> Requirements;
    Value<bool> HasNoAds;
};

class JumbleScorePanel : public UiView {
public:
    void Describe(Names& names) override { names("Score", Score); }

private:
    void OnLinked() override {
        Listeners.On<Added<JumbleScore>>(LinkedEntity(), [this](const JumbleScore& score) {
            // The number follows each change, but the animation plays only on a rise: 10 to 15
            // plays it, a reset from 15 to 0 does not.
            Score = score.CurrentScore;
            if (score.CurrentScore > score.PreviousScore) PlayAnimation("Score");
        });
    }

    Value<int> Score;
};

// --- between steps

class JumbleStepStartPopup : public StageStartPopup {
public:
    void Describe(Names& names) override {
        StageStartPopup::Describe(names);
        names("Step", Step)("Steps", Steps)("HasSteps", HasSteps)("Requirements", Requirements);
    }

private:
    // Without a step there is nothing to announce, and the popup closes before it has paused the
    // timer. The base's OnLinked comes last, so it runs with the values and rows already filled
    // in.
    void OnLinked() override {
        const JumbleCurrentStageStep* step = TryGetCurrentStageStep();
        if (!step) return Close();
        PauseLevelTimer(true);
        Stage = StageNumber();
        Steps = step->TotalAmountOfStepsOnStage;
        // Turns the steps left, the current one included, into a number counted from 1. Of 3 steps
        // with 3 left it gives 3 - 2 = 1, with 1 left 3 - 0 = 3. The max keeps 0 left at 3 instead
        // of 4.
        Step = step->TotalAmountOfStepsOnStage - std::max(step->LeftStepsToCompleteStage - 1, 0);
        HasSteps = step->TotalAmountOfStepsOnStage > 1;
        Requirements.Show(RowsOfCurrentStep());
        StageStartPopup::OnLinked();
    }

    Value<int> Step, Steps;
    Value<bool> HasSteps;
    List<RequirementRow> Requirements;
};

class JumbleStageCompletePopup : public UiView {
public:
    void Describe(Names& names) override {
        names("Score", Score)("TimeBonus", TimeBonus)("Objective", Objective)("IsLeaving", IsLeaving);
        names("Continue", &JumbleStageCompletePopup::Continue);
    }

private:
    // The next stage has already been drawn.
    void OnLinked() override {
        UsesRealTime = true;
        PlaceOverHud(Root());
        PauseLevelTimer(true);
        // Counts for the stage ahead, not the one just won, because the current stage has already
        // moved on.
        const int words = GetRequiredCollectItemCountInThisStage();
        const std::string wordText = FormatText(Localized(words == 1 ? "Jumble.Word" : "Jumble.Words"), {words});
        Objective = FormatText(Localized("Jumble.Objective"), {wordText});
        // The bonus belongs to the finished stage, one before the current index: with index 3 now
        // current, the bonus is that of index 2.
        const int bonus = GetSecondsToAddOnStageComplete(TryGetCurrentStageIndex().value_or(0) - 1);
        TimeBonus = FormatText(Localized("Jumble.BonusSeconds"), {bonus});
        Score = CurrentScore();
        PlayAnimation("Show");
        PlayAfterFind("stage-won");
    }

    void Continue() {
        IsLeaving = true;
        HideAndClose(WhileLinked).Forget();
    }

    // The order matters: the ad comes while the popup is still up, then the popup hides, and its
    // successor is created before it closes. Close stays last because the steps before it still
    // work on this view.
    Task<> HideAndClose(Scope& scope) {
        if (ShouldShowInterstitial()) {
            const InterAdCallParameters where(InterstitialAdSource::InLevel,
                                              {"Jumble", "jumble_stage_complete", "Jumble"});
            // The interval starts again only if the call reports success. Otherwise it is left as
            // it was.
            if (co_await The<AdService>().ForceShowInterstitial(scope, where)) RestartInterstitialInterval();
        }
        PlayAnimation("Hide");
        // Leaves the hide animation half a second, counted in real time so that it does not depend
        // on game time running.
        co_await Seconds(0.5, Time::Real);
        CreateView(JumbleStageStartPopupRef, OnCanvas{CanvasType::Game}, JumbleUIStepCompleted{});
        Close();
    }

    Value<int> Score;
    Value<std::string> TimeBonus, Objective;
    Value<bool> IsLeaving;
};

// --- the end of a run

class JumbleAddTimeButton : public AddTimeButton {
public:
    JumbleAddTimeButton() { AdFeature = "level"; }

    void Describe(Names& names) override {
        DescribeButton(names);
        names("Info", Info);
    }

private:
    // Writes only the label here, with the number of seconds taken from the booster's setting.
    void SetSecondsToAdd() override {
        Info = FormatText(Localized("Jumble.Timeout.Hourglass"), {Settings().JumbleTimerSecondsToAddWithBooster});
    }

    Value<std::string> Info;
};

class JumbleTimeOutPopup : public TimeModeTimeoutPopupView {
public:
    void Describe(Names& names) override {
        TimeModeTimeoutPopupView::Describe(names);
        names("Title", Title)("TotalScore", TotalScore)("HighestScore", HighestScore)("BetterThan", BetterThan);
    }

private:
    void OnOpened() override {
        TimeModeTimeoutPopupView::OnOpened();
        // The stars are capped at 3 because they also choose the title: 5 stars become 3 and lead
        // to Title3. Each number that can come out needs its own text.
        const int score = CurrentScore(), stars = std::min(GetJumbleStarsBasedOnScore(score), 3);
        const float percent = BetterThanPercent(score);
        Title = fmt::format("@Jumble.Timeout.Title{}", stars);
        TotalScore = FormatText(Localized("Jumble.Timeout.Total"), {score});
        const int best = GetJumbleHighScore(CurrentMap()->Id);
        HighestScore = FormatText(Localized("Jumble.Timeout.Highest"), {best});
        // A percentage of exactly 0 leaves the line empty. Others are rounded to the nearest whole
        // number, so 86.6 shows as 87.
        BetterThan =
            percent == 0 ? "" : FormatText(Localized("Jumble.Timeout.Better"), {static_cast<int>(std::lrint(percent))});
        AdventureModeStarGroupView& group = *Part<AdventureModeStarGroupView>();
        // The rating has to be set before the show sequence, which presents it.
        group.SetStarsRating(static_cast<float>(stars));
        group.CreateShowSequence(WhileLinked, 1).Forget();
    }

    void OnMissOutButtonClicked() override {
        Close();
        GoBackHome();
    }

    Value<std::string> Title, TotalScore, HighestScore, BetterThan;
};

// --- the ways in

class JumbleSurfacingPopupView : public ModeSurfacingPopup {
    // Does not start a run itself. It goes to the home tab with a target that names the jumble's
    // progression, mode and map.
    void OnPlayClicked() override {
        HomeTarget target;
        target.Progression = ProgressionType::Jumble;
        target.Mode = GameMode::Jumble;
        target.Map = JumbleMap();
        GoBackHome(UiTab::Home, std::move(target));
    }
};

class JumbleTutorialPopup : public TutorialPopupView {
public:
    void Describe(Names& names) override { names("Title", Title)("Start", &JumbleTutorialPopup::Start); }

private:
    void Start() override {
        TutorialPopupView::Start();
        TrackJumbleProgressionFunnel("tutorial_complete");
        // Taking the flag off first makes the next line a real addition, which listeners can
        // notice.
        Game().Set<JumbleTutorialCompleted>(false);  // it is still set if the tutorial was reset
        Game().Set<JumbleTutorialCompleted>(true);
    }
};

class JumbleLevelGridElement : public HomeLevelGridElement {
public:
    void Describe(Names& names) override {
        names("Picture", Picture)("Score", Score)("Play", &JumbleLevelGridElement::Play);
    }

private:
    void OnLinked() override {
        const MapData& map = *JumbleMap();
        Setup(map.WorldData.Get(), &map, false);
        // The number and the stars come from the same high score, so the card cannot show one
        // without the other matching.
        const int best = GetJumbleHighScore(map.Id);
        Score = best;
        Part<AdventureModeStarGroupView>()->SetStarsRating(static_cast<float>(GetJumbleStarsBasedOnScore(best)));
    }

    void PrepareCustomData(const WorldData&, const MapData* map, CustomHomeLevelData& custom) override {
        // Without an override the icon stays as the caller prepared it.
        if (map->MapIconOverrideRef) custom.LevelIconRef = map->MapIconOverrideRef;
    }

    void RefreshLevelPanel(bool) override {}  // it is never locked, and has no progress

    Value<int> Score;
};

}  // namespace

// The views above are local to this file, so this is where they become known to the registry. A
// new view needs a line here.
void AddJumbleInterfaceViews(Registry& registry) {
    registry.AddView<JumbleBottomBarView>();
    registry.AddView<JumbleScorePanel>();
    // One class serves two templates, the start of a stage and the next step within it. A change
    // to JumbleStepStartPopup affects both.
    registry.AddView<JumbleStepStartPopup>(JumbleStageStartPopupRef);
    registry.AddView<JumbleStepStartPopup>(JumbleNextStepPopupRef);
    registry.AddView<JumbleStageCompletePopup>();
    registry.AddView<JumbleAddTimeButton>();
    registry.AddView<JumbleTimeOutPopup>();
    registry.AddView<JumbleSurfacingPopupView>();
    registry.AddView<JumbleTutorialPopup>("TutorialPopup_Jumble");
    registry.AddView<JumbleLevelGridElement>();
}
