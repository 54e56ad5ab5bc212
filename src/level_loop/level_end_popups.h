// The popups that end a level. A game registers these classes for its own templates.
#pragma once

#include <string>

#include "base/tasks/task.h"
#include "ui/modals/modal_stage_view.h"

namespace LevelCompleteHelper {

// What comes between two levels: a request for a rating if one is due, and otherwise an interstitial.
Task<> Continue(Scope& scope, Widget button, std::string location = "level_complete");

}  // namespace LevelCompleteHelper

class LevelEndPopupView : public ModalStageView {
public:
    void Describe(Names& names) override;
    void Show(std::function<void()> done) override;
    void Hide(std::function<void()> done) override;

protected:
    // `titlesKey` names a text with titles separated by commas. The button works `continueDelay` seconds after Show.
    LevelEndPopupView(const char* titlesKey, double continueDelay)
        : titlesKey(titlesKey), continueDelay(continueDelay) {}

    virtual Task<> Continue(Scope& scope, Widget button) = 0;

private:
    void OnLinked() override;
    void OnContinue();

    const char* const titlesKey;
    const double continueDelay;
    Value<std::string> TitleText;
    Widget emoji, title, subtitle, continueButton;
    bool hasContinued = false;

    // Ends when the popup begins to close. WhileLinked lasts through the closing animation, which may play in the next
    // game.
    Scope whileOpen{"level end popup"};
};

class LevelCompletePopupView : public LevelEndPopupView {
public:
    LevelCompletePopupView() : LevelEndPopupView("LevelComplete.Title", 1.5) {}

    void StartNextLevel();  // also closes the popup

private:
    Task<> Continue(Scope& scope, Widget button) override;
};

class LevelFailPopupView : public LevelEndPopupView {
public:
    LevelFailPopupView() : LevelEndPopupView("LevelFail.Title", 2) {}

    void RestartLevel();  // also closes the popup

private:
    Task<> Continue(Scope& scope, Widget button) override;
};
