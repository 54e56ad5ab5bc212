/*
 * Gathers events between frames and turns them into one consistent state per frame. Press, Move,
 * Release and Cancel change just the contacts; TakeSnapshot derives touches, phases and the
 * pointer from them. Keys, text and wheel wait in the `next` members until the snapshot takes them
 * over. An ended contact stays listed until its end has been reported, so short events are not
 * lost.
 */
#include "engine/input/input.h"

#include <algorithm>
#include <utility>

bool Input::Has(const std::vector<std::string>& keys, std::string_view key) {
    return std::ranges::find(keys, key) != keys.end();
}

// A finger can have several contacts, but at most one that has not ended, since Press cancels the
// one before. The pointer holds until `contacts` changes.
Input::Contact* Input::Running(int finger) {
    for (Contact& contact : contacts) {
        if (contact.Finger == finger && !contact.HasEnded) return &contact;
    }
    return nullptr;
}

float Input::SlipDistance() const {
    constexpr float DenseFrom = 127;  // pixels per inch, at which 10 pixels are 2 millimetres
    // At 254 pixels per inch this gives 10 * 2 = 20 pixels; at 96 the factor stays 1.
    return ClickCancelDistance * std::max(PixelsPerInch / DenseFrom, 1.0f);
}

void Input::FollowClosely(int finger) {
    if (Contact* contact = Running(finger)) contact->SlipDistance = 0;
}

void Input::Press(int finger, Vec2 at) {
    if (Running(finger)) Cancel(finger);  // its release was never reported
    // The slip distance is fixed here, so a later change of PixelsPerInch affects new touches
    // only.
    contacts.push_back({.Finger = finger, .Start = at, .Latest = at, .Shown = at, .SlipDistance = SlipDistance()});
}

void Input::Move(int finger, Vec2 at) {
    if (Contact* contact = Running(finger)) contact->Latest = at;
}

void Input::Release(int finger, Vec2 at) {
    if (Contact* contact = Running(finger)) {
        contact->Latest = at;
        contact->HasEnded = true;
    }
}

void Input::Cancel(int finger) {
    if (Contact* contact = Running(finger)) contact->HasEnded = contact->WasCancelled = true;
}

void Input::KeyDown(std::string_view key) {
    // This comes before the test for held keys, so that text fields get the repeats.
    nextKeyStrokes.emplace_back(key);
    if (Has(keysHeld, key)) return;  // a held key repeats
    keysHeld.emplace_back(key);
    nextKeysDown.emplace_back(key);
}

// The key stays in nextKeysDown, so one pressed and released between two frames still goes down
// for a frame.
void Input::KeyUp(std::string_view key) { std::erase(keysHeld, key); }

// The touch takes only the last step of a finger that leaves its place slowly, and the whole way of a quick one. It
// goes in the direction of the whole way, which decides what is dragged.
bool Input::BeginsDrag(Contact& contact) {
    if (contact.IsDragging) return false;
    const Vec2 way = contact.Latest - contact.Start;
    const float distance = Length(way);
    // The test for 0 prevents a division by zero below when FollowClosely has set the slip
    // distance to 0.
    if (distance == 0 || distance < contact.SlipDistance) {
        contact.Slipped = distance;
        return false;
    }
    // If the finger was 9 pixels away in the last frame and is now 10 away, the lag is 9 and the
    // touch moves by 1. A flick from 0 to 40 has no lag and moves by 40.
    contact.Lag = way * (contact.Slipped / distance);
    return contact.IsDragging = true;
}

void Input::TakeSnapshot() {
    std::erase_if(contacts, [](const Contact& contact) { return contact.IsOver; });
    touches.clear();
    wentDown = wentUp = false;
    bool hasDragBegun = false;

    for (Contact& contact : contacts) {
        // If a finger is pressed again before its release has been reported, the new touch waits for a later frame.
        const bool waits = std::ranges::any_of(touches, [&](const Touch& t) { return t.Id == contact.Finger; });
        if (waits) continue;

        const bool beginsDrag = contact.IsShown && BeginsDrag(contact);
        hasDragBegun = hasDragBegun || beginsDrag;
        Touch touch{.Id = contact.Finger,
                    .Position = contact.IsDragging ? contact.Latest - contact.Lag : contact.Start};
        touch.Delta = touch.Position - contact.Shown;
        touch.IsTap = contact.IsTap && !contact.WasCancelled;
        if (!contact.IsShown) {
            touch.Phase = TouchPhase::Began;
            if (touches.empty() && primary < 0) {
                primary = contact.Finger;
                wentDown = true;
            }
        } else if (contact.HasEnded && (!beginsDrag || contact.WasCancelled)) {
            // A released finger whose drag begins in this frame does not get here: it is shown as
            // Moved first and ends in the next frame. A cancelled one ends at once.
            touch.Phase = contact.WasCancelled ? TouchPhase::Cancelled : TouchPhase::Ended;
            contact.IsOver = true;
            if (primary == contact.Finger) {
                primary = -1;
                wentUp = true;
            }
        } else if (touch.Delta != Vec2{}) {
            touch.Phase = TouchPhase::Moved;
        }
        contact.IsShown = true;
        contact.Shown = touch.Position;
        touches.push_back(touch);
    }
    if (hasDragBegun) {
        for (Touch& touch : touches) touch.IsTap = false;
        // Contacts that still wait for their first frame keep their tap.
        for (Contact& contact : contacts) contact.IsTap = contact.IsTap && !contact.IsShown;
    }

    // The pointer stays at the last touch after the finger is lifted.
    if (!touches.empty()) hover = touches.front().Position;
    pointer = hover;
    wheel = std::exchange(nextWheel, {});
    keysDown.swap(nextKeysDown);
    nextKeysDown.clear();
    keyStrokes.swap(nextKeyStrokes);
    nextKeyStrokes.clear();
    typed.swap(nextTyped);
    nextTyped.clear();
}

void Input::CancelAll() {
    for (Contact& contact : contacts) {
        // Contacts that have already ended keep their normal end. The others are reported as
        // cancelled by the next snapshot.
        if (!contact.HasEnded) contact.HasEnded = contact.WasCancelled = true;
    }
    keysHeld.clear();
}
