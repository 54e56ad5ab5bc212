// The chat of one team: its messages, and what a member can send.
//
//     const auto chat = co_await TeamChatManager::GetCurrentTeamChatAsync();
//     chat->OnNewMessage.Connect(Life, [this](const ChatMessage& message) { Show(message); });
//     co_await chat->SendTextMessageAsync(Life, "Hello");
#pragma once

#include <memory>
#include <set>

#include "base/tasks/signal.h"
#include "services/social/chat/chat_messages.h"

namespace social {

class TeamChatManager;

// Which manager is the current one. Only that one raises the team events.
struct CurrentTeamChat {
    std::shared_ptr<TeamChatManager> Manager;
    bool IsSearching = false;
};

class TeamChatManager : public std::enable_shared_from_this<TeamChatManager> {
public:
    // Connects if that was never tried. Null if the player is in no team. The manager that it replaces goes on working
    // for as long as somebody holds it.
    static Task<std::shared_ptr<TeamChatManager>> GetCurrentTeamChatAsync();

    explicit TeamChatManager(std::string teamId);  // for GetCurrentTeamChatAsync

    const std::string& Channel() const { return channelId; }
    bool IsAvailable() const;
    const ChatMessages& Messages() const { return messages; }  // by id, with the join requests last

    // One page, followed by the join requests if the player may see them. It is empty after an error and while another
    // page is loading. There is none if the server takes 10 seconds. Messages of the history raise no OnNewMessage.
    Task<std::optional<ChatMessages>> GetHistoryAsync(Scope& scope, int limit,
                                                      std::optional<std::string> fromMessageId = {});

    // True once the server has acknowledged. Every problem raises OnChatError. Ending the scope cancels the wait.
    Task<bool> SendTextMessageAsync(Scope& scope, std::string text);
    Task<bool> RequestHelpAsync(Scope& scope, int requested);
    Task<bool> GrantRewardAsync(Scope& scope, int maxReceiver, std::optional<std::string> rewardId);
    Task<bool> SendHelpAsync(Scope& scope, std::string targetMessageId);
    Task<bool> ClaimRewardAsync(Scope& scope, std::string targetMessageId);

    Signal<const ChatMessage&> OnNewMessage, OnMessageUpdate, OnMessageDelete;
    Signal<bool> OnChatAvailableStatusChanged;
    Signal<const std::string&, const std::string&> OnChatError;  // title and message

    Scope& Life;  // the layer's: a running task keeps its manager alive

private:
    struct SendRow;

    static Task<std::shared_ptr<TeamChatManager>> Search(Scope& scope);
    static Task<std::shared_ptr<TeamChatManager>> FindOrCreate(Scope& scope);
    void SubscribeToEvents();
    void Dispose();

    Task<> InitializeChannelAsync();
    void SetInitialized(bool value);
    void HandleConnectionStatusChanged(bool isConnected);
    bool CheckAvailable();

    Task<bool> Send(Scope& scope, const SendRow& row, bool isInputValid, std::string payload,
                    std::string targetMessageId = {});
    void MarkHelped(const std::string& id);
    void MarkClaimed(const std::string& id);

    std::shared_ptr<ChatMessage> Convert(const MessageContentPayload& delivered) const;
    void HandleMessageCreated(const MessageContentPayload& delivered);
    void HandleMessageUpdated(const MessageContentPayload& delivered);
    void HandleMessageDeleted(const DeletedMessagePayload& deletion);
    void RaiseTeamEvent(const ChatMessage& message) const;

    Task<std::optional<ChatMessages>> LoadPage(Scope& scope, HistoryRequestPayload request);
    Task<std::optional<std::vector<TeamMember>>> FetchJoinRequests(std::string logTag, std::string logText);
    Task<> RefreshJoinRequestsAsync();

    ChatMessages::iterator Find(const std::string& id);
    bool Insert(const std::shared_ptr<ChatMessage>& message);

    const std::string teamId, socialId, channelId;
    ChatMessages messages;
    std::set<std::string> helpedMessageIds, claimedMessageIds;
    bool isInitialized = false, isInitializingChannel = false, isLoadingHistory = false;
    Scope subscriptions;
};

}  // namespace social
