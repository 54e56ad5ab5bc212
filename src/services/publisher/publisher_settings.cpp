#include "services/publisher/publisher_settings.h"

#include <algorithm>

#include "base/core/log.h"
#include "base/files/files.h"
#include "base/records/json.h"

static const Logger logger{"Publisher"};

namespace {

struct MemberRow {
    const char* Name;
    std::string PublisherSettings::* Value;
    bool IsHost = false, IsRequired = false;
};

constexpr MemberRow MemberRows[] = {
    {.Name = "ApiHost", .Value = &PublisherSettings::ApiHost, .IsHost = true, .IsRequired = true},
    {.Name = "LiveOpsHost", .Value = &PublisherSettings::LiveOpsHost, .IsHost = true},
    {.Name = "PushHost", .Value = &PublisherSettings::PushHost, .IsHost = true},
    {.Name = "CheckoutHost", .Value = &PublisherSettings::CheckoutHost, .IsHost = true},
    {.Name = "ApiHostDev", .Value = &PublisherSettings::ApiHostDev, .IsHost = true},
    {.Name = "CheckoutHostDev", .Value = &PublisherSettings::CheckoutHostDev, .IsHost = true},
    {.Name = "GameId", .Value = &PublisherSettings::GameId, .IsRequired = true},
    {.Name = "GameSecret", .Value = &PublisherSettings::GameSecret, .IsRequired = true},
    {.Name = "SocialClientToken", .Value = &PublisherSettings::SocialClientToken},
};

bool NormalizeHost(std::string& host) {
    if (host.find("://") == std::string::npos) host.insert(0, "https://");
    while (host.ends_with('/')) host.pop_back();
    return host.starts_with("https://") || host.starts_with("http://");
}

// Returns what is wrong with the member, or null.
const char* ReadMember(const MemberRow& row, const RawJson* json, std::string& value) {
    if (Problems ignored; json && !json->Text.empty() && !ReadJson(json->Text, value, ignored)) return "is no text";
    if (Trimmed(value).empty()) {
        value.clear();
        return row.IsRequired ? "is missing" : nullptr;
    }
    if (std::ranges::any_of(value, [](unsigned char letter) { return letter <= ' '; })) return "contains white space";
    if (row.IsHost && !NormalizeHost(value)) return "is no http or https address";
    return nullptr;
}

}  // namespace

std::optional<PublisherSettings> ReadPublisherSettings(const std::filesystem::path& file) {
    const std::optional<std::string> text = ReadFile(file);
    if (!text) return {};

    const auto report = [&](std::string_view problem) {
        logger.Error("{}: {}; playing offline", file.string(), problem);
        return std::nullopt;
    };

    // The reader's own messages quote the text, which holds the secret, so they are not logged.
    OrderedMap<std::string, RawJson> members;
    if (Problems ignored; !ReadJson(*text, members, ignored)) {
        if (members.empty()) return report("expected a JSON object with ApiHost, GameId and GameSecret");
        return report(fmt::format("the JSON is broken at or after {}", std::prev(members.end())->Key));
    }

    PublisherSettings settings;
    for (const MemberRow& row : MemberRows) {
        if (const char* problem = ReadMember(row, members.Find(row.Name), settings.*row.Value)) {
            return report(fmt::format("{} {}", row.Name, problem));
        }
    }
    return settings;
}
