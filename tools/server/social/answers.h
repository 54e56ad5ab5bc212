// What the routes of the social proxy share: refusals, and players and teams as the answers show them.
#pragma once

#include <algorithm>

#include "base/records/json.h"
#include "engine/network/encoding.h"
#include "server/social/routes.h"

namespace social {

// The server has one leaderboard, honour, inbox item, co-op event, reward and tournament, each with this id.
inline constexpr int SampleId = 1;
inline constexpr std::int64_t DaySeconds = 24 * 60 * 60;

using Call = SocialCall;
struct Empty {};
template <class F>
void Fields(F&, Empty&) {}

void Require(bool holds, int status, const char* reason);
void RequireSample(int id);

template <class T>
T Sum(T total, std::int64_t amount) {
    T sum = 0;
    Require(!__builtin_add_overflow(total, amount, &sum), 400, "the number is too large");
    return sum;
}

template <class T>
std::vector<T> HighestFirst(std::vector<T> entries, auto value) {
    std::ranges::stable_sort(entries, std::greater(), value);
    return entries;
}

std::int64_t EndOfToday();
std::string DateText(std::int64_t seconds);

PlayerInfo InfoOf(Call& call, const std::string& socialId);
BoardPlayer EntryOf(Call& call, const std::string& socialId, int score);
Player Shown(Call& call, const SavedPlayer& player);
TeamResponse Shown(Call& call, const SavedTeam& team);
TeamMemberResponse Shown(Call& call, const SavedTeam& team, const SavedMember& member);
std::vector<SavedMember> MembersOf(const SavedTeam& team);  // without those who only ask to join

// The caller's team; it refuses a caller without one, or with a lower role.
SavedTeam& OwnTeam(Call& call, TeamMemberRole leastRole = TeamMemberRole::MEMBER);
SavedMember& OwnMember(Call& call);

template <class Answer, class Request>
std::string ReadAndAnswer(Call& call, Answer (*handle)(Call&, Request)) {
    Request request;
    ReadOrRefuse(call.Body, TypeOf<Request>(), &request);
    return WriteJson(handle(call, std::move(request)));
}

// Makes a route's function from one that takes the request's record and returns the answer's.
template <auto Handle>
std::string With(Call& call) {
    return ReadAndAnswer(call, Handle);
}

}  // namespace social
