/*
 * Opens the support kit's screens with facts about the player attached. Init installs the kit and
 * sets isActive, without which the Show methods return at once. Otherwise they send an event with
 * the current level, collect the fields and open the screen.
 */
#include "services/publisher/adapters/support_adapter.h"

#include "engine/device/device.h"
#include "services/publisher/ltv_manager.h"
#include "services/publisher/orrivant.h"
#include "services/publisher/orrivant_core.h"
#include "services/publisher/orrivant_log.h"

static int CurrentLevel() { return The<MonitoringUtils>().GetCurrentLevel().Level; }

// Collected anew for each screen, so the level and the revenue are those of the moment it opens.
static std::vector<SupportField> CustomFields() {
    const OrrivantCore& core = The<OrrivantCore>();
    const Device& device = The<Device>();
    const LtvManager& value = The<LtvManager>();
    // An entry is a name, a type and a text, so numbers and flags are converted. The journey id
    // joins two ids with a bar: "u1" and "a7" give "u1|a7".
    return {
        {"user_id", "singleline", core.UserId()},
        {"userJourneyId", "singleline", core.UserId() + "|" + core.AttributionId()},
        {"platform", "singleline", "Android"},
        {"device", "singleline", device.Model},
        {"app_version", "singleline", std::string(device.App.Version)},
        {"level", "number", ToText(CurrentLevel())},
        {"user_tag", "singleline", The<RemoteValues>().Tag()},
        {"game_id", "", core.Settings().GameId},
        {"idfv", "", core.Idfv()},
        {"ltv", "number", ToText(value.LifeTimeRevenue())},
        {"buyer", "checkbox", value.IsBuyer() ? "true" : "false"},
        {"iap_ltv", "number", ToText(value.IapLifetimeRevenue())},
    };
}

void OrrivantSupport::Init(std::string_view domainName, std::string_view appId) {
    // If either text is empty, isActive stays false and the screens stay closed.
    if (domainName.empty()) return OrrivantLog::LogError("Support", "Domain name is empty!");
    if (appId.empty()) return OrrivantLog::LogError("Support", "AppID is empty!");
    The<SupportKit>().Install(domainName, appId);
    isActive = true;
}

void OrrivantSupport::ShowConversation() {
    if (!isActive) return;
    Orrivant::Event("support_show_conversation", CurrentLevel());
    The<SupportKit>().ShowConversation({CustomFields()});
}

void OrrivantSupport::ShowFAQs() {
    if (!isActive) return;
    Orrivant::Event("support_show_FAQ", CurrentLevel());
    The<SupportKit>().ShowFAQs({CustomFields()});
}

void OrrivantSupport::ShowConversationWithInitialMessage(std::string message, const std::vector<SupportField>& fields) {
    if (!isActive) return;
    Orrivant::Event("support_show_conversation_report", CurrentLevel());
    SupportConfig config{CustomFields(), std::move(message)};
    // The caller's fields follow the standard ones. Names that occur in both are not merged.
    config.CustomFields.insert(config.CustomFields.end(), fields.begin(), fields.end());
    The<SupportKit>().ShowConversation(config);
}
