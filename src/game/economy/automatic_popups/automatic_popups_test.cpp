/*
 * Plays one short map for each row of a table and compares the names of the popups that opened, in
 * order. A find is a new Collected entity: the feature reacts to it in Execute, and Wait then lets
 * the delay pass. Each case has its own contexts, so its popups and finds do not reach the next.
 */
#include "game/economy/automatic_popups/automatic_popups.h"

#include "app/hub/app_paused_service.h"
#include "game/map/item_records.h"
#include "game/map/loading/custom_level_provider.h"
#include "game/map/map_records.h"
#include "game/model/progression/test_worlds.h"
#include "ui/modals/modal_service.h"
#include "ui/queue/popup_queue.h"

namespace {

class AutomaticPopups : public TestWorlds {
protected:
    void Wait() {
        // Time passes in steps, with the tasks run after each, so that a task can begin to wait in
        // one turn and go on in a later one.
        for (int turn = 0; turn < 10; ++turn) {
            clock.Advance(Clock::LargestDelta);
            tasks.RunTurn();
        }
    }

    TestConfig<PopupQueueConfig> config;
    Provided<Tasks> tasks{clock};
    Provided<AppPausedService> paused;
    Provided<ModalService> modals;
};

TEST_F(AutomaticPopups, OpenOnAMapInTheOrderOfTheQueueIfTheyStillMay) {
    config.Queue = {{"Owed"}, {"Result"}, {"News"}};
    struct Case {
        const char* Name;
        bool HasTimer;
        int Finds;
        bool StaysDue;
        std::string Opened;
    };
    const Case cases[] = {
        {"a map begins", false, 0, true, "Owed "},
        {"a find", false, 1, true, "Owed Result "},
        {"the next find", false, 2, true, "Owed Result News "},
        {"a find against the clock", true, 1, true, "Result "},
        {"due for a moment only", false, 1, false, ""},
    };
    for (const Case& c : cases) {
        Contexts start;
        const Provided<CustomLevelProvider> provider;
        modes[0].HasTimer = c.HasTimer;
        AutomaticPopupsFeature feature;
        std::string opened;
        bool isDue = true;
        const auto add = [&](const std::string& name, PopupKind kind, bool atMapStart) {
            // Opening adds the name to the text, and a popup whose name is in the text is no
            // longer due. This plays the part of the saved record that it was shown.
            AddMapPopup({name, kind, [&, name] { return isDue && opened.find(name) == std::string::npos; },
                         [&opened, name] { opened += name + " "; }, atMapStart});
        };
        // Added in the reverse order of the queue, so the expected order can only come from the
        // queue.
        add("News", PopupKind::News, false);
        add("Result", PopupKind::Result, false);
        add("Owed", PopupKind::News, true);

        start.Game.Replace(MapDataRecord{&classic[0]});
        start.Game.Set<MapPopulated>(true);
        // A case without finds still runs one round, which stands for the start of the map.
        for (int find = 0; find < std::max(c.Finds, 1); ++find) {
            if (c.Finds > 0) start.Game.Create(Collected{});
            feature.Execute();
            // Changed after the find was seen but before the delay has passed, so the last case
            // checks that IsDue is asked again.
            isDue = c.StaysDue;
            Wait();
        }
        EXPECT_EQ(opened, c.Opened) << c.Name;
    }
}

}  // namespace
