#include "server/social/backend.h"

#include <openssl/crypto.h>

#include "base/files/files.h"
#include "base/records/json.h"
#include "engine/network/encoding.h"
#include "server/routes.h"
#include "server/social/routes.h"
#include "services/social/core/token_claims.h"

using namespace social;

namespace {

// Nothing unless this game has signed it. Its times are not judged, because a script has a clock of its own.
std::optional<TokenClaims> ClaimsOf(const std::string& token, const std::string& gameId,
                                    const std::string& gameSecret) {
    const std::vector<std::string_view> parts = Split(token, '.');
    if (parts.size() != 3) return {};
    const std::string right = Base64Url(HmacSha256(gameSecret, token.substr(0, token.rfind('.'))));
    if (parts[2].size() != right.size() || CRYPTO_memcmp(parts[2].data(), right.data(), right.size()) != 0) return {};

    std::string base64 = ReplaceAll(ReplaceAll(std::string(parts[1]), "-", "+"), "_", "/");
    base64.append((4 - base64.size() % 4) % 4, '=');
    TokenClaims claims;
    if (Problems ignored; !ReadJson(FromBase64(base64).value_or(""), claims, ignored) || claims.GameId != gameId)
        return {};
    return claims;
}

HttpAnswer AnswerOf(const Refusal& refusal) {
    return {.Status = refusal.Status,
            .Body = WriteJson(TournamentErrorResponse{.ErrorCode = refusal.Code, .Message = refusal.what()})};
}

}  // namespace

SocialBackend::SocialBackend(std::filesystem::path file, std::string game, std::string secret)
    : stateFile(std::move(file)),
      gameId(std::move(game)),
      gameSecret(std::move(secret)),
      world(std::make_unique<SocialWorld>()) {
    if (Problems problems;
        !ReadJson(ReadFile(stateFile).value_or("{}"), world->State, problems, {.File = stateFile.native()})) {
        Fail("{}", problems.Text());
    }
    savedText = WriteJson(world->State);
}

SocialBackend::~SocialBackend() = default;

HttpAnswer SocialBackend::AnswerRequest(Call& call) {
    try {
        const std::string userId = call.Record.value("user_id", "");
        const bool isUser = call.Saved["users"].contains(userId);
        SavedPlayer nobody;
        for (const SocialRoute& route : SocialRoutes()) {
            const std::optional<std::string_view> segment = MatchPath(route.Endpoint.Path, call.Wildcard);
            if (!segment) continue;
            if (route.NeedsUser && !isUser) throw Refusal(401, "there is no such user");
            SocialCall request{.World = *world,
                               .Me = isUser ? EnsurePlayer(*world, userId) : nobody,
                               .Body = call.Request.Body,
                               .Segment = Unescaped(*segment)};
            return {.Body = call.Merged(Json::parse(route.Answer(request))).dump()};
        }
        throw Refusal(404, "there is no such path");
    } catch (const Refusal& refusal) {
        return AnswerOf(refusal);
    }
}

HttpAnswer SocialBackend::OpenSocket(const Call& call) {
    if (call.Request.Socket == 0) return AnswerOf(Refusal(426, "this is the address of a WebSocket"));
    std::map<std::string, std::string> parameters = ParametersOf(call.Query);
    const std::string& socialId = parameters["social_id"];
    const std::optional<TokenClaims> claims = ClaimsOf(parameters["token"], gameId, gameSecret);
    const auto bearer = call.Request.Headers.find("authorization");
    if (!claims || bearer == call.Request.Headers.end() || bearer->second != "Bearer " + socialId) {
        return AnswerOf(Refusal(401, "the token or the bearer is wrong"));
    }
    const auto isOwner = [&](const SavedPlayer& player) {
        return player.SocialId == socialId && player.UserId == claims->UserId;
    };
    if (std::ranges::none_of(world->State.Players, isOwner))
        return AnswerOf(Refusal(403, "this is not the user's social id"));
    world->Sockets[call.Request.Socket] = {.SocialId = socialId};
    return {.Status = 101};
}

HttpAnswer SocialBackend::ShowReport(const Call& call) const {
    constexpr std::string_view Title = "Test report";
    std::map<std::string, std::string> parameters = ParametersOf(call.Query);
    const std::optional<TokenClaims> claims = ClaimsOf(parameters["token"], gameId, gameSecret);
    if (!claims) return Page(401, Title, "<p>The token is wrong.");
    parameters.erase("token");
    std::string body = fmt::format("<p>From the user {}, with the social id {}.", EscapedForHtml(claims->UserId),
                                   EscapedForHtml(claims->SocialId));
    for (const auto& [name, value] : parameters)
        body += fmt::format("<p>{}: {}", EscapedForHtml(name), EscapedForHtml(value));
    return Page(200, Title, body);
}

bool SocialBackend::HandleChatEvent(int socket, const std::string& text, const std::optional<std::string>& denial) {
    ChatEnvelope event;
    Problems ignored;
    const bool isReadable = ReadJson(ValidUtf8(text), event, ignored);
    if (isReadable && !denial) return world->HandleChatEvent(socket, event);
    world->Deny(socket, event, denial.value_or("this is no envelope"));
    return false;
}

void SocialBackend::ForgetSocket(int socket) { world->Sockets.erase(socket); }

std::vector<SocketOrder> SocialBackend::TakeOrders() { return std::exchange(world->Outbox, {}); }

void SocialBackend::Save() {
    std::string text = WriteJson(world->State);
    if (text == savedText) return;
    if (!WriteFile(stateFile, text)) Fail("{}: cannot be written", stateFile.string());
    savedText = std::move(text);
}
