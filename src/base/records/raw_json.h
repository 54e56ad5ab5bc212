// Any JSON value kept as unparsed text, for parts of a message that are parsed later or not at all.
#pragma once

#include <string>
#include <string_view>

struct RawJson {
    std::string Text;  // empty if the value was absent

    friend bool operator==(const RawJson&, const RawJson&) = default;
    friend std::string ToText(const RawJson& json) { return json.Text; }
    friend bool FromText(std::string_view text, RawJson& json) {
        json.Text = text;
        return true;
    }
};
