// What the player sees after the last find: what was opened, and the ways on.
#pragma once

#include "ui/modals/modal_view.h"

class Interface;
struct WorldData;

class MapCompletePopup : public ModalView {
public:
    void Describe(Names& names) override { names("GoHome", &MapCompletePopup::GoHome); }

protected:
    void GoHome();
};

class MapCompleteUnlockPopup : public MapCompletePopup {
public:
    void Describe(Names& names) override;

private:
    void OnLinked() override;
    void PlayNext();

    const WorldData* next = nullptr;
    Value<bool> HasNext;
    Value<std::string> NextName, NextPicture;
};

void AddMapCompletePopups(Interface& interface);
