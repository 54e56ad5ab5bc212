/*
 * Sells a locked world and then reveals it. The first popup reads the world from its entity, shows
 * a locked preview and sets up the buy button; a purchase opens the second popup with the same
 * world. That one starts with an unlocked card under clouds and parts them once it is shown.
 */
#include "game/economy/world_cards/unlock_map_popups.h"

#include "app/device/taptic_feedback.h"
#include "base/text/text.h"
#include "game/economy/map_purchases/map_purchases.h"
#include "game/economy/widgets/buy_button.h"
#include "game/economy/world_cards/level_grid_element.h"
#include "game/map/map_records.h"
#include "game/model/worlds/world_data.h"
#include "ui/views/create_view.h"

void IapUnlockMapPopup::OnLinked() {
    const WorldData& world = *LinkedEntity().Get<WorldDataRecord>().Value;
    // The world may no longer be for sale when the popup links, so this is checked before anything
    // is set up.
    if (!CanUnlockWithMoney(world)) return Close();
    World = "@" + TextKey(world);
    Part<HomeLevelGridElement>()->SetupPreview(world, true, nullptr, ProgressionType::Default);

    BuyButton& buy = *Part<BuyButton>();
    std::string name = world.Name;
    // Spaces go before the case conversion: "Old Town" is handed to UnderscoreCase as "OldTown".
    std::erase(name, ' ');
    buy.Setup({.BuyType = BuyType::IAP, .IapProduct = world.UnlockProduct}, "iap_unlock_map_" + UnderscoreCase(name));
    // The captured world is the data that the record points to, not part of this popup's entity.
    // The connection is bound to WhileLinked because the handler uses this popup.
    buy.Bought.Connect(WhileLinked, [this, &world] {
        CreateGamePopup("IapUnlockMapSuccessPopup", Pooled{}, WorldDataRecord{&world});
        Close();
    });
}

void IapUnlockMapSuccessPopup::OnLinked() {
    HomeLevelGridElement& card = *Part<HomeLevelGridElement>();
    card.SetupPreview(*LinkedEntity().Get<WorldDataRecord>().Value, false, nullptr, ProgressionType::Default);
    // Has to follow SetupPreview, which clears the clouds of an unlocked card.
    card.CoverWithClouds();
}

void IapUnlockMapSuccessPopup::OnShown() {
    TapticFeedback(ImpactFeedback::Medium);
    Part<HomeLevelGridElement>()->PartClouds();
}
