// A request and its answer, apart from the socket that carries them.
#pragma once

#include <map>
#include <string>

struct HttpRequest {
    std::string Method = "POST";
    std::string Target;                          // the path with its query
    std::map<std::string, std::string> Headers;  // names in lower case
    std::string Body;
    int Socket = 0;  // if it asks for a WebSocket, the number that this will have; the status 101 grants it
};

// What the server does with one of its WebSockets.
struct SocketOrder {
    int Socket = 0;
    std::string Text;     // a message to send
    bool IsDrop = false;  // cuts the connection instead
    double DelaySeconds = 0;
};

struct HttpAnswer {
    int Status = 200;
    std::string Body;
    std::string ContentType = "application/json";
    double DelaySeconds = 0;  // before it is sent
};
