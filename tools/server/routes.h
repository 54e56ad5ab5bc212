// The paths that the development server knows, in one table.
#pragma once

#include <filesystem>
#include <map>
#include <nlohmann/json.hpp>
#include <optional>
#include <string>
#include <string_view>

#include "server/http.h"

using Json = nlohmann::json;
class SocialBackend;

// One request, as its route sees it.
struct Call {
    const HttpRequest& Request;
    const std::string& Path;
    std::string_view Query;
    std::string_view Wildcard;  // what stands in the place of the route's *
    const Json& Record;         // the payload, taken out of its envelope
    const Json& AnswersFile;
    const std::filesystem::path& FilesFolder;
    Json& Saved;  // all that the server keeps over restarts, apart from the social layer
    SocialBackend& Social;

    // The server's own answer with that of the answers file: an object is merged over it, anything else replaces it.
    Json Merged(Json own) const { return Merged(std::move(own), Path); }
    Json Merged(Json own, const std::string& path) const;
};

struct Route {
    std::string_view Path;  // may hold one *
    HttpAnswer (*Answer)(Call&);
    bool IsSigned = true;  // false for what a browser asks for
};

struct RouteMatch {
    const Route* Found = nullptr;
    std::string_view Wildcard;
};
std::optional<RouteMatch> FindRoute(std::string_view path);
// What stands in the place of the pattern's *, or an empty text if it has none. Nothing if the path does not match.
std::optional<std::string_view> MatchPath(std::string_view pattern, std::string_view path);

// The decoded text of a path segment or query value, and the decoded parameters of a query.
std::string Unescaped(std::string_view text);
std::map<std::string, std::string> ParametersOf(std::string_view query);

std::string EscapedForHtml(std::string_view text);
HttpAnswer Page(int status, std::string_view title, std::string_view body);

std::string RandomHex(std::size_t digits);  // from the system's secure generator
