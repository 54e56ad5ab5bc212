/*
 * Puts a purchase interface over Billing: it registers products, connects to the store, looks
 * products up, places orders and hands out the transactions reported as paid. Initialize
 * subscribes to those reports and sets the flag on which product lookups depend. An order and its
 * payment take separate paths: PurchaseItem returns how the order went, while payments gather in a
 * list that TakePaidTransactions empties.
 */
#include "services/purchases/stage_store_adapter.h"

#include <algorithm>
#include <cctype>

#include "base/core/enums.h"
#include "base/core/error.h"
#include "base/core/log.h"

static const Logger logger{"StageStoreAdapter"};

static std::string SnakeCase(std::string_view name) {
    std::string text;
    // The functions of cctype need values in the range of unsigned char; a negative char would be
    // undefined behaviour.
    for (const unsigned char letter : name) {
        // No underscore goes before the first letter: "PurchasingUnavailable" becomes
        // "purchasing_unavailable".
        if (std::isupper(letter) && !text.empty()) text += '_';
        text += static_cast<char>(std::tolower(letter));
    }
    return text;
}

void StageStoreAdapter::RegisterProduct(const IapItem& item) {
    if (Billing* billing = Maybe<Billing>()) billing->AddProduct(item);
}

Task<AdapterInitializationResult> StageStoreAdapter::Initialize(Scope& scope) {
    logger.Debug("Initialize process started.");
    // This reason stands if there is no Billing to ask.
    StoreConnection connection{.FailureReason = "PurchasingUnavailable"};
    if (Billing* billing = Maybe<Billing>()) {
        // Subscribed before connecting, so that payments reported while the connection is being
        // made are kept.
        payments = billing->Paid.Connect([this](const PaidTransaction& transaction) { paid.push_back(transaction); });
        connection = co_await billing->Connect(scope);
    }
    isInitialized = connection.Success;
    if (connection.Success) {
        logger.Debug("Initialization succeed.");
    } else if (connection.Message.empty()) {
        logger.Warn("Initialization failed with reason '{}'", connection.FailureReason);
    } else {
        logger.Warn("Initialization failed with reason '{}' and message '{}'", connection.FailureReason,
                    connection.Message);
    }
    co_return {connection.Success, connection.Message};
}

const StoreProduct* StageStoreAdapter::GetProductWithId(std::string_view productId) const {
    if (productId.empty()) Fail<ArgumentError>("productId is empty");
    if (isInitialized) return The<Billing>().FindProduct(productId);
    logger.Warn("Store is not initialized yet.");
    return nullptr;
}

std::vector<PaidTransaction> StageStoreAdapter::TakePaidTransactions(const std::optional<std::string>& productId) {
    const auto isLeft = [&](const PaidTransaction& transaction) {
        return productId && transaction.ProductId != *productId;
    };
    // Moves the transactions to take behind the others and keeps the order within both groups:
    // from a, b, a with the id a, b stays and both a are taken. Without an id nothing is left.
    const auto taken = std::stable_partition(paid.begin(), paid.end(), isLeft);
    std::vector<PaidTransaction> transactions(taken, paid.end());
    paid.erase(taken, paid.end());
    return transactions;
}

Task<PurchaseResult> StageStoreAdapter::PurchaseItem(Scope& scope, StoreProduct product) {
    const StoreOrder order = co_await The<Billing>().Purchase(scope, product.Id);
    if (!order.TransactionId.empty()) co_return {.Product = product, .TransactionId = order.TransactionId};
    co_return {.Product = product,
               .Message = SnakeCase(NameOf(order.FailureReason)),
               .FailureDetails = order.FailureDetails,
               .FailureReason = order.FailureReason};
}
