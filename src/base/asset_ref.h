// An asset named by a record: AssetRef<Sound> Opening. Holds the key only; what it stands for is loaded when needed.
#pragma once

#include <string>
#include <string_view>

template <class Asset>
struct AssetRef {
    std::string Key;

    explicit operator bool() const { return !Key.empty(); }
    friend bool operator==(const AssetRef&, const AssetRef&) = default;
    friend std::string ToText(const AssetRef& ref) { return ref.Key; }
    friend bool FromText(std::string_view text, AssetRef& ref) { return ref.Key = text, true; }
};
