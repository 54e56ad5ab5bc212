/*
 * Plays a script frame by frame: the engine calls Play through engine.Source, and Play calls the
 * command of the current line until it returns true, then goes on to the next line in the same
 * frame. The position between frames is in `next`, `running` and `call`. The first Play looks up
 * the command of each line before it runs any. Commands report failure by throwing, and Play turns
 * that into the exit status: 1 for an expectation that was not met, 2 for other errors.
 */
#include "engine/script/script_player.h"

#include <fmt/ranges.h>
#include <unistd.h>

#include <cstdio>
#include <nlohmann/json.hpp>
#include <ranges>

#include "base/core/clock.h"
#include "base/core/the.h"
#include "base/text/did_you_mean.h"
#include "base/text/text.h"
#include "engine/canvas/interface.h"
#include "engine/canvas/view.h"
#include "engine/frame/engine.h"
#include "engine/network/network.h"
#include "engine/scene/stage.h"
#include "engine/script/device_commands.h"
#include "engine/script/engine_commands.h"
#include "engine/store/store.h"

namespace {

using Json = nlohmann::ordered_json;

// A type of its own, so that "wait-until" can retry an unmet expectation while other errors still
// end the run.
struct WrongExpectation : Error {
    using Error::Error;
};

constexpr double MostPatience = 30;  // seconds of game time

std::string OpenNames() {
    const std::vector<View*> open = The<Interface>().OpenViews();
    if (open.empty()) return "nothing";
    return fmt::format("{}", fmt::join(open | std::views::transform(&View::TemplateName), ", "));
}

std::string KeysOf(const auto& map) { return fmt::format("{}", fmt::join(std::views::keys(map), ", ")); }

// 'map.areas.0.found'
const Json* FindIn(const Json& whole, std::string_view path) {
    const Json* at = &whole;
    while (!path.empty()) {
        // Without another dot find gives npos, and both calls of min clamp to the end: for
        // "found", end is 5 and the prefix removed is 5, not 6, which would be past the end.
        const std::size_t end = std::min(path.find('.'), path.size());
        const std::string name(path.substr(0, end));
        path.remove_prefix(std::min(end + 1, path.size()));
        std::int64_t index = 0;
        // Objects come first, so a member named "0" is found by name; only in an array is the name
        // read as an index.
        if (at->is_object() && at->contains(name)) {
            at = &(*at)[name];
        } else if (at->is_array() && FromText(name, index) && index >= 0 && index < std::int64_t(at->size())) {
            at = &(*at)[static_cast<std::size_t>(index)];
        } else {
            return nullptr;
        }
    }
    return at;
}

// Words are compared as text, all else as JSON: 3 is 3.0.
bool Matches(const Json& value, const std::string& expected) {
    if (value.is_string() && value.get_ref<const std::string&>() == expected) return true;
    // The false makes parse return a discarded value instead of throwing, since a plain word such
    // as Lamp is not JSON.
    const Json parsed = Json::parse(expected, nullptr, false);
    return !parsed.is_discarded() && parsed == value;
}

}  // namespace

// Counts calls at a fixed step rather than reading a clock, so a wait takes the same number of
// frames in each run.
double ScriptCall::Seconds() const { return Frame * Engine::FrameSeconds; }

// `index` counts from the first word after the command's name. The reference holds until Find
// prepares the call for another line.
const std::string& ScriptCall::Word(std::size_t index, std::string_view meaning) const {
    if (index >= words.size()) Fail<ScriptError>("{} is missing", meaning);
    return words[index];
}

float ScriptCall::Number(std::size_t index, std::string_view meaning) const {
    float number = 0;
    if (!FromText(Word(index, meaning), number)) {
        Fail<ScriptError>("{} must be a number, not '{}'", meaning, words[index]);
    }
    return number;
}

Vec2 ScriptCall::Point(std::size_t index) const {
    // Screenshots count y from the top, the screen from the bottom: at a height of 1920, y 1500
    // becomes 420. Braces evaluate from left to right, so if both are missing the error names x.
    return {Number(index, "x"), The<Stage>().Screen().Y - Number(index + 1, "y")};
}

void KillGame() {
    // A script's seconds pass faster than the disk writes, and the outcome must not depend on that race.
    The<Store>().WaitForDisk();
    // Unlike exit, this runs no destructors and flushes no stdio buffers, so nothing can be saved
    // on the way out.
    _exit(KilledStatus);
}

ScriptPlayer::ScriptPlayer(Engine& engine, Script given, std::filesystem::path pictures)
    : engine(engine), script(std::move(given)), pictures(std::move(pictures)) {
    The<Store>().IsScripted = true;
    // A float holds 0.2 as about 0.200000003, so without the margin rounding could cost a wait one
    // more frame.
    AddCommand("wait", [](ScriptCall& call) { return call.Seconds() >= call.Number(0, "the time") - 1e-6; });
    AddCommand("set-clock", [](ScriptCall& call) {
        DateTime time;
        const std::string& word = call.Word(0, "the time");
        if (!FromText(word, time)) Fail<ScriptError>("'{}' is no time like 2027-01-02T08:00:00", word);
        The<Clock>().SetDeviceTime(time);
        return true;
    });
    AddCommand("time-zone", [](ScriptCall& call) {
        const std::chrono::duration<double, std::ratio<3600>> hours(call.Number(0, "the hours"));
        if (std::abs(hours.count()) > 14) Fail<ScriptError>("no time zone is {} hours from UTC", hours.count());
        // Hours may have a fraction: 5.75 becomes 345 minutes.
        The<Clock>().SetUtcOffset(std::chrono::round<std::chrono::minutes>(hours));
        return true;
    });
    for (const char* name : {"screen", "resize"}) {
        AddCommand(name, [this](ScriptCall& call) {
            // Plain `engine` would name the constructor's parameter, which the lambda does not
            // capture. With `pictures` below, that parameter has also been moved from.
            this->engine.Resize({call.Number(0, "the width"), call.Number(1, "the height")});
            return true;
        });
    }
    AddCommand("picture", [this](ScriptCall& call) {
        this->engine.SavePicture(this->pictures / (call.Word(0, "the name") + ".png"));
        return true;
    });
    AddCommand("picture views", [this](ScriptCall&) {
        picturesNewViews = true;
        return true;
    });
    AddCommand("print", [this](ScriptCall& call) {
        std::puts(Printed(call.Word(0, "what to print")).c_str());
        // Flushed at once, because a later "kill" would drop what stdio still holds.
        std::fflush(stdout);
        return true;
    });
    AddCommand("expect", [this](ScriptCall& call) {
        Expect(call);
        return true;
    });
    // It keeps real time, because what it waits for may depend on a server or on another game.
    AddCommand("wait-until", [this, realTime = std::shared_ptr<void>()](ScriptCall& call) mutable {
        try {
            Expect(call);
            // The lambda stays in `commands` after its line is done, so without this it would hold
            // on to real time for the rest of the script.
            realTime.reset();
            return true;
        } catch (const WrongExpectation& wrong) {
            realTime = The<Network>().KeepRealTime();
            call.WaitsFor = fmt::format("this: {}", wrong.what());
            return false;
        }
    });
    AddCommand("quit", [this](ScriptCall&) {
        this->engine.Close();
        return true;
    });
    // The return type is spelled out because a body that never returns would be deduced as void.
    AddCommand("kill", [](ScriptCall&) -> bool { KillGame(); });
    AddEngineCommands(*this);
    AddDeviceCommands(*this, engine);
    // The engine calls into this object from here on, so the player must stay in place for the
    // whole run.
    engine.Source = [this] { Play(); };
}

// The same name again replaces the earlier command. Adding others leaves `running` valid, since a
// map does not move its elements.
void ScriptPlayer::AddCommand(std::string name, Command run) { commands[std::move(name)] = std::move(run); }
void ScriptPlayer::AddPrint(std::string name, Print print) { prints[std::move(name)] = std::move(print); }

// The initializer of `finger` calls this, so it may use only `engine`, which is declared before
// it.
int ScriptPlayer::Seed() const { return engine.Options().Seed; }

void ScriptPlayer::Play() {
    // Validate all lines before running the first, so that a typo near the end fails early.
    for (; !wasChecked && next < script.Lines.size(); ++next) {
        // `next` itself walks the lines here, so that End names the right one. Only command names
        // are checked; a wrong argument shows when its line runs.
        try {
            Find(script.Lines[next], call);
        } catch (const ScriptError& error) {
            return End(2, error.what());
        }
    }
    // True just once: the check has left `next` at the end, and later frames must keep their
    // position.
    if (!std::exchange(wasChecked, true)) next = 0;

    if (picturesNewViews) PictureNewViews();
    while (!engine.IsOver()) {
        if (!running && next == script.Lines.size()) return engine.Quit();
        try {
            // Looked up once per line, because Find resets `call`: done every frame, it would hold
            // Frame at 0 and "wait 1" would never end.
            if (!running) running = &Find(script.Lines[next], call);
            // Cleared before each call, so that an old text cannot put a time limit on a command
            // that no longer describes a wait.
            call.WaitsFor.clear();
            const bool isDone = (*running)(call);
            ++call.Frame;
            if (!isDone) {
                // Only a wait that is described has a limit. "wait 60" leaves the text empty and
                // may run past MostPatience.
                if (call.WaitsFor.empty() || call.Seconds() < MostPatience) return;
                Fail<ScriptError>("waited {} seconds for {}; {} is open", MostPatience, call.WaitsFor, OpenNames());
            }
            running = nullptr;
            ++next;
        } catch (const WrongExpectation& wrong) {
            // This handler must come before the general one, which would also match and give
            // status 2.
            End(1, wrong.what());
        } catch (const std::exception& error) {
            End(2, error.what());
        }
    }
}

void ScriptPlayer::PictureNewViews() {
    constexpr int UntilAtRest = 40;  // frames after which a popup's parts have come in
    const std::vector<View*> views = The<Interface>().OpenViews();
    // Closed views are forgotten, so one that opens again, even at the same address, is counted
    // from 0 and pictured anew.
    std::erase_if(seenViews, [&](const SeenView& seen) { return std::ranges::count(views, seen.Seen) == 0; });
    for (const View* view : views) {
        auto seen = std::ranges::find(seenViews, view, &SeenView::Seen);
        if (seen == seenViews.end()) seen = seenViews.insert(seen, {view});
        // The count rises only in frames in which the view takes input, and goes on past
        // UntilAtRest, so each opening gives one picture.
        if (!view->TakesInput() || ++seen->Frames != UntilAtRest) continue;
        const std::string name = fmt::format("{:03} {}", ++picturedViews, view->TemplateName());
        engine.SavePicture(pictures / (name + ".png"));
        std::fprintf(stderr, "%s: %s\n", next < script.Lines.size() ? script.Place(script.Lines[next]).c_str() : "",
                     name.c_str());
    }
}

// `next` must name a line, as it does at every call here: Play has left before it can fail with no
// line to run.
void ScriptPlayer::End(int status, const std::string& message) {
    std::fprintf(stderr, "%s: %s\n", script.Place(script.Lines[next]).c_str(), message.c_str());
    engine.Quit(status);
}

// Only the first line of the text is used, and at() throws if there is none. The result owns its
// call, so it does not disturb the one that Play is running.
std::function<bool()> ScriptPlayer::Start(std::string_view line) const {
    ScriptCall newCall;
    const Command& found = Find(ParseScript(line, script.File).Lines.at(0), newCall);
    // A command may have state, so each line that is started gets its own copy.
    return [command = found, newCall]() mutable {
        const bool isDone = command(newCall);
        ++newCall.Frame;
        return isDone;
    };
}

// Finds the command of a line and prepares its call.
const ScriptPlayer::Command& ScriptPlayer::Find(const ScriptLine& line, ScriptCall& newCall) const {
    // "tap item any" is "tap item" with one word, where there is such a command.
    for (std::size_t count = line.Words.size(); count > 0; --count) {
        // Tries the longest name first: "picture views" matches with no words left, while "picture
        // shop" falls back to "picture" with the word "shop". The line must have at least one
        // word.
        std::string name = line.Words[0];
        for (std::size_t i = 1; i < count; ++i) name += " " + line.Words[i];
        const auto found = commands.find(name);
        if (found == commands.end()) continue;
        newCall = {};
        newCall.words.assign(line.Words.begin() + static_cast<std::ptrdiff_t>(count), line.Words.end());
        return found->second;
    }
    const std::vector<std::string_view> names(std::views::keys(commands).begin(), std::views::keys(commands).end());
    Fail<ScriptError>("'{}' is no command{}", line.Words[0], DidYouMean(line.Words[0], names));
}

std::string ScriptPlayer::Printed(const std::string& name) const {
    const auto found = prints.find(name);
    if (found != prints.end()) return found->second();

    // Several features may share one print: those added as "daily.gift" and "daily.chest" are the members of "daily".
    const std::string prefix = name + ".";
    // Stays null until a first member is added, which tells below that nothing matched. Members
    // follow the order of the map, so "chest" comes before "gift".
    Json members;
    for (const auto& [key, print] : prints) {
        if (key.starts_with(prefix)) members[key.substr(prefix.size())] = Json::parse(print());
    }
    if (members.is_null()) Fail<ScriptError>("'{}' cannot be printed; there are {}", name, KeysOf(prints));
    return members.dump();
}

// For "lamps.lit.1", the print "lamps" is made and "lit.1" is looked up in it; without a dot the
// whole print is compared.
void ScriptPlayer::Expect(const ScriptCall& call) const {
    const std::string& path = call.Word(0, "what to look at");
    const std::string& expected = call.Word(1, "what it should be");
    const std::size_t end = std::min(path.find('.'), path.size());
    const Json whole = Json::parse(Printed(path.substr(0, end)));
    const Json* value = FindIn(whole, std::string_view(path).substr(std::min(end + 1, path.size())));
    // A missing value counts as unmet, not as a script error, so "wait-until" can wait for it to
    // appear.
    if (!value) Fail<WrongExpectation>("{} should be {}, but there is none in {}", path, expected, whole.dump());
    if (!Matches(*value, expected)) {
        Fail<WrongExpectation>("{} should be {}, but it is {}", path, expected, value->dump());
    }
}
