/*
 * Requests, chat events and ended sockets are handled one at a time under a mutex, since they
 * share the saved state, the answers, the fault counts and the social backend. A request first
 * rereads the answers file, then has to pass the checks of its path, signature and fault before
 * its route works on `saved` and `social`. What the route changed is saved before the answer
 * returns, and the socket orders it left go out through CarryOrder last. An exception from a route
 * becomes a 400 or 500 answer.
 */
#include "server/backend.h"

#include <openssl/crypto.h>

#include <fstream>

#include "base/core/error.h"
#include "base/core/log.h"
#include "base/files/files.h"
#include "base/text/text.h"
#include "engine/network/encoding.h"
#include "server/routes.h"

namespace fs = std::filesystem;

namespace {

const Logger logger{"Server"};

// With exceptions turned off, broken text parses to a discarded value, which is no object either,
// so both cases fail with the name of the file.
Json ParseObject(const std::string& text, const fs::path& file) {
    Json json = Json::parse(text, nullptr, false);
    if (!json.is_object()) Fail("{}: this is no JSON object", file.string());
    return json;
}

// Both files that the server writes hold the secret.
void WritePrivateFile(const fs::path& file, const std::string& text) {
    fs::create_directories(file.parent_path());
    if (!WriteFile(file, text)) Fail("{}: cannot be written", file.string());
    fs::permissions(file, fs::perms::owner_read | fs::perms::owner_write);
}

// The name must be in lower case, as the keys of Headers are. A missing header gives the same
// result as an empty one.
std::string HeaderOf(const HttpRequest& request, const std::string& name) {
    const auto found = request.Headers.find(name);
    return found == request.Headers.end() ? "" : found->second;
}

// An empty object where the text is none. What is nested more deeply than any request of the game is left out, because
// writing a value into the log takes stack for each of its levels.
Json ObjectIn(const std::string& text) {
    constexpr int DeepestNesting = 200;
    // A value for which this returns false is dropped while parsing goes on, so the shallower
    // parts of the record still count.
    const auto isKept = [](int depth, Json::parse_event_t, const Json&) { return depth <= DeepestNesting; };
    Json json = Json::parse(text, isKept, false);
    return json.is_object() ? json : Json::object();
}

}  // namespace

Backend::Backend(fs::path data, fs::path answersAt, std::string reachedBy)
    : dataFolder(std::move(data)), answersFile(std::move(answersAt)), address(std::move(reachedBy)) {
    const fs::path file = dataFolder / "state.json";
    // Where no text can be had, "{}" stands in, and the missing GameId then starts a new state.
    // Text that is no object fails here instead of being replaced.
    saved = ParseObject(ReadFile(file).value_or("{}"), file);
    if (!saved.contains("GameId")) {
        saved = {{"GameId", RandomHex(64)},
                 {"GameSecret", RandomHex(64)},
                 {"users", Json::object()},
                 {"checkouts", Json::object()}};
    }
    gameId = saved.at("GameId");
    gameSecret = saved.at("GameSecret");
    // The social backend needs the ids, which are known only once the state is read, so it cannot
    // be made in the initializer list.
    social.emplace(dataFolder / "social.json", gameId, gameSecret);
    Save();
    // Called directly, so a bad answers file stops the construction; later requests go through
    // RefreshAnswers, which only logs the error.
    ReadAnswers();
}

void Backend::WriteSettingsFor(const fs::path& playerFolder, const fs::path& trustedCertificate) const {
    nlohmann::ordered_json settings;
    for (const char* const host : {"ApiHost", "LiveOpsHost", "PushHost", "CheckoutHost", "SocialHost", "ReportHost"})
        settings[host] = address;
    settings["ChatHost"] = ReplaceFirst(address, "http", "ws");
    settings["GameId"] = gameId;
    settings["GameSecret"] = gameSecret;
    if (!trustedCertificate.empty()) settings["TrustedCertificate"] = trustedCertificate.string();
    WritePrivateFile(playerFolder / "publisher.json", settings.dump(2) + "\n");
}

HttpAnswer Backend::Handle(const HttpRequest& request) {
    const std::lock_guard lock(mutex);
    // Without a '?', find gives npos and substr takes the whole target.
    const std::string path = request.Target.substr(0, request.Target.find('?'));
    Json envelope = ObjectIn(request.Body);
    // The body {"data": "{\"user_id\": \"a\"}", "is_offline": true} gives the record {"user_id":
    // "a"}, with the flag left in the envelope. A body without a text in "data" is itself the
    // record.
    const bool isWrapped = envelope.contains("data") && envelope["data"].is_string();
    const Json record = isWrapped ? ObjectIn(envelope["data"]) : envelope;

    RefreshAnswers();
    HttpAnswer answer;
    try {
        answer = Answer(request, path, record);
        Save();
    } catch (const std::exception& error) {
        logger.Warn("{}: {}", path, error.what());
        // A route that reads a number where the record has text gets a Json exception, so that
        // kind is blamed on the request; other errors, such as a failed write, count as the
        // server's.
        const bool isBadRecord = dynamic_cast<const Json::exception*>(&error) != nullptr;
        answer = {.Status = isBadRecord ? 400 : 500, .Body = error.what(), .ContentType = "text/plain"};
    }

    // Looking up a missing flag adds a null to the envelope, which is unequal to true. The record
    // is a copy and stays as it was.
    LogRequest({{"path", path},
                {"status", answer.Status},
                {"is_offline", envelope["is_offline"] == true},
                {"is_fail", envelope["is_fail"] == true},
                {"record", record}});
    // CarryOrder runs with the mutex held, so it must not call back into this class.
    for (SocketOrder& order : social->TakeOrders()) CarryOrder(std::move(order));
    return answer;
}

// An event has the path "chat/" and its type. A fault's status denies it; its body alone replaces the answer.
void Backend::HandleChatEvent(int socket, const std::string& text) {
    const std::lock_guard lock(mutex);
    RefreshAnswers();
    Guarded(logger, "chat event", [&] {
        Json event = ObjectIn(text);
        const std::string path = "chat/" + (event["type"].is_string() ? event["type"].get<std::string>() : "");
        const Json fault = TakeFault(path);
        int status = fault.value("status", 200);
        std::vector<SocketOrder> orders;
        // A body without a status goes to the sender as it is, and the social backend never learns
        // of the event.
        if (fault.contains("body") && !fault.contains("status")) {
            orders.push_back({.Socket = socket, .Text = fault["body"]});
        } else {
            // A status makes its body the reason for the denial, or "a fault" if it has none. The
            // log then shows the fault's status, while a refusal by the social backend itself is
            // logged as 403.
            const auto denial = fault.contains("status") ? std::optional(fault.value("body", "a fault")) : std::nullopt;
            if (!social->HandleChatEvent(socket, text, denial) && !denial) status = 403;
            orders = social->TakeOrders();
            Save();
        }
        LogRequest({{"path", path}, {"status", status}, {"is_offline", false}, {"is_fail", false}, {"record", event}});
        for (SocketOrder& order : orders) {
            // The fault's delay replaces the one each order had, with 0 if the fault names none.
            order.DelaySeconds = fault.value("delay", 0.0);
            CarryOrder(std::move(order));
        }
    });
}

void Backend::ForgetSocket(int socket) {
    const std::lock_guard lock(mutex);
    social->ForgetSocket(socket);
}

void Backend::LogRequest(const Json& line) const {
    // The path is logged even when the request was refused for bytes that are not UTF-8; without
    // the replace handler, dump would throw on them.
    std::ofstream(dataFolder / "requests.jsonl", std::ios::app)
        << line.dump(-1, ' ', false, Json::error_handler_t::replace) + "\n";
}

HttpAnswer Backend::Answer(const HttpRequest& request, const std::string& path, const Json& record) {
    // Parts of the path are saved, and the saved file could not be written with other bytes.
    if (ValidUtf8(request.Target) != request.Target) return {.Status = 400};
    const std::optional<RouteMatch> match = FindRoute(path);
    if (!match) return {.Status = 404};
    // This comes before the fault, so an unsigned request does not use up one of the fault's
    // times.
    if (match->Found->IsSigned && !IsSigned(request)) return {.Status = 401};

    // A fault with a status or a body replaces the route, so the request has no effect.
    const Json fault = TakeFault(path);
    HttpAnswer answer{.Status = fault.value("status", 200), .Body = fault.value("body", "")};
    if (!fault.contains("status") && !fault.contains("body")) {
        const fs::path files = answersFile.parent_path() / "files";
        // For the target "/a?b=1" the path has 2 characters, so the query starts at 3. Without a
        // query that would lie past the end, where substr throws, hence the min.
        Call call{.Request = request,
                  .Path = path,
                  .Query = std::string_view(request.Target).substr(std::min(path.size() + 1, request.Target.size())),
                  .Wildcard = match->Wildcard,
                  .Record = record,
                  .AnswersFile = answers,
                  .FilesFolder = files,
                  .Saved = saved,
                  .Social = *social};
        answer = match->Found->Answer(call);
    }
    // A fault with only a delay lets the route run, then holds back its answer.
    answer.DelaySeconds = fault.value("delay", answer.DelaySeconds);
    return answer;
}

bool Backend::IsSigned(const HttpRequest& request) const {
    // The signature covers the raw bytes of the body, so even an added space breaks it. The sizes
    // must match first, because CRYPTO_memcmp reads the same number of bytes from both.
    const std::string given = HeaderOf(request, "authorization"), right = Hex(HmacSha256(gameSecret, request.Body));
    return HeaderOf(request, "gameid") == gameId && given.size() == right.size() &&
           CRYPTO_memcmp(given.data(), right.data(), right.size()) == 0;
}

// An empty object when the path has no fault, or its fault was played often enough.
Json Backend::TakeFault(const std::string& path) {
    const Json fault = answers.value("faults", Json::object()).value(path, Json::object());
    // With "times" 2 the count is 0 and 1 for the calls that play the fault, and 2 >= 2 ends it at
    // the third. Faults without "times" are not counted and never run out.
    const bool isUsedUp = fault.contains("times") && faultsPlayed[path]++ >= fault["times"];
    return isUsedUp ? Json::object() : fault;
}

void Backend::ReadAnswers() {
    const std::optional<std::string> text = ReadFile(answersFile);
    if (!text) Fail("{}: cannot be read", answersFile.string());
    // answersText starts out empty, so without the second test an empty file would pass as
    // unchanged at the start instead of failing in ParseObject.
    if (*text == answersText && !text->empty()) return;
    // Kept before parsing, so that a broken text is reported once and not at each request. If
    // ParseObject throws, the old answers and their fault counts stay.
    answersText = *text;

    answers = ParseObject(ReplaceAll(*text, "{host}", address), answersFile);
    faultsPlayed.clear();
}

void Backend::RefreshAnswers() {
    try {
        ReadAnswers();
    } catch (const std::exception& error) {
        logger.Error("{}; the answers stay as they were", error.what());
    }
}

void Backend::Save() {
    social->Save();
    std::string text = saved.dump(1);
    // Requests that change nothing write nothing. savedText follows only after a successful write,
    // so a failed one is tried again at the next Save.
    if (text == savedText) return;
    WritePrivateFile(dataFolder / "state.json", text);
    savedText = std::move(text);
}
