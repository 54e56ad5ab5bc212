// A saved value of the player, with its key and its default declared in one place:
//
//   const Persistent<int> TotalClicks{"Game.Trovara.Map.{0}.TotalClicks"};
//   TotalClicks[map.Id].Set(TotalClicks[map.Id].Get() + 1);
//
// T may be a bool, number, string, time, enum, or a record with a field list.
#pragma once

#include "app/data/user_data.h"
#include "base/core/the.h"
#include "engine/store/values.h"

template <class T>
class Persistent {
public:
    explicit Persistent(std::string key, T missing = {}) : key(std::move(key)), missing(std::move(missing)) {}

    // Returns the value for one map, mode or offer: `id` replaces {0} in the key.
    Persistent operator[](std::string_view id) const { return Persistent(ReplaceFirst(key, "{0}", id), missing); }

    // Reading stores nothing, so a missing key may mean something.
    T Get() const { return GetOr(missing); }
    T GetOr(T fallback) const { return Exists() ? GetAndStore() : std::move(fallback); }
    // The first read stores the default, unless T is a record. Later versions with another default do not change it for
    // this player.
    T GetAndStore() const {
        T value = missing;
        return GetValue(The<UserData>(), key, TypeOf<T>(), &value) ? value : missing;
    }

    void Set(const T& value) const { SetValue(The<UserData>(), key, TypeOf<T>(), &value); }
    void Delete() const { The<UserData>().Delete(key); }
    bool Exists() const { return The<UserData>().Has(key); }

private:
    std::string key;
    T missing;
};
