// The chat on the wire. Each envelope is one JSON object in one WebSocket message.
#pragma once

#include <cstdint>
#include <optional>
#include <string>
#include <vector>

#include "base/records/raw_json.h"

namespace social {

// Joining and filtering both build the name here: ID 42 gives player_42, which
// HandlePersonalMessage compares as a whole string.
inline std::string PlayerChannel(const std::string& socialId) { return "player_" + socialId; }
inline std::string TeamChannel(const std::string& teamId) { return "team_" + teamId; }

// The envelope, in both directions.
struct ChatEnvelope {
    // For an event the client sends, Id is a fresh GUID that the acknowledgment repeats as
    // SourceEventId.
    std::string Id, Type, Channel;
    // Kept as unparsed text, since the record to read it into depends on Type. ChatClient parses
    // it in a second step, and an empty Text means that there is no payload.
    RawJson Payload;
};
// Lists the JSON keys of a record for a visitor f. The record is a non-const reference, so one
// list can serve for reading and for writing. The strings are the wire names: renaming a C++
// member is harmless, changing a string alters the protocol.
template <class F>
void Fields(F& f, ChatEnvelope& r) {
    f("id", r.Id);
    f("type", r.Type);
    f("channel", r.Channel);
    f("payload", r.Payload);
}

using IncomingMessageWrapper = ChatEnvelope;

// --- What the client sends

struct NewMessagePayload {
    std::string Body;
};
template <class F>
void Fields(F& f, NewMessagePayload& r) {
    f("body", r.Body);
}

struct RequestHelpPayload {
    int Requested = 0;
};
template <class F>
void Fields(F& f, RequestHelpPayload& r) {
    f("requested", r.Requested);
}

struct GrantRewardPayload {
    int MaxReceiver = 0;
    std::optional<std::string> RewardId;
};
template <class F>
void Fields(F& f, GrantRewardPayload& r) {
    f("max_receiver", r.MaxReceiver);
    f("reward_id", r.RewardId).SkipEmpty();
}

// Helps or claims.
struct TargetMessagePayload {
    std::string TargetMessageId;
};
template <class F>
void Fields(F& f, TargetMessagePayload& r) {
    f("target_message_id", r.TargetMessageId);
}

struct HistoryRequestPayload {
    std::optional<std::string> FromMessageId;
    int Limit = 0;
    std::string RequestId;
};
template <class F>
void Fields(F& f, HistoryRequestPayload& r) {
    f("from_message_id", r.FromMessageId).SkipEmpty();
    f("limit", r.Limit);
    f("request_id", r.RequestId);
}

// --- The data of each kind of message

struct HelpRequestData {
    int Requested = 0, Received = 0;
    std::vector<std::string> Senders;
};
template <class F>
void Fields(F& f, HelpRequestData& r) {
    f("requested", r.Requested);
    f("received", r.Received);
    f("senders", r.Senders);
}

struct RewardData {
    std::string RewardId;
    int MaxReceiver = 0;
    std::vector<std::string> Receivers;
};
template <class F>
void Fields(F& f, RewardData& r) {
    f("reward_id", r.RewardId);
    f("max_receiver", r.MaxReceiver);
    f("receivers", r.Receivers);
}

// The player who asks to join. In the records that derive from it, the member who acted.
struct JoinRequestData {
    std::string SocialId, PlayerName, ProfilePicture;
};
template <class F>
void Fields(F& f, JoinRequestData& r) {
    f("social_id", r.SocialId);
    f("player_name", r.PlayerName);
    f("profile_picture", r.ProfilePicture);
}

// One type under three names, so accept, reject and kick cannot be told apart by overloads. In an
// accept, an empty SocialId means that no member acted, see JoinAcceptMessage::AutoAccepted.
struct MemberActionData : JoinRequestData {
    std::string TargetSocialId, TargetPlayerName, TargetProfilePicture;
};
template <class F>
void Fields(F& f, MemberActionData& r) {
    // The cast picks the overload of the base. Without it the call would resolve to this same
    // function and recurse without end. Base keys and target keys land side by side in one object,
    // not nested.
    Fields(f, static_cast<JoinRequestData&>(r));
    f("target_social_id", r.TargetSocialId);
    f("target_player_name", r.TargetPlayerName);
    f("target_profile_picture", r.TargetProfilePicture);
}

using JoinAcceptData = MemberActionData;
using JoinRejectData = MemberActionData;
using KickData = MemberActionData;

struct MemberLeftData : JoinRequestData {
    std::string TeamId;
};
template <class F>
void Fields(F& f, MemberLeftData& r) {
    Fields(f, static_cast<JoinRequestData&>(r));
    f("team_id", r.TeamId);
}

struct MemberRoleUpdatedData : MemberActionData {
    std::string TeamId;
    int OldRole = 0, NewRole = 0;
};
template <class F>
void Fields(F& f, MemberRoleUpdatedData& r) {
    // Goes through MemberActionData, which in turn lists JoinRequestData, so the nine keys come as
    // three, three and three, the base's first.
    Fields(f, static_cast<MemberActionData&>(r));
    f("team_id", r.TeamId);
    f("old_role", r.OldRole);
    f("new_role", r.NewRole);
}

// Only the member of the message's kind is filled.
struct MessagePayload {
    // The one kind whose data is a bare string and not an object.
    std::optional<std::string> TextMessage;
    std::optional<HelpRequestData> HelpRequest;
    std::optional<RewardData> Reward;
    std::optional<JoinRequestData> JoinRequest;
    // JoinAccept, JoinReject and Kick share one type, so the member is what tells the kinds apart.
    // Make in chat_messages.cpp therefore needs a member pointer, not just a type.
    std::optional<JoinAcceptData> JoinAccept;
    std::optional<JoinRejectData> JoinReject;
    std::optional<KickData> Kick;
    std::optional<MemberLeftData> MemberLeft;
    std::optional<MemberRoleUpdatedData> MemberRoleUpdated;
};
template <class F>
void Fields(F& f, MessagePayload& r) {
    f("text_message", r.TextMessage).SkipEmpty();
    f("help_request", r.HelpRequest).SkipEmpty();
    f("reward", r.Reward).SkipEmpty();
    f("join_request", r.JoinRequest).SkipEmpty();
    f("join_accept", r.JoinAccept).SkipEmpty();
    f("join_reject", r.JoinReject).SkipEmpty();
    f("kick", r.Kick).SkipEmpty();
    f("member_left", r.MemberLeft).SkipEmpty();
    f("member_role_updated", r.MemberRoleUpdated).SkipEmpty();
}

// --- What the server sends

struct MessageContentPayload {
    std::string Id, SenderId, SenderName, SenderProfilePicture;
    int SenderStatus = 0, SenderBadge = 0, SenderLevel = 0;
    // Names the kind, and so the member of SpecificPayload to read; ConvertPayloadToChatMessage
    // ignores its case.
    std::string PayloadType;
    std::optional<MessagePayload> SpecificPayload;
    std::int64_t CreatedAt = 0, UpdatedAt = 0, Version = 0;
    std::optional<std::int64_t> DeletedAt;
};
template <class F>
void Fields(F& f, MessageContentPayload& r) {
    f("id", r.Id);
    // The key is `sender`, yet the value is the ID; the name has a key of its own.
    f("sender", r.SenderId);
    f("sender_name", r.SenderName);
    f("sender_profile_picture", r.SenderProfilePicture);
    f("sender_status", r.SenderStatus);
    f("sender_badge", r.SenderBadge);
    f("sender_level", r.SenderLevel);
    f("payload_type", r.PayloadType);
    f("payload", r.SpecificPayload);
    f("created_at", r.CreatedAt);
    f("updated_at", r.UpdatedAt);
    f("version", r.Version);
    f("deleted_at", r.DeletedAt).SkipEmpty();
}

struct DeletedMessagePayload {
    std::string Id;
};
template <class F>
void Fields(F& f, DeletedMessagePayload& r) {
    f("id", r.Id);
}

// Arrives through RequestDenied and not as an acknowledgment, so it does not end the wait in
// SendMessageAsync.
struct DeniedPayload {
    std::string Reason, SourceEventId;
};
template <class F>
void Fields(F& f, DeniedPayload& r) {
    f("reason", r.Reason);
    f("source_event_id", r.SourceEventId);
}

struct AckPayloadWrapper {
    std::string PayloadType;
    // A payload inside the envelope's payload, again left as text because PayloadType decides its
    // record: for history_delivered it is HistoryDeliveredPayload.
    RawJson Payload;
    std::string SourceEventId;
};
template <class F>
void Fields(F& f, AckPayloadWrapper& r) {
    f("payload_type", r.PayloadType);
    f("payload", r.Payload);
    f("source_event_id", r.SourceEventId);
}

struct HistoryDeliveredPayload {
    // The same record as in MessageCreated, so ConvertPayloadToChatMessage works for history and
    // for new messages alike.
    std::vector<MessageContentPayload> Messages;
    bool HasMore = false;
};
template <class F>
void Fields(F& f, HistoryDeliveredPayload& r) {
    f("messages", r.Messages);
    f("has_more", r.HasMore);
}

}  // namespace social
