// The chat's transport: one WebSocket connection at a time, with its events on the main thread.
#pragma once

#include <memory>
#include <string>

#include "base/tasks/signal.h"
#include "base/tasks/task.h"
#include "engine/network/web_socket.h"

namespace social {

enum class WebSocketState { Connecting, Open, Closing, Closed };

class IWebSocketClient {
public:
    virtual ~IWebSocketClient() = default;

    Signal<> OnOpen;
    Signal<const std::string&> OnClose;  // once for each connection that was open, with the reason
    Signal<const std::string&> OnError;
    Signal<const std::string&> OnMessage;  // the bytes of a whole message

    virtual WebSocketState State() const = 0;
    virtual Task<> ConnectAsync(std::string url, WebSocket::Headers headers) = 0;  // a failure only raises OnError
    virtual Task<> CloseAsync() = 0;
    virtual Task<> SendTextAsync(std::string data) = 0;  // fails if the socket is not open or breaks
};

class StageWebSocketClient final : public IWebSocketClient {
public:
    ~StageWebSocketClient() override;

    WebSocketState State() const override { return state; }
    Task<> ConnectAsync(std::string url, WebSocket::Headers headers) override;
    Task<> CloseAsync() override;
    Task<> SendTextAsync(std::string data) override;

    Scope Life{"chat transport"};

private:
    Task<> ReceiveLoopAsync(std::shared_ptr<WebSocket> connection);
    void Handle(const SocketEvent& event);
    void HandleFailure(const std::string& message);
    void HandleClose(const std::string& reason);

    std::shared_ptr<WebSocket> socket;
    const char* stateWithoutSocket = "None";
    WebSocketState state = WebSocketState::Closed;
};

}  // namespace social
