/*
 * Reads the settings file as a whole or not at all: the first fault is logged and nothing is
 * returned. The text is parsed into raw members, then the rows of MemberRows are walked in order,
 * and ReadMember converts and checks the member of each row. A row ties a JSON name to its field
 * through a member pointer, so members without a row are ignored.
 */
#include "services/publisher/publisher_settings.h"

#include <algorithm>

#include "base/core/log.h"
#include "base/files/files.h"
#include "base/records/json.h"

static const Logger logger{"Publisher"};

namespace {

// The flags choose the checks in ReadMember. A row with no flag may be empty, but its text must
// still be free of white space.
struct MemberRow {
    const char* Name;
    std::string PublisherSettings::* Value;
    bool IsHost = false, IsSocketHost = false, IsPath = false, IsRequired = false;
};

// A new setting needs a row here, or its field stays empty whatever the file says. The order
// decides which of several faults is reported.
constexpr MemberRow MemberRows[] = {
    {.Name = "ApiHost", .Value = &PublisherSettings::ApiHost, .IsHost = true, .IsRequired = true},
    {.Name = "LiveOpsHost", .Value = &PublisherSettings::LiveOpsHost, .IsHost = true},
    {.Name = "PushHost", .Value = &PublisherSettings::PushHost, .IsHost = true},
    {.Name = "CheckoutHost", .Value = &PublisherSettings::CheckoutHost, .IsHost = true},
    {.Name = "ApiHostDev", .Value = &PublisherSettings::ApiHostDev, .IsHost = true},
    {.Name = "CheckoutHostDev", .Value = &PublisherSettings::CheckoutHostDev, .IsHost = true},
    {.Name = "SocialHost", .Value = &PublisherSettings::SocialHost, .IsHost = true},
    {.Name = "ReportHost", .Value = &PublisherSettings::ReportHost, .IsHost = true},
    {.Name = "ChatHost", .Value = &PublisherSettings::ChatHost, .IsSocketHost = true},
    {.Name = "SocialHostDev", .Value = &PublisherSettings::SocialHostDev, .IsHost = true},
    {.Name = "ReportHostDev", .Value = &PublisherSettings::ReportHostDev, .IsHost = true},
    {.Name = "ChatHostDev", .Value = &PublisherSettings::ChatHostDev, .IsSocketHost = true},
    {.Name = "LiveOpsHostDev", .Value = &PublisherSettings::LiveOpsHostDev, .IsHost = true},
    {.Name = "TrustedCertificate", .Value = &PublisherSettings::TrustedCertificate, .IsPath = true},
    {.Name = "GameId", .Value = &PublisherSettings::GameId, .IsRequired = true},
    {.Name = "GameSecret", .Value = &PublisherSettings::GameSecret, .IsRequired = true},
    {.Name = "SocialClientToken", .Value = &PublisherSettings::SocialClientToken},
};

// `scheme` is the one without TLS, "http" or "ws". A host without a scheme gets the secure one.
bool NormalizeHost(std::string& host, const std::string& scheme) {
    if (host.find("://") == std::string::npos) host.insert(0, scheme + "s://");
    while (host.ends_with('/')) host.pop_back();
    return host.starts_with(scheme + "s://") || host.starts_with(scheme + "://");
}

// Returns what is wrong with the member, or null.
const char* ReadMember(const MemberRow& row, const RawJson* json, std::string& value) {
    // An absent member skips the parse and leaves the value empty, for the next test to judge.
    if (Problems ignored; json && !json->Text.empty() && !ReadJson(json->Text, value, ignored)) return "is no text";
    // A value of blanks counts as absent. It is cleared, so that later code needs to test only for
    // an empty string.
    if (Trimmed(value).empty()) {
        value.clear();
        return row.IsRequired ? "is missing" : nullptr;
    }
    if (row.IsPath) return nullptr;
    // Control characters are refused as well. The unsigned type matters: as signed chars, the
    // bytes of non-ASCII letters could be negative and would pass for white space.
    if (std::ranges::any_of(value, [](unsigned char letter) { return letter <= ' '; })) return "contains white space";
    if (row.IsHost && !NormalizeHost(value, "http")) return "is no http or https address";
    if (row.IsSocketHost && !NormalizeHost(value, "ws")) return "is no ws or wss address";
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
        // The last member stored before the parse failed shows where to look, without quoting any
        // value.
        if (members.empty()) return report("expected a JSON object with ApiHost, GameId and GameSecret");
        return report(fmt::format("the JSON is broken at or after {}", std::prev(members.end())->Key));
    }

    PublisherSettings settings;
    for (const MemberRow& row : MemberRows) {
        // The field is passed by reference and filled in place. After a fault the half-filled
        // struct is dropped.
        if (const char* problem = ReadMember(row, members.Find(row.Name), settings.*row.Value)) {
            return report(fmt::format("{} {}", row.Name, problem));
        }
    }
    if (!settings.TrustedCertificate.empty()) {
        // A relative path starts at the folder of the settings file, not at the working directory.
        // Without the test above, an empty path would become that folder.
        settings.TrustedCertificate = file.parent_path() / settings.TrustedCertificate;  // an absolute path stays
    }
    return settings;
}
