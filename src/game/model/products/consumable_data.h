// What the player can own, spend and be given: boosters, currencies, and the bundles that chests and conditions pay.
#pragma once

#include "app/config/rc_value_reference.h"
#include "base/math/math.h"
#include "base/records/asset_ref.h"
#include "base/records/choice.h"

#include <string>
#include <string_view>
#include <vector>

class View;
struct ConsumableCollectableDismissConditionsData;
struct ConsumableCollectableSpawnerData;
struct Picture;
struct ProductData;
struct TimeLimitedEventData;
struct TutorialData;

// The numeric values are saved, and their ranges group the types.
enum class ConsumableType {
    None = 0,
    Compass = 100,
    Hourglass = 101,
    MagnifyingGlass = 102,
    Darts = 103,
    Lantern = 104,
    Halloween_Ticket = 200,
    Christmas_Ticket = 201,
    Valentine_Ticket = 202,
    StPatrick_Ticket = 203,
    Spring_Ticket = 204,
    Summer_Ticket = 205,
    Greece_Premium_Map_Unlock_Item = 250,
    Inca_Premium_Map_Unlock_Item = 251,
    Caribbean_Premium_Map_Unlock_Item = 252,
    Vikings_Premium_Map_Unlock_Item = 253,
    Toys_Premium_Map_Unlock_Item = 254,
    Prehistoric_Premium_Map_Unlock_Item = 255,
    Farm_Premium_Map_Unlock_Item = 256,
    Energy = 300,
    HiddenCoin = 400,
    BattlePassToken = 500,
};

constexpr bool IsBetween(ConsumableType type, int first, int last) {
    return static_cast<int>(type) >= first && static_cast<int>(type) <= last;
}
constexpr bool IsBoosterType(ConsumableType type) { return IsBetween(type, 100, 199); }
constexpr bool IsEventTicketType(ConsumableType type) { return IsBetween(type, 200, 249); }
constexpr bool IsPremiumItemType(ConsumableType type) { return IsBetween(type, 250, 299); }
constexpr bool IsCurrencyType(ConsumableType type) { return IsBetween(type, 200, 499); }

struct ConsumableDisplayData {
    Color MainColor, SecondaryColor, OutlineColor;
    bool IsFlyingElementDifferent = false;
    AssetRef<Picture> FlyingElementIcon;  // flies to the HUD in place of the icon
};

struct ConsumableData {
    ConsumableType Type = ConsumableType::None;
    AssetRef<Picture> Icon;
    std::string Name, Description;
    // How it spawns as a pickup on maps; null if it does not.
    AssetRef<::ConsumableCollectableSpawnerData> ConsumableCollectableSpawnerData;
    AssetRef<ConsumableCollectableDismissConditionsData> DismissConditionsData;
    AssetRef<ConsumableDisplayData> DisplayData;
};

enum class BoosterProductType {
    Custom = 0,
    Small = 1,
    Medium = 2,
    Big = 3,
    Giant = 4,
    BoosterMix = 10,
    Offer = 15,
    RV = 20,
    Currency = 30,
    Small_Bigger = 100,
    No_Ads = 110,
};
struct BoosterProduct {
    BoosterProductType Type = BoosterProductType::Custom;
    std::vector<AssetRef<ProductData>> ProductVariants;  // by version
};

struct BoosterData : ConsumableData {
    bool HasCountdown = false;
    bool UsableDuringActiveBooster = false;
    AssetRef<Picture> IconBase, IconFront;                    // of its button
    AssetRef<::TutorialData> TutorialData;                    // follows the popup that announces the booster
    AssetRef<TimeLimitedEventData> AvailableDuringEventData;  // usable only during this event
    bool CanOpenShopWhenRunOut = true;
    std::vector<BoosterProduct> Products;
};

struct ConsumableCurrencyData : ConsumableData {
    std::vector<AssetRef<ProductData>> Products;
    float IconScale = 1;  // in the shop
    bool DisplayFreeLabelInBundles = false;
};

struct ConsumableListData {
    std::vector<AssetRef<BoosterData>> Consumables;
};

// Something that is bought once and kept.
struct NonConsumableData {
    std::string Id;
    AssetRef<Picture> Icon;
    std::string Name, Description;
};

enum class BuyType { Free, Rv, Currency, IAP };

struct BuyCost {
    ::BuyType BuyType = ::BuyType::Free;
    AssetRef<ConsumableCurrencyData> CurrencyData;
    int CurrencyAmount = 0;
    AssetRef<View> NotEnoughCurrencyPopupAssetRef;
    AssetRef<ProductData> IapProduct;
};

// A kind of reward. Each derived class stands on the floor that it pays into.
class RewardData {
public:
    virtual ~RewardData() = default;

    virtual std::string GetName() const = 0;
    virtual std::string GetIcon() const = 0;  // the key of a picture
    // `location` names where the reward was earned. Fails if it cannot be paid.
    virtual void Grant(int amount, std::string_view location) const = 0;
    virtual bool CanGrant() const = 0;                 // false if the record names nothing that could be paid
    virtual bool ShowsAmount() const { return true; }  // false for what is owned once: its cell shows only the icon
    virtual bool IsInDays() const { return false; }    // the amount is a number of days
    virtual ConsumableType Type() const { return ConsumableType::None; }  // None unless it pays into the inventory
};

struct ChestDisplayData {
    AssetRef<Picture> ChestOn, ChestOff;
};

// One line of what is given: a kind of reward, and how much of it.
struct ProductReward {
    AssetRef<::RewardData> RewardData;
    BaseRcValueReference<int> Amount = 0;
    bool ChangeForCoinMultiplier = false;  // offer CoinMultiplierAmount instead if coins can be multiplied
    int CoinMultiplierAmount = 0;

    bool IsConsumable(ConsumableType type) const { return RewardData.Get() && RewardData->Type() == type; }
};

// The reward for completing a map in a mode. It is paid only if both fields are set.
struct GameModeRewardData {
    std::vector<ProductReward> Rewards;
    AssetRef<ChestDisplayData> ChestDisplay;

    bool IsFilled() const { return !Rewards.empty() && ChestDisplay; }
};

template <class F>
void Fields(F& f, ConsumableDisplayData& d) {
    f("MainColor", d.MainColor);
    f("SecondaryColor", d.SecondaryColor);
    f("OutlineColor", d.OutlineColor);
    f("IsFlyingElementDifferent", d.IsFlyingElementDifferent);
    f("FlyingElementIcon", d.FlyingElementIcon);
}
template <class F>
void Fields(F& f, ConsumableData& c) {
    f("Type", c.Type);
    f("Icon", c.Icon);
    f("Name", c.Name);
    f("Description", c.Description);
    f("ConsumableCollectableSpawnerData", c.ConsumableCollectableSpawnerData);
    f("DismissConditionsData", c.DismissConditionsData);
    f("DisplayData", c.DisplayData);
}
template <class F>
void Fields(F& f, BoosterProduct& p) {
    f("Type", p.Type);
    f("ProductVariants", p.ProductVariants);
}
template <class F>
void Fields(F& f, BoosterData& b) {
    Fields(f, static_cast<ConsumableData&>(b));
    f("HasCountdown", b.HasCountdown);
    f("UsableDuringActiveBooster", b.UsableDuringActiveBooster);
    f("IconBase", b.IconBase);
    f("IconFront", b.IconFront);
    f("TutorialData", b.TutorialData);
    f("AvailableDuringEventData", b.AvailableDuringEventData);
    f("CanOpenShopWhenRunOut", b.CanOpenShopWhenRunOut);
    f("Products", b.Products);
}
template <class F>
void Fields(F& f, ConsumableCurrencyData& c) {
    Fields(f, static_cast<ConsumableData&>(c));
    f("Products", c.Products);
    f("IconScale", c.IconScale);
    f("DisplayFreeLabelInBundles", c.DisplayFreeLabelInBundles);
}
template <class F>
void Fields(F& f, ConsumableListData& l) {
    f("Consumables", l.Consumables);
}
template <class F>
void Fields(F& f, NonConsumableData& n) {
    f("Id", n.Id);
    f("Icon", n.Icon);
    f("Name", n.Name);
    f("Description", n.Description);
}
template <class F>
void Fields(F& f, BuyCost& c) {
    f("BuyType", c.BuyType);
    f("CurrencyData", c.CurrencyData);
    f("CurrencyAmount", c.CurrencyAmount);
    f("NotEnoughCurrencyPopupAssetRef", c.NotEnoughCurrencyPopupAssetRef);
    f("IapProduct", c.IapProduct);
}
template <class F>
void Fields(F& f, ChestDisplayData& c) {
    f("ChestOn", c.ChestOn);
    f("ChestOff", c.ChestOff);
}
template <class F>
void Fields(F& f, ProductReward& r) {
    f("RewardData", r.RewardData);
    f("Amount", r.Amount);
    f("ChangeForCoinMultiplier", r.ChangeForCoinMultiplier);
    f("CoinMultiplierAmount", r.CoinMultiplierAmount);
}
template <class F>
void Fields(F& f, GameModeRewardData& r) {
    f("Rewards", r.Rewards);
    f("ChestDisplay", r.ChestDisplay);
}
