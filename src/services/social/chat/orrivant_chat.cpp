/*
 * Keeps a chat connection alive for the player and acts on messages of the player's own channel.
 * ConnectAsync makes a single attempt with a time limit. Status changes from ChatClient start the
 * reconnection loop, which calls ConnectAsync again after growing waits. Both paths share
 * isConnecting, isAttemptingReconnection and reconnectionAttempts, so the order in which these
 * change matters. PersonalNotificationManager listens on the same client, joins its channel again
 * after a reconnection, and passes kicks and accepted joins to TeamService. The chat has to be
 * initialized before the manager.
 */
#include "services/social/chat/orrivant_chat.h"

#include "base/text/true_or_false.h"
#include "engine/network/encoding.h"
#include "services/publisher/orrivant_core.h"
#include "services/social/core/reports.h"
#include "services/social/core/rest.h"
#include "services/social/core/social.h"
#include "services/social/teams/team_service.h"

namespace social {
namespace {

constexpr double ConnectSeconds = 15;
constexpr int MaxReconnectionAttempts = 5, ReconnectionBaseDelayMs = 1000, ReconnectionMaxDelayMs = 30000;

void Log(std::string_view message) { OrrivantLog::Log("OrrivantChat", message); }
void LogError(std::string_view message) { OrrivantLog::LogError("OrrivantChat", message); }
constexpr std::string_view PersonalTag = "PersonalNotificationManager";

// The log lines name this flag, but nothing disconnects on purpose.
constexpr std::string_view ExplicitDisconnect = "False";

std::string ChatUrl(const std::string& socialId) {
    const OrrivantCore& core = The<OrrivantCore>();
    const std::string token =
        JwtHelper::GenerateJwtToken(core.UserId(), core.Settings().GameId, core.Settings().GameSecret);
    return fmt::format("{}{}{}?social_id={}&token={}", ChatHost(), SocialConst::ChatEp, SocialConst::ChatSocketPath,
                       EscapeUrl(socialId), token);
}

}  // namespace

// --- The connection

void OrrivantChat::InitializeWebSocket() {
    Log("Initialize called");
    Log("Creating WebSocket client instance...");
    transport = MakeTransport();
    transport->OnError.Connect(Life, [](const std::string& text) { LogError("Native WebSocket error: " + text); });

    Log("Creating ChatClient instance...");
    client = std::make_unique<ChatClient>(*transport);
    client->ConnectionStatusChanged.Connect(
        Life, std::bind_front(&OrrivantChat::HandleChatClientConnectionStatusChanged, this));
    client->ErrorOccurred.Connect(Life, [this](const ErrorEventArgs& error) {
        LogError(fmt::format("ChatClient Error: {0} - {1}. Current State: {2}", error.Title, error.Message,
                             NameOf(ConnectionState())));
    });
    Log("Initialized successfully");
}

Task<bool> OrrivantChat::ConnectAsync() {
    Log("ConnectAsync called");
    if (!IsInitialized()) {
        Log("ConnectAsync: Not initialized, initializing now");
        InitializeWebSocket();
    }
    // A call from outside cancels an old loop and starts counting anew. The loop's own calls come
    // with the flag set; without this test they would cancel the loop that awaits them.
    if (!isAttemptingReconnection) {
        reconnection.End();
        reconnectionAttempts = 0;
    }
    if (isConnecting) {
        Log("ConnectAsync: Connection already in progress.");
        co_return false;
    }
    if (IsOpen()) {
        Log("ConnectAsync: Already connected.");
        co_return true;
    }
    const std::string socialId = The<Social>().GetPlayer().SocialId;
    if (socialId.empty()) {
        LogError("ConnectAsync: Player social ID is empty.");
        LogError("ConnectAsync: Pre-connection error: Player social ID is empty for ConnectAsync.");
        co_return false;
    }
    isConnecting = true;
    hasOpened = false;
    // Saved because a successful opening sets reconnectionAttempts to 0. If attempt 3 is accepted
    // and dropped at once, Reconnect(3) goes on with attempt 4 and its 16-second wait instead of
    // starting over at 2 seconds.
    const int attempts = reconnectionAttempts;
    const bool isConnected = co_await ConnectAsPlayer(socialId);
    // Cleared before Reconnect, since the loop would stop at once while isConnecting is set.
    isConnecting = false;
    // A server that is restarting may accept the connection and close it at once. That is one more failed attempt.
    if (hasOpened && !IsOpen() && !isAttemptingReconnection) Reconnect(attempts);
    co_return isConnected;
}

Task<bool> OrrivantChat::ConnectAsPlayer(std::string socialId) {
    const std::string url = ChatUrl(socialId);
    Log("Connecting to WebSocket: " + WithoutToken(url));
    const double deadline = The<Clock>().Time() + ConnectSeconds;

    // The time-out ends only this wait. The transport goes on connecting.
    Scope attempt("chat connect", Life);
    const Task<> connecting = ConnectInternalAsync(attempt, url, socialId);
    co_await Until([&] { return !connecting.IsRunning() || The<Clock>().Time() >= deadline; });
    if (connecting.IsRunning()) {
        LogError("ConnectAsync: Connection attempt timed out.");
        co_return false;
    }

    bool isConnected = false;
    try {
        // The task has finished by now; awaiting it brings its exception into this try block.
        co_await connecting;
        // Asked again, because the connection may have opened and closed before this line runs.
        isConnected = IsOpen();
        if (isConnected) {
            Log("ConnectAsync: Connection successful.");
            // A failed join is logged below and leaves isConnected true; SendMessageAsync has
            // already queued the event for the next opening.
            co_await client->JoinChannelAsync(Life, PlayerChannel(socialId));
        } else {
            LogError(fmt::format("ConnectAsync: ConnectInternalAsync completed but state is {0}.",
                                 NameOf(ConnectionState())));
        }
    } catch (const std::exception& error) {
        LogError(fmt::format("ConnectAsync: Error during connection attempt: {} - {}", error.what(), __func__));
    }
    co_return isConnected;
}

// A refused connection changes no status, so this then waits until its scope ends.
Task<> OrrivantChat::ConnectInternalAsync(Scope&, std::string url, std::string authToken) {
    std::optional<ConnectionStatusEventArgs> first;
    // Listening starts before the connect call, as the status may come while that call is awaited.
    // The first status is kept, so an opening followed by a close counts as connected here and is
    // caught by the IsOpen test in ConnectAsPlayer.
    const Connection listening = client->ConnectionStatusChanged.Connect([&](const ConnectionStatusEventArgs& status) {
        if (!first) first = status;
    });
    try {
        co_await client->ConnectAsync(url, authToken);
        co_await Until([&] { return first.has_value(); });
        if (!first->IsConnected) {
            throw ConnectionException(fmt::format(
                "ConnectInternalAsync: WebSocket connection failed. Reason from ChatClient: {0}", first->Reason));
        }
        Log("ConnectInternalAsync: Connection reported as successful by ChatClient.");
    } catch (const std::exception& error) {
        LogError(fmt::format("ConnectInternalAsync: Exception: {}", error.what()));
        throw;
    }
}

void OrrivantChat::HandleChatClientConnectionStatusChanged(const ConnectionStatusEventArgs& status) {
    Log(
        fmt::format("HandleChatClientConnectionStatusChanged: IsConnected={0}, Reason='{1}'. Current State: {2}, "
                    "ExplicitDisconnect: {3}",
                    TrueOrFalse(status.IsConnected), status.Reason, NameOf(ConnectionState()), ExplicitDisconnect));
    OnConnectionStatusChanged.Raise(status.IsConnected);
    if (status.IsConnected) {
        hasOpened = true;
        isAttemptingReconnection = false;
        reconnectionAttempts = 0;
        // Ends the loop's token too. The loop sees this when its ConnectAsync returns, and leaves
        // without touching the fields.
        reconnection.End();
        Log("Connection established. Reconnection process reset.");
    } else if (!isConnecting && !isAttemptingReconnection) {
        // Reached when an established connection is lost. During an attempt ConnectAsync looks at
        // hasOpened itself, and during a loop the loop counts the failure; a second loop from here
        // would compete with them.
        Log("Connection lost. Initiating reconnection process due to ChatClient status change.");
        Reconnect(0);
    } else {
        Log(fmt::format("Skipping reconnection. Initialized={0}, Connecting={1}, AttemptingRec={2}, ExplicitDisc={3}",
                        TrueOrFalse(IsInitialized()), TrueOrFalse(isConnecting), TrueOrFalse(isAttemptingReconnection),
                        ExplicitDisconnect));
    }
}

// attemptsMade is what has been used up: 0 leaves five attempts, 3 leaves two, and with 5 the loop
// ends before its first round. The flag is set before the loop starts, because ConnectAsync reads
// it to recognize the loop's calls.
void OrrivantChat::Reconnect(int attemptsMade) {
    reconnectionAttempts = attemptsMade;
    isAttemptingReconnection = true;
    StartReconnectionLoopAsync().Forget();
}

Task<> OrrivantChat::StartReconnectionLoopAsync() {
    const std::shared_ptr<void> realTime = The<Network>().KeepRealTime();
    // A successful connection or an outside ConnectAsync may have ended this scope, and a token
    // made from an ended scope would stop the loop at once.
    reconnection.Reopen();
    Scope token("reconnection loop", reconnection);
    Log("Starting Reconnection Loop.");
    while (reconnectionAttempts < MaxReconnectionAttempts && !token.HasEnded()) {
        if (ShouldStopReconnecting()) break;
        co_await WaitBeforeNextAttempt(token);
        if (token.HasEnded()) {
            Log("Reconnection delay task was cancelled.");
            break;
        }
        // Checked again, since another caller may have connected, or begun to, during the wait.
        if (ShouldStopReconnecting()) break;
        Log(fmt::format("Reconnection Loop: Attempting ConnectAsync (attempt {0}).", reconnectionAttempts));
        if (co_await ConnectAsync()) {
            Log("Reconnection Loop: ConnectAsync reported success.");
            break;
        }
        Log(fmt::format("Reconnection Loop: ConnectAsync attempt {0} failed.", reconnectionAttempts));
    }
    if (token.HasEnded()) co_return;  // whoever cancelled has reset the state, and a newer loop may own it
    isAttemptingReconnection = false;
    if (reconnectionAttempts >= MaxReconnectionAttempts)
        LogError("Max reconnection attempts reached. Stopping reconnection process.");
}

bool OrrivantChat::ShouldStopReconnecting() const {
    if (!IsOpen() && !isConnecting) return false;
    Log(fmt::format("Reconnection loop stopping: Open={0}, ExplicitDisconnect={1}, IsConnecting={2}",
                    TrueOrFalse(IsOpen()), ExplicitDisconnect, TrueOrFalse(isConnecting)));
    return true;
}

Task<> OrrivantChat::WaitBeforeNextAttempt(Scope&) {
    const int attempt = ++reconnectionAttempts;
    // The base is shifted by the attempt number, which starts at 1: the waits are 2, 4, 8 and 16
    // seconds, and then 1000 << 5 = 32000 is cut to 30000. A full run waits 60 seconds in total.
    const int delayMs = std::min(ReconnectionBaseDelayMs << attempt, ReconnectionMaxDelayMs);
    Log(fmt::format("Reconnection attempt {0}/{1}. Waiting {2}ms.", attempt, MaxReconnectionAttempts, delayMs));
    co_await Seconds(delayMs / 1000.0);
}

// --- The personal channel

Task<> PersonalNotificationManager::InitializeAsync() {
    const std::string current = The<Social>().GetPlayer().SocialId;
    if (current.empty()) co_return OrrivantLog::Log(PersonalTag, "No social ID available");
    // A repeated call for the same player changes nothing; another player's ID first takes the old
    // setup down.
    if (current == socialId) co_return;
    Dispose();

    OrrivantChat& chat = The<OrrivantChat>();
    // Checked before socialId is set, so after this failure a later call does not take the player
    // for already set up.
    if (!chat.Client()) Fail("The chat is not initialized.");
    socialId = current;
    // Both handlers belong to this scope and go when Dispose ends it. They are connected before
    // the join, so a message that arrives during it is not missed.
    listening.Reopen(Life);
    chat.Client()->MessageCreated.Connect(listening,
                                          std::bind_front(&PersonalNotificationManager::HandlePersonalMessage, this));
    chat.OnConnectionStatusChanged.Connect(listening,
                                           [this](bool isConnected) { HandleConnectionStatusChanged(isConnected); });
    OrrivantLog::Log(PersonalTag, "Created for user: " + socialId);
    co_await ConnectToPersonalChannel(listening);
}

void PersonalNotificationManager::Dispose() {
    if (socialId.empty()) return;
    listening.End();
    socialId.clear();
    // Ending the scope can stop a join midway, before it clears isConnecting; left set, the flag
    // would block every later join.
    isInitialized = isConnecting = false;
    OrrivantLog::Log(PersonalTag, "Disposed");
}

Task<> PersonalNotificationManager::ConnectToPersonalChannel(Scope& scope) {
    if (isConnecting) co_return;
    isInitialized = false;
    OrrivantChat& chat = The<OrrivantChat>();
    // Returning is enough: HandleConnectionStatusChanged calls again when the chat opens, as
    // isInitialized is false.
    if (!chat.IsOpen()) co_return OrrivantLog::Log(PersonalTag, "OrrivantChat not connected, will retry on connection");
    isConnecting = true;
    try {
        co_await chat.Client()->JoinChannelAsync(scope, PlayerChannel(socialId));
        isInitialized = chat.IsOpen();  // a connection that was lost meanwhile needs another join
        OrrivantLog::Log(PersonalTag, "Connected to personal channel: " + PlayerChannel(socialId));
    } catch (const std::exception& error) {
        OrrivantLog::LogError(PersonalTag, fmt::format("Failed to connect: {}", error.what()));
    }
    isConnecting = false;
}

void PersonalNotificationManager::HandleConnectionStatusChanged(bool isConnected) {
    if (!isConnected) {
        // Cleared so that the next opening joins again.
        isInitialized = false;
        OrrivantLog::Log(PersonalTag, "OrrivantChat disconnected");
    } else if (!isInitialized) {
        OrrivantLog::Log(PersonalTag, "OrrivantChat reconnected, reconnecting personal channel");
        ConnectToPersonalChannel(listening).Forget();
    }
}

void PersonalNotificationManager::HandlePersonalMessage(const MessageCreatedEventArgs& args) {
    // MessageCreated carries messages of other channels as well, such as a team's.
    if (args.ChannelId != PlayerChannel(socialId)) return;
    // The type is enough; the payload data is not read and may be missing.
    if (EqualAnyCase(args.Message.PayloadType, "kick")) {
        OrrivantLog::Log(PersonalTag, "Received kick notification");
        TeamService::TriggerDispose();
        TeamService::TriggerPlayerKicked();
    } else if (EqualAnyCase(args.Message.PayloadType, "join_accept")) {
        OrrivantLog::Log(PersonalTag, "Received join_accept notification");
        TeamService::TriggerTeamJoined();
    }
}

}  // namespace social
