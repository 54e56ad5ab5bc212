// Sells products through the publisher's web store instead of the phone's.
//
// The game calls Initialize once and then PurchaseWeb. The player pays on a web page and comes back. The payment is
// handed to OnPaymentPending, where the game grants the product and calls ConfirmPurchase. A payment that the game does
// not confirm is handed over again in the next run; a confirmed one never is.
#pragma once

#include <functional>
#include <map>
#include <optional>
#include <set>
#include <string>
#include <vector>

#include "base/tasks/signal.h"
#include "base/tasks/task.h"
#include "services/publisher/web_store/payment_records.h"

class OrrivantCore;
struct PostOptions;

enum class OrrivantPaymentErrorType {
    Unknown,
    ProductsFetchFailed,
    StartCheckoutFailed,
    NoEscrowCode,
    PendingCheckFailed,
    ConfirmPurchaseInvalidTransaction,
    ConfirmPurchaseBackendFailed,
};

struct OrrivantPaymentsError {
    OrrivantPaymentErrorType Type = OrrivantPaymentErrorType::Unknown;
    std::string Message, RawError, ProductId, TransactionId;
};

class OrrivantPayments {
public:
    struct Callbacks {
        std::function<void(const std::vector<OrrivantProduct>&)> OnProductsFetched;
        std::function<void(const OrrivantPayment&)> OnPaymentPending;
        std::function<void(const OrrivantPaymentsError&)> OnError;
    };

    explicit OrrivantPayments(OrrivantCore& core) : core(core) {}

    void Initialize(Callbacks given);  // later calls do nothing
    void PurchaseWeb(std::string productId, std::function<void()> onPaymentDialogueClosed = {});
    void ConfirmPurchase(const OrrivantPayment& payment);
    void CheckForPendingPurchases() { CheckPendingPayments(0).Forget(); }

    Signal<double> OnRevenue;  // once for each confirmed payment, in US dollars; for the attribution adapter

    Scope Life{"web store"};

private:
    Task<> FetchProducts();
    Task<> StartCheckout(std::string productId);
    bool OpenCheckout(const PaymentCheckoutResponse& checkout);
    std::string BuildCheckoutUrl(const PaymentCheckoutResponse& checkout, bool useWebView) const;
    const std::string& CheckoutHost() const;

    void OnReturn(const std::string& reason);
    Task<> Poll(Scope& scope);
    Task<> CheckPendingPayments(float timeOut);
    void HandlePending(const std::vector<OrrivantPayment>& payments);

    void LoadConfirmationQueue();
    void SaveConfirmationQueue() const;
    void ProcessConfirmationQueue();
    Task<> MarkProcessed(std::string transactionId);

    PostOptions Options(float timeOut = 0) const;
    void RaiseError(const OrrivantPaymentsError& error) const;

    OrrivantCore& core;
    Callbacks callbacks;
    std::function<void()> onPaymentDialogueClosed;
    bool isInitialized = false, isTestMode = false, isDevUrlEnabled = false;
    bool isPurchaseFlowActive = false;  // the checkout page is open
    bool isCheckingPurchases = false, hasLoggedCheckingEvent = false;

    // All by transaction id.
    std::set<std::string> knownPendingTransactionIds;  // in the server's latest list
    std::set<std::string> notifiedPendingThisSession;  // handed to the game
    std::set<std::string> confirmationQueue;           // confirmed by the game, but not yet processed by the server
    std::set<std::string> activeConfirmations;         // on their way to the server
    std::map<std::string, OrrivantProduct> pendingPaymentInfo;

    Scope polling{"payment poll", Life};
};
