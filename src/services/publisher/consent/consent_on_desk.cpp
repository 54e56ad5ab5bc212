/*
 * Plays the consent kit with a popup and the store. ConsentKitOnDesk opens a ConsentPopup on its
 * own canvas, KeepAnswer waits for the popup's task, and Keep writes the answers, which
 * StoredConsents, TcString and the next Initialize read back. The popup's switches and its choice
 * follow the order of ConsentServiceRows, so a row number is enough to find a service.
 */
#include "services/publisher/consent/consent_on_desk.h"

#include <algorithm>

#include "app/startup/registry.h"
#include "engine/device/journal.h"
#include "engine/store/store.h"
#include "engine/store/values.h"
#include "services/publisher/consent/consent_kit.h"
#include "services/publisher/consent/consent_services.h"
#include "services/publisher/popups/base_popup.h"
#include "services/publisher/popups/popup_manager.h"
#include "ui/texts/localization.h"

namespace {

// Under another key the earlier answers would not be found, and the player would be asked again.
constexpr std::string_view AnswersKey = "desk_consent_answers";

// Even a denial gets a row for each service. A stored refusal is therefore not an empty list,
// which Initialize takes for never asked.
std::vector<ServiceConsent> ForAllServices(bool status) {
    std::vector<ServiceConsent> consents;
    for (const ConsentServiceRow& service : ConsentServiceRows) {
        consents.push_back({std::string(service.TemplateId), status});
    }
    return consents;
}

struct ServiceSwitch {
    std::string Title, Icon;
    bool IsGranted = false;
};
template <class F>
void Fields(F& f, ServiceSwitch& r) {
    f("Title", r.Title);
    f("Icon", r.Icon);
    f("IsGranted", r.IsGranted);
}

class ConsentPopup : public BasePopup {
public:
    void Describe(Names& names) override {
        BasePopup::Describe(names);
        names("HasDetails", HasDetails)("CanClose", CanClose)("Services", Services)("Switch", &ConsentPopup::Switch);
        names("AcceptAll", &ConsentPopup::AcceptAll)("DenyAll", &ConsentPopup::DenyAll);
        names("ShowDetails", &ConsentPopup::ShowDetails)("SaveChoice", &ConsentPopup::SaveChoice);
    }

    // The task ends without an interaction if the popup is closed.
    Task<ConsentUserResponse> Ask(std::span<const ServiceConsent> stored, bool canClose) {
        CanClose = canClose;
        std::vector<ServiceSwitch> switches;
        for (const ConsentServiceRow& service : ConsentServiceRows) {
            // A service without a stored answer starts switched off, as all of them do on the
            // first layer.
            const auto found = std::ranges::find(stored, service.TemplateId, &ServiceConsent::TemplateId);
            const bool isGranted = found != stored.end() && found->Status;
            const bool isAds = !service.Purpose;
            // Ad networks share the key "Publisher.Consent.Ads" and differ by the name passed to
            // FormatText, such as "Stage". The other services get a key from their purpose, and
            // their AdNetwork is empty.
            const std::string title =
                Localized(fmt::format("Publisher.Consent.{}", isAds ? "Ads" : NameOf(*service.Purpose)));
            switches.push_back({FormatText(title, {service.AdNetwork}), isAds ? "play" : "shield", isGranted});
            // Filled in step with the switches, because Switch uses the row number as an index
            // into choice. Nothing clears choice, so Ask expects a popup that has not been asked
            // before.
            choice.push_back({std::string(service.TemplateId), isGranted});
        }
        Services.Show(std::move(switches));
        return answer.Asked();
    }

    void ShowDetails() {
        HasDetails = true;
        ConstrainHeight().Forget();
    }

private:
    // The back key neither closes the popup nor counts as an answer.
    void OnBackKey() override {}
    void Switch(const Act& act) { choice.at(static_cast<std::size_t>(act.Row)).Status = act.IsOn; }
    void AcceptAll() { Give({UserInteraction::AcceptAll, ForAllServices(true)}); }
    void DenyAll() { Give({UserInteraction::DenyAll, ForAllServices(false)}); }
    void SaveChoice() { Give({UserInteraction::Granular, choice}); }

    void Give(ConsentUserResponse response) {
        Close();
        answer.Give(std::move(response));
    }

    std::vector<ServiceConsent> choice;
    Answer<ConsentUserResponse> answer{Life};
    List<ServiceSwitch> Services;
    Value<bool> HasDetails{false}, CanClose;
};

class ConsentKitOnDesk final : public ConsentKit {
public:
    void Configure(Options options) override { The<Journal>().Write("consent: ruleset {}", options.RulesetId); }

    Task<std::optional<ReadyStatus>> Initialize(Scope&) override {
        isInitialized = true;
        The<Journal>().Write("consent: initialised");
        co_return ReadyStatus{.ShouldCollectConsent = StoredConsents().empty()};
    }
    bool IsInitialized() const override { return isInitialized; }

    Task<ConsentUserResponse> ShowFirstLayer(Scope& scope, BannerSettings) override {
        The<Journal>().Write("consent: first layer");
        return KeepAnswer(scope, OpenPopup().Ask({}, false));
    }

    Task<ConsentUserResponse> ShowSecondLayer(Scope& scope, BannerSettings settings) override {
        The<Journal>().Write("consent: second layer");
        ConsentPopup& popup = OpenPopup();
        popup.ShowDetails();
        // GetBannerSettings sets ShowsCloseButton, so there the player may leave without changing
        // anything. Settings without a SecondLayer give no close button.
        const bool canClose = settings.SecondLayer && settings.SecondLayer->ShowsCloseButton;
        return KeepAnswer(scope, popup.Ask(StoredConsents(), canClose));
    }

    // Stores the denials before it returns, since the consent manager reads StoredConsents right
    // afterwards.
    void DenyAll() override { Keep({UserInteraction::DenyAll, ForAllServices(false)}); }

    std::vector<ServiceConsent> StoredConsents() const override {
        return GetRecord<std::vector<ServiceConsent>>(The<Store>(), AnswersKey).value_or(std::vector<ServiceConsent>{});
    }

    std::string TcString() const override {
        // One digit follows for each stored service: denying all nine gives "desk.000000000",
        // granting only the first gives "desk.100000000", and with nothing stored the text stays
        // "desk."
        std::string text = "desk.";
        for (const ServiceConsent& consent : StoredConsents()) text += consent.Status ? '1' : '0';
        return text;
    }

private:
    ConsentPopup& OpenPopup() { return canvas.Open<ConsentPopup>("ConsentPopup"); }

    static Task<ConsentUserResponse> KeepAnswer(Scope&, Task<ConsentUserResponse> question) {
        const ConsentUserResponse response = co_await question;
        // A popup closed without a choice must not replace earlier answers, but the caller still
        // gets the response.
        if (response.Interaction != UserInteraction::NoInteraction) Keep(response);
        co_return response;
    }

    static void Keep(const ConsentUserResponse& response) {
        The<Journal>().Write("consent: {}", NameOf(response.Interaction));
        // Replaces the whole list, so a response has to name every service, as those from
        // ForAllServices and choice do.
        SetRecord(The<Store>(), AnswersKey, response.Consents);
        The<Store>().Save();  // the app saves in every frame, but only once its loaders have run
    }

    // Above the publisher's popups, which therefore cannot replace the question.
    Canvas canvas{The<Interface>(),
                  {.Name = "Consent",
                   .Order = OrrivantPopupManager::SortingOrder + 1,
                   .Scale = OrrivantPopupManager::CanvasScaler}};
    bool isInitialized = false;
};

}  // namespace

// The kit builds its canvas in its constructor, so The<Interface>() has to be available at this
// call.
std::unique_ptr<ConsentKit> MakeConsentKitOnDesk() { return std::make_unique<ConsentKitOnDesk>(); }

void RegisterConsentPopup(Registry& registry) { registry.AddView<ConsentPopup>(); }
