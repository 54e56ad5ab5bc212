/*
 * Keeps one constant table that gives each publisher endpoint its path, host, way of delivery and
 * time limit. The enum value is the index into the table, so RowOf is a plain lookup, and a
 * compile-time check keeps rows and enum in step. QueuedEndpointOf goes the other way, from a full
 * address back to its endpoint, but for queued rows only.
 */
#include "services/publisher/endpoints.h"

#include <iterator>

namespace {

constexpr float DefaultEventRequestTimeoutSeconds = 30;

// Rows built here get the 30 second limit; a row written out by hand keeps a TimeOut of 0 unless
// it names one.
constexpr EndpointRow QueuedRow(Endpoint id, std::string_view path, Delivery delivery = Delivery::Queued) {
    return {.Id = id, .Path = path, .Delivery = delivery, .TimeOut = DefaultEventRequestTimeoutSeconds};
}

// A pointer to member names the settings field, not its text, so the table can be constexpr
// although the host is known only from a settings object.
constexpr auto LiveOpsHost = &PublisherSettings::LiveOpsHost;

constexpr EndpointRow EndpointRows[] = {
    {.Id = Endpoint::Open, .Path = "/v3/open"},
    {.Id = Endpoint::User, .Path = "/v4/user"},
    {.Id = Endpoint::HealthCheck, .Path = "/health_check"},
    QueuedRow(Endpoint::Session, "/v3/session"),
    QueuedRow(Endpoint::Monitoring, "/v3/monitoring"),
    QueuedRow(Endpoint::Event, "/v3/event"),
    QueuedRow(Endpoint::AdEvent, "/v3/ad_event"),
    QueuedRow(Endpoint::Transaction, "/v3/transaction"),
    {.Id = Endpoint::EventRules, .Path = "/v3/event/retrieve"},
    {.Id = Endpoint::Settings, .Path = "/v3/settings"},
    {.Id = Endpoint::Pin, .Path = "/v3/gdpr/pin"},
    QueuedRow(Endpoint::TosAccept, "/v3/tos/accept", Delivery::QueuedAnswer),
    QueuedRow(Endpoint::VppaAccept, "/v3/vppa/accept", Delivery::QueuedAnswer),
    QueuedRow(Endpoint::CcpaStatus, "/v3/ccpa/status", Delivery::QueuedAnswer),
    QueuedRow(Endpoint::GdprStatus, "/v3/gdpr/status", Delivery::QueuedAnswer),
    {.Id = Endpoint::StorageSync, .Path = "/v3/storage/sync"},
    {.Id = Endpoint::StorageDownload, .Path = "/v3/storage/download", .TimeOut = 10},
    {.Id = Endpoint::ListProducts, .Path = "/v3/direct_store/list_products"},
    {.Id = Endpoint::StartCheckout, .Path = "/v3/direct_store/start_checkout"},
    {.Id = Endpoint::ListPayments, .Path = "/v3/direct_store/list_ds_payments"},
    {.Id = Endpoint::MarkPaymentProcessed, .Path = "/v3/direct_store/mark_ds_payment_processed"},
    {.Id = Endpoint::Collectibles, .Path = "/api/v2/collectibles", .Host = LiveOpsHost, .TimeOut = 10},
    {.Id = Endpoint::Offers, .Path = "/api/v2/offers", .Host = LiveOpsHost, .TimeOut = 3},
    {.Id = Endpoint::OfferAssets, .Path = "/api/v2/offers/assets", .Host = LiveOpsHost},
    {.Id = Endpoint::RegisterDevice, .Path = "/api/v1/register", .Host = &PublisherSettings::PushHost},
};

// A row left out in the middle shifts the rest: without AdEvent, index 6 would meet Transaction,
// whose value is 7. A row left out at the end gets through the loop and is caught by the count.
constexpr bool HasEveryEndpointInOrder() {
    std::size_t index = 0;
    for (const EndpointRow& row : EndpointRows) {
        if (row.Id != static_cast<Endpoint>(index++)) return false;
    }
    return index == static_cast<std::size_t>(Endpoint::Count);
}
static_assert(HasEveryEndpointInOrder());

}  // namespace

// Endpoint::Count has no row and must not be passed.
const EndpointRow& RowOf(Endpoint endpoint) { return EndpointRows[static_cast<std::size_t>(endpoint)]; }

std::optional<Endpoint> QueuedEndpointOf(std::string_view url) {
    for (const EndpointRow& row : EndpointRows) {
        // The address of a direct row gives an empty result, just as an unknown address does.
        if (row.Delivery != Delivery::Direct && url.ends_with(row.Path)) return row.Id;
    }
    return {};
}
