/*
 * Turns the calls to the outside kits into journal lines. The analytics, crash and attribution
 * kits each own a Collector, which holds the collection switch and drops their lines while it is
 * off; the social and support kits have no switch and write directly. KitsOnDesk owns them all
 * through one struct, whose members are built in order and offer each kit under its interface.
 */
#include "services/kits/kits_on_desk.h"

#include <deque>
#include <map>

#include "app/tracking/crash_reporter.h"
#include "base/core/the.h"
#include "engine/device/device.h"
#include "services/attribution/attribution.h"
#include "services/kits/analytics_kit.h"
#include "services/kits/social_kit.h"
#include "services/kits/support_kit.h"

namespace {

// The journal lines of a kit that has a collection switch.
class Collector {
public:
    // The name is kept as a view, so its text must outlive the collector, as the literals used
    // below do.
    explicit Collector(std::string_view kit) : kit(kit) {}

    bool IsOn() const { return isOn; }
    void Switch(bool on) {
        // The exchange stores the new state and returns the old one, so only a real change is
        // written. The line bypasses Write, which would swallow the "off" line because the switch
        // is already off by then.
        if (std::exchange(isOn, on) != on) The<Journal>().Write("collection: {} {}", kit, on ? "on" : "off");
    }

    template <class... Args>
    void Write(fmt::format_string<Args...> text, const Args&... args) const {
        // The finished text goes in as an argument, so braces inside a value are not taken for
        // placeholders.
        if (isOn) The<Journal>().Write("{}: {}", kit, fmt::vformat(text, fmt::make_format_args(args...)));
    }

private:
    std::string_view kit;
    // Collection starts on, so a first Switch(true) writes nothing.
    bool isOn = true;
};

class AnalyticsOnDesk : public AnalyticsKit {
public:
    std::string CheckAndFixDependencies() override { return std::string(Available); }
    void SetCollectionEnabled(bool enabled) override { journal.Switch(enabled); }
    void SetConsent(bool granted) override {
        // The new state is kept even when the line is dropped. TrackingConsent::Apply sets the
        // switch first, so a refusal turns the journal off before "denied" could be written, while
        // a later grant turns it on in time for "granted".
        if (std::exchange(hasConsent, granted) != granted)
            journal.Write("consent is {}", granted ? "granted" : "denied");
    }
    std::optional<std::string> InstanceId() const override { return "analytics-" + The<Device>().Id; }
    void SetUserId(std::string_view id) override { SetUserProperty("id", id); }

    void LogEvent(std::string_view name, const FendralParameters& parameters) override {
        std::string line;
        // Each parameter brings its own leading space: an event "level" with n as 3 gives
        // "analytics: level n=3", and one without parameters gives the name alone.
        for (const FendralParameter& each : parameters) line += fmt::format(" {}={}", each.Name, each.ValueText());
        journal.Write("{}{}", name, line);
    }

    // Most properties are set again with every event, so only changes are written.
    void SetUserProperty(std::string_view name, std::string_view value) override {
        // A value set while collection is off is not remembered either, so setting it again
        // afterwards still counts as a change.
        if (!journal.IsOn()) return;
        const auto [property, isNew] = properties.try_emplace(std::string(name));
        // A new property starts as an empty text, which would equal an empty first value. isNew
        // lets that first one be written all the same; a second empty value is not.
        if (std::exchange(property->second, value) == value && !isNew) return;
        journal.Write("the player's {} is {}", name, value);
    }

private:
    Collector journal{"analytics"};
    bool hasConsent = true;
    std::map<std::string, std::string, std::less<>> properties;
};

// Custom keys and breadcrumbs are written only with an exception, as they are sent only with a report.
class CrashReporterOnDesk : public CrashReporter {
public:
    void SetCollectionEnabled(bool enabled) override {
        journal.Switch(enabled);
        // Lines gathered before a refusal must not appear with a later exception. The custom keys
        // stay.
        if (!enabled) breadcrumbs.clear();
    }
    bool IsCollectionEnabled() const override { return journal.IsOn(); }
    void EnableDebugLog() override { journal.Write("the log level is {}", "debug"); }
    void SetUserId(std::string_view id) override { journal.Write("user_id is {}", id); }
    // Keys are stored whatever the switch says, and a later value replaces the earlier one.
    void SetCustomKey(std::string_view key, std::string_view value) override { keys[std::string(key)] = value; }

    void Log(std::string_view line) override {
        if (!journal.IsOn()) return;
        // At 100 lines the oldest leaves before the new one enters, so the latest 100 are kept.
        if (breadcrumbs.size() == MostBreadcrumbs) breadcrumbs.pop_front();
        breadcrumbs.emplace_back(line);
    }

    void LogException(std::string_view message) override {
        for (const auto& [key, value] : keys) journal.Write("{} is {}", key, value);
        // The exchange empties the queue, so a breadcrumb goes with one exception only, while the
        // keys above are repeated with the next.
        for (const std::string& line : std::exchange(breadcrumbs, {})) journal.Write("{}", line);
        journal.Write("exception: {}", message);
    }

private:
    static constexpr std::size_t MostBreadcrumbs = 100;

    Collector journal{"crash reports"};
    std::map<std::string, std::string> keys;
    std::deque<std::string> breadcrumbs;
};

// Every pair begins with a space, so the result can follow a name or another list directly, and an
// empty list adds nothing.
std::string Listed(const AttributionParameters& parameters) {
    std::string text;
    for (const auto& [key, value] : parameters) text += fmt::format(" {}={}", key, value);
    return text;
}

class AttributionOnDesk : public Attribution {
public:
    // Every desktop install is organic.
    void Start(AttributionConfig config) override {
        journal.Write("started");
        // The callback runs before Start returns, so whatever it uses must be ready by then. With
        // collection off it is not called.
        if (journal.IsOn() && config.OnAttributionChanged) config.OnAttributionChanged({.Network = "Organic"});
    }
    void SetCollectionEnabled(bool enabled) override { journal.Switch(enabled); }
    void SetGlobalParameter(std::string name, std::string value) override { journal.Write("{} is '{}'", name, value); }
    void GetAdid(std::function<void(const std::string&)> callback) override {
        // This answers at once, inside the call, and does not depend on the collection switch.
        callback("attribution-" + The<Device>().Id);
    }

    void TrackEvent(const AttributionEvent& event) override {
        // Empty parts are left out: token "abc" with callback id "7" and a revenue of 2.5 USD
        // gives "event abc callback_id=7 revenue=2.5 USD".
        std::string details = Listed(event.CallbackParameters) + Listed(event.PartnerParameters);
        if (!event.CallbackId.empty()) details += " callback_id=" + event.CallbackId;
        if (!event.TransactionId.empty()) details += " transaction_id=" + event.TransactionId;
        if (event.Revenue) details += fmt::format(" revenue={} {}", event.Revenue->Amount, event.Revenue->Currency);
        journal.Write("event {}{}", event.Token, details);
    }

    void TrackAdRevenue(const AttributionAdRevenue& ad) override {
        // The last two placeholders follow without a space because Listed supplies it. Partner
        // parameters come first here, unlike in TrackEvent.
        journal.Write("ad revenue {} {} source={} network={} unit={} placement={}{}{}", ad.Revenue.Amount,
                      ad.Revenue.Currency, ad.Source, ad.Network, ad.Unit, ad.Placement, Listed(ad.PartnerParameters),
                      Listed(ad.CallbackParameters));
    }

    void TrackThirdPartySharing(const ThirdPartySharing& sharing) override {
        // The switch and the partner's options are independent, so one call can write two lines,
        // one or none.
        if (sharing.IsEnabled) journal.Write("sharing is {}", *sharing.IsEnabled ? "on" : "off");
        if (!sharing.Options.empty()) journal.Write("sharing with {}{}", sharing.Partner, Listed(sharing.Options));
    }

private:
    Collector journal{"attribution"};
};

class SocialKitOnDesk : public SocialKit {
public:
    bool IsInitialized() const override { return isInitialized; }
    void Init(std::string_view, std::string_view, std::string_view) override { isInitialized = true; }
    void ActivateApp() override { The<Journal>().Write("social: the app is activated"); }
    void EnableAdvertiserTracking() override { The<Journal>().Write("social: advertiser tracking is on"); }
    void LogAppEvent(std::string_view name, double value, std::string_view parameter,
                     std::string_view parameterValue) override {
        The<Journal>().Write("social: {} {} {}={}", name, value, parameter, parameterValue);
    }
    void LogAppEvent(std::string_view name, const AttributionParameters& parameters) override {
        // AttributionParameters is an alias of the vector type named in SocialKit, so this
        // overrides that method and can use Listed.
        The<Journal>().Write("social: {}{}", name, Listed(parameters));
    }
    void LogPurchase(double amount, std::string_view currency) override {
        The<Journal>().Write("social: purchase {} {}", amount, currency);
    }

private:
    bool isInitialized = false;
};

class SupportKitOnDesk : public SupportKit {
public:
    void Install(std::string_view domainName, std::string_view) override {
        The<Journal>().Write("support: installed for {}", domainName);
    }
    void ShowConversation(const SupportConfig& config) override { Show("conversation", config); }
    void ShowFAQs(const SupportConfig& config) override { Show("FAQ", config); }

private:
    static void Show(std::string_view screen, const SupportConfig& config) {
        std::string details;
        for (const SupportField& field : config.CustomFields) details += fmt::format(" {}={}", field.Key, field.Value);
        if (!config.InitialUserMessage.empty()) details += " initialUserMessage=" + config.InitialUserMessage;
        The<Journal>().Write("support: {}{}", screen, details);
    }
};

template <class StandIn, class Kit>
struct ProvidedAs : StandIn {
    Provide<Kit> Provider{*this};
};

}  // namespace

struct KitsOnDesk::Kits {
    ProvidedAs<AnalyticsOnDesk, AnalyticsKit> Statistics;
    // Offers the same analytics object under its base interface too. It must stand below
    // Statistics, which has to be built first.
    Provide<Analytics> Events{Statistics};
    ProvidedAs<CrashReporterOnDesk, CrashReporter> Crashes;
    ProvidedAs<AttributionOnDesk, Attribution> Campaigns;
    ProvidedAs<SocialKitOnDesk, SocialKit> Social;
    ProvidedAs<SupportKitOnDesk, SupportKit> Support;
};

KitsOnDesk::KitsOnDesk() : kits(std::make_unique<Kits>()) {}
// Deleting through unique_ptr needs the complete Kits, which is known only here, so the header
// just declares the destructor.
KitsOnDesk::~KitsOnDesk() = default;
