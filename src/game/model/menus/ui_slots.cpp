/*
 * Keeps the items that features put into UI slots as entities, and answers which of them a slot
 * shows. Adding, removing and other changes go through RefreshUiSlots, which replaces one unique
 * component to signal that the slots should be asked again.
 */
#include "game/model/menus/ui_slots.h"

#include <algorithm>

#include "ecs/contexts.h"

static bool ShowsOnlyOne(UiSlot slot) {
    using enum UiSlot;
    return slot == HudCorner || slot == HudTopCentre || slot == HudBanner || slot == HomeAvatar || slot == HomeBanner;
}

GameEntity AddToSlot(UiSlotItem item) {
    RefreshUiSlots();
    return Game().Create(std::move(item));
}

void RemoveFromSlot(GameEntity item) {
    if (!item) return;
    // The mark takes the item out of ShownInSlot at once, which skips entities that carry it.
    item.Set<Destroyed>(true);
    RefreshUiSlots();
}

GameEntity SlideInBanner(std::string templateName, float seconds) {
    const GameEntity banner = AddToSlot({.Slot = UiSlot::HudBanner, .Template = std::move(templateName)});
    banner.Add(UiBannerDuration{seconds});
    return banner;
}

void RefreshUiSlots() {
    GameContext& game = Game();
    // The first call stores 1 and later ones count up, so each signal differs from the one before.
    game.Replace(UiSlotsChanged{game.Has<UiSlotsChanged>() ? game.Get<UiSlotsChanged>().Times + 1 : 1});
}

std::vector<GameEntity> ShownInSlot(UiSlot slot) {
    std::vector<GameEntity> shown;
    for (const GameEntity entity : Game().Group(All<UiSlotItem>().None<Destroyed>())) {
        const UiSlotItem& item = entity.Get<UiSlotItem>();
        if (item.Slot == slot && (!item.IsShown || item.IsShown())) shown.push_back(entity);
    }
    std::ranges::stable_sort(shown, {}, [](GameEntity entity) { return entity.Get<UiSlotItem>().Order; });
    // Cut only after filtering and sorting, so a hidden item gives way to the next one and the
    // lowest Order wins.
    if (ShowsOnlyOne(slot) && shown.size() > 1) shown.resize(1);
    return shown;
}
