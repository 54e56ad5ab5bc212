// Concurrent HTTP requests, run on a worker thread:
//
//     const WebAnswer answer = co_await The<Network>().Ask(life, {.Url = "https://...", .TimeOut = 10});
//     auto answer = The<Network>().Send({.Url = "https://...", .Headers = {{"GameID", id}}});
//
// The WebAnswer that Send returns is updated once per frame. The caller polls it and must keep the pointer: a request
// is cancelled once nobody holds its answer.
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
    int TimeOut = 0;                                           // seconds for the whole request; 0 is no limit
    int Patience = 30;                   // seconds without incoming data before it fails; 0 is no limit
    std::int64_t LongestBody = 8 << 20;  // in bytes, after decompression; a longer answer is a DataError
    std::filesystem::path File;          // if set, the body is downloaded to this file, which appears once complete
    // The expected size in bytes and hex digest of that file; a mismatch is a DataError. After a broken connection the
    // partial download is kept beside the file, and the next request resumes it.
    std::int64_t Size = 0;  // 0 if unknown; otherwise it replaces LongestBody
    std::string Sha256;
};

enum class WebResult {
    InProgress,
    Success,
    ConnectionError,  // unreachable, timed out or interrupted
    ProtocolError,    // status 400 and up
    DataError,        // received, but could not be decompressed or written, or failed verification
};

struct WebAnswer {
    WebResult Result = WebResult::InProgress;
    int Status = 0;
    std::string Error, Text;
    std::map<std::string, std::string> Headers;  // names in lower case
    std::int64_t Received = 0;                   // bytes downloaded, including those of resumed requests

    bool IsDone() const { return Result != WebResult::InProgress; }
    bool Succeeded() const { return Result == WebResult::Success; }
};

class Network {
public:
    Network();
    ~Network();  // cancels pending requests
    Network(const Network&) = delete;
    Network& operator=(const Network&) = delete;

    std::shared_ptr<const WebAnswer> Send(WebRequest request);
    Task<WebAnswer> Ask(Scope& scope, WebRequest request);  // completes on success and on failure

    // While false, new and pending requests fail with a ConnectionError.
    void SetOnline(bool has) { isOnline = has; }

    bool IsOnline() const { return isOnline; }

    // A script keeps real time while the network is busy: while a request is pending, or somebody holds this token.
    std::shared_ptr<void> KeepRealTime() const { return realTimeToken; }
    bool IsBusy() const { return !pending.empty() || realTimeToken.use_count() > 1; }

    std::string TrustedCertificate;  // a PEM file that is trusted beside the system's certificates

    // Once per frame: brings the answers up to date.
    void Update();

private:
    struct Transfer;
    struct Worker;

    void CancelForgotten();

    bool isOnline = true;
    const std::shared_ptr<void> realTimeToken = std::make_shared<char>();
    std::vector<std::pair<std::shared_ptr<WebAnswer>, std::shared_ptr<Transfer>>> pending;
    std::unique_ptr<Worker> worker;
};
