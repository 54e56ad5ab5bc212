// Tells that an area has opened, and leads there. Its entity carries the area's id.
#pragma once

#include "ui/modals/modal_view.h"

class UnlockNextAreaPopupView : public ModalView {
public:
    void Describe(Names& names) override;

private:
    void OnLinked() override;
    void GoThere();
    void Stay();
    GameEntity Area() const;

    Value<std::string> Picture;
    Value<bool> CanStay;
};
