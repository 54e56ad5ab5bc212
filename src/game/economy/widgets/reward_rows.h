// The one cell that shows a line of a reward: an icon and an amount. Its template is RewardView.
//
//   list Rewards each=RewardView across      Rewards.Show(RowsOf(product.Rewards));
//   RewardViews                              Part<RewardViews>()->SpawnRewardViews(product);
//   BoosterItem                              Part<BoosterItem>()->Setup(product.Rewards.front());
#pragma once

#include <span>
#include <string>
#include <vector>

#include "engine/canvas/view.h"

enum class ProductContentType;
struct ProductData;
struct ProductReward;

struct RewardRow {
    std::string Icon;
    std::string Amount;  // as it is shown; empty hides the label
    float IconSize = 104;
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

// A row of cells. Showing other rewards replaces the previous ones.
class RewardViews : public View {
public:
    void Describe(Names& names) override { names("Cells", Cells); }
    void Show(std::vector<RewardRow> rows);
    void SpawnRewardViews(const ProductData& product);
    void DespawnRewardViews() { Cells.Clear(); }

private:
    List<RewardRow> Cells;
};

// A single cell.
class BoosterItem : public RewardViews {
public:
    void Setup(const ProductReward& reward, RewardRowOptions options = {}) { Show({RowOf(reward, options)}); }
    void Setup(RewardRow row) { Show({std::move(row)}); }
};
using ProductElementRewardDisplay = BoosterItem;

template <class F>
void Fields(F& f, RewardRow& r) {
    f("Icon", r.Icon);
    f("Amount", r.Amount);
    f("IconSize", r.IconSize);
    f("IsFree", r.IsFree);
    f("HasNewLayout", r.HasNewLayout);
}
