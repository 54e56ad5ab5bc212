// The pages of the debug panel; src/app/README.md has an example. A page is rebuilt whenever it is shown, so it may
// depend on the current state. Pages with the same name are merged, and empty pages are hidden.
#pragma once

#include <functional>
#include <string>
#include <string_view>
#include <type_traits>
#include <vector>

#include "base/core/error.h"
#include "base/core/the.h"
#include "base/text/text.h"

// A value in the debug panel, made of a getter and an optional setter. A bool is shown as a switch.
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
            if constexpr (std::is_same_v<decltype(value), std::string>) {
                value = text;
            } else if (!FromText(text, value)) {
                Fail<ArgumentError>("'{}' does not fit", text);
            }
            set(value);
        };
    }

    std::function<std::string()> Read;
    std::function<void(std::string_view)> Write;
    bool IsSwitch = false;
};

// A switch for a flag record of a context.
template <class Context, class Flag>
DebugValue DebugFlag() {
    return {[] { return The<Context>().template Has<Flag>(); }, [](bool on) { The<Context>().template Set<Flag>(on); }};
}

struct DebugOption {
    std::string Name;
    std::function<void()> Run = {};  // set for a button
    DebugValue Value = {};           // set for a value
    bool ClosesPanel = false;        // for options whose effect is seen in the game
};

struct DebugPage {
    std::string Name;
    std::vector<DebugOption> Options;
};
using DebugPageMaker = DebugPage (*)();
