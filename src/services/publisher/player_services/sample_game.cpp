/*
 * Answers the publisher's services as a game would and leaves a trace in the journal. Storage
 * calls hand Model to the storage manager, offer calls go to the live ops manager and come back
 * through the listener methods, and web store calls go through OrrivantPayments with callbacks
 * that find their objects when they run.
 */
#include "services/publisher/player_services/sample_game.h"

#include "engine/device/journal.h"
#include "services/publisher/storage/storage_manager.h"
#include "services/publisher/web_store/payments.h"

// The manager can write to Model after this call returns, when a newer snapshot arrives late, so
// Model must stay alive and in place.
void SampleGame::LoadStorage(bool autoClaim) { The<OrrivantStorageManager>().LoadStorage(Model, autoClaim); }

Task<> SampleGame::StorageTest() {
    LoadStorage(true);
    co_await Seconds(15);
    ++Model.Level;
    co_await Seconds(15);
    Model.Name += "x";
}

void SampleGame::AskForOffer(const std::string& triggerPoint) {
    The<OrrivantLiveOpsManager>().IsOfferEligibleToShow(
        {.TriggerPoint = triggerPoint}, [](const Orrivant::OfferData* offer) {
            // A null offer means that the question failed, while an offer with Show unset means
            // that there is nothing to show.
            The<Journal>().Write("offer: answer {}", !offer ? "failed" : offer->Show ? offer->OfferName : "none");
        });
}

void SampleGame::OnLiveOpsReady() { The<Journal>().Write("offer: ready"); }

void SampleGame::OnLiveOpsOfferShown(std::span<const Orrivant::PurchaseOption> options) {
    The<Journal>().Write("offer: shown with {} options", options.size());
}

void SampleGame::OnLiveOpsOfferPurchaseRequested(const Orrivant::PurchaseOption& option) {
    The<Journal>().Write("offer: bought {}", option.Name);
    OrrivantLiveOpsManager& liveOps = The<OrrivantLiveOpsManager>();
    // The acceptance is reported while the offer is still the current one, and the screen is
    // dismissed after that.
    liveOps.OfferAcceptedEvent(liveOps.CurrentOffer());
    liveOps.DismissOfferUI();
}

void SampleGame::OnLiveOpsOfferDismissed(std::span<const Orrivant::PurchaseOption>) {
    The<Journal>().Write("offer: dismissed");
}

void SampleGame::OpenWebStore() {
    The<OrrivantPayments>().Initialize({
        .OnProductsFetched =
            [](const std::vector<OrrivantProduct>& products) {
                for (const auto& [id, price] : products) The<Journal>().Write("web store: {} costs {}", id, price);
            },
        .OnPaymentPending =
            [](const OrrivantPayment& payment) {
                The<Journal>().Write("web store: granted {}", payment.PurchasedProduct.ProductId);
                // Without the confirmation the same payment would be handed over again in the next
                // run.
                The<OrrivantPayments>().ConfirmPurchase(payment);
            },
        .OnError = [](const OrrivantPaymentsError& error) { The<Journal>().Write("web store: {}", error.Message); },
    });
}

void SampleGame::BuyOnTheWeb(const std::string& productId) {
    // The callbacks must be in place before the purchase starts, so that its payment finds a
    // receiver.
    OpenWebStore();
    The<OrrivantPayments>().PurchaseWeb(productId, [] { The<Journal>().Write("web store: checkout closed"); });
}
