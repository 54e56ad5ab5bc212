#include <fmt/format.h>

#include <csignal>
#include <cstdio>
#include <vector>

#include "base/core/error.h"
#include "base/text/text.h"
#include "server/development_server.h"

namespace {

constexpr const char* Usage = "./server [--port N] [--data DIR] [--player DIR]... [--answers FILE] [--tls]";

struct CommandLine {
    ServerOptions Options;
    std::vector<std::filesystem::path> Players;
};

CommandLine ReadCommandLine(std::vector<std::string_view> words) {
    CommandLine line;
    line.Options.UsesTls = std::erase(words, "--tls") > 0;
    if (words.size() % 2 != 0) Fail("usage: {}", Usage);
    for (std::size_t i = 0; i < words.size(); i += 2) {
        const std::string_view option = words[i], value = words[i + 1];
        if (option == "--port") {
            int& port = line.Options.Port;
            if (!FromText(value, port) || port < 0 || port > 65535) Fail("'{}' is no port", value);
        } else if (option == "--data") {
            line.Options.Data = value;
        } else if (option == "--answers") {
            line.Options.Answers = value;
        } else if (option == "--player") {
            line.Players.emplace_back(value);
        } else {
            Fail("usage: {}", Usage);
        }
    }
    return line;
}

}  // namespace

int main(int count, char** words) {
    try {
        const CommandLine line = ReadCommandLine({words + 1, words + count});

        // Blocked before the server's thread starts, so that only sigwait receives them.
        sigset_t stopSignals;
        sigemptyset(&stopSignals);
        sigaddset(&stopSignals, SIGINT);
        sigaddset(&stopSignals, SIGTERM);
        pthread_sigmask(SIG_BLOCK, &stopSignals, nullptr);

        const DevelopmentServer server(line.Options);
        for (const std::filesystem::path& player : line.Players) server.WriteSettingsFor(player);
        fmt::print("listening on {}\n", server.Address());
        std::fflush(stdout);

        int received = 0;
        sigwait(&stopSignals, &received);
        return 0;
    } catch (const std::exception& error) {
        std::fprintf(stderr, "trovara-server: %s\n", error.what());
        return 2;
    }
}
