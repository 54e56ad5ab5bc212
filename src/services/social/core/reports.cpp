/*
 * Opens the publisher's page for abuse reports with a signed link. Each public function passes a
 * row of fixed texts and an id to Report, which checks the id, builds the link, opens it and sends
 * the event. The link carries a token from JwtHelper that identifies the reporting player, while
 * the query names what is reported.
 */
#include "services/social/core/reports.h"

#include "engine/device/device.h"
#include "engine/network/encoding.h"
#include "services/publisher/device_facts.h"
#include "services/publisher/orrivant.h"
#include "services/publisher/orrivant_core.h"
#include "services/social/core/endpoints.h"
#include "services/social/core/social.h"
#include "services/social/core/token_claims.h"

namespace social {
namespace {

// 360 days of 86400 seconds each.
constexpr std::int64_t TokenSeconds = 31104000;
constexpr std::string_view Tag = "ReportManager";

// What differs between the kinds of report. IdParameter ends with an equals sign because Report
// puts the escaped id right behind it.
struct ReportRow {
    std::string_view Type, IdParameter, MissingIdEvent, MissingIdError, OpenedEvent;
};
constexpr ReportRow PlayerReport{.Type = "player",
                                 .IdParameter = "target_social_id=",
                                 .MissingIdEvent = "player_report_null_id",
                                 .MissingIdError = "targetSocialId is null or empty",
                                 .OpenedEvent = "player_reported"};
constexpr ReportRow TeamReport{.Type = "team",
                               .IdParameter = "team_id=",
                               .MissingIdEvent = "team_report_null_id",
                               .MissingIdError = "targetTeamId is null or empty",
                               .OpenedEvent = "team_reported"};
constexpr ReportRow MessageReport{.Type = "message",
                                  .IdParameter = "message_id=",
                                  .MissingIdEvent = "message_report_null_id",
                                  .MissingIdError = "messageId is null or empty",
                                  .OpenedEvent = "message_reported"};

void SendEvent(std::string_view name) { Orrivant::Event(name, The<MonitoringUtils>().GetCurrentLevel().Level); }

// Empty without a host. The remote switch alone chooses the page, whatever the layer's environment.
std::string BuildReportUrl(std::string_view type, std::string_view extraQuery) {
    const OrrivantCore& core = The<OrrivantCore>();
    const PublisherSettings& settings = core.Settings();
    // With the switch on but no ReportHostDev, the link still goes to ReportHost.
    const bool usesTwin =
        The<RemoteValues>().Get("orrivant_report_dev_enabled", false) && !settings.ReportHostDev.empty();
    const std::string& host = usesTwin ? settings.ReportHostDev : settings.ReportHost;
    if (host.empty()) return {};
    // The SocialId is that of the player who reports, not the reported one.
    const std::string token = JwtHelper::GenerateJwtToken(core.UserId(), settings.GameId, settings.GameSecret,
                                                          The<Social>().GetPlayer().SocialId);
    // The extraQuery goes in as it is, so its values must be escaped already. Player 42 gives
    // "?target_social_id=42&type=player&token=" and then the token, which consists of Base64Url
    // parts joined by dots.
    return fmt::format("{}{}?{}&type={}&token={}", host, SocialConst::ReportPath, extraQuery, EscapeForm(type), token);
}

bool OpenReportUrl(const std::string& url) {
    const bool usesWebView = The<RemoteValues>().Get("orrivant_report_webview_enabled", false);
    return usesWebView ? The<OrrivantAndroid>().OpenUrlInWebView(url) : The<Device>().OpenLink(url);
}

// The moreQuery must start with an ampersand and be escaped, since it follows the id directly.
bool Report(const ReportRow& row, std::string_view id, std::string_view moreQuery = {}) {
    if (id.empty()) {
        SendEvent(row.MissingIdEvent);
        OrrivantLog::LogError(Tag, row.MissingIdError);
        return false;
    }
    const std::string url = BuildReportUrl(row.Type, fmt::format("{}{}{}", row.IdParameter, EscapeForm(id), moreQuery));
    if (url.empty() || !OpenReportUrl(url)) {
        OrrivantLog::LogError(Tag, "The report page cannot be opened.");
        return false;
    }
    // Sent only after the page was opened, so a failed attempt leaves just the log entry.
    SendEvent(row.OpenedEvent);
    return true;
}

}  // namespace

std::string JwtHelper::GenerateJwtToken(const std::string& orrivantId, const std::string& gameId,
                                        std::string_view gameSecret, const std::string& socialId) {
    // Timestamp counts milliseconds, but token times are in seconds: 1700000000000 becomes
    // 1700000000, and the token expires at 1731104000.
    const std::int64_t now = Timestamp() / 1000;
    const TokenClaims claims{
        .UserId = orrivantId, .GameId = gameId, .IssuedAt = now, .ExpiresAt = now + TokenSeconds, .SocialId = socialId};
    const std::string content = Base64Url(R"({"alg":"HS256","typ":"JWT"})") + "." + Base64Url(WriteJson(claims));
    // The signature covers the exact encoded text of header and claims, so content must not change
    // after this. The algorithm named in the header has to match the HMAC used here.
    return content + "." + Base64Url(HmacSha256(gameSecret, content));
}

bool ReportManager::ReportPlayer(std::string_view targetSocialId) { return Report(PlayerReport, targetSocialId); }
bool ReportManager::ReportTeam(std::string_view targetTeamId) { return Report(TeamReport, targetTeamId); }

bool ReportManager::ReportMessage(std::string_view messageId, std::string_view channel) {
    // The channel is escaped here because Report escapes only the id.
    return Report(MessageReport, messageId, "&channel=" + EscapeForm(channel));
}

}  // namespace social
