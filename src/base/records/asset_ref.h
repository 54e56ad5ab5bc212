// A reference to an asset by key: AssetRef<Sound> Opening. If the asset is itself a record, the reference is resolved
// after all content is loaded and works like a pointer. For pictures, sounds and the like it holds only the key.
#pragma once

#include "base/core/error.h"

#include <string>
#include <string_view>

template <class Asset>
class AssetRef {
public:
    std::string Key;

    AssetRef() = default;
    AssetRef(std::string key, const Asset* asset = nullptr) : Key(std::move(key)), asset(asset) {}

    explicit operator bool() const { return !Key.empty(); }
    friend bool operator==(const AssetRef& a, const AssetRef& b) { return a.Key == b.Key; }

    const Asset* Get() const { return asset; }  // null if empty or unresolved
    const Asset* operator->() const { return &**this; }
    const Asset& operator*() const {
        if (!asset) Fail("the asset '{}' is not there", Key);
        return *asset;
    }
    void PointAt(const Asset* value) { asset = value; }

    friend std::string ToText(const AssetRef& ref) { return ref.Key; }
    friend bool FromText(std::string_view text, AssetRef& ref) {
        ref = AssetRef(std::string(text));
        return true;
    }

private:
    const Asset* asset = nullptr;
};
