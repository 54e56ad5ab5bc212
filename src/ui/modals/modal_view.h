// A screen or a popup. How it comes and goes is a matter of its kind in the theme: popups spring up, screens slide. It
// closes by a widget that says "-> Close", or by the back key:
//
//     class OfflinePopup : public ModalView {
//         void Describe(Names& names) override { names("Retry", &OfflinePopup::Retry); }
//         void Retry();
//     };
//
// A template without a class of its own is one of these, too.
#pragma once

#include <functional>
#include <optional>

#include "ui/modals/go_back.h"
#include "ui/modals/swipe_back.h"
#include "ui/views/ui_view.h"

class Interface;

// Templates without a class are ModalViews, and "-> Open Name" opens them.
void UseModalViews(Interface& interface);

// As a screen or a popup of the game, whichever its template is.
GameEntity OpenModal(std::string_view asset);

class ModalView : public UiView {
public:
    // It is the top one now; it goes; another one covers it; that one has gone.
    virtual void Show(std::function<void()> done = {});
    virtual void Hide(std::function<void()> done = {});
    virtual void Suspend(std::function<void()> done = {});
    virtual void Resume(std::function<void()> done = {});

    // Whether the back key closes it. A popup that it does not close keeps the key from what lies below.
    virtual bool CanGoBack() const { return bool(FindFor("Close")); }

    void OnRenewed() override;

protected:
    // It has arrived, also after it was covered: from now on its buttons work. And until it begins to go.
    virtual void OnShown() {}
    virtual void OnLeaving() {}

    bool IsAnimated = true;  // else it comes and goes at once

private:
    void Connect() override;
    void Leave(std::function<void()> gone) override;
    void TopChanged(bool isTop);
    void Come(std::function<void()> done, bool animated);
    void Go(Pose pose, std::function<void()> done, bool animated);

    std::optional<GoBackEntry> backEntry;
    std::optional<SwipeBack> swipe;
    bool wasShown = false;    // since it is linked
    bool hasArrived = false;  // and not begun to go
};
