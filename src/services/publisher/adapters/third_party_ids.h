// The game's public ids at the outside kits. The one secret among them, SocialClientToken, is in publisher.json.
#pragma once

#include <string_view>

namespace OrrivantThirdPartyIds {

constexpr std::string_view AttributionAppKey = "trovara00001";
constexpr std::string_view SocialAppId = "100000000000001";
constexpr std::string_view SupportDomain = "support.orrivant.example", SupportAppId = "trovara-android";

}  // namespace OrrivantThirdPartyIds
