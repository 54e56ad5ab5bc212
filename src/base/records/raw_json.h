// Part of a message that is read later, or never: any JSON value as its text.
#pragma once

#include <string>
#include <string_view>

struct RawJson {
    std::string Text;  // empty: there was none

    friend bool operator==(const RawJson&, const RawJson&) = default;
    friend std::string ToText(const RawJson& json) { return json.Text; }
    friend bool FromText(std::string_view text, RawJson& json) { return json.Text = text, true; }
};
