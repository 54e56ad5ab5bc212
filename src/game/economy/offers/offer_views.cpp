/*
 * Presents an offer as a popup and as a button on the HUD. ShowOfferPopup and SpawnOfferButton
 * pass an OfferPresentation along with the entity, and the view takes its own copy when it is
 * linked. Both views then ask the offer for its time left frame by frame. A button leaves in two
 * steps: DespawnOfferButton marks the entity, and the view's loop sees the mark, plays the leaving
 * animation and frees the slot.
 */
#include "game/economy/offers/offer_views.h"

#include <algorithm>

#include "app/device/reachability_service.h"
#include "app/startup/registry.h"
#include "game/economy/automatic_popups/automatic_popups.h"
#include "game/economy/products/prices.h"
#include "game/economy/widgets/buy_button.h"
#include "game/economy/widgets/reward_rows.h"
#include "game/model/menus/ui_slots.h"
#include "game/model/products/product_data.h"
#include "services/purchases/iap_service.h"
#include "ui/modals/modal_stage_view.h"
#include "ui/sound/sounds.h"
#include "ui/texts/localization.h"
#include "ui/views/create_view.h"

namespace {

constexpr const char* ButtonTemplate = "Trovara ExpirableSpecialOfferMenuButton";
constexpr int ButtonOrder = 10;
constexpr double HideSeconds = 0.3;  // the length of the button's animation "Hide"

class OfferPopupView : public ModalStageView {
public:
    void Describe(Names& names) override {
        names("Title", Title)("HeaderImage", HeaderImage)("Inset", Inset)("Description", Description);
        names("RemainingTime", RemainingTime)("IsOver", IsOver)("Discount", Discount);
        names("OldPrice", OldPrice)("IsOffline", IsOffline)("Background", Background)("TextColor", TextColor);
    }

    void Close() override {
        // Worked out before the base class closes the view, because it looks at the linked entity.
        // Closing while offline is not a refusal, since the player could not buy. The view's own
        // closings, after a purchase, at the end of the time or without a product, call
        // ModalStageView::Close directly and so do not reach OnDeclined.
        const bool isDeclined = LinkedEntity() && !LinkedEntity().Has<Destroyed>() && !*IsOffline;
        ModalStageView::Close();
        if (isDeclined && offer.OnDeclined) offer.OnDeclined();
    }

private:
    void OnLinked() override {
        const OfferPresentation* given = LinkedEntity().Find<OfferPresentation>();
        if (!given || !given->Product) return ModalStageView::Close();
        offer = *given;
        Title = "@" + offer.PackName;
        HeaderImage = offer.HeaderImage;
        Inset = offer.Inset;
        Description = offer.Description;
        Background = offer.BackgroundColor ? ToText(*offer.BackgroundColor) : "cream";
        TextColor = offer.TextColor ? ToText(*offer.TextColor) : "ink";
        Part<RewardViews>()->SpawnRewardViews(*offer.Product);
        Part<BuyButton>()->Setup({.BuyType = BuyType::IAP, .IapProduct = {offer.Product->Id, offer.Product}},
                                 offer.EntryPoint);

        IapService& store = The<IapService>();
        // The store may become ready while the popup is open; the old price and the offline state
        // are then worked out again.
        store.Initialized.Connect(WhileLinked, [this] {
            ShowDiscount();
            CheckConnection(WhileLinked).Forget();
        });
        store.ItemGranted.Connect(WhileLinked, [this](const IapItem& item) {
            if (&item == offer.Product) ModalStageView::Close();
        });
        ShowDiscount();
        CheckConnection(WhileLinked).Forget();
        if (offer.TimeLeft) CountDown(WhileLinked).Forget();
        if (!offer.StartSound.empty()) CreateAppAudio(offer.StartSound);
    }

    void ShowDiscount() {
        const std::string price = GetProductPriceStringBeforeDiscount(*offer.Product, offer.PercentageOff);
        // The old price is held back until the store is initialized, while the discount needs only
        // a price text; 0.7 is shown as 70.
        OldPrice = The<IapService>().IsInitialized() ? price : "";
        Discount = price.empty() ? "" : FormatText(Localized("Offer.PercentageOff"), {offer.PercentageOff * 100});
    }

    Task<> CheckConnection(Scope& scope) {
        const bool isOnline = co_await ReachabilityService::IsOnline(scope);
        IsOffline = !isOnline || !The<IapService>().IsInitialized();
    }

    Task<> CountDown(Scope&) {
        CountdownText countdown;
        // No time left at the start means that the offer is not running: the popup then stays
        // without a countdown, or closes at once if ClosesWhenOver is set. An empty optional
        // compares as less than zero time, so the loop also ends if the offer stops while the
        // popup is open.
        std::optional<TimeSpan> left = offer.TimeLeft();
        if (!left && !offer.ClosesWhenOver) co_return;
        for (; left > TimeSpan{}; left = offer.TimeLeft()) {
            if (auto text = countdown.Changed(*left, offer.PopupCountdown)) RemainingTime = std::move(*text);
            co_await NextFrame();
        }
        RemainingTime = "@Offer.TimerFinished";
        IsOver = true;
        if (offer.ClosesWhenOver) ModalStageView::Close();
    }

    OfferPresentation offer;
    Value<std::string> Title, HeaderImage, Inset, Description, RemainingTime, Discount, OldPrice, Background, TextColor;
    Value<bool> IsOver{false}, IsOffline{false};
};

class OfferButtonView : public UiView {
public:
    void Describe(Names& names) override {
        names("Icon", Icon)("RemainingTime", RemainingTime)("IsLeaving", IsLeaving);
        names("OpenOffer", &OfferButtonView::OpenOffer);
    }

private:
    void OnLinked() override {
        const OfferPresentation* offer = LinkedEntity().Find<OfferPresentation>();
        if (!offer || !offer->Product) return;
        Icon = offer->Product->Icon.Key;
        Run(WhileLinked, *offer).Forget();
    }

    // The offer is taken by value because the coroutine uses it over many frames. Reaching zero
    // does not end the loop, only the mark or the loss of the entity does; until then the button
    // shows zero time.
    Task<> Run(Scope&, OfferPresentation offer) {
        const GameEntity button = LinkedEntity();
        CountdownText countdown;
        while (button && !button.Has<ViewBeingDestroyed>()) {
            const TimeSpan left = offer.TimeLeft().value_or(TimeSpan{});
            if (auto text = countdown.Changed(left, offer.ButtonCountdown)) RemainingTime = std::move(*text);
            co_await NextFrame();
        }
        IsLeaving = true;
        PlayAnimation("Hide");
        co_await Seconds(HideSeconds, Time::Real);
        RemoveFromSlot(button);
    }

    void OpenOffer() {
        if (const OfferButton* button = LinkedEntity().Find<OfferButton>()) button->Open();
    }

    Value<std::string> Icon, RemainingTime;
    Value<bool> IsLeaving{false};
};

}  // namespace

void ShowOfferPopup(std::string templateName, OfferPresentation offer) {
    DropWaitingOffer(templateName);  // the player has opened it first
    CreateGamePopup(std::move(templateName), std::move(offer));
}

GameEntity SpawnOfferButton(OfferPresentation offer, std::function<void()> open, std::function<bool()> isShown) {
    const auto isOnHud = [isShown = std::move(isShown)] { return IsOnMapWithOffers() && (!isShown || isShown()); };
    const GameEntity button =
        AddToSlot({.Slot = UiSlot::HudRight, .Template = ButtonTemplate, .Order = ButtonOrder, .IsShown = isOnHud});
    // The view reads both components from this entity, and without a presentation it sets up
    // neither icon nor countdown, so they have to be added before it is linked.
    button.Add(std::move(offer));
    button.Add(OfferButton{std::move(open)});
    return button;
}

void DespawnOfferButton(GameEntity button) {
    if (!button) return;
    button.Set<ViewBeingDestroyed>(true);
    // A button without a view, or one hidden at the moment, has no animation to show and leaves
    // the slot at once. Otherwise Run removes it after the animation.
    if (!button.Has<ViewRecord>() || !button.Get<UiSlotItem>().IsShown()) RemoveFromSlot(button);
}

int ShownOfferButtonsCount() {
    return static_cast<int>(std::ranges::count_if(ShownInSlot(UiSlot::HudRight), [](GameEntity item) {
        // A button that is still playing its leaving animation keeps its slot but is no longer
        // counted.
        return item.Has<OfferButton>() && !item.Has<ViewBeingDestroyed>();
    }));
}

void RegisterOfferViews(Registry& registry) {
    for (const char* name : {StarterPackPopup, ExpirableOfferPopup, AlmostTherePopup, TimeLimitedOfferPopup}) {
        registry.AddView<OfferPopupView>(name);
    }
    registry.AddView<OfferButtonView>(ButtonTemplate);
}
