// A TCP connection with or without TLS, as one stream type for Boost.Beast. It erases the types of buffers and
// handlers, so that Beast and OpenSSL's templates are each compiled once. This header is still slow to compile: only
// the WebSocket client and the development server include it. All calls must come from the thread that runs the
// socket's context.
#pragma once

#include <utility>

#include <boost/asio/ip/tcp.hpp>
#include <boost/asio/post.hpp>
#include <boost/asio/ssl.hpp>
#include <boost/beast/core/buffers_range.hpp>
#include <boost/beast/core/role.hpp>
#include <functional>
#include <memory>
#include <vector>

class SocketStream {
public:
    using Socket = boost::asio::ip::tcp::socket;
    using ErrorCode = boost::system::error_code;
    using executor_type = Socket::executor_type;

    // Without a TLS context the connection is plain.
    SocketStream(Socket tcp, boost::asio::ssl::context* context) : socket(std::make_unique<Socket>(std::move(tcp))) {
        if (context) tls = std::make_unique<boost::asio::ssl::stream<Socket&>>(*socket, *context);
    }

    Socket& Tcp() { return *socket; }
    SSL* Tls() { return tls ? tls->native_handle() : nullptr; }

    // A plain connection has no handshake, and `done` is called at once.
    void Handshake(boost::asio::ssl::stream_base::handshake_type role, std::function<void(ErrorCode)> done) {
        if (!tls) return done({});
        ErrorCode ignored;
        socket->set_option(boost::asio::ip::tcp::no_delay(true), ignored);
        tls->async_handshake(role, std::move(done));
    }

    void Close() {
        ErrorCode ignored;
        socket->close(ignored);
    }

    // --- What Beast asks of a stream

    executor_type get_executor() { return socket->get_executor(); }

    template <class Buffers, class Handler>
    void async_read_some(const Buffers& buffers, Handler&& handler) {
        boost::asio::mutable_buffer first;
        for (const boost::asio::mutable_buffer buffer : boost::beast::buffers_range_ref(buffers)) {
            if (first.size() == 0) first = buffer;
        }
        Read(first, Erased(std::forward<Handler>(handler)));
    }

    template <class Buffers, class Handler>
    void async_write_some(const Buffers& buffers, Handler&& handler) {
        outgoing.resize(std::min(boost::asio::buffer_size(buffers), LargestWrite));
        boost::asio::buffer_copy(boost::asio::buffer(outgoing), buffers);
        Write(Erased(std::forward<Handler>(handler)));
    }

    // Called after the WebSocket's closing handshake, which has already told the peer that nothing more comes.
    template <class Handler>
    friend void async_teardown(boost::beast::role_type, SocketStream& stream, Handler&& handler) {
        stream.Close();
        boost::asio::post(stream.get_executor(),
                          [done = std::forward<Handler>(handler)]() mutable { done(ErrorCode()); });
    }
    friend void beast_close_socket(SocketStream& stream) { stream.Close(); }

private:
    using Done = std::function<void(ErrorCode, std::size_t)>;
    static constexpr std::size_t LargestWrite = 16384;  // one TLS record

    // Beast's handlers cannot be copied, which std::function requires.
    template <class Handler>
    static Done Erased(Handler&& handler) {
        return [held = std::make_shared<std::decay_t<Handler>>(std::forward<Handler>(handler))](
                   ErrorCode error, std::size_t size) { (*held)(error, size); };
    }

    void Read(boost::asio::mutable_buffer buffer, Done done) {
        if (tls) return tls->async_read_some(buffer, std::move(done));
        socket->async_read_some(buffer, std::move(done));
    }
    void Write(Done done) {
        const boost::asio::const_buffer buffer(outgoing.data(), outgoing.size());
        if (tls) return tls->async_write_some(buffer, std::move(done));
        socket->async_write_some(buffer, std::move(done));
    }

    std::unique_ptr<Socket> socket;  // on the heap, so that `tls` still refers to it after a move
    std::unique_ptr<boost::asio::ssl::stream<Socket&>> tls;
    std::vector<char> outgoing;
};
