// A sample save model for trying the cloud storage. The player's real progress is not kept here.
#pragma once

#include <string>

#include "base/containers/ordered_map.h"
#include "base/core/clock.h"

// Declares a small save model with defaults, nested records and a map, and the field lists through
// which it is read, written and edited. PlayerStatus is stored as its number, so the order of its
// values must stay: a saved 2 means Suspended.
enum class PlayerStatus { Active, Inactive, Suspended };

struct PlayerSaveData {
    struct Coin {
        double Amount = 1000;
    };
    struct Achievement {
        std::string AchievementId;
        bool IsUnlocked = false;
        DateTime UnlockTime{};
    };
    struct PlayerStats {
        int Experience = 0, Health = 100, Mana = 50;
    };

    // The map key is not copied into AchievementId, which stays empty here.
    PlayerSaveData() { Achievements["FirstLogin"] = {}; }

    std::string Name = "PlayerOne";
    int Level = 1;
    PlayerStatus Status = PlayerStatus::Active;
    Coin Coins;
    OrderedMap<std::string, Achievement> Achievements;
    PlayerStats Stats;
};

template <class F>
void Fields(F& f, PlayerSaveData::Coin& r) {
    f("Amount", r.Amount);
}
template <class F>
void Fields(F& f, PlayerSaveData::Achievement& r) {
    f("AchievementId", r.AchievementId);
    f("IsUnlocked", r.IsUnlocked);
    f("UnlockTime", r.UnlockTime);
}
template <class F>
void Fields(F& f, PlayerSaveData::PlayerStats& r) {
    f("Experience", r.Experience);
    f("Health", r.Health);
    f("Mana", r.Mana);
}
// These names are the keys in a stored snapshot and the path segments of an edit, such as
// Coins/Amount. A renamed member no longer finds its stored value.
template <class F>
void Fields(F& f, PlayerSaveData& r) {
    f("Name", r.Name);
    f("Level", r.Level);
    f("Status", r.Status);
    f("Coins", r.Coins);
    f("Achievements", r.Achievements);
    f("Stats", r.Stats);
}
