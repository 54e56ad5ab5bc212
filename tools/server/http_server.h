// Serves HTTP on 127.0.0.1 from a thread of its own, until it is destroyed.
#pragma once

#include <functional>
#include <memory>

#include "server/http.h"

class HttpServer {
public:
    using Handler = std::function<HttpAnswer(const HttpRequest&)>;

    // Port 0 takes a free one. Fails if the port is taken.
    explicit HttpServer(int port);
    ~HttpServer();

    int Port() const;
    void Start(Handler handler);  // the handler is called on the server's thread

private:
    struct State;
    std::unique_ptr<State> state;
};
