/*
 * Keeps the game's loading back until the notices, the consent question and a minimum showing time
 * are all over. Init starts the clock and shows the logo. Once the compliance manager reports its
 * notices passed, control goes to the consent kit, whose callbacks lead to LoadGameScene; that
 * waits out the rest of the time, ends the logo and gives the passed answer. Step tells from the
 * same state where the player stands. LoadGameScene relies on the start time and the logo view
 * that Init sets.
 */
#include "services/publisher/gate/orrivant_ui.h"

#include "base/text/true_or_false.h"
#include "engine/canvas/interface.h"
#include "services/analytics/tracking_consent.h"
#include "services/publisher/adapters/adapters.h"
#include "services/publisher/consent/consent_on_desk.h"
#include "services/publisher/counters.h"
#include "services/publisher/device_facts.h"
#include "services/publisher/gate/studio_logo.h"
#include "services/publisher/orrivant.h"
#include "services/publisher/orrivant_core.h"
#include "services/publisher/orrivant_log.h"
#include "services/publisher/popups/popups.h"

static void LogFlow(std::string_view text) { OrrivantLog::Log("ORRIVANT-FLOW", text); }

static void AskForRatingAfterLevel() {
    // The default of -1 stands for no level, so nothing is asked. With a value of 12 only a last
    // level of exactly 12 brings the request; 11 and 13 do not.
    const int wanted = The<RemoteValues>().Get("fendral_rate_us_show_on_level_completed", -1);
    if (wanted != -1 && wanted == MetaDataUtils::LastLevel.Get()) Orrivant::RequestRateUs(wanted);
}

OrrivantUI::OrrivantUI(OrrivantCore& core)
    : core(core),
      canvas(The<Interface>(), {.Name = "Publisher", .Order = 2000}),
      consent(MakeConsentKitOnDesk()),
      compliance(core) {
    // Connected here and not in Init, which returns early for an offline player and would leave
    // these two out.
    core.OnOfflineNoticeNeeded.Connect(life, ShowNetworkOfflinePopup);
    core.OnLevelCompleted.Connect(life, AskForRatingAfterLevel);
}

void OrrivantUI::Init() {
    startTime = The<Clock>().Time();
    if (!core.IsOnline()) {
        passed.Give();
        return;
    }
    core.OnInitialized.Connect(life, [] { OrrivantLog::Log("INIT", "Orrivant Initialized"); });
    core.OnRemoteConfigLoaded.Connect(life, [] { OrrivantLog::Log("INIT", "Remote config loaded"); });
    compliance.OnNoticesPassed.Connect(life, [this] { LoadGameSceneWithCmp(std::nullopt); });
    loaderUI = &canvas.Make(OrrivantStudioLogoHelper::Template);
    loaderUI->PlayAnimation();
}

GateStep OrrivantUI::Step() const {
    if (passed.IsGiven()) return GateStep::Done;
    if (isAskingForConsent) return GateStep::Consent;
    // The notices can be done while the consent kit or the logo still holds the player, so their
    // Done is shown as Loading. The gate's own Done comes only from the passed answer.
    return compliance.Step() == GateStep::Done ? GateStep::Loading : compliance.Step();
}

bool OrrivantUI::IsEea() const { return IsEeaCountry(core.GetOpenResponse().UserCountry); }

void OrrivantUI::LoadGameSceneWithCmp(std::optional<std::string_view> idfaResult) {
    const RemoteValues& remote = The<RemoteValues>();
    // No result is not a refusal: the call from OnNoticesPassed brings none, so auto-deny and
    // delay both stay off. A result such as "denied" turns on each of them, unless its remote
    // value says otherwise.
    const bool isTrackingRefused = idfaResult && idfaResult != "authorized";
    consent.InitializeUc({
        .IsUcEnabled = remote.Get("consent_enabled", true),
        .IsEea = IsEea(),
        .IsUcForced = remote.Get("consent_forced", false),
        .IsAutoDeny = isTrackingRefused && remote.Get("is_auto_deny_enabled", true),
        .ShouldInitWithDelay = isTrackingRefused && remote.Get("cmp_delay_hour", 24) != 0,
        .OnInitialize = std::bind_front(&OrrivantUI::OnConsentInitialized, this),
        .OnAttributionTrackingSet = [this] { SetAttributionThirdPartySharingOptions(); },
        .OnLoadGame = [this] { LoadGameScene(life).Forget(); },
    });
}

void OrrivantUI::OnConsentInitialized(bool isInitialized, bool shouldCollectConsent) {
    if (isInitialized) {
        Orrivant::Event("cmp_popup_ready_to_display", -1,
                        Params().Set("shouldCollectConsent", TrueOrFalse(shouldCollectConsent)));
    }
    // While the question is open this flag keeps Step at Consent. The method then stops, and the
    // game loads later through OnLoadGame.
    isAskingForConsent = shouldCollectConsent;
    if (shouldCollectConsent) return;
    SetAttributionThirdPartySharingOptions();
    LogFlow(
        fmt::format("4. ORRIVANTUI - LoadGameSceneWithCmp - IOS - ISINITIALIZED {}", isInitialized ? "TRUE" : "FALSE"));
    LoadGameScene(life).Forget();
}

void OrrivantUI::SetAttributionThirdPartySharingOptions() const {
    OrrivantAttributionManager& attribution = The<OrrivantAttributionManager>();
    const std::optional<bool> status = The<TrackingConsent>().Answer(ConsentPurpose::Attribution);
    // A refusal is an answer too and goes out as false. Only a missing answer, or the remote
    // switch being off, sends the region alone.
    if (status && The<RemoteValues>().Get("consent_mode_v2_enabled", false)) {
        attribution.SetTrackThirdPartySharing(IsEea(), *status, *status);
    } else {
        attribution.SetTrackThirdPartySharing(IsEea());
    }
}

Task<> OrrivantUI::LoadGameScene(Scope&) {
    isAskingForConsent = false;
    LogFlow("END. ORRIVANTUI - LoadGameScene");
    The<OrrivantPushOrrivantManager>().AskPushPermission();

    constexpr float Longest = 5;  // a value in milliseconds would hold the player here for most of an hour
    // The time runs from Init, so minutes spent on questions count. A remote value of 8 is cut to
    // 5; with the default of 2.5, a player who took 4 seconds to answer waits no more.
    const float minimumTime =
        std::min(The<RemoteValues>().Get("orrivant_minimum_time_to_load_gamescene", 2.5f), Longest);
    co_await Until([&] { return The<Clock>().Time() - startTime > minimumTime; });
    OrrivantLog::Log("LOAD", "Loading Game Scene");
    // The logo ends before the gate opens, and the exchange leaves no pointer to the ended view.
    canvas.End(*std::exchange(loaderUI, nullptr));
    passed.Give();
}
