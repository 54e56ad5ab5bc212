// The open response in force, and the stored one, which counts when the server sends none.
#pragma once

#include <optional>

#include "services/publisher/endpoints.h"
#include "services/publisher/open_response.h"

class RemoteValues;

class OpenResponses {
public:
    explicit OpenResponses(RemoteValues& remote) : remote(remote) {}

    void ReadFiles();  // of the stored response only the remote values come into force

    OpenResponse Current;
    void Use(OpenResponse response);  // puts it in force, with its remote values, and stores it

    const std::optional<OpenResponse>& Stored() const { return stored; }
    void UseStored();

    // The stored response must not repeat a question that the player has answered.
    bool StoredAsks(Endpoint answeredAt);
    void CloseStoredQuestion(Endpoint answeredAt);

private:
    ComplianceBaseResponse* StoredQuestion(Endpoint answeredAt);
    void UpdateLogLevel() const;
    void StoreResponse() const;

    RemoteValues& remote;
    std::optional<OpenResponse> stored;
};
