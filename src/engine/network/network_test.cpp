/*
 * Tests Network end to end over the loopback address. The fixture pairs a TestServer, which picks
 * its reply by the path asked for, with a Network whose answers move on when Update is called.
 * Most checks therefore go through Wait, which plays the part of the frame loop; the tests about a
 * lost line and forgotten requests call Update by hand to look at the moment in between. The two
 * tests of resumed and repeated downloads start servers of their own, whose replies depend on how
 * many requests came before.
 */
#include "engine/network/network.h"

#include <fmt/format.h>
#include <gtest/gtest.h>

#include <fstream>

#include "base/core/error.h"
#include "base/core/log.h"
#include "base/files/files.h"
#include "base/files/temporary_folder.h"
#include "engine/network/encoding.h"
#include "engine/network/test_server.h"

using namespace std::chrono_literals;

namespace {

// Each line in `headers` must bring its own line break, because the empty line that ends the
// header follows directly. Content-Length is computed from the body, so a reply that should lie
// about its length has to be written out by hand.
std::string Ok(const std::string& body, const std::string& headers = "") {
    return fmt::format("HTTP/1.1 200 OK\r\nContent-Length: {}\r\n{}\r\n{}", body.size(), headers, body);
}

// The path is what stands between the first space and " HTTP": in "GET /hello HTTP/1.1" these are
// at 3 and 10, so 6 characters from 4 on give "/hello". An unknown path falls through to the slow
// reply at the end. This runs on the connection's own thread, so a sleep holds up no other
// request.
std::string Answer(const std::string& request) {
    const std::string path = request.substr(request.find(' ') + 1, request.find(" HTTP") - request.find(' ') - 1);
    if (path == "/echo") return Ok(request);
    // The repeated name and the surplus blanks are there for the header check, which expects
    // "good, calm".
    if (path == "/hello") return Ok("hello", "X-Mood:  good \r\nX-Mood: calm\r\n");
    if (path == "/packed") return Ok(GZip("hello"), "Content-Encoding: gzip\r\n");
    if (path == "/badly-packed") return Ok("hello", "Content-Encoding: gzip\r\n");
    // X-Old belongs to the redirect alone and must be missing from the headers of the final
    // answer.
    if (path == "/moved") return "HTTP/1.1 302 Found\r\nLocation: /hello\r\nX-Old: 1\r\nContent-Length: 0\r\n\r\n";
    if (path == "/round") return "HTTP/1.1 302 Found\r\nLocation: /round\r\nContent-Length: 0\r\n\r\n";
    if (path == "/inside") return "HTTP/1.1 302 Found\r\nLocation: file:///etc/hostname\r\nContent-Length: 0\r\n\r\n";
    if (path == "/error") return "HTTP/1.1 429 Too Many\r\nContent-Length: 4\r\n\r\nwait";
    // Announces 1000 bytes and sends 4; the connection then closes, which has to count as broken
    // and not as a short success.
    if (path == "/half") return "HTTP/1.1 200 OK\r\nContent-Length: 1000\r\n\r\nhalf";
    if (path == "/nothing") return "";
    // Adds to the sleep below, so "/later" is silent for 3.2 seconds and "/late" for 1.2.
    if (path == "/later") std::this_thread::sleep_for(2s);
    std::this_thread::sleep_for(1200ms);
    return Ok("late");
}

// Members are destroyed in reverse order: Web goes first and cancels its requests, then Server
// joins its connection threads. A handler that still sleeps delays the end of the test.
struct NetworkTest : testing::Test {
    TestServer Server{Answer};
    Network Web;

    // Gives up after 1000 frames, which take at least 5 seconds, so a request that hangs shows up
    // as InProgress in the comparison instead of blocking the run. The result is a copy and stays
    // valid when the caller's pointer was a temporary; that temporary lives until the whole
    // expression ends and so keeps the request from being cancelled.
    WebAnswer Wait(const std::shared_ptr<const WebAnswer>& answer) {
        for (int frame = 0; frame < 1000 && !answer->IsDone(); ++frame) {
            Web.Update();
            std::this_thread::sleep_for(5ms);
        }
        return *answer;
    }
};

}  // namespace

TEST_F(NetworkTest, EveryEndHasItsResult) {
    struct Case {
        const char* path;
        WebResult result;
        int status;
        const char* text;
    };
    // Status and text hold what had arrived before the failure: "/half" keeps its 200 and 4 bytes,
    // "/nothing" has status 0, and the refused redirects stay at 302.
    const Case cases[] = {
        {"/hello", WebResult::Success, 200, "hello"},       {"/moved", WebResult::Success, 200, "hello"},
        {"/packed", WebResult::Success, 200, "hello"},      {"/error", WebResult::ProtocolError, 429, "wait"},
        {"/half", WebResult::ConnectionError, 200, "half"}, {"/nothing", WebResult::ConnectionError, 0, ""},
        {"/late", WebResult::ConnectionError, 0, ""},       {"/badly-packed", WebResult::DataError, 200, ""},
        {"/round", WebResult::ConnectionError, 302, ""},    {"/inside", WebResult::ConnectionError, 302, ""},
    };
    std::vector<std::shared_ptr<const WebAnswer>> answers;  // all at once
    // With a limit of 1 second, "/late" is the one path here whose reply, after 1.2 seconds, comes
    // too late.
    for (const Case& c : cases) answers.push_back(Web.Send({.Url = Server.Url(c.path), .TimeOut = 1}));
    for (std::size_t i = 0; i < std::size(cases); ++i) {
        const WebAnswer answer = Wait(answers[i]);
        EXPECT_EQ(answer.Result, cases[i].result) << cases[i].path << ": " << answer.Error;
        EXPECT_EQ(answer.Status, cases[i].status) << cases[i].path;
        EXPECT_EQ(answer.Text, cases[i].text) << cases[i].path;
        // The error text is empty exactly when the request succeeded.
        EXPECT_EQ(answer.Error.empty(), answer.Succeeded()) << cases[i].path;
    }
    // Index 1 is "/moved". The whole map is compared, so a header left over from the redirect
    // would fail here.
    EXPECT_EQ(answers[1]->Headers,
              (std::map<std::string, std::string>{{"content-length", "5"}, {"x-mood", "good, calm"}}));

    // These fail without an HTTP reply: a refused connection, a scheme other than HTTP, and text
    // that is no address.
    for (const char* url : {"http://127.0.0.1:1/refused", "file:///etc/hostname", "no address"}) {
        EXPECT_EQ(Wait(Web.Send({.Url = url})).Result, WebResult::ConnectionError) << url;
    }
}

TEST_F(NetworkTest, StopsReadingAnAnswerThatIsTooLong) {
    const TemporaryFolder folder;
    std::string log;
    const LogWatch watch([&](const LogLine& line) { log += line.Text; });
    // The empty path keeps the body in memory, the other one writes it to a file; the limit must
    // hold for both.
    for (const std::filesystem::path& file : {std::filesystem::path(), folder.Path / "file"}) {
        // The limit is inclusive: the 5 bytes of "hello" pass with 5 and fail below with 4.
        EXPECT_TRUE(Wait(Web.Send({.Url = Server.Url("/hello"), .LongestBody = 5, .File = file})).Succeeded());
        EXPECT_EQ(log, "");
        for (const char* path : {"/hello", "/packed"}) {
            const WebAnswer answer = Wait(Web.Send({.Url = Server.Url(path), .LongestBody = 4, .File = file}));
            EXPECT_EQ(answer.Result, WebResult::DataError) << path;
            EXPECT_EQ(answer.Text, "") << path;
            // Emptying the log here lets the next round compare against its own line alone.
            EXPECT_EQ(std::exchange(log, ""), Server.Url(path) + ": the answer is longer than 4 bytes");
        }
    }
}

TEST_F(NetworkTest, SendsWhatItIsGiven) {
    // The body's length is given because it contains a zero byte, at which a plain literal would
    // end: 7 bytes here, and 11 below with the two line breaks before it.
    const auto answer =
        Web.Send({.Url = Server.Url("/echo"),
                  .Method = "PUT",
                  .Headers = {{"Content-Type", "application/json"}, {"B", "2"}, {"Empty", ""}, {"A", "1"}},
                  .Body = std::string("{\"a\":\0}", 7)});
    const std::string sent = Wait(answer).Text;
    EXPECT_TRUE(sent.starts_with("PUT /echo HTTP/1.1\r\n")) << sent;
    // One search for the whole block checks the order too, and that a header with an empty value
    // is sent and not dropped.
    EXPECT_NE(sent.find("Content-Type: application/json\r\nB: 2\r\nEmpty:\r\nA: 1\r\n"), std::string::npos) << sent;
    EXPECT_TRUE(sent.ends_with(std::string("\r\n\r\n{\"a\":\0}", 11))) << sent;

    // A line break in a value would smuggle in a second header, so Send throws at once instead of
    // returning a failed answer.
    EXPECT_THROW(Web.Send({.Url = Server.Url("/echo"), .Headers = {{"A", "1\r\nB: 2"}}}), ArgumentError);
}

TEST_F(NetworkTest, OnlyCompleteDownloadsAppear) {
    // The process id keeps test runs that go on side by side out of each other's folder.
    const std::filesystem::path folder = testing::TempDir() + fmt::format("network-test-{}", getpid());
    std::filesystem::create_directories(folder);
    const std::pair<const char*, bool> cases[] = {{"hello", true}, {"half", false}, {"error", false}};
    for (const auto& [name, appears] : cases) {
        const WebAnswer answer = Wait(Web.Send({.Url = Server.Url(fmt::format("/{}", name)), .File = folder / name}));
        EXPECT_EQ(answer.Succeeded(), appears) << name;
        EXPECT_EQ(std::filesystem::exists(folder / name), appears) << name;
    }
    std::string text;
    std::getline(std::ifstream(folder / "hello"), text);
    EXPECT_EQ(text, "hello");
    EXPECT_EQ(Wait(Web.Send({.Url = Server.Url("/hello"), .File = folder / "no/folder"})).Result, WebResult::DataError);
    // "hello" has 5 bytes, so an expected size of 6 is a mismatch.
    EXPECT_EQ(Wait(Web.Send({.Url = Server.Url("/hello"), .File = folder / "short", .Size = 6})).Result,
              WebResult::DataError);
    // The one entry is the finished "hello"; the failed downloads must have removed their partial
    // files.
    EXPECT_EQ(std::distance(std::filesystem::directory_iterator(folder), {}), 1);  // no left-overs
    std::filesystem::remove_all(folder);
}

// A file of which the sender knows what it must be: "hello world".
TEST_F(NetworkTest, ADownloadGoesOnWhereTheLineBroke) {
    // Breaks off after 6 of 11 bytes, hence the "bytes=6-" that the next request should ask for.
    const std::string half = "HTTP/1.1 200 OK\r\nContent-Length: 11\r\n\r\nhello ";
    // All 11 expected bytes come, but the announced twelfth does not, so the connection still
    // counts as broken.
    const std::string tooShort = "HTTP/1.1 200 OK\r\nContent-Length: 12\r\n\r\nhello world";
    const std::string endless = "HTTP/1.1 200 OK\r\n\r\nhello world" + std::string(1 << 20, '.');
    const std::string rest = "HTTP/1.1 206 Partial Content\r\nContent-Length: 5\r\n\r\n";
    // Each request takes the next reply and must end with the result at the same position, so both
    // lists need the same length. `lastRange` is the Range value of the last request that reached
    // the server, empty if it had none.
    struct Case {
        const char* name;
        std::vector<std::string> replies;
        std::vector<WebResult> results;
        const char* lastRange;
    };
    using enum WebResult;
    const Case cases[] = {
        {"goes on", {half, rest + "world"}, {ConnectionError, Success}, "bytes=6-"},
        {"a server that always begins anew", {half, Ok("hello world")}, {ConnectionError, Success}, "bytes=6-"},
        {"an error in between loses nothing",
         {half, "HTTP/1.1 503 Busy\r\nContent-Length: 0\r\n\r\n", rest + "world"},
         {ConnectionError, ProtocolError, Success},
         "bytes=6-"},
        {"a rest that does not fit",
         {half, rest + "there", Ok("hello world")},
         {ConnectionError, DataError, Success},
         ""},
        {"no such rest",
         {half, "HTTP/1.1 416 Range\r\nContent-Length: 0\r\n\r\n", Ok("hello world")},
         {ConnectionError, ProtocolError, Success},
         ""},
        {"another file", {Ok("hello there"), Ok("hello world")}, {DataError, Success}, ""},
        {"a file without end", {endless, Ok("hello world")}, {DataError, Success}, ""},
        {"all came, and the game was ended", {tooShort, Ok("hello world")}, {ConnectionError, Success}, ""},
    };
    const TemporaryFolder folder;
    for (const Case& c : cases) {
        std::size_t asked = 0;
        std::string range;
        TestServer server([&](const std::string& request) {
            const std::size_t at = request.find("Range: ");
            // Skips the 7 characters of "Range: " and stops before the line break, so "Range:
            // bytes=6-" gives "bytes=6-".
            range = at == std::string::npos ? "" : request.substr(at + 7, request.find('\r', at) - at - 7);
            return c.replies[asked++];
        });
        const std::filesystem::path file = folder.Path / "file";
        for (const WebResult result : c.results) {
            const WebAnswer answer = Wait(Web.Send({
                .Url = server.Url("/"),
                .File = file,
                .Size = 11,
                .Sha256 = "b94d27b9934d3e08a52e52d7da7dabfac484efe37a5380ee9088f7ace2efcde9",
            }));
            EXPECT_EQ(answer.Result, result) << c.name << ": " << answer.Error;
            EXPECT_EQ(std::filesystem::exists(file), result == Success) << c.name;
            // Bytes kept from a broken attempt count once: 6 and 5 make 11, and a server that
            // begins anew also ends at 11, not 17.
            if (result == Success) EXPECT_EQ(answer.Received, 11) << c.name;
        }
        EXPECT_EQ(range, c.lastRange) << c.name;
        EXPECT_EQ(ReadFile(file), "hello world") << c.name;
        std::filesystem::remove(file);
        // The next case uses the same file name, so a partial download left here would change its
        // first request.
        EXPECT_TRUE(std::filesystem::is_empty(folder.Path)) << c.name;
    }
    // TimeOut is 0, so it is the second of patience that ends this request, well before the reply
    // after 3.2 seconds.
    EXPECT_EQ(Wait(Web.Send({.Url = Server.Url("/later"), .Patience = 1})).Result, ConnectionError);
}

TEST_F(NetworkTest, ADownloadMayBeAskedForAgainAtOnce) {
    // Atomic, because the handler runs on connection threads while the test sets and reads these.
    std::atomic<bool> isLate = false;
    std::atomic<int> asked = 0;
    TestServer server([&](const std::string&) {
        // The second request gets the right body at once, while the first waits and then gets one
        // that does not match the digest.
        if (asked++ > 0) return Ok("hello world");
        while (!isLate) std::this_thread::sleep_for(5ms);  // the first answer comes after the second request
        return Ok("HELLO WORLD");
    });
    const TemporaryFolder folder;
    const auto ask = [&] {
        return Web.Send({.Url = server.Url("/"),
                         .File = folder.Path / "file",
                         .Sha256 = "b94d27b9934d3e08a52e52d7da7dabfac484efe37a5380ee9088f7ace2efcde9"});
    };
    auto answer = ask();
    while (asked == 0) std::this_thread::sleep_for(5ms);
    // Drops the sole holder of the first answer, which cancels it after the server has seen it.
    // The new request writes to the same file, and the late reply must not spoil it.
    answer.reset();
    answer = ask();
    isLate = true;
    std::this_thread::sleep_for(200ms);  // no frame meanwhile
    EXPECT_TRUE(Wait(answer).Succeeded()) << answer->Error;
    EXPECT_EQ(ReadFile(folder.Path / "file"), "hello world");
}

TEST_F(NetworkTest, WithoutALineNothingIsReached) {
    const auto broken = Web.Send({.Url = Server.Url("/late")});
    // The reply needs 1.2 seconds, so after this first frame the request is still pending when the
    // line goes.
    Web.Update();
    EXPECT_FALSE(broken->IsDone());
    Web.SetOnline(false);
    const auto unsent = Web.Send({.Url = Server.Url("/hello")});
    // A single frame has to fail both the request under way and the one sent while offline.
    Web.Update();
    EXPECT_EQ(broken->Result, WebResult::ConnectionError);
    EXPECT_EQ(unsent->Result, WebResult::ConnectionError);
    EXPECT_FALSE(Web.IsBusy());
    Web.SetOnline(true);
    EXPECT_TRUE(Wait(Web.Send({.Url = Server.Url("/hello")})).Succeeded());
}

// The answer is dropped at once, so neither Update nor the destructor may wait for the reply,
// which takes 1.2 seconds; the bound of 1 second would show it.
TEST_F(NetworkTest, ForgottenRequestsAreGivenUp) {
    const auto began = std::chrono::steady_clock::now();
    {
        Network web;
        web.Send({.Url = Server.Url("/late")});
        web.Update();
    }
    EXPECT_LT(std::chrono::steady_clock::now() - began, 1s);
}
