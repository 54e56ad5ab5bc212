// Every address of the publisher's servers that the game posts to.
#pragma once

#include <cstdint>
#include <optional>
#include <string>
#include <string_view>

#include "services/publisher/publisher_settings.h"

enum class Endpoint : std::uint8_t {
    Open,
    User,
    HealthCheck,
    Session,
    Monitoring,
    Event,
    AdEvent,
    Transaction,
    EventRules,
    Settings,
    Pin,
    TosAccept,
    VppaAccept,
    CcpaStatus,
    GdprStatus,
    StorageSync,
    StorageDownload,
    ListProducts,
    StartCheckout,
    ListPayments,
    MarkPaymentProcessed,
    Collectibles,
    Offers,
    OfferAssets,
    RegisterDevice,
    Count,
};

enum class Delivery : std::uint8_t {
    Direct,        // posted once; the caller waits for the answer
    Queued,        // saved and retried until the server takes it; dropped after too many failures
    QueuedAnswer,  // a player's answer to a legal question: as Queued, but never dropped
};

struct EndpointRow {
    Endpoint Id;
    std::string_view Path;
    std::string PublisherSettings::* Host = &PublisherSettings::ApiHost;
    ::Delivery Delivery = Delivery::Direct;
    float TimeOut = 0;  // seconds of game time; 0: until the network gives up
};

const EndpointRow& RowOf(Endpoint endpoint);

// The queued endpoint whose path ends the address.
std::optional<Endpoint> QueuedEndpointOf(std::string_view url);
