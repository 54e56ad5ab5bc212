// The signed tokens of the chat and the report page, and that page itself.
#pragma once

#include <string>
#include <string_view>

namespace social {

namespace JwtHelper {
// A JSON Web Token, signed with HS256 and valid for 360 days. Never log it.
std::string GenerateJwtToken(const std::string& orrivantId, const std::string& gameId, std::string_view gameSecret,
                             const std::string& socialId = {});
}  // namespace JwtHelper

// Each opens the publisher's page for abuse reports and sends an event. An empty id only sends an event of its own.
// They return whether the page was opened, which does not mean that the player files a report.
namespace ReportManager {
bool ReportPlayer(std::string_view targetSocialId);
bool ReportTeam(std::string_view targetTeamId);
bool ReportMessage(std::string_view messageId, std::string_view channel);
}  // namespace ReportManager

}  // namespace social
