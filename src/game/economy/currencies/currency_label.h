// What CurrenciesService tells the labels that show a balance.
#pragma once

#include <functional>
#include <optional>

#include "base/math/math.h"

struct CurrencyData;

enum class FlyingCurrencySpace { World, Ui };

// Where a currency flies from.
struct FlyingCurrencyOrigin {
    Vec2 Position;  // on the map, or in pixels of the screen
    FlyingCurrencySpace Space = FlyingCurrencySpace::Ui;
    double AnimationDelay = 0;
};

struct CurrencyChange {
    enum class Kind { SetInstantly, Count, Collect, Spend, Insufficient };

    Kind Type = Kind::Count;
    double NewBalance = 0, Amount = 0;
    std::optional<FlyingCurrencyOrigin> From = {};  // of a collect; without it the label only counts
    bool IsCovered = false;                         // the label counts when the coins land, but shows no flight
};

class CurrencyBalanceLabel {
public:
    virtual const CurrencyData* GetTargetCurrency() const = 0;
    virtual void KillActiveAnimations() = 0;  // they jump to their ends
    virtual void ShowChange(const CurrencyChange& change, std::function<void()> onComplete) = 0;
    virtual void SetCovered(bool isCovered) = 0;  // whether a popup shows the same balance above it

protected:
    ~CurrencyBalanceLabel() = default;
};
