/*
 * One thread runs the io_context, and the connections, the socket map and the handlers are used on
 * it, so none of them needs a lock here. A connection reads a request, has OnRequest answer it,
 * waits out the delay, writes the answer and reads the next. The status 101 turns it into a
 * WebSocket instead, which passes its messages to OnMessage until reading fails. Carry brings
 * orders from other threads into the context, where CarryNow finds their connection by number.
 */
#include "server/http_server.h"

#include <boost/asio/steady_timer.hpp>
#include <boost/beast/core/buffers_to_string.hpp>
#include <boost/beast/core/flat_buffer.hpp>
#include <boost/beast/http.hpp>
#include <boost/beast/websocket/rfc6455.hpp>
#include <boost/beast/websocket/stream.hpp>
#include <deque>
#include <thread>

#include "base/core/error.h"
#include "base/text/text.h"
#include "engine/network/socket_stream.h"

namespace asio = boost::asio;
namespace http = boost::beast::http;
namespace websocket = boost::beast::websocket;
using Tcp = asio::ip::tcp;
using ErrorCode = boost::system::error_code;

static constexpr std::uint64_t LargestBody = 64 << 20;  // Beast's own limit of 1 MB is too little for a saved game

static std::chrono::milliseconds DurationOf(double seconds) {
    return std::chrono::milliseconds(std::lround(seconds * 1000));
}

// The order of the members matters at the end: Context is destroyed before Tls, Sockets and
// Handle, and drops the pending operations with their connections while what these refer to still
// exists.
struct HttpServer::State {
    void Accept();
    void CarryNow(SocketOrder order);

    Handlers Handle;
    // Weak, so that an entry does not keep a connection alive once its operations have ended.
    std::map<int, std::weak_ptr<Connection>> Sockets;
    int LastSocket = 0;
    std::optional<asio::ssl::context> Tls;
    asio::io_context Context{1};
    Tcp::acceptor Acceptor{Context};
    asio::steady_timer AcceptAgain{Context};
    std::thread Thread;
};

// Answers the requests of one connection in turn, until one of them makes it a WebSocket. The pending operations own
// it.
class HttpServer::Connection : public std::enable_shared_from_this<Connection> {
public:
    Connection(Tcp::socket socket, State& server)
        : server(server), stream(std::move(socket), server.Tls ? &*server.Tls : nullptr), delay(server.Context) {}

    void Start() {
        stream.next_layer().Handshake(asio::ssl::stream_base::server, [self = shared_from_this()](ErrorCode error) {
            if (!error) self->ReadRequest();
        });
    }

    void Carry(SocketOrder order) {
        if (order.IsDrop) return stream.next_layer().Close();
        outgoing.push_back(std::move(order.Text));
        // The message being written stays at the front until it is sent, so a size of 1 means that
        // no write is running. Otherwise WriteMessage goes on to this one by itself.
        if (outgoing.size() == 1) WriteMessage();
    }

private:
    void ReadRequest() {
        // A parser serves a single message, so each request gets a new one. The buffer stays, as
        // it may already hold the start of the next request.
        parser.emplace().body_limit(LargestBody);
        http::async_read(stream.next_layer(), buffer, *parser,
                         [self = shared_from_this()](ErrorCode error, std::size_t) {
                             if (error) return;
                             self->request = self->parser->release();
                             self->Answer();
                         });
    }

    void Answer() {
        // Numbers start at 1, which leaves 0 to mean that no WebSocket was asked for.
        number = websocket::is_upgrade(request) ? ++server.LastSocket : 0;
        HttpRequest given{.Method = std::string(request.method_string()),
                          .Target = std::string(request.target()),
                          .Body = std::move(request.body()),
                          .Socket = number};
        for (const auto& header : request) {
            // Lower case makes lookups independent of how the client writes a name. Of repeated
            // headers, the last one counts.
            given.Headers[LowerCase(std::string(header.name_string()))] = std::string(header.value());
        }
        HttpAnswer answer = server.Handle.OnRequest(given);

        // A timer leaves the only thread free for other connections, where sleeping would hold up
        // all of them.
        delay.expires_after(DurationOf(answer.DelaySeconds));
        delay.async_wait([self = shared_from_this(), answer = std::move(answer)](ErrorCode) mutable {
            // A 101 for a request that asked for no WebSocket is written as an ordinary answer.
            if (answer.Status == 101 && self->number != 0) return self->Upgrade();
            self->WriteAnswer(std::move(answer));
        });
    }

    void WriteAnswer(HttpAnswer answer) {
        response = {};
        response.result(static_cast<unsigned>(answer.Status));
        response.set(http::field::content_type, answer.ContentType);
        response.keep_alive(request.keep_alive());
        // HTTP allows no body with a 1xx status, 204 or 304, so one that was given is left out.
        if (answer.Status >= 200 && answer.Status != 204 && answer.Status != 304)
            response.body() = std::move(answer.Body);
        response.prepare_payload();
        http::async_write(stream.next_layer(), response, [self = shared_from_this()](ErrorCode error, std::size_t) {
            // Without keep-alive no new operation starts, so the last owner goes and the
            // connection closes with it.
            if (!error && self->response.keep_alive()) self->ReadRequest();
        });
    }

    void Upgrade() {
        stream.async_accept(request, [self = shared_from_this()](ErrorCode error) {
            // OnRequest has already been told the number, so its end is reported even if the
            // handshake fails. Erasing a number that was never entered does nothing.
            if (error) return self->EndSocket();
            self->server.Sockets[self->number] = self;
            self->ReadMessage();
        });
    }

    void ReadMessage() {
        // Reading appends to the buffer, so without this each message would begin with the
        // previous one.
        buffer.clear();
        stream.async_read(buffer, [self = shared_from_this()](ErrorCode error, std::size_t) {
            if (error) return self->EndSocket();
            self->server.Handle.OnMessage(self->number, boost::beast::buffers_to_string(self->buffer.data()));
            self->ReadMessage();
        });
    }

    // Beast takes one write at a time.
    void WriteMessage() {
        // The write refers to the text in the deque without copying it. Adding at the back leaves
        // the front in place, and it is removed only when the write is done.
        stream.async_write(asio::buffer(outgoing.front()), [self = shared_from_this()](ErrorCode error, std::size_t) {
            if (error) return;
            self->outgoing.pop_front();
            if (!self->outgoing.empty()) self->WriteMessage();
        });
    }

    void EndSocket() {
        server.Sockets.erase(number);
        server.Handle.OnSocketEnded(number);
    }

    State& server;
    websocket::stream<SocketStream, false> stream;
    asio::steady_timer delay;
    boost::beast::flat_buffer buffer;
    std::optional<http::request_parser<http::string_body>> parser;
    http::request<http::string_body> request;
    http::response<http::string_body> response;
    int number = 0;  // of the WebSocket
    std::deque<std::string> outgoing;
};

void HttpServer::State::Accept() {
    Acceptor.async_accept([this](ErrorCode error, Tcp::socket socket) {
        if (!error) {
            std::make_shared<Connection>(std::move(socket), *this)->Start();
            return Accept();
        }
        // With no file left to open, the next accept would fail at once too.
        AcceptAgain.expires_after(DurationOf(0.1));
        AcceptAgain.async_wait([this](ErrorCode) { Accept(); });
    });
}

void HttpServer::State::CarryNow(SocketOrder order) {
    const auto found = Sockets.find(order.Socket);
    // The socket may have closed while the order waited, and the order is then dropped.
    if (found == Sockets.end()) return;
    if (const std::shared_ptr<Connection> connection = found->second.lock()) connection->Carry(std::move(order));
}

HttpServer::HttpServer(int port, const std::optional<Certificate>& certificate) : state(std::make_unique<State>()) {
    if (certificate) {
        asio::ssl::context& tls = state->Tls.emplace(asio::ssl::context::tls_server);
        tls.use_certificate_chain_file(certificate->File.string());
        tls.use_private_key_file(certificate->KeyFile.string(), asio::ssl::context::pem);
    }
    try {
        const Tcp::endpoint address(asio::ip::address_v4::loopback(), static_cast<unsigned short>(port));
        // This binds and listens at once, so a port in use shows before Start, and Port can tell
        // which one the system chose for 0.
        state->Acceptor = Tcp::acceptor(state->Context, address);
    } catch (const boost::system::system_error& error) {
        Fail("cannot listen on port {}: {}", port, error.code().message());
    }
}

HttpServer::~HttpServer() {
    state->Context.stop();
    // The thread uses the state, so it must end before the state goes. It is not joinable if Start
    // was never called.
    if (state->Thread.joinable()) state->Thread.join();
}

int HttpServer::Port() const { return state->Acceptor.local_endpoint().port(); }

void HttpServer::Start(Handlers handlers) {
    state->Handle = std::move(handlers);
    // The accept must be pending before the thread starts, because run returns at once when there
    // is no work.
    state->Accept();
    state->Thread = std::thread([server = state.get()] { server->Context.run(); });
}

void HttpServer::Carry(SocketOrder order) {
    State* const server = state.get();
    // Posting, even from the network thread, delays the order until the running handler has
    // returned.
    if (order.DelaySeconds <= 0) return asio::post(server->Context, [server, order] { server->CarryNow(order); });
    const auto timer = std::make_shared<asio::steady_timer>(server->Context, DurationOf(order.DelaySeconds));
    // The handler holds the timer, which would otherwise be destroyed on return and cancel the
    // wait.
    timer->async_wait([server, order, timer](ErrorCode) { server->CarryNow(order); });
}
