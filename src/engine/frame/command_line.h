// The command line options; trovara --help lists them.
#pragma once

#include <filesystem>
#include <optional>
#include <span>

#include "base/core/error.h"

struct CommandLineError : Error {
    using Error::Error;
};

struct CommandLine {
    std::filesystem::path Script, Data, Designs, Pictures;
    std::optional<int> Seed;
    std::string PrintConfig;
    bool Headless = false, Gallery = false, Editor = false, Help = false, CheckContent = false, Verbose = false,
         DebugAds = false, PrintPlaces = false;
};

// Parses the arguments after the program's name. Throws a CommandLineError that describes the mistake.
CommandLine ReadCommandLine(std::span<const char* const> words);

std::string CommandLineHelp();
