// The four things that a pass sells. They are consumable, and differ only in their grant.
#pragma once

#include "ecs/entity.h"
#include "game/model/products/product_data.h"

class Registry;

struct BattlePassProduct : CustomGrantProductData {
    // A payment that arrives when its pass cannot use it is kept until the next one starts.
    void Grant() const final;
    bool IsProductGranted() const final { return false; }

    virtual bool IsOfUseTo(BattlePassEntity activePass) const = 0;
    virtual void GrantTo(BattlePassEntity pass) const = 0;
};

struct BattlePassGetAllRewardsIapProduct : BattlePassProduct {
    bool IsOfUseTo(BattlePassEntity activePass) const override;
    void GrantTo(BattlePassEntity pass) const override;
};
struct BattlePassTokensBoosterIapProduct : BattlePassProduct {
    bool IsOfUseTo(BattlePassEntity activePass) const override;
    void GrantTo(BattlePassEntity pass) const override;
};
struct BattlePassGoldenTicketIap : BattlePassProduct {
    bool IsOfUseTo(BattlePassEntity activePass) const override;
    void GrantTo(BattlePassEntity pass) const override;
};
struct BattlePassExtraDurationIap : BattlePassProduct {
    bool IsOfUseTo(BattlePassEntity activePass) const override;
    void GrantTo(BattlePassEntity pass) const override;
};

void GrantKeptPurchases(BattlePassEntity startedPass);

void RegisterBattlePassProducts(Registry& registry);
