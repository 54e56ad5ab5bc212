// Offers a newer version of the app.
#pragma once

#include <string_view>

#include "ui/modals/modal_stage_view.h"

class TrovaraForceUpdatePopupView : public ModalStageView {
public:
    void Describe(Names& names) override {
        names("GameName", GameName)("Update", &TrovaraForceUpdatePopupView::Update);
    }
    void OnLinked() override;

private:
    void Update();  // it stays open: the player may come back without the new version

    Value<std::string> GameName;
};

// The update popup that cannot be skipped if the app is older than the minimum version.
class ForceUpdatePopupView : public TrovaraForceUpdatePopupView {
public:
    void Describe(Names& names) override;
    void OnLinked() override;

private:
    Value<bool> CanSkip;
};

// Compares versions such as "1.4.0"; a prefix of a version is older than it. Fails for any other format.
bool IsOlderVersion(std::string_view version, std::string_view than);
