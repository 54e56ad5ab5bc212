// Shows a product that has just been granted. Closing it sends the boosters flying to their places.
#pragma once

#include "game/economy/widgets/reward_rows.h"
#include "ui/modals/modal_stage_view.h"

class StorePurchaseSuccessPopupView : public ModalStageView {
public:
    void Describe(Names& names) override;
    void Close() override;
    bool CanGoBack() const override { return true; }

private:
    void OnLinked() override;

    Value<std::string> Name, Icon;
    Value<bool> CanContinue{false};
    List<RewardRow> Rewards;
};
