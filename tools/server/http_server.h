// Serves HTTP and WebSockets on 127.0.0.1 from a thread of its own, until it is destroyed.
#pragma once

#include <functional>
#include <memory>
#include <optional>

#include "server/certificate.h"
#include "server/http.h"

class HttpServer {
public:
    // They are called on the server's thread.
    struct Handlers {
        std::function<HttpAnswer(const HttpRequest&)> OnRequest;
        std::function<void(int socket, const std::string& text)> OnMessage;
        std::function<void(int socket)> OnSocketEnded;
    };

    // Port 0 takes a free one. Fails if the port is taken. With a certificate it speaks TLS only.
    HttpServer(int port, const std::optional<Certificate>& certificate);
    ~HttpServer();

    int Port() const;
    void Start(Handlers handlers);
    void Carry(SocketOrder order);  // from any thread; a socket that has ended ignores it

private:
    struct State;
    class Connection;
    std::unique_ptr<State> state;
};
