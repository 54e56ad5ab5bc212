/*
 * Drives the popup queue through a test screen with four small popup templates, of which Free is
 * not in the configured queue. Short scripts open and close popups by name, and after each step
 * the popups that have a view are compared with the expected names. This shows who opened, who
 * waits and who was let out.
 */
#include "ui/queue/popup_queue.h"

#include "base/text/text.h"
#include "ui/test_screen.h"

namespace {

struct PopupQueue : TestScreen {
    PopupQueue() : TestScreen("popup A\npopup B\npopup C\npopup Free\n") { game->Add<PopupQueueFeature>(); }

    // "+A +B" opens two in one frame, "-A" closes one.
    void Do(std::string_view steps) {
        for (const std::string_view step : Split(steps, ' ')) {
            const std::string name(step.substr(1));
            // The map keeps one entity for each name, so opening a name again replaces the handle
            // that a later "-" step would close.
            if (step[0] == '+') popups[name] = CreateGamePopup(name);
            if (step[0] == '-') popups[name].Set<Destroyed>(true);
        }
        Wait(0.1);
    }
    std::string Open() {
        std::string names;
        // Only popups with a view count as open, so queued ones do not appear. The names follow
        // the order of the group, not the priority, as in "CA".
        for (const GameEntity entity : contexts.Game.Group(All<ViewRecord>())) names += entity.Get<Asset>().Value;
        return names;
    }

    std::map<std::string, GameEntity> popups;
    // This must be declared before configHere, which is initialized from it.
    PopupQueueConfig config{.Enabled = true, .Queue = {{"A"}, {"B"}, {"C"}}};
    Provide<const PopupQueueConfig> configHere{config};
};

TEST_F(PopupQueue, TheMostUrgentOnesGoFirst) {
    struct Step {
        std::string_view Does, Open;
    };
    struct Case {
        const char* Name;
        bool WaitsForAny;
        std::vector<Step> Steps;
    };
    // In the third case A has place 0 and C has 2, so A would normally open at once, but the
    // forced rule makes it wait for C's view. In the last case B gives up while queued; the loss
    // of its priority lets C out although A is still open.
    const Case cases[] = {
        {"one after the other", false, {{"+A", "A"}, {"+B +C", "A"}, {"-A", "B"}, {"-B", "C"}}},
        {"an urgent one does not wait", false, {{"+C", "C"}, {"+A", "CA"}}},
        {"unless it must wait for any", true, {{"+C", "C"}, {"+A", "C"}, {"-C", "A"}}},
        {"who is not listed never waits", true, {{"+A", "A"}, {"+Free", "AFree"}}},
        {"one that gives up lets others out", false, {{"+A", "A"}, {"+B +C", "A"}, {"-B", "AC"}}},
    };
    for (const Case& c : cases) {
        config.ForceEnqueueWhenAnotherPopupIsOpen = c.WaitsForAny;
        for (const Step& step : c.Steps) {
            Do(step.Does);
            EXPECT_EQ(Open(), step.Open) << c.Name << " " << step.Does;
        }
        // All cases share one screen, so leftover popups must go before the next case or they
        // would hold back its popups.
        for (const auto& [name, popup] : popups) {
            if (popup) popup.Set<Destroyed>(true);
        }
        popups.clear();
        Wait(0.5);
    }
}

TEST_F(PopupQueue, OneThatWaitsIsNoPopupYet) {
    config.Queue = {{"A"}, {"B"}, {"B"}};
    Do("+A");
    // These are created directly because Do keeps only one popup for each name. Both get place 2,
    // the later of the two B entries, and neither makes the other wait.
    const GameEntity first = CreateGamePopup("B"), second = CreateGamePopup("B");
    Do("-A");
    EXPECT_EQ(Open(), "BB");  // popups of the same priority open together
    EXPECT_EQ(first.Get<PopupPriority>().Value, 2);
    EXPECT_TRUE(second.Has<TopModal>());
}

}  // namespace
