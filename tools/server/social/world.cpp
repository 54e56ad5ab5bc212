/*
 * Keeps the state of the development server and runs its team chat. A client event enters through
 * HandleChatEvent, which lets RunChatEvent check and carry it out, then queues "acked", or
 * "denied" if a Refusal was thrown on the way. New messages go through Publish and later changes
 * to them through Contribute; both end in Broadcast, which picks the sockets that may hear them.
 * Nothing is written to a socket here: Send only appends to Outbox. Checks come before changes, so
 * a denied event leaves the state as it was.
 */
#include "server/social/world.h"

#include <algorithm>

#include "base/records/json.h"
#include "engine/network/encoding.h"

namespace social {
namespace {

// A payload that does not fit the record throws a Refusal, which HandleChatEvent turns into
// "denied".
template <class T>
T PayloadOf(const ChatEnvelope& event) {
    T payload;
    ReadOrRefuse(event.Payload.Text, TypeOf<T>(), &payload);
    return payload;
}

void DenyUnless(bool isAllowed, const char* reason) {
    if (!isAllowed) throw Refusal(403, reason);
}

// An applicant also has an entry in Members, with the role REQUESTED, and must not count as a
// member.
bool IsMember(const SavedTeam& team, const std::string& socialId) {
    return std::ranges::any_of(team.Members, [&](const SavedMember& member) {
        return member.SocialId == socialId && member.Role != TeamMemberRole::REQUESTED;
    });
}

// The newest messages before the given one, the oldest of them first.
HistoryDeliveredPayload PageOf(const std::vector<MessageContentPayload>& messages,
                               const HistoryRequestPayload& request) {
    // The search needs messages sorted by id, which holds because Publish appends them with
    // growing ids. The message with the given id is itself left out. With ids 1 to 10,
    // FromMessageId 8 and Limit 3, the page holds 5, 6 and 7, and HasMore is true.
    const auto end = request.FromMessageId
                         ? std::ranges::lower_bound(messages, *request.FromMessageId, {}, &MessageContentPayload::Id)
                         : messages.end();
    // The clamp keeps begin inside the list: a negative limit gives an empty page, and one that is
    // too large gives all there is before end.
    const auto begin = end - std::clamp<std::ptrdiff_t>(request.Limit, 0, end - messages.begin());
    return {.Messages = {begin, end}, .HasMore = begin != messages.begin()};
}

}  // namespace

std::int64_t Now() {
    return std::chrono::floor<std::chrono::seconds>(std::chrono::system_clock::now().time_since_epoch()).count();
}

void ReadOrRefuse(std::string_view json, const Type& type, void* record) {
    // Only the first problem is reported. front() relies on ReadJson having noted at least one
    // when it fails.
    if (Problems problems; !ReadJson(ValidUtf8(json), type, record, problems))
        throw Refusal(400, ValidUtf8(problems.Lines().front()));
}

SavedMember* FindMember(SavedTeam& team, const std::string& socialId) {
    const auto found = std::ranges::find(team.Members, socialId, &SavedMember::SocialId);
    return found == team.Members.end() ? nullptr : &*found;
}

// The reference points into State.Players and may dangle once a player is added there.
SavedPlayer& SocialWorld::PlayerWithId(const std::string& socialId) {
    const auto found = std::ranges::find(State.Players, socialId, &SavedPlayer::SocialId);
    if (found == State.Players.end()) throw Refusal(404, "there is no such player");
    return *found;
}

SavedTeam& SocialWorld::TeamWithId(const std::string& teamId) {
    const auto found = std::ranges::find(State.Teams, teamId, &SavedTeam::TeamId);
    if (found == State.Teams.end()) throw Refusal(404, "there is no such team");
    return *found;
}

// The first match is enough, as a player is a member of one team at most: AddMember in the routes
// removes the player from the other teams.
SavedTeam* SocialWorld::TeamOf(const std::string& socialId) {
    const auto found =
        std::ranges::find_if(State.Teams, [&](const SavedTeam& team) { return IsMember(team, socialId); });
    return found == State.Teams.end() ? nullptr : &*found;
}

bool SocialWorld::IsOnline(const std::string& socialId) const {
    // One open socket is enough, whether or not it has joined a channel.
    return std::ranges::any_of(Sockets, [&](const auto& socket) { return socket.second.SocialId == socialId; });
}

// --- Sending

MessageContentPayload SocialWorld::Publish(SavedTeam& team, const SavedPlayer& sender, std::string payloadType,
                                           MessagePayload payload) {
    // Padding makes text order equal number order: "000000000009" sorts before "000000000010",
    // while "9" would sort after "10". PageOf depends on this. The sender's name, picture and
    // level are copied, so a later change of the profile does not alter old messages.
    team.Messages.push_back({.Id = fmt::format("{:012}", ++State.LastNumber),  // so that the ids sort by time as text
                             .SenderId = sender.SocialId,
                             .SenderName = sender.PlayerName,
                             .SenderProfilePicture = sender.ProfilePicture,
                             .SenderStatus = sender.Status,
                             .SenderBadge = sender.Badge,
                             .SenderLevel = static_cast<int>(sender.Level),
                             .PayloadType = std::move(payloadType),
                             .SpecificPayload = std::move(payload),
                             .CreatedAt = Now(),
                             .UpdatedAt = Now(),
                             .Version = 1});
    Broadcast(team, "message_created", team.Messages.back());
    return team.Messages.back();
}

// A player who has left the team hears no more of its channel.
void SocialWorld::Broadcast(const SavedTeam& team, const std::string& type, const MessageContentPayload& message) {
    const std::string channel = TeamChannel(team.TeamId);
    for (const auto& [number, socket] : Sockets) {
        // The channel stays in the socket's set when its player leaves the team, so membership is
        // checked at each sending.
        if (socket.Channels.contains(channel) && IsMember(team, socket.SocialId))
            Send(number, type, channel, WriteJson(message));
    }
}

void SocialWorld::SendToPlayer(const std::string& socialId, const MessageContentPayload& message) {
    const std::string channel = PlayerChannel(socialId);
    for (const auto& [number, socket] : Sockets) {
        // RunChatEvent lets a socket join no personal channel but its own player's. If none is
        // listening, the message is not kept for later.
        if (socket.Channels.contains(channel)) Send(number, "message_created", channel, WriteJson(message));
    }
}

void SocialWorld::Send(int socket, const std::string& type, const std::string& channel, std::string payload) {
    Outbox.push_back({.Socket = socket,
                      .Text = WriteJson(ChatEnvelope{
                          .Id = NewGuid(), .Type = type, .Channel = channel, .Payload = {std::move(payload)}})});
}

// --- The events of a client

bool SocialWorld::HandleChatEvent(int socket, const ChatEnvelope& event) {
    try {
        // The socket must be in the map: at() throws something other than a Refusal, which would
        // escape this function. What the event itself broadcasts is queued before its "acked".
        AckPayloadWrapper ack = RunChatEvent(Sockets.at(socket), event);
        ack.SourceEventId = event.Id;
        Send(socket, "acked", event.Channel, WriteJson(ack));
        return true;
    } catch (const Refusal& refusal) {
        Deny(socket, event, refusal.what());
        return false;
    }
}

void SocialWorld::Deny(int socket, const ChatEnvelope& event, const std::string& reason) {
    Send(socket, "denied", event.Channel, WriteJson(DeniedPayload{.Reason = reason, .SourceEventId = event.Id}));
}

AckPayloadWrapper SocialWorld::RunChatEvent(ChatSocket& from, const ChatEnvelope& event) {
    SavedTeam* const team = TeamOf(from.SocialId);
    // Worked out anew for each event, so a player who has joined or left a team is treated
    // accordingly at once.
    const bool isTeamChannel = team && event.Channel == TeamChannel(team->TeamId);
    if (event.Type == "connect") {
        DenyUnless(isTeamChannel || event.Channel == PlayerChannel(from.SocialId), "this is no channel of yours");
        from.Channels.insert(event.Channel);
        return {};
    }
    // Past this line team is not null, which the branches below rely on. A socket must have sent
    // "connect" for the channel first.
    DenyUnless(isTeamChannel && from.Channels.contains(event.Channel), "you have not joined this team's channel");

    const SavedPlayer& sender = PlayerWithId(from.SocialId);
    if (event.Type == "history_requested") {
        // History goes back inside the ack, to the asking socket alone.
        return {.PayloadType = "history_delivered",
                .Payload = {WriteJson(PageOf(team->Messages, PayloadOf<HistoryRequestPayload>(event)))}};
    } else if (event.Type == "new_message") {
        const std::string text = PayloadOf<NewMessagePayload>(event).Body;
        DenyUnless(!text.empty(), "the message is empty");
        Publish(*team, sender, "text", {.TextMessage = text});
    } else if (event.Type == "request_help") {
        const int requested = PayloadOf<RequestHelpPayload>(event).Requested;
        DenyUnless(requested > 0, "the amount must be positive");
        Publish(*team, sender, "help_request", {.HelpRequest = HelpRequestData{.Requested = requested}});
    } else if (event.Type == "grant_reward") {
        const auto grant = PayloadOf<GrantRewardPayload>(event);
        DenyUnless(grant.MaxReceiver > 0, "the amount must be positive");
        Publish(*team, sender, "reward",
                {.Reward = RewardData{.RewardId = grant.RewardId.value_or(""), .MaxReceiver = grant.MaxReceiver}});
    } else {
        // Unknown types must stop here, because Contribute takes whatever is not "send_help" for a
        // claim.
        DenyUnless(event.Type == "send_help" || event.Type == "claim_reward", "there is no such event");
        Contribute(*team, from.SocialId, event);
    }
    return {};
}

// Helps, or claims a reward.
void SocialWorld::Contribute(SavedTeam& team, const std::string& socialId, const ChatEnvelope& event) {
    const bool isHelp = event.Type == "send_help";
    const auto message = std::ranges::find(team.Messages, PayloadOf<TargetMessagePayload>(event).TargetMessageId,
                                           &MessageContentPayload::Id);
    // The type check also guarantees that the value() calls below find their data, since each type
    // is published with its own kind of payload.
    DenyUnless(message != team.Messages.end() && message->PayloadType == (isHelp ? "help_request" : "reward"),
               "there is no such message");

    MessagePayload& payload = message->SpecificPayload.value();
    // Both cases keep a list of players, so the checks below serve helpers and receivers alike.
    std::vector<std::string>& players = isHelp ? payload.HelpRequest.value().Senders : payload.Reward.value().Receivers;
    DenyUnless(message->SenderId != socialId, "this is your own message");
    DenyUnless(std::ranges::count(players, socialId) == 0, "you have done this before");
    // With Requested at 3, the third helper passes while the list holds two, and a fourth is
    // refused.
    DenyUnless(std::ssize(players) < (isHelp ? payload.HelpRequest->Requested : payload.Reward->MaxReceiver),
               "the limit is reached");

    players.push_back(socialId);
    if (isHelp) {
        ++payload.HelpRequest->Received;
        // The player is in this team, since RunChatEvent got it from TeamOf, so FindMember is not
        // null.
        ++FindMember(team, socialId)->Helps;
    }
    message->UpdatedAt = Now();
    // The message keeps its id and place in the history; the higher version marks it as changed.
    ++message->Version;
    Broadcast(team, "message_updated", *message);
}

}  // namespace social
