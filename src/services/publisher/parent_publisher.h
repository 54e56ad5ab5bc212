// The SDK of the publisher's own publisher, which hears of the terms, the ads and the economy. It is optional: Maybe<>.
#pragma once

#include <cstdint>
#include <string>
#include <string_view>

struct AdInfo;
struct ErrorInfo;
enum class AdFormat : std::uint8_t;

struct GameEconomyRecord {
    std::string_view Source, Type;
    std::int64_t Amount = 0, Before = 0, After = 0;
};

class IQuellmarPublishingOrrivantAdapter {
public:
    virtual ~IQuellmarPublishingOrrivantAdapter() = default;

    // Set before Init, if the open response names the game.
    std::string QuellmarGameId, TemblaUserId;
    virtual void Init() = 0;

    virtual void LogAttributionInitializedEvent() = 0;
    virtual void LogShowTosEvent() = 0;
    virtual void LogAcceptTosEvent() = 0;
    virtual void LogGameEconomyEvent(const GameEconomyRecord& record) = 0;

    // A banner has no ad id.
    virtual void LogAdLoadEvent(std::string_view adUnitId) = 0;
    virtual void LogAdLoadedEvent(std::string_view adId, const AdInfo& ad) = 0;
    virtual void LogAdLoadedDetailsEvent(std::string_view adId, AdFormat format, const AdInfo& ad) = 0;
    virtual void LogAdLoadFailedEvent(std::string_view adId, const ErrorInfo& error) = 0;
    virtual void LogAdClickEvent(std::string_view adId, const AdInfo& ad) = 0;
    virtual void LogAdFailedEvent(std::string_view adId, const AdInfo& ad, const ErrorInfo& error) = 0;
    virtual void LogAdImpressionEvent(std::string_view adId, AdFormat format, const AdInfo& ad) = 0;
};
