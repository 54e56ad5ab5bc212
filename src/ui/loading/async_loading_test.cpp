/*
 * Tests the overlay against the back key, a second wait begun in the same frame, a late destructor
 * and the cancel button. Start sets the records directly; one test uses LoadingOverlay.
 */
#include "ui/test_screen.h"

namespace {

struct Loading : TestScreen {
    Loading() : TestScreen("popup A\n  button \"Out\" -> Close\n") {}
    void Start(bool cancelable) {
        contexts.App.Set<AsyncLoading>(true);
        contexts.App.Holder<AsyncLoading>().Set<Cancelable>(cancelable);
    }
};

TEST_F(Loading, CoversEverythingUntilItIsOver) {
    OpenModal("A");
    Start(false);
    Wait(0.5);
    EXPECT_EQ(Seen(), "AsyncLoading A");
    PressBack();
    contexts.App.Set<AsyncLoading>(false);
    Frame();
    EXPECT_EQ(Seen(), "A");  // the overlay kept the back key from the popup
    PressBack();
    EXPECT_EQ(Seen(), "");
}

TEST_F(Loading, OneReasonToWaitMayFollowAnother) {
    Start(false);
    Frame();
    // No frame passes between this end and the new start, so the view must not take the first
    // removal for its own.
    contexts.App.Set<AsyncLoading>(false);
    Start(false);
    for (int i = 0; i < 3; ++i) {
        Frame();
        EXPECT_EQ(Seen(), "AsyncLoading") << i;
    }
    contexts.App.Set<AsyncLoading>(false);
    Frame();
    EXPECT_EQ(Seen(), "");
}

TEST_F(Loading, WhatThePlayerHasCancelledDoesNotEndTheNextWait) {
    std::optional<LoadingOverlay> cancelled(std::in_place), next;
    // This does what the Cancel button does. It leaves cancelled holding an ended request, whose
    // reset below must not touch next.
    contexts.App.Set<AsyncLoading>(false);
    next.emplace();
    cancelled.reset();
    Frame();
    EXPECT_EQ(Seen(), "AsyncLoading");
    next.reset();
    Frame();
    EXPECT_EQ(Seen(), "");
}

TEST_F(Loading, OffersAWayOutAfterAWhile) {
    const auto canCancel = [] { return bool(The<Interface>().FindToTap("AsyncLoading/Cancel")); };
    Start(true);
    Wait(6.9);
    EXPECT_FALSE(canCancel());
    contexts.App.Set<AsyncLoading>(false);
    Frame();
    Start(true);  // the pooled view is reused, and its wait begins anew
    // Counted from the first link this would be 13.8 seconds, so a timer left over would show the
    // button.
    Wait(6.9);
    EXPECT_FALSE(canCancel());
    // That makes 7.8 seconds, so the button is 0.8 into its fade of 1 second and can already be
    // tapped.
    Wait(0.9);  // the button appears after 7 seconds and fades in
    Tap("AsyncLoading/Cancel");
    EXPECT_EQ(Seen(), "");
    EXPECT_FALSE(contexts.App.Has<AsyncLoading>());
}

}  // namespace
