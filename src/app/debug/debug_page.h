// What testers can do in the debug panel, page by page; src/app/README.md has an example. The function that makes a
// page is called whenever somebody looks, so it may depend on what there is at that moment. Pages of one name are shown
// as one, those without options not at all.
#pragma once

#include <functional>
#include <string>
#include <string_view>
#include <type_traits>
#include <vector>

#include "base/core/error.h"
#include "base/core/the.h"
#include "base/text/text.h"

// What the first function answers is shown; the second one, if there is one, takes what a tester enters. The type of
// the value decides how: yes or no is a switch.
class DebugValue {
public:
    DebugValue() = default;

    template <class Get>
    DebugValue(Get get) : IsSwitch(std::is_same_v<std::invoke_result_t<Get>, bool>) {
        Read = [get = std::move(get)] {
            if constexpr (std::is_same_v<std::invoke_result_t<Get>, bool>) {
                return std::string(get() ? "true" : "false");
            } else if constexpr (std::is_arithmetic_v<std::invoke_result_t<Get>>) {
                return ToText(get());
            } else {
                return std::string(get());
            }
        };
    }

    template <class Get, class Set>
    DebugValue(Get get, Set set) : DebugValue(std::move(get)) {
        Write = [set = std::move(set)](std::string_view text) {
            std::decay_t<std::invoke_result_t<Get>> value{};
            if (!FromText(text, value)) Fail<ArgumentError>("'{}' does not fit", text);
            set(value);
        };
    }

    std::function<std::string()> Read;
    std::function<void(std::string_view)> Write;
    bool IsSwitch = false;
};

// A flag of the app's or the game's state.
template <class Context, class Flag>
DebugValue DebugFlag() {
    return {[] { return The<Context>().template Has<Flag>(); }, [](bool on) { The<Context>().template Set<Flag>(on); }};
}

struct DebugOption {
    std::string Name;
    std::function<void()> Run = {};  // a button
    DebugValue Value = {};           // or a value
    bool ClosesPanel = false;        // for what is to be seen in the game
};

struct DebugPage {
    std::string Name;
    std::vector<DebugOption> Options;
};
using DebugPageMaker = DebugPage (*)();
