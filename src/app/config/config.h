// Returns a configuration: Config<ShopConfig>().DiscountPercent. A configuration is a plain record read from
// content/config, and remote values may override single fields. Its address never changes, so a reference to it always
// shows the current values.
#pragma once

#include "base/core/the.h"

template <class T>
const T& Config() {
    return The<const T>();  // tests provide a record of their own
}
