// The one cell that shows a line of a reward: an icon and an amount. Its template is RewardView.
//
//   list Rewards each=RewardView across      Rewards.Show(RowsOf(product.Rewards));
//   BoosterItem                              Part<BoosterItem>()->Setup(product.Rewards.front());
#pragma once

#include <span>
#include <string>
#include <vector>

#include "engine/canvas/view.h"

enum class ProductContentType;
struct ProductReward;

struct RewardRow {
    std::string Icon;
    std::string Amount;  // as it is shown; empty hides the label
    float IconScale = 1;
    bool IsFree = false;        // shows the label of a free extra in a bundle
    bool HasNewLayout = false;  // the amount is a badge on the icon
};

struct RewardRowOptions {
    ProductContentType ContentType = {};  // of the product that the reward belongs to
    bool IsCoinMultiplier = false;        // lines with ChangeForCoinMultiplier show their CoinMultiplierAmount
};

RewardRow RowOf(std::string icon, int amount);
RewardRow RowOf(const ProductReward& reward, RewardRowOptions options = {});
std::vector<RewardRow> RowsOf(std::span<const ProductReward> rewards, RewardRowOptions options = {});

// A single cell, outside a list.
class BoosterItem : public View {
public:
    void Describe(Names& names) override;
    void Setup(const ProductReward& reward, RewardRowOptions options = {});
    void Setup(RewardRow row);

private:
    List<RewardRow> Cell;
};
using ProductElementRewardDisplay = BoosterItem;

template <class F>
void Fields(F& f, RewardRow& r) {
    f("Icon", r.Icon);
    f("Amount", r.Amount);
    f("IconScale", r.IconScale);
    f("IsFree", r.IsFree);
    f("HasNewLayout", r.HasNewLayout);
}
