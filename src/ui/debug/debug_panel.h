// The debug panel for testers. F1, or holding three fingers for a second, toggles it; the game keeps running.
// src/program/debug_pages.cpp lists its pages, and app/debug/debug_page.h shows how to write one.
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

    std::vector<DebugPage> Pages() const;  // rebuilt on every call
    void Use(const DebugOption& option, std::string_view value = {});

    std::string OpenPage;  // remembered while the panel is closed

private:
    const std::vector<DebugPageMaker> makers;
    float threeFingers = 0;  // seconds for which three fingers have been held
    Provide<DebugPanel> here{*this};
};

void AddDebugPanelView(Interface& interface);
void AddDebugCommands(ScriptPlayer& player);
