/*
 * Builds the store's cards on the canvas and keeps them in step with what is for sale.
 * StoreView::Setup fetches the current listing and rebuilds only if it differs from the one on
 * show; the first call also subscribes to purchases, ads, offers and the clock, which then call
 * Setup again. Build creates either flat cards or section views with cards inside, and the list of
 * built views serves both the next clean-up and the scrolling to a section. The booster counters
 * are separate views that follow the inventory.
 */
#include "game/economy/store/store_view.h"

#include "app/startup/registry.h"
#include "base/core/enums.h"
#include "base/core/log.h"
#include "engine/canvas/canvas.h"
#include "engine/tween/tween.h"
#include "game/economy/coins/coins_service.h"
#include "game/economy/flights/flying_records.h"
#include "game/economy/inventory_records.h"
#include "game/economy/no_ads/no_ads_service.h"
#include "game/economy/offers/starter_pack.h"
#include "game/economy/offers/time_limited_offers.h"
#include "game/economy/store/store_cards.h"
#include "game/economy/store/store_content.h"
#include "game/map/device_time/device_time.h"
#include "game/model/products/boosters.h"
#include "services/ads/ad_service.h"
#include "services/purchases/iap_service.h"
#include "ui/views/ui_view.h"

namespace {

const Logger logger{"Store"};

constexpr float DefaultPaddingTop = 30, DefaultSpacing = 24;

class StoreSectionView : public View {
public:
    Widget ProductsContainer;

    void Describe(Names& names) override { names("Name", Name)("Icon", Icon)("ProductsContainer", ProductsContainer); }

    void Setup(const StoreContentSectionData& section) {
        // The prefix is added only to a real name, so a section without one keeps an empty text.
        Name = section.SectionName.empty() ? "" : "@" + section.SectionName;
        Icon = section.SectionIcon.Key;
        const Widget background = Find("GradientBackground");
        // A section without colour keys has no gradient to draw, so its background is hidden.
        background.Show(!section.SectionColor.Keys.empty());
        if (background.IsShown()) background.SetGradient(&section.SectionColor);
    }

private:
    Value<std::string> Name, Icon;
};

// How many of a booster the player has. Bought boosters fly to it.
class BoosterCountShopUIView : public View {
public:
    void Describe(Names& names) override { names("Image", Image)("Count", Count); }

    void Setup(const BoosterData& booster) {
        // The type has to be set before ShowCount, which reads the held amount by it.
        type = booster.Type;
        Image = booster.Icon.Key;
        ShowCount();
        listeners.On<Added<InventoryConsumableChange>>(Game(), [this] { ShowCount(); });
        listeners.On<Added<FlyingAnimationComplete>>(Game(), [this](GameEntity flight) {
            const auto* id = flight.Find<FlyingElementId>();
            // Every finished flight reaches this listener, so the target's id is compared with
            // this counter's own, such as UI_Target_Store_Compass. A counter that is out of sight
            // does not play the animation.
            if (id && id->Value == fmt::format("UI_Target_Store_{}", NameOf(type)) && Root().IsSeen())
                PlayAnimation("Punch");
        });
    }

private:
    void ShowCount() { Count = HeldAmount(type); }

    ConsumableType type = {};
    Subscriptions listeners{Life};
    Value<std::string> Image;
    Value<int> Count;
};

// Its template has a counter for each booster, named after the booster's type.
class BoosterCountsView : public UiView {
    void OnLinked() override {
        for (const ConsumableType type : GetBoosterTypes()) {
            // The counter view sits on the first child of the widget that bears the type's name. A
            // booster without data, or a child with another kind of view, is passed over.
            auto* counter = dynamic_cast<BoosterCountShopUIView*>(Find(NameOf(type)).Child(0).Owner());
            if (const BoosterData* booster = FindBooster(type); booster && counter) counter->Setup(*booster);
        }
    }
};

// Searches depth first and returns the first store found. A hidden view ends the search of its
// whole branch, so a store in a closed tab is not taken for the visible one.
const StoreView* FindSeenStore(const View& view) {
    if (!view.Root().IsSeen()) return nullptr;
    if (const auto* store = dynamic_cast<const StoreView*>(&view)) return store;
    for (const View* part : view.Parts()) {
        if (const StoreView* store = FindSeenStore(*part)) return store;
    }
    return nullptr;
}

}  // namespace

void StoreView::Describe(Names& names) {
    names("StoreItemsContainer", StoreItemsContainer)("PaddingTop", PaddingTop)("Spacing", Spacing);
    names("IsWaiting", IsWaiting)("HasBackground", HasBackground);
}

void StoreView::Setup() {
    // The exchange lets this run once, however often Setup is called. It comes before the
    // readiness check because the Initialized signal is what brings a waiting store back here.
    if (!std::exchange(followsChanges, true)) FollowChanges();
    HasBackground = ShopService::IsShopBackgroundEnabled();
    const bool wasWaiting = *IsWaiting;
    IsWaiting = !The<IapService>().IsInitialized();
    if (*IsWaiting) {
        // Setup may run many times while purchases are not ready, so only the step into waiting is
        // logged.
        if (!wasWaiting) logger.Info("Can't setup StoreView: Iap service is not initialized");
        return;
    }
    std::vector<StoreListing> current = StoreService::CurrentListing();
    // Equal listings keep the existing cards, which makes repeated calls cheap. Whatever changes a
    // card without changing its section, product or template must clear the listing first.
    if (current == listing) return;
    listing = std::move(current);
    Build();
}

void StoreView::FollowChanges() {
    // A frame later, when the features have answered the change.
    const auto refresh = [this] { The<Tweens>().After(Life, 0, [this] { Setup(); }).On(Time::Real); };
    // The connections are tied to the view's Life, since the callbacks use this view.
    The<IapService>().Initialized.Connect(Life, refresh);
    The<IapService>().ItemGranted.Connect(Life, [refresh](const IapItem&) { refresh(); });
    The<AdService>().AdsDisabledChanged.Connect(Life, [refresh](bool) { refresh(); });
    const GameContext& game = Game();
    listeners.On<Added<StarterPackStateRecord>>(game, refresh);
    listeners.On<Added<ActiveTimeLimitedOffer>>(game, refresh);
    listeners.On<Removed<ActiveTimeLimitedOffer>>(game, refresh);
    listeners.On<Added<RemoveAdsXDaysStateChanged>>(game, [this, refresh] {
        listing.clear();  // the same cards, but one of them gains or loses its countdown
        refresh();
    });
    listeners.On<Added<DeviceTimeMinutes>>(game, [this] {  // seasons begin and end
        // The minute tick is ignored while the store is out of sight, so whoever shows it again
        // should call Setup.
        if (Root().IsSeen()) Setup();
    });
}

void StoreView::Build() {
    // The member list is emptied before the old views are ended, so the new cards start from an
    // empty one. Cards within a section are not recorded themselves; their section stands for
    // them.
    for (const BuiltView& old : std::exchange(built, {})) {
        old.Built->SetShown(false);
        OwnCanvas().End(*old.Built);
    }
    // Content stays null in the flat layout, and the default padding and spacing then apply.
    const StoreContentData* content = IsCurrencyEnabled() ? StoreService::GetStoreContentData() : nullptr;
    PaddingTop = content ? static_cast<float>(content->StoreContentPaddingTop) : DefaultPaddingTop;
    Spacing = content && content->HasCustomSpacing ? content->CustomSpacing : DefaultSpacing;

    // The first card's pictures are decoded while the others are built.
    if (!listing.empty()) The<Interface>().PrefetchPicturesOf(listing.front().Template);

    // Only one product can be the best value: the first, since special offers stand before what is always sold.
    bool hasSticker = false;
    const auto keepOneSticker = [&](const ProductData& product, ProductCardView& card) {
        // The exchange returns the old flag: the first popular product reads false and keeps its
        // sticker, the next reads true and loses it. Other products do not touch the flag.
        if (product.MostPopular && std::exchange(hasSticker, true)) card.HideSticker();
    };
    Widget container;
    for (const auto& [section, product, cardTemplate] : listing) {
        if (!section) {
            auto& card = OwnCanvas().Make<StoreItemView>(cardTemplate, StoreItemsContainer);
            card.Setup(*product, StoreScreenLocation);
            keepOneSticker(*product, card);
            built.push_back({.Built = &card});
            continue;
        }
        // A new section view begins whenever the section differs from the last one built. This
        // relies on ListSections putting the cards of a section next to each other; otherwise a
        // section would appear twice.
        if (built.empty() || built.back().Section != section) container = CreateStoreSection(*section);
        auto& card = OwnCanvas().Make<BaseStoreProductView>(cardTemplate, container);
        card.Setup(*section, *product, StoreScreenLocation);
        keepOneSticker(*product, card);
    }
}

Widget StoreView::CreateStoreSection(const StoreContentSectionData& section) {
    const AssetRef<View>& sectionTemplate = section.CustomSectionTemplate
                                                ? section.CustomSectionTemplate
                                                : StoreService::GetStoreContentData()->SectionTemplate;
    auto& view = OwnCanvas().Make<StoreSectionView>(sectionTemplate.Key, StoreItemsContainer);
    view.Setup(section);
    // The section is kept beside its view for the check in Build and for the search by Uuid in
    // GetSectionPosition.
    built.push_back({&view, &section});
    return view.ProductsContainer;
}

Vec2 StoreView::GetSectionPosition(Widget scroller, int sectionUuid) const {
    // Vertical scroll positions run from 1 at the top to 0 at the end.
    if (!IsCurrencyEnabled()) return {0, 1};
    for (const auto& [view, section] : built) {
        if (section && section->Uuid == sectionUuid) return scroller.ScrollFor(view->Root());
    }
    return {0, 0};
}

Task<> StoreView::ScrollToSection(Scope& scope, Widget scroller, int sectionUuid) {
    constexpr double DelaySeconds = 0.5, ScrollSeconds = 0.8;
    co_await Seconds(DelaySeconds);  // by then the cards are laid out, and a popup has stopped growing
    // The position is worked out only after the delay, from the layout as it is by then. The
    // scroll ends about 1.3 seconds after the call.
    The<Tweens>().To<WidgetScroll>({scope, scroller}, GetSectionPosition(scroller, sectionUuid), ScrollSeconds);
}

std::vector<std::string> ListedProductIds() {
    std::vector<std::string> ids;
    for (const auto& canvas : The<Interface>().Canvases()) {
        for (const View* view : canvas->OpenViews()) {
            const StoreView* store = FindSeenStore(*view);
            if (!store) continue;
            // The ids come from the listing last built, so a store that has been waiting since it
            // opened gives an empty result, and the search still ends with it.
            for (const StoreListing& card : store->Listing()) ids.push_back(card.Product->Id);
            return ids;
        }
    }
    return ids;
}

void RegisterStoreView(Registry& registry) {
    registry.AddView<StoreView>();
    registry.AddView<StoreSectionView>();
    registry.AddView<BoosterCountShopUIView>();
    registry.AddView<BoosterCountsView>();
}
