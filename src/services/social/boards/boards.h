// Leaderboards, the honour wall and the inbox.
#pragma once

#include <optional>

#include "services/social/boards/board_records.h"
#include "services/social/boards/caching_system.h"

namespace social {

// One board of the server. The player's own entry changes at once, before the server has answered, and is merged into
// the cached board. Destroying the object cancels its requests.
class Leaderboard {
public:
    using Container = std::shared_ptr<LeaderboardContainer>;

    explicit Leaderboard(int leaderboardId);

    // Fetches the player's entry and then the board. After a success, another call only logs an error.
    void Init(Callback<> onResponse, OnError onError);
    bool IsInitialized() const { return isInitialized; }

    void SetScore(int score, Callback<BoardPlayer> onResponse, OnError onError);  // refused if the board has a schedule
    void AddScore(int scoreToAdd, Callback<BoardPlayer> onResponse, OnError onError);
    void GetLeaderboard(Callback<Container> onResponse, OnError onError);
    void GetRecords(LeaderboardType type, Callback<std::vector<BoardPlayer>> onResponse, OnError onError);
    void GetEventGroup(Callback<std::vector<LeaderboardResponse>> onResponse, OnError onError);  // never cached

    std::int64_t GetNextUnixSeconds() const { return nextUnixSeconds; }
    std::optional<BoardPlayer> GetBoardPlayer();
    void RenewPlayerData();  // takes the player's current profile into the entry

private:
    void InitLeaderboardCache(Callback<> onResponse, OnError onError);
    void RequestLeaderboardContainer(Callback<Container> onResponse, OnError onError);
    void SortLeaderboardContainer(LeaderboardContainer& container);

    const int leaderboardId;
    std::optional<BoardPlayer> boardPlayer;
    std::optional<GenericCachingSystem<LeaderboardContainer>> cache;
    bool isInitialized = false;
    std::int64_t nextUnixSeconds = 0;
    Scope life;
};

namespace HonorWall {
// There is no list if the server answered with the status 201 or an empty body.
void GetHonors(Callback<std::optional<HonorWallResponse>> onSuccess, OnError onError);
void GrantHonor(int honorId, Callback<> onSuccess, OnError onError);
}  // namespace HonorWall

// Both fail with an InboxOperationException.
namespace InboxService {
Task<std::vector<InboxItem>> GetInboxAsync();
Task<bool> MarkAsReadAsync(int inboxItemId);
}  // namespace InboxService

// The same, but a failure gives an empty list or false.
namespace InboxManager {
Task<std::vector<InboxItem>> GetInbox();
Task<bool> MarkAsRead(int inboxItemId);
}  // namespace InboxManager

}  // namespace social
