// The popups after the last find show the reward, what was unlocked, and what to play next. This is one row of their
// list of modes.
#pragma once

#include "base/tasks/task.h"
#include "game/level/flow/after_map.h"
#include "game/level/flow/map_popup.h"

struct ModeRow {
    std::string Icon, Name, Text;
    std::string Fill, Ink;  // the mode's colour, and that of letters on it
};

// The base of both popups: the map's name, its medals, a list of modes and the home button.
class CompletedMapPopup : public MapPopup {
public:
    void Describe(Names& names) override;
    bool CanGoBack() const override { return true; }
    void GoBack() override { GoHome(); }

protected:
    void GoHome();
    void OnOpened() override;
    virtual void Setup(const MapData& completed);
    void OnShown() override;
    virtual void ShowWaysOn(const MapData& completed) = 0;
    void ShowModes(std::vector<const MapData*> maps);

private:
    void Name(const MapData& completed);
    void PlayMode(const Act& act);

    std::vector<const MapData*> maps;  // one for each row
    Value<std::string> Title;
    List<ModeRow> Modes;
};

// Shown on the first completion, or when new content was unlocked.
class MapCompleteUnlockPopupView : public CompletedMapPopup {
public:
    void Describe(Names& names) override;
    void GoBack() override { *HasNext ? PlayNext() : GoHome(); }

protected:
    void OnShown() override;
    void ShowWaysOn(const MapData& completed) override;

private:
    void PlayNext();

    AfterMap after;
    Value<bool> HasNext, IsLast;
};

// Shown for a map that was completed before.
class MapCompletePopupView : public CompletedMapPopup {
public:
    void Describe(Names& names) override;

protected:
    void ShowWaysOn(const MapData& completed) override;

private:
    void PlayAgain(const Act& act) { WatchAndPlayAgain(WhileLinked, act.Widget).Forget(); }
    Task<> WatchAndPlayAgain(Scope& scope, Widget button);
};
