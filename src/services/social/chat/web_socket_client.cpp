/*
 * Carries the chat over one WebSocket and turns its queued events into signals. ConnectAsync
 * creates the connection and starts a receive loop, which passes events to Handle. From there
 * HandleFailure and HandleClose bring state back to Closed. The socket member marks the current
 * connection, so a loop that still serves a replaced one has its events dropped. Sending and
 * closing hold their own reference to the connection, because the member can change while they
 * wait.
 */
#include "services/social/chat/web_socket_client.h"

#include "base/core/enums.h"
#include "base/core/error.h"
#include "engine/network/encoding.h"
#include "engine/network/network.h"
#include "services/publisher/orrivant_log.h"

namespace social {
namespace {

constexpr std::string_view Tag = "StageWebSocketClient";
constexpr const char* OwnCloseReason = "Client closed connection";
// 0x89 is the first byte of an unfragmented ping frame: the final bit 0x80 plus opcode 9. It is a
// continuation byte in UTF-8, so valid text cannot start with it.
constexpr char PingOpcode = '\x89';

constexpr std::pair<int, std::string_view> CloseStatusNames[] = {
    {0, ""},
    {1000, "NormalClosure"},
    {1001, "EndpointUnavailable"},
    {1002, "ProtocolError"},
    {1003, "InvalidMessageType"},
    {1005, "Empty"},
    {1007, "InvalidPayloadData"},
    {1008, "PolicyViolation"},
    {1009, "MessageTooBig"},
    {1010, "MandatoryExtension"},
    {1011, "InternalServerError"},
};

// Code 1001 gives "EndpointUnavailable", an unlisted 1006 gives "1006", and 0 gives an empty text,
// which Handle replaces with a general reason.
std::string CloseStatusName(int code) {
    for (const auto& [known, name] : CloseStatusNames) {
        if (known == code) return std::string(name);
    }
    return std::to_string(code);
}

}  // namespace

StageWebSocketClient::~StageWebSocketClient() {
    OrrivantLog::Log(Tag, "Dispose called");
    Life.End();
}

Task<> StageWebSocketClient::ConnectAsync(std::string url, WebSocket::Headers headers) {
    OrrivantLog::Log(Tag, "ConnectAsync called with URL: " + WithoutToken(url));
    if (state == WebSocketState::Open || state == WebSocketState::Connecting) co_return;
    state = WebSocketState::Connecting;
    if (socket) socket->Abort(OwnCloseReason);
    const auto connection = std::make_shared<WebSocket>(The<Network>(), std::move(url), std::move(headers));
    socket = connection;
    ReceiveLoopAsync(connection).Forget();
    // This waits for the connection, not for state, which changes only when the loop handles the
    // event. A failed attempt also ends the wait, without an exception.
    co_await Until([&] { return connection->State() != SocketState::Connecting; });
}

Task<> StageWebSocketClient::ReceiveLoopAsync(std::shared_ptr<WebSocket> connection) {
    while (!connection->HasEnded()) {
        co_await Turn();  // one batch in each frame, however fast the server sends
        co_await Until([&] { return connection->HasEvents() || connection->HasEnded(); });
        for (const SocketEvent& event : connection->TakeEvents()) {
            // Compared for each event, since a handler may close or reconnect in the middle of a
            // batch.
            if (connection == socket) Handle(event);
        }
    }
}

void StageWebSocketClient::Handle(const SocketEvent& event) {
    switch (event.Type) {
        case SocketEvent::Kind::Opened:
            state = WebSocketState::Open;
            return OnOpen.Raise();
        case SocketEvent::Kind::Binary:
            if (event.Data.starts_with(PingOpcode)) return OrrivantLog::Log(Tag, "Received ping frame (unexpected)");
            [[fallthrough]];
        case SocketEvent::Kind::Text:
            // Messages that arrive once CloseAsync has begun are dropped here.
            if (state == WebSocketState::Open) OnMessage.Raise(event.Data);
            return;
        case SocketEvent::Kind::Closed: {
            if (state == WebSocketState::Closing) return HandleClose("Receive loop ended");
            const std::string status = CloseStatusName(event.CloseCode);
            OrrivantLog::Log(Tag, fmt::format("Received close frame: {0}", status));
            return HandleClose(status.empty() ? "Connection closed by server" : status);
        }
        case SocketEvent::Kind::Failed:
            return HandleFailure(event.Data);
    }
}

// A failed attempt raises only OnError, a failure during closing raises OnError and then OnClose,
// and the loss of an open connection raises only OnClose.
void StageWebSocketClient::HandleFailure(const std::string& message) {
    if (state == WebSocketState::Connecting) {
        OrrivantLog::LogError(Tag, "Connection failed: " + message);
        state = WebSocketState::Closed;
        OnError.Raise("Connection Failed: " + message);
    } else if (state == WebSocketState::Closing) {
        OrrivantLog::LogError(Tag, "Close error: " + message);
        OnError.Raise("Close Error: " + message);
        HandleClose("Receive loop ended");
    } else {
        OrrivantLog::Log(Tag, "WebSocket error: " + message);
        HandleClose("WebSocket error: " + message);
    }
}

void StageWebSocketClient::HandleClose(const std::string& reason) {
    // The state changes before the signal, so a second close of the same connection is silent and
    // a handler may call ConnectAsync at once.
    if (std::exchange(state, WebSocketState::Closed) == WebSocketState::Closed) return;
    OrrivantLog::Log(Tag, "Handling connection close: " + reason);
    OnClose.Raise(reason);
}

Task<> StageWebSocketClient::CloseAsync() {
    if (state == WebSocketState::Closed || state == WebSocketState::Closing) co_return;
    state = WebSocketState::Closing;
    OrrivantLog::Log(Tag, "Closing WebSocket...");
    // Connecting and Open imply a socket, so no null check is needed.
    const std::shared_ptr<WebSocket> connection = socket;
    if (connection->State() == SocketState::Connecting) connection->Abort(OwnCloseReason);
    connection->Close(OwnCloseReason);
    co_await Until([&] { return connection->HasEnded(); });
    if (connection == socket) {  // else another connect has begun meanwhile
        state = WebSocketState::Closed;
        socket.reset();
        // Only the error text of SendTextAsync shows this: "None" before any connection was closed
        // this way, "null" afterwards.
        stateWithoutSocket = "null";
    }
    OrrivantLog::Log(Tag, "CloseAsync finished");
}

Task<> StageWebSocketClient::SendTextAsync(std::string data) {
    const std::shared_ptr<WebSocket> connection = socket;
    if (!connection || connection->State() != SocketState::Open) {
        Fail("WebSocket is not open. State: {}", connection ? NameOf(connection->State()) : stateWithoutSocket);
    }
    const std::int64_t number = connection->Send(std::move(data));
    co_await Until([&] { return connection->WasSent(number) || connection->HasEnded(); });
    // Checked before the failure, so a message that went out just before the connection ended
    // counts as sent.
    if (connection->WasSent(number)) co_return;
    OrrivantLog::LogError(Tag, "Send error: " + connection->Failure());
    OnError.Raise("Send Error: " + connection->Failure());
    throw Error(connection->Failure());
}

}  // namespace social
