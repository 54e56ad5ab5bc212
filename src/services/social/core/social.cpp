/*
 * Registers the player with the social server, falls back on the profile in the store when that
 * fails, and looks up other players. The player's own profile is read from the store once, then
 * held in memory; SetPlayer changes both copies together and is reached only with a record that
 * has a SocialId. Answers arrive later through Call, bound to Life, so none is handled after the
 * layer has ended.
 */
#include "services/social/core/social.h"

#include "services/publisher/orrivant_log.h"
#include "services/social/core/rest.h"

namespace social {

constexpr std::string_view Tag = "Social";
constexpr std::string_view PlayerDataStoreKey = "SocialDataStorePlayerDataStoreKey";

void Social::Init(SocialConfig socialConfig) {
    config = socialConfig;
    if (isInitialized) {
        const std::string error = "Multiple init requested";
        Notify(OnInitializeFailedCallback, error);
        return OrrivantLog::LogError(Tag, error);
    }
    Call<Player>(Life, SocialConst::PlayerEp, PlayerRequest{}, [this](Result<Player> result) {
        // A refusal and an unreadable body both end here. An empty body counts as completed, so
        // the record is checked separately.
        if (!result.IsCompleted) return FallBackOnStoredPlayer(result.Message);
        if (!result.Data || result.Data->SocialId.empty()) return FallBackOnStoredPlayer(MissingRecord);
        SetPlayer(std::move(*result.Data));
        Started();
        isInitialized = true;
    });
}

void Social::FallBackOnStoredPlayer(const std::string& error) {
    OrrivantLog::LogError(Tag, error);
    isInitialized = false;
    // With a stored SocialId the layer starts offline. IsInitialized stays false, so a later Init
    // may ask the server again.
    if (!GetPlayer().SocialId.empty()) return Started();
    Notify(OnInitializeFailedCallback, error);
    OrrivantLog::LogError(Tag, error);
}

void Social::Started() {
    if (ConnectChat) ConnectChat();
    Notify(OnInitializeCallback);
}

Player Social::GetPlayer() {
    // An absent or unreadable record becomes an empty Player, which is kept, so the store is not
    // read again.
    if (!player) player = Load<Player>(PlayerDataStoreKey).value_or(Player{});
    return *player;
}

void Social::SetPlayer(Player newPlayer) {
    player = std::move(newPlayer);
    SaveStored(PlayerDataStoreKey, WriteJson(*player));
}

void Social::UpdatePlayer(const Player& newPlayer, Callback<> onSuccess, OnError onFailed, OnError onError) {
    const PlayerUpdateRequest request{.PlayerName = newPlayer.PlayerName,
                                      .ProfilePicture = newPlayer.ProfilePicture,
                                      .Content = newPlayer.Content,
                                      .Status = newPlayer.Status,
                                      .Badge = newPlayer.Badge,
                                      .Level = newPlayer.Level};
    Call<Player>(Life, SocialConst::PlayerUp, request, [=, this](Result<Player> result) {
        if (!result.Succeeded()) return Notify(result.IsRefused ? onFailed : onError, result.Message);
        // Without a record the server has taken the update, but the stored profile must not be lost.
        if (std::optional<Player> saved = DataOf(result); saved && !saved->SocialId.empty())
            SetPlayer(std::move(*saved));
        // Also reached after a 201 or an empty body; GetPlayer then still returns the former
        // profile.
        Notify(onSuccess);
    });
}

void Social::GetPlayer(const std::string& socialId, Callback<std::shared_ptr<Player>> response, OnError onFailed,
                       OnError onError, bool forceRefresh) {
    // A cached null is a hit too, so an unknown player is not requested again without
    // `forceRefresh`.
    if (const auto cached = cachedPlayers.find(socialId); cached != cachedPlayers.end() && !forceRefresh) {
        return Notify(response, cached->second);
    }
    // Copies the id and the callbacks, because the caller's references may be gone when the answer
    // comes.
    const auto done = [=, this](Result<Player> result) {
        if (result.IsRefused) return Notify(onFailed, result.Message);
        if (!result.IsCompleted) {
            OrrivantLog::LogError(Tag, result.Message);
            return Notify(onError, result.Message);
        }
        const std::shared_ptr<Player> found = result.Data ? std::make_shared<Player>(std::move(*result.Data)) : nullptr;
        // Failures have returned above, so they leave an earlier entry in place.
        cachedPlayers[socialId] = found;
        Notify(response, found);
    };
    Call<Player>(Life, SocialConst::GetPlayerWithSocialIDEp, PlayerRequest{}, done, socialId);
}

}  // namespace social
