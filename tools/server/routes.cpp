#include "server/routes.h"

#include <openssl/rand.h>

#include <charconv>

#include "base/core/error.h"
#include "base/files/files.h"
#include "base/text/text.h"
#include "engine/network/encoding.h"
#include "server/social/backend.h"
#include "server/social/world.h"

namespace {

constexpr std::int64_t CheckoutSeconds = 3600;

HttpAnswer Ok(const Json& body) { return {.Body = body.dump()}; }
HttpAnswer Refused(int status, std::string_view why) { return {.Status = status, .Body = Json{{"error", why}}.dump()}; }

// The wire writes an absent text as null.
std::string TextOf(const Json& record, const char* member) {
    const auto found = record.find(member);
    return found != record.end() && found->is_string() ? found->get<std::string>() : "";
}

// --- Players

// Players are known by their id alone: all scripted runs share one device id and start time.
Json& UserOf(Call& call) {
    const std::string id = TextOf(call.Record, "user_id");
    Json& user = call.Saved["users"][id];
    if (user.is_null()) user = Json::object();
    return user;
}

Json RemoteConfigOf(const Call& call) {
    Json keys = Json::array(), values = Json::array();
    const Json remote = call.AnswersFile.value("remote", Json::object());
    for (const auto& [key, value] : remote.items()) {
        keys.push_back(key);
        values.push_back(value.is_string() ? value.get<std::string>() : value.dump());
    }
    return {{"tag", "development"}, {"data", {{"keys", keys}, {"values", values}}}};
}

// Makes a new player unless the request names a known one.
Json OpenResponseFor(Call& call) {
    std::string id = TextOf(call.Record, "user_id");
    if (id.empty() || !call.Saved["users"].contains(id)) {
        id = RandomHex(24);
        call.Saved["users"][id] = Json::object();
    }
    const Json own = {
        {"user_id", id}, {"remote_config_version", 1}, {"remote_config_json", RemoteConfigOf(call).dump()}};
    Json response = call.Merged(call.Merged(own, "/v3/open"));
    response["hash"] = Hex(Sha256(response.dump()));

    // A question that the player has answered is not asked again. The hash stays, because the game makes the same
    // change to the response that it has stored.
    const Json answered = call.Saved["users"][id].value("answered", Json::object());
    for (const auto& [question, answer] : answered.items()) {
        const Json::json_pointer required("/compliance/" + question + "/required");
        if (response.contains(required)) response[required] = false;
    }
    response["server_time"] = social::Now() * 1000;
    return response;
}

HttpAnswer Open(Call& call) {
    const Json response = OpenResponseFor(call);
    return TextOf(call.Record, "hash") == TextOf(response, "hash") ? HttpAnswer{.Status = 204} : Ok(response);
}

HttpAnswer CreateUser(Call& call) { return Ok(OpenResponseFor(call)); }

// For records that are only logged, and for answers that come from the answers file alone.
HttpAnswer Plain(Call& call) { return Ok(call.Merged(Json::object())); }
HttpAnswer PlainList(Call& call) { return Ok(call.Merged(Json::array())); }

HttpAnswer CheckHealth(Call& call) { return Ok(call.Merged({{"retry_period", 300}, {"retry_count", 4}})); }

HttpAnswer KeepAnswer(Call& call, const char* question) {
    UserOf(call)["answered"][question] = call.Record.value("accepted", true);
    return Plain(call);
}

// --- Storage and collectibles

Json StorageOf(Call& call) { return UserOf(call).value("storage", Json{{"version", 0}, {"storage_data", ""}}); }

HttpAnswer DownloadStorage(Call& call) { return Ok(call.Merged(StorageOf(call))); }

// Keeps the highest version that it was sent.
HttpAnswer SyncStorage(Call& call) {
    const int version = call.Record.at("version");
    if (version > StorageOf(call)["version"]) {
        UserOf(call)["storage"] = {{"version", version}, {"storage_data", TextOf(call.Record, "storage_data")}};
    }
    return Ok(call.Merged({{"version", StorageOf(call)["version"].dump()}}));
}

HttpAnswer ListCollectibles(Call& call) {
    const Json claimed = UserOf(call).value("claimed", Json::object());
    Json unclaimed = Json::array();
    for (const Json& collectible : call.Merged(Json::array())) {
        if (!claimed.contains(collectible.at("id").dump())) unclaimed.push_back(collectible);
    }
    return Ok(unclaimed);
}

HttpAnswer ClaimCollectible(Call& call) {
    UserOf(call)["claimed"][std::string(call.Wildcard)] = true;
    return Plain(call);
}

HttpAnswer GenerateOffer(Call& call) { return Ok(call.Merged({{"show", false}, {"timestamp", social::Now() * 1000}})); }

// Serves only the files that lie directly in the folder.
HttpAnswer ServeFile(Call& call) {
    const std::filesystem::path name = call.Wildcard;
    const auto bytes = name == name.filename() && is_regular_file(call.FilesFolder / name)
                           ? ReadFile(call.FilesFolder / name)
                           : std::nullopt;
    if (!bytes) return Refused(404, "there is no such file");
    return {.Body = *bytes, .ContentType = name.extension() == ".png" ? "image/png" : "application/octet-stream"};
}

// --- The web store. A checkout is "open", then "paid", then "processed".

HttpAnswer StartCheckout(Call& call) {
    for (const Json& product : call.Merged(Json::array(), "/v3/direct_store/list_products")) {
        if (TextOf(product, "product_id") != TextOf(call.Record, "product_id")) continue;
        const std::string code = "checkout+" + RandomHex(32);  // the plus fails a client that does not escape it
        call.Saved["checkouts"][code] = {{"user_id", TextOf(call.Record, "user_id")},
                                         {"purchased_product", product},
                                         {"transaction_id", RandomHex(16)},
                                         {"state", "open"}};
        return Ok(call.Merged({{"escrow_code", code}, {"expiry", social::Now() + CheckoutSeconds}}));
    }
    return Refused(404, "there is no such product");
}

bool IsCallers(const Json& checkout, const Call& call) { return checkout["user_id"] == TextOf(call.Record, "user_id"); }

HttpAnswer ListPayments(Call& call) {
    Json payments = Json::array();
    for (const Json& checkout : call.Saved["checkouts"]) {
        if (!IsCallers(checkout, call) || checkout["state"] != "paid") continue;
        payments.push_back(
            {{"purchased_product", checkout["purchased_product"]}, {"transaction_id", checkout["transaction_id"]}});
    }
    return Ok(call.Merged(payments));
}

HttpAnswer MarkPaymentProcessed(Call& call) {
    for (Json& checkout : call.Saved["checkouts"]) {
        if (checkout["transaction_id"] != TextOf(call.Record, "transaction_id")) continue;
        if (!IsCallers(checkout, call) || checkout["state"] == "open") break;
        checkout["state"] = "processed";
        return Plain(call);
    }
    return Refused(404, "there is no such payment");
}

HttpAnswer CheckoutPage(int status, std::string_view body) { return Page(status, "Test checkout", body); }

HttpAnswer ShowCheckout(Call& call) {
    const std::string code = ParametersOf(call.Query)["code"];
    if (!call.Saved["checkouts"].contains(code)) return CheckoutPage(404, "<p>There is no such checkout.");
    const Json& checkout = call.Saved["checkouts"][code];
    if (checkout["state"] != "open") return CheckoutPage(200, "<p>Paid. You can go back to the game.");
    const Json& product = checkout["purchased_product"];
    return CheckoutPage(
        200, fmt::format("<p>{} for ${:.2f}. No money is charged."
                         "<form method=post action='/checkout-v3/pay?code={}'><button>Pay</button></form>",
                         EscapedForHtml(TextOf(product, "product_id")), product.value("price", 0.0), EscapeUrl(code)));
}

HttpAnswer Pay(Call& call) {
    const auto checkout = call.Saved["checkouts"].find(ParametersOf(call.Query)["code"]);
    if (checkout != call.Saved["checkouts"].end() && (*checkout)["state"] == "open") (*checkout)["state"] = "paid";
    return ShowCheckout(call);
}

// For the game's debug page "Web requests".
HttpAnswer AnswerSample(Call& call) {
    if (call.Wildcard == "fails") return Refused(500, "this request always fails");
    return {.Body = "ok", .ContentType = "text/plain", .DelaySeconds = call.Wildcard == "late" ? 3.0 : 0.0};
}

constexpr Route Routes[] = {
    {"/health_check", CheckHealth},
    {"/v3/open", Open},
    {"/v4/user", CreateUser},
    {"/v3/session", Plain},
    {"/v3/monitoring", Plain},
    {"/v3/event", Plain},
    {"/v3/ad_event", Plain},
    {"/v3/transaction", Plain},
    {"/v3/event/retrieve", Plain},
    {"/v3/settings", Plain},
    {"/api/v1/register", Plain},

    {"/v3/gdpr/pin", Plain},
    {"/v3/tos/accept", [](Call& call) { return KeepAnswer(call, "tos"); }},
    {"/v3/vppa/accept", [](Call& call) { return KeepAnswer(call, "vppa"); }},
    {"/v3/ccpa/status", [](Call& call) { return KeepAnswer(call, "ccpa"); }},
    {"/v3/gdpr/status", [](Call& call) { return KeepAnswer(call, "gdpr_ad_consent"); }},

    {"/v3/storage/download", DownloadStorage},
    {"/v3/storage/sync", SyncStorage},
    {"/api/v2/collectibles", ListCollectibles},
    {"/api/v2/collectibles/*/claim", ClaimCollectible},
    {"/api/v2/offers", GenerateOffer},
    {"/api/v2/offers/assets", Plain},
    {.Path = "/click/*", .Answer = Plain, .IsSigned = false},
    {.Path = "/files/*", .Answer = ServeFile, .IsSigned = false},

    {"/v3/direct_store/list_products", PlainList},
    {"/v3/direct_store/start_checkout", StartCheckout},
    {"/v3/direct_store/list_ds_payments", ListPayments},
    {"/v3/direct_store/mark_ds_payment_processed", MarkPaymentProcessed},
    {.Path = "/checkout-v3", .Answer = ShowCheckout, .IsSigned = false},
    {.Path = "/checkout-v3/pay", .Answer = Pay, .IsSigned = false},

    // The proxy's paths are in social/*_routes.cpp. The chat and the report page check a token instead of a signature.
    {"/proxy/api/v1*", [](Call& call) { return call.Social.AnswerRequest(call); }},
    {.Path = "/chat_server/api/v1/ws/es",
     .Answer = [](Call& call) { return call.Social.OpenSocket(call); },
     .IsSigned = false},
    {.Path = "/report_server/report",
     .Answer = [](Call& call) { return call.Social.ShowReport(call); },
     .IsSigned = false},
    {.Path = "/samples/*", .Answer = AnswerSample, .IsSigned = false},
    {.Path = "/",
     .Answer = [](Call&) { return HttpAnswer{.Body = "ok", .ContentType = "text/plain"}; },
     .IsSigned = false},
};

}  // namespace

Json Call::Merged(Json own, const std::string& path) const {
    const auto answers = AnswersFile.find("answers");
    if (answers == AnswersFile.end() || !answers->contains(path)) return own;
    const Json& given = answers->at(path);
    if (!own.is_object() || !given.is_object()) return given;
    own.update(given, true);
    return own;
}

std::optional<RouteMatch> FindRoute(std::string_view path) {
    for (const Route& route : Routes) {
        if (const auto wildcard = MatchPath(route.Path, path)) return RouteMatch{&route, *wildcard};
    }
    return std::nullopt;
}

std::optional<std::string_view> MatchPath(std::string_view pattern, std::string_view path) {
    const std::size_t star = pattern.find('*');
    if (star == pattern.npos) return path == pattern ? std::optional<std::string_view>("") : std::nullopt;
    const bool matches = path.size() >= pattern.size() && path.starts_with(pattern.substr(0, star)) &&
                         path.ends_with(pattern.substr(star + 1));
    return matches ? std::optional(path.substr(star, path.size() - pattern.size() + 1)) : std::nullopt;
}

std::string Unescaped(std::string_view text) {
    std::string plain;
    for (std::size_t i = 0; i < text.size(); ++i) {
        const char* const digits = text.data() + i + 1;
        unsigned char byte = 0;
        if (text[i] == '%' && i + 2 < text.size() && std::from_chars(digits, digits + 2, byte, 16).ptr == digits + 2) {
            plain += static_cast<char>(byte);
            i += 2;
        } else {
            plain += text[i] == '+' ? ' ' : text[i];
        }
    }
    return ValidUtf8(plain);
}

std::map<std::string, std::string> ParametersOf(std::string_view query) {
    std::map<std::string, std::string> parameters;
    for (const std::string_view parameter : Split(query, '&')) {
        const std::size_t mark = parameter.find('=');
        if (mark != parameter.npos)
            parameters[Unescaped(parameter.substr(0, mark))] = Unescaped(parameter.substr(mark + 1));
    }
    return parameters;
}

std::string EscapedForHtml(std::string_view text) {
    std::string escaped;
    for (const char c : text) escaped += c == '<' ? "&lt;" : c == '&' ? "&amp;" : std::string(1, c);
    return escaped;
}

HttpAnswer Page(int status, std::string_view title, std::string_view body) {
    return {.Status = status,
            .Body = fmt::format("<!doctype html><meta charset=utf-8><title>{0}</title>"
                                "<body style='font-family:sans-serif;text-align:center'><h1>{0}</h1>{1}",
                                title, body),
            .ContentType = "text/html"};
}

std::string RandomHex(std::size_t digits) {
    std::string bytes(digits / 2, '\0');
    if (RAND_bytes(reinterpret_cast<unsigned char*>(bytes.data()), static_cast<int>(bytes.size())) != 1) {
        Fail("the system gives no random numbers");
    }
    return Hex(bytes);
}
