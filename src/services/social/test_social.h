// The social layer without the game, for tests and benchmarks. Its server answers as it is told, and its clock moves
// only when it is told, so no time-out depends on the machine's speed.
#pragma once

#include <thread>

#include "base/files/temporary_folder.h"
#include "engine/frame/engine.h"
#include "services/publisher/orrivant_core.h"
#include "services/publisher/test_publisher.h"
#include "services/social/chat/orrivant_chat.h"
#include "services/social/chat/team_chat_manager.h"
#include "services/social/core/social.h"
#include "services/social/social_layer.h"

namespace social {

// Stands in for the chat's socket. The three switches choose how the next calls turn out, and the
// two lists keep what the chat asked for.
class FakeTransport final : public IWebSocketClient {
public:
    WebSocketState State() const override { return state; }
    // The address is recorded before the outcome is decided, so refused attempts count too. A
    // refusal raises OnError and leaves the state alone. With DropsConnects the chat sees OnOpen
    // and then OnClose within the same call.
    Task<> ConnectAsync(std::string url, WebSocket::Headers) override {
        Addresses.push_back(url);
        if (!AcceptsConnects) co_return OnError.Raise("Connection Failed: refused");
        state = WebSocketState::Open;
        OnOpen.Raise();
        if (DropsConnects) Drop();
    }
    Task<> CloseAsync() override { co_return Drop(); }
    Task<> SendTextAsync(std::string data) override {
        if (FailsSends) Fail("broken pipe");
        co_return Sent.push_back(TestPublisher::Json::parse(data));
    }
    // The state changes before the signal, so a handler that asks for State() already reads
    // Closed. Tests may call this themselves to cut the connection from the other end.
    void Drop() {
        state = WebSocketState::Closed;
        OnClose.Raise("dropped");
    }

    bool AcceptsConnects = true, DropsConnects = false, FailsSends = false;
    std::vector<std::string> Addresses;
    std::vector<TestPublisher::Json> Sent;
    Scope Life{"fake transport"};

private:
    WebSocketState state = WebSocketState::Closed;
};

// Start comes first, since everything else needs the engine and the layer. Reply then sets the
// answers, Register signs the player in, and OpenChat puts a FakeTransport under the chat.
class TestSocial {
public:
    using Json = TestPublisher::Json;

    // The changes are merged into publisher.json.
    void Start(const Json& changes = Json::object()) {
        Json settings = {{"ApiHost", Server.Host()},
                         {"SocialHost", Server.Host()},
                         {"ReportHost", "https://report.example"},
                         {"ChatHost", "wss://chat.example"},
                         {"GameId", "game"},
                         {"GameSecret", "secret"}};
        // Top-level keys in the changes win over the defaults: {"GameId": "other"} replaces that
        // one and keeps the rest.
        settings.update(changes);
        WriteFile(Folder.Path / "publisher.json", settings.dump());
        Folders folders = FindFolders();
        folders.Data = Folder.Path;
        Runs.emplace(EngineOptions{.Folders = folders, .Output = EngineOptions::OutputKind::Nothing, .Scripted = true});
        Core.emplace(*Runs);
        Layer.emplace();
        Core->Init();
        Wait([this] { return Core->IsReady(); });
    }

    void Reply(const std::string& path, std::string_view body, int status = 200) {
        Server.Answer("/proxy/api/v1" + path, status, body);
    }
    std::vector<Json> Bodies(const std::string& path) {
        std::vector<Json> bodies;
        for (const auto& request : Server.Received("/proxy/api/v1" + path)) bodies.push_back(Json::parse(request.Body));
        return bodies;
    }

    // Runs tasks until the condition holds. Fails after a minute of real time.
    void Wait(const std::function<bool()>& holds) {
        // Measured on the machine's clock, because Step(0) leaves the game's clock where it is and
        // a limit on that one would not be reached.
        const auto limit = std::chrono::steady_clock::now() + std::chrono::minutes(1);
        // One step runs before the first check, so work that is already due gets its turn even if
        // the condition holds at once.
        for (Step(0); !holds(); Step(0)) {
            if (std::chrono::steady_clock::now() > limit) Fail("waited in vain");
            std::this_thread::sleep_for(std::chrono::milliseconds(1));
        }
    }
    void Settle() {
        Wait([] { return !The<Network>().IsBusy(); });
    }
    void Pass(double seconds) {
        // Moves in quarter seconds, so that timers can fire and be set again on the way. Pass(1)
        // makes four steps; Pass(0.3) makes two and so advances 0.5.
        for (double passed = 0; passed < seconds; passed += 0.25) Step(0.25);
    }

    // Until the publisher's core has posted its queue.
    void DeliverEvents() {
        Wait([this] {
            The<Tasks>().RunEndOfFrame();
            Settle();
            return Core->IsIdle();
        });
    }

    // The task's value, or its exception.
    template <class T>
    T Await(Task<T> task) {
        Wait([&] { return !task.IsRunning(); });
        std::exception_ptr failure;
        T value{};
        // The lambda is a temporary, so it captures nothing: parameters live on in the coroutine,
        // captures would not. The pointers lead to locals of Await, which is why the task must
        // have ended before this starts.
        [](Scope&, Task<T> done, T* into, std::exception_ptr* failed) -> Task<> {
            try {
                *into = co_await done;
            } catch (...) {
                *failed = std::current_exception();
            }
        }(The<Social>().Life, task, &value, &failure)
                                                                             .Forget();
        if (failure) std::rethrow_exception(failure);
        return value;
    }

    // The player "me" of the team "t1".
    void Register() {
        Reply("/player", R"({"social_id": "me", "player_name": "Ann", "team": {"team_id": "t1"}})");
        The<Social>().Init({});
        Wait([] { return The<Social>().IsInitialized(); });
    }
    std::shared_ptr<TeamChatManager> OpenChat() {
        The<OrrivantChat>().MakeTransport = [this] {
            // The chat owns the transport. The raw pointer shows the one made last and is valid
            // only while the chat keeps it.
            auto made = std::make_unique<FakeTransport>();
            Transport = made.get();
            return made;
        };
        return Await(TeamChatManager::GetCurrentTeamChatAsync());
    }

    // The order of these members matters. They are destroyed in reverse, so the layer goes before
    // the core, the core before the engine, and the server and the folder outlast all three.
    TemporaryFolder Folder;
    TestPublisher Server;
    std::optional<Engine> Runs;
    std::optional<Provided<OrrivantCore>> Core;
    std::optional<SocialLayer> Layer;
    FakeTransport* Transport = nullptr;

private:
    static void Step(double seconds) {
        // Time moves first, then the network hands over its answers, and the tasks run last, so
        // they can react to both within the same step.
        The<Clock>().Advance(seconds);
        The<Network>().Update();
        The<Tasks>().RunTurn();
    }
};

}  // namespace social
