/*
 * Shows premium maps in panels, banners, cards and popups. These share UIPremiumMapInfoView: the
 * outer view picks a map and calls UpdateUI, and attributes of the template decide which parts of
 * the panel are used. Events for slots, items or a sale make the cards, the home banner and the
 * purchase popup call UpdateUI again. A tap leads to the map if it is unlocked, and otherwise to
 * the purchase popup.
 */
#include "game/menu/premium/premium_views.h"

#include "app/device/taptic_feedback.h"
#include "base/core/enums.h"
#include "base/records/fields.h"
#include "engine/canvas/interface.h"
#include "game/economy/inventory_records.h"
#include "game/economy/map_purchases/map_purchases.h"
#include "game/economy/premium_maps/premium_map_service.h"
#include "game/economy/widgets/buy_button.h"
#include "game/map/map_service.h"
#include "game/model/menus/ui_slots.h"
#include "game/model/progression/world_progress.h"
#include "game/model/worlds/map_user_data.h"
#include "game/model/worlds/world_data.h"
#include "services/purchases/iap_service.h"
#include "ui/texts/durations.h"
#include "ui/texts/localization.h"

using namespace PremiumMapService;

namespace {

// The entity must carry a PremiumMap with a map in it; the unlock popup and the sliding banner are
// given one when they are created.
const PremiumMapData& MapOf(GameEntity entity) { return *entity.Get<PremiumMap>().Data; }

// The offer belongs to one selected map, so the data is compared by address.
bool HasEndOfContentOffer(const PremiumMapData& map) {
    return EndOfContentService::CanShowTabSwipeLevelBannerForEndOfContent() &&
           EndOfContentService::GetSelectedPremiumMap() == &map;
}

void PlayPremiumMap(const PremiumMapData& map, std::string location) {
    const WorldData& world = *map.WorldData;
    // Playing the world counts as having seen its news.
    saved::PremiumMapHasPendingNotifications[world.Id].Set(false);
    RequestMap(*ClassicMap(world), std::move(location), UnlockMethod(world, ProgressionType::Default));
}

}  // namespace

// --- the panel

void UIPremiumMapInfoView::Describe(Names& names) {
    names("PremiumMapName", PremiumMapName)("Title", Title)("PremiumMapImage", PremiumMapImage);
    names("DescriptionText", DescriptionText)("HasDescription", HasDescription)("PremiumItemIcon", PremiumItemIcon);
    names("PremiumItemToUnlockText", PremiumItemToUnlockText)("ProgressBar", ProgressBar)("HasProgressBar",
                                                                                          HasProgressBar);
    names("IsPurchaseOffered", IsPurchaseOffered)("TimeLeft", TimeLeft);
    names("DiscountLabel", DiscountLabel)("HasDiscountTag", HasDiscountTag)("IsTagPulsing", IsTagPulsing);
}

void UIPremiumMapInfoView::OnLinked() {
    The<IapService>().Initialized.Connect(WhileLinked, [this] {
        // Without store products SetDiscountLabel leaves the label as it was, so it is tried again
        // once the store is ready.
        if (shown && HasDiscountTag) SetDiscountLabel(*shown);
    });
    if (BuyButton* buy = FindPart<BuyButton>()) buy->Bought.Connect(WhileLinked, [this] { IsTagPulsing = false; });
}

std::string UIPremiumMapInfoView::Attribute(std::string_view name) const {
    return std::string(The<Interface>().Attribute(TemplateName(), name));
}

void UIPremiumMapInfoView::UpdateUI(const PremiumMapData* map) {
    // Null leaves the old content in place; RefreshUI hides it through IsActive.
    if (!map) return;
    shown = map;
    const int required = map->PremiumItemsRequiredToUnlock;
    const float progress = NormalizedPremiumItemUnlockProgression(*map);
    // ICON holds unless the template's attribute names another type.
    PremiumMapImageType imageType = PremiumMapImageType::ICON;
    FromText(TypeOf<PremiumMapImageType>(), &imageType, Attribute("PremiumMapImageTypeToUse"));

    // Title and DescriptionText start over here, so SetPopUpTitle has to be called after UpdateUI.
    Title = "";
    PremiumMapName = "@" + TextKey(*map->WorldData);
    PremiumMapImage = GetIconOfType(*map, imageType);
    if (auto* lock = FindPart<UILockProgressView>()) {
        lock->SetLockActive(!IsUnlocked(*map));
        lock->SetNormalizedProgress(progress);
    }
    // With 1 item of 2 this reads 1/2.
    PremiumItemToUnlockText = fmt::format("{}/{}", CurrentCollectedPremiumItems(*map), required);
    PremiumItemIcon = map->PremiumItemCurrencyData->Icon.Key;
    HasDescription = Attribute("UIUseDescription") == "yes";
    DescriptionText = "@" + map->PremiumItemUseDescription;
    HasProgressBar = Attribute("UIUseProgressBar") == "yes";
    ProgressBar = progress;
    ShowPurchase(*map);
}

void UIPremiumMapInfoView::ShowPurchase(const PremiumMapData& map) {
    // A sale tags maps that are still locked; the end-of-content offer tags its own map.
    HasDiscountTag = (IsPremiumMapSaleActive() && !IsUnlocked(map)) || HasEndOfContentOffer(map);
    if (HasDiscountTag) SetDiscountLabel(map);

    TimeLeft = "";
    // Ends the countdown of an earlier update, so that two do not write TimeLeft.
    counting.Reopen(Life);
    if (HasEndOfContentOffer(map)) CountDown(counting).Forget();

    IsPurchaseOffered = map.UnlockWithIAP && Attribute("UIUseBuyIAPButton") == "yes";
    if (BuyButton* buy = FindPart<BuyButton>(); buy && IsPurchaseOffered) {
        buy->Setup({.BuyType = BuyType::IAP, .IapProduct = ActiveProductData(map)}, Attribute("TrackingLocationID"));
    }
}

Task<> UIPremiumMapInfoView::CountDown(Scope&) {
    // Asked again after each second of real time, so the loop ends with the offer. TimeLeft is
    // written before the wait and so shows at once.
    while (EndOfContentService::CanShowTabSwipeLevelBannerForEndOfContent()) {
        TimeLeft = DurationText(EndOfContentService::TimeLeft(), DurationFormat::Short);
        co_await Seconds(1, Time::Real);
    }
    RefreshUiSlots();  // the full price is back
}

void UIPremiumMapInfoView::SetDiscountLabel(const PremiumMapData& map) {
    if (map.IAPProductDatas.empty()) return;
    // The first product stands for the full price and the active one for what is asked now: 4.99
    // and 2.99 give 40. With a product missing, the old label stays.
    const StoreProduct* full = The<IapService>().GetProduct(*map.IAPProductDatas.front());
    const StoreProduct* offered = The<IapService>().GetProduct(*ActiveProductData(map));
    if (!full || !offered) return;
    DiscountLabel = FormatText(Localized("PremiumMap.Discount"),
                               {std::int64_t{DiscountPercentInTens(full->Price, offered->Price)}});
}

void UIPremiumMapInfoView::SetPopUpTitle(bool isTriggered) {
    Title = "@PremiumMap.SaleTitle";
    if (isTriggered) DescriptionText = "@PremiumMap.SaleDescription";
}

void UIPremiumMapInfoView::TryAnimateDiscountTag() {
    if (IsPremiumMapSaleActive()) IsTagPulsing = true;
}

// --- banners

void UIPremiumMapBannerUnlockableView::Describe(Names& names) {
    names("IsActive", IsActive)("OpenMap", &UIPremiumMapBannerUnlockableView::OpenMap);
}

void UIPremiumMapBannerUnlockableView::RefreshUI(bool isActive, const PremiumMapData* map) {
    // When inactive, shown is null, so OpenMap does nothing and the panel keeps its last content.
    shown = isActive ? map : nullptr;
    IsActive = shown != nullptr;
    Part<UIPremiumMapInfoView>()->UpdateUI(shown);
}

void UIPremiumMapBannerUnlockableView::OpenMap() {
    if (!shown) return;
    if (IsUnlocked(*shown)) return PlayPremiumMap(*shown, "home_menu");
    ShowIapPopup(*shown);
}

void PremiumMapHomeBanner::OnLinked() {
    const auto refresh = [this] { Part<UIPremiumMapBannerUnlockableView>()->RefreshUI(true, PremiumMapForBanner()); };
    Listeners.On<Added<UiSlotsChanged>>(Game(), refresh);
    Listeners.On<Added<InventoryConsumableChange>>(Game(), refresh);
    // The listeners tell of later changes; the first content has to be drawn by hand.
    refresh();
}

// SlideIn puts the PremiumMap on the banner that this view shows.
void UIPremiumMapBannerView::OnLinked() { Part<UIPremiumMapInfoView>()->UpdateUI(&MapOf(LinkedEntity())); }

// --- the card

void PremiumLevelGridElement::Describe(Names& names) {
    names("IsLocked", IsLocked)("IsClouded", IsClouded)("IsCompleted", IsCompleted)("HasNews", HasNews);
    names("Name", Name)("Picture", Picture)("Found", Found)("Total", Total)("Share", Share);
    names("Play", &PremiumLevelGridElement::Play);
}

void PremiumLevelGridElement::OnLinked() {
    HomeLevelGridElement::OnLinked();
    const auto refresh = [this] {
        // A card may hear of a change before it has been given a world.
        if (World()) Part<UIPremiumMapInfoView>()->UpdateUI(GetPremiumMapOfWorld(*World()));
    };
    Listeners.On<Added<PremiumMapSale>>(Game(), refresh);
    Listeners.On<Added<InventoryConsumableChange>>(Game(), refresh);
}

// Unlike the refresh in OnLinked, this needs the world to be set already.
void PremiumLevelGridElement::RefreshLevelPanel(bool isUnlocked) {
    HomeLevelGridElement::RefreshLevelPanel(isUnlocked);
    HasNews = isUnlocked && saved::PremiumMapHasPendingNotifications[World()->Id].Get();
    Part<UIPremiumMapInfoView>()->UpdateUI(GetPremiumMapOfWorld(*World()));
    // A locked card in a sale goes on to raise PremiumMapSale in the next frame. The listener in
    // OnLinked answers with UpdateUI, which does not come back here, so there is no loop.
    if (isUnlocked || !IsPremiumMapSaleActive()) return;
    // A listener may have set the card up, and what a listener creates ends before anybody hears of it.
    Game().NextFrame([] { Game().Create(PremiumMapSale{}); });
}

void PremiumLevelGridElement::LoadLevel() {
    saved::PremiumMapHasPendingNotifications[World()->Id].Set(false);
    HomeLevelGridElement::LoadLevel();
}

// Offers the map for sale instead of loading it; the card's world must belong to a premium map.
void PremiumLevelGridElement::Refuse() { ShowIapPopup(*GetPremiumMapOfWorld(*World())); }

// --- popups

void PremiumMapIapPopup::OnLinked() {
    Listeners.On<Added<UiSlotsChanged>>(Game(), [this] { Refresh(); });
    Refresh();
}

void PremiumMapIapPopup::Refresh() {
    if (!LinkedEntity()) return;  // it is fading away
    const PremiumMapData& map = MapOf(LinkedEntity());
    const bool speaksOfOffer = The<Interface>().Attribute(TemplateName(), "ClosesWithOffer") == "yes";
    // Such a popup closes itself when the offer lapses, since CountDown refreshes the slots at its
    // end.
    if (speaksOfOffer && !HasEndOfContentOffer(map)) return Close();
    UIPremiumMapInfoView& panel = *Part<UIPremiumMapInfoView>();
    panel.UpdateUI(&map);
    // Outside a sale the title stays empty, as UpdateUI left it.
    if (!IsPremiumMapSaleActive()) return;
    panel.SetPopUpTitle(LinkedEntity().Has<PremiumMapSaleTriggeredPopUp>());
    panel.TryAnimateDiscountTag();
}

void PremiumMapUnlockedPopup::Describe(Names& names) {
    names("Text", Text)("PlayNow", &PremiumMapUnlockedPopup::PlayNow);
}

void PremiumMapUnlockedPopup::OnLinked() {
    const MapPurchaseMethod method = LinkedEntity().Get<PremiumMapUnlockMethod>().Method;
    // The key ends with the name of the method, and Unknown borrows the text for Iap.
    Text = fmt::format("@PremiumMap.Unlocked.{}",
                       NameOf(method == MapPurchaseMethod::Unknown ? MapPurchaseMethod::Iap : method));
    HomeLevelGridElement& card = *Part<HomeLevelGridElement>();
    card.SetupPreview(*MapOf(LinkedEntity()).WorldData, false, nullptr, ProgressionType::Default);
    // The clouds are put on while linking and parted in OnShown, so the player sees them open.
    card.CoverWithClouds();
}

void PremiumMapUnlockedPopup::OnShown() {
    TapticFeedback(ImpactFeedback::Medium);
    Part<HomeLevelGridElement>()->PartClouds();
}

void PremiumMapUnlockedPopup::PlayNow() {
    // Reads the map from the entity, so it comes before Close.
    PlayPremiumMap(MapOf(LinkedEntity()), "premium_map_unlocked_popup");
    Close();
}
