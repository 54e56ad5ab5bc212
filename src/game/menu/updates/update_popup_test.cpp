#include "game/menu/updates/update_popup.h"

#include "app/config/test_config.h"
#include "ecs/contexts.h"
#include "game/map/item_records.h"
#include "game/menu/updates/updates_config.h"
#include "game/model/progression/test_worlds.h"
#include "ui/views/view_records.h"

namespace {

class UpdatePopupTest : public TestWorlds {
protected:
    TestConfig<UpdatesConfig> updatesConfig;
};

// The frame with finds in which it opens; 0: in none.
int OpensAt() {
    Contexts contexts;
    ShowForceUpdatePopupSystem system;
    system.Initialise();
    int opened = 0;
    for (int frame = 1; frame <= 12; ++frame) {
        contexts.Game.Create(Collected{});
        contexts.Game.Create(Collected{});
        system.Execute();
        if (opened == 0 && !contexts.Game.Group(All<Asset>()).IsEmpty()) opened = frame;
    }
    EXPECT_LE(contexts.Game.Group(All<Asset>()).Entities().size(), 1u);
    return opened;
}

TEST_F(UpdatePopupTest, AppearsAsOftenAsConfigured) {
    struct Case {
        int AfterFinds, Sessions;
        std::vector<int> OpensAt;  // in each start of the game
    };
    const Case cases[] = {
        {5, 3, {5, 0, 0, 5, 0, 0, 5}}, {5, 0, {5, 0, 0, 0}}, {5, -1, {5, 5, 5}}, {-1, -1, {0, 0}}, {1, 1, {1, 1}},
    };
    for (const Case& c : cases) {
        data->Delete("Game.Trovara.ForceUpdate.Sessions");
        updatesConfig.ForceUpdatePopupShowAfterItemsCollected = c.AfterFinds;
        updatesConfig.ForceUpdatePopupSessionsToReappear = c.Sessions;
        std::vector<int> opened;
        for (std::size_t start = 0; start < c.OpensAt.size(); ++start) opened.push_back(OpensAt());
        EXPECT_EQ(opened, c.OpensAt) << c.Sessions;
    }
}

}  // namespace
