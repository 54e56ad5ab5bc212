#include "ui/modals/modal_stage_view.h"

#include "engine/canvas/interface.h"
#include "ui/views/create_view.h"

void UseModalViews(Interface& interface) {
    interface.SetPlainClass<ModalStageView>();
    interface.OnOpen = [](std::string_view name) {
        OpenModal(name);
        return true;
    };
}

GameEntity OpenModal(std::string_view asset) {
    const std::string name(asset);
    return The<Interface>().IsPopup(asset) ? CreateGamePopup(name) : CreateGameScreen(name);
}

void ModalStageView::Connect() {
    const GameEntity entity = LinkedEntity();
    wasShown = false;
    if (ViewOf<ModalStageView>(entity) != this || !entity.Has<Modal>()) return;
    if (entity.Get<ModalCategoryRecord>().Value == ModalCategory::CollectionPage) return Come({}, false);

    // Stays hidden until it is the top modal of its stack.
    TakePose(Pose::Away, {}, false);
    SetShown(false);
    Listeners.On<SelfAdded<TopModal>>(entity, [this] { TopChanged(true); });
    Listeners.On<SelfRemoved<TopModal>>(entity, [this] { TopChanged(false); });
}

// The top may have changed several times in this frame. Only the state that was set last counts.
void ModalStageView::TopChanged(bool isTop) {
    const ModalState state = LinkedEntity().Get<ModalStateRecord>().Value;
    if (isTop && state == ModalState::Resume && wasShown) {
        Resume();
    } else if (isTop) {
        Show();  // also a modal that was covered from the start, and is seen for the first time
    } else if (state == ModalState::Suspend) {
        Suspend();
    } else if (!LinkedEntity().Has<Destroyed>()) {
        Hide();
    }
}

void ModalStageView::Leave(std::function<void()> gone) { Hide(std::move(gone)); }

void ModalStageView::Show(std::function<void()> done) {
    wasShown = true;
    const bool isScreen = LinkedEntity().Get<ModalCategoryRecord>().Value == ModalCategory::Screen;
    backEntry.reset();
    // The key must not reach what lies below a popup, even if that cannot be closed yet: some closing buttons come
    // late.
    if (!isScreen || CanGoBack()) {
        backEntry.emplace(*this, [this] {
            if (CanGoBack()) GoBack();
        });
        if (isScreen) swipe.emplace(*this);
    }
    Come(std::move(done), IsAnimated);
}

void ModalStageView::Resume(std::function<void()> done) { Come(std::move(done), true); }

void ModalStageView::Hide(std::function<void()> done) {
    backEntry.reset();
    swipe.reset();
    Go(Pose::Away, std::move(done), IsAnimated && CurrentPose() == Pose::Shown);
}

void ModalStageView::Suspend(std::function<void()> done) { Go(Pose::Covered, std::move(done), true); }

void ModalStageView::OnRebuilt() {
    UiView::OnRebuilt();
    if (swipe) swipe.emplace(*this);
}

void ModalStageView::Come(std::function<void()> done, bool animated) {
    const auto arrive = [this, done = std::move(done)] {
        hasArrived = true;
        OnShown();
        if (done) done();
    };
    TakePose(Pose::Shown, arrive, animated);
}

void ModalStageView::Go(Pose pose, std::function<void()> done, bool animated) {
    if (std::exchange(hasArrived, false)) OnLeaving();
    TakePose(pose, std::move(done), animated);
}
