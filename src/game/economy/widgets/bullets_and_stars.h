// One element of a row of page dots or stars.
#pragma once

#include <functional>

#include "base/tasks/task.h"
#include "ui/views/ui_view.h"

struct LightRow {
    bool IsOn = false;
};

class PaginationBulletGroup : public UiView {
public:
    void Describe(Names& names) override { names("Dots", Dots)("Choose", &PaginationBulletGroup::Choose); }

    std::function<void(int)> OnChosen = [](int) {};  // gets the page of a dot that was clicked

    void Setup(int pages);  // selects the first page
    void Select(int page);  // clamped to the valid range
    void Next() { Select(page + 1); }
    void Previous() { Select(page - 1); }
    int Page() const { return page; }

private:
    void Choose(const Act& act) { OnChosen(act.Row); }

    List<LightRow> Dots;
    int page = 0;
};

// Shows up to three won stars. Events display it over their maps.
class StarsView : public UiView {
public:
    void Describe(Names& names) override { names("Stars", Stars)("IsUsed", IsUsed); }
    void SetStarsAmount(int amount);

    bool UpdatesEnabled = true;  // the stars go out as the run's stopwatch passes their times

private:
    void OnLinked() override;
    void FollowTimer();

    List<LightRow> Stars;
    Value<bool> IsUsed;
};

// One star of the adventure mode's rating, which fills from left to right.
class AdventureModeStarView : public View {
public:
    void Describe(Names& names) override {
        names("IncompleteStarImage", IncompleteStarImage)("CompletedStarImage", CompletedStarImage);
        names("ProgressPanel", ProgressPanel)("ProgressText", ProgressText);
    }

    float FillAmount() const { return CompletedStarImage.Fill(); }
    void SetFillAmount(float fillAmount) { CompletedStarImage.SetFill(fillAmount); }
    bool IsFilled() const { return FillAmount() >= 1; }

    // The progress panel is hidden until the owner shows it. The whole star fades through Root().
    Widget IncompleteStarImage, CompletedStarImage, ProgressPanel;
    Value<std::string> ProgressText;
};

// Three of those stars, which fill one by one.
class AdventureModeStarGroupView : public View {
public:
    // The stars that are shown in the end. A fraction fills the last one partly, within `clampMinMax` unless that is
    // zero.
    void SetStarsRating(float completedStars, Vec2 clampMinMax = {});

    // Empties the stars but for the first `notAnimatedStars`, and fills them again up to the rating.
    Task<> CreateShowSequence(Scope& scope, double firstDelay, int notAnimatedStars = 0);

private:
    std::vector<AdventureModeStarView*> Stars() const;
};
