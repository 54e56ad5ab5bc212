/*
 * Parses the arguments with a table. ReadCommandLine looks up each word in Options and lets the
 * row's Take function write into the CommandLine; CommandLineHelp prints the same rows, so a new
 * row is accepted and documented at once. Any mistake ends in a CommandLineError.
 */
#include "engine/frame/command_line.h"

#include <algorithm>
#include <functional>
#include <string_view>

#include "base/text/text.h"

namespace {

// Value is the placeholder shown in the help, and its being empty is what makes the option a
// switch. Take is a plain function pointer, so the lambdas in the table cannot capture anything.
struct Option {
    std::string_view Name, Value;  // without a value it is a switch
    std::string_view Description;
    void (*Take)(CommandLine&, std::string_view value);
};

void TakeSeed(CommandLine& line, std::string_view value) {
    std::int64_t seed = 0;
    // Reading into 64 bits lets 2147483648 be recognised as too large, and makes the cast to int
    // below exact.
    if (!FromText(value, seed) || seed < 0 || seed > INT32_MAX) {
        Fail<CommandLineError>("--seed needs a whole number from 0 to {}, not '{}'", INT32_MAX, value);
    }
    line.Seed = static_cast<int>(seed);
}

// The help lists the rows in this order.
constexpr Option Options[] = {
    {"--script", "FILE", "plays what the file says, then ends", [](auto& line, auto value) { line.Script = value; }},
    {"--headless", "", "plays the script without a window", [](auto& line, auto) { line.Headless = true; }},
    {"--data", "DIR", "keeps the player's progress there", [](auto& line, auto value) { line.Data = value; }},
    {"--pictures", "DIR", "saves the script's pictures there, not in build/script-pictures",
     [](auto& line, auto value) { line.Pictures = value; }},
    {"--seed", "N", "the same number gives the same game", TakeSeed},
    {"--gallery", "", "shows what the engine draws, moves and plays", [](auto& line, auto) { line.Gallery = true; }},
    {"--editor", "", "opens the level editor", [](auto& line, auto) { line.Editor = true; }},
    {"--designs", "DIR", "reads and saves edited level designs there",
     [](auto& line, auto value) { line.Designs = value; }},
    {"--print-config", "NAME", "shows a configuration; the name \"all\" shows every one",
     [](auto& line, auto value) { line.PrintConfig = value; }},
    {"--print-places", "", "lists the order in which events are told",
     [](auto& line, auto) { line.PrintPlaces = true; }},
    {"--check-content", "", "tells what is wrong with the content", [](auto& line, auto) { line.CheckContent = true; }},
    {"--debug-ads", "", "replaces each ad by a pause of one second that succeeds",
     [](auto& line, auto) { line.DebugAds = true; }},
    {"--verbose", "", "logs more, also how long each step of the start took",
     [](auto& line, auto) { line.Verbose = true; }},
    {"--help", "", "shows this", [](auto& line, auto) { line.Help = true; }},
};

}  // namespace

std::string CommandLineHelp() {
    std::string help = "trovara, a game of hidden things\nusage: trovara [option]...\n";
    for (const Option& option : Options) {
        // Name and placeholder are padded to 21 columns, so the descriptions line up: "--seed N"
        // gets 13 more spaces.
        help += fmt::format("  {:<21} {}\n", fmt::format("{} {}", option.Name, option.Value), option.Description);
    }
    return help;
}

CommandLine ReadCommandLine(std::span<const char* const> words) {
    CommandLine line;
    for (std::size_t i = 0; i < words.size(); ++i) {
        const std::string_view word = words[i];
        // Only a whole word matches, so "--seed=5" is refused.
        const Option* option = std::ranges::find(Options, word, &Option::Name);
        if (option == std::end(Options)) Fail<CommandLineError>("'{}' is no option; --help lists them", word);
        if (option->Value.empty()) {
            option->Take(line, {});
        } else if (i + 1 < words.size() && !std::string_view(words[i + 1]).starts_with("--")) {
            // Steps over the value so that the loop does not read it as an option. A word that
            // starts with "--" is not taken as a value: "--script --headless" reports a missing
            // value.
            option->Take(line, words[++i]);
        } else {
            Fail<CommandLineError>("{} needs a value: {} {}", word, word, option->Value);
        }
    }
    // Checked after the loop, so the two options may come in either order.
    if (line.Headless && line.Script.empty()) {
        Fail<CommandLineError>("--headless needs a script to play: --script FILE --headless");
    }
    return line;
}
