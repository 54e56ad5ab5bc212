// Plays a game's part for the publisher's services. It keeps the sample model in the cloud storage, accepts every offer
// that is tapped and confirms every payment. It grants nothing to the player and writes what happens to the journal.
#pragma once

#include "services/publisher/offers/live_ops.h"
#include "services/publisher/storage/player_save_data.h"

class SampleGame : public IOfferListener {
public:
    void LoadStorage(bool autoClaim);
    Task<> StorageTest();  // loads the model and changes it twice in 30 seconds
    void AskForOffer(const std::string& triggerPoint);
    void OpenWebStore();  // also fetches the payments of earlier runs
    void BuyOnTheWeb(const std::string& productId);

    PlayerSaveData Model;
    Scope Life{"publisher's sample game"};

private:
    void OnLiveOpsReady() override;
    void OnLiveOpsOfferShown(std::span<const Orrivant::PurchaseOption> options) override;
    void OnLiveOpsOfferPurchaseRequested(const Orrivant::PurchaseOption& option) override;
    void OnLiveOpsOfferDismissed(std::span<const Orrivant::PurchaseOption> options) override;
};
