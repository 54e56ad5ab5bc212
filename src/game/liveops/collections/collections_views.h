// The album's button, its banner and its pages.
#pragma once

#include <string>

class Registry;

struct CollectionTabRow {
    std::string Badge;
    bool IsOpen = false, IsComplete = false, CanClaim = false;
};

struct CollectionItemRow {
    std::string Icon;
    std::string Caption;  // the item's name, or the world to look in
    bool IsFound = false;
};

void RegisterCollections(Registry& registry);

template <class F>
void Fields(F& f, CollectionTabRow& r) {
    f("Badge", r.Badge);
    f("IsOpen", r.IsOpen);
    f("IsComplete", r.IsComplete);
    f("CanClaim", r.CanClaim);
}
template <class F>
void Fields(F& f, CollectionItemRow& r) {
    f("Icon", r.Icon);
    f("Caption", r.Caption);
    f("IsFound", r.IsFound);
}
