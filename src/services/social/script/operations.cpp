// What the script commands and `social call` do.
#include <fmt/ranges.h>

#include <algorithm>

#include "engine/script/script.h"
#include "services/social/boards/boards.h"
#include "services/social/chat/orrivant_chat.h"
#include "services/social/core/reports.h"
#include "services/social/core/rest.h"
#include "services/social/core/social.h"
#include "services/social/script/social_script.h"
#include "services/social/teams/team_manager.h"
#include "services/social/tournaments/tournament_data_store.h"
#include "services/social/tournaments/tournament_manager.h"
#include "services/social/tournaments/tournament_repository.h"

namespace social {
namespace {

using Done = Task<OperationOutcome>;

// Gives the state that outlasts a single command: the team last read, the leaderboards by id, the
// chat errors and the scope that Life() returns.
SocialScript& Remembered() { return The<SocialScript>(); }
// The scope for functions whose parameters all come from words, such as JoinRun, and which
// therefore are not handed the caller's Scope.
Scope& Life() { return Remembered().Life; }

// --- From words to arguments

template <class T>
constexpr bool IsOptional = false;
// Matches the bare type only; Apply decays each parameter type first, so a parameter declared as a
// const reference to an optional is recognized too.
template <class T>
constexpr bool IsOptional<std::optional<T>> = true;

// An enumeration is given by its name, in any letter case.
template <class T>
T Argument(const Words& words, std::size_t index) {
    // An optional is empty only if its word is missing. A word that is there must still convert:
    // for UpdatePlayer, {"Ann"} keeps the level, {"Ann", "5"} sets it to 5, and {"Ann", "x"} fails
    // instead of being taken as no level.
    if constexpr (IsOptional<T>) {
        return index < words.size() ? T(Argument<typename T::value_type>(words, index)) : T();
    } else {
        // Indexes count from zero, the message from one. Fail must not return, because the next
        // line reads the word.
        if (index >= words.size()) Fail<ScriptError>("argument {} is missing", index + 1);
        const std::string& word = words[index];
        // Text comes first and takes the word unchanged, so a string parameter can only fail by
        // being missing.
        if constexpr (std::is_convertible_v<const std::string&, T>) {
            return word;
        } else if constexpr (std::is_enum_v<T>) {
            // Only names are accepted here, not the numbers behind them. A word that matches no
            // name leaves the loop and reaches the failure below.
            for (const EnumValue& value : ValuesOf<T>()) {
                if (EqualAnyCase(value.Name, word)) return static_cast<T>(value.Number);
            }
        } else if (T value{}; FromText(word, value)) {
            return value;
        }
        // Reached by an unknown enumeration name or by a word that FromText refuses.
        Fail<ScriptError>("'{}' cannot be argument {}", word, index + 1);
    }
}

template <class R, class... Parameters>
R Apply(R (*function)(Parameters...), const Words& words) {
    // The index sequence exists only to pair each parameter type with its position. C++ does not
    // fix the order in which the arguments are converted, so with two bad words either one may be
    // reported.
    return [&]<std::size_t... I>(std::index_sequence<I...>) {
        return function(Argument<std::decay_t<Parameters>>(words, I)...);
    }(std::index_sequence_for<Parameters...>());
}

// --- From results to outcomes

template <class T>
OperationOutcome Success(const T& value) {
    return {.Ok = true, .Result = {WriteJson(value)}};
}
// A null pointer is a success with an empty result, not a failure. A function that wants "not
// found" to fail must raise it itself, as Run and FinishedRun do.
template <class T>
OperationOutcome Success(const std::shared_ptr<T>& value) {
    return value ? Success(*value) : Success(RawJson{});
}
template <class T>
OperationOutcome Success(const T* value) {
    return value ? Success(*value) : Success(RawJson{});
}
OperationOutcome Success() { return {.Ok = true}; }
// An answer of false counts as a failed operation, though the result still carries the value. This
// is how a Task<bool> that answers false, such as the one OnMember awaits, reaches the script as
// an error.
OperationOutcome Success(bool isDone) {
    return {.Ok = isDone, .Error = isDone ? "" : "The operation answered false.", .Result = {WriteJson(isDone)}};
}

// The Finish overloads bring whatever a function returns to one type, Done. None can take void, so
// a function used with Calling must return something.
template <class T>
Done Finish(Scope&, T value) {
    co_return Success(value);
}
// Chosen over the plain overload for tasks, so the awaited value is written and not the task
// itself.
template <class T>
Done Finish(Scope&, Task<T> task) {
    co_return Success(co_await task);
}
// Being no template, this overload wins for a task that already yields an outcome. Without it the
// outcome would be wrapped in a second one, and a failure would look like a success.
Done Finish(Scope&, Done done) { return done; }

// The operation that calls a function with the words as its arguments.
template <auto Function>
Done Calling(Scope& scope, Words words) {
    // The plus turns a lambda without captures into a function pointer, from which Apply can
    // deduce the parameters. Calling is no coroutine, so a word that does not convert fails in
    // this call, before there is a task to await.
    return Finish(scope, Apply(+Function, words));
}

// Serves as the success callback of any operation, and holds its outcome.
class Callbacks {
public:
    // The number of values picks the overload: none gives a bare success, one gives its JSON. A
    // callback with two or more values would not compile, as no Success takes them.
    void operator()(const auto&... values) const { answer->Give(Success(values...)); }
    // The lambda holds its own share of the answer, so it stays usable after this object is gone.
    OnError Failed() const {
        return [answer = answer](const std::string& error) { answer->Give({.Error = error}); };
    }
    Done Outcome() const { return answer->Asked(); }

private:
    // Shared by all copies of this object and by the callbacks from Failed(). The functions below
    // return while their operation may still be running, so the answer must outlive the local
    // Callbacks.
    std::shared_ptr<Answer<OperationOutcome>> answer = std::make_shared<Answer<OperationOutcome>>();
};

// Calls `start` with the arguments, followed by a success and an error callback.
Done WithCallbacks(auto start, auto&&... arguments) {
    const Callbacks callbacks;
    // std::invoke takes free functions as well as member functions, whose object is then the first
    // argument. The arguments are passed on as lvalues, so Board(id) or Run(id) is the object
    // itself and not a copy.
    std::invoke(start, arguments..., callbacks, callbacks.Failed());
    return callbacks.Outcome();
}

// --- Players

// "me" stands for the player's own id, which a script cannot know.
std::string SocialIdOf(const std::string& word) { return word == "me" ? The<Social>().GetPlayer().SocialId : word; }

// Without an environment this is Production, so a script must name another one to use it.
Done Init(std::optional<OrrivantEnvironment> environment) {
    const Callbacks callbacks;
    Social& entry = The<Social>();
    // Both callbacks are members of Social and not parameters of its Init, so they are set before
    // the call; a result delivered during the call would otherwise miss them.
    entry.OnInitializeCallback = callbacks;
    entry.OnInitializeFailedCallback = callbacks.Failed();
    entry.Init({environment.value_or(OrrivantEnvironment::Production)});
    return callbacks.Outcome();
}

Done UpdatePlayer(std::string name, std::optional<std::int64_t> level) {
    // Starts from a copy of the current player, so the fields that the command does not name go
    // back unchanged.
    Player player = The<Social>().GetPlayer();
    player.PlayerName = name;
    player.Level = level.value_or(player.Level);
    const Callbacks callbacks;
    // Two of the callbacks report failures. Both come from the same Callbacks and give the same
    // answer, so the script sees the message whichever one is called.
    The<Social>().UpdatePlayer(player, callbacks, callbacks.Failed(), callbacks.Failed());
    return callbacks.Outcome();
}

// Without an id it answers with the player that Social holds, using no callbacks. Words are
// positional, so forceRefresh can only follow an id; "me" serves to refresh the own player.
Done GetPlayer(std::optional<std::string> socialId, std::optional<bool> forceRefresh) {
    if (!socialId) return Finish(Life(), The<Social>().GetPlayer());
    const Callbacks callbacks;
    The<Social>().GetPlayer(SocialIdOf(*socialId), callbacks, callbacks.Failed(), callbacks.Failed(),
                            forceRefresh.value_or(false));
    return callbacks.Outcome();
}

// --- Teams. The commands call the service, because its failures tell the server's reason.

Done KeepTeam(Scope&, Task<Team> read) {
    // The assignment happens only after the read has succeeded; a read that raises leaves the
    // former LastTeam in place.
    Remembered().LastTeam = co_await read;
    co_return Success(Remembered().LastTeam);
}

// The script chooses only the name and the type, and the other values are fixed here. The
// TeamManager.CreateTeam operation takes all of them as words.
Done CreateTeam(std::string name, TeamType type) {
    return KeepTeam(Life(), TeamManager::CreateTeam(name, 0, "", type, 0, 50));
}

Task<Team> JoinByName(Scope&, std::string name) {
    // The search may return more than the exact name, so each hit is compared, letter case
    // included: for "Fox" a hit "Foxes" is passed over. If several teams share the name, the first
    // one is joined.
    for (const auto& team : co_await TeamService::GetTeamsAsync(name)) {
        if (team && team->Name == name)
            co_return TeamService::FromTeamResponse(co_await TeamService::JoinTeamAsync(team->TeamId));
    }
    // Reached by an empty search result as well as by one without an exact match.
    Fail("There is no team '{}'.", name);
}

// Takes two requests, because the team id is only known from the player. A player without a team
// gives an empty Team and no failure, so ReadOwnTeam then remembers an empty team, and
// AskingMember finds nobody in it.
Task<Team> FetchOwnTeam(Scope&) {
    const std::optional<Player> player = co_await TeamService::GetPlayerAsync();
    if (!player || !player->Team) co_return Team{};
    co_return TeamService::FromTeamResponse(co_await TeamService::GetTeamAsync(player->Team->TeamId));
}

// The development server lists the applicants among the members; another one may not.
template <Task<bool> (*Act)(std::string socialId)>
Done OnMember(Scope& scope, Words words) {
    const auto name = Argument<std::string>(words, 0);
    std::vector<TeamMember> members = (co_await FetchOwnTeam(scope)).Members;
    // The applicants are requested only if no member has the name, and they replace the list. The
    // search for the entry comes after this line, since the assignment would invalidate an
    // iterator taken before it.
    if (std::ranges::count(members, name, &TeamMember::Name) == 0) members = co_await Team::GetJoinRequestsAsync();
    const auto member = std::ranges::find(members, name, &TeamMember::Name);
    if (member == members.end()) Fail("There is no member or applicant '{}'.", name);
    // The script gives a name but the service wants an id. If several entries share the name, the
    // first one is acted on.
    co_return Success(co_await Act(member->Id));
}

Task<Team> ReadTeam(Scope&, std::string id) {
    co_return TeamService::FromTeamResponse(co_await TeamService::GetTeamAsync(id));
}

Done JoinTeamObject(Scope& scope, Words words) {
    // A Team that holds nothing but its id is enough to join. After a success the result is this
    // object as JoinAsync left it; a refusal becomes a failed outcome through Success(false).
    Team team{.Id = Argument<std::string>(words, 0)};
    co_return co_await team.JoinAsync(scope) ? Success(team) : Success(false);
}

Done UpdateTeamObject(Scope& scope, Words words) {
    // Seven words are needed, the id and six values in the order below. None is optional, and all
    // are converted before UpdateTeamInfoAsync starts, so a missing word sends no update.
    Team team{.Id = Argument<std::string>(words, 0)};
    co_await team.UpdateTeamInfoAsync(scope, Argument<std::string>(words, 1), Argument<int>(words, 2),
                                      Argument<TeamType>(words, 3), Argument<std::string>(words, 4),
                                      Argument<int>(words, 5), Argument<int>(words, 6));
    co_return Success(team);
}

// The first word is the id of a team, which a request about the own team does not send.
template <auto Function>
Done OnOwnTeam(Scope& scope, Words words) {
    // The value is dropped, but the call must stay: it reports a missing id, and it guarantees
    // that begin() + 1 below is within the words.
    Argument<std::string>(words, 0);
    // The function sees its words without the id, so {"t1", "u2"} arrives as {"u2"}. A failure to
    // convert "u2" is accordingly reported as argument 1.
    return Calling<Function>(scope, {words.begin() + 1, words.end()});
}

// Reads the team anew for each question and then asks the object. The query gets all the words,
// the id included, so its own arguments start at index 1: {"t1", "wins"} asks team "t1" for the
// stat "wins".
template <auto Query>
Done AskingTeam(Scope& scope, Words words) {
    const Team team = co_await ReadTeam(scope, Argument<std::string>(words, 0));
    // Success writes the JSON while the team is still alive, so a query may return a pointer into
    // it.
    co_return Success(Query(team, words));
}

// The first word is the social id of a member or applicant of the own team.
template <auto Query>
Done AskingMember(Scope& scope, Words words) {
    const auto id = Argument<std::string>(words, 0);
    const Team team = co_await FetchOwnTeam(scope);
    // "me" is resolved only for the search; the failure below repeats the word as it was given.
    // The iterator points into the local team, which therefore must live until the query has been
    // answered.
    const auto member = std::ranges::find(team.Members, SocialIdOf(id), &TeamMember::Id);
    if (member == team.Members.end()) Fail("There is no member or applicant '{}'.", id);
    co_return Success(Query(*member, words));
}

// --- The chat

std::shared_ptr<TeamChatManager> Chat() {
    // Callers use the result without a null check, because a missing chat ends the command here.
    if (std::shared_ptr<TeamChatManager> chat = Remembered().Chat()) return chat;
    Fail<ChatOperationException>("No team chat is open.");
}

Done OpenChat(Scope&, Words) {
    // This has to come first: a player without a team has no chat whose connection could be
    // checked. Each of the two checks has its own message, so the script can tell the cases apart.
    if (!co_await TeamChatManager::GetCurrentTeamChatAsync()) Fail<ChatOperationException>("Player is not in a team");
    if (!Chat()->IsAvailable()) Fail<ChatOperationException>("Not connected to chat");
    co_return Success();
}

// The first error that the chat has raised since there were `count`.
OperationOutcome ChatErrorAfter(std::size_t count, std::string otherwise) {
    const std::vector<ErrorEventArgs>& errors = Remembered().ChatErrors;
    // The count from before is also the index of the first new error: with 2 errors before and 3
    // now, it is errors[2]. If the list has not grown, the caller's own message is used.
    return {.Error = errors.size() > count ? errors[count].Message : std::move(otherwise)};
}

template <auto Function>
Done Sending(Scope&, Words words) {
    // Counted before the function starts, so that an error raised while it starts is seen as new.
    // The chat functions answer only true or false, and the reason is found in ChatErrors.
    const std::size_t errorCount = Remembered().ChatErrors.size();
    co_return co_await Apply(+Function, words) ? Success() : ChatErrorAfter(errorCount, "The message was not sent.");
}

Done Say(Scope& scope, Words words) {
    constexpr auto say = [](std::string text) { return Chat()->SendTextMessageAsync(Life(), text); };
    // The joined text goes on as a single word, since Apply gives each parameter one word:
    // {"hello", "all"} becomes {"hello all"}. No words at all give one empty text, not a missing
    // argument.
    return Sending<say>(scope, {fmt::to_string(fmt::join(words, " "))});
}

// Without an id, the newest message of the kind.
std::string TargetOf(std::optional<std::string> id, ChatMessageType type) {
    if (id) return *id;
    std::string newest;
    // Goes on to the end without a break, so the last match wins; this relies on the messages
    // running from oldest to newest. If none is of the kind, the id stays empty and is passed on
    // as such.
    for (const auto& message : Chat()->Messages()) {
        if (message->Type == type) newest = message->ID;
    }
    return newest;
}

// These small functions exist because Sending reads the words from a plain function's parameters,
// while the chat's own methods also need the chat object and a scope.
Task<bool> AskForHelp(int count) { return Chat()->RequestHelpAsync(Life(), count); }
Task<bool> Help(std::optional<std::string> id) {
    return Chat()->SendHelpAsync(Life(), TargetOf(id, ChatMessageType::HELP));
}
// The optional id is handed on as it is, with no search for a newest message as in Help and Claim.
Task<bool> Grant(int count, std::optional<std::string> id) { return Chat()->GrantRewardAsync(Life(), count, id); }
Task<bool> Claim(std::optional<std::string> id) {
    return Chat()->ClaimRewardAsync(Life(), TargetOf(id, ChatMessageType::REWARD));
}

Done History(Scope& scope, Words words) {
    const auto limit = Argument<int>(words, 0);
    const std::size_t errorCount = Remembered().ChatErrors.size();
    const auto page = co_await Chat()->GetHistoryAsync(scope, limit, Argument<std::optional<std::string>>(words, 1));
    // An empty page is a valid answer unless an error came in during the request. The message
    // given here therefore only shows when there is no page and no new error either.
    if (!page || (page->empty() && Remembered().ChatErrors.size() > errorCount))
        co_return ChatErrorAfter(errorCount, "History request timed out");
    co_return Success(RawJson{DescribeMessages(*page)});
}

Task<bool> Connect() { return The<OrrivantChat>().ConnectAsync(); }

Done Disconnect(Scope&, Words) {
    ChatClient* const client = The<OrrivantChat>().Client();
    // Having no client is reported as an error and does not count as being disconnected already.
    if (!client) Fail<ChatOperationException>("The chat is not initialized.");
    co_await client->DisconnectAsync();
    co_return Success();
}

Done ListenToNotices(Scope&, Words) {
    co_await The<PersonalNotificationManager>().InitializeAsync();
    co_return Success();
}

// Dispose is called for its effect alone; true is returned so that Calling has a value to turn
// into a success. RenewEntry and CleanUpScores do the same.
bool StopListeningToNotices() {
    The<PersonalNotificationManager>().Dispose();
    return true;
}

// --- Leaderboards

Leaderboard& Board(int id) {
    // The first use of an id leaves an empty pointer here, which the next line fills. The board
    // then stays in Leaderboards, so the returned reference remains usable and later commands find
    // the same board, already initialized.
    std::shared_ptr<Leaderboard>& board = Remembered().Leaderboards[id];
    if (!board) board = std::make_shared<Leaderboard>(id);
    return *board;
}

// A second Init calls neither callback.
Done InitBoard(int id) {
    // Without this check the command would wait for an answer that never comes.
    if (Board(id).IsInitialized()) Fail("Multiple init requested");
    return WithCallbacks(&Leaderboard::Init, Board(id));
}

// Initializes the board first, if the script has not.
template <auto Function>
Done OnBoard(Scope& scope, Words words) {
    // The check is needed because InitBoard refuses a board that is already initialized. If the
    // initialization fails, its outcome is returned and the function does not run.
    if (const auto id = Argument<int>(words, 0); !Board(id).IsInitialized()) {
        if (const OperationOutcome outcome = co_await InitBoard(id); !outcome.Ok) co_return outcome;
    }
    // The words go on whole, because the function takes the id as its first parameter again.
    co_return co_await Calling<Function>(scope, words);
}

bool RenewEntry(int id) {
    Board(id).RenewPlayerData();
    return true;
}

// --- Tournaments

TournamentManager& Tournaments() { return The<TournamentManager>(); }

Tournament& Run(int id) {
    // The local pointer ends with this function, so the reference is valid only as long as the
    // manager keeps the tournament. The same holds for FinishedRun.
    if (const std::shared_ptr<Tournament> run = Tournaments().GetTournamentById(id)) return *run;
    Fail("There is no tournament {}.", id);
}

TournamentResult& FinishedRun(int id) {
    if (const std::shared_ptr<TournamentResult> result = Tournaments().GetTournamentResultById(id)) return *result;
    Fail("There is no result of tournament {}.", id);
}

// For the operations that never fail.
Done WithCallback(auto start, auto& object) {
    const Callbacks callbacks;
    // There is no error callback here, so an operation that does not call back would leave the
    // command waiting.
    std::invoke(start, object, callbacks);
    return callbacks.Outcome();
}

Done InitTournaments() { return WithCallback(&TournamentManager::Init, Tournaments()); }
Done GetRunBoard(int id) { return WithCallback(&Tournament::GetBoard, Run(id)); }
Done AddScore(int id, int score) { return WithCallbacks(&Tournament::AddScore, Run(id), score); }

// A join and a claim are complete once the manager has read their effect.
Done AndAbsorbed(Scope&, Done operation) {
    bool isAbsorbed = false;
    // Connected before the operation is awaited, because the update may arrive ahead of the
    // outcome. The flag lives in the coroutine's frame and so outlasts both waits.
    const Connection listening = Tournaments().OnTournamentsUpdated.Connect([&] { isAbsorbed = true; });
    const OperationOutcome outcome = co_await operation;
    // A failed operation ends the wait at once, as no update is to be expected from it. If the
    // update came first, the flag is already set and there is no wait either.
    co_await Until([&] { return isAbsorbed || !outcome.Ok; });
    co_return outcome;
}

Done JoinRun(int id, std::optional<int> segmentId) {
    const Callbacks callbacks;
    // Join takes its callbacks before the segment, while WithCallbacks puts them last, so the call
    // is written out here. Without a segment it is 0.
    Run(id).Join(callbacks, callbacks.Failed(), segmentId.value_or(0));
    return AndAbsorbed(Life(), callbacks.Outcome());
}

Done ClaimResult(int id) { return AndAbsorbed(Life(), WithCallbacks(&TournamentResult::Claim, FinishedRun(id))); }

// After the id come pairs of a social id and a score.
Done AddMatch(Scope&, Words words) {
    std::vector<ScoreUpdate> updates;
    // Words {"7", "me", "30", "u2", "20"} give two updates for tournament 7, read at i = 1 and i =
    // 3. An id without a score fails: {"7", "me"} reports that argument 3 is missing.
    for (std::size_t i = 1; i < words.size(); i += 2) {
        updates.push_back({SocialIdOf(words[i]), Argument<int>(words, i + 1)});
    }
    // The tournament is looked up after the pairs are read, so a bad score is reported before an
    // unknown tournament.
    return WithCallbacks(&Tournament::AddMatch, Run(Argument<int>(words, 0)), updates);
}

std::vector<TournamentData> OfferedRuns() {
    const TournamentManager::Tournaments* const tournaments = Tournaments().GetTournaments();
    // A null list means that the manager is not ready, which differs from an empty list; the
    // latter is a success without entries.
    if (!tournaments) Fail("TournamentManager is not initialized.");
    std::vector<TournamentData> runs;
    for (const auto& tournament : *tournaments) runs.push_back(tournament->Data);
    return runs;
}

bool CleanUpScores() {
    TournamentDataStore::CleanupAllOfflineScores();
    return true;
}

// The endpoint is a template argument, so each one yields a function of its own with the signature
// that a table row needs. Words after the command are ignored.
template <const SocialEndpoint& To>
Done AskServer(Scope& scope, Words) {
    const Outcome outcome = OutcomeOf(co_await Post(scope, To, SocialBaseData{}));
    // The server's message is passed on in either case, so a successful outcome may carry text in
    // Error; only Ok tells whether it worked.
    co_return OperationOutcome{.Ok = outcome.Succeeded(), .Error = outcome.Message};
}

// --- The tables

// clang-format off
constexpr OperationRow Calls[] = {
    {"Social.Init", Calling<Init>},
    {"Social.GetPlayer", Calling<GetPlayer>},
    {"Social.UpdatePlayer", Calling<UpdatePlayer>},
    {"Player.UpdateStatAsync", Calling<Player::UpdateStatAsync>},
    {"Player.GetStatValue", Calling<[](std::string stat) { return The<Social>().GetPlayer().GetStatValue(stat); }>},

    {"SocialConst.ReportURL", Calling<ReportURL>},
    {"ReportManager.ReportPlayer", Calling<ReportManager::ReportPlayer>},
    {"ReportManager.ReportTeam", Calling<ReportManager::ReportTeam>},
    {"ReportManager.ReportMessage", Calling<[](std::string id, std::optional<std::string> channel) {
        // A script may leave out the channel, which then is passed as an empty text.
        return ReportManager::ReportMessage(id, channel.value_or(""));
    }>},

    {"Leaderboard.Init", Calling<InitBoard>},
    {"Leaderboard.SetScore", OnBoard<[](int id, int n) { return WithCallbacks(&Leaderboard::SetScore, Board(id), n); }>},
    {"Leaderboard.AddScore", OnBoard<[](int id, int n) { return WithCallbacks(&Leaderboard::AddScore, Board(id), n); }>},
    {"Leaderboard.GetLeaderboard", OnBoard<[](int id) { return WithCallbacks(&Leaderboard::GetLeaderboard, Board(id)); }>},
    {"Leaderboard.GetRecords", OnBoard<[](int id, LeaderboardType type) {
        return WithCallbacks(&Leaderboard::GetRecords, Board(id), type);
    }>},
    {"Leaderboard.GetEventGroup", OnBoard<[](int id) { return WithCallbacks(&Leaderboard::GetEventGroup, Board(id)); }>},
    {"Leaderboard.GetBoardPlayer", OnBoard<[](int id) { return Board(id).GetBoardPlayer(); }>},
    {"Leaderboard.GetNextUnixSeconds", OnBoard<[](int id) { return Board(id).GetNextUnixSeconds(); }>},
    {"Leaderboard.RenewPlayerData", OnBoard<RenewEntry>},
    {"HonorWall.GetHonors", Calling<[] { return WithCallbacks(HonorWall::GetHonors); }>},
    {"HonorWall.GrantHonor", Calling<[](int id) { return WithCallbacks(HonorWall::GrantHonor, id); }>},
    {"InboxService.GetInboxAsync", Calling<InboxService::GetInboxAsync>},
    {"InboxService.MarkAsReadAsync", Calling<InboxService::MarkAsReadAsync>},
    {"InboxManager.GetInbox", Calling<InboxManager::GetInbox>},
    {"InboxManager.MarkAsRead", Calling<InboxManager::MarkAsRead>},

    {"TeamManager.SuggestedTeams", Calling<TeamManager::SuggestedTeams>},
    {"TeamManager.Search", Calling<TeamManager::Search>},
    {"TeamManager.CreateTeam", Calling<TeamManager::CreateTeam>},
    {"TeamManager.GetTeam", Calling<TeamManager::GetTeam>},
    {"TeamManager.GetMyTeamId", Calling<TeamManager::GetMyTeamId>},
    {"TeamManager.GetMyJoinRequests", Calling<TeamManager::GetMyJoinRequests>},
    {"TeamManager.IsUserOnline", Calling<TeamManager::IsUserOnline>},
    {"TeamManager.GetTeamCoopEvent", Calling<TeamManager::GetTeamCoopEvent>},
    {"TeamManager.IncrementTeamCoopEvent", Calling<TeamManager::IncrementTeamCoopEvent>},
    {"TeamManager.SetTeamCoopEventClaimed", Calling<TeamManager::SetTeamCoopEventClaimed>},
    {"TeamManager.CheckTeamCoopEventRewards", Calling<TeamManager::CheckTeamCoopEventRewards>},
    {"TeamManager.GetTeamTopStat", Calling<TeamManager::GetTeamTopStat>},
    {"TeamManager.GetPlayerTopStat", Calling<TeamManager::GetPlayerTopStat>},
    {"TeamManager.GetWarState", Calling<TeamManager::GetWarState>},
    {"TeamManager.GetWarRanking", Calling<TeamManager::GetWarRanking>},
    {"TeamManager.GetWarPhaseRanking", Calling<TeamManager::GetWarPhaseRanking>},
    {"TeamManager.AddWarScore", Calling<TeamManager::AddWarScore>},

    {"TeamService.GetPlayerAsync", Calling<TeamService::GetPlayerAsync>},
    {"TeamService.GetMyTeamIdAsync", Calling<TeamService::GetMyTeamIdAsync>},
    {"TeamService.IsServerHealthyAsync", Calling<TeamService::IsServerHealthyAsync>},
    {"TeamService.GetTeamsAsync", Calling<TeamService::GetTeamsAsync>},
    {"TeamService.GetTeamAsync", Calling<TeamService::GetTeamAsync>},
    {"TeamService.CreateTeamAsync", Calling<TeamService::CreateTeamAsync>},
    {"TeamService.UpdateTeamAsync", Calling<TeamService::UpdateTeamAsync>},
    {"TeamService.JoinTeamAsync", Calling<TeamService::JoinTeamAsync>},
    {"TeamService.LeaveTeamAsync", Calling<TeamService::LeaveTeamAsync>},
    {"TeamService.PromoteMemberAsync", Calling<TeamService::PromoteMemberAsync>},
    {"TeamService.DemoteMemberAsync", Calling<TeamService::DemoteMemberAsync>},
    {"TeamService.KickMemberAsync", Calling<TeamService::KickMemberAsync>},
    {"TeamService.GetJoinRequestsAsync", Calling<TeamService::GetJoinRequestsAsync>},
    {"TeamService.GetPlayerJoinRequestsAsync", Calling<TeamService::GetPlayerJoinRequestsAsync>},
    {"TeamService.AcceptJoinRequestAsync", Calling<TeamService::AcceptJoinRequestAsync>},
    {"TeamService.RejectJoinRequestAsync", Calling<TeamService::RejectJoinRequestAsync>},
    {"TeamService.IncrementStatAsync", Calling<TeamService::IncrementStatAsync>},
    {"TeamService.UpdateTeamStatAsync", Calling<TeamService::UpdateTeamStatAsync>},
    {"TeamService.UpdatePlayerStatAsync", Calling<TeamService::UpdatePlayerStatAsync>},
    {"TeamService.GetTeamTopStatAsync", Calling<TeamService::GetTeamTopStatAsync>},
    {"TeamService.GetPlayerTopStatAsync", Calling<TeamService::GetPlayerTopStatAsync>},
    {"TeamService.GetTeamCoopEventAsync", Calling<TeamService::GetTeamCoopEventAsync>},
    {"TeamService.IncrementTeamCoopEventAsync", Calling<TeamService::IncrementTeamCoopEventAsync>},
    {"TeamService.SetTeamCoopEventClaimedAsync", Calling<TeamService::SetTeamCoopEventClaimedAsync>},
    {"TeamService.CheckTeamCoopEventRewardsAsync", Calling<TeamService::CheckTeamCoopEventRewardsAsync>},
    {"TeamService.GetWarStateAsync", Calling<TeamService::GetWarStateAsync>},
    {"TeamService.GetWarRankingAsync", Calling<TeamService::GetWarRankingAsync>},
    {"TeamService.GetWarPhaseRankingAsync", Calling<TeamService::GetWarPhaseRankingAsync>},
    {"TeamService.AddWarScoreAsync", Calling<TeamService::AddWarScoreAsync>},

    {"Team.JoinAsync", JoinTeamObject},
    {"Team.UpdateTeamInfoAsync", UpdateTeamObject},
    {"Team.LeaveAsync", OnOwnTeam<Team::LeaveAsync>},
    {"Team.KickMemberAsync", OnOwnTeam<[](std::string id) { return Team::KickMemberAsync({.Id = id}); }>},
    {"Team.GetJoinRequestsAsync", OnOwnTeam<Team::GetJoinRequestsAsync>},
    {"Team.AcceptJoinRequestAsync", OnOwnTeam<Team::AcceptJoinRequestAsync>},
    {"Team.RejectJoinRequestAsync", OnOwnTeam<Team::RejectJoinRequestAsync>},
    {"Team.IncrementStatAsync", OnOwnTeam<Team::IncrementStatAsync>},
    {"Team.UpdateStatAsync", OnOwnTeam<Team::UpdateStatAsync>},
    {"Team.GetTeamMembers", AskingTeam<[](const Team& team, const Words&) { return team.GetTeamMembers(); }>},
    {"Team.IsMember", AskingTeam<[](const Team& team, const Words&) { return team.IsMember(); }>},
    {"Team.GetStat", AskingTeam<[](const Team& team, const Words& words) {
        return team.GetStat(Argument<std::string>(words, 1));
    }>},
    {"Team.GetStatValue", AskingTeam<[](const Team& team, const Words& words) {
        return team.GetStatValue(Argument<std::string>(words, 1));
    }>},
    {"TeamMember.GetProfile", AskingMember<[](const TeamMember& member, const Words&) { return member.GetProfile(); }>},
    {"TeamMember.GetStat", AskingMember<[](const TeamMember& member, const Words& words) {
        return member.GetStat(Argument<std::string>(words, 1));
    }>},
    {"TeamMember.GetStatValue", AskingMember<[](const TeamMember& member, const Words& words) {
        return member.GetStatValue(Argument<std::string>(words, 1));
    }>},
    {"TeamMember.PromoteMemberAsync", Calling<[](std::string id) { return TeamMember{id}.PromoteMemberAsync(); }>},
    {"TeamMember.DemoteMemberAsync", Calling<[](std::string id) { return TeamMember{id}.DemoteMemberAsync(); }>},

    {"OrrivantChat.ConnectAsync", Calling<Connect>},
    {"ChatClient.DisconnectAsync", Disconnect},
    {"PersonalNotificationManager.InitializeAsync", ListenToNotices},
    {"PersonalNotificationManager.Dispose", Calling<StopListeningToNotices>},
    {"TeamChatManager.GetCurrentTeamChatAsync", OpenChat},
    {"TeamChatManager.GetHistoryAsync", History},
    {"TeamChatManager.SendTextMessageAsync", Say},
    {"TeamChatManager.RequestHelpAsync", Sending<AskForHelp>},
    {"TeamChatManager.GrantRewardAsync", Sending<Grant>},
    {"TeamChatManager.SendHelpAsync", Sending<Help>},
    {"TeamChatManager.ClaimRewardAsync", Sending<Claim>},

    {"TournamentManager.Init", Calling<InitTournaments>},
    {"TournamentManager.GetTournaments", Calling<OfferedRuns>},
    {"TournamentManager.GetTournamentById", Calling<[](int id) { return Run(id).Data; }>},
    {"TournamentManager.GetTournamentResultById", Calling<[](int id) { return FinishedRun(id).Data; }>},
    {"TournamentManager.GetServerTime", Calling<[] { return Tournaments().GetServerTime(); }>},
    {"TournamentManager.IsOnline", Calling<[] { return WithCallback(&TournamentManager::IsOnline, Tournaments()); }>},
    {"TournamentOps.GetTournamentStates", Calling<[](int id, int scheduleId) {
        // The repository takes a list, so the one pair from the script becomes a list with one
        // entry.
        return WithCallbacks(&TournamentRepository::GetTournamentStates, The<TournamentRepository>(),
                             std::vector<TournamentAndScheduleId>{{id, scheduleId}});
    }>},
    {"TournamentOps.RefreshTournament", Calling<[](int id, int scheduleId) {
        return WithCallbacks(&TournamentRepository::RefreshTournament, The<TournamentRepository>(),
                             TournamentAndScheduleId{id, scheduleId});
    }>},
    {"TournamentManagerOps.GetTournamentInitialConfig", Calling<[] {
        return WithCallbacks(&TournamentRepository::GetTournamentInitialConfig, The<TournamentRepository>());
    }>},
    {"TournamentDataStore.CleanupAllOfflineScores", Calling<CleanUpScores>},
    {"Tournament.IsRunning", Calling<[](int id) { return Run(id).IsRunning(); }>},
    {"Tournament.Join", Calling<JoinRun>},
    {"Tournament.AddScore", Calling<AddScore>},
    {"Tournament.AddMatch", AddMatch},
    {"Tournament.ListMatches", Calling<[](int id) { return WithCallbacks(&Tournament::ListMatches, Run(id)); }>},
    {"Tournament.GetBoard", Calling<GetRunBoard>},
    {"Tournament.GetRemainingSeconds", Calling<[](int id) { return Run(id).GetRemainingSeconds(); }>},
    {"TournamentResult.GetBoard", Calling<[](int id) { return WithCallback(&TournamentResult::GetBoard, FinishedRun(id)); }>},
    {"TournamentResult.Claim", Calling<ClaimResult>},
};
// clang-format on

Done CallByName(Scope& scope, Words words) {
    // Reading the name through Argument also makes sure that there is a first word to skip below.
    // {"Tournament.Join", "7", "2"} runs JoinRun with {"7", "2"}.
    const auto name = Argument<std::string>(words, 0);
    // Names must match exactly, letter case included, unlike the enumeration names among the
    // arguments.
    const OperationRow* const row = std::ranges::find(Calls, name, &OperationRow::Name);
    if (row != std::end(Calls)) return row->Run(scope, {words.begin() + 1, words.end()});
    // The list of known names is put together only on a failure. Each name but the first is
    // preceded by a comma, as the text is empty only before the first.
    std::string names;
    for (const OperationRow& known : Calls) names += fmt::format("{}{}", names.empty() ? "" : ", ", known.Name);
    Fail<ScriptError>("'{}' is no operation; there are {}", name, names);
}

// Goes through KeepTeam, so that the joined team becomes LastTeam; the TeamService.JoinTeamAsync
// operation does not touch it.
Done JoinTeam(std::string name) { return KeepTeam(Life(), JoinByName(Life(), name)); }
Done ReadOwnTeam() { return KeepTeam(Life(), FetchOwnTeam(Life())); }
// Swaps the order for "chat grant", where the reward id comes first and is required. The
// TeamChatManager.GrantRewardAsync operation takes the count first and may omit the id.
Task<bool> GrantById(std::string rewardId, int count) { return Grant(count, rewardId); }

// The short commands share most handlers with Calls, so a change to InitTournaments or Claim
// affects both tables. The commands on members differ: they take a name through OnMember, where
// the TeamService operations call the service directly.
constexpr OperationRow Commands[] = {
    {"social init", Calling<Init>},
    {"social name", Calling<UpdatePlayer>},
    {"social call", CallByName},

    {"team create", Calling<CreateTeam>},
    {"team join", Calling<JoinTeam>},
    {"team leave", Calling<TeamService::LeaveTeamAsync>},
    {"team read", Calling<ReadOwnTeam>},
    {"team accept", OnMember<TeamService::AcceptJoinRequestAsync>},
    {"team reject", OnMember<TeamService::RejectJoinRequestAsync>},
    {"team kick", OnMember<TeamService::KickMemberAsync>},
    {"team promote", OnMember<TeamService::PromoteMemberAsync>},
    {"team demote", OnMember<TeamService::DemoteMemberAsync>},

    {"chat connect", Calling<Connect>},
    {"chat open", OpenChat},
    {"chat history", History},
    {"chat say", Say},
    {"chat ask-help", Sending<AskForHelp>},
    {"chat help", Sending<Help>},
    {"chat grant", Sending<GrantById>},
    {"chat claim", Sending<Claim>},

    {"tournament init", Calling<InitTournaments>},
    {"tournament join", Calling<JoinRun>},
    {"tournament board", Calling<GetRunBoard>},
    {"tournament claim", Calling<ClaimResult>},
    {"tournament score", Calling<AddScore>},

    {"server drop-sockets", AskServer<SocialConst::DropSocketsEp>},
    {"server end-run", AskServer<SocialConst::EndRunEp>},
};

}  // namespace

// The span refers to a constant with static storage, so it stays valid for the whole run. The
// operations in Calls are not in it; a script reaches them through "social call".
std::span<const OperationRow> SocialCommands() { return Commands; }

}  // namespace social
