// What the modes share to introduce themselves and their stages. The duel's templates in duel.ui are
// examples of both.
#pragma once

#include <string>

#include "base/tasks/task.h"
#include "ui/modals/modal_stage_view.h"

// Tells the player that a mode exists, and invites them to play it. Close is "Not now". The template's first line may
// give NotNowDelay, the seconds until that button appears; and Flow and PlayResult, which are reported as a popup flow.
class ModeSurfacingPopup : public ModalStageView {
public:
    void Describe(Names& names) override;
    void Close() override;

protected:
    void OnLinked() override;          // overrides must call it
    virtual void OnPlayClicked() = 0;  // the popup closes afterwards

private:
    void Play();
    void TrackFlow(std::string_view result);

    Value<bool> CanWait;
    bool isAnswered = false;
};

// Counts a stage in over the map, and removes itself. It is no modal: create it with OnCanvas{CanvasType::Game}. The
// template's first line may give ShowDelay in seconds, and Countdown, the number that is counted down from. A widget
// named CollectMessage follows the countdown. Its end lets the level timer run.
class StageStartPopup : public UiView {
public:
    void Describe(Names& names) override;

protected:
    void OnLinked() override;  // overrides set Stage, and must call it

    Value<int> Stage;

private:
    Task<> Run(Scope& scope);

    Value<int> Count;
};

// Whether a map is played that an announcement must not interrupt: a duel, a race, or any map with a timer, such as a
// challenge, a journey day or an event's run.
bool IsContestInProgress();
