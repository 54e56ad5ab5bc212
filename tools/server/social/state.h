// What the development server keeps of the social layer, in social.json. Times are Unix seconds.
#pragma once

#include "services/social/chat/chat_records.h"
#include "services/social/tournaments/tournament_records.h"

namespace social {

// Its `Team` is filled only in answers.
struct SavedPlayer : Player {
    std::string UserId;
    std::int64_t LastSeen = 0;
    int LeaderboardScore = 0;
    std::int64_t HonoredAt = 0;  // 0 until honour 1 is granted
    bool HasReadInbox = false;
};
template <class F>
void Fields(F& f, SavedPlayer& r) {
    Fields(f, static_cast<Player&>(r));
    f("user_id", r.UserId);
    f("last_seen", r.LastSeen);
    f("leaderboard_score", r.LeaderboardScore);
    f("honored_at", r.HonoredAt);
    f("has_read_inbox", r.HasReadInbox);
}

struct SavedMember {
    std::string SocialId;
    TeamMemberRole Role = TeamMemberRole::REQUESTED;
    int Helps = 0, CoopScore = 0, WarScore = 0;
    bool HasClaimedCoopReward = false;
};
template <class F>
void Fields(F& f, SavedMember& r) {
    f("social_id", r.SocialId);
    f("role", r.Role);
    f("helps", r.Helps);
    f("coop_score", r.CoopScore);
    f("war_score", r.WarScore);
    f("has_claimed_coop_reward", r.HasClaimedCoopReward);
}

// Its `TeamMembers` and counts are filled only in answers.
struct SavedTeam : TeamResponse {
    std::vector<SavedMember> Members;  // the oldest first; with the applicants
    std::vector<MemberStat> Stats;
    std::vector<MessageContentPayload> Messages;
};
template <class F>
void Fields(F& f, SavedTeam& r) {
    Fields(f, static_cast<TeamResponse&>(r));
    f("members", r.Members);
    f("stats", r.Stats);
    f("messages", r.Messages);
}

struct SavedEntry {
    std::string SocialId;
    int Score = 0;
    bool HasClaimed = false;
};
template <class F>
void Fields(F& f, SavedEntry& r) {
    f("social_id", r.SocialId);
    f("score", r.Score);
    f("has_claimed", r.HasClaimed);
}

struct SavedRun : TournamentData {
    std::vector<SavedEntry> Entries;
    std::vector<TournamentMatchItem> Matches;
};
template <class F>
void Fields(F& f, SavedRun& r) {
    Fields(f, static_cast<TournamentData&>(r));
    f("entries", r.Entries);
    f("matches", r.Matches);
}

struct SocialState {
    std::vector<SavedPlayer> Players;
    std::vector<SavedTeam> Teams;
    std::vector<SavedRun> Runs;   // of tournament 1; the last one is running
    std::int64_t LastNumber = 0;  // of the team and message ids
};
template <class F>
void Fields(F& f, SocialState& r) {
    f("players", r.Players);
    f("teams", r.Teams);
    f("runs", r.Runs);
    f("last_number", r.LastNumber);
}

}  // namespace social
