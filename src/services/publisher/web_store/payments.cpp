/*
 * Runs a web purchase from the checkout to the server's note that it was processed. StartCheckout
 * gets an escrow code and opens the page; OnReturn then polls until a pending payment is handed to
 * the game. ConfirmPurchase puts its id into a stored queue, and MarkProcessed removes it once the
 * server has agreed. The sets of transaction ids tie these steps together: they stop a payment
 * from being handed over twice in a run, and its revenue from being reported again when it is
 * confirmed twice.
 */
#include "services/publisher/web_store/payments.h"

#include "engine/device/device.h"
#include "engine/network/encoding.h"
#include "engine/store/store.h"
#include "services/publisher/orrivant.h"
#include "services/publisher/orrivant_core.h"
#include "services/publisher/orrivant_log.h"

namespace {

using enum OrrivantPaymentErrorType;

constexpr std::string_view DevicePrefsQueueKey = "ORRIVANT_CONFIRM_QUEUE";

// Gives the pending and the completed event of a payment the same parameters.
Params ParamsOf(const OrrivantProduct& product, const std::string& transactionId) {
    return Params()
        .Set("product_id", product.ProductId)
        .Set("price", product.Price)
        .Set("transaction_id", transactionId);
}

}  // namespace

void OrrivantPayments::Initialize(Callbacks given) {
    if (isInitialized) return;
    isTestMode = The<RemoteValues>().Get("ds_payments_test_enabled", false);
    isDevUrlEnabled = The<RemoteValues>().Get("ds_payments_dev_env_enabled", false);
    // Set before the queue is loaded, so that a load error reaches the game.
    callbacks = std::move(given);
    // Must come before the first check for payments: HandlePending skips what is in the queue, and
    // a payment already confirmed in an earlier run would otherwise be granted again.
    LoadConfirmationQueue();
    core.OnWebViewClosed.Connect(Life, [this](const std::string& reason) { OnReturn(reason); });
    core.OnApplicationFocusTrue.Connect(Life, [this] { OnReturn("focus"); });

    // CheckPendingPayments returns at once while this is false, so it is set before the first
    // check below.
    isInitialized = true;
    FetchProducts().Forget();
    CheckForPendingPurchases();
    // Sends again the confirmations that an earlier run left in the store.
    ProcessConfirmationQueue();
}

Task<> OrrivantPayments::FetchProducts() {
    Orrivant::Event("orrivant_ds_product_fetching", -1);
    const auto response =
        co_await core.Post<std::vector<OrrivantProduct>>(Life, Endpoint::ListProducts, BaseData{}, Options());
    if (response.IsError()) {
        co_return RaiseError(
            {.Type = ProductsFetchFailed, .Message = "Failed to fetch products.", .RawError = response.ErrorMessage});
    }
    // An answer without a body counts as an empty list, and the game is still called.
    const auto products = response.Data.value_or(std::vector<OrrivantProduct>{});
    Orrivant::Event("orrivant_ds_product_fetched", -1,
                    Params().Set("product_count", static_cast<int>(products.size())));
    if (callbacks.OnProductsFetched) callbacks.OnProductsFetched(products);
}

// --- The checkout

void OrrivantPayments::PurchaseWeb(std::string productId, std::function<void()> onClosed) {
    // Sent before the check below, so that refused attempts are counted too.
    Orrivant::Event("orrivant_ds_escrow_started", -1, Params().Set("product_id", productId));
    if (!isInitialized) {
        return RaiseError(
            {.Type = StartCheckoutFailed, .Message = "OrrivantPayments not initialized.", .ProductId = productId});
    }
    // Kept until OnReturn calls it; the next purchase replaces it.
    onPaymentDialogueClosed = std::move(onClosed);
    StartCheckout(std::move(productId)).Forget();
}

Task<> OrrivantPayments::StartCheckout(std::string productId) {
    // Captures productId by reference. Both live in the coroutine's frame, so the lambda still
    // works after the wait below.
    const auto fail = [&](OrrivantPaymentErrorType type, std::string message, std::string rawError = {}) {
        RaiseError(
            {.Type = type, .Message = std::move(message), .RawError = std::move(rawError), .ProductId = productId});
        Orrivant::Event("orrivant_ds_escrow_failed", -1, Params().Set("product_id", productId));
    };
    constexpr const char* NotStarted = "Purchase failed while starting checkout.";
    // Checked first, so that the server is not asked for an escrow code that no page could use.
    if (CheckoutHost().empty()) co_return fail(StartCheckoutFailed, NotStarted, "The checkout site has no host.");

    StartCheckoutRequest request;
    request.ProductId = productId;
    request.IsTest = isTestMode;
    const auto response =
        co_await core.Post<PaymentCheckoutResponse>(Life, Endpoint::StartCheckout, std::move(request), Options());
    if (response.IsError()) co_return fail(StartCheckoutFailed, NotStarted, response.ErrorMessage);
    // A successful answer may still have no body, and then Data is absent.
    if (!response.Data || response.Data->EscrowCode.empty()) {
        co_return fail(NoEscrowCode, "Checkout could not start: no escrow code returned.");
    }

    Orrivant::Event("orrivant_ds_escrow_completed", -1,
                    Params()
                        .Set("product_id", productId)
                        .Set("escrow_code", response.Data->EscrowCode)
                        .Set("expiry", static_cast<double>(response.Data->Expiry)));
    // Lets the checks after this checkout log one new checking event.
    hasLoggedCheckingEvent = false;
    // Stays false if no page opened, so that the next return to the game is not taken for the end
    // of a checkout.
    isPurchaseFlowActive = OpenCheckout(*response.Data);
    if (!isPurchaseFlowActive) fail(StartCheckoutFailed, NotStarted, "The checkout page could not be opened.");
}

bool OrrivantPayments::OpenCheckout(const PaymentCheckoutResponse& checkout) {
    // A custom tab wins over the web view. With the default values the web view opens; with both
    // switched off, the device opens the link.
    const bool useCustomTab = The<RemoteValues>().Get("ds_use_custom_tabs", false);
    const bool useWebView = !useCustomTab && The<RemoteValues>().Get("ds_webview_enabled", true);
    const std::string url = BuildCheckoutUrl(checkout, useWebView);

    Params parameters = Params().Set("url", url);
    if (useCustomTab) parameters.Set("method", "custom_tabs");
    Orrivant::Event("orrivant_ds_checkout_started", -1, parameters);

    if (useCustomTab) return The<OrrivantAndroid>().OpenUrlInCustomTab(url);
    return useWebView ? The<OrrivantAndroid>().OpenUrlInWebView(url) : The<Device>().OpenLink(url);
}

std::string OrrivantPayments::BuildCheckoutUrl(const PaymentCheckoutResponse& checkout, bool useWebView) const {
    const RemoteValues& remote = The<RemoteValues>();
    const std::string url = fmt::format(
        "{}/checkout-v3?code={}&expiry={}&checkout_context={}&checkout_var={}&client_id=3", CheckoutHost(),
        EscapeUrl(checkout.EscrowCode), checkout.Expiry, useWebView ? "zeroshot_webview" : "zeroshot_direct",
        EscapeUrl(remote.Get("ds_checkout_var", "default")));
    // The web view gets a fixed success path. Elsewhere the path comes from a remote value and is
    // left out if that is empty.
    if (useWebView) return url + "&auto_redirect=true&success_path=/checkout-completed-successfully";
    const std::string successPath = remote.Get("ds_checkout_success_path", "");
    return successPath.empty() ? url : url + "&success_path=" + EscapePath(successPath);
}

const std::string& OrrivantPayments::CheckoutHost() const {
    // Read at each call, whereas isDevUrlEnabled, which chooses the API host, is fixed in
    // Initialize.
    const bool usesDevSite = The<RemoteValues>().Get("ds_payments_checkout_dev_url_enabled", false);
    return usesDevSite ? core.Settings().CheckoutHostDev : core.Settings().CheckoutHost;
}

// --- Paid, but not yet granted

void OrrivantPayments::OnReturn(const std::string& reason) {
    // Closing the web view and regaining focus can both lead here for one checkout. The first call
    // takes the flag, so the callback and the event come once; a second call only makes an
    // ordinary check.
    if (std::exchange(isPurchaseFlowActive, false)) {
        // Works on a copy, because the callback may call PurchaseWeb, which replaces the member
        // while the function is still running.
        if (const std::function<void()> closed = onPaymentDialogueClosed) closed();
        Orrivant::Event("orrivant_ds_checkout_completed", -1, Params().Set("reason", reason));
        polling.Reopen(Life);
        Poll(polling).Forget();
    } else {
        CheckForPendingPurchases();
    }
    // Each return also retries confirmations that failed before.
    ProcessConfirmationQueue();
}

// The server may hear of a payment some time after the player is back. By default this asks for about two minutes.
Task<> OrrivantPayments::Poll(Scope&) {
    const RemoteValues& remote = The<RemoteValues>();
    const int maxAttempts = remote.Get("ds_polling_max_attempts", 8);
    const float maxInterval = remote.Get("ds_polling_max_interval", 32.0f);
    const float timeOut = remote.Get("ds_polling_timeout", 5.0f);
    // Ids are only added to this set once the queue is loaded, so a larger size means that a
    // payment was handed over since the poll began, by this poll or by another check.
    const std::size_t notifiedBefore = notifiedPendingThisSession.size();

    // The wait doubles up to the maximum. The defaults give 1, 2, 4, 8, 16, 32, 32 and 32 seconds,
    // 127 in all, plus the time of the requests.
    float interval = remote.Get("ds_polling_initial_interval", 1.0f);
    for (int attempt = 0; attempt < maxAttempts; ++attempt) {
        co_await CheckPendingPayments(timeOut);
        if (notifiedPendingThisSession.size() > notifiedBefore) co_return;
        co_await Seconds(interval);
        interval = std::min(2 * interval, maxInterval);
    }
}

Task<> OrrivantPayments::CheckPendingPayments(float timeOut) {
    // One check runs at a time. An attempt of the poll that meets another check asks nothing and
    // waits for its next turn.
    if (isCheckingPurchases || !isInitialized) co_return;
    if (!std::exchange(hasLoggedCheckingEvent, true)) Orrivant::Event("orrivant_ds_payment_checking", -1);

    isCheckingPurchases = true;
    const auto response =
        co_await core.Post<std::vector<OrrivantPayment>>(Life, Endpoint::ListPayments, BaseData{}, Options(timeOut));
    // Cleared before the game is called, so that a callback may start a new check.
    isCheckingPurchases = false;
    if (response.IsError()) {
        co_return RaiseError({.Type = PendingCheckFailed,
                              .Message = "Failed to check pending payments.",
                              .RawError = response.ErrorMessage});
    }
    HandlePending(response.Data.value_or(std::vector<OrrivantPayment>{}));
}

void OrrivantPayments::HandlePending(const std::vector<OrrivantPayment>& payments) {
    // Holds just the latest list: a payment that the server no longer names can be confirmed only
    // if it is already queued.
    knownPendingTransactionIds.clear();
    for (const OrrivantPayment& payment : payments) {
        const std::string& id = payment.TransactionId;
        if (id.empty()) continue;
        // Recorded before the skip below and before the callback. The game may confirm from inside
        // OnPaymentPending, or long after, and ConfirmPurchase looks the id up here.
        knownPendingTransactionIds.insert(id);
        if (confirmationQueue.contains(id) || notifiedPendingThisSession.contains(id)) continue;

        Orrivant::Event("orrivant_ds_payment_pending", -1, ParamsOf(payment.PurchasedProduct, id));
        if (!callbacks.OnPaymentPending) continue;
        // Marked before the call, so that the payment already counts as handed over while the game
        // handles it.
        notifiedPendingThisSession.insert(id);
        callbacks.OnPaymentPending(payment);
    }
}

// --- Granted, but not yet processed by the server

void OrrivantPayments::ConfirmPurchase(const OrrivantPayment& payment) {
    const std::string& id = payment.TransactionId;
    if (id.empty()) {
        return RaiseError({.Type = ConfirmPurchaseInvalidTransaction,
                           .Message = "ConfirmPurchase called with null or empty transactionId."});
    }
    // An id that is already queued is accepted as well; confirming it again merely retries the
    // request.
    if (!knownPendingTransactionIds.contains(id) && !confirmationQueue.contains(id)) {
        return RaiseError({.Type = ConfirmPurchaseInvalidTransaction,
                           .Message = "ConfirmPurchase called for transaction that is not reported as pending.",
                           .ProductId = payment.PurchasedProduct.ProductId,
                           .TransactionId = id});
    }
    // insert reports true only for a new id. If a payment of 4.99 is confirmed twice while it is
    // queued, 4.99 is raised once.
    if (confirmationQueue.insert(id).second) {
        OnRevenue.Raise(payment.PurchasedProduct.Price);
        pendingPaymentInfo[id] = payment.PurchasedProduct;
        // Stored before the server is asked, so that a run that ends during the request leaves the
        // id for the next one.
        SaveConfirmationQueue();
    }
    ProcessConfirmationQueue();
}

void OrrivantPayments::LoadConfirmationQueue() {
    if (!The<Store>().Has(DevicePrefsQueueKey)) return;
    std::vector<std::string> ids;
    if (Problems problems; !ReadJson(The<Store>().GetText(DevicePrefsQueueKey), ids, problems)) {
        // The queue in memory is still empty here, so this overwrites the unreadable text with an
        // empty list.
        SaveConfirmationQueue();
        return RaiseError(
            {.Message = "Failed to load confirmation queue, clearing local data.", .RawError = problems.Text()});
    }
    confirmationQueue = {ids.begin(), ids.end()};
    // The first list may still name such a payment and arrive after the id has left the queue.
    notifiedPendingThisSession = confirmationQueue;
}

void OrrivantPayments::SaveConfirmationQueue() const {
    const std::vector<std::string> ids(confirmationQueue.begin(), confirmationQueue.end());
    The<Store>().SetText(DevicePrefsQueueKey, WriteJson(ids));
    The<Store>().Save();
}

void OrrivantPayments::ProcessConfirmationQueue() {
    // Walks a copy, because MarkProcessed may finish without waiting and erase the id from the
    // queue during the loop.
    for (const std::string& id : std::set(confirmationQueue)) {
        // An id whose request is still on its way is not sent a second time.
        if (activeConfirmations.insert(id).second) MarkProcessed(id).Forget();
    }
}

// After a failure the id stays queued until the next return to the game, confirmation or start.
Task<> OrrivantPayments::MarkProcessed(std::string id) {
    MarkPaymentProcessedRequest request;
    request.TransactionId = id;
    const auto response =
        co_await core.Post<RawJson>(Life, Endpoint::MarkPaymentProcessed, std::move(request), Options());
    // Released on success and failure alike; otherwise a failed id could not be sent again in this
    // run.
    activeConfirmations.erase(id);
    if (response.IsError()) {
        co_return RaiseError({.Type = ConfirmPurchaseBackendFailed,
                              .Message = "Failed to confirm purchase with backend.",
                              .RawError = response.ErrorMessage,
                              .TransactionId = id});
    }
    // The product is known only if it was confirmed in this run. For an id loaded from the store,
    // the lookup creates an empty product with price 0, which the next line removes.
    Orrivant::Event("orrivant_ds_payment_completed", -1, ParamsOf(pendingPaymentInfo[id], id));
    pendingPaymentInfo.erase(id);
    knownPendingTransactionIds.erase(id);  // confirming it again must not report its revenue twice
    confirmationQueue.erase(id);
    // Without this the stored list would still name the id, and the next start would send it
    // again.
    SaveConfirmationQueue();
}

PostOptions OrrivantPayments::Options(float timeOut) const {
    // A TimeOut of 0 sets no limit of its own. The host is given as a pointer to a member of the
    // settings, null unless the development servers are switched on.
    return {.TimeOut = timeOut, .Host = isDevUrlEnabled ? &PublisherSettings::ApiHostDev : nullptr};
}

void OrrivantPayments::RaiseError(const OrrivantPaymentsError& error) const {
    OrrivantLog::LogError("OrrivantPayments", fmt::format("[OrrivantPayments] {}{}{}", error.Message,
                                                          error.RawError.empty() ? "" : " | ", error.RawError));
    // Before Initialize there are no callbacks, so an early PurchaseWeb or ConfirmPurchase only
    // logs its error.
    if (callbacks.OnError) callbacks.OnError(error);
}
