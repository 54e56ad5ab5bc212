// There is a newer version of the app.
#pragma once

#include <string_view>

#include "ui/modals/modal_view.h"

class UpdatePopup : public ModalView {
public:
    void Describe(Names& names) override { names("GameName", GameName)("Update", &UpdatePopup::Update); }
    void OnLinked() override;

private:
    void Update();  // it stays open: the player may come back without the new version

    Value<std::string> GameName;
};

// Whoever has a version that does not do any more cannot put it off.
class ForceUpdatePopup : public UpdatePopup {
public:
    void Describe(Names& names) override;
    void OnLinked() override;

private:
    Value<bool> CanSkip;
};

// Of two like "1.4.0"; of two that begin alike the shorter one is older. Fails with others.
bool IsOlderVersion(std::string_view version, std::string_view than);
