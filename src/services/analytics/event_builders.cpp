/*
 * Assembles events and passes them to the analytics and attribution kits. A tracking service
 * creates each builder and ties it to the blockers and signals of its family. Send gives the
 * blockers a copy, and once they let it through, SendNow runs the listeners and actions, validates
 * the event and triggers the kit. Held copies still point to the service that created them, so it
 * has to outlive them.
 */
#include "services/analytics/event_builders.h"

#include <algorithm>

#include "base/core/log.h"
#include "base/core/the.h"
#include "services/attribution/fendral_attribution.h"

namespace {

const Logger logger{"EventBuilder"};

constexpr std::string_view NoParameters = "This event has no parameters, this may not be intended behaviour.";

// A linear search keeps the order in which keys were first set: a=1, b=2 and then a=3 gives a=3,
// b=2.
void Put(AttributionParameters& parameters, std::string key, std::string value) {
    const auto known = std::ranges::find(parameters, key, &AttributionParameters::value_type::first);
    if (known == parameters.end()) {
        parameters.emplace_back(std::move(key), std::move(value));
    } else {
        known->second = std::move(value);
    }
}

void Remove(AttributionParameters& parameters, std::string_view key) {
    std::erase_if(parameters, [&](const auto& parameter) { return parameter.first == key; });
}

// An empty list gives an empty text without the heading, so ToString can append both sections
// unchecked.
std::string Section(std::string_view heading, const AttributionParameters& parameters) {
    std::string text(parameters.empty() ? "" : heading);
    for (const auto& [key, value] : parameters) text += fmt::format("\n{}: {}", key, value);
    return text;
}

}  // namespace

// --- All builders

template <class Builder>
Builder& EventBuilderBase<Builder>::AddOnSend(Action action) {
    onSend.push_back(std::move(action));
    return This();
}

template <class Builder>
Builder& EventBuilderBase<Builder>::AddOnComplete(Action action) {
    onComplete.push_back(std::move(action));
    return This();
}

template <class Builder>
void EventBuilderBase<Builder>::Send() {
    // The copy is taken now, because the builder is often a temporary that is gone when a blocker
    // opens. Later changes to the original don't reach a held event. The lambda is mutable because
    // SendNow changes the copy.
    SendWhenUnblocked(family->Blockers, [builder = This()]() mutable { builder.SendNow(); });
}

template <class Builder>
void EventBuilderBase<Builder>::SendNow() {
    Builder& builder = This();
    // The signal and the on-send actions come before the validation, so they can still supply what
    // the event lacks, such as its name.
    family->BeforeAnyTrackingEventSent.Raise(builder);
    // The list is emptied before the loop, so an action may safely call AddOnSend. What it adds
    // does not run in this send.
    for (const Action& action : std::exchange(onSend, {})) action(builder);
    // A rejected event ends here, with no completion actions and no signal after it.
    if (!isBuilderValidationSuppressed && !builder.ValidateBuilder()) return;
    builder.TriggerTrackingSDK();
    // The verbose text already contains the log message, so it replaces it.
    const std::string text = isVerboseLoggingEnabled ? builder.ToString() : logMessage;
    if (!text.empty()) logger.Debug("{}", text);
    for (const Action& action : std::exchange(onComplete, {})) action(builder);
    family->AfterAnyTrackingEventSent.Raise(builder);
}

template <class Builder>
bool EventBuilderBase<Builder>::HasEventName() const {
    if (eventName.empty()) logger.Error("Event Builder Validation Failed. Reason: EventName was not set.");
    return !eventName.empty();
}

template <class Builder>
void EventBuilderBase<Builder>::Warn(std::string_view text) const {
    // This silences warnings only. The errors that reject an event are logged regardless.
    if (!isSendWarningSuppressed) logger.Warn("Event Builder Validation Warning. {}", text);
}

template <class Builder>
std::string EventBuilderBase<Builder>::NameAndMessage() const {
    return "EventName: " + eventName + (logMessage.empty() ? "" : "\nLogMessage: " + logMessage);
}

// The templates' bodies are in this source file, so other files can link to them only through
// these instantiations. A new kind of builder needs its own line here.
template class EventBuilderBase<AnalyticsEventBuilder>;
template class EventBuilderBase<AttributionEventBuilder>;

// --- Analytics

AnalyticsEventBuilder& AnalyticsEventBuilder::Put(FendralParameter parameter) {
    const auto known = std::ranges::find(parameters, parameter.Name, &FendralParameter::Name);
    if (known == parameters.end()) {
        parameters.push_back(std::move(parameter));
    } else {
        *known = std::move(parameter);
    }
    return *this;
}

AnalyticsEventBuilder& AnalyticsEventBuilder::RemoveParameter(std::string_view name) {
    std::erase_if(parameters, [&](const FendralParameter& parameter) { return parameter.Name == name; });
    return *this;
}

bool AnalyticsEventBuilder::ValidateBuilder() const {
    // The key and step are ordinary parameters, so removing one of them makes a generic event
    // invalid again.
    const auto has = [this](std::string_view name) {
        return std::ranges::find(parameters, name, &FendralParameter::Name) != parameters.end();
    };
    if (!HasEventName()) return false;
    if (isGeneric && !(has("step") && has("key"))) {
        logger.Error(
            "Event Builder Validation Warning. Event is marked as generic, but does not have Step and Key specified.");
        return false;
    }
    if (parameters.size() == 1) Warn(NoParameters);  // every event has "event_index"
    if (!has("version")) Warn("This event has no specified Version, this may not be intended behaviour.");
    return true;
}

std::string AnalyticsEventBuilder::ToString() const {
    std::string text = NameAndMessage() + (parameters.empty() ? "" : "\nParameters:");
    for (const FendralParameter& each : parameters) text += fmt::format("\n{}: {}", each.Name, each.ValueText());
    return text;
}

AnalyticsTrackingService::AnalyticsTrackingService(Analytics& analytics, EventBlockers blockers)
    : analytics(analytics) {
    // The blockers are a member of the base, which the initializer list cannot name, so they are
    // assigned here.
    Blockers = std::move(blockers);
}

AnalyticsEventBuilder AnalyticsTrackingService::EventBuilder(std::string eventName) {
    AnalyticsEventBuilder builder(*this, std::move(eventName), analytics);
    // The index is taken at creation, not at sending. An event that is rejected or never sent
    // leaves a gap, and held events keep the numbers of their creation.
    builder.Put({"event_index", eventIndex++});
    OnAnyTrackingEventCreated.Raise(builder);
    return builder;
}

AnalyticsTrackingService& AnalyticsTrackingService::SetAnalyticsUserProperty(std::string propertyName,
                                                                             std::string propertyValue) {
    // A property waits for the same blockers as the events, so it keeps its place among them when
    // a single blocker opens. It takes no event index.
    SendWhenUnblocked(Blockers, [this, name = std::move(propertyName), value = std::move(propertyValue)] {
        analytics.SetUserProperty(name, value);
    });
    return *this;
}

// --- Attribution

AttributionEventBuilder& AttributionEventBuilder::AddParameter(std::string key, std::string value) {
    // This class has no Put of its own, so the call reaches the function at the top of the file.
    Put(event.CallbackParameters, std::move(key), std::move(value));
    return *this;
}

AttributionEventBuilder& AttributionEventBuilder::RemoveParameter(std::string_view key) {
    Remove(event.CallbackParameters, key);
    return *this;
}

AttributionEventBuilder& AttributionEventBuilder::AddPartnerParameter(std::string key, std::string value) {
    Put(event.PartnerParameters, std::move(key), std::move(value));
    return *this;
}

AttributionEventBuilder& AttributionEventBuilder::RemovePartnerParameter(std::string_view key) {
    Remove(event.PartnerParameters, key);
    return *this;
}

AttributionEventBuilder& AttributionEventBuilder::SetRevenue(double amount, std::string currency) {
    event.Revenue = AttributionRevenue{amount, std::move(currency)};
    return *this;
}

bool AttributionEventBuilder::ValidateBuilder() const {
    if (!HasEventName()) return false;
    // Only parameters count here. An event with nothing but revenue is warned about, but still
    // sent.
    if (event.CallbackParameters.empty() && event.PartnerParameters.empty()) Warn(NoParameters);
    return true;
}

void AttributionEventBuilder::TriggerTrackingSDK() {
    // The token is filled in only now, so a name that an on-send action sets still counts.
    event.Token = eventName;
    The<FendralAttribution>().TrackEvent(event);
}

std::string AttributionEventBuilder::ToString() const {
    std::string text = NameAndMessage();
    if (!event.CallbackId.empty()) text += "\nCallbackId: " + event.CallbackId;
    if (!event.TransactionId.empty()) text += "\nTransactionId: " + event.TransactionId;
    if (event.Revenue) text += fmt::format("\nRevenue: {} {}", event.Revenue->Amount, event.Revenue->Currency);
    return text + Section("\nParameters:", event.CallbackParameters) +
           Section("\nPartner Parameters:", event.PartnerParameters);
}

AttributionEventBuilder AttributionTrackingService::EventBuilder(std::string eventName) {
    AttributionEventBuilder builder(*this, std::move(eventName));
    // Listeners see the builder before the caller does. If both set the same key, the caller's
    // value replaces theirs.
    OnAnyTrackingEventCreated.Raise(builder);
    return builder;
}
