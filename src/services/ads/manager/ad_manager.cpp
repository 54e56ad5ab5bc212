/*
 * Takes the ads from configuration to paid impressions. The constructor settles the ad unit ids,
 * letting remote and test values replace the configured ones. Init prepares analytics and then
 * StartMediation, which gives the MediationKit its keys, segments and consent before it starts the
 * SDK. The rest follows from the kit's signals: SdkInitialized registers the units and launches
 * the first loads, and RevenuePaid leads to TrackImpression. Until SdkInitialized has come, a
 * rewarded video is answered with Failed and the banner height is -1.
 */
#include "services/ads/manager/ad_manager.h"

#include <fmt/ranges.h>

#include "app/config/config.h"
#include "base/core/log.h"
#include "base/files/files.h"
#include "base/records/json.h"
#include "engine/frame/folders.h"
#include "services/analytics/tracking_consent.h"
#include "services/publisher/adapters/attribution_adapter.h"
#include "services/publisher/analytics_adapter.h"
#include "services/publisher/counters.h"
#include "services/publisher/expression_parser.h"
#include "services/publisher/gate/compliance_manager.h"
#include "services/publisher/orrivant_core.h"

static const Logger logger{"TBAdvertisementManager"};

namespace {

constexpr std::string_view MediationTag = "MEDIATION";

// --- Configuration

// Whether the test units may stand in for the tiers.
bool ValidateBidFloorTestIds(const AdUnitIds& ids) {
    std::vector<std::string> missing;
    const auto check = [&](std::string_view format, const TierUnitIds& tiers) {
        for (const auto& [tier, id] : {std::pair{"High", tiers.High}, {"Mid", tiers.Mid}, {"Normal", tiers.Normal}}) {
            // An empty Mid id of the Rewarded format is listed as TestRewardedMidAdUnitAndroid. A
            // single gap in either format turns the test flow off for both.
            if (id.empty()) missing.push_back(fmt::format("Test{}{}AdUnitAndroid", format, tier));
        }
    };
    check("Interstitial", ids.Interstitial.TestTiers);
    check("Rewarded", ids.Rewarded.TestTiers);
    if (missing.empty()) {
        Orrivant::Event("bidfloor_test_flow_enabled", -1);
        return true;
    }
    const std::string list = fmt::to_string(fmt::join(missing, ","));
    LogAds("BIDFLOOR", "Bid floor test flow disabled due to missing IDs: {}", list);
    Orrivant::Event("bidfloor_test_flow_disabled", -1, Params().Set("missing_ids", list));
    return false;
}

AdUnitIds IdsInForce(const AdConfig& config) {
    AdUnitIds ids = Config<AdUnitIds>();
    // The validation sends an event either way, so it is asked only when the config enables the
    // test flow.
    const bool usesTestTiers = config.BidfloorTestFlowEnabled && ValidateBidFloorTestIds(ids);
    const auto update = [&](FormatUnitIds& format, std::string_view customKey) {
        // An absent or empty remote value keeps the configured unit. The override touches Single
        // only, while the tiers are replaced separately by the test tiers.
        if (std::string custom = The<RemoteValues>().Get(customKey, ""); !custom.empty()) format.Single = custom;
        if (usesTestTiers) format.Tiers = format.TestTiers;
    };
    update(ids.Interstitial, "tb_custom_interstitial_ad_unit_id_android");
    update(ids.Rewarded, "tb_custom_rewarded_ad_unit_id_android");
    update(ids.Banner, "tb_custom_banner_ad_unit_id_android");
    return ids;
}

std::vector<int> RetryPeriods(const AdConfig& config) {
    std::vector<int> periods;
    // Each text gets its own entry, which FromText fills in place, so the order of the list is the
    // order of the periods. The texts "3" and " 6" give 3 and 6; an empty list falls back to 2, 4,
    // 8, 16.
    for (const std::string& text : config.GetList("retry_periods")) FromText(Trimmed(text), periods.emplace_back());
    return periods.empty() ? std::vector{2, 4, 8, 16} : periods;
}

// --- The versions of the networks' adapters, for crash reports

struct NetworkVersionInfo {
    std::string Android, Ios;
};
template <class F>
void Fields(F& f, NetworkVersionInfo& r) {
    f("android", r.Android);
    f("ios", r.Ios);
}

struct NetworkVersionsData {
    OrderedMap<std::string, NetworkVersionInfo> Networks;
};
template <class F>
void Fields(F& f, NetworkVersionsData& r) {
    f("networks", r.Networks);
}

void ReportVersionsToCrashReporter() {
    constexpr std::string_view Tag = "MediationVersionReporter";
    // The file is optional for the ads: if it is missing or cannot be read as JSON, this logs and
    // returns, and the manager is built all the same.
    const std::optional<std::string> text =
        ReadFile(The<const Folders>().Content / "publisher" / "MediationNetworkVersions.json");
    if (!text) return LogAds(Tag, "Mediation network versions file not found");
    NetworkVersionsData data;
    if (Problems problems; !ReadJson(*text, data, problems)) {
        return LogAds(Tag, "Failed to parse mediation network versions data");
    }
    for (const auto& [name, info] : data.Networks) {
        // A network called "Foo" is reported under mediation_network_foo_android_adapter. Only the
        // Android version is sent, though the file can hold one for iOS too.
        CrashContext::SetKey(fmt::format("mediation_network_{}_android_adapter", LowerCase(name)), info.Android);
    }
}

// --- Segment targeting

struct SegmentCategory {
    std::string Name;
    int CategoryId = 0;
    std::string Condition;
};
template <class F>
void Fields(F& f, SegmentCategory& r) {
    f("name", r.Name);
    f("categoryId", r.CategoryId);
    f("condition", r.Condition);
}

struct SegmentGroup {
    std::string Name;
    int SegmentId = 0;
    std::vector<SegmentCategory> Categories;
};
template <class F>
void Fields(F& f, SegmentGroup& r) {
    f("name", r.Name);
    f("segmentId", r.SegmentId);
    f("categories", r.Categories);
}

struct SegmentConfig {
    std::vector<SegmentGroup> Segments;
};
template <class F>
void Fields(F& f, SegmentConfig& r) {
    f("segments", r.Segments);
}

ConditionContext SegmentVariables() {
    const LtvManager& ltv = The<LtvManager>();
    // These names are what the conditions in the segment JSON can refer to, so renaming one breaks
    // the configurations that use it. Numbers are all passed as double, and isBuyer stays a truth
    // value.
    return {{"isBuyer", ltv.IsBuyer()},
            {"level", static_cast<double>(MetaDataUtils::CurrentLevel.Get())},
            {"totalInterstitialCount", static_cast<double>(MetaDataUtils::TotalInterstitialCount.Get())},
            {"totalRewardedCount", static_cast<double>(MetaDataUtils::TotalRewardedCount.Get())},
            {"timespend", static_cast<double>(The<OrrivantCore>().GetTimeSpentInMinutes())},
            {"ltv", static_cast<double>(ltv.LifeTimeRevenue())}};
}

}  // namespace

std::vector<MediationSegment> MatchSegments(std::string_view json) {
    // Turns the segment JSON into the groups that fit this player. A group can match through
    // several categories and is left out if none fits. Group 3 with category 10 without a
    // condition and category 11 with a false one gives {3, {10}}. Unreadable JSON and a config
    // without groups both give an empty list, which StartMediation does not pass on.
    SegmentConfig config;
    if (Problems problems; !ReadJson(json, config, problems)) {
        OrrivantLog::LogError(MediationTag, "Error in segment targeting: " + problems.Text());
        return {};
    }
    if (config.Segments.empty()) {
        LogAds(MediationTag, "Invalid segment configuration");
        return {};
    }

    // Read once, so that all conditions are judged by the same values.
    const ConditionContext variables = SegmentVariables();
    std::vector<MediationSegment> segments;
    for (const SegmentGroup& group : config.Segments) {
        std::vector<int> matches;
        // The names bind by position, so they must follow the order of the fields in
        // SegmentCategory.
        for (const auto& [name, id, condition] : group.Categories) {
            // An empty condition matches everyone and is never evaluated.
            if (!condition.empty() && !EvaluateExpression(variables, condition)) continue;
            LogAds(MediationTag, "User matched category '{}' (ID: {}) in segment '{}'", name, id, group.Name);
            matches.push_back(id);
        }
        if (matches.empty()) continue;
        LogAds(MediationTag, "Added segment '{}' (ID: {}) with categories: {}", group.Name, group.SegmentId,
               fmt::to_string(fmt::join(matches, ", ")));
        // Moves the matches away, so the log line that lists them has to come before.
        segments.push_back({group.SegmentId, std::move(matches)});
    }
    if (segments.empty()) LogAds(MediationTag, "No matching categories found for user in any segment group");
    return segments;
}

// ids is computed from config, and the three format objects take their bidder slots from ids. C++
// initialises members in the order the class declares them, whatever the order written here, so
// the declarations must keep config before ids and ids before those objects.
TBAdvertisementManager::TBAdvertisementManager(OrrivantCore& core, MediationKit& kit)
    : core(core),
      kit(kit),
      config(core.GetOpenResponse().AdConfig.value_or(AdConfig{})),
      ids(IdsInForce(config)),
      revenueForwarding(The<RemoteValues>().Get("rev_fw_threshold", 1000.0),
                        The<RemoteValues>().Get("rev_fw_frequency_percentage", 10)),
      interstitials(AdFormat::Interstitial, kit, recentEcpms, RetryPeriods(config), ids.Interstitial.BidderSlot),
      videos(AdFormat::Rewarded, kit, recentEcpms, RetryPeriods(config), ids.Rewarded.BidderSlot),
      banners(AdFormat::Banner, kit, recentEcpms, RetryPeriods(config), ids.Banner.BidderSlot) {
    interstitials.Use(ChooseUnits(interstitials, config, ids.Interstitial));
    videos.Use(ChooseUnits(videos, config, ids.Rewarded));
    core.OnLevelCompleted.Connect(life, [this] { RateUs.OnLevelCompleted(); });
    ReportVersionsToCrashReporter();
}

void TBAdvertisementManager::Init(AdInitConfig formats) {
    // Stored first, because LoadAfterInitialization reads it much later, after the SDK has
    // reported back. A repeated Init replaces it and sends the event again, but does not start the
    // mediation twice.
    initConfig = formats;
    if (!hasMediationStarted) StartAnalytics();
    Orrivant::Event("ads_init", -1,
                    Params()
                        .Set("load_interstitial", formats.LoadInterstitial ? 1 : 0)
                        .Set("load_rewarded", formats.LoadRewarded ? 1 : 0)
                        .Set("load_banner", formats.LoadBanner ? 1 : 0));
    StartMediation();
}

// The collection switches are left to TrackingConsent, so that a refusal holds.
void TBAdvertisementManager::StartAnalytics() {
    OrrivantAnalyticsManager* const analytics = Maybe<OrrivantAnalyticsManager>();
    if (!analytics) return OrrivantLog::OnCrashReporterUnavailable("the analytics adapter is missing");
    if (!analytics->IsAvailable()) return;
    // Raised before the check for a connection, so listeners hear of it offline as well. What
    // follows runs only online.
    OnAnalyticsInitialized.Raise();
    if (!core.IsOnline()) return;

    const TrackingConsent& consent = The<TrackingConsent>();
    // Without an opt-in the instance id is not even asked for, and the event below is not sent.
    const auto instanceId =
        consent.IsOptedIn(ConsentPurpose::Analytics) ? analytics->GetAnalyticsInstanceId() : std::nullopt;
    if (instanceId && !instanceId->empty()) {
        Orrivant::Event("orrivant_analytics_user_id", -1, Params().Set("analyticsId", *instanceId));
    }
    analytics->SetCrashUserId(core.UserId());
    if (const std::string& tag = The<RemoteValues>().Tag(); !tag.empty()) analytics->SetCustomKey("user_tag", tag);
    const std::optional<bool> answer = consent.Answer(ConsentPurpose::Analytics);
    // A player who has not answered yet has no value here, and then the consent is left unset
    // rather than sent as a refusal.
    if (answer && The<RemoteValues>().Get("consent_mode_v2_enabled", false)) analytics->SetAnalyticsConsent(*answer);
}

void TBAdvertisementManager::StartMediation() {
    // Tested before the flag below is set, so a start refused by the config does not count as
    // started.
    if (core.GetOpenResponse().InternalConfig.AdsDisabled) return LogAds(MediationTag, "Ads are disabled via config");
    if (std::exchange(hasMediationStarted, true)) {
        return LogAds(MediationTag, "Mediation initialization already started");
    }
    LogAds(MediationTag, "Starting mediation initialization with consent: consent_disabled");

    for (const TierUnitIds& tiers : {ids.Interstitial.Tiers, ids.Rewarded.Tiers}) {
        // Tiers count only if the bid floor is enabled and the set is usable. The three ids are
        // joined from high to normal, as in "a,b,c".
        if (!config.BidfloorEnabled || !tiers.AreUsable()) continue;
        kit.SetExtraParameter("disable_b2b_ad_unit_ids", fmt::format("{},{},{}", tiers.High, tiers.Mid, tiers.Normal));
    }
    if (HeaderBidder* bidder = Maybe<HeaderBidder>(); bidder && !ids.BidderAppId.empty()) {
        bidder->Initialize(ids.BidderAppId, {"1.0", "2.0", "3.0"});
    }
    kit.SetSdkKey(ids.SdkKey);
    kit.SetVerboseLogging(The<RemoteValues>().Get("fendral_ads_verbose_logging_enabled", false));
    // Runs beside the start of the SDK and does not delay it, since the attribution id may take a
    // while to arrive.
    if (core.IsOnline() && Maybe<OrrivantAttributionManager>()) SetUserIdOnceKnown(life).Forget();
    if (const auto segments = MatchSegments(ToText(core.GetOpenResponse().SegmentConfig)); !segments.empty()) {
        kit.SetSegmentCollection(segments);
        LogAds(MediationTag, "Successfully set segment collection");
    }
    FollowConsent();

    // The handlers are connected before InitializeSdk, because a signal raised during that call
    // would otherwise be lost.
    kit.SdkInitialized.Connect(life, [this] { OnMediationInitialized(); });
    for (const AdFormat format : {AdFormat::Interstitial, AdFormat::Rewarded, AdFormat::Banner}) {
        kit.On(format).RevenuePaid.Connect(life, [this, format](const AdInfo& ad) {
            const bool isBanner = format == AdFormat::Banner;
            // The impression is described right away, while TrackImpression logs it a frame later.
            // Banners need only the ad itself; the other formats are described by shows.
            TrackImpression(life, isBanner ? PaidImpression{format, ad} : shows.DescribeImpression(format, ad))
                .Forget();
        });
    }
    kit.InitializeSdk();
}

// The player may have answered before the manager existed.
void TBAdvertisementManager::FollowConsent() {
    OrrivantComplianceManager* const compliance = Maybe<OrrivantComplianceManager>();
    if (!compliance) return;
    const auto follow = [this](std::optional<bool> earlier, Signal<bool>& changed, std::function<void(bool)> apply) {
        // Has to come before the connection, which moves apply away and would leave nothing to
        // call. An answer given earlier is applied once, and later changes go through the signal.
        if (earlier) apply(*earlier);
        changed.Connect(life, std::move(apply));
    };
    follow(compliance->CcpaAnswer(), compliance->OnCCPAStateChangeEvent,
           [this](bool accepted) { kit.SetDoNotSell(!accepted); });
    follow(compliance->GdprAdAnswer(), compliance->OnGDPRStateChangeEvent,
           [this](bool accepted) { kit.SetHasUserConsent(accepted); });
}

Task<> TBAdvertisementManager::SetUserIdOnceKnown(Scope&) {
    // Waits without a time limit. The two ids are then joined by a bar, so "u1" and "a2" become
    // "u1|a2".
    co_await Until([this] { return !core.AttributionId().empty(); });
    kit.SetUserId(fmt::format("{}|{}", core.UserId(), core.AttributionId()));
}

void TBAdvertisementManager::OnMediationInitialized() {
    // A second signal from the kit is ignored, as it would register the units and start the loads
    // again.
    if (std::exchange(isMediationInitialized, true)) return;
    // The units are registered and the banner is told of the start before LoadAfterInitialization
    // requests anything.
    interstitials.Units().Register();
    videos.Units().Register();
    replacement.NoteRewardedPresence();
    banner.MediationStarted();
    LoadAfterInitialization(life).Forget();
    SendSdkInitEvents(life).Forget();
    if (The<RemoteValues>().Get("mediation_debugger_enabled", false)) kit.ShowMediationDebugger();
}

Task<> TBAdvertisementManager::LoadAfterInitialization(Scope&) {
    // Both rules learn of the ad-free period before the first request goes out.
    interstitialRules.Initialize(core.CheckAdFreePeriod());
    bannerRules.Initialize(core.CheckAdFreePeriod());
    co_await Seconds(1, Time::Real);
    if (initConfig.LoadInterstitial) interstitials.Units().RequestFirst();
    // Spreads the first requests: interstitials after one second, videos and the banner after two.
    // The second wait takes place even if no interstitial was wanted.
    co_await Seconds(1, Time::Real);
    if (initConfig.LoadRewarded) videos.Units().RequestFirst();
    if (initConfig.LoadBanner) banner.LoadBanner(false);
}

Task<> TBAdvertisementManager::SendSdkInitEvents(Scope&) {
    if (OrrivantAttributionManager* attribution = Maybe<OrrivantAttributionManager>()) {
        const float timeOut = The<RemoteValues>().Get("attribution_adid_timeout", 1.0f);
        const double end = The<Clock>().UnscaledTime() + timeOut;
        const auto id = std::make_shared<std::string>();  // the answer may come after the wait
        attribution->GetAdid([id](const std::string& answer) { *id = answer; });
        // Gives up after timeOut seconds of real time, 1 by default. A timeout is only logged, and
        // the event and signal below go out regardless, so listeners are not left waiting for an
        // id. Without an attribution manager there is no wait at all.
        co_await Until([&] { return !id->empty() || The<Clock>().UnscaledTime() >= end; });
        if (id->empty()) {
            OrrivantLog::LogError("ATTRIBUTION", fmt::format("ADID fetch timed out after {} seconds", timeOut));
        }
    }
    Orrivant::Event("OnSdkInitializedEvent", -1);
    OnTemblaAdsSdkInitializedEvent.Raise();
}

Task<> TBAdvertisementManager::TrackImpression(Scope&, PaidImpression impression) {
    // The impression is taken by value, so it is still valid after this frame has passed.
    co_await NextFrame();
    LogAdRevenue(impression, revenueForwarding);
}

// A player can tap a video button this early, so it is no error.
bool TBAdvertisementManager::CheckMediationReady() const {
    if (!isMediationInitialized) {
        logger.Warn(
            "TBAdvertisementManager is not initialized properly! Please make sure that you registered "
            "OnSdkInitializedEvent event");
    }
    return isMediationInitialized;
}

void TBAdvertisementManager::ShowRewardedVideo(RewardedAdCategory category, RewardedAdSource source, std::string item) {
    // The caller gets its result through the callback here too, so code that waits for an answer
    // is not left hanging.
    if (!CheckMediationReady()) return RewardedAdResultCallback.Raise(TBRewardedAdResult::Failed);
    shows.ShowRewardedVideo(category, source, std::move(item));
}

bool TBAdvertisementManager::HasLoaded(AdFormat format) const {
    // Any format other than Rewarded is answered from the interstitials, so this is not the way to
    // ask about a banner.
    return (format == AdFormat::Rewarded ? videos : interstitials).Units().CheckReady().IsReady;
}

float TBAdvertisementManager::GetBannerHeight() const {
    // The kit gives the height in density-independent units, which are converted to pixels. -1
    // stands for not known yet, and CheckMediationReady logs a warning in that case.
    return CheckMediationReady() ? MakeTemblaAdsAndroidOnDesk()->ConvertDpToPixel(kit.GetAdaptiveBannerHeight(-1)) : -1;
}
