// Tunable values: Config<ShopConfig>().DiscountPercent. What a configuration holds is a plain record; what is authored
// lies in content/config, and the publisher may change single fields from afar. The record stays where it is for the
// whole run, so a reference to it always shows the current values.
#pragma once

#include "base/core/the.h"

template <class T>
const T& Config() {
    return The<const T>();  // tests provide a record of their own
}
