// The view of a screen or popup. Its kind in the theme decides the animation: popups spring up, screens slide. It is
// closed by a widget with "-> Close", or by the back key:
//
//   class OfflinePopup : public ModalStageView {
//       void Describe(Names& names) override { names("Retry", &OfflinePopup::Retry); }
//       void Retry();
//   };
#pragma once

#include <functional>
#include <optional>

#include "ui/modals/back_area_view.h"
#include "ui/modals/go_back.h"
#include "ui/views/ui_view.h"

class Interface;

// Makes ModalStageView the class of templates that have none, and lets "-> Open Name" open them.
void UseModalViews(Interface& interface);

// Opens the template as a game screen or a game popup, depending on its kind.
GameEntity OpenModal(std::string_view asset);

class ModalStageView : public UiView {
public:
    // Show: it became the top modal. Hide: it closes. Suspend: another modal covers it. Resume: that modal has closed.
    virtual void Show(std::function<void()> done = {});
    virtual void Hide(std::function<void()> done = {});
    virtual void Suspend(std::function<void()> done = {});
    virtual void Resume(std::function<void()> done = {});

    // Whether the back key does something. If not, a popup still consumes the key.
    virtual bool CanGoBack() const { return bool(FindFor("Close")); }
    virtual void GoBack() { Close(); }  // by the back key

    void OnRebuilt() override;

protected:
    // OnShown is called when the show or resume animation ends and the buttons start to work. OnLeaving is called when
    // the view starts to hide or is covered.
    virtual void OnShown() {}
    virtual void OnLeaving() {}

    bool IsAnimated = true;  // false shows and hides it instantly

private:
    void Connect() override;
    void Leave(std::function<void()> gone) override;
    void TopChanged(bool isTop);
    void Come(std::function<void()> done, bool animated);
    void Go(Pose pose, std::function<void()> done, bool animated);

    std::optional<GoBackEntry> backEntry;
    std::optional<BackAreaView> swipe;
    bool wasShown = false;    // since it was linked to its entity
    bool hasArrived = false;  // fully shown, and not yet leaving
};
