// The popup with the week's cards, and the popup of the chest that ends the week.
#pragma once

#include <string>

class Registry;

struct DailyBonusCard {
    int Day = 0;  // from 1
    std::string Look = "plain";
    std::string Icon = {}, Amount = {};
    bool IsToday = false, IsTaken = false, IsChest = false;
};

void RegisterDailyBonus(Registry& registry);

template <class F>
void Fields(F& f, DailyBonusCard& c) {
    f("Day", c.Day);
    f("Look", c.Look);
    f("Icon", c.Icon);
    f("Amount", c.Amount);
    f("IsToday", c.IsToday);
    f("IsTaken", c.IsTaken);
    f("IsChest", c.IsChest);
}
