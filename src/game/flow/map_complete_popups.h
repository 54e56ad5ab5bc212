// What the player sees after the last find: the reward, what has opened, and the ways on.
#pragma once

#include "base/task.h"
#include "game/flow/after_map.h"
#include "game/flow/map_popup.h"

struct ModeRow {
    std::string Icon, Name, Text;
};

// The first time, or when something new has opened.
class MapCompleteUnlockPopupView : public MapPopup {
public:
    void Describe(Names& names) override;

private:
    void OnLinked() override;
    void OnShown() override;
    void PlayNext();
    void PlayHunt();
    void GoHome();

    AfterMap after;
    Value<std::string> Title, Mode;
    Value<bool> HasNext, IsLast, HasHunt;
    List<ModeRow> Modes;
};

// A map that was completed before.
class MapCompletePopupView : public MapPopup {
public:
    void Describe(Names& names) override;

private:
    void OnLinked() override;
    void OnShown() override;
    void PlayAgain(const Act& act) { WatchAndPlayAgain(WhileLinked, act.By).Forget(); }
    Task<> WatchAndPlayAgain(Scope& scope, Widget button);
    void PlayMode(const Act& act);
    void GoHome();

    std::vector<const MapData*> maps;  // one for each row
    Value<std::string> Title, Mode;
    List<ModeRow> Modes;
};
