// What the player has to find: a row of cards. It follows each find, which flies to its card.
#pragma once

#include <string_view>
#include <vector>

#include "engine/tween/tween.h"
#include "ui/views/ui_view.h"

class CollectableGroupProgressView;

class ItemsListView : public UiView {
public:
    void Describe(Names& names) override { names("Cards", cards); }

    // Anew, with the first icons flying in.
    void Setup();

    // Brings a card to the middle, where the list is long enough for that.
    void Focus(std::string_view itemId);
    void Select(CollectableGroupProgressView& card);  // also names it

    std::vector<CollectableGroupProgressView*> Cards() const;  // as they lie there
    // One that is not complete, rather than another; null where there is none.
    CollectableGroupProgressView* CardOf(std::string_view itemId) const;

private:
    void OnLinked() override;
    void CreateCards();
    void FlyIconsIn();
    void Clear();
    void Follow(GameEntity found);
    void SendToCard(GameEntity found, const CollectableGroupProgressView& card);
    Tween ScrollTo(const Widget& card, double seconds);

    Widget cards;
    std::vector<GameEntity> entities;  // of the cards, as they were made
    Scope intro{"icons fly in"};
    Tween scrolling;
    bool hasNewArea = false;  // opened, but the player has not seen it yet
};
