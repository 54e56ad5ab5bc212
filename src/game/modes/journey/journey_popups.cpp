/*
 * Fills the popups of the journey mode and carries out their buttons. Each view publishes its
 * values under the names its template uses, loads them from the journey service when it is opened
 * or linked, and hands the player's choice back to that service. Some open a day, two end it with
 * a result or a time-out, and the others sell upgrades, announce the mode or present the next
 * restaurant. Timers and waits run in the WhileLinked scope of the view. RegisterJourneyPopups
 * joins the views to their templates.
 */
#include "game/modes/journey/journey_popups.h"

#include "app/config/config.h"
#include "app/startup/registry.h"
#include "base/containers/lists.h"
#include "game/economy/booster_offers/booster_offer.h"
#include "game/economy/coins/coins_service.h"
#include "game/economy/currencies/balance_label_view.h"
#include "game/economy/currencies/currencies_service.h"
#include "game/economy/currencies/currency_buttons.h"
#include "game/economy/tracking/trovara_tracking.h"
#include "game/level/flow/timeout_popup.h"
#include "game/level/tracking/level_events.h"
#include "game/map/map_queries.h"
#include "game/map/map_service.h"
#include "game/map/taps/find_sound.h"
#include "game/model/items/item_data.h"
#include "game/model/items/items.h"
#include "game/model/products/consumable_data.h"
#include "game/modes/journey/day_flow.h"
#include "game/modes/journey/journey_config.h"
#include "game/modes/journey/journey_service.h"
#include "game/modes/journey/journey_tab.h"
#include "game/modes/openings/mode_openings.h"
#include "ui/sound/sounds.h"
#include "ui/views/create_view.h"

using namespace JourneyModeService;
using namespace JourneyModeKeyedAssetsCatalog;

namespace {

// A popup of the day that has no closing button. The back key leaves the restaurant instead.
template <class Popup>
class LeavesDay : public Popup {
    bool CanGoBack() const override { return true; }
    void GoBack() override { GoBackHomeToJourneyMode(); }
};

class JourneyModeAnnouncementPopupView : public ModeSurfacingPopup {
    void OnPlayClicked() override { GoBackHomeToJourneyMode(); }
};

// --- The popups that open a day. OnJourneyMapLoaded goes on when each of them closes.

class JourneyModeWelcomePopupView : public ModalStageView {
public:
    void Describe(Names& names) override { names("CanStart", CanStart); }

private:
    void OnLinked() override {
        constexpr double GroupsFadeIn = 1.8;  // as in the template's animation
        // Reset at each linking, so the button waits for the fade again if the view is used a
        // second time. The timer belongs to WhileLinked and does not outlast the view's time on
        // screen.
        CanStart = false;
        Later(WhileLinked, GroupsFadeIn, [this] { CanStart = true; });
    }

    Value<bool> CanStart;
};

// Shared base that shows the picture of the current restaurant. A derived popup that overrides
// Describe or OnOpened has to call the version here as well, or the picture is neither published
// nor filled.
class DayOpeningPopup : public MapPopup {
public:
    void Describe(Names& names) override { names("MapImage", MapImage); }

protected:
    void OnOpened() override { MapImage = GetMapImage(CurrentDay().MapIndex); }

private:
    Value<std::string> MapImage;
};

class JourneyModeGoalPopupView : public LeavesDay<DayOpeningPopup> {
public:
    void Describe(Names& names) override {
        DayOpeningPopup::Describe(names);
        names("Day", Day)("Goal", Goal);
    }

private:
    void OnOpened() override {
        DayOpeningPopup::OnOpened();
        // The index runs through the days of all restaurants and starts at zero, so the first day
        // of all is shown as 1.
        Day = TotalIndexOf(CurrentDay()) + 1;
        Goal = GetGoalForCurrentStep();
        // The popup closes by itself after the configured time. Leaving with the back key ends the
        // scope, and the timer with it.
        Later(WhileLinked, Config<JourneyModeConfig>().GoalPopupDurationInSeconds, [this] { Close(); });
    }

    Value<int> Day, Goal;
};

class JourneyNewCustomerUnlockedPopupView : public DayOpeningPopup {
public:
    void Describe(Names& names) override {
        DayOpeningPopup::Describe(names);
        names("CustomerText", CustomerText)("CustomerImage", CustomerImage);
    }

private:
    void OnOpened() override {
        DayOpeningPopup::OnOpened();
        // The customer who joined travels on the popup's own entity. Without that record the popup
        // still opens, but shows no more than the restaurant.
        const auto* joined = LinkedEntity().Find<JourneyNewCustomerUnlockedPopup>();
        if (!joined) return;
        // The "@" goes before a text key, as opposed to finished text.
        CustomerText = "@" + joined->CustomerData->CustomerName;
        CustomerImage = joined->CustomerData->CustomerSprite.Key;
    }

    Value<std::string> CustomerText, CustomerImage;
};

class JourneyNewFoodUnlockedPopupView : public DayOpeningPopup {
public:
    void Describe(Names& names) override {
        DayOpeningPopup::Describe(names);
        names("FoodLabel", FoodLabel)("FoodImg", FoodImg)("Price", Price)("HasPrice", HasPrice);
    }

private:
    void OnOpened() override {
        DayOpeningPopup::OnOpened();
        const ItemData* dish = GetCurrentItemUnlockData();
        // On a day without a new dish the labels are not filled and HasPrice is not switched on.
        if (!dish) return;
        FoodLabel = "@" + TextKey(*dish);
        FoodImg = DishPicture(*dish);
        // Prices per portion belong to the upgradable version, so the template is told whether to
        // show one.
        HasPrice = IsJourneyUpgradableVersionEnabled();
        Price = PricePerPortion(*dish);
    }

    Value<std::string> FoodLabel, FoodImg;
    Value<int> Price;
    Value<bool> HasPrice;
};

// --- The end of a day

class JourneyModeMapCompletedPopupView : public LeavesDay<MapPopup> {
public:
    void Describe(Names& names) override {
        names("MapImage", MapImage)("Day", Day)("Goal", Goal)("Coins", Coins)("ScoreText", ScoreText);
        names("IsUpgradable", IsUpgradable)("HasUpgrades", HasUpgrades)("CanContinue", CanContinue);
        names("Upgrade", &JourneyModeMapCompletedPopupView::UpgradeButtonClicked);
        names("Continue", &JourneyModeMapCompletedPopupView::ContinueButtonClicked);
    }

private:
    void OnOpened() override {
        // Reads the finished day from the result on the entity and not from CurrentDay, as the
        // saved position has moved on by the time a day is finished.
        const auto* found = LinkedEntity().Find<JourneyDayResult>();
        const JourneyDayResult result = found ? *found : JourneyDayResult{};
        const JourneyModeLevelConfig& day = *GetStepConfig(result.Day.MapIndex, result.Day.StepIndex);
        MapImage = GetMapImage(result.Day.MapIndex);
        Day = TotalIndexOf(result.Day) + 1;
        Goal = day.ItemCollectionGoal;
        // Kept aside for OnShown, which needs the popup on screen to have a place for the coins to
        // start from.
        Coins = coinsToShow = result.Coins;
        CanContinue = true;
        IsUpgradable = IsJourneyUpgradableVersionEnabled();
        if (*IsUpgradable) UpdateStarViews(result.Stars, day.StarsUpTo);
        PlayAfterFind("map-complete");
    }

    // Asks about upgrades at each showing, since the upgrade popup opened from here can sell the
    // last one. Exchanging the coins for 0 makes them fly once, even when this runs again.
    void OnShown() override {
        HasUpgrades = !HasAllItemsUpgraded();
        if (const int coins = std::exchange(coinsToShow, 0); coins > 0) {
            The<CurrenciesService>().SimulateCollectCurrency(coins, MainCurrency(), OriginAt(ScoreText));
        }
    }

    // Goes through the parts of the view and counts only the stars among them, so other parts may
    // stand in between. With 2 stars earned, indexes 0 and 1 light up and 2 stays dark. A star
    // without a threshold gets an empty label.
    void UpdateStarViews(int stars, const std::vector<int>& thresholds) {
        int index = 0;
        for (View* part : Parts()) {
            auto* star = dynamic_cast<JourneyStarView*>(part);
            if (!star) continue;
            // Has to be read before Setup is called, because the index moves on inside that call.
            const int* threshold = At(thresholds, index);
            star->Setup(index++ < stars, threshold ? ToText(*threshold) : "", true);
        }
    }

    void UpgradeButtonClicked() { CreateGamePopup(JourneyUpgradePopupRef, Pooled{}); }

    void ContinueButtonClicked() {
        // Switched off before the wait for the ad, so that a second tap cannot start another exit.
        CanContinue = false;
        ExitPopup(WhileLinked).Forget();
    }

    // The day goes on only after the ad, if one is due, and after the popup has closed.
    Task<> ExitPopup(Scope& scope) {
        co_await ShowInterIfRequirementMet(scope);
        Close();
        OnMapCompletePopupClosed();
    }

    Value<std::string> MapImage;
    Value<int> Day, Goal, Coins;
    Value<bool> IsUpgradable, HasUpgrades, CanContinue;
    Widget ScoreText;
    int coinsToShow = 0;
};

class JourneyModeTimeoutPopupView : public LeavesDay<TimeModeTimeoutPopupView> {
public:
    void Describe(Names& names) override {
        TimeModeTimeoutPopupView::Describe(names);
        names("MapImage", MapImage)("Day", Day)("Served", Served)("Goal", Goal);
        names("Leave", &JourneyModeTimeoutPopupView::CloseButtonClicked);
    }

private:
    void OnOpened() override {
        TimeModeTimeoutPopupView::OnOpened();
        // The failed day is reported as soon as the popup opens, before the player chooses a
        // button.
        TrackTrovaraLevelEnd("fail");
        MapImage = GetMapImage(CurrentDay().MapIndex);
        Day = CurrentDay().StepIndex + 1;
        Served = FoundCount();
        Goal = GetGoalForCurrentStep();
    }

    // Tells the service at once that the popup was dismissed, and leaves for the journey tab after
    // the ad. A press is ignored while an earlier choice is still being carried out.
    void CloseButtonClicked() {
        if (leaving.IsRunning()) return;
        OnTimeoutPopupClosed();
        leaving = CloseAfterAd(WhileLinked, GoBackHomeToJourneyMode);
    }

    void OnMissOutButtonClicked() override {
        if (leaving.IsRunning()) return;
        TrackTrovaraPopupFlow("journey_mode_timeout", "miss_out");
        // Goes the same way as leaving, but ends in a new start of the same map.
        leaving = CloseAfterAd(WhileLinked, RestartCurrentMap);
    }

    // Takes the step that follows the ad as a plain function, so both buttons share one path. That
    // step runs before the popup closes.
    Task<> CloseAfterAd(Scope& scope, void (*next)()) {
        co_await ShowInterIfRequirementMet(scope);
        next();
        Close();
    }

    Value<std::string> MapImage;
    Value<int> Day, Served, Goal;
    // Holds the running exit and also acts as the lock: while it runs, neither button starts a
    // second one.
    Task<> leaving;
};

// --- Upgrades

struct JourneyUpgradePopupItem {
    // Points into the config and owns nothing, so a row must not be kept longer than the config it
    // was made from.
    const JourneyModeItemUpgradeData* ItemUpgradeData = nullptr;
    int Level = 0;
    std::string ItemTitle, ItemImage;
    int ItemPrice = 0;
    int CurrentLevel = 0, UpgradeLevel = 0;  // what a portion earns now, and after the upgrade
    bool Upgraded1 = false, IsMax = false;
};
// Publishes to the template what a row shows. The pointer and the level stay out, as only the
// click handler needs them.
template <class F>
void Fields(F& f, JourneyUpgradePopupItem& i) {
    f("ItemTitle", i.ItemTitle);
    f("ItemImage", i.ItemImage);
    f("ItemPrice", i.ItemPrice);
    f("CurrentLevel", i.CurrentLevel);
    f("UpgradeLevel", i.UpgradeLevel);
    f("Upgraded1", i.Upgraded1);
    f("IsMax", i.IsMax);
}

// Builds a row from the saved level and the price list. The cost of an upgrade stands in the entry
// of the level it leads to. With entries 0 to 2, level 1 shows the cost and earnings of entry 2.
// At level 2 the next index is held at 2, so both earnings are equal and IsMax is set. A saved
// level beyond the list is read as the last entry.
JourneyUpgradePopupItem RowOf(const JourneyModeItemUpgradeData& upgrades) {
    const auto& prices = upgrades.CoinsData;
    const int level = ClampedIndex(GetItemUpgradeData(upgrades.Item->Id).Level, prices.size());
    const JourneyModeItemUpgradeCoinsData& next = prices.at(ClampedIndex(level + 1, prices.size()));
    return {.ItemUpgradeData = &upgrades,
            .Level = level,
            .ItemTitle = "@" + TextKey(*upgrades.Item),
            .ItemImage = DishPicture(*upgrades.Item),
            .ItemPrice = next.RequiredCoinsToUpgrade,
            .CurrentLevel = prices.at(level).PricePerPortion,
            .UpgradeLevel = next.PricePerPortion,
            .Upgraded1 = level >= 1,
            .IsMax = level + 1 == std::ssize(prices)};
}

class JourneyUpgradePopupView : public MapPopup {
public:
    void Describe(Names& names) override {
        names("ItemsParent", ItemsParent)("OnUpgradeClick", &JourneyUpgradePopupView::OnUpgradeClick);
    }

private:
    void OnOpened() override { Setup(); }

    // Rebuilds the whole list from the saved levels, which is how a row shows its new level and
    // price after a purchase.
    void Setup() {
        std::vector<JourneyUpgradePopupItem> rows;
        for (const JourneyModeItemUpgradeData* upgrades : UpgradesOnOffer()) rows.push_back(RowOf(*upgrades));
        ItemsParent.Show(std::move(rows));
    }

    void OnUpgradeClick(const Act& act) {
        // A copy, because Setup replaces the list at the end of a purchase.
        const JourneyUpgradePopupItem row = ItemsParent[act.Row];
        // A dish at its top level has nothing to sell. The pause holds back only the dish just
        // upgraded, so the second half of a double tap does not buy another level.
        if (row.IsMax || (row.ItemUpgradeData == lastUpgraded && !pause.IsOver())) return;
        const std::string& name = row.ItemUpgradeData->Item->LocName;
        // The level in the name gives each step of a dish a transaction name of its own.
        const auto request = CoinTransaction(fmt::format("mode_journey_update_{}_{}", name, row.Level));
        // Checks and pays in one step, and must succeed before the level is raised. With too few
        // coins the level stays as it is and the store opens.
        if (!The<CurrenciesService>().TrySpendCurrency(row.ItemPrice, MainCurrency(), request)) {
            Game().Replace(ShopRequestedFromBoosterButton{ConsumableType::MagnifyingGlass});
            CreateGamePopup("StorePopup");
            return;
        }
        JourneyModeTrackingExtension::TrackJourneyItemUpgrade(name, row.Level, row.Level + 1, row.ItemPrice,
                                                              JourneyModeItemUpgradeData::Levels);
        OnItemUpgrade(*row.ItemUpgradeData, row.Level + 1);
        CreateAppAudio("star-earned");
        lastUpgraded = row.ItemUpgradeData;
        pause.Begin();
        Setup();
    }

    List<JourneyUpgradePopupItem> ItemsParent;
    const JourneyModeItemUpgradeData* lastUpgraded = nullptr;  // other dishes need no pause
    PurchasePause pause;
};

// --- The next restaurant. It is bought on the tab, so both buttons only lead there.

class JourneyNewRestaurantUnlockedPopupView : public ModalStageView {
public:
    void Describe(Names& names) override {
        names("MapImage", MapImage)("Name", Name)("Price", Price)("Stars", Stars)("StarsNeeded", StarsNeeded);
        names("HasStars", HasStars)("CanUnlock", CanUnlock)("GreyButton", GreyButton);
    }

    // Every way of closing passes through here. During a day the player is first sent to the
    // journey tab, where the restaurant can be bought; otherwise the popup just closes.
    void Close() override {
        if (IsPlayingMap()) GoBackHomeToJourneyMode();
        ModalStageView::Close();
    }

private:
    // Shows the restaurant of the next day together with its cost in coins and stars. Stars appear
    // only in the upgradable version. CanUnlock comes from the service, so the popup applies no
    // rule of its own.
    void OnLinked() override {
        MapImage = GetMapImage(NextDay().MapIndex);
        Name = "@" + GetNextMapName();
        Price = GetNextMapUnlockCost();
        HasStars = IsJourneyUpgradableVersionEnabled();
        Stars = GetTotalStarsCollected();
        StarsNeeded = GetNextMapUnlockStarCost();
        CanUnlock = CanUnlockNextMap();
        GreyButton.SetGrey(1);
    }

    Value<std::string> MapImage, Name;
    Value<int> Price, Stars, StarsNeeded;
    Value<bool> HasStars, CanUnlock;
    Widget GreyButton;
};

}  // namespace

// A view has to be registered for the template whose names match those in its Describe.
void RegisterJourneyPopups(Registry& registry) {
    registry.AddView<JourneyModeAnnouncementPopupView>(JourneyAnnouncementPopupRef);
    registry.AddView<JourneyModeWelcomePopupView>(JourneyWelcomePopupRef);
    registry.AddView<JourneyModeGoalPopupView>(JourneyModeGoalPopupRef);
    registry.AddView<JourneyNewCustomerUnlockedPopupView>(JourneyModeNewCustomerUnlockedPopupRef);
    registry.AddView<JourneyNewFoodUnlockedPopupView>(JourneyModeNewFoodUnlockedPopupRef);
    registry.AddView<JourneyModeMapCompletedPopupView>(JourneyModeMapCompletePopupRef);
    registry.AddView<JourneyModeTimeoutPopupView>(JourneyModeTimeoutPopupRef);
    registry.AddView<JourneyUpgradePopupView>(JourneyUpgradePopupRef);
    registry.AddView<JourneyNewRestaurantUnlockedPopupView>(JourneyNewRestaurantUnlockedPopupRef);
}
