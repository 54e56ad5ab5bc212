/*
 * Keeps two copies of the server's open response: the one in force, and the one that is also a
 * file on the device. ReadFiles loads the stored copy but puts only the remote values in force,
 * from a file of their own. Later Use replaces both copies, or UseStored puts the stored one in
 * force when the server sent nothing newer. The methods for questions change only the stored copy
 * and write it back at once.
 */
#include "services/publisher/open_responses.h"

#include "app/config/remote_values.h"
#include "base/core/log.h"
#include "base/core/the.h"
#include "base/records/json.h"
#include "engine/store/store.h"
#include "services/publisher/orrivant_log.h"

static const Logger logger{"Publisher"};

static constexpr std::string_view RemoteConfigFile = "ORRIVANT_REMOTE_CONFIG_DATA";
static constexpr std::string_view OpenResponseFile = "CACHED_OPEN_RESPONSE";

void OpenResponses::ReadFiles() {
    Store& store = The<Store>();
    const std::string storedConfig = store.ReadFile(RemoteConfigFile).value_or("");
    if (remote.Init(storedConfig)) {
        Current.RemoteConfigJson = storedConfig;
    } else if (!storedConfig.empty()) {
        logger.Warn("Could not parse saved config for logging: {} is damaged", RemoteConfigFile);
    }
    // Comes before the log call, so that the saved switch already governs that line.
    UpdateLogLevel();
    OrrivantLog::Log("Init", "Remote Config From File --> " + storedConfig);

    Problems ignored;
    // A missing file reads as empty text and fails here like a damaged one. The reset makes an
    // empty optional the one sign that there is nothing to fall back on.
    if (!ReadJson(store.ReadFile(OpenResponseFile).value_or(""), stored, ignored)) stored.reset();
}

void OpenResponses::Use(OpenResponse response) {
    Current = std::move(response);
    // An empty configuration is stored too, so that the next start forgets the values that the server has withdrawn.
    if (Current.RemoteConfigJson.empty() || remote.Init(Current.RemoteConfigJson)) {
        The<Store>().WriteFile(RemoteConfigFile, Current.RemoteConfigJson);
    }
    UpdateLogLevel();
    stored = Current;
    StoreResponse();
}

void OpenResponses::UseStored() {
    // Stored() must hold a value, which both callers in the core check first.
    Current = *stored;
    remote.Init(Current.RemoteConfigJson);
}

// Null if that endpoint takes no answer to a question.
ComplianceBaseResponse* OpenResponses::StoredQuestion(Endpoint answeredAt) {
    if (!stored) return nullptr;
    Compliance& compliance = stored->Compliance;
    switch (answeredAt) {
        case Endpoint::TosAccept:
            return &compliance.Tos;
        case Endpoint::VppaAccept:
            return &compliance.Vppa;
        case Endpoint::CcpaStatus:
            return &compliance.Ccpa;
        case Endpoint::GdprStatus:
            return &compliance.GdprAdConsent;
        default:
            return nullptr;
    }
}

bool OpenResponses::StoredAsks(Endpoint answeredAt) {
    const ComplianceBaseResponse* const question = StoredQuestion(answeredAt);
    return question && question->Required;
}

void OpenResponses::CloseStoredQuestion(Endpoint answeredAt) {
    // Call this only after StoredAsks returned true for the same endpoint. The pointer is not
    // checked here, and it is null without a stored response or for an endpoint without a
    // question.
    StoredQuestion(answeredAt)->Required = false;
    StoreResponse();
}

void OpenResponses::UpdateLogLevel() const {
    OrrivantLog::UpdateLogLevel(remote.Get("orrivant_logs_enabled", false) ? OrrivantLogLevel::Debug
                                                                           : OrrivantLogLevel::Prod);
}

// Needs a stored response as well: Use has just set it, and CloseStoredQuestion has just changed
// it.
void OpenResponses::StoreResponse() const { The<Store>().WriteFile(OpenResponseFile, WriteJson(*stored)); }
