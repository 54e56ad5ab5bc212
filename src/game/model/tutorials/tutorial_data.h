// A tutorial as it is authored in content/tutorials: steps that are done one after the other.
#pragma once

#include <string>
#include <vector>

#include "base/records/asset_ref.h"

struct BoosterData;

// What a step does, and which of the fields below it reads. A step that waits ends when the player has done the thing
// itself; the others end at once, or after their Seconds.
enum class TutorialDo {
    // --- says and points
    Say,             // Text, Hand
    Darken,          // Tint
    PointAtElement,  // Target, Tint, Hand
    PointAtItem,     // Tint, Hand: at the item in view that was last focused
    PointAtCard,     // Tint, Hand: at the card of something that lies near
    OfferToGoOn,     // On: a tap anywhere goes on, else one on what is pointed at
    Hide,            // all that was said and pointed at
    BlockInput,      // On
    SlideItemsList,  // Delay, Seconds

    // --- moves
    FocusItem,         // Target: an item's id, Index
    FocusStartItem,    // the one nearest to where the map starts
    GoTowardsItem,     // Seconds
    LockCamera,        // On
    CollectStartItem,  // as a tap would
    UseBooster,        // Booster

    // --- waits
    Wait,            // Seconds
    WaitForGoOn,     // the tap that was offered
    WaitForBooster,  // Booster: until it has ended
    WaitForFind,
    WaitForDrag,
    WaitForZoom,
    WaitForNewArea,  // until it has opened and the player goes there
};

enum class TutorialHand { None, Taps, Drags, Pinches };

struct TutorialStep {
    TutorialDo Do = TutorialDo::Wait;
    std::string Text;    // by its key
    std::string Target;  // a widget by its id, or an item by its id
    int Index = 0;       // of the item in its area's list
    float Tint = 0;      // how dark all else gets, 0 to 1
    TutorialHand Hand = TutorialHand::None;
    bool On = true;
    float Delay = 0, Seconds = 0;  // of real time
    AssetRef<BoosterData> Booster;
};

struct TutorialData {
    std::string Id;  // saves name it
    std::vector<TutorialStep> Steps;
};

template <class F>
void Fields(F& f, TutorialStep& s) {
    f("Do", s.Do), f("Text", s.Text), f("Target", s.Target), f("Index", s.Index), f("Tint", s.Tint);
    f("Hand", s.Hand), f("On", s.On), f("Delay", s.Delay), f("Seconds", s.Seconds), f("Booster", s.Booster);
}
template <class F>
void Fields(F& f, TutorialData& t) {
    f("Id", t.Id), f("Steps", t.Steps);
}
