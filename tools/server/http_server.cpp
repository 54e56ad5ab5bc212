#include "server/http_server.h"

#include <boost/asio/ip/tcp.hpp>
#include <boost/asio/steady_timer.hpp>
#include <boost/beast/core/flat_buffer.hpp>
#include <boost/beast/http.hpp>
#include <thread>

#include "base/core/error.h"
#include "base/text/text.h"

namespace asio = boost::asio;
namespace http = boost::beast::http;
using Tcp = asio::ip::tcp;
using ErrorCode = boost::system::error_code;

namespace {

// Answers the requests of one connection in turn. The pending operation owns it.
class Connection : public std::enable_shared_from_this<Connection> {
public:
    Connection(Tcp::socket socket, const HttpServer::Handler& handler)
        : socket(std::move(socket)), delay(this->socket.get_executor()), handler(handler) {}

    void Read() {
        request = {};
        http::async_read(socket, buffer, request, [self = shared_from_this()](ErrorCode error, std::size_t) {
            if (!error) self->Answer();
        });
    }

private:
    void Answer() {
        HttpRequest given{.Method = std::string(request.method_string()),
                          .Target = std::string(request.target()),
                          .Body = std::move(request.body())};
        for (const auto& header : request) {
            given.Headers[LowerCase(std::string(header.name_string()))] = std::string(header.value());
        }
        HttpAnswer answer = handler(given);

        response = {};
        response.result(static_cast<unsigned>(answer.Status));
        response.set(http::field::content_type, answer.ContentType);
        response.keep_alive(request.keep_alive());
        if (answer.Status != 204 && answer.Status != 304) response.body() = std::move(answer.Body);
        response.prepare_payload();

        delay.expires_after(std::chrono::milliseconds(std::lround(answer.DelaySeconds * 1000)));
        delay.async_wait([self = shared_from_this()](ErrorCode) { self->Write(); });
    }

    void Write() {
        http::async_write(socket, response, [self = shared_from_this()](ErrorCode error, std::size_t) {
            if (!error && self->response.keep_alive()) self->Read();
        });
    }

    Tcp::socket socket;
    asio::steady_timer delay;
    const HttpServer::Handler& handler;
    boost::beast::flat_buffer buffer;
    http::request<http::string_body> request;
    http::response<http::string_body> response;
};

}  // namespace

struct HttpServer::State {
    void Accept() {
        Acceptor.async_accept([this](ErrorCode error, Tcp::socket socket) {
            if (!error) std::make_shared<Connection>(std::move(socket), Handle)->Read();
            Accept();
        });
    }

    Handler Handle;
    asio::io_context Context{1};
    Tcp::acceptor Acceptor{Context};
    std::thread Thread;
};

HttpServer::HttpServer(int port) : state(std::make_unique<State>()) {
    try {
        const Tcp::endpoint address(asio::ip::address_v4::loopback(), static_cast<unsigned short>(port));
        state->Acceptor = Tcp::acceptor(state->Context, address);
    } catch (const boost::system::system_error& error) {
        Fail("cannot listen on port {}: {}", port, error.code().message());
    }
}

HttpServer::~HttpServer() {
    state->Context.stop();
    if (state->Thread.joinable()) state->Thread.join();
}

int HttpServer::Port() const { return state->Acceptor.local_endpoint().port(); }

void HttpServer::Start(Handler handler) {
    state->Handle = std::move(handler);
    state->Accept();
    state->Thread = std::thread([this] { state->Context.run(); });
}
