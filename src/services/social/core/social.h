// The entry of the social layer: it registers the player, keeps the profile on the device and looks up other players.
#pragma once

#include <map>
#include <memory>
#include <optional>

#include "services/social/core/errors.h"
#include "services/social/core/team_records.h"

namespace social {

enum class OrrivantEnvironment { Development, Production };

struct SocialConfig {
    OrrivantEnvironment Environment = OrrivantEnvironment::Production;
};

class Social {
public:
    // Call it once the publisher's core is ready. A player who was registered in an earlier run also succeeds offline.
    // The environment changes even if the call is refused as a second one.
    void Init(SocialConfig socialConfig);
    Callback<> OnInitializeCallback;
    OnError OnInitializeFailedCallback;

    // Connects the chat, which is built upon this class, when the layer starts. SocialLayer sets it.
    std::function<void()> ConnectChat;

    bool IsInitialized() const { return isInitialized; }  // the server has answered the registration
    const SocialConfig& Config() const { return config; }
    bool IsProductionEnvironment() const { return config.Environment == OrrivantEnvironment::Production; }

    // The stored profile, or an empty one. It changes only after the server has confirmed an update.
    Player GetPlayer();
    // `onFailed` gets the server's refusal, and `onError` every other failure.
    void UpdatePlayer(const Player& newPlayer, Callback<> onSuccess, OnError onFailed, OnError onError);

    // Another player's profile; null if the server has none. Answers are cached until `forceRefresh`.
    void GetPlayer(const std::string& socialId, Callback<std::shared_ptr<Player>> response, OnError onFailed,
                   OnError onError, bool forceRefresh = false);

    Scope Life{"social"};  // of the whole layer

private:
    void SetPlayer(Player newPlayer);
    void FallBackOnStoredPlayer(const std::string& error);
    void Started();

    SocialConfig config;
    bool isInitialized = false;
    std::optional<Player> player;  // read from the store when first needed
    std::map<std::string, std::shared_ptr<Player>> cachedPlayers;
};

}  // namespace social
