/*
 * Opens the social layer to scripts: its operations become commands, and four prints describe its
 * state as JSON. A command starts its operation as a task and reports that it is unfinished until
 * the task ends. The outcome then lies in Last of the shared SocialScript, where the "social"
 * print finds it, whereas a mistake in the script itself is thrown as a ScriptError. SocialScript
 * also gathers team events and chat errors between the prints.
 */
#include "services/social/register.h"

#include <fmt/ranges.h>

#include "app/startup/registry.h"
#include "engine/network/encoding.h"
#include "engine/script/script_player.h"
#include "services/publisher/orrivant_core.h"
#include "services/social/chat/orrivant_chat.h"
#include "services/social/core/rest.h"
#include "services/social/core/social.h"
#include "services/social/script/social_script.h"
#include "services/social/teams/team_service.h"
#include "services/social/tournaments/tournament_data_store.h"
#include "services/social/tournaments/tournament_manager.h"

namespace social {
namespace {

// --- The prints

template <class T>
std::string JsonOf(const T& value) {
    if constexpr (std::is_enum_v<T>) {
        // An enum is shown by its name, in quotes. A value without a name falls back on the form
        // that WriteJson gives it.
        return NameOf(value).empty() ? WriteJson(value) : WriteJson(std::string(NameOf(value)));
    } else {
        return ValidUtf8(WriteJson(value));
    }
}

// The texts are joined as they are, so `describe` must return finished JSON. Items a and b give
// [a,b], and an empty list gives [].
std::string ListOf(const auto& items, auto describe) {
    std::vector<std::string> texts;
    for (const auto& item : items) texts.push_back(describe(item));
    return fmt::format("[{}]", fmt::join(texts, ","));
}

std::string PrintSocial() {
    Social& entry = The<Social>();
    const SocialScript& script = The<SocialScript>();
    const Player player = entry.GetPlayer();
    // Doubled braces stand for single ones in the output. Texts pass through JsonOf, which quotes
    // them, while numbers and truth values are valid JSON already.
    return fmt::format(R"({{"initialized":{},"environment":{},"socialId":{},"name":{},)"
                       R"("last":{{"ok":{},"error":{},"result":{}}},"events":{}}})",
                       entry.IsInitialized(), JsonOf(entry.Config().Environment), JsonOf(player.SocialId),
                       JsonOf(player.PlayerName), script.Last.Ok, JsonOf(script.Last.Error), JsonOf(script.Last.Result),
                       JsonOf(script.Events));
}

std::string PrintTeam() {
    const Team& team = The<SocialScript>().LastTeam;
    const auto describe = [](const TeamMember& member) {
        return fmt::format(R"({{"name":{},"role":{},"helps":{}}})", JsonOf(member.Name), JsonOf(member.Role),
                           member.Helps);
    };
    // The size is the team's own number and is not counted from the members, so the two can
    // differ.
    return fmt::format(R"({{"id":{},"name":{},"type":{},"size":{},"members":{}}})", JsonOf(team.Id), JsonOf(team.Name),
                       JsonOf(team.Type), team.Size, ListOf(team.Members, describe));
}

std::string PrintChat() {
    const OrrivantChat& connection = The<OrrivantChat>();
    SocialScript& script = The<SocialScript>();
    // Comes before ChatErrors is read, because Chat() may take up a new manager and connect to its
    // errors. For the same reason `script` is not const.
    const std::shared_ptr<TeamChatManager> chat = script.Chat();
    const auto describeError = [](const ErrorEventArgs& error) {
        return fmt::format(R"({{"title":{},"message":{}}})", JsonOf(error.Title), JsonOf(error.Message));
    };
    // Without a chat or a client the print keeps its shape, with false, 0 and an empty list in
    // their places.
    return fmt::format(R"({{"state":{},"available":{},"queued":{},"errors":{},"messages":{}}})",
                       JsonOf(connection.ConnectionState()), chat && chat->IsAvailable(),
                       connection.Client() ? connection.Client()->QueuedCount() : 0,
                       ListOf(script.ChatErrors, describeError), chat ? DescribeMessages(chat->Messages()) : "[]");
}

// The board is the cached one.
std::string DescribeRun(const std::shared_ptr<Tournament>& tournament) {
    const TournamentAndScheduleId run = RunOf(tournament->Data);
    // A board that is absent or cannot be read is shown as an empty list.
    const auto board =
        Load<TournamentBoardResponse>(TournamentDataStore::BoardKey(run)).value_or(TournamentBoardResponse{});
    const auto describe = [](const BoardPlayer& entry) {
        return fmt::format(R"({{"name":{},"score":{}}})", JsonOf(entry.PlayerName), entry.Score);
    };
    return fmt::format(R"({{"id":{},"schedule":{},"state":{},"joined":{},"pending":{},"board":{}}})", run.TournamentId,
                       run.ScheduleId, JsonOf(tournament->Data.TournamentState), tournament->HasJoined,
                       TournamentDataStore::GetOfflineScores(run).size(), ListOf(board.BoardPlayers, describe));
}

std::string PrintTournaments() {
    const TournamentManager& manager = The<TournamentManager>();
    const auto describeResult = [](const std::shared_ptr<TournamentResult>& result) {
        return fmt::format(R"({{"id":{},"schedule":{}}})", result->TournamentId(), result->Data.ScheduleId);
    };
    // The lists are dereferenced only once the manager is initialized; before that both are shown
    // as empty.
    return fmt::format(R"({{"serverTime":{},"runs":{},"results":{}}})", manager.GetServerTime(),
                       manager.IsInitialized() ? ListOf(*manager.GetTournaments(), DescribeRun) : "[]",
                       manager.IsInitialized() ? ListOf(*manager.GetTournamentResults(), describeResult) : "[]");
}

// Gives all kinds of message the same keys, and those that a kind lacks keep their defaults. A
// help message with Max 5 and Received 2 gives an empty text, "max":5 and "received":2.
std::string DescribeMessage(const std::shared_ptr<ChatMessage>& message) {
    std::string text;
    int max = 0, received = 0;
    bool isByMe = false;
    if (const auto* const said = message->As<TextMessage>()) {
        text = said->Text;
    } else if (const auto* const help = message->As<HelpMessage>()) {
        max = help->Max;
        received = help->Received;
        isByMe = help->IsHelpedByMe;
    } else if (const auto* const reward = message->As<RewardMessage>()) {
        text = reward->RewardId;
        max = reward->MaxReceiver;
        // A reward lists its receivers, whereas a help message brings the number itself.
        received = static_cast<int>(reward->Receivers.size());
        isByMe = reward->IsClaimedByMe;
    }
    return fmt::format(R"({{"id":{},"type":{},"sender":{},"text":{},"max":{},"received":{},"byMe":{}}})",
                       JsonOf(message->ID), JsonOf(message->Type), JsonOf(message->Sender.Name), JsonOf(text), max,
                       received, isByMe);
}

// --- The commands

// Returns the mistake in the script, if there is one.
Task<std::string> RunOperation(Scope& scope, ScriptOperation run, Words words) {
    SocialScript& script = The<SocialScript>();
    try {
        // Last is replaced only when the operation has ended, so a print in the meantime still
        // shows the one before.
        script.Last = co_await run(scope, std::move(words));
    } catch (const ScriptError& error) {
        // A mistake in the script is no result of the operation, so Last stays as it was.
        co_return error.what();
    } catch (const OrrivantSocialException& error) {
        // An inner text is appended: "refused" with the inner text "gone" becomes "refused: gone".
        script.Last = {.Error = error.Inner.empty() ? error.what() : fmt::format("{}: {}", error.what(), error.Inner)};
    } catch (const std::exception& error) {
        // Such a failure does not stop the script, which can look at it through the print. This
        // handler must stay last, since handlers are tried in order.
        script.Last = {.Error = error.what()};
    }
    co_return "";
}

// Starts the operation once the publisher's core is ready, and waits for it.
class WaitingCommand {
public:
    explicit WaitingCommand(ScriptOperation run) : run(run) {}

    // Returns false while the command has to wait and true once it is done. A null `mistake` means
    // that no operation is running.
    bool operator()(ScriptCall& call) {
        constexpr double LongestOperation = 120;  // seconds; the operations have shorter time-outs of their own
        if (!mistake) {
            call.WaitsFor = "the publisher's core to be ready";
            if (!The<OrrivantCore>().IsReady()) return false;
            Words words;
            // The words are collected before `mistake` is set, so an exception here leaves the
            // command unstarted.
            for (std::size_t i = 0; i < call.Count(); ++i) words.push_back(call.Word(i, "an argument"));
            mistake = std::make_shared<std::optional<std::string>>();
            // The task shares ownership of the slot for its result, so the slot outlives this
            // command if need be. The operation may also end at once, and the check below then
            // passes in the same call.
            Start(The<SocialScript>().Life, run, std::move(words), mistake).Forget();
        }
        // Up to 120 seconds the text is empty; at 121 it names the operation.
        call.WaitsFor = call.Seconds() > LongestOperation ? "the operation to end" : "";
        if (!*mistake) return false;
        // Takes the text and clears the pointer before a possible throw, so the command can run
        // again even after a mistake.
        const std::string text = **std::exchange(mistake, nullptr);
        if (!text.empty()) throw ScriptError(text);
        return true;
    }

private:
    using Mistake = std::shared_ptr<std::optional<std::string>>;  // set when the operation ends; empty if there is none

    // Static and with its own copies of the words and the pointer, so the task does not depend on
    // the command object.
    static Task<> Start(Scope& scope, ScriptOperation run, Words words, Mistake mistake) {
        *mistake = co_await RunOperation(scope, run, std::move(words));
    }

    ScriptOperation run;
    Mistake mistake;
};

}  // namespace

std::string DescribeMessages(const ChatMessages& messages) { return ListOf(messages, DescribeMessage); }

SocialScript::SocialScript(Scope& life) : Life(life) {
    const auto record = [this](auto& signal, const char* name) {
        // Accepts the arguments of any signal and drops them, as only the name is recorded. The
        // pointer stays valid because the names are literals.
        signal.Connect(Life, [this, name](const auto&...) { Events.emplace_back(name); });
    };
    TeamEvents& events = The<TeamEvents>();
    record(events.OnTeamJoined, "OnTeamJoined");
    record(events.OnPlayerKicked, "OnPlayerKicked");
    record(events.OnMemberJoined, "OnMemberJoined");
    record(events.OnMemberLeft, "OnMemberLeft");
    record(events.OnMemberRoleUpdated, "OnMemberRoleUpdated");
}

std::shared_ptr<TeamChatManager> SocialScript::Chat() {
    // Connects once per manager. If there is no current one, the last chat is kept and can still
    // be printed.
    if (const auto& current = The<CurrentTeamChat>().Manager; current && current != chat) {
        chat = current;
        chatErrors = chat->OnChatError.Connect(
            [this](const std::string& title, const std::string& message) { ChatErrors.push_back({title, message}); });
    }
    return chat;
}

}  // namespace social

void RegisterSocial(Registry& registry) {
    using namespace social;
    // Every command gets a WaitingCommand of its own, so the progress of one does not affect
    // another.
    for (const OperationRow& row : SocialCommands())
        registry.AddCommand(std::string(row.Name), WaitingCommand(row.Run));
    registry.AddPrint("social", PrintSocial);
    registry.AddPrint("team", PrintTeam);
    registry.AddPrint("chat", PrintChat);
    registry.AddPrint("tournaments", PrintTournaments);
}
