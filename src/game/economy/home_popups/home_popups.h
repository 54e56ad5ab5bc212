// Limits the popups that open by themselves at home: on one return at most two, and at most one offer among them. A new
// day counts as a return, because many players leave the app at home overnight.
#pragma once

#include <functional>
#include <string>
#include <string_view>
#include <vector>

#include "ecs/row.h"

// The most urgent first, as in content/config/PopupQueue.json. The first two are never refused.
enum class PopupKind { Update, Result, NewArea, DailyGift, MonthMilestone, BattlePass, Announcement, Offer };

struct HomePopup {
    static constexpr ecs::Row Row{.Context = In::Game, .Name = "HomePopup"};
    std::string Template;
    PopupKind Kind = PopupKind::Announcement;
    std::function<bool()> IsDue;
    std::function<void()> Open;  // creates the popup and saves that it was shown
};

// Registers a popup once, at the start. While the Home page is in front and nothing covers it, the home screen opens
// the most urgent one that is due and within the limit. One that is refused stays due for the next return.
void AddHomePopup(HomePopup popup);

// The limit itself, for code that chooses its own moment. If it returns true, the popup is counted and must be opened.
// It refuses unless the Home page is in front, and refuses a template that has already opened on this return.
bool ClaimHomePopup(std::string_view templateName, PopupKind kind);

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
