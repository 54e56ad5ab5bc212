// The popup that shows the player's row among its neighbours, and plays the climb past them.
#pragma once

#include <vector>

#include "base/math/curve.h"
#include "base/tasks/task.h"
#include "ui/modals/modal_stage_view.h"

struct PlayerProfile;

// The steps of a climb: fast ones, then five slow ones. In each the other rows move down by one row.
//
// A long climb would move more rows in a frame than the eye can follow. Its fast steps therefore pass several places
// each, which also keeps the cost of a frame the same for any length.
class ClimbPlan {
public:
    ClimbPlan(int places, float budgetSeconds);

    int StepCount() const { return fastSteps + slowSteps; }
    bool IsSlow(int step) const { return step >= fastSteps; }
    int PlacesAfter(int steps) const;  // passed by so many whole steps
    float SecondsOf(int step) const;

private:
    int slowSteps, fastPlaces, fastSteps;
    float secondsPerPlace;
};

class LeaderboardRankElementView : public View {
public:
    void Describe(Names& names) override;

    void SetElement(int rank, const PlayerProfile& profile, bool isPlayer = false);
    void SetRank(int rank);
    void SetEditButtonInteractable() { IsEditable = true; }

private:
    Value<bool> IsEditable{false};
};

// Also the class of the introduction, whose template says IsIntro=yes.
class LeaderboardRankupPopupView : public ModalStageView {
public:
    void Describe(Names& names) override;
    void Close() override;

private:
    void OnLinked() override;
    void ShowHeader();
    void MakeRows();
    Task<> Climb(Scope& scope, int places);
    Task<> PassRows(Scope& scope, ClimbPlan plan);
    Task<> DropIntoPlace(Scope& scope);
    void MoveRowsDown(float part);
    void Complete();

    Value<std::string> Cup, League, RibbonColor;
    Value<int> Finds;
    Value<bool> CanContinue;
    Gradient headerGradient;
    // From the top down. The first lies above the window and enters it during a step.
    std::vector<LeaderboardRankElementView*> opponents;
    LeaderboardRankElementView* player = nullptr;
    int shownRank = 0;
    bool isIntro = false, isLeagueUp = false;
};
