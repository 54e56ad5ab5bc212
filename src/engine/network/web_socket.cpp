/*
 * Runs a WebSocket connection on a thread of its own and hands its events to the main thread.
 * Calls from the main thread are posted to the worker's context, so the connection itself is
 * touched by one thread; events come back through a list under a mutex, and TakeEvents turns them
 * into the socket's state. On the thread, each step starts the next: look up the name, connect,
 * TLS, upgrade, then a loop of reads beside a queue of writes. Failures and closes meet in End,
 * which reports one last event. Abort is where the main thread lets go of the worker.
 */
#include "engine/network/web_socket.h"

#include <algorithm>
#include <atomic>
#include <boost/asio/connect.hpp>
#include <boost/asio/steady_timer.hpp>
#include <boost/beast/core/buffers_to_string.hpp>
#include <boost/beast/core/flat_buffer.hpp>
#include <boost/beast/websocket/stream.hpp>
#include <deque>
#include <mutex>
#include <optional>

#include "base/core/error.h"
#include "engine/network/network.h"
#include "engine/network/socket_stream.h"

namespace asio = boost::asio;
namespace websocket = boost::beast::websocket;
using Tcp = asio::ip::tcp;
using ErrorCode = boost::system::error_code;
using namespace std::chrono_literals;

namespace {

// Covers connecting, TLS and the upgrade together. The name lookup comes before it and is not
// limited by it.
constexpr auto ConnectLimit = 30s;
constexpr auto SilenceLimit = 60s;  // a ping goes out after half of it
constexpr std::size_t LongestMessage = 8 << 20, MostUnreadBytes = 16 << 20;
constexpr int BufferSize = 65536;
constexpr const char* NoLine = "there is no line";

struct Address {
    bool IsSecure = false;
    std::string Authority, Host, Port, Target;
};

// The messages leave the address out, because it may hold a token.
Address ParseAddress(std::string_view url) {
    Address address{.IsSecure = url.starts_with("wss://")};
    if (!address.IsSecure && !url.starts_with("ws://")) Fail("there is no ws or wss address to connect to");
    // Control characters count as well, since a line break would end the request line early. As a
    // signed char, bytes above 127 would be negative and be refused too.
    if (std::ranges::any_of(url, [](unsigned char letter) { return letter <= ' '; })) {
        Fail("the address contains white space");
    }
    url.remove_prefix(url.find("//") + 2);
    // Without a path or query the search finds nothing, and the minimum turns that into the whole
    // rest.
    const std::size_t end = std::min(url.find_first_of("/?"), url.size());
    address.Authority = url.substr(0, end);
    address.Target = url.substr(end);
    if (!address.Target.starts_with('/')) address.Target.insert(0, "/");

    // In "[::1]" the last colon is part of the address, which the closing bracket at the end gives
    // away; in "[::1]:80" it starts the port.
    const std::size_t colon = address.Authority.rfind(':');
    const bool hasPort = colon != std::string::npos && !address.Authority.ends_with(']');
    address.Host = hasPort ? address.Authority.substr(0, colon) : address.Authority;
    address.Port = hasPort ? address.Authority.substr(colon + 1) : address.IsSecure ? "443" : "80";
    if (address.Host.starts_with('[')) address.Host = address.Host.substr(1, address.Host.size() - 2);  // IPv6
    return address;
}

}  // namespace

// Owned by the thread as well, which may outlive the WebSocket while it looks up a name.
class WebSocket::Worker {
public:
    Worker(std::string url, Headers headers, std::string trustedCertificate)
        : url(std::move(url)), headers(std::move(headers)), trustedCertificate(std::move(trustedCertificate)) {}

    // --- Called on the main thread

    std::atomic<bool> HasEvents = false;
    std::atomic<std::int64_t> SentCount = 0;

    // The flag is cleared under the same lock under which Report sets it, so an event that arrives
    // meanwhile is either taken now or raises the flag again.
    std::vector<SocketEvent> TakeEvents() {
        const std::lock_guard lock(mutex);
        HasEvents = false;
        unreadBytes = 0;
        return std::exchange(events, {});
    }

    void Send(std::string text) {
        asio::post(context, [this, text = std::move(text)]() mutable {
            outgoing.push_back(std::move(text));
            // The message being written stays at the front until it is done, so a size of 1 means
            // that no write was under way. Otherwise the running write goes on to this one.
            if (outgoing.size() == 1) WriteNext();
        });
    }

    void Close(std::string reason) {
        asio::post(context, [this, reason = std::move(reason)] {
            closeReason = reason;
            // With messages still queued, WriteNext reaches the close after the last of them.
            if (outgoing.empty()) WriteNext();
        });
    }

    // Returns false if the thread is looking up a name, which cannot be interrupted.
    bool Stop() {
        // A stopped context stays stopped, so a run() that begins after this returns at once.
        context.stop();
        return phase.exchange(Phase::Stopped) != Phase::LookingUp;
    }

    // --- The thread

    void Run() {
        try {
            address = ParseAddress(url);
            if (!Enter(Phase::Starting, Phase::LookingUp)) return;
            // Blocks the thread until the name is resolved. If Stop came meanwhile, the next Enter
            // fails and the thread leaves without connecting.
            const Tcp::resolver::results_type endpoints = Tcp::resolver(context).resolve(address.Host, address.Port);
            if (!Enter(Phase::LookingUp, Phase::Running)) return;
            Prepare();
            Connect(endpoints);
            context.run();
            // After Stop the connection is still open here; after End this second close does
            // nothing.
            stream->next_layer().Close();
        } catch (const std::exception& error) {
            // Also catches a bad address or header and a failed lookup, which can come before
            // there is a stream.
            End({.Data = error.what()});
        }
    }

private:
    enum class Phase { Starting, LookingUp, Running, Stopped };

    // Moves on only if the phase is still `from`. Stop sets Stopped at any moment, and since no
    // step starts from Stopped, it is final.
    bool Enter(Phase from, Phase to) { return phase.compare_exchange_strong(from, to); }

    void Prepare() {
        if (address.IsSecure) {
            tls.emplace(asio::ssl::context::tls_client);
            SSL_CTX_set_min_proto_version(tls->native_handle(), TLS1_2_VERSION);
            tls->set_default_verify_paths();
            if (!trustedCertificate.empty()) tls->load_verify_file(trustedCertificate);
            tls->set_verify_mode(asio::ssl::verify_peer);
            tls->set_verify_callback(asio::ssl::host_name_verification(address.Host));
        }
        stream.emplace(Tcp::socket(context), tls ? &*tls : nullptr);
        // An error here means that Host is not a numeric address. Server name indication is
        // defined for names alone, so it is left out for addresses.
        ErrorCode isName;
        asio::ip::make_address(address.Host, isName);
        if (tls && isName) SSL_set_tlsext_host_name(stream->next_layer().Tls(), address.Host.c_str());

        for (const auto& [name, value] : headers) {
            // A line break would end the header early and start another one.
            if ((name + value).find_first_of("\r\n") != std::string::npos)
                Fail("the header '{}' has a line break", name);
        }
        stream->set_option(websocket::stream_base::decorator([this](websocket::request_type& request) {
            // `set` replaces a field of the same name, so of two equal names the later one is
            // sent.
            for (const auto& [name, value] : headers) request.set(name, value);
        }));
        stream->set_option(websocket::stream_base::timeout{ConnectLimit, SilenceLimit, true});
        stream->read_message_max(LongestMessage);
        // Each message goes out as a single frame, whatever its length.
        stream->auto_fragment(false);
        stream->write_buffer_bytes(BufferSize);
    }

    void Connect(const Tcp::resolver::results_type& endpoints) {
        // Runs until Upgrade cancels it; cancelling calls the handler with an error, which is why
        // only a wait without one ends the connection.
        deadline.expires_after(ConnectLimit);
        deadline.async_wait([this](ErrorCode cancelled) {
            if (!cancelled) End({.Data = "the server does not answer"});
        });
        asio::async_connect(stream->next_layer().Tcp(), endpoints, [this](ErrorCode error, const Tcp::endpoint&) {
            if (Failed(error)) return;
            stream->next_layer().Handshake(asio::ssl::stream_base::client, [this](ErrorCode error) {
                if (!Failed(error)) Upgrade();
            });
        });
    }

    void Upgrade() {
        stream->async_handshake(address.Authority, address.Target, [this](ErrorCode error) {
            if (Failed(error)) return;
            deadline.cancel();
            // Reported before the first read, so Opened precedes every message.
            Report({.Type = SocketEvent::Kind::Opened});
            Read();
        });
    }

    void Read() {
        stream->async_read(incoming, [this](ErrorCode error, std::size_t) {
            if (error == websocket::error::closed) return EndAsClosed();
            if (error && isClosing) return;  // the closing handshake reports how it ended
            if (Failed(error)) return;
            // The text is copied out before the buffer is cleared for the next message. Even the
            // message that exceeds the limit is delivered, followed by the final event.
            const bool isRead =
                Report({.Type = stream->got_text() ? SocketEvent::Kind::Text : SocketEvent::Kind::Binary,
                        .Data = boost::beast::buffers_to_string(incoming.data())});
            incoming.clear();
            if (!isRead) return End({.Data = "the server sends more than can be read"});
            Read();
        });
    }

    // Beast takes one write at a time.
    void WriteNext() {
        // The text must stay in place while it is written, so it is removed in the handler. Adding
        // to the back of a deque does not move the front.
        if (!outgoing.empty()) {
            stream->async_write(asio::buffer(outgoing.front()), [this](ErrorCode error, std::size_t) {
                if (error == asio::error::operation_aborted || Failed(error)) return;  // the read reports a close
                ++SentCount;
                outgoing.pop_front();
                WriteNext();
            });
        } else if (closeReason && !std::exchange(isClosing, true)) {
            // Reached once the queue is empty, and once at most, because `isClosing` is set on the
            // way in.
            stream->async_close({websocket::close_code::normal, *closeReason}, [this](ErrorCode error) {
                if (!Failed(error)) EndAsClosed();
            });
        }
    }

    // Besides answering, it ends the connection on an error, so the caller just returns.
    bool Failed(ErrorCode error) {
        if (error) End({.Data = error.message()});
        return error.failed();
    }

    void EndAsClosed() { End({.Type = SocketEvent::Kind::Closed, .CloseCode = stream->reason().code}); }

    void End(SocketEvent last) {
        // The first cause wins. Closing the socket makes other operations fail, and their errors
        // must not be reported as well.
        if (std::exchange(hasEnded, true)) return;
        if (stream) stream->next_layer().Close();
        context.stop();
        Report(std::move(last));
    }

    // Returns false if the main thread has fallen too far behind.
    bool Report(SocketEvent event) {
        const std::lock_guard lock(mutex);
        // The size of the event itself is counted, so a flood of empty messages reaches the limit
        // too.
        unreadBytes += sizeof(event) + event.Data.size();
        events.push_back(std::move(event));
        HasEvents = true;
        return unreadBytes <= MostUnreadBytes;
    }

    const std::string url;
    const Headers headers;
    const std::string trustedCertificate;
    Address address;
    std::atomic<Phase> phase = Phase::Starting;

    // Guards the two members below. The ones from `incoming` to `hasEnded` need no lock, as they
    // are used on the thread alone.
    std::mutex mutex;
    std::vector<SocketEvent> events;
    std::size_t unreadBytes = 0;

    boost::beast::flat_buffer incoming;
    std::deque<std::string> outgoing;
    std::optional<std::string> closeReason;
    bool isClosing = false, hasEnded = false;

    // The stream refers to both the TLS context and the io_context, and members are destroyed in
    // reverse order, so it has to stay last.
    std::optional<asio::ssl::context> tls;
    asio::io_context context{1};
    asio::steady_timer deadline{context};
    std::optional<websocket::stream<SocketStream, false>> stream;
};

WebSocket::WebSocket(Network& network, std::string url, Headers headers)
    : network(network),
      worker(std::make_shared<Worker>(std::move(url), std::move(headers), network.TrustedCertificate)),
      realTime(network.KeepRealTime()) {
    // Offline, no thread starts; HasEvents is then true at once, and TakeEvents reports the
    // failure. The thread gets its own pointer to the worker, which keeps it alive after a detach.
    if (network.IsOnline()) thread = std::thread([worker = worker] { worker->Run(); });
}

WebSocket::~WebSocket() { Abort("the socket was released"); }

// A lost line counts as an event although the worker has none, so that the caller comes to
// TakeEvents and learns of it.
bool WebSocket::HasEvents() const {
    return !HasEnded() && (worker->HasEvents || !network.IsOnline() || !thread.joinable());
}

std::vector<SocketEvent> WebSocket::TakeEvents() {
    if (!HasEvents()) return {};
    // Events still unread in the worker are dropped when the line is gone; the caller gets this
    // one failure instead.
    if (!network.IsOnline() || !thread.joinable()) {
        Abort(NoLine);
        return {{.Data = NoLine}};
    }
    std::vector<SocketEvent> events = worker->TakeEvents();
    for (const SocketEvent& event : events) {
        if (event.Type == SocketEvent::Kind::Opened) {
            state = SocketState::Open;
        } else if (event.Type == SocketEvent::Kind::Failed) {
            Abort(event.Data);
        } else if (event.Type == SocketEvent::Kind::Closed) {
            Abort("the connection was closed");
            // Abort has just set Aborted, so this must come after it.
            state = SocketState::Closed;
        }
    }
    return events;
}

std::int64_t WebSocket::Send(std::string text) {
    if (state != SocketState::Open) Fail("the socket is not open");
    worker->Send(std::move(text));
    // Numbers start at 1 and the worker writes in order, so message 3 is out once SentCount has
    // reached 3.
    return ++queuedCount;
}

bool WebSocket::WasSent(std::int64_t number) const { return worker->SentCount >= number; }

void WebSocket::Close(std::string reason) {
    if (state != SocketState::Open) return;
    // From here on Send fails, so nothing can be queued behind the close.
    state = SocketState::CloseSent;
    worker->Close(std::move(reason));
}

void WebSocket::Abort(std::string reason) {
    // Keeps the first reason: the destructor's call changes nothing on a socket that has already
    // ended.
    if (HasEnded()) return;
    state = SocketState::Aborted;
    failure = std::move(reason);
    realTime.reset();
    if (!thread.joinable()) return;
    // A stopped thread leaves soon and can be joined. One inside a name lookup could block the
    // main thread for long, so it is left to finish alone.
    if (worker->Stop()) {
        thread.join();
    } else {
        thread.detach();
    }
}
