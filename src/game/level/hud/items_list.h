// The row of cards that shows what the player has to find. Each find flies to its card.
#pragma once

#include <set>
#include <string>
#include <string_view>
#include <vector>

#include "base/tasks/task.h"
#include "engine/tween/tween.h"
#include "ui/views/ui_view.h"

class CollectableGroupProgressView;

class ItemsListView : public UiView {
public:
    void Describe(Names& names) override { names("Cards", cards); }

    // Rebuilds the cards and flies the first icons in.
    void Setup() { Rebuild({}); }

    // Scrolls a card to the centre, if the list is long enough.
    void Focus(std::string_view itemId);
    void FocusIndex(int index);
    void Select(CollectableGroupProgressView& card);  // also shows the item's name, if the mode allows it
    void SendToCard(GameEntity found, const CollectableGroupProgressView& card);

    std::vector<CollectableGroupProgressView*> Cards() const;  // in display order
    // Prefers a card that is not complete. Returns null if the item has no card.
    CollectableGroupProgressView* CardOf(std::string_view itemId) const;

private:
    void OnLinked() override;
    void OnUnlinked() override;
    void Rebuild(const std::set<std::string>& known);  // the icons of known items do not fly in
    std::set<std::string> ShownItems() const;
    void CreateCards(const std::set<std::string>& known);
    void CreateGroupCards(const std::set<std::string>& known);
    void CreateItemCards(const std::set<std::string>& known);
    GameEntity CreateCard(const std::string& itemId);
    void UpdateLeadingCard();
    void FlyIconsIn();
    Task<> FocusAfterIntro(Scope& whileSetUp, std::string itemId);
    void Clear();
    void DestroyCards();
    void Follow(GameEntity found);
    Tween ScrollTo(const Widget& card, double seconds);

    Widget cards;
    std::vector<GameEntity> entities;  // the cards' entities, in creation order
    GameEntity leading;                // one of them, or null
    Scope intro{"icons fly in"};
    Tween scrolling;
    bool hasNewArea = false;  // an area was unlocked but not yet seen
};
