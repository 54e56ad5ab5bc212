#include "server/http_server.h"

#include <gtest/gtest.h>

#include <thread>

#include "engine/network/network.h"

TEST(HttpServer, TakesASavedGameOfSeveralMegabytes) {
    HttpServer server(0, {});
    server.Start({.OnRequest = [](const HttpRequest& request) {
        return HttpAnswer{.Body = std::to_string(request.Body.size())};
    }});

    Network network;
    const auto answer = network.Send({.Url = "http://127.0.0.1:" + std::to_string(server.Port()),
                                      .Method = "POST",
                                      .Body = std::string(5'000'000, 'x')});
    for (int wait = 0; wait < 1000 && !answer->IsDone(); ++wait) {
        network.Update();
        std::this_thread::sleep_for(std::chrono::milliseconds(5));
    }
    EXPECT_EQ(answer->Text, "5000000");
}
