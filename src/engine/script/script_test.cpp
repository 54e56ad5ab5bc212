// The scripted player on a tiny game: three lamps in the world that a tap switches on.
#include <gtest/gtest.h>

#include <fstream>

#include "base/core/clock.h"
#include "base/files/temporary_folder.h"
#include "engine/frame/engine.h"
#include "engine/input/pointers.h"
#include "engine/scene/camera.h"
#include "engine/scene/collider.h"
#include "engine/scene/objects.h"
#include "engine/scene/sprite_view.h"
#include "engine/script/script_player.h"

namespace {

struct Lamp : Component, PointerListener {
    bool OnClick(const PointerEvent&) override {
        // Toggles, so the two taps at x 840 in one case leave the right lamp off.
        IsLit = !IsLit;
        return true;
    }
    // Turns in every frame, so the case that expects no allocations runs with sprites that change.
    void OnFrame() override { Owner().SetLocalAngle(Owner().LocalAngle() + 1); }
    bool IsLit = false;
};

// Dragged, it takes the camera along.
struct Ground : Component, PointerListener {
    bool OnBeginDrag(const PointerEvent&) override { return true; }
    void OnDrag(const PointerEvent& event) override {
        Object& camera = The<Objects>().First<Camera>()->Owner();
        // The camera moves against the drag by 0.01 units a pixel: 300 pixels to the right shift
        // it 3 units to the left, the distance between two lamps, so the left lamp comes under x
        // 540.
        camera.SetLocalPosition(camera.LocalPosition().XY() - event.Delta * 0.01f);
    }
};

// Builds a new engine and world for each script, runs it to its end and hands back what a caller
// of the game would see. Plays within one test share only the temporary folder.
class ScriptTest : public testing::Test {
protected:
    // The exit status, then what went to stdout and to stderr.
    struct Outcome {
        int Status;
        std::string Printed, Complaint;
    };

    Outcome Play(std::string_view text) {
        Engine engine({.Folders = {folder, folder, folder / "data"},
                       .Output = EngineOptions::OutputKind::Nothing,
                       .Scripted = true});
        Objects& objects = The<Objects>();
        Object& ground = objects.New("ground");
        ground.Add<BoxCollider>(Vec2{100, 100});
        ground.Add<Ground>();
        objects.New("camera").Add<Camera>();
        // From left to right, which is also the order of the digits in "lit": lamps.lit.1 is the
        // middle one.
        for (const float x : {-3.0f, 0.0f, 3.0f}) {
            Object& lamp = objects.New("lamp");
            lamp.SetLocalPosition(Vec2{x, 0});
            lamp.Add<SpriteView>();
            lamp.Add<CircleCollider>(1.0f);
            lamp.Add<Lamp>();
        }
        ScriptPlayer player(engine, ParseScript(text, "lamps.txt"), folder);
        player.AddPrint("lamps", [&] {
            std::string lit;
            for (const Object* object : objects.Roots()) {
                // The ground and the camera are roots too, but have no Lamp and are skipped.
                if (const Lamp* lamp = object->Get<Lamp>())
                    lit += (lit.empty() ? "" : ",") + std::to_string(lamp->IsLit);
            }
            const double time = The<Clock>().UnscaledTime();
            return fmt::format(R"({{"lit":[{}],"frame":{},"time":{:.3f}}})", lit, The<Clock>().Frame(), time);
        });
        // Never done, so only the player's limit on described waits can end it.
        player.AddCommand("wait-for-godot", [](ScriptCall& call) {
            call.WaitsFor = "Godot";
            return false;
        });

        // Capturing starts after the setup, so only output of the run itself is compared.
        testing::internal::CaptureStdout();
        testing::internal::CaptureStderr();
        const int status = engine.Run();
        return {status, testing::internal::GetCapturedStdout(), testing::internal::GetCapturedStderr()};
    }

    // Must be declared before `folder`, which is initialized from its path.
    const TemporaryFolder made;
    const std::filesystem::path folder = made.Path;
};

TEST_F(ScriptTest, RunsEndWithWhatHappened) {
    struct Case {
        const char* script;
        int status;
        const char *printed, *complaint;
    };
    // Status 0 is a normal end, 1 an unmet expectation, 2 an error in the script. "wait 1.5" ends
    // when Frame is 90, which is the 91st call because the first sees 0, hence frame 91 and 91/60
    // = 1.517 seconds. The frame 25 after three taps follows from the finger's seeded draws and
    // changes if their order or ranges do.
    const Case cases[] = {
        {"", 0, "", ""},
        {"tap 540 960  # the middle one\nexpect lamps.lit.1 1\nexpect lamps.lit [0,1,0]", 0, "", ""},
        {"tap 840 960\ntap 840 960\ntap 240 960\nprint lamps", 0, R"({"lit":[1,0,0],"frame":25,"time":0.417})", ""},
        {"drag 540 1500 840 1500 0.2  # the left one is in the middle now\ntap 540 960\nexpect lamps.lit [1,0,0]", 0,
         "", ""},
        {"wait 1\nexpect frame.allocations 0\nexpect frame.sprites 3", 0, "", ""},
        {"wait 1.5\nprint lamps", 0, R"({"lit":[0,0,0],"frame":91,"time":1.517})", ""},
        {"quit\nwaits 1", 2, "", "lamps.txt:2: 'waits' is no command, did you mean 'wait'?"},
        {"quit\nexpect lamps.lit.1 1", 0, "", ""},
        {"expect lamps.lit.1 1\nquit", 1, "", "lamps.txt:1: lamps.lit.1 should be 1, but it is 0"},
        {"\nexpect lamps.found 1", 1, "", "lamps.txt:2: lamps.found should be 1, but there is none in {\"lit\""},
        {"print lamp", 2, "", "lamps.txt:1: 'lamp' cannot be printed; there are frame, "},
        {"tap 12 Lamp", 2, "", "lamps.txt:1: y must be a number, not 'Lamp'"},
        {"drag 1 2", 2, "", "lamps.txt:1: x is missing"},
        {"wait-for-godot", 2, "", "lamps.txt:1: waited 30 seconds for Godot; nothing is open"},
    };
    for (const Case& c : cases) {
        const Outcome outcome = Play(c.script);
        EXPECT_EQ(outcome.Status, c.status) << c.script << outcome.Complaint;
        // Compared as a prefix, because "print" ends its line with a newline and an empty text
        // then fits any output.
        EXPECT_TRUE(outcome.Printed.starts_with(c.printed)) << c.script << "\nprinted " << outcome.Printed;
        EXPECT_NE(outcome.Complaint.find(c.complaint), std::string::npos) << c.script << "\nsaid " << outcome.Complaint;
    }
    // These fail while the script is read, before there is a player that could turn the error into
    // a status.
    EXPECT_THROW(ParseScript("tap \"Lamp", "lamps.txt"), ScriptError);
    EXPECT_THROW(ReadScript(folder / "missing.txt"), ScriptError);
}

}  // namespace
