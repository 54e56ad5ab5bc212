// The debug panel, by which testers drive the game: F1, or three fingers that rest for a second, open and close it. The
// game goes on above it. What it offers stands in src/program/debug_pages.cpp; how a feature adds to it, in
// app/debug/debug_page.h.
#pragma once

#include <string>
#include <string_view>
#include <vector>

#include "app/debug/debug_page.h"
#include "base/core/the.h"

class Clock;
class Input;
class Interface;
class ScriptPlayer;

class DebugPanel {
public:
    explicit DebugPanel(std::vector<DebugPageMaker> makers) : makers(std::move(makers)) {}

    void Execute(const Input& input, const Clock& clock);
    void Toggle();
    void Close();

    std::vector<DebugPage> Pages() const;  // as they are now
    void Use(const DebugOption& option, std::string_view value = {});

    std::string OpenPage;  // the same one when the panel is opened again

private:
    const std::vector<DebugPageMaker> makers;
    float threeFingers = 0;  // so many seconds
    Provide<DebugPanel> here{*this};
};

void AddDebugPanelView(Interface& interface);
void AddDebugCommands(ScriptPlayer& player);
