// Requests to web servers, several at once, sent from a thread of their own:
//
//     const WebAnswer answer = co_await The<Network>().Ask(life, {.Url = "https://...", .TimeOut = 10});
//     auto answer = The<Network>().Send({.Url = "https://...", .Headers = {{"GameID", id}}});
//
// The answer of Send fills in as frames pass. Whoever waits looks at it each frame and keeps it for as long as it
// matters: a request whose answer nobody holds any more is given up.
#pragma once

#include <cstdint>
#include <filesystem>
#include <map>
#include <memory>
#include <string>
#include <utility>
#include <vector>

#include "base/tasks/task.h"

struct WebRequest {
    std::string Url, Method = "GET";
    std::vector<std::pair<std::string, std::string>> Headers;  // sent in this order
    std::string Body;                                          // sent as it is
    int TimeOut = 0;                                           // whole seconds for all of it; 0: none
    int Patience = 30;                                         // whole seconds in which nothing comes; 0: any number
    std::filesystem::path File;  // a download: appears there when it is complete, instead of in the text
    // Of that file, in bytes and in hex: any other is a DataError. When the line breaks, what has come is kept beside
    // it, and the next request goes on from there.
    std::int64_t Size = 0;  // 0: nobody knows
    std::string Sha256;
};

enum class WebResult {
    InProgress,
    Success,
    ConnectionError,  // not reached, too late, or broken off
    ProtocolError,    // status 400 and up
    DataError,        // arrived, but could not be unpacked or written, or is not what was asked for
};

struct WebAnswer {
    WebResult Result = WebResult::InProgress;
    int Status = 0;
    std::string Error, Text;
    std::map<std::string, std::string> Headers;  // names in lower case
    std::int64_t Received = 0;                   // bytes of the file, those of earlier requests too

    bool IsDone() const { return Result != WebResult::InProgress; }
    bool Succeeded() const { return Result == WebResult::Success; }
};

class Network {
public:
    Network();
    ~Network();  // gives up what is under way
    Network(const Network&) = delete;
    Network& operator=(const Network&) = delete;

    std::shared_ptr<const WebAnswer> Send(WebRequest request);
    Task<WebAnswer> Ask(Scope& scope, WebRequest request);  // ends with the answer, whichever it is

    // Without a line nothing is reached, and what is under way breaks off.
    void SetHasLine(bool has) { hasLine = has; }

    bool IsBusy() const { return !underWay.empty(); }

    // Once per frame: brings the answers up to date.
    void Update();

private:
    struct Transfer;
    struct Worker;

    bool hasLine = true;
    std::vector<std::pair<std::shared_ptr<WebAnswer>, std::shared_ptr<Transfer>>> underWay;
    std::unique_ptr<Worker> worker;
};
