// A locked world is offered for money, then it is open. The entity of each popup carries the world.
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
