// A small web server for tests. Each request is answered with exactly the text its handler returns, header included, so
// it can misbehave in every way.
#pragma once

#include <atomic>
#include <boost/asio/io_context.hpp>
#include <boost/asio/ip/tcp.hpp>
#include <functional>
#include <memory>
#include <string>
#include <thread>
#include <vector>

class TestServer {
public:
    // Gets the whole request; runs on a thread of its own for each connection.
    using Handler = std::function<std::string(const std::string& request)>;

    explicit TestServer(Handler handler) : handler(std::move(handler)), listener([this] { Listen(); }) {}
    ~TestServer() {
        closing = true;
        const boost::asio::ip::tcp::iostream waker(acceptor.local_endpoint());  // wakes the listener
        listener.join();
        for (std::thread& connection : connections) connection.join();
    }

    std::string Url(const std::string& path) const {
        return "http://127.0.0.1:" + std::to_string(acceptor.local_endpoint().port()) + path;
    }

private:
    void Listen() {
        while (true) {
            auto stream = std::make_unique<boost::asio::ip::tcp::iostream>();
            acceptor.accept(stream->socket());
            if (closing) return;
            connections.emplace_back([this, stream = std::move(stream)] { Answer(*stream); });
        }
    }

    void Answer(boost::asio::ip::tcp::iostream& stream) {
        std::string request, line;
        std::size_t bodySize = 0;
        while (std::getline(stream, line) && line != "\r") {
            request += line + "\n";
            if (line.starts_with("Content-Length: ")) bodySize = std::stoul(line.substr(16));
        }
        std::string body(bodySize, '\0');
        stream.read(body.data(), static_cast<std::streamsize>(bodySize));
        if (!stream) return;  // the client has given the request up before it was complete
        stream << handler(request + "\r\n" + body) << std::flush;
    }

    Handler handler;
    boost::asio::io_context context;
    boost::asio::ip::tcp::acceptor acceptor{context, {boost::asio::ip::address_v4::loopback(), 0}};
    std::atomic<bool> closing = false;
    std::vector<std::thread> connections;
    std::thread listener;
};
