// Popups that open by themselves, at home or on a map. A feature declares each once, in a system's Initialise:
//
//     AddMapPopup({.Template = "JourneyAnnouncementPopup", .IsDue = IsDue, .Open = ShowAnnouncementPopup});
//
// If several are due, their order in Queue of content/config/PopupQueue.json decides. One that is not listed there,
// such as a chest, goes first.
#pragma once

#include <functional>
#include <string>
#include <string_view>
#include <vector>

#include "ecs/entity.h"
#include "ecs/feature.h"
#include "game/map/sessions/calm_moment.h"

enum class PopupKind {
    Result,  // is never refused at home, and opens on all maps
    News,    // like an offer, opens only where CanInterruptMap allows it
    Offer,
};

struct AutomaticPopup {
    static constexpr ecs::Row Row{.Context = In::Game, .Name = "AutomaticPopup"};
    std::string Template;
    PopupKind Kind = PopupKind::News;
    std::function<bool()> IsDue;
    std::function<void()> Open;  // creates the popup, and saves that it was shown, so that it is no longer due

    // On a map:
    bool AtMapStart = false;  // whether it opens before the first find, if an earlier map has made it due
    double Delay = SecondsAfterFind;
};

// Opens while the Home page is in front and nothing covers it. On one return home at most two popups open by
// themselves, and at most one offer among them; the others stay due for the next return. A new day counts as a return,
// because many players leave the app at home overnight.
void AddHomePopup(AutomaticPopup popup);

// Opens after a find, at the first calm moment after the delay, if it is still due then. Otherwise, and if the map ends
// before, the next find asks again. Each find brings the most urgent one, and all results.
void AddMapPopup(AutomaticPopup popup);

// For an offer that begins now: opens it once, on a map with offers or at home, as soon as the player has been
// undisturbed for a while. It is dropped when it is no longer due, and replaces a waiting offer of the same template.
// The entity lives for as long as the offer waits.
GameEntity OpenWhenUndisturbed(std::string templateName, std::function<bool()> isDue, std::function<void()> open);
void DropWaitingOffer(std::string_view templateName);

bool IsOnMapWithOffers();  // false at home, on maps with a timer, and against rivals
bool CanInterruptMap();    // the same, but also false from the start of a hunt frenzy to its result

// The limit at home, for code that chooses its own moment. If it returns true, the popup is counted and must be opened.
// It refuses unless the Home page is in front, and refuses a template that has already opened on this return.
bool ClaimHomePopup(std::string_view templateName, PopupKind kind);

// Stands after the features, so that a popup is due in the frame of the find that brings it.
class AutomaticPopupsFeature : public Feature {
public:
    AutomaticPopupsFeature();
};

// --- for the home screen

// On the entity of the home screen, so each return begins with a new one.
struct HomeVisit {
    static constexpr ecs::Row Row{.Context = In::Game, .Name = "HomeVisit", .Unique = true};
    std::function<bool()> IsHomePageInFront;
    std::vector<std::string> Popups = {};  // those that have opened by themselves
    bool HasShownOffer = false;
    int Day = 0;  // see CurrentDayNumber
};

void OpenDueHomePopup();
