// Plays the game from a script. The engine's commands are built in. Each layer adds its own commands, and its own
// prints for "print" and "expect":
//
//     player.AddCommand("buy", [](ScriptCall& call) {
//         shop.Buy(call.Word(0, "product"));
//         return true;
//     });
//     player.AddPrint("map", [] { return WriteJson(DescribeMap()); });
#pragma once

#include <filesystem>
#include <functional>
#include <map>
#include <memory>
#include <string>
#include <string_view>
#include <vector>

#include "base/core/the.h"
#include "base/math/math.h"
#include "engine/script/script.h"
#include "engine/script/script_finger.h"

class Engine;
class View;

// The arguments and progress of the script line that is running.
class ScriptCall {
public:
    int Frame = 0;  // 0 in the first call
    double Seconds() const;

    // The command's arguments. A missing or invalid one ends the run with an error that quotes `meaning`.
    const std::string& Word(std::size_t index, std::string_view meaning) const;
    float Number(std::size_t index, std::string_view meaning) const;
    Vec2 Point(std::size_t index) const;  // converts two arguments in screenshot coordinates to a screen position
    std::size_t Count() const { return words.size(); }

    // A waiting command describes here what it waits for. After half a minute the run fails with this text.
    std::string WaitsFor;

private:
    friend class ScriptPlayer;
    std::vector<std::string> words;
};

class ScriptPlayer {
public:
    // A command is called every frame, before input is read, until it returns true; the next line then starts in the
    // same frame. A command that presses something should wait until the game has reacted.
    using Command = std::function<bool(ScriptCall&)>;
    using Print = std::function<std::string()>;  // one line of JSON

    ScriptPlayer(Engine& engine, Script script, std::filesystem::path pictures);

    // A name may have several words; the longest name that matches a line wins.
    void AddCommand(std::string name, Command run);
    void AddPrint(std::string name, Print print);

    // For a command that runs other commands. Call the result once a frame until it answers true.
    std::function<bool()> Start(std::string_view line) const;
    int Seed() const;  // of the run

private:
    void Play();
    void PictureNewViews();
    const Command& Find(const ScriptLine& line, ScriptCall& newCall) const;
    void Expect(const ScriptCall& call) const;
    std::string Printed(const std::string& name) const;
    void End(int status, const std::string& message);

    Engine& engine;
    Provided<ScriptFinger> finger{Seed()};
    const Script script;
    const std::filesystem::path pictures;
    std::map<std::string, Command, std::less<>> commands;
    std::map<std::string, Print, std::less<>> prints;

    std::size_t next = 0;
    const Command* running = nullptr;
    ScriptCall call;
    bool wasChecked = false;

    struct SeenView {
        const View* Seen = nullptr;
        int Frames = 0;  // for which it has taken input
    };
    bool picturesNewViews = false;
    std::vector<SeenView> seenViews;
    int picturedViews = 0;
};

// Ends the process without warning, as a phone may. Only what had been handed to the disk is kept.
constexpr int KilledStatus = 3;  // which no other end of a game has
[[noreturn]] void KillGame();
