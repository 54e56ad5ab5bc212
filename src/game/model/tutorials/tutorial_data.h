// A tutorial as it is authored in content/tutorials: steps that are done one after the other.
#pragma once

#include <string>
#include <vector>

#include "base/records/asset_ref.h"

struct BoosterData;

// The action of a step. The comments name the fields of TutorialStep that it reads. A waiting step ends when the player
// has acted; the others end at once or after their Seconds.
enum class TutorialDo {
    // --- text and pointing
    Say,             // Text, Hand
    Darken,          // Tint
    PointAtElement,  // Target, Tint, Hand
    PointAtItem,     // Tint, Hand: points at the item that was focused last
    PointAtCard,     // Tint, Hand: points at the card of a nearby item
    OfferToGoOn,     // On: a tap anywhere continues; otherwise only a tap on the target
    Hide,            // hides the text and the hand
    BlockInput,      // On
    SlideItemsList,  // Delay, Seconds

    // --- camera and actions
    FocusItem,         // Target: an item's id, Index
    FocusStartItem,    // the one nearest to where the map starts
    GoTowardsItem,     // Seconds
    LockCamera,        // On
    CollectStartItem,  // as a tap would
    UseBooster,        // Booster

    // --- waits
    Wait,            // Seconds
    WaitForGoOn,     // waits for the tap offered by Arrow
    WaitForBooster,  // Booster: until it has ended
    WaitForFind,
    WaitForDrag,
    WaitForZoom,
    WaitForNewArea,  // until an area is unlocked and the player goes there
};

enum class TutorialHand { None, Taps, Drags, Pinches };

struct TutorialStep {
    TutorialDo Do = TutorialDo::Wait;
    std::string Text;    // a localization key
    std::string Target;  // a widget by its id, or an item by its id
    int Index = 0;       // of the item in its area's list
    float Tint = 0;      // how much the rest of the screen is darkened, 0 to 1
    TutorialHand Hand = TutorialHand::None;
    bool On = true;
    float Delay = 0, Seconds = 0;  // of real time
    AssetRef<BoosterData> Booster;
};

struct TutorialData {
    std::string Id;  // used in saved keys
    std::vector<TutorialStep> Steps;
};

template <class F>
void Fields(F& f, TutorialStep& s) {
    f("Do", s.Do);
    f("Text", s.Text);
    f("Target", s.Target);
    f("Index", s.Index);
    f("Tint", s.Tint);
    f("Hand", s.Hand);
    f("On", s.On);
    f("Delay", s.Delay);
    f("Seconds", s.Seconds);
    f("Booster", s.Booster);
}
template <class F>
void Fields(F& f, TutorialData& t) {
    f("Id", t.Id);
    f("Steps", t.Steps);
}
