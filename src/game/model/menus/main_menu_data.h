// The tabs of the home screen.
#pragma once

#include <string>
#include <vector>

#include "base/records/asset_ref.h"

// The tabs hold these types through AssetRef only, so a declaration is enough here.
class View;
struct Picture;

// The values are numbered by position, and JSON holds enums as numbers. Append new tabs, or stored
// numbers change their meaning.
enum class UiTab {
    Store,
    Events,
    Home,
    Challenges,
    Daily,
    Adventure_Side_Mode,
    Classic_Side_Mode,
    Activities,
    Journey,
};

struct TabData {
    std::string Id;
    // A tab whose data gives no type counts as Home.
    UiTab Type = UiTab::Home;
    std::string TitleKey;
    AssetRef<Picture> IconRef;
    AssetRef<View> ScreenTemplate;
    std::string TrackingId;
};

struct MainMenuTabs {
    std::vector<TabData> Tabs;
};
struct MainMenuData {
    std::vector<MainMenuTabs> Versions;  // the master configuration chooses one
};

template <class F>
void Fields(F& f, TabData& t) {
    // The string, not the member's name, is the key in the data, so a member can be renamed while
    // its string stays.
    f("Id", t.Id);
    f("Type", t.Type);
    f("TitleKey", t.TitleKey);
    f("IconRef", t.IconRef);
    f("ScreenTemplate", t.ScreenTemplate);
    f("TrackingId", t.TrackingId);
}
template <class F>
void Fields(F& f, MainMenuTabs& t) {
    f("Tabs", t.Tabs);
}
template <class F>
void Fields(F& f, MainMenuData& d) {
    f("Versions", d.Versions);
}
