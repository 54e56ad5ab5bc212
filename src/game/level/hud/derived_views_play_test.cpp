// A mode's own bar and card, written without touching their base classes.
#include <gtest/gtest.h>

#include <fstream>

#include "base/core/log.h"
#include "game/level/hud/bottom_bar.h"
#include "game/level/hud/item_card.h"
#include "game/level/hud/items_list.h"
#include "game/level/hud/trovara_game_ui_view.h"
#include "game/map/camera/camera_records.h"
#include "game/map/map_queries.h"
#include "game/map/map_records.h"
#include "game/model/modes/game_mode_data.h"
#include "game/model/progression/progression_service.h"
#include "game/model/progression/world_progress.h"
#include "game/model/worlds/map_user_data.h"
#include "game/model/worlds/world_data.h"
#include "testing/test_game.h"
#include "ui/views/create_view.h"

namespace {

// The names in braces are those that the views register in Describe. The height of 400 is read
// back below as BottomPanelHeight.
constexpr const char* OwnTemplates = R"(
column ScoreBar height=400
  label Score {Score}
  ItemsListView

card AnyItemCard size=168,176 look={Look} press -> Select
  picture Image {Picture} size=102
  label Counter "{Found}/{Total}"
)";

class ScoreBar : public BaseBottomBarView {
public:
    // The base registers its names first, and the score joins them, so that the label in the
    // template can show it.
    void Describe(Names& names) override {
        BaseBottomBarView::Describe(names);
        names("Score", Score);
    }
    void SetupItemsList() override { Part<ItemsListView>()->Setup(); }
    // Ten points for each find, so the single find of the test gives 10.
    void UpdateProgress() override { Score = 10 * FoundCount(); }

private:
    Value<int> Score;
};

// Counts the first three finds, whatever they are.
class AnyItemCard : public CollectableGroupProgressView {
public:
    int TotalItemsInGroup() const override { return 3; }
    int CollectedItemsInGroup() const override { return FoundCount(); }
    bool CheckId(std::string_view) const override { return true; }

private:
    // The test reads this picture back from the card's GroupImage.
    void SetupItemLayout() override { Picture = "star"; }
};

// Works on a copy of the content, so that the extra template does not end up in the original
// folder. The copy is made before Content is pointed at it, as it is read from the old path. The
// stream is a temporary and closes with its statement, so the file is complete before the game
// starts.
Folders WithOwnTemplates(const std::filesystem::path& folder) {
    Folders folders = TestGame::FoldersFor(folder / "data");
    std::filesystem::copy(folders.Content, folder / "content", std::filesystem::copy_options::recursive);
    folders.Content = folder / "content";
    std::ofstream(folders.Content / "interface/own.ui") << OwnTemplates;
    return folders;
}

TEST(DerivedViews, AModeHasItsOwnBarAndCards) {
    // The mode and the errors are declared before the game and so outlive it: the load request
    // holds a pointer to the one, and the log watch writes to the other.
    GameModeData mode;
    std::vector<std::string> errors;
    // Listens from before the game is made, so errors while it starts count as well.
    const LogWatch watch([&](const LogLine& line) {
        if (line.Level >= LogLevel::Error) errors.emplace_back(line.Text);
    });
    const TemporaryFolder folder;
    TestGame game(WithOwnTemplates(folder.Path));
    The<Interface>().AddClass<ScoreBar>();
    The<Interface>().AddClass<AnyItemCard>();
    // Counts frames at 60 to the second, so wait(4) runs 240 of them.
    const auto wait = [&](int seconds) {
        for (int frame = 0; frame < 60 * seconds; ++frame) game.Runs.Frame();
    };
    ASSERT_TRUE(game.RunUntilPlaying());
    saved::TutorialDone["Intro"].Set(true);

    GameContext& state = Game();
    const MapData& map = *ClassicMap(*FindWorld("park"));
    // A copy is changed, which leaves the map's own mode as it was for the second load below.
    mode = *map.GameMode;
    mode.UseCustomBottomBar = true;
    mode.CustomBottomBarTemplate = {"ScoreBar"};
    mode.CustomCollectableGroupProgressViewTemplate = {"AnyItemCard"};
    state.Create(LoadMapRequest{.MapData = &map, .Options = {.GameModeOverride = &mode}});
    wait(4);
    const auto* bar = dynamic_cast<ScoreBar*>(MainHud()->BottomBarView());
    ASSERT_TRUE(bar);
    EXPECT_EQ(state.Get<BottomPanelHeight>().Value, 400);

    // Marks one thing as tapped, which is the only find of this test. The score of 10 and the
    // counter's 1 both come from it.
    ItemsToFindOnUnlockedAreas().front().Set<CollectableClicked>(true);
    wait(2);
    EXPECT_EQ(bar->Find("Score").Text(), "10");
    CollectableGroupProgressView& last = *bar->Part<ItemsListView>()->Cards().back();
    EXPECT_EQ(last.Find("Counter").Text(), "1/3");
    EXPECT_EQ(last.GroupImage().Picture(), "star");
    // The move takes a tenth of a second, well within the 60 frames that follow.
    last.MoveToTargetIndex(1, 0.1);
    wait(1);
    EXPECT_EQ(last.Root().Index(), 1);

    // The next classic map has the default bar again, and a place for other features' buttons.
    state.Create(LoadMapRequest{.MapData = &map});
    wait(4);
    ASSERT_TRUE(dynamic_cast<BottomBarView*>(MainHud()->BottomBarView()));
    // The height of the own bar must not linger once the default one is back.
    EXPECT_LT(state.Get<BottomPanelHeight>().Value, 400);
    EXPECT_EQ(MainHud()->BottomBarView()->Part<ItemsListView>()->Cards().size(), ItemGroups(true).size());
    EXPECT_TRUE(MainHud()->TopUiAreaView()->RightSideGroup);
    EXPECT_EQ(errors, std::vector<std::string>{});

    // An unknown id is asked for on purpose. The whole list is compared, so exactly this one error
    // may have been logged since the start.
    CreateView("ItemCard", ItemId{"unicorn"});
    wait(1);
    EXPECT_EQ(errors, std::vector<std::string>{"Missing ItemsData: unicorn"});
}

}  // namespace
