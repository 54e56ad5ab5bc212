// The kinds of reward that pay into the wallet and the inventory. They are authored in content/reward-kinds.
#pragma once

#include "game/model/products/consumable_data.h"

struct CurrencyRewardData : RewardData {
    std::string Name;
    AssetRef<Picture> Icon;
    std::string Currency;      // the wallet's currency id: coins are "GC"
    std::string TrackingName;  // in analytics

    std::string GetName() const override { return Name; }
    std::string GetIcon() const override { return Icon.Key; }
    void Grant(int amount, std::string_view location) const override;
    bool CanGrant() const override;
};

struct BoosterRewardData : RewardData {
    AssetRef<::BoosterData> BoosterData;

    std::string GetName() const override { return CanGrant() ? BoosterData->Name : std::string(); }
    std::string GetIcon() const override { return CanGrant() ? BoosterData->Icon.Key : std::string(); }
    void Grant(int amount, std::string_view location) const override;
    bool CanGrant() const override { return BoosterData.Get() != nullptr; }
};

template <class F>
void Fields(F& f, CurrencyRewardData& r) {
    f("Name", r.Name);
    f("Icon", r.Icon);
    f("Currency", r.Currency);
    f("TrackingName", r.TrackingName);
}
template <class F>
void Fields(F& f, BoosterRewardData& r) {
    f("BoosterData", r.BoosterData);
}
