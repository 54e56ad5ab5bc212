// The stand-in for the publisher's backend (docs/server.md). It serves from its construction until it is destroyed.
#pragma once

#include <filesystem>
#include <memory>
#include <optional>
#include <string>

#include "base/files/folder_lock.h"
#include "server/certificate.h"
#include "server/http.h"

class Backend;
class HttpServer;

struct ServerOptions {
    int Port = 8470;  // 0 takes a free one
    std::filesystem::path Data = "build/server";
    std::filesystem::path Answers = "tools/server/answers.json";
    bool UsesTls = false;  // with a certificate that it makes in its data folder
};

class DevelopmentServer {
public:
    explicit DevelopmentServer(const ServerOptions& options);
    ~DevelopmentServer();

    int Port() const;
    std::string Address() const;  // http://127.0.0.1:PORT, or https
    void WriteSettingsFor(const std::filesystem::path& playerFolder) const;
    HttpAnswer Handle(const HttpRequest& request);  // as if it had come over the network

private:
    const FolderLock dataLock;
    const std::optional<Certificate> certificate;
    std::unique_ptr<Backend> backend;
    std::unique_ptr<HttpServer> http;  // last, so that it stops before the backend goes
};
