// The game's one chat connection, and the player's own channel on it. Nothing exists before the first ConnectAsync.
#pragma once

#include <functional>
#include <memory>

#include "services/social/chat/chat_client.h"

namespace social {

// A lost connection is tried again five times, after waits of 2 to 30 seconds of game time.
class OrrivantChat {
public:
    explicit OrrivantChat(Scope& life) : Life(life) {}

    // True if the connection is open at the end. It never fails. A refused connection takes the whole time-out.
    Task<bool> ConnectAsync();

    ChatClient* Client() const { return client.get(); }
    WebSocketState ConnectionState() const { return client ? client->ConnectionState() : WebSocketState::Closed; }
    bool IsOpen() const { return ConnectionState() == WebSocketState::Open; }
    bool IsInitialized() const { return client != nullptr; }
    bool IsAttemptingReconnection() const { return isAttemptingReconnection; }

    Signal<bool> OnConnectionStatusChanged;

    // Tests replace it before the first connect.
    std::function<std::unique_ptr<IWebSocketClient>()> MakeTransport = [] {
        return std::make_unique<StageWebSocketClient>();
    };

    Scope& Life;

private:
    void InitializeWebSocket();
    Task<bool> ConnectAsPlayer(std::string socialId);
    Task<> ConnectInternalAsync(Scope& attempt, std::string url, std::string authToken);
    void HandleChatClientConnectionStatusChanged(const ConnectionStatusEventArgs& status);
    void Reconnect(int attemptsMade);
    Task<> StartReconnectionLoopAsync();
    bool ShouldStopReconnecting() const;
    Task<> WaitBeforeNextAttempt(Scope& token);

    std::unique_ptr<IWebSocketClient> transport;
    std::unique_ptr<ChatClient> client;
    bool isConnecting = false, isAttemptingReconnection = false;
    bool hasOpened = false;  // during the latest connect, also if it has closed again
    int reconnectionAttempts = 0;
    Scope reconnection{"reconnection"};  // ending it cancels the loop
};

// Turns the notices of the player's own channel into the team events. It joins again after each reconnection.
class PersonalNotificationManager {
public:
    explicit PersonalNotificationManager(Scope& life) : Life(life) {}

    // Does nothing if it already listens for the current player. Fails if the chat is not initialized.
    Task<> InitializeAsync();
    void Dispose();

    Scope& Life;

private:
    Task<> ConnectToPersonalChannel(Scope& scope);
    void HandleConnectionStatusChanged(bool isConnected);
    void HandlePersonalMessage(const MessageCreatedEventArgs& args);

    std::string socialId;  // empty while it does not listen
    bool isInitialized = false, isConnecting = false;
    Scope listening{"personal channel"};
};

}  // namespace social
