// The leaderboard, the honour wall and the inbox.
#include "server/social/answers.h"

namespace social {
namespace {

BoardPlayer GetOwnEntry(Call& call, LeaderboardRequest request) {
    // ChangeScore ends here too, so its answer shows the entry as it stands after the change.
    RequireSample(request.LeaderboardId);
    return EntryOf(call, call.Me.SocialId, call.Me.LeaderboardScore);
}

BoardPlayer ChangeScore(Call& call, LeaderboardPlayerRequest request) {
    RequireSample(request.LeaderboardId);
    // The segment is text and is compared as text, so "01" does not match leaderboard 1. Both
    // checks come before the score is touched.
    Require(call.Segment == std::to_string(request.LeaderboardId), 400, "the path names another leaderboard");
    // Any operation but Set adds: a score of 10 with a request of 5 becomes 15, while Set makes it
    // 5.
    call.Me.LeaderboardScore =
        request.Operation == StatOp::Set ? request.Score : Sum(call.Me.LeaderboardScore, request.Score);
    return GetOwnEntry(call, request);
}

// All players are in one country, so both lists are the same.
LeaderboardContainer GetLeaderboard(Call& call, LeaderboardRequest request) {
    RequireSample(request.LeaderboardId);
    std::vector<BoardPlayer> entries;
    // Players who never scored are listed as well, with 0.
    for (const SavedPlayer& player : call.World.State.Players)
        entries.push_back(EntryOf(call, player.SocialId, player.LeaderboardScore));
    const LeaderboardRecords board{.Records = HighestFirst(std::move(entries), &BoardPlayer::Score)};
    return {.Country = call.Me.Country, .Global = board, .Local = board};
}

// All players are in one event group.
std::vector<LeaderboardResponse> GetEventGroup(Call& call, LeaderboardRequest request) {
    // GetLeaderboard checks the id and sorts, so the group keeps that order and needs no check of
    // its own.
    std::vector<LeaderboardResponse> group;
    for (const BoardPlayer& player : GetLeaderboard(call, request).Global->GetRecords()) {
        const TeamInfo team = player.GetTeamInfo();
        group.push_back({player.Score, player.Status, player.SocialId, player.PlayerName, player.ProfilePicture,
                         team.TeamId, team.TeamName});
    }
    return group;
}

HonorWallResponse GetHonors(Call& call, Empty) {
    HonorWallResponse wall;
    for (const SavedPlayer& player : call.World.State.Players) {
        // There is one honour, so the wall has one entry for each player who holds it, all with
        // the same id.
        if (player.HonoredAt == 0) continue;
        wall.push_back({.Id = SampleId,
                        .Name = "Sharp eyes",
                        .Description = "Found every item of a map.",
                        .SocialId = player.SocialId,
                        .PlayerName = player.PlayerName,
                        .UnlockedAt = player.HonoredAt});
    }
    return wall;
}

Empty GrantHonor(Call& call, HonorWallGrantRequest request) {
    RequireSample(request.Id);
    // A repeated grant succeeds but keeps the time of the first.
    if (call.Me.HonoredAt == 0) call.Me.HonoredAt = Now();
    return {};
}

InboxResponse GetInbox(Call& call, Empty) {
    // The welcome message is not stored. It is built for each request until the player has read
    // it, and then the inbox is empty.
    if (call.Me.HasReadInbox) return {};
    // The end of today less one day is the start of today, so the message is dated anew each day.
    return {{{.Id = SampleId,
              .OwnerSocialId = call.Me.SocialId,
              .SenderSocialId = "system-admin",
              .SenderPlayerInfo = PlayerInfo{.PlayerName = "Trovara"},
              .Metadata = R"({"text":"Welcome!"})",
              .CreatedAt = DateText(EndOfToday() - DaySeconds)}}};
}

Empty MarkAsRead(Call& call, MarkAsReadRequest request) {
    RequireSample(request.Id);
    call.Me.HasReadInbox = true;
    return {};
}

using namespace SocialConst;
// NeedsUser is left at true for all of these routes.
constexpr SocialRoute Routes[] = {
    {UserEp, With<GetOwnEntry>},         {PlayerScoreEp, With<ChangeScore>}, {BoardEp, With<GetLeaderboard>},
    {EventGroupEp, With<GetEventGroup>}, {HonorWallEp, With<GetHonors>},     {HonorWallGrantEp, With<GrantHonor>},
    {GetInboxEp, With<GetInbox>},        {InboxReadEp, With<MarkAsRead>},
};

}  // namespace

// The table has static storage, so the span stays valid after the return.
std::span<const SocialRoute> BoardRoutes() { return Routes; }

}  // namespace social
