/*
 * Picks the offers and fills the popup's two cards once, when the view is linked. A timed offer
 * rules out the bundle, and the permanent product takes the second card unless the bundle stands
 * alone. After that only granted purchases are watched, to close the popup.
 */
#include "game/level/hud/no_ads_popup_view.h"

#include "game/economy/no_ads/no_ads_service.h"
#include "game/economy/no_ads/no_ads_views.h"
#include "game/level/navigation/going_home.h"
#include "game/map/map_service.h"
#include "game/model/products/product_data.h"
#include "services/ads/ad_service.h"
#include "services/purchases/iap_service.h"

using namespace NoAdsBundleService;

static void SetupCard(View& card, const ProductData* product, std::string location) {
    card.SetShown(product != nullptr);
    if (product) dynamic_cast<NoAdsProductCardView&>(card).Setup(*product, std::move(location));
}

void NoAdsPopupView::Describe(Names& names) {
    names("HeaderImage", HeaderImage)("CloseText", CloseText)("HasTwoOffers", HasTwoOffers);
}

void NoAdsPopupView::OnLinked() {
    // The template must have the offer's card as its first part and the permanent one as its
    // second.
    View &offerCard = *Parts().at(0), &permanentCard = *Parts().at(1);
    const ProductData* timed = NoAdsService::TryGetActiveRemoveAdsForXDays();
    const ProductData* bundle = timed ? nullptr : TryGetActiveNoAdsBundleData();
    const bool isBundleAlone = bundle && !IsComparableOfferActiveOnPopup();
    if (bundle) {
        const ProductData* discounted = TryGetDiscountedNoAdsBundleProduct();
        SetupCard(offerCard, discounted ? discounted : bundle, "no_ads_bundle_popup");
    } else {
        SetupCard(offerCard, timed, "no_ads_for_x_days_popup");
    }
    SetupCard(permanentCard, isBundleAlone ? nullptr : GetPermanentNoAdsProduct(), "no_ads_popup");
    permanentCard.Root().SetEnabled(!NoAdsService::IsPermanentNoAdsActiveOnUserdata());

    // A timed offer, or a bundle with a comparable offer, gives two. A bundle alone or the
    // permanent product alone gives one.
    HasTwoOffers = (timed || bundle) && !isBundleAlone;
    HeaderImage = isBundleAlone && IsXmasReskinActive() ? "sale-header-winter" : "sale-header-no-ads";
    CloseText = AreAdsDisabled() ? "@NoAdsPopup.Close" : "@NoAdsPopup.NotNow";

    The<IapService>().ItemGranted.Connect(WhileLinked, [this, timed](const IapItem& item) {
        // Calls the base class directly, so a player who has just bought is not sent home by the
        // override below. If `timed` is null, only permanent ownership closes the popup.
        if (&item == timed || NoAdsService::IsPermanentNoAdsActiveOnUserdata()) ModalStageView::Close();
    });
}

// A player who declines another period leaves a map that only the last one had opened.
void NoAdsPopupView::Close() {
    ModalStageView::Close();
    if (NoAdsService::IsRemoveAdsForXDaysFeatureActive() && IsPlayingALockedMap()) GoBackHome(UiTab::Home);
}
