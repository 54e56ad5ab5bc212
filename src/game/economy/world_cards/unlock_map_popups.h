// The popups that offer a locked world for money and confirm the purchase. Their entities carry the world.
#pragma once

#include "ui/modals/modal_stage_view.h"

class IapUnlockMapPopup : public ModalStageView {
public:
    void Describe(Names& names) override { names("World", World); }

private:
    void OnLinked() override;

    Value<std::string> World;
};

class IapUnlockMapSuccessPopup : public ModalStageView {
    void OnLinked() override;
    void OnShown() override;
};
