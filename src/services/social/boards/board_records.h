// Leaderboards, the honour wall and the inbox on the wire.
#pragma once

#include <algorithm>
#include <climits>
#include <cstdint>
#include <optional>
#include <string>
#include <vector>

#include "services/social/core/team_records.h"

namespace social {

// --- Leaderboards

struct TeamInfo {
    std::string TeamId, TeamName;
};
// The visitor f gets each name used on the wire with a reference to its member, so it can fill the
// record as well as read it. The other Fields functions here follow the same pattern.
template <class F>
void Fields(F& f, TeamInfo& r) {
    f("team_id", r.TeamId);
    f("team_name", r.TeamName);
}

// An entry of a leaderboard or of a tournament's board.
struct BoardPlayer {
    std::string PlayerName, Country, SocialId, ProfilePicture;
    int Status = 0, Badge = 0, Score = 0, ServerId = 0;
    // The type needs its namespace here, because the member of the same name hides it inside the
    // struct.
    std::optional<social::TeamInfo> TeamInfo;

    // A player without a team gives a record with empty strings, so callers need no check.
    social::TeamInfo GetTeamInfo() const { return TeamInfo.value_or(social::TeamInfo{}); }

    // The sum stays within the range of the score, whatever a server has sent.
    void AddToScore(int amount) {
        // Added in 64 bits, since an int overflow would be undefined. A score of 2147483647 plus 1
        // stays 2147483647.
        Score = static_cast<int>(std::clamp<std::int64_t>(std::int64_t{Score} + amount, INT_MIN, INT_MAX));
    }

    // Takes the player's profile, and keeps the score and the team.
    void FillBaseData(const Player& player) {
        PlayerName = player.PlayerName;
        Country = player.Country;
        // The merge into a board finds the player's entry by this id, so it has to be taken along
        // with the visible profile.
        SocialId = player.SocialId;
        ProfilePicture = player.ProfilePicture;
        Status = player.Status;
        Badge = player.Badge;
        ServerId = player.ServerId;
    }
};
template <class F>
void Fields(F& f, BoardPlayer& r) {
    f("player_name", r.PlayerName);
    f("country", r.Country);
    f("social_id", r.SocialId);
    f("profile_picture", r.ProfilePicture);
    f("status", r.Status);
    f("badge", r.Badge);
    f("score", r.Score);
    f("server_id", r.ServerId);
    f("team_info", r.TeamInfo);
}

struct LeaderboardRecords {
    std::int64_t Next = 0;  // the next reset in Unix seconds; 0 without a schedule
    // A missing list differs from an empty one: when a board is merged, an empty list takes the
    // player's entry, while a missing one is logged and skipped.
    std::optional<std::vector<BoardPlayer>> Records;

    // Returns a copy, so changing it leaves the cached board alone. A missing list becomes an
    // empty one.
    std::vector<BoardPlayer> GetRecords() const { return Records.value_or(std::vector<BoardPlayer>{}); }
};
template <class F>
void Fields(F& f, LeaderboardRecords& r) {
    f("next", r.Next);
    f("records", r.Records);
}

struct LeaderboardContainer {
    std::string Country;
    // Either board may be absent in an answer. Leaderboard rejects such a container before it
    // reaches the cache, and its later steps dereference both without a check.
    std::optional<LeaderboardRecords> Global, Local;
};
template <class F>
void Fields(F& f, LeaderboardContainer& r) {
    f("country", r.Country);
    f("global", r.Global);
    f("local", r.Local);
}

enum class LeaderboardType { Global, Local };

// A player of the event group in which a board has placed the own player.
struct LeaderboardResponse {
    int Score = 0, Status = 0;
    // The team comes as two flat fields here, not as a nested record as in BoardPlayer.
    std::string SocialId, PlayerName, ProfilePicture, TeamId, TeamName;
};
template <class F>
void Fields(F& f, LeaderboardResponse& r) {
    f("score", r.Score);
    f("status", r.Status);
    f("social_id", r.SocialId);
    f("player_name", r.PlayerName);
    f("profile_picture", r.ProfilePicture);
    f("team_id", r.TeamId);
    f("team_name", r.TeamName);
}

struct LeaderboardRequest : SocialBaseData {
    int LeaderboardId = 0;
};
template <class F>
void Fields(F& f, LeaderboardRequest& r) {
    // The cast selects the overload of the base, which adds the common fields to the same object.
    // Without it the function would call itself without end.
    Fields(f, static_cast<SocialBaseData&>(r));
    f("leaderboard_id", r.LeaderboardId);
}

struct LeaderboardPlayerRequest : LeaderboardRequest {
    // With StatOp::Set this is the new score, with StatOp::Incr the amount to add.
    int Score = 0;
    StatOp Operation{};
};
template <class F>
void Fields(F& f, LeaderboardPlayerRequest& r) {
    // Brings in the common fields and the board's id through two levels of bases.
    Fields(f, static_cast<LeaderboardRequest&>(r));
    f("score", r.Score);
    f("operation", r.Operation);
}

// --- The honour wall

struct Honor {
    int Id = 0;
    std::string Name, Description, SocialId, PlayerName;
    std::int64_t UnlockedAt = 0;
};
template <class F>
void Fields(F& f, Honor& r) {
    f("id", r.Id);
    f("name", r.Name);
    f("description", r.Description);
    f("social_id", r.SocialId);
    f("player_name", r.PlayerName);
    f("unlocked_at", r.UnlockedAt);
}

using HonorWallResponse = std::vector<Honor>;

struct HonorWallGrantRequest : SocialBaseData {
    int Id = 0;
};
template <class F>
void Fields(F& f, HonorWallGrantRequest& r) {
    Fields(f, static_cast<SocialBaseData&>(r));
    f("id", r.Id);
}

// --- The inbox

struct InboxItem {
    int Id = 0;
    std::string OwnerSocialId, SenderSocialId;
    // Optional, so a reader must be ready for an item that has only the sender's id.
    std::optional<PlayerInfo> SenderPlayerInfo;
    std::string Metadata, CreatedAt;
};
template <class F>
void Fields(F& f, InboxItem& r) {
    f("id", r.Id);
    f("owner_social_id", r.OwnerSocialId);
    f("sender_social_id", r.SenderSocialId);
    f("sender_player_info", r.SenderPlayerInfo);
    f("metadata", r.Metadata);
    f("created_at", r.CreatedAt);
}

struct InboxResponse {
    // The inbox wraps its list in an object, unlike the honour wall, whose answer is a bare list.
    // FetchInbox unwraps it.
    std::vector<InboxItem> Items;
};
template <class F>
void Fields(F& f, InboxResponse& r) {
    f("items", r.Items);
}

struct MarkAsReadRequest : SocialBaseData {
    // The Id of the InboxItem, not that of a player.
    int Id = 0;
};
template <class F>
void Fields(F& f, MarkAsReadRequest& r) {
    Fields(f, static_cast<SocialBaseData&>(r));
    f("id", r.Id);
}

}  // namespace social
