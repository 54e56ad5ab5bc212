/*
 * Turns the start and the end of a purchase into actions for Tracking: a debug line, an analytics
 * event, a publisher event and, at the end only, an attribution event. The actions capture copies
 * of the purchase data, so they do not depend on the caller's objects when they run. Completion
 * and failure share the same builders and differ in the token, the revenue and the extra
 * parameters of a failure. Restored purchases are left out of attribution but still reach the
 * other channels.
 */
#include "services/purchases/iap_tracking.h"

#include "app/tracking/crash_reporter.h"
#include "app/tracking/tracking.h"
#include "base/text/text.h"
#include "base/text/true_or_false.h"
#include "services/attribution/fendral_attribution.h"
#include "services/publisher/orrivant.h"

namespace {

// The commission is a fraction: a price of 8 with a commission of 0.25 gives 6.
double NetValue(double value, float commission) { return value * static_cast<double>(1 - commission); }

// "com.vantide.trovara.Coins_100" gives "coins_100".
std::string ShortId(std::string_view id) {
    const std::size_t dot = id.rfind('.');
    // An id without a dot, or with nothing after its last dot, is kept whole, so the result is
    // empty only for an empty id.
    return LowerCase(dot == id.npos || dot + 1 == id.size() ? id : id.substr(dot + 1));
}

// The operation is captured as a view, not as a copy, so it must refer to text that outlives the
// action. The callers pass literals.
Tracking::Action DebugLine(std::string_view operation, const PurchaseEndTrackingData& data) {
    return [operation, data](Tracking&) {
        Tracking::Logger.Debug(
            "{} Data: ProductId: {}, IsRestorePurchase: {}, Price: {}, Value: {}Currency: {}, FunnelId: {}, "
            "Trigger: {}TransactionId: {}, Result: {}",
            operation, data.ProductId, TrueOrFalse(data.IsRestorePurchase), data.Value, data.Value, data.Currency,
            data.FunnelId, data.Trigger, data.TransactionId, data.ResultMessage);
    };
}

// Holds what success and failure have in common. Revenue is left unset here, and
// TrackPurchaseComplete adds it.
AttributionEvent AttributionEventOf(std::string token, const PurchaseEndTrackingData& data) {
    AttributionEvent event;
    event.Token = std::move(token);
    event.CallbackParameters = {
        {"product_id", data.ProductId}, {"location", data.Trigger}, {"result", data.ResultMessage}};
    return event;
}

Tracking::Action SendUnlessRestored(AttributionEvent event, bool isRestorePurchase) {
    return [event = std::move(event), isRestorePurchase](Tracking&) {
        // The check sits inside the action, so the list given to Track has the same shape for
        // every purchase and a restored one simply sends nothing here.
        if (!isRestorePurchase) The<FendralAttribution>().TrackEvent(event);
    };
}

Tracking::Action EndEvents(const PurchaseEndTrackingData& data, float commission, bool isSuccess) {
    // The data comes in by reference, but capturing by value copies the object itself, not the
    // reference.
    return [=](Tracking& tracking) {
        // The item id is the full product id here, while "purchase_start" sends the short form in
        // lower case. The funnel id is sent unchanged in both events.
        tracking.LogAnalyticsEvent("purchase_end", {{"item_id", data.ProductId},
                                                    {"transaction_id", data.TransactionId},
                                                    {"price", data.Value},
                                                    {"currency", data.Currency},
                                                    {"location", data.Trigger},
                                                    {"result", data.ResultMessage},
                                                    {"funnel_id", data.FunnelId},
                                                    {"price_net", NetValue(data.Value, commission)},
                                                    {"is_restore_purchase", TrueOrFalse(data.IsRestorePurchase)}});
        Params parameters;
        parameters.Set("item_name", data.ProductId).Set("location", data.Trigger);
        // Only a failure has a reason and details. The publisher's success event carries just the
        // item and the location.
        if (!isSuccess) parameters.Set("reason", data.ResultMessage).Set("details", data.ResultDetails);
        Orrivant::Event(isSuccess ? "iap_item_purchased" : "iap_item_failed", -1, parameters);
    };
}

}  // namespace

void IapTrackingService::TrackPurchaseStart(const PurchaseStartTrackingData& data) const {
    const auto logLine = [data](Tracking&) {
        Tracking::Logger.Debug(
            "TrackPurchaseStart Data: ProductId: {}, Price: {}, Value: {}Currency: {}, FunnelId: {}, Trigger: {}",
            data.ProductId, data.Value, data.Value, data.Currency, data.FunnelId, data.Trigger);
    };
    // The net price is worked out now, with the commission of this moment, not when the action
    // runs. Of the two entries named "price", the second differs slightly for most amounts: 0.99
    // becomes about 0.9900000095.
    const auto analyticsEvent = [data, net = NetValue(data.Value, StoreCommission)](Tracking& tracking) {
        const std::string shortId = ShortId(data.ProductId);
        try {
            // The reports rely on both prices: the second is in single precision.
            tracking.LogAnalyticsEvent("purchase_start",
                                       {{"item_id", shortId},
                                        {"price", data.Value},
                                        {"location", data.Trigger},
                                        {"currency", data.Currency},
                                        {"price", static_cast<double>(static_cast<float>(data.Value))},
                                        {"funnel_id", data.FunnelId},
                                        {"price_net", net}},
                                       2);
        } catch (...) {
            The<CrashReporter>().Log(
                fmt::format("Failed TrackPurchaseStart for Product id: {}, and price: {}", shortId, data.Value));
            // The exception is passed on after the note for the crash report, so the failure is
            // not hidden from whoever runs the action.
            throw;
        }
    };
    const auto publisherEvent = [data](Tracking&) {
        Orrivant::Event("iap_item_tapped", -1, Params().Set("item_name", data.ProductId).Set("source", data.Trigger));
    };
    The<Tracking>().Track({logLine, analyticsEvent, publisherEvent});
}

void IapTrackingService::TrackPurchaseComplete(const PurchaseEndTrackingData& data) const {
    AttributionEvent revenue = AttributionEventOf(PurchaseToken, data);
    // With a commission of 0 the net value equals the price, so the revenue is labelled as gross.
    revenue.CallbackParameters.emplace_back("revenue_type", StoreCommission == 0 ? "gross" : "net");
    // The full price goes along as text with two decimals, while Revenue below holds the net
    // value. A price of 8 with a commission of 0.25 sends "8.00" here and 6 there.
    revenue.CallbackParameters.emplace_back("gross_revenue", fmt::format("{:.2f}", data.Value));
    revenue.Revenue = AttributionRevenue{NetValue(data.Value, StoreCommission), data.Currency};
    revenue.TransactionId = data.TransactionId;
    The<Tracking>().Track({DebugLine("TrackPurchaseComplete", data),
                           SendUnlessRestored(std::move(revenue), data.IsRestorePurchase),
                           EndEvents(data, StoreCommission, true)});
}

// The attribution event goes out under the token for failures, without revenue or a transaction
// id, so a failed order adds nothing to the income reported there.
void IapTrackingService::TrackPurchaseFailed(const PurchaseEndTrackingData& data) const {
    The<Tracking>().Track({DebugLine("TrackPurchaseFailed", data),
                           SendUnlessRestored(AttributionEventOf(PurchaseFailedToken, data), data.IsRestorePurchase),
                           EndEvents(data, StoreCommission, false)});
}
