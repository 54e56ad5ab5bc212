// The data of the two popups that the coins can open when the game starts.
#pragma once

#include "ecs/row.h"

struct CurrencyData;

// What a balance was converted into after its currency was switched off.
struct CurrencyCompensationData {
    static constexpr ecs::Row Row{.Context = In::Game, .Name = "CurrencyCompensationData"};
    const ::CurrencyData* CurrencyData = nullptr;
    int ConvertedAmount = 0;
    int MagnifyingGlasses = 0, Compasses = 0, Hourglasses = 0;
};

// An amount that waits to be claimed.
struct CurrencyPayload {
    static constexpr ecs::Row Row{.Context = In::Game, .Name = "CurrencyPayload"};
    const CurrencyData* Value = nullptr;
    double Amount = 0;
};
