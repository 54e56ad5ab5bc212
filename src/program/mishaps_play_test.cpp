// Input at awkward moments: while a map loads or unloads, or while a view closes. No case may log an unexpected error.
#include <gtest/gtest.h>

#include <algorithm>
#include <mutex>

#include "base/core/log.h"
#include "engine/input/input.h"
#include "engine/input/pointers.h"
#include "engine/scene/camera.h"
#include "engine/script/script_player.h"
#include "game/map/camera/camera_service.h"
#include "game/map/collect_rule.h"
#include "game/map/item_records.h"
#include "game/map/map_queries.h"
#include "testing/test_game.h"

namespace {

// Plays short scripts that put input into awkward moments, and then tests how far a finger may
// slip and still click. In the first test each case runs in a game and folder of its own while a
// log watch collects errors, and what is left after removing the expected one must be nothing. The
// second test keeps one game for all its targets and drives it frame by frame, pressing, moving
// and releasing at computed screen points. For things on a map it relies on ThingInReach, which
// also moves the camera.
struct Case {
    const char* Name;
    std::string Script;                   // lines are separated by semicolons
    std::string_view ExpectedError = {};  // the start of the one error line, if the case provokes one
};
// The waits put the input into a certain phase of a load, a closing view or a popup. A changed
// length can move it out of that phase, and the case may then pass without testing anything.
const Case Cases[] = {
    {"a finger is lifted from an item as the map unloads",
     "wait 1; go-on; wait 4; tap HomeButton; drag 500 980 500 980 0.333; wait 1; expect map {}"},
    {"an item is found in the frame in which a load is given up",
     R"(wait 2; ask-for-map harbour; cheat Trovara "Collect one"; go-home; wait 1; expect map {})"},
    {"a popup of the old map is due while the next map loads",
     R"(go-on; cheat Trovara "Unlock next area"; wait 1.5; load-map snow; wait 2;
        expect views.open.0 "Trovara GameUi"; go-on)"},
    {"a won map is played again, and its confetti is reused",
     R"(wait 1; go-on; cheat Trovara "Collect all"; wait 6; go-on; load-map park; wait 1;
        cheat Trovara "Collect all"; wait 6)"},
    {"the player leaves during the praise", R"(go-on; cheat Trovara "Collect all"; wait 2.51; tap HomeButton; wait 2)"},
    {"a popup whose setup fails is closed",
     R"(wait 1; go-on; open IapUnlockMapSuccessPopup; wait 1; expect views.open.0 TutorialScreen; tap 540 850)",
     "IapUnlockMapSuccessPopup: "},
    {"another map is asked for in the moment in which the player goes home",
     "wait 1; go-on; wait 1; go-home; ask-for-map harbour; wait-for-journal result=exit"},
    {"home is asked for again while its screen slides away",
     "go-on; key Escape; wait 2; go-on; open-map station-pairs; key Escape; wait 0.1; go-home; wait 1"},
    {"a map is begun after 2038",
     R"(set-clock 2040-01-01T00:00:00; go-on; load-map harbour; tap item any;
        wait-for-journal level_start_ts=2147483647)"},
    {"a cheat finds the pair of which one half is selected, and the magnifying glass goes on to the next",
     R"(go-on; open-map harbour-pairs; go-on; tap item gem-stone; cheat Trovara "Collect one"; wait 0.2;
        expect map.found 2; tap MagnifyingGlassButton; wait 0.2)"},
    {"a cheat asks for the current area while a map loads",
     R"(wait 1; ask-for-map harbour; wait 0.36; cheat Trovara "Unlock next area"; wait 1)"},
    {"the daily gift schedules a reminder without the notification service",
     R"(fail-loader init_notifications; wait-for "Trovara TapToPlayMenu"; go-on;
        cheat Trovara "Complete next classic map"; go-home; wait-for DailyBonusPopup; go-on)",
     "init_notifications: told to fail"},
    {"the store opens without the reachability service",
     "fail-loader reachability; go-on; wait 1; open StorePopup; wait 1", "reachability: told to fail"},
};

TEST(Mishaps, EndWellAndLogNoErrors) {
    for (const Case& c : Cases) {
        SCOPED_TRACE(c.Name);
        std::mutex mutex;
        std::vector<std::string> errors;
        // The watch is set before the game exists and outlives it, so errors from starting and
        // shutting down count too. Lines can arrive from several threads, hence the lock around
        // the shared list.
        const LogWatch watch([&](const LogLine& line) {
            const std::lock_guard lock(mutex);
            if (line.Level >= LogLevel::Error) errors.emplace_back(line.Text);
        });
        std::string script = c.Script + "; quit";
        // Only the semicolons are replaced. "go-on; wait 1; quit" becomes three lines, the later
        // ones with a leading space, and the raw strings that break after a semicolon also yield
        // blank lines.
        std::ranges::replace(script, ';', '\n');
        {
            const TemporaryFolder folder;
            TestGame game(folder.Path);
            ScriptPlayer player(game.Runs, ParseScript(script, c.Name), folder.Path);
            AddAllCommands(player);
            EXPECT_EQ(game.Runs.Run(), 0);
        }
        if (!c.ExpectedError.empty()) {
            // Exactly one line must match: 0 means that the case no longer provokes its error, 2
            // that it is logged twice. Matching lines are removed, so the check below sees only
            // unexpected ones.
            EXPECT_EQ(std::erase_if(errors, [&](const std::string& text) { return text.starts_with(c.ExpectedError); }),
                      1u);
        }
        EXPECT_EQ(errors, std::vector<std::string>());
    }
}

// Brings a thing that the map asks for now, such as the other half of a pair, to a place where a finger reaches it.
GameEntity ThingInReach() {
    const GameContext& game = Game();
    const PairModeSelectedGroup* selected = game.Find<PairModeSelectedGroup>();
    for (const GameEntity item : ItemsToFindOnUnlockedAreas()) {
        const bool isPartner = !selected || item.Get<ItemId>().Value == selected->Value;
        // While one half of a pair is selected, only items with the same id qualify. The selected
        // half has that id too and must be left out, or it would be clicked again instead of its
        // partner.
        if (!isPartner || item.Has<PairModeSelected>() || !CurrentCollectRule().IsAskedFor(item)) continue;
        // The camera has to move before the test, because the screen position depends on it. It
        // stays at the item that is returned. If every candidate is covered by the interface, the
        // result is an empty entity, which the caller checks.
        PlaceCamera(item.Get<Position3>().Value.XY());
        if (!The<Pointers>().IsOverInterface(MapCamera().ToScreen(item.Get<Position3>().Value.XY()))) return item;
    }
    return {};
}

// The hand slips by some pixels between press and release. Up to nine are a click on what was pressed. Beyond that the
// map or the list is dragged, but a switch is slid.
TEST(Mishaps, AHandThatSlipsClicksWhatItPressed) {
    struct Target {
        // Open is played once per target, Prepare before every single press.
        const char *Name, *Open, *Prepare;
        const char* Widget = nullptr;  // null for the things to find
        Vec2 Way = {0, 1};
        const char* Clicked = "0 5 9 ";
    };
    const Target targets[] = {
        {"a thing on a map", "load-map harbour", "go-on"},
        {"one of a pair", "open-map park-pairs", "go-on"},
        {"a thing in the jumble", "open-map jumble", "go-on"},
        {"a button in a list", "go-home", "go-home", "PlayButton"},
        {"a switch", "open \"Trovara SettingsScreen\"", "wait 0.1", "SetVibration", {1, 0}, "0 5 9 10 15 "},
    };
    const TemporaryFolder folder;
    TestGame game(folder.Path);
    ScriptPlayer player(game.Runs, {}, {});
    AddAllCommands(player);
    game.Runs.Source = {};
    // Runs frames until the line has ended. A failed ASSERT leaves only this lambda, so the test
    // records the failure and goes on with the next line.
    const auto play = [&](std::string_view line) { ASSERT_TRUE(game.RunUntil(player.Start(line))) << line; };
    play("wait 3");
    play("go-on");
    for (const Target& target : targets) {
        play(target.Open);
        play("wait 3");
        play("go-on");
        for (const Vec2 screen : {Vec2{1080, 1920}, Vec2{1366, 768}, Vec2{1440, 900}, Vec2{1920, 1080}}) {
            game.Runs.Resize(screen);
            std::string clicked;
            // 9 and 10 lie on either side of the limit, which is the same number of pixels on
            // every screen size.
            for (const int slip : {0, 5, 9, 10, 15}) {
                // The click of the round before may have opened something or left the view, so the
                // starting point is restored each time.
                play(target.Prepare);
                bool isClicked = false;
                GameEntity thing;
                Connection click;
                Vec2 at;
                if (target.Widget) {
                    Widget widget;
                    // The assignment stores what each frame finds, and its truth value ends the
                    // wait once the widget can be tapped.
                    ASSERT_TRUE(game.RunUntil([&] { return widget = The<Interface>().FindToTap(target.Widget); }));
                    at = widget.Owner()->OwnCanvas().ToScreen(widget.Centre());
                    click = widget.Clicked().Connect([&](const Act&) { isClicked = true; });
                } else {
                    ASSERT_TRUE(game.RunUntil([] { return CurrentCollectRule().IsCollecting(); }));
                    thing = ThingInReach();
                    ASSERT_TRUE(thing) << target.Name;
                    play("wait 0.1");  // it takes touches once a frame has shown it
                    // Computed only now, since ThingInReach has moved the camera and further
                    // frames have passed.
                    at = MapCamera().ToScreen(thing.Get<Position3>().Value.XY());
                }
                // With a slip of 9 the finger ends 9 pixels along the y axis, or along the x axis
                // for the switch.
                const Vec2 released = at + target.Way * static_cast<float>(slip);
                The<Input>().Press(0, at);
                // Press, move and release each get a frame of their own, so the game sees the slip
                // as a movement under a held finger.
                game.Runs.Frame();
                The<Input>().Move(0, released);
                game.Runs.Frame();
                The<Input>().Release(0, released);
                for (int frame = 0; frame < 5; ++frame) game.Runs.Frame();
                // For a widget, thing stays empty and isClicked decides. A thing on a map is
                // collected, while the first half of a pair only becomes selected, so either
                // record counts as a click.
                if (isClicked || thing.Has<Collected>() || thing.Has<PairModeSelected>()) {
                    clicked += fmt::format("{} ", slip);
                }
            }
            // The slips that clicked are joined in order, so "0 5 9 " says that 10 and 15 did not
            // click.
            EXPECT_EQ(clicked, target.Clicked) << target.Name << ", " << screen.X << " x " << screen.Y;
        }
    }
}

}  // namespace
