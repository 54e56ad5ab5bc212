// The chat's protocol on one transport: envelopes, acknowledgments, and a queue for events that cannot be sent yet. It
// knows nothing of teams.
#pragma once

#include <deque>
#include <optional>

#include "services/social/chat/chat_records.h"
#include "services/social/chat/web_socket_client.h"

namespace social {

struct ConnectionStatusEventArgs {
    bool IsConnected = false;
    std::string Reason;
};

struct ErrorEventArgs {
    std::string Title, Message;
};

struct MessageCreatedEventArgs {
    std::string ChannelId;
    MessageContentPayload Message;
};

using MessageUpdatedEventArgs = MessageCreatedEventArgs;

struct MessageDeletedEventArgs {
    std::string ChannelId;
    DeletedMessagePayload DeletionInfo;
};

struct HistoryReceivedEventArgs {
    std::string ChannelId;
    HistoryDeliveredPayload History;
};

struct MessageAcknowledgedEventArgs {
    std::string ChannelId;
    AckPayloadWrapper AckInfo;
};

struct RequestDeniedEventArgs {
    std::string ChannelId;
    DeniedPayload DenialInfo;
};

class ChatClient {
public:
    // The transport must outlive the client.
    explicit ChatClient(IWebSocketClient& webSocketClient);
    ~ChatClient() { Life.End(); }

    WebSocketState ConnectionState() const { return transport.State(); }
    std::size_t QueuedCount() const { return pendingMessages.size(); }

    Task<> ConnectAsync(std::string url, std::string authToken);
    Task<> DisconnectAsync();  // never fails

    // `payload` is a JSON object. While the socket is not open the event is queued, and there is no acknowledgment. It
    // fails if the acknowledgment takes 10 seconds; and if the transport fails, which also queues the event. The client
    // must outlive the scope.
    Task<std::optional<AckPayloadWrapper>> SendMessageAsync(Scope& scope, std::string channelId,
                                                            std::string messageType, std::string payload,
                                                            bool waitForAck);
    Task<std::optional<AckPayloadWrapper>> JoinChannelAsync(Scope& scope, std::string channelId) {
        return SendMessageAsync(scope, std::move(channelId), "connect", "{}", false);
    }

    Signal<const ConnectionStatusEventArgs&> ConnectionStatusChanged;
    Signal<const ErrorEventArgs&> ErrorOccurred;
    Signal<const MessageCreatedEventArgs&> MessageCreated;
    Signal<const MessageUpdatedEventArgs&> MessageUpdated;
    Signal<const MessageDeletedEventArgs&> MessageDeleted;
    Signal<const HistoryReceivedEventArgs&> HistoryReceived;
    Signal<const MessageAcknowledgedEventArgs&> MessageAcknowledged;
    Signal<const RequestDeniedEventArgs&> RequestDenied;

    Scope Life{"chat client"};

private:
    void Enqueue(ChatEnvelope event);
    Task<> Transmit(Scope& scope, ChatEnvelope event);
    Task<> ProcessPendingMessagesAsync();
    Task<> SendFirstPendingMessage();
    void HandleWebSocketMessage(const std::string& bytes);
    void ProcessMessageByType(const IncomingMessageWrapper& envelope);
    void HandleAckMessage(const std::string& channelId, const AckPayloadWrapper& ack);
    bool IsOpen() const { return ConnectionState() == WebSocketState::Open; }

    IWebSocketClient& transport;
    std::deque<ChatEnvelope> pendingMessages;
    bool isProcessingPendingMessages = false;
};

}  // namespace social
