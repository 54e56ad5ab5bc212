// Slots are the places of the HUD and the home screen that features fill with views of their own, so that neither
// screen has to name those features. See docs/adding-a-feature.md.
#pragma once

#include <functional>
#include <string>
#include <vector>

#include "ecs/entity.h"

// Each has a template of the same name with "Slot" appended. Those marked "one" show only their first item.
enum class UiSlot {
    HudLeft,       // the column under the home button
    HudCorner,     // one; takes the place of the modes button
    HudRight,      // the column under the store button
    HudTopCentre,  // one; empty while the mode's timer is there
    HudBanner,     // one; filled by SlideInBanner
    HomeAvatar,    // one; gives way to the back arrow
    HomeBalances,  // in the top bar, after the coins
    HomeButtons,   // the round buttons at the right of the strip
    HomeBanner,    // one; above the worlds
    HomeCards,     // side by side below the worlds
};

struct UiSlotItem {
    static constexpr ecs::Row Row{.Context = In::Game, .Name = "UiSlotItem"};
    UiSlot Slot = {};
    std::string Template;
    int Order = 0;                       // lower comes first; equal ones keep the order in which they were added
    std::function<bool()> IsShown = {};  // empty: always
};

// How long a banner of the HUD stays once it has slid in.
struct UiBannerDuration {
    static constexpr ecs::Row Row{.Context = In::Game, .Name = "UiBannerDuration"};
    float Seconds = 0;
};

// Raised by RefreshUiSlots.
struct UiSlotsChanged {
    static constexpr ecs::Row Row{
        .Context = In::Game, .Name = "UiSlotsChanged", .Unique = true, .Events = {{On::Added, 470}}};
    int Times = 0;
};

// The item's view is linked to the returned entity, and exists only while its screen is open and the item is shown.
GameEntity AddToSlot(UiSlotItem item);
void RemoveFromSlot(GameEntity item);

// Queues a banner that slides in under the top of the HUD, stays and leaves. Add the view's data to the entity.
GameEntity SlideInBanner(std::string templateName, float seconds = 2.5f);

// Makes the HUD and the home screen ask again what is shown, locked, new or due. They also ask when a map or a page
// opens and after each find.
void RefreshUiSlots();

std::vector<GameEntity> ShownInSlot(UiSlot slot);  // in display order
