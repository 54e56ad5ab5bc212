// One WebSocket connection, run on a thread of its own. The main thread polls it:
//
//     WebSocket socket(The<Network>(), "wss://host/path", {{"Authorization", "Bearer x"}});
//     for (const SocketEvent& event : socket.TakeEvents()) ...
//
// The certificate and the host name of a wss address are always verified.
#pragma once

#include <cstdint>
#include <memory>
#include <string>
#include <thread>
#include <utility>
#include <vector>

class Network;

enum class SocketState : std::uint8_t { Connecting, Open, CloseSent, Closed, Aborted };

struct SocketEvent {
    // Closed and Failed are the last event of a connection.
    enum class Kind : std::uint8_t { Opened, Text, Binary, Closed, Failed };

    Kind Type = Kind::Failed;
    std::string Data;   // a whole message, or the reason of a failure
    int CloseCode = 0;  // 0 if the peer sent none
};

class WebSocket {
public:
    using Headers = std::vector<std::pair<std::string, std::string>>;

    // Starts to connect. A script keeps real time until the connection has ended.
    WebSocket(Network& network, std::string url, Headers headers);
    ~WebSocket();  // cuts the connection without waiting for the peer
    WebSocket(const WebSocket&) = delete;
    WebSocket& operator=(const WebSocket&) = delete;

    bool HasEvents() const;
    std::vector<SocketEvent> TakeEvents();

    // As of the events taken so far.
    SocketState State() const { return state; }
    bool HasEnded() const { return state == SocketState::Closed || state == SocketState::Aborted; }
    const std::string& Failure() const { return failure; }

    // Queues a text message and returns its number.
    std::int64_t Send(std::string text);
    bool WasSent(std::int64_t number) const;

    void Close(std::string reason);  // with the status 1000, after the queued messages
    void Abort(std::string reason);  // at once; no more events follow

private:
    class Worker;

    Network& network;
    std::shared_ptr<Worker> worker;
    std::thread thread;
    std::shared_ptr<void> realTime;
    SocketState state = SocketState::Connecting;
    std::string failure;
    std::int64_t queuedCount = 0;
};
