// Keeps a unique record in the player's saved data. The record names its key beside its row, and its feature adds one
// system, which restores the record whenever the data is loaded and saves it whenever it changes:
//
//   struct CompassUnlocked {
//       static constexpr ecs::Row Row{.Context = In::Game, .Name = "CompassUnlocked", .Unique = true};
//       static constexpr std::string_view SavedAs = "Game.Trovara.Compass.Unlocked";
//   };
//   Add<UserDataSystem<CompassUnlocked>>();
//
// The system comes after those that change the record, so that a change is saved in its frame.
//
// A flag is saved as a bool, and any other record as its Value, which a save without the key leaves as it is declared.
#pragma once

#include "app/data/persistent.h"
#include "ecs/reactive.h"

template <class Record>
const auto& SavedValueOf() {
    if constexpr (ecs::Flag<Record>) {
        static const Persistent<bool> isSet{std::string(Record::SavedAs)};
        return isSet;
    } else {
        static const Persistent value{std::string(Record::SavedAs), Record{}.Value};
        return value;
    }
}

// For a feature that must decide itself when it restores and saves.
template <class... Records>
struct SavedRecords {
    static_assert(((Records::SavedAs.find("{0}") == std::string_view::npos) && ...),
                  "a key with {0} has a value for each map: save the record as run_counters.h does");

    static void Restore() { (RestoreOne<Records>(), ...); }
    static void Save() { (SaveOne<Records>(), ...); }
    static auto AnyChanged() { return (Added<Records>() | ...); }  // the trigger of a system that saves them

private:
    template <class Record>
    static void RestoreOne() {
        auto& context = The<ecs::ContextType<Record::Row.Context>>();
        const auto saved = SavedValueOf<Record>().Get();
        if constexpr (ecs::Flag<Record>) {
            context.template Set<Record>(saved);
        } else {
            context.Replace(Record{saved});
        }
    }
    template <class Record>
    static void SaveOne() {
        const auto& context = The<ecs::ContextType<Record::Row.Context>>();
        if constexpr (ecs::Flag<Record>) {
            SavedValueOf<Record>().Set(context.template Has<Record>());
        } else if (const Record* record = context.template Find<Record>()) {
            SavedValueOf<Record>().Set(record->Value);
        }
    }
};

template <class Record>
class UserDataSystem : public Reactive {
    using Entity = ecs::Entity<Record::Row.Context>;

public:
    UserDataSystem()
        : Reactive(Added<Record>() | Removed<Record>(), Always,
                   [](std::span<const Entity>) { SavedRecords<Record>::Save(); }) {}
    void Initialise(UserData& data) { data.WhenLoaded(life, SavedRecords<Record>::Restore); }

private:
    Scope life{"saved record"};
};
