// A request and its answer, apart from the socket that carries them.
#pragma once

#include <map>
#include <string>

struct HttpRequest {
    std::string Method = "POST";
    std::string Target;                          // the path with its query
    std::map<std::string, std::string> Headers;  // names in lower case
    std::string Body;
};

struct HttpAnswer {
    int Status = 200;
    std::string Body;
    std::string ContentType = "application/json";
    double DelaySeconds = 0;  // before it is sent
};
