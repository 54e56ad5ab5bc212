// What the social layer costs. A frame before Init, and one with an open and quiet chat, should allocate no more than
// each other. 1,000 incoming messages should take at most 3 times as long as parsing their JSON.
#include <benchmark/benchmark.h>

#include "engine/frame/allocations.h"
#include "server/development_server.h"
#include "services/social/teams/team_manager.h"
#include "services/social/test_social.h"

namespace social {
namespace {

// Only the frame's network and task steps: a whole frame would sleep, because an open socket keeps real time.
void QuietFrame(benchmark::State& state, bool opensChat) {
    TestSocial game;
    const DevelopmentServer server({.Port = 0, .Data = game.Folder.Path / "server"});
    server.WriteSettingsFor(game.Folder.Path);
    game.Start(TestSocial::Json::parse(ReadFile(game.Folder.Path / "publisher.json").value()));
    game.DeliverEvents();
    if (opensChat) {
        The<Social>().Init({});
        game.Wait([] { return The<Social>().IsInitialized(); });
        game.Await(TeamManager::CreateTeam("Owls", 0, "", TeamType::OPEN, 0, 50));
        const auto chat = game.Await(TeamChatManager::GetCurrentTeamChatAsync());
        // Once this is acknowledged, the server has nothing more to say.
        if (!game.Await(chat->SendTextMessageAsync(chat->Life, "hello"))) state.SkipWithError("the chat is not open");
    }

    std::uint64_t allocations = 0;
    for (auto _ : state) {
        const std::uint64_t before = AllocationCount();
        The<Network>().Update();
        The<Tasks>().RunTurn();
        allocations += AllocationCount() - before;
    }
    state.counters["allocations"] = static_cast<double>(allocations);
}

std::vector<std::string> SampleMessages() {
    std::vector<std::string> messages;
    for (int i = 0; i < 1000; ++i) {
        messages.push_back(
            fmt::format(R"({{"id":"e{0}","type":"message_created","channel":"team_t1","payload":{{"id":"{0:012}",)"
                        R"("sender":"0b1c2d3e","sender_name":"Bob","sender_profile_picture":"owl","sender_level":12,)"
                        R"("payload_type":"text","payload":{{"text_message":"Has anybody found the red kite?"}},)"
                        R"("created_at":1798794000,"updated_at":1798794000,"version":1}}}})",
                        i));
    }
    return messages;
}

void Receive(benchmark::State& state) {
    TestSocial game;
    game.Start();
    game.Register();
    const std::vector<std::string> messages = SampleMessages();
    for (auto _ : state) {
        state.PauseTiming();
        The<TeamEvents>().OnDispose.Raise();
        const auto chat = game.OpenChat();
        state.ResumeTiming();
        for (const std::string& message : messages) game.Transport->OnMessage.Raise(message);
        if (chat->Messages().size() != messages.size()) state.SkipWithError("messages were lost");
    }
}

void Parse(benchmark::State& state) {
    const std::vector<std::string> messages = SampleMessages();
    for (auto _ : state) {
        for (const std::string& message : messages) benchmark::DoNotOptimize(nlohmann::json::parse(message));
    }
}

BENCHMARK_CAPTURE(QuietFrame, idle, false)->Name("social/frame before Init")->Iterations(100'000);
BENCHMARK_CAPTURE(QuietFrame, chat, true)->Name("social/frame with a quiet chat")->Iterations(100'000);
BENCHMARK(Receive)->Name("social/1000 messages")->Iterations(20);
BENCHMARK(Parse)->Name("social/1000 messages, only parsed")->Iterations(20);

}  // namespace
}  // namespace social
