// The popups that offer a locked world for money and confirm the purchase. Their entities carry the world.
#pragma once

#include "ui/modals/modal_view.h"

class IapUnlockMapPopup : public ModalView {
public:
    void Describe(Names& names) override { names("World", World); }

private:
    void OnLinked() override;

    Value<std::string> World;
};

class IapUnlockMapSuccessPopup : public ModalView {
    void OnLinked() override;
    void OnShown() override;
};
