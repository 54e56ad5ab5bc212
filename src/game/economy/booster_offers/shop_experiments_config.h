// The switches of the shop. Its offers are in ShopConfig. A section of content/config/Trovara.json.
#pragma once

struct ShopExperimentsConfig {
    bool ShopOffer = false;
    int BoosterShopVersion = 0;
};

template <class F>
void Fields(F& f, ShopExperimentsConfig& c) {
    f("ShopOffer", c.ShopOffer).Under("Experiments").Remote();
    f("BoosterShopVersion", c.BoosterShopVersion).Remote();
}
