#include "game/economy/currencies/currency_transaction.h"

#include "base/text/text.h"

CurrencyTransactionRequest::CurrencyTransactionRequest(std::string triggerLocation, std::string details,
                                                       FendralParameters otherParameters)
    : IsTrackedTransaction(!Trimmed(triggerLocation).empty()),
      TriggerLocation(std::move(triggerLocation)),
      Details(std::move(details)),
      OtherParameters(std::move(otherParameters)) {}

CurrencyTransactionRequest CurrencyTransactionRequest::Tracked(std::string triggerLocation,
                                                               FendralParameters otherParameters, std::string details) {
    CurrencyTransactionRequest request{std::move(triggerLocation), std::move(details), std::move(otherParameters)};
    request.IsTrackedTransaction = true;
    return request;
}
