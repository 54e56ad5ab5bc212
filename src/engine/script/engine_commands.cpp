/*
 * Plays the player's fingers and keys from a script, and prints the state of the engine as JSON. A
 * command is called once per frame until it returns true, with call.Frame at 0 the first time;
 * what it sets in WaitsFor tells what it is waiting for. Taps go through ScriptFinger and last
 * several frames, while the other gestures press, move and release directly on Input. Tap,
 * TypeInto and GoOn keep state between frames and reset it in frame 0, because one object serves
 * all calls of its command.
 */
#include "engine/script/engine_commands.h"

#include <cmath>
#include <fstream>
#include <nlohmann/json.hpp>

#include "base/core/clock.h"
#include "base/core/log.h"
#include "base/core/the.h"
#include "base/text/text.h"
#include "engine/canvas/checker.h"
#include "engine/canvas/interface.h"
#include "engine/draw/picture.h"
#include "engine/draw/renderer.h"
#include "engine/frame/allocations.h"
#include "engine/frame/engine.h"
#include "engine/frame/frame_times.h"
#include "engine/input/input.h"
#include "engine/scene/objects.h"
#include "engine/scene/stage.h"
#include "engine/script/script_finger.h"
#include "engine/script/script_player.h"

static Logger logger{"Script"};

namespace {

using Json = nlohmann::ordered_json;

// Touches once, then waits for the finger to be up again, so that the next command does not
// overlap with this tap.
bool TapAt(const ScriptCall& call, Vec2 screen) {
    if (call.Frame == 0) TouchScreen(screen);
    return !IsTouching();
}

// Presses the fingers, moves them each frame for `seconds`, and releases them in the following frame.
template <class PlaceAt>
bool Gesture(const ScriptCall& call, int fingers, float seconds, PlaceAt placeAt) {
    // At least one move, which also keeps the division below from dividing by zero. With 4 moves,
    // frame 0 presses at way 0, frames 1 to 4 move to 0.25, 0.5, 0.75 and 1, frame 5 releases and
    // frame 6 finishes.
    const int moves = std::max(1, static_cast<int>(std::lround(seconds / Engine::FrameSeconds)));
    // Capped, so that the finger is released exactly where it last moved to.
    const float way = static_cast<float>(std::min(call.Frame, moves)) / static_cast<float>(moves);
    for (int finger = 0; finger < fingers; ++finger) {
        const Vec2 at = placeAt(finger, way);
        if (call.Frame == 0) The<Input>().Press(finger, at);
        if (call.Frame > 0 && call.Frame <= moves) The<Input>().Move(finger, at);
        if (call.Frame == moves + 1) The<Input>().Release(finger, at);
    }
    return call.Frame == moves + 2;
}

bool SetSlip(const ScriptCall& call) {
    // Without a number the slip is switched off.
    std::optional<float>& slip = The<ScriptFinger>().Slip;
    slip.reset();
    if (call.Count() > 0) slip = call.Number(0, "the pixels");
    return true;
}

bool Drag(const ScriptCall& call) {
    // The words are two for the start, two for the end, then the time.
    const Vec2 from = call.Point(0), to = call.Point(2);
    return Gesture(call, 1, call.Number(4, "the time"), [&](int, float way) { return Lerp(from, to, way); });
}

// Uses the second finger, so that the first one stays free.
bool Hold(const ScriptCall& call) {
    if (call.Frame == 0) The<Input>().Press(1, call.Point(0));
    // Never releases in the frame of the press, even if the time is 0.
    if (call.Frame == 0 || call.Seconds() < call.Number(2, "the time")) return false;
    The<Input>().Release(1, call.Point(0));
    return true;
}

bool Pinch(const ScriptCall& call) {
    const Vec2 centre = call.Point(0);
    const float factor = call.Number(2, "the factor");
    if (factor <= 0) Fail<ScriptError>("the factor must be above 0");
    // Far enough apart to be two fingers, near enough to stay on the screen.
    const float widest = 500, from = factor > 1 ? widest / factor : widest, to = from * factor;
    // The way is the distance between the fingers, and each takes half of it to its side of the
    // centre. Factor 2 goes from 250 to 500, so the fingers move from 125 to 250 away; factor 0.5
    // goes from 500 to 250.
    return Gesture(call, 2, call.Number(3, "the time"), [&](int finger, float way) {
        return centre + Vec2{Lerp(from, to, way) * (finger == 0 ? -0.5f : 0.5f), 0};
    });
}

// In "Control+Shift+Z" the keys before the last one are held for the frame.
bool PressKey(const ScriptCall& call) {
    const std::vector<std::string_view> keys = Split(call.Word(0, "the key"), '+');
    // Frame 0 presses the keys in the order written and lets go of the last one at once. The
    // others stay down until frame 1, so the last key is struck while they are held.
    for (const std::string_view key : keys) {
        if (call.Frame == 0) The<Input>().KeyDown(key);
        if (call.Frame == 1 || key == keys.back()) The<Input>().KeyUp(key);
    }
    return call.Frame == 1;
}

// Taps a widget by name, or a position.
class Tap {
public:
    bool operator()(ScriptCall& call) {
        float x = 0;
        // Two words are a position only if the first is a number; otherwise the first is taken as
        // a name.
        if (call.Count() == 2 && FromText(call.Word(0, "x"), x)) return TapAt(call, call.Point(0));

        const std::string& name = call.Word(0, "what to tap");
        if (call.Frame == 0) hasTapped = false;
        // After the touch the widget is no longer looked up, since the tap itself may make it
        // disappear.
        if (!hasTapped) {
            const Widget widget = The<Interface>().FindToTap(name);
            if (!widget) {
                // Compared for equality, so that it scrolls once per call and then goes on
                // waiting.
                if (call.Frame == FramesToScroll) The<Interface>().ScrollTo(name);
                call.WaitsFor = fmt::format("'{}' to be seen and used", name);
                return false;
            }
            hasTapped = true;
            TouchWidget(widget);
        }
        return !IsTouching();
    }

private:
    static constexpr int FramesToScroll = 60;  // most widgets that are not seen yet only wait for a transition
    bool hasTapped = false;
};

// Taps a text field, replaces its text and leaves it.
class TypeInto {
public:
    // Works in three stages over several frames: find the field, touch it, and type once the
    // interface reports that typing has begun.
    bool operator()(ScriptCall& call) {
        Interface& interface = The<Interface>();
        if (call.Frame == 0) field = {};
        call.WaitsFor = fmt::format("the text field '{}'", call.Word(0, "the field"));
        if (!field) {
            field = interface.FindToTap(call.Word(0, "the field"));
            if (field) TouchWidget(field);
            return false;
        }
        // The tap takes some frames to reach the field, and keys sent before that would not go to
        // it.
        if (!interface.IsTyping()) return false;
        // Selecting and deleting first makes the new text replace the old one instead of adding to
        // it.
        interface.Key("SelectAll");
        interface.Key("Backspace");
        interface.Type(call.Word(1, "the text"));
        interface.Key("Return");
        return true;
    }

private:
    Widget field;
};

bool WaitForView(ScriptCall& call) {
    const std::string& name = call.Word(0, "the view");
    for (const View* view : The<Interface>().OpenViews()) {
        // Being open is not enough: a view that does not take input yet would ignore the next
        // command.
        if (view->TemplateName() == name && view->TakesInput()) return true;
    }
    call.WaitsFor = fmt::format("view '{}'", name);
    return false;
}

// The topmost view, if its template says GoOn=wait: it ends by itself, and a popup may follow.
const View* BusyView() {
    const std::vector<View*> views = The<Interface>().OpenViews();
    // The check for empty must come first, because front needs at least one view.
    const bool isBusy = !views.empty() && The<Interface>().Attribute(views.front()->TemplateName(), "GoOn") == "wait";
    return isBusy ? views.front() : nullptr;
}

// Taps through popups. One may follow another, so it finishes only after none has appeared for a while.
class GoOn {
public:
    // waited is the last moment at which something was in the way, and tapped that of the last
    // tap, both in seconds of this call. If the last button is seen at 2.0, the command finishes
    // at 3.0, unless another popup appears before and starts the wait anew.
    bool operator()(ScriptCall& call) {
        constexpr double Patience = 1, BetweenTaps = 0.5;
        if (call.Frame == 0) waited = tapped = 0;
        const Widget button = The<Interface>().FindGoOnButton();
        // A busy view restarts the wait even without a button. If there is a button as well, it is
        // still tapped below.
        if (const View* busy = BusyView()) {
            waited = call.Seconds();
            call.WaitsFor = fmt::format("'{}' to go away", busy->TemplateName());
        }
        if (!button) return call.Seconds() - waited >= Patience;
        waited = call.Seconds();
        call.WaitsFor = fmt::format("'{}' to go away", button.Owner()->TemplateName());
        // The pause gives a view time to close after a tap before its button is touched again.
        if (button.Owner()->TakesInput() && call.Seconds() - tapped >= BetweenTaps) {
            tapped = call.Seconds();
            TouchWidget(button);
        }
        return false;
    }

private:
    double waited = 0, tapped = 0;
};

std::string PrintViews() {
    Json open = Json::array();
    for (const View* view : The<Interface>().OpenViews()) open.push_back(view->TemplateName());
    return Json{{"open", open}}.dump();
}

// The second number in statm is the resident memory in pages, taken here as 4096 bytes each. The
// first is read only to get past it. Where the file does not exist, the result is 0.
std::size_t MemoryInUse() {
    std::size_t total = 0, resident = 0;
    std::ifstream("/proc/self/statm") >> total >> resident;
    return resident * 4096;
}

std::string PrintFrame() {
    const FrameTimes& times = The<FrameTimes>();
    Json steps = Json::object();
    for (const FrameTimes::Step& step : times.Steps()) steps[step.Name] = Rounded(step.Microseconds, 1);
    // There may be no renderer, and then the draw calls are printed as 0.
    const Renderer* renderer = Maybe<Renderer>();
    return Json{{"frames", The<Clock>().Frame()},
                {"steps", steps},
                {"objects", The<Objects>().Count()},
                {"sprites", The<Stage>().Sprites().Count()},
                {"drawCalls", renderer ? renderer->DrawCalls() : 0},
                {"textureBytes", The<Pictures>().TextureBytes()},
                {"pagesOnDemand", The<Pictures>().PagesOnDemand()},
                {"allocations", times.Allocations()},
                {"memory", MemoryInUse()},
                {"heap", HeapInUse()}}
        .dump();
}

// Goes down through all children, so that an object counts under its own name at whatever depth it
// is.
void CountByName(std::span<Object* const> objects, std::map<std::string, int>& counts) {
    for (const Object* object : objects) {
        ++counts[object->Name()];
        CountByName(object->Children(), counts);
    }
}

std::string PrintObjects() {
    std::map<std::string, int> counts;
    CountByName(The<Objects>().Roots(), counts);
    return Json(counts).dump();
}

}  // namespace

void TouchScreen(Vec2 screen) { The<ScriptFinger>().Tap(screen); }

// The widget must have been found: its owner is used without a check, both for the layout check
// and to turn its centre into a place on the screen.
void TouchWidget(const Widget& widget) {
    // The size of a popup depends on what it shows, so only a played game tells whether it fits.
    for (const std::string& line : FindHangingWidgets(*widget.Owner())) logger.Error("{}", line);
    TouchScreen(widget.Owner()->OwnCanvas().ToScreen(widget.Centre()));
}

bool IsTouching() { return The<ScriptFinger>().IsTapping(); }

void AddEngineCommands(ScriptPlayer& player) {
    player.AddCommand("tap", Tap());
    player.AddCommand("slip", SetSlip);
    player.AddCommand("type", TypeInto());
    player.AddCommand("wait-for", WaitForView);
    player.AddCommand("go-on", GoOn());
    player.AddCommand("drag", Drag);
    player.AddCommand("hold", Hold);
    player.AddCommand("pinch", Pinch);
    player.AddCommand("key", PressKey);
    player.AddPrint("frame", PrintFrame);
    player.AddPrint("objects", PrintObjects);
    player.AddPrint("views", PrintViews);
}
