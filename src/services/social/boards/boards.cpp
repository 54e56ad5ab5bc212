/*
 * Talks to the server about leaderboards, honours and the inbox, and turns its answers into
 * callbacks or tasks. A Leaderboard starts with Init, which fetches the player's entry and then
 * fills a cache with the global and local board; reads go through that cache, and each one merges
 * the player's current entry and sorts again. Score changes touch the local entry first and are
 * then sent. The honour wall and the inbox keep no state here. Inbox failures travel as
 * exceptions, the others through the error callback.
 */
#include "services/social/boards/boards.h"

#include <algorithm>

#include "app/config/remote_values.h"
#include "services/social/core/failure_policy.h"
#include "services/social/core/rest.h"
#include "services/social/core/social.h"

namespace social {
namespace {

constexpr std::string_view Tag = "Leaderboard";
constexpr const char* NoBoardPlayer = "Board player not initialized!";
constexpr const char* GetInboxError = "Error getting inbox: ";
constexpr const char* MarkAsReadError = "Error marking inbox item as read: ";

// The honour wall and the inbox send their requests in this scope. Each Leaderboard makes its own
// scope from it, so that its requests can end earlier.
Scope& Life() { return The<Social>().Life; }

// For calls turned down before a request is sent: the caller is told and the log gets the same
// text.
void Refuse(const OnError& onError, const std::string& error) {
    Notify(onError, error);
    OrrivantLog::LogError(Tag, error);
}

// For the requests whose answer must hold a record.
template <class T>
std::function<void(Result<T>)> NeedingRecord(Callback<T> onRecord, OnError onError) {
    // The callbacks are captured by copy, because the answer comes after the caller has returned.
    // A failed request gives its own message; a successful one without a record counts as a
    // failure too, with MissingRecord.
    return [=](Result<T> result) {
        if (!result.Succeeded()) return Notify(onError, result.Message);
        const std::optional<T> record = DataOf(std::move(result));
        if (!record) return Notify(onError, MissingRecord);
        onRecord(*record);
    };
}

LeaderboardPlayerRequest ScoreRequest(int leaderboardId, StatOp operation, int score) {
    // The inner braces fill the LeaderboardRequest base, the rest the members of the derived
    // request.
    return {{.LeaderboardId = leaderboardId}, score, operation};
}

// A player who is below the last entry, or not listed, is not merged into a list that has entries.
void UpdatePlayer(const BoardPlayer& target, std::vector<BoardPlayer>& list) {
    if (list.empty()) return list.push_back(target);
    // The last entry counts as the lowest, which relies on a list sorted from high to low. With 50
    // at the end, a player with 40 changes nothing, while one with 50 goes on to the search.
    if (target.Score < list.back().Score) return;
    const auto own = std::ranges::find(list, target.SocialId, &BoardPlayer::SocialId);
    if (own != list.end()) *own = target;
}

void CheckInboxOutcome(const Outcome& outcome, const std::string& logText, const char* message) {
    if (outcome.Succeeded()) return;
    // Logged before the throw, so the code and message are recorded even if a caller swallows the
    // exception.
    OrrivantLog::LogError("InboxService", logText + outcome.CodeAndMessage());
    throw InboxOperationException(message, outcome.CodeAndMessage());
}

Task<std::vector<InboxItem>> FetchInbox(Scope& scope) {
    const auto result = Read<InboxResponse>(co_await Post(scope, SocialConst::GetInboxEp, SocialBaseData{}));
    CheckInboxOutcome(result, GetInboxError, "Failed to retrieve inbox");
    // A successful answer without data counts as an empty inbox.
    co_return result.Data.value_or(InboxResponse{}).Items;
}

Task<bool> PostMarkAsRead(Scope& scope, int id) {
    CheckInboxOutcome(Read<RawJson>(co_await Post(scope, SocialConst::InboxReadEp, MarkAsReadRequest{.Id = id})),
                      MarkAsReadError, "Failed to mark inbox item as read");
    // The answer's content isn't used. False is never returned from here, since a failure has
    // thrown already.
    co_return true;
}

}  // namespace

// --- Leaderboards

Leaderboard::Leaderboard(int leaderboardId) : leaderboardId(leaderboardId), life("leaderboard", Life()) {}

// Works in two steps, and the order matters: merging a board dereferences the player's entry, so
// it must exist before the cache does. The object counts as initialised only after the second
// step, so a failed Init can be repeated.
void Leaderboard::Init(Callback<> onResponse, OnError onError) {
    if (isInitialized) return OrrivantLog::LogError(Tag, "Multiple init requested");
    const auto onEntry = [=, this](const BoardPlayer& entry) {
        boardPlayer = entry;
        InitLeaderboardCache(onResponse, onError);
    };
    Call(life, SocialConst::UserEp, LeaderboardRequest{.LeaderboardId = leaderboardId},
         NeedingRecord<BoardPlayer>(onEntry, onError));
}

void Leaderboard::InitLeaderboardCache(Callback<> onResponse, OnError onError) {
    // A repeated Init keeps the cache, because callers may be waiting for it.
    if (!cache) {
        // Bound to this object, so a Leaderboard must stay at its address. Data is kept for 30
        // seconds unless a remote value says otherwise.
        cache.emplace(std::bind_front(&Leaderboard::RequestLeaderboardContainer, this),
                      The<RemoteValues>().Get("social_lb_caching_interval_seconds", 30));
    }
    cache->GetData(
        [=, this](const Container& data) {
            OrrivantLog::Log(Tag, "Global Leaderboard cached");
            // Global can be dereferenced because RequestLeaderboardContainer lets no container
            // without it into the cache.
            nextUnixSeconds = data->Global->Next;
            // Set before the caller is notified, so that the callback can already use the board.
            isInitialized = true;
            Notify(onResponse);
        },
        [onError](const std::string& error) {
            OrrivantLog::LogError(Tag, error);
            OrrivantLog::LogError("LeaderboardCache", error);
            Notify(onError, error);
        });
}

// The cache's fetch function. It has to end in one of the two callbacks, because the cache starts
// no other fetch until then and its callers would keep waiting.
void Leaderboard::RequestLeaderboardContainer(Callback<Container> onResponse, OnError onError) {
    const auto onBoard = [=](const LeaderboardContainer& board) {
        if (!board.Global || !board.Local) return onError(MissingRecord);
        onResponse(std::make_shared<LeaderboardContainer>(board));
    };
    // The scope is declared after the cache in the class and so is destroyed before it. That keeps
    // a late answer from reaching a cache that is gone.
    Call(life, SocialConst::BoardEp, LeaderboardRequest{.LeaderboardId = leaderboardId},
         NeedingRecord<LeaderboardContainer>(onBoard, onError));
}

void Leaderboard::GetLeaderboard(Callback<Container> onResponse, OnError onError) {
    // The cache appears only after the player's entry has arrived, so this check also covers the
    // entry needed for sorting.
    if (!cache) return Refuse(onError, "Leaderboard caching system is not initialized.");
    const auto onData = [=, this](const Container& data) {
        nextUnixSeconds = data->Global->Next;
        // Done on every read, even of fresh data, because the player's score or profile may have
        // changed since the fetch. The cached object itself is changed, and callers who still hold
        // it see that.
        SortLeaderboardContainer(*data);
        Notify(onResponse, data);
    };
    cache->GetData(onData, std::move(onError));
}

void Leaderboard::GetRecords(LeaderboardType type, Callback<std::vector<BoardPlayer>> onResponse, OnError onError) {
    const auto onBoard = [=](const Container& board) {
        // Both boards are known to be present here. The caller gets a copy of the list, empty if
        // the server sent none.
        Notify(onResponse, (type == LeaderboardType::Global ? board->Global : board->Local)->GetRecords());
    };
    GetLeaderboard(onBoard, std::move(onError));
}

// Needs only the board's id, so it works without Init.
void Leaderboard::GetEventGroup(Callback<std::vector<LeaderboardResponse>> onResponse, OnError onError) {
    const auto onGroup = [=](const std::vector<LeaderboardResponse>& group) { Notify(onResponse, group); };
    Call(life, SocialConst::EventGroupEp, LeaderboardRequest{.LeaderboardId = leaderboardId},
         NeedingRecord<std::vector<LeaderboardResponse>>(onGroup, onError));
}

void Leaderboard::SortLeaderboardContainer(LeaderboardContainer& container) {
    RenewPlayerData();
    for (LeaderboardRecords* const board : {&*container.Global, &*container.Local}) {
        if (!board->Records) {
            OrrivantLog::LogError(Tag, "Update Player operation failed. Target list is null");
            continue;
        }
        // Merged before sorting, because the merge compares with the last entry of the old order.
        // If the player rises from 70 to 95 in 90, 80, 70, the entry is replaced and the sort
        // gives 95, 90, 80.
        UpdatePlayer(*boardPlayer, *board->Records);
        // Stable, so players with equal scores keep the order they had.
        std::ranges::stable_sort(*board->Records, std::greater(), &BoardPlayer::Score);
    }
}

void Leaderboard::SetScore(int score, Callback<BoardPlayer> onResponse, OnError onError) {
    if (!boardPlayer) return Refuse(onError, NoBoardPlayer);
    if (nextUnixSeconds != 0) return Refuse(onError, "Can not set score to scheduled tournament!");
    // Changed only after both refusals, so a refused call leaves the entry as it was. A failed
    // request doesn't restore the old score.
    boardPlayer->Score = score;
    const auto done = [=, this](Result<BoardPlayer> result) {
        if (!result.Succeeded()) return Notify(onError, result.Message);
        // Hands out a copy of the local entry. The server's record isn't read, so an answer
        // without one is still a success, unlike in AddScore.
        Notify(onResponse, BoardPlayer(*boardPlayer));
    };
    Call<BoardPlayer>(life, SocialConst::PlayerScoreEp, ScoreRequest(leaderboardId, StatOp::Set, score), done,
                      std::to_string(leaderboardId));
}

void Leaderboard::AddScore(int scoreToAdd, Callback<BoardPlayer> onResponse, OnError onError) {
    if (!boardPlayer) return Refuse(onError, NoBoardPlayer);
    boardPlayer->AddToScore(scoreToAdd);
    // The caller gets the local total. From then on the server's counts.
    const auto onEntry = [=, this](const BoardPlayer& entry) {
        // Copied before the server's score replaces it. If 100 became 105 here and the server
        // answers 130, the caller gets 105 and the entry then holds 130.
        const BoardPlayer local = *boardPlayer;
        boardPlayer->Score = entry.Score;
        Notify(onResponse, local);
    };
    // Sends the amount and not the local total, so the server adds it to its own count.
    Call(life, SocialConst::PlayerScoreEp, ScoreRequest(leaderboardId, StatOp::Incr, scoreToAdd),
         NeedingRecord<BoardPlayer>(onEntry, onError), std::to_string(leaderboardId));
}

std::optional<BoardPlayer> Leaderboard::GetBoardPlayer() {
    RenewPlayerData();
    // Before Init has succeeded this is empty, even if the player's entry has arrived already.
    return isInitialized ? boardPlayer : std::nullopt;
}

void Leaderboard::RenewPlayerData() {
    if (!isInitialized) return OrrivantLog::LogError(Tag, "Leaderboard not initialized!");
    // An initialised board has an entry, since Init stores it before it fetches the board.
    boardPlayer->FillBaseData(The<Social>().GetPlayer());
}

// --- The honour wall

void HonorWall::GetHonors(Callback<std::optional<HonorWallResponse>> onSuccess, OnError onError) {
    Call<HonorWallResponse>(Life(), SocialConst::HonorWallEp, SocialBaseData{}, [=](Result<HonorWallResponse> result) {
        if (!result.Succeeded()) return Notify(onError, result.Message);
        // An absent list is passed on as a success, which is why NeedingRecord isn't used here.
        Notify(onSuccess, DataOf(std::move(result)));
    });
}

void HonorWall::GrantHonor(int honorId, Callback<> onSuccess, OnError onError) {
    // Only success or failure counts; the body is left as raw JSON and ignored.
    Call<RawJson>(Life(), SocialConst::HonorWallGrantEp, HonorWallGrantRequest{.Id = honorId},
                  [=](Result<RawJson> result) {
                      if (!result.Succeeded()) return Notify(onError, result.Message);
                      Notify(onSuccess);
                  });
}

// --- The inbox

Task<std::vector<InboxItem>> InboxService::GetInboxAsync() { return FetchInbox(Life()); }
Task<bool> InboxService::MarkAsReadAsync(int inboxItemId) { return PostMarkAsRead(Life(), inboxItemId); }

// Builds on InboxService, whose exception is turned into an empty list, so callers can't tell a
// failure from an empty inbox by the result.
Task<std::vector<InboxItem>> InboxManager::GetInbox() {
    return Logged(Life(), InboxService::GetInboxAsync(), {"InboxManager", GetInboxError});
}

Task<bool> InboxManager::MarkAsRead(int inboxItemId) {
    return Logged(Life(), InboxService::MarkAsReadAsync(inboxItemId), {"InboxManager", MarkAsReadError});
}

}  // namespace social
