/*
 * Offers a bundle for coins once the player has gone some time without a find. The show system
 * reacts to the idle timer and hands the popup over to wait for a quiet moment. ShowPopup saves
 * the session number, which the session test behind IsAvailable reads the next time. The popup
 * view shows the rewards and the discount, and grants the bundle from its button's success
 * callback.
 */
#include "game/economy/offers/helper_currency_offers.h"

#include <cmath>

#include "app/config/config.h"
#include "app/data/persistent.h"
#include "app/startup/registry.h"
#include "base/files/files.h"
#include "base/records/fields.h"
#include "ecs/reactive.h"
#include "game/economy/automatic_popups/automatic_popups.h"
#include "game/economy/coins/coin_views.h"
#include "game/economy/coins/coins_service.h"
#include "game/economy/currencies/currency_buttons.h"
#include "game/economy/products/products.h"
#include "game/economy/widgets/reward_rows.h"
#include "game/map/map_queries.h"
#include "game/map/map_records.h"
#include "game/map/sessions/game_sessions.h"
#include "game/map/sessions/session_records.h"
#include "game/model/products/boosters.h"
#include "game/model/products/product_data.h"
#include "ui/modals/modal_stage_view.h"
#include "ui/texts/localization.h"
#include "ui/views/create_view.h"

namespace {

constexpr const char* Popup = "HelperCurrencyOffersPopup";

const Persistent<int> LastSessionSeen{"HelperCurrencyOffers_LastSessionSeen"};

const HelperCurrencyOffersConfig& Rules() { return Config<HelperCurrencyOffersConfig>(); }
int Session() { return Game().Get<GameSessionCounter>().Value; }

bool IsCollectedCountRequirementMet() { return TotalFinds() >= Rules().EnableAfterCollectedCount; }

// With an interval of 3, a popup seen in session 10 allows the next one in session 13. Before the
// first showing nothing is saved, so the interval does not count.
bool IsSessionRequirementMet() {
    return !LastSessionSeen.Exists() || Session() - LastSessionSeen.Get() >= Rules().PopupSessionInterval;
}

bool IsCurrencyRequirementMet() {
    const ProductData* bundle = Rules().HelperOfferProductData.Get();
    return bundle && IsCurrencyEnabled() && MainCurrencyBalance() >= *bundle->CurrencyCost;
}

bool IsStuck() {
    const auto* idle = Game().Find<TimeSinceLastCollectedItem>();
    return idle && idle->Value >= Rules().UserStuckAppearSeconds && IsOnMapWithOffers();
}

class HelperCurrencyOffersShowSystem : public Reactive {
public:
    HelperCurrencyOffersShowSystem()
        : Reactive(
              Added<TimeSinceLastCollectedItem>(),
              [this](GameEntity) {
                  return !isPopupShown && !waiting && IsDue() && IsUserOnGameplay({.AllowBoosterUsage = true});
              },
              [this](GameEntity) { waiting = OpenWhenUndisturbed(Popup, IsDue, [this] { Show(); }); }) {}

private:
    static bool IsDue() { return IsStuck() && HelperCurrencyOffersService::IsAvailable(); }

    void Show() {
        // Not reset anywhere, so this system shows the popup no second time, even with a session
        // interval of 0.
        isPopupShown = true;
        HelperCurrencyOffersService::ShowPopup();
    }

    GameEntity waiting;
    bool isPopupShown = false;
};

class HelperCurrencyOffersPopupView : public ModalStageView {
public:
    void Describe(Names& names) override { names("Discount", Discount)("IsBought", IsBought); }

private:
    void OnLinked() override {
        const ProductData* bundle = Rules().HelperOfferProductData.Get();
        if (!bundle) return Close();
        const auto percent =
            HelperCurrencyOffersService::DiscountPercent(bundle->CurrencyCost, Rules().OriginalCurrencyCost);
        Discount = percent ? FormatText(Localized("HelperOffer.Discount"), {std::int64_t{*percent}}) : "";
        Part<RewardViews>()->SpawnRewardViews(*bundle);
        SetupTrvCurrency(*Part<CurrencyPurchaseButtonView>(), bundle->CurrencyCost,
                         CurrencyTransactionRequest::Tracked("helper_currency_offers"))
            .SetOnPurchaseSuccess([this, bundle] {
                IsBought = true;
                Grant(*bundle);
                Close();
            });
    }

    Value<std::string> Discount;
    Value<bool> IsBought{false};
};

}  // namespace

bool HelperCurrencyOffersService::IsAvailable() {
    return Rules().IsEnabled && IsCollectedCountRequirementMet() && IsSessionRequirementMet() &&
           IsCurrencyRequirementMet();
}

// Saving comes first, so the session difference is 0 from here on, and any interval above 0 blocks
// the offer until a later session.
void HelperCurrencyOffersService::ShowPopup() {
    LastSessionSeen.Set(Session());
    CreateGamePopup(Popup);
}

// As a float, 70 of 100 is just below 0.7, which leaves slightly more than 30 percent, and ceil
// lifts that to 31; 75 of 100 is exact and gives 25. An equal or higher price ends at 0 or below
// and gives nothing, as does an original price of 0, which cannot be a divisor.
std::optional<int> HelperCurrencyOffersService::DiscountPercent(int price, int originalPrice) {
    if (originalPrice <= 0 || price < 0) return std::nullopt;
    const float share = static_cast<float>(price) / static_cast<float>(originalPrice);
    const float percent = std::ceil((1 - share) * 100);
    if (percent <= 0) return std::nullopt;
    return static_cast<int>(percent);
}

// Reports a reference price that would overstate the discount: if the boosters cost 400 one by
// one, 500 is reported and 400 passes. A sum of 0, as with no bundle, leaves nothing to compare.
void CheckHelperCurrencyOffers(const std::string& file, Problems& problems) {
    const ProductData* bundle = Rules().HelperOfferProductData.Get();
    const int price = bundle ? PriceOneByOne(*bundle) : 0;
    if (price == 0 || Rules().OriginalCurrencyCost <= price) return;
    problems.Add(file, LineOf(ReadFile(file).value_or(""), {"OriginalCurrencyCost"}),
                 "OriginalCurrencyCost is {}, but the boosters of the bundle cost only {} one by one",
                 Rules().OriginalCurrencyCost, price);
}

HelperCurrencyOffersFeature::HelperCurrencyOffersFeature() : Feature("HelperCurrencyOffersFeature") {
    Add<HelperCurrencyOffersShowSystem>();
}

void RegisterHelperCurrencyOffers(Registry& registry) {
    registry.AddConfig<HelperCurrencyOffersConfig>("HelperCurrencyOffers");
    registry.AddView<HelperCurrencyOffersPopupView>(Popup);
}
