// Whether maps can be unlocked for money. A section of content/config/Trovara.json.
#pragma once

struct MapPurchasesConfig {
    bool UnlockMapsWithIapEnabled = false;
};

template <class F>
void Fields(F& f, MapPurchasesConfig& c) {
    f("UnlockMapsWithIapEnabled", c.UnlockMapsWithIapEnabled).Under("Experiments").Remote();
}
