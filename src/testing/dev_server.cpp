/*
 * Prepares a temporary folder with answers and files, runs the server on it and reads its request
 * log back. The constructor puts the files in place before Start, and writes the player's settings
 * last, when the server exists.
 */
#include "testing/dev_server.h"

#include <fstream>
#include <nlohmann/json.hpp>

#include "base/core/error.h"
#include "base/files/files.h"

using Json = nlohmann::json;

DevServer::DevServer(std::string_view changes, bool usesTls) {
    options.UsesTls = usesTls;
    // Made absolute because a relative link target would be resolved from the link's own folder.
    const std::filesystem::path files = absolute(ServerOptions().Answers.parent_path() / "files");
    create_directory_symlink(files, folder.Path / "files");
    ChangeAnswers(changes);
    Start();
    server->WriteSettingsFor(Player);
}

void DevServer::ChangeAnswers(std::string_view changes) {
    Json answers = Json::parse(ReadFile(ServerOptions().Answers).value());
    // With true, nested objects are merged, not replaced. The defaults are read afresh, so earlier
    // changes do not add up.
    answers.update(Json::parse(changes), true);
    if (!WriteFile(options.Answers, answers.dump())) Fail("{}: cannot be written", options.Answers.string());
}

// Storing the port that was given in place of 0 lets a later Start use it again.
void DevServer::Start() { options.Port = server.emplace(options).Port(); }

std::vector<Json> DevServer::Requests() const {
    std::vector<Json> requests;
    std::ifstream file(options.Data / "requests.jsonl");
    for (std::string line; std::getline(file, line);) requests.push_back(Json::parse(line));
    return requests;
}

std::vector<Json> DevServer::Records(std::string_view path) const {
    std::vector<Json> records;
    for (const Json& request : Requests()) {
        if (request["path"].get<std::string>() == path && request["status"] == 200)
            records.push_back(request["record"]);
    }
    return records;
}
