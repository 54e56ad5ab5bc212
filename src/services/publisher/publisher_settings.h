// Where the publisher's servers are and how the game identifies itself: publisher.json in the player's data folder.
#pragma once

#include <filesystem>
#include <optional>
#include <string>

struct PublisherSettings {
    // With a scheme and without a closing slash. Only ApiHost is required; an empty host turns its service off.
    std::string ApiHost, LiveOpsHost, PushHost, CheckoutHost;
    std::string ApiHostDev, CheckoutHostDev;  // the web store's development servers

    // The social layer. Where a development twin is empty, the host itself serves both environments.
    std::string SocialHost, ReportHost, ChatHost;
    std::string SocialHostDev, ReportHostDev, ChatHostDev, LiveOpsHostDev;
    std::string TrustedCertificate;  // the path of a PEM file that is trusted beside the system's certificates

    std::string GameId;
    std::string GameSecret;         // the key of the signatures; never log or print it
    std::string SocialClientToken;  // the optional secret of the social-login kit
};

// Nothing if the file is missing or damaged: the game is then an offline player. Damage is logged as one error.
std::optional<PublisherSettings> ReadPublisherSettings(const std::filesystem::path& file);
