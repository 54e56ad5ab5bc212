// One line of a reward list: an icon and an amount.
#pragma once

#include <span>
#include <string>
#include <vector>

struct ProductReward;

struct RewardRow {
    std::string Icon;
    int Amount = 0;
};
std::vector<RewardRow> RowsOf(std::span<const ProductReward> rewards);

template <class F>
void Fields(F& f, RewardRow& r) {
    f("Icon", r.Icon);
    f("Amount", r.Amount);
}
