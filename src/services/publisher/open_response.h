// The server's answer to the handshake. What it leaves out or sends as null keeps the default written here.
#pragma once

#include <cstdint>
#include <optional>
#include <string>
#include <vector>

#include "base/records/raw_json.h"
#include "services/publisher/ad_config.h"
#include "services/publisher/base_data.h"

// What the questions to the player have in common. OpenResponses::StoredAsks reads Required, and
// CloseStoredQuestion clears it once the answer is queued, so a derived type must keep this member
// for its question to be closed. A question that the server leaves out counts as not required.
struct ComplianceBaseResponse {
    bool Required = false;
    std::string Title, Content, PrivacyPolicyText, PrivacyPolicyUrl, TermsOfServiceText, TermsOfServiceUrl;
};
// One list of keys serves both directions, because the same records are read from the server's
// answer and written to the stored file. The function only pairs keys with members; f decides what
// happens to each pair.
template <class F>
void Fields(F& f, ComplianceBaseResponse& r) {
    f("required", r.Required);
    f("title", r.Title);
    f("content", r.Content);
    f("privacy_policy_text", r.PrivacyPolicyText);
    f("privacy_policy_url", r.PrivacyPolicyUrl);
    f("terms_of_service_text", r.TermsOfServiceText);
    f("terms_of_service_url", r.TermsOfServiceUrl);
}

struct ComplianceTosResponse : ComplianceBaseResponse {
    std::string ConsentTextActionButton;
};
template <class F>
void Fields(F& f, ComplianceTosResponse& r) {
    // The cast selects the overload for the base. Without it the call would match this same
    // function again and never end. The base's keys land in the same JSON object as the button's,
    // not in a nested one.
    Fields(f, static_cast<ComplianceBaseResponse&>(r));
    f("consent_text_action_button", r.ConsentTextActionButton);
}

struct ComplianceCcpaResponse : ComplianceBaseResponse {
    std::string AgreeTextActionButton, DeclineTextActionButton, BackToGameTextActionButton;
};
template <class F>
void Fields(F& f, ComplianceCcpaResponse& r) {
    // As with the terms, the shared keys are handled first, through the cast to the base, and stay
    // on the same level as the three button texts.
    Fields(f, static_cast<ComplianceBaseResponse&>(r));
    f("agree_text_action_button", r.AgreeTextActionButton);
    f("decline_text_action_button", r.DeclineTextActionButton);
    f("back_to_game_text_action_button", r.BackToGameTextActionButton);
}

struct ComplianceBlockedResponse {
    bool IsBlocked = false;
    std::string Title, Content, WarningText, ButtonText;
};
template <class F>
void Fields(F& f, ComplianceBlockedResponse& r) {
    f("is_blocked", r.IsBlocked);
    f("title", r.Title);
    f("content", r.Content);
    f("warning_text", r.WarningText);
    f("button_text", r.ButtonText);
}

// Four of these are questions, and OpenResponses::StoredQuestion pairs each with the endpoint that
// takes its answer: Tos with TosAccept, Ccpa with CcpaStatus, GdprAdConsent with GdprStatus and
// Vppa with VppaAccept. Blocked has no Required flag and no endpoint there. A new question needs a
// case in that switch, or its stored copy stays open after the answer.
struct Compliance {
    ComplianceTosResponse Tos;
    ComplianceCcpaResponse Ccpa, GdprAdConsent;
    ComplianceBlockedResponse Blocked;
    ComplianceTosResponse Vppa;
};
template <class F>
void Fields(F& f, Compliance& r) {
    f("tos", r.Tos);
    f("ccpa", r.Ccpa);
    f("gdpr_ad_consent", r.GdprAdConsent);
    f("blocked", r.Blocked);
    f("vppa", r.Vppa);
}

// These defaults are what the core works with until an open response is in force, and for the
// whole run if there is neither an answer nor a stored one.
struct InternalConfig {
    bool MonitoringEnabled = true;
    bool CrashLogEnabled = false, LowMemoryLoggingEnabled = false, IdfaConsentEnabled = false;
    int IdfaConsentType = 3;
    int IdfaConsentDelay = 0, IdfaConsentPosition = 0;
    std::string ConsentTextBody =
        "To play \"{{name}}\" you must agree to the {{terms}} and {{privacy}} from the developer of this app.";
    std::string ConsentTextActionBody = "Press \"{{button}}\" to start playing!";
    std::string ConsentTextActionButton = "Agree to Terms";
    std::string TermsOfServiceText = "Terms and Conditions";
    std::string TermsOfServiceUrl = "https://orrivant.example/terms";
    std::string PrivacyPolicyText = "Privacy Policy";
    std::string PrivacyPolicyUrl = "https://orrivant.example/privacy";
    std::string MinAppVersion;
    // GainFocus compares with a strict "greater than": 300 seconds away still belong to the old
    // real session, 301 start a new one.
    float FocusInterval = 300;        // seconds away after which a new real session starts
    bool RequestLogicEnabled = true;  // failed records are retried in batches
    // While ReachabilityCheckEnabled is false, OrrivantCore::WaitForConnection returns at once, so
    // neither the start nor a queued post waits for the network.
    bool ReachabilityCheckEnabled = false, MemoryUsageEnabled = false;
    // Decides only whether StartUp waits for the storage request. The request itself is made
    // either way.
    bool StorageRemoteEnabled = true;
    bool SupportEnabled = false, AdsDisabled = false;
    bool CheckInternetConnection = true, DynamicEventsEnabled = true;
};
template <class F>
void Fields(F& f, InternalConfig& r) {
    f("monitoring_enabled", r.MonitoringEnabled);
    f("crash_log_enabled", r.CrashLogEnabled);
    f("low_memory_logging_enabled", r.LowMemoryLoggingEnabled);
    f("idfa_consent_enabled", r.IdfaConsentEnabled);
    f("idfa_consent_type", r.IdfaConsentType);
    f("idfa_consent_delay", r.IdfaConsentDelay);
    f("idfa_consent_position", r.IdfaConsentPosition);
    f("consent_text_body", r.ConsentTextBody);
    f("consent_text_action_body", r.ConsentTextActionBody);
    f("consent_text_action_button", r.ConsentTextActionButton);
    f("terms_of_service_text", r.TermsOfServiceText);
    f("terms_of_service_url", r.TermsOfServiceUrl);
    f("privacy_policy_text", r.PrivacyPolicyText);
    f("privacy_policy_url", r.PrivacyPolicyUrl);
    f("min_app_version", r.MinAppVersion);
    f("focus_interval", r.FocusInterval);
    f("request_logic_enabled", r.RequestLogicEnabled);
    f("reachability_check_enabled", r.ReachabilityCheckEnabled);
    f("memory_usage_enabled", r.MemoryUsageEnabled);
    f("storage_remote_enabled", r.StorageRemoteEnabled);
    f("support_enabled", r.SupportEnabled);
    f("ads_disabled", r.AdsDisabled);
    f("check_internet_connection", r.CheckInternetConnection);
    f("dynamic_events_enabled", r.DynamicEventsEnabled);
}

struct PlayerData {
    std::string AppId, PlayerId, QisJson;
};
template <class F>
void Fields(F& f, PlayerData& r) {
    f("app_id", r.AppId);
    f("player_id", r.PlayerId);
    f("qis_json", r.QisJson);
}

struct GdprOptionData {
    std::string Action, Data;
};
template <class F>
void Fields(F& f, GdprOptionData& r) {
    f("action", r.Action);
    f("data", r.Data);
}

struct AgeGateData {
    bool Required = false;
    std::string Data;
};
template <class F>
void Fields(F& f, AgeGateData& r) {
    f("required", r.Required);
    f("data", r.Data);
}

struct AgeGate {
    AgeGateData AgeInput, AgeFail;
};
template <class F>
void Fields(F& f, AgeGate& r) {
    f("age_input", r.AgeInput);
    f("age_fail", r.AgeFail);
}

// Read from the handshake's answer, from the answer to a request for a new user, and from the
// stored file. Every member has a default, so even an empty object would read without complaint;
// that is why the core also asks for a UserId before it believes an answer.
struct OpenResponse {
    static constexpr bool TakesParts = true;  // one wrong switch must not discard the terms and all remote values

    std::string UserId, CampaignName, SegmentName, PlayerId;
    ::PlayerData PlayerData;
    bool ConsentRequired = false, ConsentStatus = false;
    std::int64_t RemoteConfigVersion = 0;
    // JSON inside a JSON string. It is kept as text so that it can also be written unchanged to a
    // file of its own, which is read before any response is in force.
    std::string RemoteConfigJson;  // for RemoteValues::Init
    std::string GdprBodyText, GdprOption1, GdprOption2, GdprOption3;
    GdprOptionData GdprOption1Data, GdprOption2Data, GdprOption3Data;
    std::string UserCountry, Country;
    // Holds a value from the beginning, so a response without this key still gives AdEventV2 a
    // configuration to consult. If it were empty, ad callbacks would be dropped there whatever the
    // remote values say. The leading :: names the type, since the member has the same name.
    std::optional<::AdConfig> AdConfig = ::AdConfig{};
    ::InternalConfig InternalConfig;
    // FillBaseData copies these into every record that it fills, so the server gets back what it
    // sent here.
    std::vector<::MirrorData> MirrorData;
    ::Compliance Compliance;
    // The handshake sends the hash of the stored response, not of the one in force.
    std::string Hash;  // the server answers 204 while this still describes its response
    std::int64_t ServerTime = 0;
    ::AgeGate AgeGate;
    // The default is an empty object rather than an empty text, which would not be valid JSON.
    RawJson SegmentConfig = {"{}"};  // read by the ad manager
    bool AgeRangeBlocked = false;
};
// These keys are also the format of the stored file. If one is renamed, the value in a file
// already on the device is no longer found, and the member's default takes its place.
template <class F>
void Fields(F& f, OpenResponse& r) {
    f("user_id", r.UserId);
    f("campaign_name", r.CampaignName);
    f("segment_name", r.SegmentName);
    f("player_id", r.PlayerId);
    f("player_data", r.PlayerData);
    f("consent_required", r.ConsentRequired);
    f("consent_status", r.ConsentStatus);
    f("remote_config_version", r.RemoteConfigVersion);
    f("remote_config_json", r.RemoteConfigJson);
    f("gdpr_body_text", r.GdprBodyText);
    f("gdpr_option_1", r.GdprOption1);
    f("gdpr_option_2", r.GdprOption2);
    f("gdpr_option_3", r.GdprOption3);
    f("gdpr_option_1_data", r.GdprOption1Data);
    f("gdpr_option_2_data", r.GdprOption2Data);
    f("gdpr_option_3_data", r.GdprOption3Data);
    f("user_country", r.UserCountry);
    f("country", r.Country);
    f("ad_config", r.AdConfig);
    f("internal_config", r.InternalConfig);
    f("mirror_data", r.MirrorData);
    f("compliance", r.Compliance);
    f("hash", r.Hash);
    f("server_time", r.ServerTime);
    f("age_gate", r.AgeGate);
    f("segment_config", r.SegmentConfig);
    f("age_range_blocked", r.AgeRangeBlocked);
}
