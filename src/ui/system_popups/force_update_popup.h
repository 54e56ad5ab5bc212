// There is a newer version of the app. Players whose version still does may play on.
#pragma once

#include "ui/modals/modal_view.h"

class ForceUpdatePopup : public ModalView {
public:
    void Describe(Names& names) override;
    void OnLinked() override;

private:
    void Update();

    Value<std::string> GameName;
    Value<bool> CanSkip;
};

// Of two like "1.4.0"; one with more parts is the newer of two that are equal until then. Fails with others.
bool IsOlderVersion(std::string_view version, std::string_view than);
