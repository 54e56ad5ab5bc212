/*
 * Turns calls into JSON envelopes on a WebSocket, and incoming envelopes into signals.
 * SendMessageAsync writes an event at once while the socket is open and otherwise leaves it in
 * pendingMessages, which the transport's OnOpen handler starts to drain from the front. Incoming
 * bytes are parsed to an envelope, then to the record its type names, and raised as a signal.
 * Acknowledgments close the circle: SendMessageAsync listens to MessageAcknowledged for the ID it
 * sent. Connection and send failures reach listeners through ErrorOccurred.
 */
#include "services/social/chat/chat_client.h"

#include <fmt/ranges.h>

#include "base/records/json.h"
#include "base/text/utf8.h"
#include "engine/network/encoding.h"
#include "services/publisher/orrivant_log.h"

namespace social {
namespace {

// The pause of 0.05 seconds after each queued event keeps the drain at 20 events a second or
// fewer.
constexpr double AckSeconds = 10, QueuePaceSeconds = 0.05;
constexpr int MostRetries = 3;
constexpr std::size_t LargeQueue = 51;

void Log(std::string_view message) { OrrivantLog::Log("ChatClient", message); }
void LogError(std::string_view message) { OrrivantLog::LogError("ChatClient", message); }

void Require(const std::string& argument, std::string_view name) {
    if (argument.empty()) Fail<ArgumentError>("{} is empty", name);
}

// Counts characters, not bytes.
std::string Shortened(std::string_view text, std::size_t longest) {
    constexpr std::string_view Dots = "...";
    std::size_t letters = 0, cut = 0;
    for (std::size_t i = 0; i < text.size(); ++i) {
        if (ContinuesLetter(text[i])) continue;
        // Remembers where the dots would go: with longest = 50 that is the start of the 48th
        // character, so 47 characters and three dots make 50. Text of exactly 50 comes back whole.
        // `longest` must be at least 3, or the unsigned subtraction wraps round.
        if (letters == longest - Dots.size()) cut = i;
        if (++letters > longest) return fmt::format("{}{}", text.substr(0, cut), Dots);
    }
    return std::string(text);
}

std::string FirstBytes(std::string_view bytes) {
    const std::span first(reinterpret_cast<const unsigned char*>(bytes.data()),
                          std::min<std::size_t>(bytes.size(), 10));
    return fmt::format("{:02X}", fmt::join(first, "-"));
}

// Fails with the reader's message.
template <class T>
T ReadAs(std::string_view json) {
    T record;
    if (Problems problems; !ReadJson(json, record, problems, {.AnyCase = true})) throw Error(problems.Lines().front());
    return record;
}

// An absent payload passes.
void RequireObject(const RawJson& payload) {
    if (!payload.Text.empty() && !payload.Text.starts_with('{')) throw Error("payload: this is no JSON object");
}

template <class Payload, class Args>
void Deliver(Signal<const Args&>& signal, const std::string& channelId, const RawJson& payload) {
    if (!payload.Text.empty()) signal.Raise({channelId, ReadAs<Payload>(payload.Text)});
}

}  // namespace

ChatClient::ChatClient(IWebSocketClient& webSocketClient) : transport(webSocketClient) {
    transport.OnOpen.Connect(Life, [this] {
        ConnectionStatusChanged.Raise({.IsConnected = true});
        ProcessPendingMessagesAsync().Forget();
    });
    transport.OnClose.Connect(Life,
                              [this](const std::string& reason) { ConnectionStatusChanged.Raise({.Reason = reason}); });
    transport.OnError.Connect(Life, [this](const std::string& text) {
        ErrorOccurred.Raise({"WebSocket Error", text});
        // For a socket that is closing or closed the OnClose handler raises the status; raising
        // one here too would report a single loss twice.
        if (ConnectionState() == WebSocketState::Closed || ConnectionState() == WebSocketState::Closing) return;
        ConnectionStatusChanged.Raise({.Reason = "WebSocket Error Occurred"});
    });
    transport.OnMessage.Connect(Life, [this](const std::string& bytes) { HandleWebSocketMessage(bytes); });
}

Task<> ChatClient::ConnectAsync(std::string url, std::string authToken) {
    Require(url, "url");
    Require(authToken, "authToken");
    Log("ConnectAsync called with URL: " + WithoutToken(url));
    // No status is raised on this path, so a caller that waits for ConnectionStatusChanged has to
    // check the state first, as OrrivantChat::ConnectAsync does.
    if (IsOpen()) co_return Log("Already connected.");
    try {
        const WebSocket::Headers headers = {{"Authorization", "Bearer " + authToken}};
        co_await transport.ConnectAsync(url, headers);
    } catch (const std::exception& error) {
        LogError(fmt::format("Connection failed: {}", error.what()));
        ErrorOccurred.Raise({"Connection Failed", error.what()});
        ConnectionStatusChanged.Raise({.Reason = "Connection Exception"});
        throw;
    }
}

Task<> ChatClient::DisconnectAsync() {
    if (ConnectionState() == WebSocketState::Closed || ConnectionState() == WebSocketState::Closing) co_return;
    try {
        co_await transport.CloseAsync();
    } catch (const std::exception& error) {
        LogError(fmt::format("Disconnection error - {}", error.what()));
        ErrorOccurred.Raise({"Disconnection Error", error.what()});
        ConnectionStatusChanged.Raise({.Reason = "Disconnection Exception"});
    }
}

// --- Sending

Task<std::optional<AckPayloadWrapper>> ChatClient::SendMessageAsync(Scope& scope, std::string channelId,
                                                                    std::string messageType, std::string payload,
                                                                    bool waitForAck) {
    Require(channelId, "channelId");
    Require(messageType, "messageType");
    Require(payload, "payload");
    const ChatEnvelope event{
        .Id = NewGuid(), .Type = messageType, .Channel = channelId, .Payload = {std::move(payload)}};
    if (!IsOpen()) {
        Enqueue(event);
        co_return std::nullopt;
    }

    std::optional<AckPayloadWrapper> answer;
    // Declared after `answer`, so it is destroyed before the variable its handler writes to.
    Connection listening;
    if (waitForAck) {
        // Connected before the send, since the acknowledgment may arrive while Transmit is still
        // being awaited. Other sends may be waiting at the same time, so channel and event ID both
        // have to match, and the first match is kept.
        listening = MessageAcknowledged.Connect([&](const MessageAcknowledgedEventArgs& args) {
            const auto& [channel, ack] = args;
            Log("Received ack for channel " + channel + ", client message ID: " + ack.SourceEventId +
                ", message ID: " + event.Id);
            if (!answer && channel == event.Channel && ack.SourceEventId == event.Id) answer = ack;
        });
    }
    try {
        co_await Transmit(scope, event);
    } catch (const std::exception&) {
        // The event is queued and the caller still gets the exception, so a caller that then sends
        // the same text again produces a second event.
        pendingMessages.push_back(event);
        throw;
    }
    if (!waitForAck) co_return std::nullopt;

    // The ten seconds start once the send has finished, so a slow send takes nothing from them.
    const double deadline = The<Clock>().Time() + AckSeconds;
    co_await Until([&] { return answer || The<Clock>().Time() >= deadline; });
    if (!answer) {
        LogError("Acknowledgment timed out for message ID: " + event.Id);
        LogError("Timeout waiting for acknowledgment for message ID: " + event.Id);
        throw TimeOut("Server acknowledgment timed out");
    }
    Log("Successfully received ack for message ID: " + event.Id);
    co_return answer;
}

void ChatClient::Enqueue(ChatEnvelope event) {
    Log("WebSocket not open, message queued: " + event.Type + " to " + event.Channel);
    pendingMessages.push_back(std::move(event));
    // Measured after the push, so the log starts with the 51st waiting event and repeats for every
    // further one while the queue is that long.
    if (QueuedCount() >= LargeQueue) Log(fmt::format("Pending messages queue is large: {0} messages", QueuedCount()));
    // In a state other than Closed, such as Closing, the event is queued without an error to the
    // listeners.
    if (ConnectionState() != WebSocketState::Closed) return;
    ErrorOccurred.Raise({"Send Error", "Not connected to the server. Message queued for delivery after reconnection."});
}

// Reports a failure and passes it on, because the callers differ: SendMessageAsync queues the
// event, SendFirstPendingMessage tries again.
Task<> ChatClient::Transmit(Scope&, ChatEnvelope event) {
    Log("Sending " + event.Type + " to " + event.Channel + " with ID: " + event.Id);
    try {
        // A peer closes the connection when a text message is no UTF-8.
        co_await transport.SendTextAsync(ValidUtf8(WriteJson(event)));
    } catch (const std::exception& error) {
        LogError(fmt::format("Failed to send message - {}", error.what()));
        ErrorOccurred.Raise({"Send Error", error.what()});
        throw;
    }
}

Task<> ChatClient::ProcessPendingMessagesAsync() {
    // A connection that drops and reopens during a wait calls this again. The flag turns the
    // second call away, so two loops never send the same front event.
    if (std::exchange(isProcessingPendingMessages, true)) co_return;
    while (IsOpen() && !pendingMessages.empty()) {
        co_await SendFirstPendingMessage();
        co_await Seconds(QueuePaceSeconds);
    }
    isProcessingPendingMessages = false;
}

// The event keeps its place in the queue until it is sent or given up, so a lost connection changes no order.
Task<> ChatClient::SendFirstPendingMessage() {
    // A copy, as new events may be pushed while this is suspended. They go to the back, so
    // pop_front below still removes this event.
    ChatEnvelope event = pendingMessages.front();
    for (int attempt = 1; attempt <= MostRetries; ++attempt) {
        Log(fmt::format("Attempt {0}: Sending queued message: {1} to {2}", attempt, event.Type, event.Channel));
        // Replaces the ID made in SendMessageAsync, so an acknowledgment names the attempt that
        // got through.
        event.Id = NewGuid();
        try {
            co_await Transmit(Life, event);
            co_return pendingMessages.pop_front();
        } catch (const std::exception& error) {
            LogError(fmt::format("Retry {0} failed: {1}", attempt, error.what()));
        }
        // Waits 2, 4 and 8 seconds after the first, second and third failure. The state is read
        // again afterwards: if the connection is gone, the event stays at the front for the next
        // opening.
        if (IsOpen()) co_await Seconds(1 << attempt);
        if (!IsOpen()) co_return;
    }
    pendingMessages.pop_front();
    LogError("Message dropped after 3 retries: " + event.Type);
    ErrorOccurred.Raise({"Send Error", "Failed to send message after multiple retries."});
}

// --- Receiving

void ChatClient::HandleWebSocketMessage(const std::string& bytes) {
    if (bytes.empty()) return LogError("Received empty message");
    Log("Received message bytes (first 10): " + FirstBytes(bytes));
    const std::string text = ValidUtf8(bytes);
    // A cheap test before parsing; text after the closing brace, such as a line break, fails it.
    if (!text.starts_with('{') || !text.ends_with('}'))
        return LogError("Received non-JSON message: " + Shortened(text, 50));
    Log("Received: " + Shortened(text, 200));

    IncomingMessageWrapper envelope;
    try {
        envelope = ReadAs<IncomingMessageWrapper>(text);
        RequireObject(envelope.Payload);
    } catch (const std::exception& error) {
        LogError(fmt::format("JSON Deserialization Error - {}", error.what()));
        return ErrorOccurred.Raise({"Message Parse Error", error.what()});
    }
    if (envelope.Type.empty()) return LogError("Received message with missing type");
    if (envelope.Channel.empty()) return LogError("Received message with missing channel");
    // A payload that does not fit its type is logged here but raises no ErrorOccurred, unlike a
    // broken envelope above.
    try {
        ProcessMessageByType(envelope);
    } catch (const std::exception& error) {
        LogError("Error processing message of type " + envelope.Type + ": " + error.what());
    }
}

void ChatClient::ProcessMessageByType(const IncomingMessageWrapper& envelope) {
    const std::string type = LowerCase(envelope.Type);
    if (type == "message_created") {
        Deliver<MessageContentPayload>(MessageCreated, envelope.Channel, envelope.Payload);
    } else if (type == "message_updated") {
        Deliver<MessageContentPayload>(MessageUpdated, envelope.Channel, envelope.Payload);
    } else if (type == "message_deleted") {
        Deliver<DeletedMessagePayload>(MessageDeleted, envelope.Channel, envelope.Payload);
    } else if (type == "denied") {
        Deliver<DeniedPayload>(RequestDenied, envelope.Channel, envelope.Payload);
    } else if (type != "acked") {
        Log("Received unhandled message type: " + envelope.Type);
    } else if (!envelope.Payload.Text.empty()) {
        HandleAckMessage(envelope.Channel, ReadAs<AckPayloadWrapper>(envelope.Payload.Text));
    }
}

void ChatClient::HandleAckMessage(const std::string& channelId, const AckPayloadWrapper& ack) {
    RequireObject(ack.Payload);
    // A history answer travels as an acknowledgment. It goes to HistoryReceived and not to
    // MessageAcknowledged, so it does not end a wait in SendMessageAsync.
    if (EqualAnyCase(ack.PayloadType, "history_delivered"))
        return Deliver<HistoryDeliveredPayload>(HistoryReceived, channelId, ack.Payload);
    MessageAcknowledged.Raise({channelId, ack});
}

}  // namespace social
