// Live-ops offers, which the publisher's server chooses and designs. The game names a place where it could show one:
//
//     liveOps.SetOfferListener(&listener);
//     liveOps.IsOfferEligibleToShow({.TriggerPoint = "level_failed"}, [](const Orrivant::OfferData* offer) { ... });
//
// If the server wants it shown, its screen opens. The listener sells what the player taps, reports that with
// OfferAcceptedEvent or OfferCanceledEvent, and calls DismissOfferUI.
#pragma once

#include <functional>
#include <optional>
#include <span>

#include "base/tasks/signal.h"
#include "engine/canvas/canvas.h"
#include "services/publisher/offers/offer_assets.h"
#include "services/publisher/offers/offer_meta_data.h"

class OfferScreen;
class OrrivantCore;

class IOfferListener {
public:
    virtual ~IOfferListener() = default;
    virtual void OnLiveOpsReady() = 0;  // the pictures and the purchase options have arrived
    virtual void OnLiveOpsOfferShown(std::span<const Orrivant::PurchaseOption> options) = 0;
    virtual void OnLiveOpsOfferPurchaseRequested(const Orrivant::PurchaseOption& option) = 0;
    virtual void OnLiveOpsOfferDismissed(std::span<const Orrivant::PurchaseOption> options) = 0;  // by the player
};

// What the events of an offer say about it.
struct OfferParameters {
    std::string UserSegment, IapItemName, OfferName, TriggerPoint;
};

class OrrivantLiveOpsManager {
public:
    // It gets null after an error or a time-out. It is not called while "live_ops_tool_enabled" is off, or for an empty
    // answer.
    using Callback = std::function<void(const Orrivant::OfferData*)>;

    OrrivantLiveOpsManager(Engine& engine, OrrivantCore& core);  // before the core's Init

    void SetOfferListener(IOfferListener* listener);
    void IsOfferEligibleToShow(Orrivant::OfferMetaData metaData, Callback callback);
    void DismissOfferUI();

    const OfferParameters& CurrentOffer() const { return currentOffer; }  // the one that was shown last
    void OfferAcceptedEvent(const OfferParameters& offer);
    void OfferCanceledEvent(std::string_view closeReason, const OfferParameters& offer) const;
    // It also enables the purchase buttons, which are disabled from a tap on one of them.
    void OfferClosedEvent(const OfferParameters& offer);

    // The last offer that the server wanted shown. The core's OnOfferUIFetched announces it.
    const std::optional<Orrivant::Offer>& GetCurrentOfferResponse() const { return currentOfferResponse; }
    OfferAssetManager& Assets() { return assets; }

    Signal<> OnDismissOfferUI;  // by the game's call of DismissOfferUI
    Signal<> OnOfferClosed;     // with each OfferClosedEvent

private:
    Task<> RetrieveOfferAssetUrls(Scope& scope);
    void ReceiveLocalizedPrice(const std::string& concatenatedPrices);
    void TriggerLiveOpsReady() const;

    Task<> OfferGenerateRequest(Scope& scope, Orrivant::OfferMetaData metaData, Callback callback);
    void SetTemplateFields(const Orrivant::Offer& offer);
    const std::string* FindTemplateField(const std::string& componentName) const;  // of the offer on the screen
    void DisplayOfferUI();
    Orrivant::OfferUIData FillInTexts(const Orrivant::Offer& offer);
    void OfferShownEvent(const Orrivant::Offer& offer);
    void PurchaseAction(const std::string& componentName);
    void EnablePurchaseButtons() const;
    void CloseAction();
    void RemoveScreen();

    OrrivantCore& core;
    OfferAssetManager assets;
    Orrivant::OfferHistory history;
    IOfferListener* offerListener = nullptr;
    bool isOfferAssetsReady = false, isOfferProductsReady = false;

    std::optional<Orrivant::Offer> currentOfferResponse;
    std::string responseTriggerPoint;
    std::map<std::string, std::string> templateFieldsCache;  // by the offer's name, "_" and the field's key

    Canvas canvas;
    OfferScreen* screen = nullptr;
    OfferParameters currentOffer;
    std::vector<Orrivant::PurchaseOption> currentPurchaseOptions;

    Scope life{"live-ops offers"};
};
