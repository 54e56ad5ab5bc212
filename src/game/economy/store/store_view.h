// The list of the store's cards. The store popup, the Store tab and the small shops each put it into a scroll view.
#pragma once

#include <string>
#include <vector>

#include "base/tasks/task.h"
#include "ecs/subscriptions.h"
#include "engine/canvas/view.h"
#include "game/economy/store/store_service.h"

class Registry;

class StoreView : public View {
public:
    void Describe(Names& names) override;

    // Builds the cards, unless they are up to date. After the first call the view follows the ads, the offers and the
    // store's readiness by itself.
    void Setup();
    const std::vector<StoreListing>& Listing() const { return listing; }

    // The scroll position that shows the section: the end if there is no such section, the top in the flat layout.
    Vec2 GetSectionPosition(Widget scroller, int sectionUuid) const;
    Task<> ScrollToSection(Scope& scope, Widget scroller, int sectionUuid);

private:
    void FollowChanges();
    void Build();
    Widget CreateStoreSection(const StoreContentSectionData& section);  // returns the container of its cards

    struct BuiltView {
        View* Built = nullptr;
        const StoreContentSectionData* Section = nullptr;  // null for a card of the flat layout
    };
    std::vector<StoreListing> listing;
    std::vector<BuiltView> built;
    Subscriptions listeners{Life};
    bool followsChanges = false;

    Widget StoreItemsContainer;
    Value<float> PaddingTop, Spacing;
    Value<bool> IsWaiting{false}, HasBackground{false};
};

std::vector<std::string> ListedProductIds();  // of the topmost store on the screen

void RegisterStoreView(Registry& registry);
