/*
 * Takes orders on a simulated sheet and moves each through the states Pending, Paid and Finished.
 * Purchase first asks ReasonToRefuse; then Checkout shows the sheet and appends a transaction, and
 * Pay marks it paid and raises Paid, either at once or by way of PayLater. Acknowledge finishes
 * it. Changes of state are written to the file, so Connect can raise an order again that an
 * earlier run left unfinished. After loading, entries are only appended, so an index into the list
 * stays valid across waits.
 */
#include "services/purchases/billing_on_desk.h"

#include <algorithm>

#include "app/startup/registry.h"
#include "base/core/enums.h"
#include "base/core/log.h"
#include "base/records/json.h"
#include "base/text/price.h"
#include "engine/device/device.h"
#include "engine/input/input.h"
#include "engine/store/store.h"
#include "ui/debug/debug_panel.h"

// The strings are the field names in the saved file, so changing one would lose that field of the
// transactions already stored.
template <class F>
void Fields(F& f, DeskTransaction& t) {
    f("Id", t.Id);
    f("Product", t.Product);
    f("State", t.State);
}

namespace {

const Logger logger{"TestStore"};

constexpr std::string_view TransactionsFile = "test-store.json";
constexpr double PendingSeconds = 10;
constexpr double ScriptedAnswerSeconds = 0.5;
constexpr int SheetOrder = 3000;  // above every canvas of the game, like the sheet of a phone's store

bool IsOffline() { return The<Device>().Network == NetworkKind::None; }

class TestCheckout : public View {
public:
    void Describe(Names& names) override {
        names("Name", Name)("Price", Price)("Buy", &TestCheckout::Choose<Reply::Yes>);
        names("Cancel", &TestCheckout::Choose<Reply::No>)("Fail", &TestCheckout::Choose<Reply::Fail>);
        names("Pending", &TestCheckout::Choose<Reply::Later>)("IsForTesters", IsForTesters);
    }

    Task<Reply> Ask(Scope&, std::string name, std::string price) {
        Name = "@" + name;
        Price = std::move(price);
        // A scripted answer comes after half a second and counts only if no button was pressed
        // before. If the player cancels during that time and the script says Yes, the answer stays
        // No.
        if (const Reply scripted = The<Device>().Replies[Party::Store]; scripted != Reply::Ask) {
            co_await Seconds(ScriptedAnswerSeconds, Time::Real);
            choice = choice.value_or(scripted);
        }
        // The game's handlers of the back key are off while its loading overlay is up.
        co_await Until([this] { return choice || The<Input>().WentDown("Escape"); });
        // The back key ends the wait without setting a choice, which the next line turns into No.
        OwnCanvas().End(*this);
        co_return choice.value_or(Reply::No);
    }

private:
    template <Reply reply>
    void Choose() {
        // The first answer wins, so a second tap on another button changes nothing.
        choice = choice.value_or(reply);
    }

    Value<std::string> Name, Price;
    Value<bool> IsForTesters{Maybe<DebugPanel>() != nullptr};
    std::optional<Reply> choice;
};

}  // namespace

BillingOnDesk::BillingOnDesk() {
    const std::optional<std::string> text = The<Store>().ReadFile(TransactionsFile);
    if (!text) return;
    Problems problems;
    ReadJson(*text, transactions, problems, {.File = TransactionsFile});
    // The next Save writes over the file, so its raw text is first copied to
    // "test-store.json.unreadable".
    if (!problems.Any()) return;
    logger.Error("the transactions cannot be read and are kept aside: {}", problems.Text());
    The<Store>().WriteFile(fmt::format("{}.unreadable", TransactionsFile), *text);
}

void BillingOnDesk::AddProduct(const IapItem& item) {
    const std::string id = item.StoreId();
    // The listing must be in place before Owns is asked below, because Owns is false for a product
    // that is not listed. Adding the same id again replaces the listing.
    catalogue[id] = {.Product = {id, PriceText(item.Price, "USD"), item.Price, "USD"},
                     .Name = item.ItemName,
                     .IsConsumable = item.ProductType == ProductType::Consumable};
    // Earlier versions kept a file for each owned product instead of transactions.
    if (item.ProductType == ProductType::NonConsumable && !Owns(id) && The<Store>().ReadFile("receipts/" + id)) {
        // Finished makes the product owned without Connect reporting it as a new payment. The id
        // depends on the product alone, so it is the same in every run and a grant recorded under
        // it is recognised. Nothing is saved here: until some later Save, the receipt file yields
        // the same entry again.
        transactions.push_back({"receipt-" + id, id, DeskTransactionState::Finished});
    }
}

Task<StoreConnection> BillingOnDesk::Connect(Scope&) {
    The<Journal>().Write("Store: {}", IsOffline() ? "offline" : "connected");
    if (IsOffline()) co_return {.FailureReason = "PurchasingUnavailable"};
    // Pending orders are paid here too, without the rest of their delay. One that is already Paid
    // but not acknowledged is raised again.
    for (std::size_t i = 0; i < transactions.size(); ++i) {
        if (transactions[i].State != DeskTransactionState::Finished) Pay(i);
    }
    co_return {.Success = true};
}

const StoreProduct* BillingOnDesk::FindProduct(std::string_view id) const {
    const auto found = catalogue.find(id);
    return found == catalogue.end() ? nullptr : &found->second.Product;
}

// A Paid transaction counts as owned even before it is acknowledged. Consumables are never owned,
// which lets them be bought repeatedly.
bool BillingOnDesk::Owns(std::string_view productId) const {
    const auto listing = catalogue.find(productId);
    if (listing == catalogue.end() || listing->second.IsConsumable) return false;
    return std::ranges::any_of(transactions, [&](const DeskTransaction& each) {
        return each.Product == productId && each.State != DeskTransactionState::Pending;
    });
}

std::optional<PurchaseFailureReason> BillingOnDesk::ReasonToRefuse(std::string_view productId) const {
    const auto isUnfinished = [&](const DeskTransaction& each) {
        return each.Product == productId && each.State != DeskTransactionState::Finished;
    };
    if (IsOffline()) return PurchaseFailureReason::PurchasingUnavailable;
    if (!FindProduct(productId)) return PurchaseFailureReason::ProductUnavailable;
    // This comes before the check of ownership, so a non-consumable that is Paid but not yet
    // acknowledged is refused as pending, not as a duplicate.
    if (isSheetOpen || std::ranges::any_of(transactions, isUnfinished)) {
        return PurchaseFailureReason::ExistingPurchasePending;
    }
    if (Owns(productId)) return PurchaseFailureReason::DuplicateTransaction;
    return std::nullopt;
}

Task<StoreOrder> BillingOnDesk::Purchase(Scope& scope, std::string productId) {
    StoreOrder order;
    if (const auto reason = ReasonToRefuse(productId)) {
        order.FailureReason = *reason;
    } else {
        order = co_await Checkout(scope, productId);
    }
    The<Journal>().Write("Store: order of '{}': {}", productId,
                         order.TransactionId.empty() ? NameOf(order.FailureReason) : "taken");
    co_return order;
}

// Needs a product that is in the catalogue, since at() throws otherwise; ReasonToRefuse has
// checked that for Purchase. The flag around the wait makes a second request fail as pending while
// the sheet is up.
Task<StoreOrder> BillingOnDesk::Checkout(Scope& scope, std::string productId) {
    if (!canvas) canvas.emplace(The<Interface>(), CanvasSettings{.Name = "TestStore", .Order = SheetOrder});
    const Listing& listing = catalogue.at(productId);
    TestCheckout& sheet = canvas->Open<TestCheckout>("TestCheckout");
    isSheetOpen = true;
    const Reply reply = co_await sheet.Ask(scope, listing.Name, listing.Product.PriceText);
    isSheetOpen = false;

    if (reply == Reply::No) co_return {.FailureReason = PurchaseFailureReason::UserCancelled};
    if (reply == Reply::Fail) co_return {.FailureReason = PurchaseFailureReason::PaymentDeclined};
    // The network may have gone while the sheet was open, so the earlier check is not enough.
    if (IsOffline()) co_return {.FailureReason = PurchaseFailureReason::PurchasingUnavailable};

    // The time keeps the id unique even if the file of transactions is lost.
    const std::size_t index = transactions.size();
    // The number counts from one: with an empty list the id is "test-1-" followed by the clock's
    // ticks in hexadecimal.
    const std::string id = fmt::format("test-{}-{:x}", index + 1, Ticks(The<Clock>().UtcNow()));
    transactions.push_back({id, productId});
    if (reply == Reply::Later) {
        Save();
        // The task runs in the store's own scope, not the caller's, because the order is returned
        // as taken long before the payment follows. The entry is saved as Pending first, so that
        // Connect can complete it in a later run.
        PayLater(life, index).Forget();
    } else {
        // Paid is raised before the caller receives the transaction id, so a listener cannot
        // expect the request to be known yet.
        Pay(index);
    }
    co_return {.TransactionId = id};
}

Task<> BillingOnDesk::PayLater(Scope&, std::size_t index) {
    co_await Seconds(PendingSeconds, Time::Real);
    co_await Until([] { return !IsOffline(); });
    // A connection during the wait may already have paid the order, and then it must not be paid a
    // second time.
    if (transactions[index].State == DeskTransactionState::Pending) Pay(index);
}

void BillingOnDesk::Pay(std::size_t index) {
    DeskTransaction& transaction = transactions[index];
    transaction.State = DeskTransactionState::Paid;
    // The state is saved before the signal, so a run that ends during the handlers still leaves a
    // Paid entry for the next connection.
    Save();
    The<Journal>().Write("Store: '{}' is paid, transaction {}", transaction.Product, transaction.Id);
    Paid.Raise({transaction.Id, transaction.Product});
}

void BillingOnDesk::Acknowledge(std::string_view transactionId) {
    const auto found = std::ranges::find(transactions, transactionId, &DeskTransaction::Id);
    // Unknown ids and repeated calls are ignored, as is the acknowledgement of a restored
    // transaction, which is Finished already.
    if (found == transactions.end() || found->State != DeskTransactionState::Paid) return;
    found->State = DeskTransactionState::Finished;
    Save();
    The<Journal>().Write("Store: transaction {} is finished", transactionId);
}

Task<bool> BillingOnDesk::Restore(Scope& scope) {
    if (!co_await The<Device>().Ask(scope, Party::Store, "what the player owns")) co_return false;
    for (const DeskTransaction& each : transactions) {
        // Owns leaves out finished consumables, which must not be given again.
        if (each.State == DeskTransactionState::Finished && Owns(each.Product)) {
            Paid.Raise({each.Id, each.Product, true});
        }
    }
    co_return true;
}

void BillingOnDesk::Save() const { The<Store>().WriteFile(TransactionsFile, WriteJson(transactions)); }

// The view's class is local to this file, so it has to be registered from here.
void RegisterTestCheckout(Registry& registry) { registry.AddView<TestCheckout>(); }
