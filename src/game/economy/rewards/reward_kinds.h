// The kinds of reward. They are authored in content/reward-kinds.
#pragma once

#include "game/economy/currencies/currency_label.h"
#include "game/model/products/consumable_data.h"

// A declaration is enough here, because the methods that read the world's fields are defined in
// the .cpp file.
struct WorldData;

// Pays into a currency's balance. GrantAtPosition is not part of RewardData, so a caller needs the
// reward as this kind, which RewardAs gives even for a variant.
struct CurrencyRewardData : RewardData {
    // The member has the name of its type, hence the leading colons.
    AssetRef<::CurrencyData> CurrencyData;

    std::string GetName() const override;
    std::string GetIcon() const override;
    void Grant(int amount, std::string_view location) const override;
    void GrantAtPosition(FlyingCurrencyOrigin from, int amount, std::string_view location,
                         std::string_view details = {}) const;
    bool CanGrant() const override { return CurrencyData.Get() != nullptr; }
};

// Pays into the inventory.
struct ConsumableRewardData : RewardData {
    // The one thing a derived kind has to supply. Null means that the reference is unset, and then
    // the reward cannot be granted, its texts are empty and its type is None.
    virtual const ConsumableData* Consumable() const = 0;

    std::string GetName() const override;
    std::string GetIcon() const override { return CanGrant() ? Consumable()->Icon.Key : std::string(); }
    void Grant(int amount, std::string_view location) const override;
    bool CanGrant() const override { return Consumable() != nullptr; }
    ConsumableType Type() const override { return CanGrant() ? Consumable()->Type : ConsumableType::None; }
};

struct BoosterRewardData : ConsumableRewardData {
    AssetRef<::BoosterData> BoosterData;
    const ConsumableData* Consumable() const override { return BoosterData.Get(); }
};

struct ConsumableCurrencyRewardData : ConsumableRewardData {
    AssetRef<ConsumableCurrencyData> CurrencyDataRef;
    const ConsumableData* Consumable() const override { return CurrencyDataRef.Get(); }
};

// Pays nothing itself: the feature that owns the thing reacts to ProductRewardReceived.
struct NonConsumableRewardData : RewardData {
    NonConsumableData Data;

    std::string GetName() const override { return Data.Name; }
    std::string GetIcon() const override { return Data.Icon.Key; }
    void Grant(int, std::string_view) const override {}
    // There is no reference to test here, so an empty id marks a reward that was not filled in.
    bool CanGrant() const override { return !Data.Id.empty(); }
    // The thing is either owned or not, so a number beside it would say nothing.
    bool ShowsAmount() const override { return false; }
};

// Pays nothing itself: MapProductData records the purchase.
struct MapRewardData : RewardData {
    AssetRef<WorldData> DataRef;

    std::string GetName() const override;
    std::string GetIcon() const override;
    void Grant(int, std::string_view) const override {}
    bool CanGrant() const override { return DataRef.Get() != nullptr; }
    bool ShowsAmount() const override { return false; }
};

struct AllMapsAccessData {
    std::string Id;
    AssetRef<Picture> Icon;
    std::string ProductName, Description;
};

// Pays nothing itself: the pass starts on ProductRewardReceived, and the amount is its number of days.
struct AllMapsAccessRewardData : RewardData {
    ::AllMapsAccessData AllMapsAccessData;

    std::string GetName() const override { return AllMapsAccessData.ProductName; }
    std::string GetIcon() const override { return AllMapsAccessData.Icon.Key; }
    void Grant(int, std::string_view) const override {}
    bool CanGrant() const override { return !AllMapsAccessData.Id.empty(); }
    // Tells the display that an amount of 7 means seven days and not seven pieces.
    bool IsInDays() const override { return true; }
};

// Another reward under its own name or icon.
struct RewardDataVariant : RewardData {
    // May itself be a variant. The chain must end in another kind, because the calls are passed
    // along it without a check for a loop.
    AssetRef<RewardData> OriginalReward;
    bool UseNameOverride = false, UseIconOverride = false;
    std::string NameOverride;
    AssetRef<Picture> IconOverride;

    // The flag alone decides, so an override that is empty is shown as empty. Without the flag the
    // original must be set.
    std::string GetName() const override { return UseNameOverride ? NameOverride : OriginalReward->GetName(); }
    std::string GetIcon() const override {
        // Unlike the name, the icon also has to be set; otherwise the original's icon is used.
        return UseIconOverride && IconOverride ? IconOverride.Key : OriginalReward->GetIcon();
    }
    // The original does the paying, but the ProductRewardReceived that AddToInventory creates
    // still names the variant. Whoever reacts to it must look through variants, as RewardAs does.
    void Grant(int amount, std::string_view location) const override { OriginalReward->Grant(amount, location); }
    // Tests the reference first, so that an unset original gives false and is not called.
    bool CanGrant() const override { return OriginalReward.Get() && OriginalReward->CanGrant(); }
    bool ShowsAmount() const override { return OriginalReward->ShowsAmount(); }
    bool IsInDays() const override { return OriginalReward->IsInDays(); }
    // Passes through CanGrant, so an unset original gives None; ShowsAmount and IsInDays need the
    // original to be set.
    ConsumableType Type() const override { return CanGrant() ? OriginalReward->Type() : ConsumableType::None; }
};

// The reward as this kind, also through variants; null if it is of another kind.
template <class Kind>
const Kind* RewardAs(const RewardData* reward) {
    // Tries the reward itself before unwrapping it. For a variant of a variant of a currency the
    // cast fails twice, and the third call returns the currency. Null gives null, because a
    // dynamic_cast of null is null. The result points into the reward and is not owned by the
    // caller.
    if (const auto* kind = dynamic_cast<const Kind*>(reward)) return kind;
    const auto* variant = dynamic_cast<const RewardDataVariant*>(reward);
    return variant ? RewardAs<Kind>(variant->OriginalReward.Get()) : nullptr;
}
template <class Kind>
bool IsRewardType(const RewardData* reward) {
    return RewardAs<Kind>(reward) != nullptr;
}

// The Fields functions hand each member to f together with its name in the records. The texts are
// the names used in content, so changing one means changing the authored files too.
template <class F>
void Fields(F& f, CurrencyRewardData& r) {
    f("CurrencyData", r.CurrencyData);
}
template <class F>
void Fields(F& f, BoosterRewardData& r) {
    f("BoosterData", r.BoosterData);
}
template <class F>
void Fields(F& f, ConsumableCurrencyRewardData& r) {
    f("CurrencyDataRef", r.CurrencyDataRef);
}
template <class F>
void Fields(F& f, NonConsumableRewardData& r) {
    f("Data", r.Data);
}
// OriginalReward refers to the base type, so a record may name a reward of any registered kind
// here.
template <class F>
void Fields(F& f, RewardDataVariant& r) {
    f("OriginalReward", r.OriginalReward);
    f("UseNameOverride", r.UseNameOverride);
    f("NameOverride", r.NameOverride);
    f("UseIconOverride", r.UseIconOverride);
    f("IconOverride", r.IconOverride);
}
template <class F>
void Fields(F& f, MapRewardData& r) {
    f("DataRef", r.DataRef);
}
template <class F>
void Fields(F& f, AllMapsAccessData& d) {
    f("Id", d.Id);
    f("Icon", d.Icon);
    f("ProductName", d.ProductName);
    f("Description", d.Description);
}
template <class F>
void Fields(F& f, AllMapsAccessRewardData& r) {
    f("AllMapsAccessData", r.AllMapsAccessData);
}
