/*
 * Sells the products of a battle pass in popups and announces what the pass has given. A selling
 * popup starts when its view is linked: OnLinked finds the pass and calls OnBound, which fills the
 * texts and ends in Sell. Sell remembers the product, listens for the record that closes the
 * popup, and loads the price, which is what first allows buying. The announcing popups have no
 * such base: they read their content from records on the linked entity and do not need the pass.
 */
#include "game/liveops/battle_pass/battle_pass_popups.h"

#include "app/device/reachability_service.h"
#include "app/startup/registry.h"
#include "base/core/log.h"
#include "base/text/text.h"
#include "game/economy/widgets/reward_rows.h"
#include "game/liveops/battle_pass/battle_pass_rewards.h"
#include "game/liveops/battle_pass/battle_pass_screens.h"
#include "game/liveops/battle_pass/battle_pass_season.h"
#include "game/liveops/battle_pass/battle_pass_widgets.h"
#include "game/model/products/product_data.h"
#include "game/model/worlds/premium_map_data.h"
#include "game/modes/profile/player_profile.h"
#include "services/purchases/iap_service.h"
#include "ui/modals/modal_service.h"
#include "ui/sound/sounds.h"
#include "ui/texts/localization.h"

using namespace BattlePassService;

namespace {

const Logger logger{"BattlePass"};

// Sells one product. The purchase service grants it, because the popup may be gone by then.
class BattlePassBuyPopup : public BattlePassModalView {
public:
    void Describe(Names& names) override {
        names("PriceLabel", PriceLabel)("CanBuy", CanBuy)("Buy", &BattlePassBuyPopup::Buy);
    }

protected:
    // The popup closes when the pass gets the record `Granted`.
    template <class Granted>
    void Sell(const AssetRef<ProductData>& offered, std::string purchaseTrigger) {
        // Product and trigger are set before LoadPrice starts, because the price lookup and the
        // purchase both dereference the product.
        product = &*offered;
        trigger = std::move(purchaseTrigger);
        // The listener is attached to the pass, so Sell may be called only from OnBound or later.
        // Closing depends on this record and not on the result of the purchase: a payment that
        // grants nothing leaves the popup open.
        CloseOn<Added<Granted>>();
        LoadPrice(WhileLinked).Forget();
    }

private:
    Task<> LoadPrice(Scope& scope) {
        constexpr double SecondsBetweenAttempts = 3;
        IapService& store = The<IapService>();
        // The store is initialized only once the device is online. If either step fails, both are
        // tried again after the pause, so a popup opened offline gets its price when the
        // connection returns.
        while (!co_await ReachabilityService::IsOnline(scope) || !(co_await store.Initialize()).Success) {
            // Real time keeps the attempts going even if game time is stopped.
            co_await Seconds(SecondsBetweenAttempts, Time::Real);
        }
        PriceLabel = store.GetProductPrice(*product);
        CanBuy = true;
    }

    void Buy() { Purchase(WhileLinked).Forget(); }

    Task<> Purchase(Scope&) {
        // Blocks a second purchase while the first is under way.
        CanBuy = false;
        co_await The<IapService>().PurchaseProduct(*product, {trigger});
        // Buying is allowed again whatever the outcome, as the result is not examined here.
        CanBuy = true;
    }

    Value<std::string> PriceLabel{"@BattlePass.Loading"};
    Value<bool> CanBuy{false};
    // Null until Sell has run. CanBuy becomes true only after that.
    const ProductData* product = nullptr;
    std::string trigger;
};

// Sells all rewards, also as the last chance.
class BattlePassOfferPopup : public BattlePassBuyPopup {
public:
    void Describe(Names& names) override {
        // The base must name its values too, or the price and the buy action would be unknown to
        // the layout.
        BattlePassBuyPopup::Describe(names);
        names("GoldReward", GoldReward)("IsLastChance", IsLastChance);
    }

private:
    std::string_view NameInErrors() const override { return "BattlePassOfferView"; }

    void OnBound() override {
        IsLastChance = pass.Has<BattlePassLastChance>();
        // Marks the last chance as seen as soon as the offer is bound, whether or not the player
        // buys. An ordinary offer leaves the mark alone.
        if (IsLastChance) pass.Set<BattlePassLastChanceSeen>(true);
        Part<BattlePassCountdownView>()->Setup(pass);
        const int coins = LockedCoins();
        // Without locked coins the text is empty rather than "+0".
        GoldReward = coins > 0 ? fmt::format("+{}", coins) : "";
        Sell<BattlePassGetAllRewardsIapPurchased>(
            ThemeOf(pass).GetAllRewardsIapProduct,
            IsLastChance ? "battle_pass_offer_last_offer" : "battle_pass_offer_iap_getall");
    }

    // Adds up the coins that only this purchase would bring. Claimable rewards are left out
    // because the player has already reached them: with 100 and 250 coins locked and 50 claimable,
    // the offer shows "+350".
    int LockedCoins() const {
        int coins = 0;
        for (const BattlePassEntity reward : GetAllNonEmptyRewards(IdOf(pass))) {
            if (!HasState(reward, RewardState::Locked)) continue;
            const InitializeBattlePassRewardData shown = GetInitializeRewardData(reward);
            if (dynamic_cast<const CoinsBattlePassReward*>(shown.RewardData)) coins += shown.Quantity;
        }
        return coins;
    }

    Value<std::string> GoldReward;
    Value<bool> IsLastChance{false};
};

// Adds no values of its own, so the names of the base are enough.
class BattlePassGoldenTicketPopupView : public BattlePassBuyPopup {
    void OnBound() override {
        Sell<BattlePassGoldenTicketIapPurchased>(ThemeOf(pass).GoldenTicketIap, "golden_ticket_popup_" + IdOf(pass));
    }
};

class BattlePassExtraDurationPopupView : public BattlePassBuyPopup {
public:
    void Describe(Names& names) override {
        BattlePassBuyPopup::Describe(names);
        names("Description", Description);
    }

private:
    void OnBound() override {
        const BattlePassThemeConfiguration& theme = ThemeOf(pass);
        // The division is done in floating point to keep parts of a day: 129600 seconds give 1.5,
        // where whole numbers would give 1.
        Description =
            FormatText(Localized("BattlePass.ExtraDuration.Description"), {theme.ExtraDurationSeconds / 86400.0});
        // If the countdown went on, the season could end while the player decides, and the last
        // chance would close this popup.
        PauseCountdown(WhileLinked, pass);
        Sell<BattlePassExtraDurationIapPurchased>(theme.ExtraDurationIap, "ended_popup_" + IdOf(pass));
    }

    Value<std::string> Description;
};

class BattlePassTokensBoosterPopup : public BattlePassBuyPopup {
public:
    void Describe(Names& names) override {
        BattlePassBuyPopup::Describe(names);
        names("Description", Description);
    }

private:
    void OnBound() override {
        const IBattlePassConfig& config = ConfigOf(pass);
        // Shows the configured duration, since what is on offer is a booster that has yet to
        // start.
        Part<BattlePassCountdownView>()->ShowBoosterTime(pass, config.TokensBoosterDurationSeconds);
        Part<BattlePassTokensBoosterTag>()->Setup(pass, true);
        Description =
            FormatText(Localized("BattlePass.Booster.Description"), {std::int64_t{config.TokensBoosterMultiplier}});
        // Here the awaited record is the running booster itself and not a mark of the purchase.
        Sell<BattlePassTokensBooster>(ThemeOf(pass).TokensBoosterIapProduct, "battle_pass_iap_tokens_booster");
    }

    Value<std::string> Description;
};

// The next four outlast their pass: without any reward left, the last chance ends at once.

class BattlePassIapSuccessPopup : public ModalStageView {
public:
    void Describe(Names& names) override { names("Continue", &BattlePassIapSuccessPopup::Continue); }
    bool CanGoBack() const override { return true; }

private:
    void OnShown() override {
        CreateAppAudio("reward");
        PlayAnimation("Celebrate");
    }
    void Continue() { The<ModalService>().CloseAllPopups(); }
};

class BattlePassReachedRewardsPopup : public ModalStageView {
public:
    void Describe(Names& names) override { names("FirstLine", FirstLine)("SecondLine", SecondLine); }

private:
    void OnLinked() override {
        constexpr std::size_t MostInALine = 5;
        const auto* given = LinkedEntity().Find<BattlePassReachedRewards>();
        if (!given) return;
        std::vector<RewardRow> rows;
        for (const auto& [picture, amount] : given->Amounts) rows.push_back(RowOf(picture, amount));
        // Up to five rewards stay in one line. More are split in halves, with the odd one in the
        // first line: 5 give 5 and 0, 6 give 3 and 3, 7 give 4 and 3.
        const std::size_t first = rows.size() > MostInALine ? (rows.size() + 1) / 2 : rows.size();
        // The second line is copied out first, because the resize below cuts these rows off and
        // the move then empties the rest.
        SecondLine.Show({rows.begin() + first, rows.end()});
        rows.resize(first);
        FirstLine.Show(std::move(rows));
    }
    void OnShown() override { CreateAppAudio("reward"); }

    List<RewardRow> FirstLine, SecondLine;
};

class BattlePassAvatarUnlockedPopup : public ModalStageView {
public:
    void Describe(Names& names) override { names("Icon", Icon); }

private:
    void OnLinked() override {
        // Without the record the icon stays empty.
        if (const auto* avatar = LinkedEntity().Find<PlayerProfileAvatarData>()) Icon = avatar->Value->Sprite.Key;
    }

    Value<std::string> Icon;
};

class BattlePassPremiumMapPartsUnlockedPopup : public ModalStageView {
public:
    void Describe(Names& names) override { names("RewardName", RewardName)("RewardIcon", RewardIcon); }

private:
    void OnLinked() override {
        const auto* parts = LinkedEntity().Find<BattlePassPremiumMapPartsReward>();
        if (!parts) return;
        RewardName = FormatText(Localized("BattlePass.MapParts.Name"),
                                {std::int64_t{parts->RewardConfig->Amount}, PremiumItemName(*parts->PremiumMapData)});
        RewardIcon = parts->PremiumMapData->PremiumItemCurrencyData->Icon.Key;
    }

    Value<std::string> RewardName, RewardIcon;
};

}  // namespace

// Binds the popup to its pass. A missing bridge is logged and leaves the popup unbound, while a
// bridge whose pass is gone closes it. The pass must be set before the listeners, which attach to
// it and compare with it.
void BattlePassModalView::OnLinked() {
    const auto* bridge = LinkedEntity().Find<BattlePassBridge>();
    if (!bridge) return logger.Error("{}: No BattlePass info found.", NameInErrors());
    pass = bridge->Value;
    if (!pass) return Close();  // it waited in the queue until its season was over
    Listeners.On<SelfAdded<BattlePassDestroyed>>(pass, [this] {
        // Cleared before closing, so that a button pressed while the popup goes away finds no
        // destroyed pass.
        pass = {};
        Close();
    });
    // Only the arrival of the record counts. An offer that is opened during the last chance is
    // therefore not closed by it.
    CloseOn<Added<BattlePassLastChance>>();  // the season has ended under it
    OnBound();
}

void BattlePassIntroPopup::Continue() {
    // The pass can be empty if its season ended while the intro was open. The button then just
    // closes the popup.
    if (pass) ShowMainScreen(pass, "intro_popup");
    Close();
}

// Two views are registered under an explicit name that differs from their class, so renaming the
// class does not change it.
void RegisterBattlePassPopups(Registry& registry) {
    registry.AddView<BattlePassOfferPopup>();
    registry.AddView<BattlePassTokensBoosterPopup>();
    registry.AddView<BattlePassGoldenTicketPopupView>("FarmPassGoldenTicketPopup");
    registry.AddView<BattlePassExtraDurationPopupView>("FarmPassExtraDurationPopup");
    registry.AddView<BattlePassIapSuccessPopup>();
    registry.AddView<BattlePassReachedRewardsPopup>();
    registry.AddView<BattlePassAvatarUnlockedPopup>();
    registry.AddView<BattlePassPremiumMapPartsUnlockedPopup>();
}
