// What tutorials show over the map: a bubble that says what to do, and a hand that shows how.
#pragma once

#include <optional>

#include "ui/game_ui/game_ui_view.h"
#include "ui/modals/go_back.h"
#include "ui/modals/modal_stage_view.h"

struct TutorialShown;

class TutorialScreen : public GameUiView {
public:
    void Describe(Names& names) override;
    void OnFrame() override;

private:
    void OnLinked() override;
    void Speak(const std::string& key);
    void CheckElement(const std::string& id);
    void PointAt(const Rect& spot);
    void MoveHands(const Rect& spot);
    Rect Spot() const;  // the target in canvas units; empty if there is none
    bool IsOnMap() const;
    void GoOn();
    void Stop();

    const TutorialShown& Shown() const;

    Value<std::string> Picture;
    Value<bool> IsSpeaking, IsHigh, BlocksInput, OffersSpot, OffersAll;
    Widget veil, ring, hand, otherHand, mouse, wheel, spotButton, bubble, words;
    std::string said;
    std::string checkedElement;  // the last id that was looked for, so that a missing one is reported once
    float tint = 0;              // the overlay's current darkness, easing to the target
    double pointing = 0;         // seconds since the hand appeared
    std::optional<GoBackEntry> backEntry;
};

// Explains a mode before its map is played.
class TutorialPopupView : public ModalStageView {
public:
    void Describe(Names& names) override;

protected:
    void OnLinked() override;
    virtual void Start();  // the start button was tapped

    Value<std::string> Title;

private:
    Value<std::string> TitleColor, Fill, Description, Icon, Picture;
};
