/*
 * Keeps the children of a slot widget in step with the entities that ShownInSlot returns. Linking
 * derives the slot from the template name, subscribes to three records and refreshes. A refresh
 * compares the wanted entities with `items`, drops stale views, makes the missing ones and puts
 * the widgets in order. A derived view hears of each new item through OnItemShown; the banner slot
 * uses this to start a task that ends by taking the banner out of the slot.
 */
#include "game/level/hud/ui_slot_view.h"

#include <algorithm>

#include "app/startup/registry.h"
#include "base/core/enums.h"
#include "base/core/log.h"
#include "engine/canvas/canvas.h"
#include "engine/tween/tween.h"
#include "game/map/item_records.h"
#include "game/map/map_records.h"
#include "ui/game_ui/game_ui_view.h"
#include "ui/sound/sounds.h"

namespace {

const Logger logger{"UiSlots"};

std::string TemplateOf(const EnumValue& slot) { return std::string(slot.Name) + "Slot"; }

}  // namespace

void UiSlotView::OnLinked() {
    // The template must be named after a UiSlot value plus "Slot", because the search result is
    // dereferenced at once. AddUiSlotViews registers the views under exactly these names.
    slot = static_cast<UiSlot>(std::ranges::find(ValuesOf<UiSlot>(), TemplateName(), TemplateOf)->Number);
    const GameContext& game = Game();
    Listeners.On<Added<UiSlotsChanged>>(game, [this] { Refresh(); });
    Listeners.On<Added<MapPopulated>>(game, [this] { Refresh(); });
    Listeners.On<Added<Collected>>(game, [this] { Refresh(); });
    Refresh();
}

void UiSlotView::OnRebuilt() {
    UiView::OnRebuilt();
    Refresh();
}

void UiSlotView::Refresh() {
    const std::vector<GameEntity> wanted = ShownInSlot(slot);
    // Returning true drops the item. If its widget is already gone, there is nothing left to hide
    // or end.
    std::erase_if(items, [&](const Item& item) {
        if (!item.Root) return true;
        if (std::ranges::count(wanted, item.Entity) > 0) return false;
        item.Root.Hide();
        OwnCanvas().End(*item.Root.Owner());
        return true;
    });
    for (int index = 0; const GameEntity entity : wanted) {
        auto item = std::ranges::find(items, entity, &Item::Entity);
        if (item == items.end()) {
            View& view = OwnCanvas().Make(entity.Get<UiSlotItem>().Template, Root());
            // insert may reallocate the vector, so `item` takes the returned iterator before it is
            // used again below.
            item = items.insert(item, {entity, view.Root()});
            // Without what it needs, a feature's view is left out, but not the screen around the slot.
            StageView* const linked = dynamic_cast<StageView*>(&view);
            if (linked && !Guarded(logger, view.TemplateName(), [&] { linked->Link(entity); })) {
                linked->Unlink();
                view.SetShown(false);
            }
            OnItemShown(entity, item->Root);
        }
        // Moves only what is out of place: with A, B shown and B, A wanted, B moves to 0 and A is
        // then already at 1.
        if (item->Root.Index() != index) item->Root.MoveTo(index);
        ++index;
    }
    Root().Show(!items.empty());
}

void HudBannerSlotView::OnLinked() {
    UiSlotView::OnLinked();
    Listeners.On<Removed<MapDataRecord>>(Game(), [] {
        for (const GameEntity banner : Game().Group(All<UiBannerDuration>())) RemoveFromSlot(banner);
    });
}

void HudBannerSlotView::OnItemShown(GameEntity banner, Widget root) {
    presenting.Reopen(WhileLinked);
    Present(presenting, banner, root).Forget();
}

Task<> HudBannerSlotView::Present(Scope& scope, GameEntity banner, Widget root) {
    constexpr double SlideSeconds = 0.35;
    // On a canvas 1000 wide, the shift goes from 1000 to 0 and later to -1000.
    const Vec2 away{OwnCanvas().Size().X, 0};
    const float stays = banner.Get<UiBannerDuration>().Seconds;
    root.SetShift(away);
    // The stay is counted only after this wait, so a banner does not use up its time while the HUD
    // is covered.
    co_await Until([this] { return IsUncovered(Root().Parent()); });
    The<Tweens>().To<WidgetShift>({scope, root}, {}, SlideSeconds).Curve(ease::OutCubic);
    co_await Seconds(SlideSeconds);
    CreateAppAudio("notification");  // now, because the find that has brought the news sounds first
    co_await Seconds(stays);
    The<Tweens>().To<WidgetShift>({scope, root}, -away, SlideSeconds).Curve(ease::InCubic);
    co_await Seconds(SlideSeconds);
    RemoveFromSlot(banner);
}

void AddUiSlotViews(Registry& registry) {
    for (const EnumValue& slot : ValuesOf<UiSlot>()) {
        if (static_cast<UiSlot>(slot.Number) == UiSlot::HudBanner) {
            registry.AddView<HudBannerSlotView>(TemplateOf(slot));
        } else {
            registry.AddView<UiSlotView>(TemplateOf(slot));
        }
    }
}
