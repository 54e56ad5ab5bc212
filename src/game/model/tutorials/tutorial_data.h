// A tutorial as it is authored in content/tutorials: steps that are done one after the other.
#pragma once

#include <string>
#include <vector>

#include "base/records/asset_ref.h"

struct BoosterData;

// The action of a step. The comments name the fields of TutorialStepData that it reads. A waiting step ends when the
// player has acted; the others end at once or after their Seconds.
enum class TutorialAction {
    // --- text and pointing
    Text,              // Text, Hand, High
    Tint,              // Tint
    Highlight,         // Target, Tint, Hand
    PointAtItem,       // Tint, Hand: points at the item that was focused last
    PointAtCard,       // Tint, Hand: points at the card of a nearby item
    Arrow,             // On: a tap anywhere continues; otherwise only a tap on the target
    HideUi,            // HideArrow: the hand, HideText, HideMasks: the tint
    InputBlocker,      // On
    AnimateItemsList,  // Delay, Seconds

    // --- camera and actions
    FocusItem,                     // Target: an item's id, Index
    FocusStartItem,                // the one nearest to where the map starts
    MoveCameraTowardsNearestItem,  // Seconds
    CameraLock,                    // On
    CollectNearestItem,            // as a tap would
    ActivateBooster,               // Booster

    // --- waits
    Delay,           // Seconds
    WaitArrowClick,  // waits for the tap offered by Arrow
    WaitBoosterEnd,  // Booster: until it has ended
    WaitForFind,
    WaitForDrag,
    WaitForZoom,
    WaitForNewArea,  // until an area is unlocked and the player goes there
};

// Players with a mouse are shown its wheel instead of the hand that pinches.
enum class TutorialHand { None, Taps, Drags, Pinches, TurnsWheel };

// What the player may do meanwhile that makes a step needless. It is then skipped, and a delay is cut short.
enum class TutorialSkipCause { Never, Found, HasNewArea };

struct TutorialStepData {
    TutorialAction Action = TutorialAction::Delay;
    std::string Text;     // a localization key
    bool IsHigh = false;  // the text stands at the upper edge, where it may cover a timer, but not the lantern
    std::string Target;   // a widget by its id, or an item by its id
    int Index = 0;        // of the item in its area's list
    float Tint = 0;       // how much the rest of the screen is darkened, 0 to 1
    TutorialHand Hand = TutorialHand::None;
    bool IsOn = true;
    bool HideArrow = true, HideText = true, HideMasks = true;
    float Delay = 0, Seconds = 0;  // of real time
    AssetRef<BoosterData> Booster;
    TutorialSkipCause SkipCause = TutorialSkipCause::Never;
};

struct TutorialData {
    std::string Id;  // used in saved keys
    std::vector<TutorialStepData> Steps;
};

template <class F>
void Fields(F& f, TutorialStepData& s) {
    f("Do", s.Action);
    f("Text", s.Text);
    f("High", s.IsHigh);
    f("Target", s.Target);
    f("Index", s.Index);
    f("Tint", s.Tint);
    f("Hand", s.Hand);
    f("On", s.IsOn);
    f("HideArrow", s.HideArrow);
    f("HideText", s.HideText);
    f("HideMasks", s.HideMasks);
    f("Delay", s.Delay);
    f("Seconds", s.Seconds);
    f("Booster", s.Booster);
    f("Unless", s.SkipCause);
}
template <class F>
void Fields(F& f, TutorialData& t) {
    f("Id", t.Id);
    f("Steps", t.Steps);
}
