// A fluent way to send events to the analytics and attribution kits, past the Tracking facade:
//
//     The<AnalyticsTrackingService>().EventBuilder("ad_shown").SetVersion(1).AddParameter("format", "banner").Send();
//
// It is offered to games; Trovara sends its events through the facade. TrackingConsent holds for both, because a kit
// that is switched off drops every event.
#pragma once

#include <functional>
#include <string>
#include <vector>

#include "app/tracking/tracking.h"
#include "services/analytics/event_blockers.h"
#include "services/attribution/attribution.h"

// What all builders of one kind share.
template <class Builder>
struct EventBuilderFamily {
    EventBlockers Blockers;
    Signal<Builder&> OnAnyTrackingEventCreated, BeforeAnyTrackingEventSent, AfterAnyTrackingEventSent;
};

template <class Builder>
class EventBuilderBase {
public:
    using Action = std::function<void(Builder&)>;

    Builder& SetEventName(std::string name) { return Set(eventName, std::move(name)); }
    Builder& SetLogMessage(std::string message) { return Set(logMessage, std::move(message)); }
    Builder& EnableVerboseLogging(bool enabled) { return Set(isVerboseLoggingEnabled, enabled); }
    Builder& SuppressBuilderValidation(bool suppress) { return Set(isBuilderValidationSuppressed, suppress); }
    Builder& SuppressSendWarning(bool suppress) { return Set(isSendWarningSuppressed, suppress); }
    Builder& AddOnSend(Action action);      // runs before the validation
    Builder& AddOnComplete(Action action);  // runs only if the event was sent

    void Send();  // hands a copy to the blockers

protected:
    EventBuilderBase(EventBuilderFamily<Builder>& family, std::string name)
        : eventName(std::move(name)), family(&family) {}

    template <class T>
    Builder& Set(T& field, T value) {
        field = std::move(value);
        return This();
    }
    bool HasEventName() const;  // logs an error if not
    void Warn(std::string_view text) const;
    std::string NameAndMessage() const;

    std::string eventName;

private:
    Builder& This() { return static_cast<Builder&>(*this); }
    void SendNow();

    EventBuilderFamily<Builder>* family;
    std::vector<Action> onSend, onComplete;
    std::string logMessage;
    bool isVerboseLoggingEnabled = false, isBuilderValidationSuppressed = false, isSendWarningSuppressed = false;
};

class AnalyticsEventBuilder : public EventBuilderBase<AnalyticsEventBuilder> {
public:
    // The value is a text, an integer or a double. A generic event ignores the name, as AddGeneric does.
    template <class T>
    AnalyticsEventBuilder& AddParameter(std::string name, T value) {
        return isGeneric ? AddGeneric(std::move(value)) : Put({std::move(name), std::move(value)});
    }
    template <class T>
    AnalyticsEventBuilder& AddGeneric(T value) {
        return Put({"arg" + std::to_string(genericIndex++), std::move(value)});
    }
    AnalyticsEventBuilder& RemoveParameter(std::string_view name);

    AnalyticsEventBuilder& SetVersion(int version) { return Put({"version", version}); }
    AnalyticsEventBuilder& SetIsGeneric(bool generic) { return Set(isGeneric, generic); }  // needs a key and a step
    AnalyticsEventBuilder& SetKey(std::string key) { return Put({"key", std::move(key)}); }
    AnalyticsEventBuilder& SetStep(std::string step) { return Put({"step", std::move(step)}); }

    std::string ToString() const;

private:
    friend class AnalyticsTrackingService;
    friend EventBuilderBase;

    AnalyticsEventBuilder(EventBuilderFamily<AnalyticsEventBuilder>& family, std::string name, Analytics& analytics)
        : EventBuilderBase(family, std::move(name)), analytics(&analytics) {}

    AnalyticsEventBuilder& Put(FendralParameter parameter);  // a name that is set again keeps its place
    bool ValidateBuilder() const;
    void TriggerTrackingSDK() const { analytics->LogEvent(eventName, parameters); }

    Analytics* analytics;
    FendralParameters parameters;
    int genericIndex = 0;
    bool isGeneric = false;
};

// The event's name is its token.
class AttributionEventBuilder : public EventBuilderBase<AttributionEventBuilder> {
public:
    AttributionEventBuilder& AddParameter(std::string key, std::string value);
    AttributionEventBuilder& RemoveParameter(std::string_view key);
    AttributionEventBuilder& AddPartnerParameter(std::string key, std::string value);
    AttributionEventBuilder& RemovePartnerParameter(std::string_view key);
    AttributionEventBuilder& SetRevenue(double amount, std::string currency);
    AttributionEventBuilder& SetTransactionId(std::string id) { return Set(event.TransactionId, std::move(id)); }
    AttributionEventBuilder& SetCallbackId(std::string id) { return Set(event.CallbackId, std::move(id)); }

    std::string ToString() const;

private:
    friend class AttributionTrackingService;
    friend EventBuilderBase;

    AttributionEventBuilder(EventBuilderFamily<AttributionEventBuilder>& family, std::string name)
        : EventBuilderBase(family, std::move(name)) {}

    bool ValidateBuilder() const;
    void TriggerTrackingSDK();

    AttributionEvent event;
};

class AnalyticsTrackingService : public EventBuilderFamily<AnalyticsEventBuilder> {
public:
    AnalyticsTrackingService(Analytics& analytics, EventBlockers blockers);

    AnalyticsEventBuilder EventBuilder(std::string eventName = {});
    AnalyticsTrackingService& SetAnalyticsUserProperty(std::string propertyName, std::string propertyValue);

private:
    Analytics& analytics;
    int eventIndex = 0;  // independent of the facade's
};

class AttributionTrackingService : public EventBuilderFamily<AttributionEventBuilder> {
public:
    explicit AttributionTrackingService(EventBlockers blockers) { Blockers = std::move(blockers); }

    AttributionEventBuilder EventBuilder(std::string eventName = {});
};
