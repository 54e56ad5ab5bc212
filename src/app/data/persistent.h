// A value of the player's with its key and its default in one place:
//
//     const Persistent<int> TotalClicks{"Game.Trovara.Map.{0}.TotalClicks"};
//     TotalClicks[map.Id].Set(TotalClicks[map.Id].Get() + 1);
//
// Flags, numbers, texts, times and enumerations; also records, by their field lists.
#pragma once

#include "app/data/user_data.h"
#include "base/core/the.h"
#include "engine/store/values.h"

template <class T>
class Persistent {
public:
    explicit Persistent(std::string key, T missing = {}) : key(std::move(key)), missing(std::move(missing)) {}

    // The same value of one map, mode or offer, whose id takes the place of {0}.
    Persistent operator[](std::string_view id) const { return Persistent(ReplaceFirst(key, "{0}", id), missing); }

    T Get() const {
        T value = missing;
        return GetValue(The<UserData>(), key, TypeOf<T>(), &value) ? value : missing;
    }
    void Set(const T& value) const { SetValue(The<UserData>(), key, TypeOf<T>(), &value); }
    void Delete() const { The<UserData>().Delete(key); }
    bool Exists() const { return The<UserData>().Has(key); }  // reading a missing number, flag or text stores it

private:
    std::string key;
    T missing;
};
