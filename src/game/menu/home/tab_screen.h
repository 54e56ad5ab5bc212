// A page of the home screen. One-time setup belongs in OnLinked.
#pragma once

#include "game/model/menus/page_rules.h"
#include "ui/views/ui_view.h"

struct HomeTarget;

class TabScreen : public UiView {
public:
    // Called each time the page comes to the front, unless it is locked. The target says what to show, if anything in
    // particular.
    virtual void OnForeground(const HomeTarget&) {}

    // For "tap card" in scripts: a card that is not a map's.
    virtual Widget CardOf(std::string_view /*id*/) const { return {}; }
};

// Stands in for a page or section that is still closed, and says how to open it.
class PageLockView : public UiView {
public:
    void Describe(Names& names) override;
    void Setup(const std::string& titleKey, const std::optional<PageLock>& lock);  // without a lock it hides

private:
    Value<bool> IsLocked{false};
    Value<std::string> Title, Instruction, Progress;
    Value<float> Share;
};
