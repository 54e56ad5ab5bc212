// Plays the game from a script. The engine's own commands are here from the start; each layer adds its own, and what
// can be printed and expected:
//
//     player.AddCommand("buy", [](ScriptCall& call) { return shop.Buy(call.Word(0, "product")), true; });
//     player.AddPrint("map", [] { return WriteJson(DescribeMap()); });
#pragma once

#include <filesystem>
#include <functional>
#include <map>
#include <memory>
#include <string>
#include <string_view>

#include "base/math/math.h"
#include "engine/script/script.h"

class Engine;

// One line while it runs.
class ScriptCall {
public:
    int Frame = 0;  // 0 in the first call
    double Seconds() const;

    // What follows the command; a missing or wrong one ends the run with a line that says what it should have been.
    const std::string& Word(std::size_t index, std::string_view meaning) const;
    float Number(std::size_t index, std::string_view meaning) const;
    Vec2 Point(std::size_t index) const;  // two numbers on a picture, as a place on the screen
    std::size_t Count() const { return words.size(); }

    // Noted by a command that waits for something: after half a minute the run ends with it.
    std::string WaitsFor;

private:
    friend class ScriptPlayer;
    std::vector<std::string> words;
};

class ScriptPlayer {
public:
    // Called in each frame, before its input is read, until it answers true; then the next line begins in the same
    // frame. Who presses something waits until the game has answered.
    using Command = std::function<bool(ScriptCall&)>;
    using Print = std::function<std::string()>;  // one line of JSON

    ScriptPlayer(Engine& engine, Script script, std::filesystem::path pictures);

    // A name may have several words; the longest that fits a line is taken.
    void AddCommand(std::string name, Command run);
    void AddPrint(std::string name, Print print);

private:
    void Play();
    void Begin(const ScriptLine& line);
    void Expect(const ScriptCall& call) const;
    std::string Printed(const std::string& name) const;
    void End(int status, const std::string& message);

    Engine& engine;
    const Script script;
    const std::filesystem::path pictures;
    std::map<std::string, Command, std::less<>> commands;
    std::map<std::string, Print, std::less<>> prints;

    std::size_t next = 0;
    const Command* running = nullptr;
    ScriptCall call;
    bool wasChecked = false;
};
