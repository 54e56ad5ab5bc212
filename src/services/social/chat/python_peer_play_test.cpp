// The WebSocket client over TLS against Debian's python3-websockets.
#include <gtest/gtest.h>

#include <cstdio>

#include "base/core/log.h"
#include "server/certificate.h"
#include "services/social/test_social.h"

namespace social {
namespace {

// Runs the client against a real server in a child process. The handlers turn each signal into one
// line of text in a single queue, so a test checks the order of events as well as their content.
class PythonPeer : public testing::Test, public TestSocial {
protected:
    void StartPeer(const std::string& certifiedNames = "IP:127.0.0.1", bool isTrusted = true) {
        const Certificate certificate = EnsureCertificate(Folder.Path, certifiedNames);
        const std::filesystem::path portFile = Folder.Path / "port";
        // Debian's own Python has the package; the first on the path may be another.
        const std::string command =
            fmt::format("exec /usr/bin/python3 src/services/social/chat/python_peer.py '{}' '{}' '{}'",
                        certificate.File.string(), certificate.KeyFile.string(), portFile.string());
        // With exec the shell becomes Python itself, so pclose waits for the peer and not for a
        // shell around it. The "e" keeps the pipe from being inherited by programs started later.
        peer.reset(popen(command.c_str(), "we"));
        // Waits up to 6000 × 10 ms, one minute, for the peer to write the port that goes into the
        // address.
        for (int tries = 0; tries < 6000 && !exists(portFile); ++tries)
            std::this_thread::sleep_for(std::chrono::milliseconds(10));
        host = "wss://127.0.0.1:" + ReadFile(portFile).value();
        Start({{"ChatHost", host}, {"TrustedCertificate", isTrusted ? "certificate.pem" : ""}});

        socket.emplace();
        socket->OnOpen.Connect(socket->Life, [this] { heard.push_back("open"); });
        socket->OnMessage.Connect(socket->Life, [this](const std::string& bytes) { heard.push_back(bytes); });
        socket->OnClose.Connect(socket->Life,
                                [this](const std::string& reason) { heard.push_back("closed: " + reason); });
        socket->OnError.Connect(socket->Life, [this](const std::string& error) { heard.push_back(error); });
    }

    std::string Next() {
        Wait([this] { return !heard.empty(); });
        const std::string first = heard.front();
        heard.pop_front();
        return first;
    }
    std::string Connect(const std::string& path = "/anybody") {
        socket->ConnectAsync(host + path, {}).Forget();
        return Next();
    }
    std::string Ask(const std::string& message) {
        socket->SendTextAsync(message).Forget();
        return Next();
    }

    // Members are destroyed from the last to the first: the socket goes before the queue that its
    // handlers fill, and the peer is waited for at the end.
    std::unique_ptr<FILE, int (*)(FILE*)> peer{nullptr, pclose};
    std::string host;
    std::deque<std::string> heard;
    std::optional<StageWebSocketClient> socket;
};

TEST_F(PythonPeer, AcceptsTheAddressTheHeaderAndTheToken) {
    StartPeer();
    Reply("/player", R"({"social_id": "a b"})");
    The<Social>().Init({});
    Wait([] { return The<Social>().IsInitialized(); });

    std::string log;
    const LogWatch watch([&](const LogLine& line) { log += line.Text; });
    OrrivantLog::UpdateLogLevel(OrrivantLogLevel::Debug);
    EXPECT_TRUE(Await(The<OrrivantChat>().ConnectAsync()));
    OrrivantLog::UpdateLogLevel(OrrivantLogLevel::Prod);
    EXPECT_NE(log.find("social_id=a%20b&token="), log.npos);
    EXPECT_EQ(log.find("eyJ"), log.npos) << "every token begins with this";
}

TEST_F(PythonPeer, MessagesArriveWhole) {
    StartPeer();
    ASSERT_EQ(Connect(), "open");
    EXPECT_EQ(Ask("fragments"), "Grüße 🦉");
    // The literal is split because "\x89b" would be read as one longer hex escape.
    EXPECT_EQ(Ask("binary"),
              "a\x89"
              "b");
    EXPECT_EQ(Ask("ping"), "pong came");

    const std::string large(1 << 20, 'x');
    // The megabyte is not waited for before the next message is sent, so the two replies also show
    // that the order is kept.
    socket->SendTextAsync(large).Forget();
    EXPECT_TRUE(Ask("behind it") == large);
    EXPECT_EQ(Next(), "behind it");
}

// One socket serves all the connections. An end reported twice would leave an extra entry in the
// queue, and the next Connect would return that instead of "open". The check for an empty queue
// covers the last case.
TEST_F(PythonPeer, EachEndOfAConnectionIsReportedOnce) {
    StartPeer();
    const std::pair<const char*, const char*> ends[] = {
        {"close 1000", "closed: NormalClosure"},  {"close 1011", "closed: InternalServerError"},
        {"close 4000", "closed: 4000"},           {"no status", "closed: Connection closed by server"},
        {"cut", "closed: WebSocket error: "},     {"broken text", "closed: WebSocket error: "},
        {"endless", "closed: WebSocket error: "},
    };
    for (const auto& [order, end] : ends) {
        ASSERT_EQ(Connect(), "open") << order;
        const std::string reason = Ask(order);
        EXPECT_TRUE(reason.starts_with(end)) << order << ": " << reason;
    }

    ASSERT_EQ(Connect(), "open");
    socket->CloseAsync().Forget();
    EXPECT_EQ(Next(), "closed: Receive loop ended");

    ASSERT_EQ(Connect(), "open");
    The<Network>().SetOnline(false);
    EXPECT_EQ(Next(), "closed: WebSocket error: there is no line");
    The<Network>().SetOnline(true);

    EXPECT_TRUE(Connect("/refused").starts_with("Connection Failed: "));
    EXPECT_EQ(socket->State(), WebSocketState::Closed);
    EXPECT_TRUE(heard.empty());
}

TEST_F(PythonPeer, ACertificateForAnotherNameIsRefused) {
    StartPeer("DNS:other.example");
    EXPECT_TRUE(Connect().starts_with("Connection Failed: certificate verify failed"));
}

// The name fits here, so the refusal comes from the missing trust alone.
TEST_F(PythonPeer, AnUnknownCertificateIsRefused) {
    StartPeer("IP:127.0.0.1", false);
    EXPECT_TRUE(Connect().starts_with("Connection Failed: certificate verify failed"));
}

}  // namespace
}  // namespace social
