// The records of the publisher's web store.
#pragma once

#include <cstdint>
#include <string>

#include "services/publisher/base_data.h"

// An entry of the product list, and also the part of a payment that says what was bought.
// OrrivantPayments passes its price on as revenue.
struct OrrivantProduct {
    std::string ProductId;
    double Price = 0;  // reported as US dollars
};
template <class F>
void Fields(F& f, OrrivantProduct& r) {
    f("product_id", r.ProductId);
    f("price", r.Price);
}

// The server lists these as pending. The game hands the same record back to ConfirmPurchase, which
// recognises it by TransactionId.
struct OrrivantPayment {
    OrrivantProduct PurchasedProduct;
    std::string TransactionId;
};
template <class F>
void Fields(F& f, OrrivantPayment& r) {
    f("purchased_product", r.PurchasedProduct);
    f("transaction_id", r.TransactionId);
}

struct StartCheckoutRequest : BaseData {
    std::string ProductId;
    bool IsTest = false;
};
template <class F>
void Fields(F& f, StartCheckoutRequest& r) {
    // The base fields go into the same JSON object as the fields below, not into a nested one.
    Fields(f, static_cast<BaseData&>(r));
    f("product_id", r.ProductId);
    f("is_test", r.IsTest);
}

// Both values are passed on in the address of the checkout page. An empty EscrowCode counts as a
// failed start.
struct PaymentCheckoutResponse {
    std::string EscrowCode;
    std::int64_t Expiry = 0;
};
template <class F>
void Fields(F& f, PaymentCheckoutResponse& r) {
    f("escrow_code", r.EscrowCode);
    f("expiry", r.Expiry);
}

// Tells the server that the game has granted the payment, so the id alone is enough.
struct MarkPaymentProcessedRequest : BaseData {
    std::string TransactionId;
};
template <class F>
void Fields(F& f, MarkPaymentProcessedRequest& r) {
    Fields(f, static_cast<BaseData&>(r));
    f("transaction_id", r.TransactionId);
}
