#include "server/development_server.h"

#include <fmt/format.h>

#include "server/backend.h"
#include "server/http_server.h"

DevelopmentServer::DevelopmentServer(const ServerOptions& options) : http(std::make_unique<HttpServer>(options.Port)) {
    backend = std::make_unique<Backend>(options.Data, options.Answers, Address());
    http->Start([this](const HttpRequest& request) { return Handle(request); });
}

DevelopmentServer::~DevelopmentServer() = default;

int DevelopmentServer::Port() const { return http->Port(); }
std::string DevelopmentServer::Address() const { return fmt::format("http://127.0.0.1:{}", Port()); }

void DevelopmentServer::WriteSettingsFor(const std::filesystem::path& playerFolder) const {
    backend->WriteSettingsFor(playerFolder);
}

HttpAnswer DevelopmentServer::Handle(const HttpRequest& request) { return backend->Handle(request); }
