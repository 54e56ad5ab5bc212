#include "game/economy/coins/currencies_feature.h"

#include <algorithm>
#include <limits>

#include "app/config/config.h"
#include "app/data/persistent.h"
#include "app/data/wallet.h"
#include "app/hub/fendral_service.h"
#include "base/records/fields.h"
#include "engine/tween/tween.h"
#include "game/economy/automatic_popups/automatic_popups.h"
#include "game/economy/coins/coins_service.h"
#include "game/economy/inventory/inventory.h"
#include "game/model/products/consumable_data.h"
#include "game/model/products/currency_config.h"
#include "game/model/products/currency_data.h"
#include "game/model/products/shop_config.h"
#include "ui/views/create_view.h"

namespace {

const Logger logger{"Coins"};

const Persistent<bool> InitialCurrencyAwarded{"Trovara.initial_currency_awarded{0}"};
const Persistent<int> OpenExistingUserClaim{"Trovara.existing_user_currency_claim{0}"};  // the amount still owed
const Persistent<bool> WalletCoinsMoved{"Trovara.wallet_coins_moved"};

// A reward never waits for the limit of popups at home, but it counts towards it.
template <class Record>
void OpenRewardPopup(const std::string& name, const Record& record) {
    ClaimHomePopup(name, PopupKind::Result);
    CreateGamePopup(name, record);
}

// Sets the starting balance once. A player who played before there were coins may claim some more.
class InitialFreeCoinsCurrencySystem {
public:
    void Initialise() {
        if (!IsCurrencyEnabled()) return;
        const CurrencyData& coins = MainCurrency();
        if (!InitialCurrencyAwarded[coins.Id].Get()) Award(coins);
        const int owed = OpenExistingUserClaim[coins.Id].Get();
        if (owed < 1) return;
        const CurrencyPayload payload{&coins, static_cast<double>(owed)};
        const auto open = [payload] { OpenRewardPopup("ExistingUserInitialCurrencyClaimPopupView", payload); };
        The<Tweens>().After(life, 0.5, open).On(Time::Real);
    }

private:
    static void Award(const CurrencyData& coins) {
        const ShopConfig& shop = Config<ShopConfig>();
        logger.Info("Set initial coins balance to {}", shop.InitialCoinsAmount);
        The<CurrenciesService>().SetBalance(shop.InitialCoinsAmount, coins, true);
        InitialCurrencyAwarded[coins.Id].Set(true);
        if (!The<FendralService>().IsFirstSession && shop.ExistingUserInitialCoinAmount >= 1)
            OpenExistingUserClaim[coins.Id].Set(shop.ExistingUserInitialCoinAmount);
    }

    Scope life{"starting coins"};
};

// Older saves keep their coins as "GC" in the app's wallet.
struct MoveWalletCoinsSystem {
    void Initialise() {
        // It waits for the starting coins, because setting those would overwrite the moved ones.
        if (WalletCoinsMoved.Get() || !InitialCurrencyAwarded[MainCurrency().Id].Get()) return;
        WalletCoinsMoved.Set(true);
        const int old = The<Wallet>().GetBalance("GC");
        if (old <= 0) return;
        The<Wallet>().AddCurrency("GC", -old);  // not taken, which would count as spent
        The<CurrenciesService>().CollectCurrency(old, MainCurrency(), CurrencyTransactionRequest::Untracked(), true);
    }
};

// Converts the balance into boosters while coins are switched off.
class CoinCurrencyCompensationSystem {
public:
    void Initialise() {
        if (IsCurrencyEnabled() || MainCurrencyBalance() < 1) return;
        const int price = Config<CurrencyConfig>().CompensationCoinsPerBooster;
        if (price < 1) {
            logger.Warn("compensation disabled because CompensationCoinsPerBooster is set to {}", price);
            return;
        }
        const CurrencyCompensationData given = CompensationFor(MainCurrency(), MainCurrencyBalance(), price);
        The<CurrenciesService>().SetBalanceSilently(0, MainCurrency());
        if (given.Compasses == 0) return;
        AddConsumable(ConsumableType::Compass, given.Compasses, "coins_compensation");
        AddConsumable(ConsumableType::MagnifyingGlass, given.MagnifyingGlasses, "coins_compensation");
        AddConsumable(ConsumableType::Hourglass, given.Hourglasses, "coins_compensation");
        const auto open = [given] {
            OpenRewardPopup("CurrencyCompensationPopup", given);
            logger.Info(" create compensation popup");
        };
        The<Tweens>().After(life, 1, open).On(Time::Real);
    }

private:
    Scope life{"coin compensation"};
};

// From then on, the service updates the user property with every collect and spend.
struct InitializeTrovaraCurrenciesSystem {
    void Initialise() { The<CurrenciesService>().TryUpdateAnalyticsUserProperty(MainCurrency()); }
};

}  // namespace

CurrenciesFeature::CurrenciesFeature() : Feature("CurrenciesFeature") {
    Add<InitialFreeCoinsCurrencySystem>();
    Add<MoveWalletCoinsSystem>();
    Add<CoinCurrencyCompensationSystem>();
    Add<InitializeTrovaraCurrenciesSystem>();
}

void SetExistingUserCurrencyAwarded(const CurrencyData& currency) { OpenExistingUserClaim[currency.Id].Delete(); }

CurrencyCompensationData CompensationFor(const CurrencyData& currency, double balance, int coinsPerBooster) {
    const int coins = static_cast<int>(std::min<double>(balance, std::numeric_limits<int>::max()));
    const int bought = coins / coinsPerBooster;
    if (bought < 1) return {&currency, coins};
    // They are bought in rounds of five: compass, magnifying glass, hourglass, compass, magnifying glass.
    const auto boughtAt = [bought](int place) { return bought / 5 + (bought % 5 > place ? 1 : 0); };
    return {.CurrencyData = &currency,
            .ConvertedAmount = coins,
            .MagnifyingGlasses = std::max(1, boughtAt(1) + boughtAt(4)),
            .Compasses = boughtAt(0) + boughtAt(3),
            .Hourglasses = std::max(1, boughtAt(2))};
}
