/*
 * Keeps the chat of one team: it joins the team's channel on the shared connection, sends the
 * player's messages and turns deliveries into a sorted list and signals. A search runs alone, and
 * either returns the current manager or creates one, which subscribes in its constructor and joins
 * the channel afterwards. The sending methods differ in a row of texts and share one coroutine.
 * Live messages, history pages and join requests enter the list through Insert, which keeps the
 * order that the binary searches rely on. Dispose ends the subscription scope, which the history
 * and the join request refresh check before they touch the list.
 */
#include "services/social/chat/team_chat_manager.h"

#include <algorithm>

#include "base/records/json.h"
#include "engine/network/encoding.h"
#include "services/publisher/orrivant_log.h"
#include "services/social/chat/orrivant_chat.h"
#include "services/social/core/social.h"
#include "services/social/teams/team_manager.h"

namespace social {

using OrrivantLog::Log;
using OrrivantLog::LogError;

// What distinguishes one kind of sending from another. The two prefixes end in a space because a
// reason is appended to them. AfterAck stays null where an acknowledgement changes nothing in the
// list.
struct TeamChatManager::SendRow {
    const char *EventType, *InputError, *MissingAck, *FailurePrefix, *CancelPrefix;
    void (TeamChatManager::*AfterAck)(const std::string& targetMessageId) = nullptr;
};

namespace {

constexpr std::string_view Tag = "TeamChatManager";
constexpr const char* CancelMessage = "The operation was canceled.";
constexpr double HistorySeconds = 10;

// Runs an action when a task ends, however it ends. That includes the end of its scope, after which no line of it runs.
class Finally {
public:
    explicit Finally(std::function<void()> action) : action(std::move(action)) {}
    ~Finally() {
        if (action) action();
    }
    // A copy would run the action a second time.
    Finally(const Finally&) = delete;
    Finally& operator=(const Finally&) = delete;

    // Called once the awaited work has come to an end, so that the action is left for the case
    // where the task is ended while it waits.
    void Dismiss() { action = {}; }

private:
    std::function<void()> action;
};

// Looks the client up at each use, so no caller has to store the pointer or test it for null.
ChatClient& Client() {
    ChatClient* const client = The<OrrivantChat>().Client();
    if (!client) Fail("The chat is not initialized.");
    return *client;
}

// The messages are sorted by id, with the join requests last.
using SortKey = std::pair<bool, std::string_view>;
// False sorts before true, which puts the join requests last. Ids compare as text, so "10" comes
// before "9". The key points into the message's own id and must not outlive the message.
SortKey SortKeyOf(const std::shared_ptr<ChatMessage>& message) {
    return {message->Type == ChatMessageType::JOIN_REQUEST, message->ID};
}

// Builds a list entry from a team member, since the refresh gets applicants and not chat messages.
// The id contains the current time, so the same applicant gets a different id at each refresh.
// Entries must therefore be matched by RequesterOf, not by id.
std::shared_ptr<ChatMessage> JoinRequestEntryOf(const TeamMember& member) {
    const std::int64_t now = Ticks(The<Clock>().UtcNow());
    const auto entry = std::make_shared<JoinRequestMessage>();
    entry->ID = fmt::format("join_request_{0}_{1}", member.Id, now);
    entry->Sender = {.Id = member.Id, .Name = member.Name, .ProfilePicture = member.ProfilePicture};
    entry->CreatedAt = entry->UpdatedAt = now;
    entry->RequestingSocialId = member.Id;
    entry->RequestingPlayerName = member.Name;
    entry->RequestingProfilePicture = member.ProfilePicture;
    return entry;
}

// The entry must be a join request, because the result of As is used without a test.
const std::string& RequesterOf(const std::shared_ptr<ChatMessage>& entry) {
    return entry->As<JoinRequestMessage>()->RequestingSocialId;
}

// The join requests are the tail of the sorted list.
auto JoinRequestsIn(const ChatMessages& messages) {
    // The result is a view into the list and becomes invalid as soon as the list changes.
    return std::ranges::subrange(std::ranges::lower_bound(messages, SortKey{true, ""}, {}, SortKeyOf), messages.end());
}

}  // namespace

// --- Finding the manager

Task<std::shared_ptr<TeamChatManager>> TeamChatManager::GetCurrentTeamChatAsync() { return Search(The<Social>().Life); }

Task<std::shared_ptr<TeamChatManager>> TeamChatManager::Search(Scope& scope) {
    CurrentTeamChat& current = The<CurrentTeamChat>();
    // A second caller waits here until the first search is over. It then usually finds the manager
    // that the first one made, instead of creating another for the same channel.
    co_await Until([&] { return !current.IsSearching; });
    current.IsSearching = true;
    // The flag must also fall after an exception or the end of the scope. Otherwise every later
    // search would wait for good.
    const Finally done([&] { current.IsSearching = false; });
    co_return co_await FindOrCreate(scope);
}

Task<std::shared_ptr<TeamChatManager>> TeamChatManager::FindOrCreate(Scope&) {
    OrrivantChat& chat = The<OrrivantChat>();
    // The connection comes first because the personal channel and the manager's constructor both
    // need the chat client. A running reconnection is left to do its work. The result is not
    // tested: with a closed connection the manager is still created, and InitializeChannelAsync
    // reports the problem.
    if (!chat.IsOpen() && !chat.IsAttemptingReconnection()) co_await chat.ConnectAsync();
    co_await The<PersonalNotificationManager>().InitializeAsync();
    const std::string teamId = co_await TeamManager::GetMyTeamId();

    std::shared_ptr<TeamChatManager>& current = The<CurrentTeamChat>().Manager;
    // A manager for another team, or one whose channel is not joined, is not reused.
    if (current && current->teamId == teamId && current->isInitialized) co_return current;
    if (teamId.empty()) {
        Log(Tag, "Player is not in a team");
        co_return nullptr;
    }
    try {
        const auto created = std::make_shared<TeamChatManager>(teamId);
        // Set before the join, because HandleMessageCreated passes team events on just for the
        // current manager, and messages may arrive while the join is still running.
        current = created;
        // A refused join is reported by signal and not thrown, so the caller can receive a manager
        // that is not initialized.
        co_await created->InitializeChannelAsync();
        co_return created;
    } catch (const std::exception& error) {
        LogError(Tag, fmt::format("Error creating team chat manager: {}", error.what()));
        throw;
    }
}

// Subscribes but does not join. shared_from_this does not work until make_shared has finished, so
// the join has to be a separate call. The handlers may use it because they run later.
TeamChatManager::TeamChatManager(std::string team)
    : Life(The<Social>().Life),
      teamId(std::move(team)),
      socialId(The<Social>().GetPlayer().SocialId),
      channelId(TeamChannel(teamId)),
      subscriptions("team chat", Life) {
    Log(Tag, "Initializing team chat for team " + teamId);
    SubscribeToEvents();
}

// Each handler holds the manager, because a listener may let go of it.
void TeamChatManager::SubscribeToEvents() {
    ChatClient& client = Client();
    // Connects a handler that receives the payloads of this channel and ignores the others.
    // std::invoke takes the manager as first argument, so both member functions and the lambda
    // below fit. The temporary from shared_from_this lives until the call has returned.
    const auto onChannel = [this]<class Args>(Signal<const Args&>& signal, auto handle) {
        signal.Connect(subscriptions, [this, handle](const Args& args) {
            const auto& [channel, payload] = args;
            if (channel == channelId) std::invoke(handle, *shared_from_this(), payload);
        });
    };
    onChannel(client.MessageCreated, &TeamChatManager::HandleMessageCreated);
    onChannel(client.MessageUpdated, &TeamChatManager::HandleMessageUpdated);
    onChannel(client.MessageDeleted, &TeamChatManager::HandleMessageDeleted);
    onChannel(client.RequestDenied, [](TeamChatManager& self, const DeniedPayload& denial) {
        self.OnChatError.Raise("Request Denied", denial.Reason);
    });
    // Errors are passed on without a look at the channel, unlike the four signals above.
    client.ErrorOccurred.Connect(subscriptions, [this](const ErrorEventArgs& error) {
        shared_from_this()->OnChatError.Raise(error.Title, error.Message);
    });
    client.ConnectionStatusChanged.Connect(subscriptions, [this](const ConnectionStatusEventArgs& status) {
        // This can lower the flag but not raise it: a new connection has not joined the channel
        // yet. The join follows from HandleConnectionStatusChanged.
        shared_from_this()->SetInitialized(isInitialized && status.IsConnected);
    });
    The<OrrivantChat>().OnConnectionStatusChanged.Connect(
        subscriptions, [this](bool isConnected) { shared_from_this()->HandleConnectionStatusChanged(isConnected); });
    The<TeamEvents>().OnDispose.Connect(subscriptions, [this] { shared_from_this()->Dispose(); });
}

void TeamChatManager::Dispose() {
    // Another manager may have become the current one. The reset can drop the last reference to
    // this one, so the caller must hold its own, as the OnDispose handler does.
    if (auto& current = The<CurrentTeamChat>().Manager; current.get() == this) current.reset();
    // Besides disconnecting the handlers, this marks the manager as disposed for coroutines that
    // resume later and ask HasEnded.
    subscriptions.End();
    messages.clear();
    helpedMessageIds.clear();
    claimedMessageIds.clear();
    isInitialized = false;
}

// --- The channel

bool TeamChatManager::IsAvailable() const { return isInitialized && The<OrrivantChat>().IsOpen(); }

// For calls made on behalf of the player: unlike IsAvailable, it also tells the listeners why
// nothing happens.
bool TeamChatManager::CheckAvailable() {
    if (IsAvailable()) return true;
    OnChatError.Raise("Connection Error", "Not connected to chat");
    return false;
}

// Raises the signal even if the value stays the same, so listeners must cope with repeats.
void TeamChatManager::SetInitialized(bool value) {
    isInitialized = value;
    OnChatAvailableStatusChanged.Raise(value);
}

Task<> TeamChatManager::InitializeChannelAsync() {
    const auto self = shared_from_this();
    const OrrivantChat& chat = The<OrrivantChat>();
    // The second caller returns at once and does not wait for the running join. Its return
    // therefore does not mean that the channel is ready.
    if (isInitializingChannel)
        co_return Log(channelId, "Channel initialization for " + channelId + " already in progress.");
    if (!chat.IsOpen()) {
        SetInitialized(false);
        OnChatError.Raise("Connection Error", "Chat service not connected for channel initialization.");
        co_return Log(channelId, fmt::format("Cannot initialize channel {0}, OrrivantChat is not open. State: {1}",
                                             channelId, NameOf(chat.ConnectionState())));
    }
    isInitializingChannel = true;
    try {
        Log(channelId, "Attempting to send 'connect' for channel: " + channelId + ".");
        // The join runs in Life, not in the subscription scope, so Dispose does not cancel it.
        // That is why the state is checked again afterwards.
        co_await Client().JoinChannelAsync(Life, channelId);
        // A connection that was lost meanwhile needs another join, and a kick has disposed of the manager.
        SetInitialized(chat.IsOpen() && !subscriptions.HasEnded());
        Log(channelId, "Channel 'connect' sent successfully for " + channelId + ". Marked as initialized.");
    } catch (const std::exception& error) {
        SetInitialized(false);
        OnChatError.Raise("Initialization Error",
                          "Failed to connect to chat channel " + channelId + ". Reason: " + error.what());
        LogError(channelId, "Failed to send 'connect' for channel " + channelId + ": " + error.what());
    }
    // Reached after success and after a caught failure, so that a later reconnection can try the
    // join again.
    isInitializingChannel = false;
}

void TeamChatManager::HandleConnectionStatusChanged(bool isConnected) {
    if (!isConnected) {
        // Kept for the log text. The flag may already be down, because the chat client's own
        // status signal clears it too.
        const bool wasInitialized = isInitialized;
        SetInitialized(false);
        Log(channelId, "OrrivantChat disconnected. TeamChatManager (channel: " + channelId +
                           (wasInitialized ? ") marked as not initialized." : ") was already not initialized."));
    } else if (isInitialized) {
        OnChatAvailableStatusChanged.Raise(true);
        Log(channelId, "OrrivantChat connected. TeamChatManager (channel: " + channelId + ") was already initialized.");
    } else {
        Log(channelId, "OrrivantChat connected. TeamChatManager (channel: " + channelId +
                           ") is not initialized. Attempting to initialize channel.");
        // Nobody waits for the join. InitializeChannelAsync reports its failures through the
        // signals and the log.
        InitializeChannelAsync().Forget();
    }
}

// --- Sending

Task<bool> TeamChatManager::SendTextMessageAsync(Scope& scope, std::string text) {
    // The row is static because Send holds a reference to it while it is suspended, long after
    // this function has returned. The same goes for the rows below.
    static constexpr SendRow Row{.EventType = "new_message",
                                 .InputError = "Message cannot be empty",
                                 .MissingAck = "Failed to receive acknowledgment from server",
                                 .FailurePrefix = "Failed to send message. Reason: ",
                                 .CancelPrefix = "SendTextMessageAsync canceled: "};
    // Text of nothing but blanks is refused, but accepted text is sent as typed: " hi " keeps its
    // blanks.
    return Send(scope, Row, !Trimmed(text).empty(), WriteJson(NewMessagePayload{text}));
}

Task<bool> TeamChatManager::RequestHelpAsync(Scope& scope, int requested) {
    static constexpr SendRow Row{.EventType = "request_help",
                                 .InputError = "Help request amount must be positive",
                                 .MissingAck = "Failed to receive acknowledgment for help request",
                                 .FailurePrefix = "Failed to send help request. Reason: ",
                                 .CancelPrefix = "RequestHelpAsync canceled: "};
    // Zero and negative amounts end as an input error, and the payload built here is then not
    // sent.
    return Send(scope, Row, requested > 0, WriteJson(RequestHelpPayload{requested}));
}

Task<bool> TeamChatManager::GrantRewardAsync(Scope& scope, int maxReceiver, std::optional<std::string> rewardId) {
    static constexpr SendRow Row{.EventType = "grant_reward",
                                 .InputError = "Reward max receiver amount must be positive",
                                 .MissingAck = "Failed to receive acknowledgment for send reward",
                                 .FailurePrefix = "Failed to grant reward request. Reason: ",
                                 .CancelPrefix = "GrantRewardAsync canceled: "};
    // The reward id is optional and is not checked. The number of receivers alone decides whether
    // the input is valid.
    return Send(scope, Row, maxReceiver > 0, WriteJson(GrantRewardPayload{maxReceiver, rewardId}));
}

Task<bool> TeamChatManager::SendHelpAsync(Scope& scope, std::string targetMessageId) {
    static constexpr SendRow Row{.EventType = "send_help",
                                 .InputError = "Target message ID is required",
                                 .MissingAck = "Failed to receive acknowledgment for help",
                                 .FailurePrefix = "Failed to send help. Reason: ",
                                 .CancelPrefix = "SendHelpAsync canceled: ",
                                 .AfterAck = &TeamChatManager::MarkHelped};
    // The id is passed twice: inside the payload for the server, and by itself for MarkHelped once
    // the acknowledgement is there.
    return Send(scope, Row, !targetMessageId.empty(), WriteJson(TargetMessagePayload{targetMessageId}),
                targetMessageId);
}

Task<bool> TeamChatManager::ClaimRewardAsync(Scope& scope, std::string targetMessageId) {
    static constexpr SendRow Row{.EventType = "claim_reward",
                                 .InputError = "Target message ID is required",
                                 .MissingAck = "Failed to receive acknowledgment for claim reward",
                                 .FailurePrefix = "Failed to claim reward. Reason: ",
                                 .CancelPrefix = "ClaimRewardAsync canceled: ",
                                 .AfterAck = &TeamChatManager::MarkClaimed};
    // Without an acknowledgement MarkClaimed does not run, so the reward stays unclaimed in the
    // list and the player can try again.
    return Send(scope, Row, !targetMessageId.empty(), WriteJson(TargetMessagePayload{targetMessageId}),
                targetMessageId);
}

// Returns true just for an acknowledged message. Every other normal end raises one error and
// returns false. The strings are taken by value because the coroutine outlives the call that
// started it.
Task<bool> TeamChatManager::Send(Scope& scope, const SendRow& row, bool isInputValid, std::string payload,
                                 std::string targetMessageId) {
    const auto self = shared_from_this();
    if (!isInputValid) OnChatError.Raise("Input Error", row.InputError);
    // The input is tested first, so a bad input while offline raises the input error alone.
    if (!isInputValid || !CheckAvailable()) co_return false;

    // If the scope ends during the wait below, no later line runs and just the destructors do.
    // This is then the one trace of the cancellation.
    Finally logCancellation([&row] { Log(Tag, std::string(row.CancelPrefix) + CancelMessage); });
    std::string problem;
    try {
        const bool isAcknowledged =
            (co_await Client().SendMessageAsync(scope, channelId, row.EventType, payload, true)).has_value();
        // An answer without a value is a failure too, although nothing was thrown.
        if (!isAcknowledged) problem = row.MissingAck;
    } catch (const std::exception& error) {
        problem = std::string(row.FailurePrefix) + error.what();
    }
    // Success and caught exceptions both pass here, so neither is logged as a cancellation.
    logCancellation.Dismiss();

    if (!problem.empty()) {
        OnChatError.Raise("Send Error", problem);
    } else if (row.AfterAck) {
        (this->*row.AfterAck)(targetMessageId);
    }
    co_return problem.empty();
}

void TeamChatManager::MarkHelped(const std::string& id) {
    // The id is stored even if the message is not in the list. Convert then marks the message when
    // a history page or an update brings it later.
    helpedMessageIds.insert(id);
    const auto found = Find(id);
    if (const auto help = found == messages.end() ? nullptr : std::dynamic_pointer_cast<HelpMessage>(*found)) {
        help->Help();
        OnMessageUpdate.Raise(*help);
    }
}

void TeamChatManager::MarkClaimed(const std::string& id) {
    // An update replaces the message object with a new one. Without this set the new object would
    // lose its claimed state.
    claimedMessageIds.insert(id);
    const auto found = Find(id);
    if (const auto reward = found == messages.end() ? nullptr : std::dynamic_pointer_cast<RewardMessage>(*found)) {
        reward->Claim();
        OnMessageUpdate.Raise(*reward);
    }
}

// --- Deliveries

std::shared_ptr<ChatMessage> TeamChatManager::Convert(const MessageContentPayload& delivered) const {
    std::shared_ptr<ChatMessage> message = ConvertPayloadToChatMessage(delivered, channelId);
    if (!message) return nullptr;
    // The type decides which cast is made, so a message's type must match its class. The ids come
    // from MarkHelped and MarkClaimed.
    if (message->Type == ChatMessageType::HELP && helpedMessageIds.contains(message->ID))
        static_cast<HelpMessage&>(*message).Help();
    if (message->Type == ChatMessageType::REWARD && claimedMessageIds.contains(message->ID))
        static_cast<RewardMessage&>(*message).Claim();
    return message;
}

void TeamChatManager::HandleMessageCreated(const MessageContentPayload& delivered) {
    const std::shared_ptr<ChatMessage> message = Convert(delivered);
    if (!message) return;
    // The entry for a join request comes from the refresh.
    if (message->Type != ChatMessageType::JOIN_REQUEST) {
        // A message that a history page has already brought is dropped here, with no signal and no
        // team event.
        if (!Insert(message)) return;
        OnNewMessage.Raise(*message);
    }
    if (RowOf(message->Type).ChangesJoinRequests) RefreshJoinRequestsAsync().Forget();
    // A replaced manager may still receive messages for a while, and a listener above may have
    // disposed of this one. The test keeps a team event from being raised by more than the current
    // manager.
    if (The<CurrentTeamChat>().Manager.get() == this) RaiseTeamEvent(*message);
}

// As gives null for another type, so at most one branch runs. The player's own acceptance raises
// nothing here, while leaving and role changes are passed on for everybody.
void TeamChatManager::RaiseTeamEvent(const ChatMessage& message) const {
    if (const auto* const joined = message.As<JoinAcceptMessage>()) {
        if (joined->TargetSocialId != socialId) TeamService::TriggerMemberJoined(*joined);
    } else if (const auto* const left = message.As<MemberLeftMessage>()) {
        TeamService::TriggerMemberLeft(*left);
    } else if (const auto* const updated = message.As<MemberRoleUpdatedMessage>()) {
        TeamService::TriggerMemberRoleUpdated(*updated);
    }
}

void TeamChatManager::HandleMessageUpdated(const MessageContentPayload& delivered) {
    Log(channelId, "Message updated: " + delivered.Id);
    const std::shared_ptr<ChatMessage> message = Convert(delivered);
    if (!message) return;
    // The old entry has to go first, because Insert refuses an id that it finds. An update for an
    // unknown message simply adds it.
    if (const auto known = Find(message->ID); known != messages.end()) messages.erase(known);
    Insert(message);
    if (RowOf(message->Type).AnnouncesUpdate) OnMessageUpdate.Raise(*message);
    if (message->Type == ChatMessageType::JOIN_REQUEST) RefreshJoinRequestsAsync().Forget();
}

void TeamChatManager::HandleMessageDeleted(const DeletedMessagePayload& deletion) {
    Log(channelId, "Message deleted: " + deletion.Id);
    const auto found = Find(deletion.Id);
    if (found == messages.end()) return;
    // This reference keeps the message alive after the erase, so the listeners can still read it
    // while the list no longer has it.
    const std::shared_ptr<ChatMessage> message = *found;
    messages.erase(found);
    OnMessageDelete.Raise(*message);
}

// --- The history and the join requests

Task<std::optional<ChatMessages>> TeamChatManager::GetHistoryAsync(Scope& scope, int limit,
                                                                   std::optional<std::string> fromMessageId) {
    const auto self = shared_from_this();
    // A call during a running load gets an empty page without an error. An unavailable chat gives
    // the same page, but CheckAvailable has raised one.
    if (!CheckAvailable() || isLoadingHistory) co_return ChatMessages{};
    isLoadingHistory = true;
    // Declared after self and so destroyed before it, which means the manager still exists when
    // the flag is cleared.
    const Finally done([this] { isLoadingHistory = false; });
    Finally logCancellation([] {
        Log(Tag, "History request timed out");
        Log(Tag, std::string("History request canceled: ") + CancelMessage);
    });

    // Stays in place if LoadPage throws. An error therefore gives an empty page, and a time-out
    // gives no page at all.
    std::optional<ChatMessages> page = ChatMessages{};
    try {
        page = co_await LoadPage(scope, {.FromMessageId = fromMessageId, .Limit = limit, .RequestId = NewGuid()});
    } catch (const std::exception& error) {
        OnChatError.Raise("History Error", fmt::format("Failed to get message history: {}", error.what()));
    }
    // Returns before the dismissal, so a time-out writes the same two log lines as a cancelled
    // request.
    if (!page) co_return std::nullopt;
    logCancellation.Dismiss();
    // Dispose may have emptied the list during the wait, and it must not be filled again. The
    // inserts raise no signal, since the caller gets the page itself.
    if (!subscriptions.HasEnded()) {
        for (const std::shared_ptr<ChatMessage>& message : *page) Insert(message);
    }
    co_return page;
}

// Any page of this channel answers, whatever its request id.
Task<std::optional<ChatMessages>> TeamChatManager::LoadPage(Scope& scope, HistoryRequestPayload request) {
    const auto self = shared_from_this();
    ChatMessages page;
    // A flag of its own, because an answer without messages leaves the page empty and still has to
    // end the wait.
    bool hasPage = false;
    // Listens before the request is sent, so a quick answer is not missed. The connection is
    // declared after the two variables it writes to and ends before they do.
    const Connection listening = Client().HistoryReceived.Connect([&](const HistoryReceivedEventArgs& args) {
        if (args.ChannelId != channelId) return;
        hasPage = true;
        for (const MessageContentPayload& delivered : args.History.Messages) {
            const std::shared_ptr<ChatMessage> message = Convert(delivered);
            // Join requests are left out because their entries are built from the applicants
            // further down, and would otherwise appear twice.
            if (message && message->Type != ChatMessageType::JOIN_REQUEST) page.push_back(message);
        }
    });

    const auto sending = Client().SendMessageAsync(scope, channelId, "history_requested", WriteJson(request), false);
    const auto joinRequests = FetchJoinRequests(std::string(Tag), "Error fetching join requests: ");
    co_await sending;
    // The ten seconds start after the sending is done, so a slow send does not use them up.
    const double deadline = The<Clock>().Time() + HistorySeconds;
    co_await Until([&] { return hasPage || The<Clock>().Time() >= deadline; });
    if (!hasPage) co_return std::nullopt;

    // A player who may not see the applicants still gets the messages of the page.
    if (const std::optional<std::vector<TeamMember>> applicants = co_await joinRequests) {
        std::ranges::transform(*applicants, std::back_inserter(page), JoinRequestEntryOf);
    }
    co_return page;
}

// Nothing if the player may not see them, and after a failure.
Task<std::optional<std::vector<TeamMember>>> TeamChatManager::FetchJoinRequests(std::string logTag,
                                                                                std::string logText) {
    const auto self = shared_from_this();
    const std::vector<TeamMember> members = (co_await TeamManager::GetTeam(teamId)).GetTeamMembers();
    const auto player = std::ranges::find(members, socialId, &TeamMember::Id);
    // The roles are ordered, and those below COLEADER get nothing. No value differs from an empty
    // list, which means that nobody is applying and makes the refresh remove all entries.
    if (socialId.empty() || player == members.end() || player->Role < TeamMemberRole::COLEADER) co_return std::nullopt;
    try {
        co_return co_await TeamService::GetJoinRequestsAsync();
    } catch (const std::exception& error) {
        LogError(logTag, logText + error.what());
    }
    co_return std::nullopt;
}

Task<> TeamChatManager::RefreshJoinRequestsAsync() {
    const auto self = shared_from_this();
    const auto applicants = co_await FetchJoinRequests(channelId, "Error refreshing join requests: ");
    // Without an answer the entries stay as they are, and after Dispose the list must stay empty.
    if (!applicants || subscriptions.HasEnded()) co_return;

    const auto known = JoinRequestsIn(messages);
    // Goes through a copy, because each erase moves the entries behind it and a listener may
    // change the list as well. With entries for A and B and applicants B and C, this loop removes
    // A and the next one adds C.
    for (const std::shared_ptr<ChatMessage>& entry : ChatMessages(known.begin(), known.end())) {
        if (std::ranges::count(*applicants, RequesterOf(entry), &TeamMember::Id) > 0) continue;
        std::erase(messages, entry);
        OnMessageDelete.Raise(*entry);
    }
    for (const TeamMember& applicant : *applicants) {
        // Insert refuses an applicant who already has an entry, so B keeps the old entry with its
        // old id and is not announced again.
        if (const std::shared_ptr<ChatMessage> entry = JoinRequestEntryOf(applicant); Insert(entry))
            OnNewMessage.Raise(*entry);
    }
}

// --- The list

ChatMessages::iterator TeamChatManager::Find(const std::string& id) {
    // The id does not tell which part of the list it belongs to, so both are searched. lower_bound
    // gives the first entry that is not smaller, hence the comparison of the ids.
    for (const bool isJoinRequest : {false, true}) {
        const auto found = std::ranges::lower_bound(messages, SortKey{isJoinRequest, id}, {}, SortKeyOf);
        if (found != messages.end() && (*found)->ID == id) return found;
    }
    return messages.end();
}

// Returns false if the list already has the message, or another request of the same player.
bool TeamChatManager::Insert(const std::shared_ptr<ChatMessage>& message) {
    if (Find(message->ID) != messages.end()) return false;
    // The ids alone would not catch this, since each refresh puts a new time into them.
    if (message->Type == ChatMessageType::JOIN_REQUEST &&
        std::ranges::count(JoinRequestsIn(messages), RequesterOf(message), RequesterOf) > 0)
        return false;
    // Puts the message where the order demands it: "b" goes between "a" and "c", and a join
    // request goes behind all three. The type and id of a listed message must not change, or the
    // searches would miss it.
    messages.insert(std::ranges::lower_bound(messages, SortKeyOf(message), {}, SortKeyOf), message);
    return true;
}

}  // namespace social
