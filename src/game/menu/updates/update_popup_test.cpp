/*
 * Plays several starts of the game under one configuration and notes the frame in which the popup
 * opens. Each start gets new contexts and systems, while the stored session number lives on, so
 * the starts of a case build on each other and their order matters.
 */
#include "game/menu/updates/update_popup.h"

#include "app/config/test_config.h"
#include "app/hub/app_paused_service.h"
#include "game/economy/automatic_popups/automatic_popups.h"
#include "game/map/item_records.h"
#include "game/map/loading/custom_level_provider.h"
#include "game/map/map_records.h"
#include "game/menu/updates/updates_config.h"
#include "game/model/progression/test_worlds.h"
#include "ui/modals/modal_service.h"
#include "ui/queue/popup_queue.h"
#include "ui/views/view_records.h"

namespace {

class UpdatePopupTest : public TestWorlds {
protected:
    // The frame with finds after which it opens; 0: after none.
    int OpensAt() {
        Contexts start;
        GameContext& game = start.Game;
        const Provided<CustomLevelProvider> provider;
        game.Replace(MapDataRecord{&classic[0]});
        game.Set<MapPopulated>(true);
        Feature systems;
        systems.Add<ShowForceUpdatePopupSystem>();
        systems.Add<AutomaticPopupsFeature>();
        systems.Initialise();

        int opened = 0;
        // The finds of frame 0 are marked as restored and must not count, so a threshold of 5 is
        // reached in frame 5. Running on to frame 12 would also reveal a late opening.
        for (int frame = 0; frame <= 12; ++frame) {
            const bool isRestored = frame == 0;
            // Two finds per frame tell counting frames from counting finds: a count of finds would
            // reach 5 in frame 3 already.
            for (int i = 0; i < 2; ++i) game.Create(Collected{}).Set<Initializing>(isRestored);
            systems.Execute();
            // Whatever waits on the clock gets five of the largest steps to finish before the
            // frame is judged.
            for (int turn = 0; turn < 5; ++turn) {
                clock.Advance(Clock::LargestDelta);
                tasks.RunTurn();
            }
            if (opened == 0 && !game.Group(All<Asset>()).IsEmpty()) opened = frame;
        }
        EXPECT_LE(game.Group(All<Asset>()).Count(), 1u);
        return opened;
    }

    TestConfig<UpdatesConfig> updatesConfig;
    TestConfig<PopupQueueConfig> queue;
    Provided<Tasks> tasks{clock};
    Provided<AppPausedService> paused;
    Provided<ModalService> modals;
};

TEST_F(UpdatePopupTest, AppearsAsOftenAsConfigured) {
    struct Case {
        int AfterFinds, Sessions;
        std::vector<int> OpensAt;  // in each start of the game
    };
    // An interval of 3 opens in sessions 0, 3 and 6, 0 only in the first, and -1 in each. A
    // threshold of 0 or -1 keeps the popup shut whatever the interval.
    const Case cases[] = {
        {5, 3, {5, 0, 0, 5, 0, 0, 5}},
        {5, 0, {5, 0, 0, 0}},
        {5, -1, {5, 5, 5}},
        {-1, -1, {0, 0}},
        {0, -1, {0, 0}},
        {1, 1, {1, 1}},
    };
    for (const Case& c : cases) {
        // Without the stored number the next start is session 0 again, so no case inherits the
        // sessions of the one before.
        data->Delete("Game.Trovara.ForceUpdate.Sessions");
        updatesConfig.ForceUpdatePopupShowAfterItemsCollected = c.AfterFinds;
        updatesConfig.ForceUpdatePopupSessionsToReappear = c.Sessions;
        std::vector<int> opened;
        for (std::size_t start = 0; start < c.OpensAt.size(); ++start) {
            modes[0].HasTimer = start % 2 == 1;  // which makes no difference
            opened.push_back(OpensAt());
        }
        EXPECT_EQ(opened, c.OpensAt) << c.Sessions;
    }
}

}  // namespace
