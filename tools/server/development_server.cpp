/*
 * The parts are made in the order in which they need each other: the HTTP server takes its port,
 * the backend gets the address with that port, and requests are let in once both can call each
 * other.
 */
#include "server/development_server.h"

#include <fmt/format.h>

#include "base/core/error.h"
#include "server/backend.h"
#include "server/http_server.h"

DevelopmentServer::DevelopmentServer(const ServerOptions& options)
    : dataLock(options.Data),
      certificate(options.UsesTls ? std::optional(EnsureCertificate(options.Data)) : std::nullopt),
      http(std::make_unique<HttpServer>(options.Port, certificate)) {
    // Two servers would overwrite each other's players.
    if (dataLock.IsHeldElsewhere()) Fail("another server is running with the data in {}", options.Data.string());
    // With port 0, the real port is known only now that the HTTP server listens.
    backend = std::make_unique<Backend>(options.Data, options.Answers, Address());
    // This must be set before Start, since the network thread may call it from the first request
    // on.
    backend->CarryOrder = std::bind_front(&HttpServer::Carry, http.get());
    http->Start({.OnRequest = std::bind_front(&Backend::Handle, backend.get()),
                 .OnMessage = std::bind_front(&Backend::HandleChatEvent, backend.get()),
                 .OnSocketEnded = std::bind_front(&Backend::ForgetSocket, backend.get())});
}

// Defined here because the header only declares Backend and HttpServer, and unique_ptr needs the
// whole types to delete them.
DevelopmentServer::~DevelopmentServer() = default;

int DevelopmentServer::Port() const { return http->Port(); }
std::string DevelopmentServer::Address() const {
    return fmt::format("{}://127.0.0.1:{}", certificate ? "https" : "http", Port());
}

void DevelopmentServer::WriteSettingsFor(const std::filesystem::path& playerFolder) const {
    backend->WriteSettingsFor(playerFolder, certificate ? certificate->File : "");
}

HttpAnswer DevelopmentServer::Handle(const HttpRequest& request) { return backend->Handle(request); }
