// What analytics is told about a change of a balance.
#pragma once

#include <string>

#include "app/tracking/tracking.h"

struct CurrencyTransactionRequest {
    CurrencyTransactionRequest() = default;
    // Tracked unless the location is blank.
    CurrencyTransactionRequest(std::string triggerLocation, std::string details, FendralParameters otherParameters);

    static CurrencyTransactionRequest Untracked() { return {}; }
    static CurrencyTransactionRequest Tracked(std::string triggerLocation, FendralParameters otherParameters = {},
                                              std::string details = {});

    bool IsTrackedTransaction = false;
    std::string TriggerLocation, Details;
    FendralParameters OtherParameters;  // appended to the event's own
};
