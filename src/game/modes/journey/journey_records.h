// The journey's saved progress, and its state while a day is played.
#pragma once

#include <compare>
#include <string>
#include <vector>

#include "ecs/row.h"

struct JourneyCustomerData;
struct MapJourneyData;

// A restaurant and one of its days, both counted from 0.
struct JourneyPosition {
    int MapIndex = 0, StepIndex = 0;
    friend auto operator<=>(const JourneyPosition&, const JourneyPosition&) = default;
};

struct JourneyMapStarData {
    int MapIndex = 0, StepIndex = 0, Stars = 0;
    friend bool operator==(const JourneyMapStarData&, const JourneyMapStarData&) = default;
};
struct JourneyItemUpgradeData {
    std::string ItemId;
    int Level = 0;
    friend bool operator==(const JourneyItemUpgradeData&, const JourneyItemUpgradeData&) = default;
};
struct JourneyModeUserData {
    bool FeatureUnlocked = false;
    bool HasPurchasedCurrentMap = false;
    std::vector<JourneyMapStarData> MapStarData;  // at most one for each day
    std::vector<JourneyItemUpgradeData> ItemUpgradeData;
    int CurrentMapIndex = 0, CurrentStepIndex = 0;

    JourneyPosition Position() const { return {CurrentMapIndex, CurrentStepIndex}; }
    void MoveTo(JourneyPosition position) {
        CurrentMapIndex = position.MapIndex;
        CurrentStepIndex = position.StepIndex;
    }
    friend bool operator==(const JourneyModeUserData&, const JourneyModeUserData&) = default;
};

// Present from the request of a day's map until the player leaves the day or goes on from its result. What analytics
// reports of the day, such as the customers who left, is in JourneyTracking.
struct JourneyModeBeingPlayed {
    static constexpr ecs::Row Row{.Context = In::Game,
                                  .Name = "JourneyModeBeingPlayed",
                                  .Unique = true,
                                  .Events = {{On::Added, 97}, {On::Removed, 98}}};
    const MapJourneyData* MapData = nullptr;
    JourneyPosition Day;
    int ScoreFromPricesPerPortion = 0;
    bool IsBeingPlayedFromNode = false;  // a replay, which never moves the saved position
    bool IsFinished = false;
};

// On the entity of the popup that introduces the customer.
struct JourneyNewCustomerUnlockedPopup {
    static constexpr ecs::Row Row{
        .Context = In::Game, .Name = "JourneyNewCustomerUnlockedPopup", .Events = {{On::SelfAdded, 99}}};
    const JourneyCustomerData* CustomerData = nullptr;
    int LastCompletedIndex = 0;
};

// The stars that the finished day had before this play.
struct JourneyCurrentLevelPreviousStarAmount {
    static constexpr ecs::Row Row{.Context = In::Game, .Name = "JourneyCurrentLevelPreviousStarAmount", .Unique = true};
    int Value = 0;
};

template <class F>
void Fields(F& f, JourneyMapStarData& s) {
    f("MapIndex", s.MapIndex);
    f("StepIndex", s.StepIndex);
    f("Stars", s.Stars);
}
template <class F>
void Fields(F& f, JourneyItemUpgradeData& u) {
    f("ItemId", u.ItemId);
    f("Level", u.Level);
}
template <class F>
void Fields(F& f, JourneyModeUserData& d) {
    f("FeatureUnlocked", d.FeatureUnlocked);
    f("HasPurchasedCurrentMap", d.HasPurchasedCurrentMap);
    f("MapStarData", d.MapStarData);
    f("ItemUpgradeData", d.ItemUpgradeData);
    f("CurrentMapIndex", d.CurrentMapIndex);
    f("CurrentStepIndex", d.CurrentStepIndex);
}
