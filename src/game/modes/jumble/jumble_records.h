// The state of a jumble run, and the tags of the items on its board. Nothing of it is saved.
#pragma once

#include <cstdint>
#include <map>
#include <string>
#include <vector>

#include "game/map/map_queries.h"

enum class JumbleStateType {
    Inactive = -1,
    StartNewGame,
    StageStepCalculation,
    StageStepInProgress,   // only now do taps count
    StageStepCompletedUI,  // play waits for a popup
    BoardReshuffle,
    GameOver,  // never entered: a run ends with the level timer
    Reset,
};

enum class JumbleCollectionRequirementType { Category = 1, ItemName = 2 };

struct JumbleStageStepRequirement {
    std::string CategoryOrItemName;
    int AmountLeftToCollect = 0;

    bool IsRequirementCompleted() const { return AmountLeftToCollect < 1; }
    friend bool operator==(const JumbleStageStepRequirement&, const JumbleStageStepRequirement&) = default;
};

// --- items

struct JumbleItemCategory {
    static constexpr ecs::Row Row{.Context = In::Game, .Name = "TrovaraJumbleItemCategory"};
    std::vector<std::string> ListOfCategories;
};

struct JumbleItemUniqueName {
    static constexpr ecs::Row Row{.Context = In::Game, .Name = "TrovaraJumbleItemUniqueName"};
    std::string Value;
};

// The item shrinks away before a reshuffle.
struct JumbleItemOutro {
    static constexpr ecs::Row Row{
        .Context = In::Game, .Name = "TrovaraJumbleItemOutro", .Events = {{On::SelfAdded, 210}}};
    float Delay = 0, Duration = 0;
};

struct JumbleWrongItemClicked {
    static constexpr ecs::Row Row{
        .Context = In::Game, .Name = "JumbleWrongItemClicked", .Events = {{On::SelfAdded, 107}}};
};

inline constexpr auto UncollectedJumbleItemsWithCategoriesMatcher =
    All<Collectable, JumbleItemCategory>().None<Destroyed, Collected>();
inline constexpr auto UncollectedJumbleItemsWithItemNameMatcher =
    All<Collectable, JumbleItemUniqueName>().None<Destroyed, Collected>();
inline constexpr auto JumbleItemsMatcher = Any<JumbleItemCategory, JumbleItemUniqueName>().None<Destroyed>();
inline constexpr auto UncollectedJumbleItemsMatcher =
    Any<JumbleItemCategory, JumbleItemUniqueName>().None<Destroyed, Collected>();

// --- the run

// What the board offered when the current step was drawn.
struct JumbleAvailableCategoriesOnMap {
    static constexpr ecs::Row Row{.Context = In::Game, .Name = "JumbleAvailableCategoriesOnMap", .Unique = true};
    std::map<std::string, int> CategoryAndAmountOnMapPair;
};

struct JumbleAvailableItemNamesOnMap {
    static constexpr ecs::Row Row{.Context = In::Game, .Name = "JumbleAvailableItemNamesOnMap", .Unique = true};
    std::vector<std::string> AvailableItemNames;  // one for each item, so a name may repeat
};

struct JumbleCurrentStage {
    static constexpr ecs::Row Row{
        .Context = In::Game, .Name = "JumbleCurrentStage", .Unique = true, .Events = {{On::Added, 102}}};
    int CurrentStageIndex = 0;
};

struct JumbleCurrentStageStep {
    static constexpr ecs::Row Row{
        .Context = In::Game, .Name = "JumbleCurrentStageStep", .Unique = true, .Events = {{On::Added, 103}}};
    // It drops when a step is completed and again when the next begins: the two steps of a stage run with 2 and 0.
    int LeftStepsToCompleteStage = 0;
    int TotalAmountOfStepsOnStage = 0;
    std::vector<JumbleStageStepRequirement> StepRequirements;
};

struct JumbleGameState {
    static constexpr ecs::Row Row{.Context = In::Game,
                                  .Name = "JumbleGameState",
                                  .Unique = true,
                                  .Events = {{On::Added, 104}, {On::Removed, 105}}};
    JumbleStateType Value = JumbleStateType::Inactive;
};

struct JumbleScore {
    static constexpr ecs::Row Row{
        .Context = In::Game, .Name = "JumbleScore", .Unique = true, .Events = {{On::Added, 106}}};
    int PreviousScore = 0, CurrentScore = 0;
};

struct JumbleLastInterstitialShownTime {
    static constexpr ecs::Row Row{
        .Context = In::Game, .Name = "JumbleLastInterstitialShownTime", .Unique = true, .EndsWithMap = true};
    std::int64_t Value = 0;  // Unix seconds
};

// In world units. A run keeps the board with which it began, even if the screen turns.
struct JumbleBoardSize {
    static constexpr ecs::Row Row{.Context = In::Game, .Name = "JumbleBoardSize", .Unique = true, .EndsWithMap = true};
    Vec2 Value;
};

struct JumbleTutorialCompleted {
    static constexpr ecs::Row Row{
        .Context = In::Game, .Name = "JumbleTutorialCompleted", .Unique = true, .EndsWithMap = true};
};

// --- views

struct JumbleBackground {
    static constexpr ecs::Row Row{.Context = In::Game, .Name = "JumbleBackground", .Events = {{On::SelfRemoved, 101}}};
};

// Play waits while a popup with one of these two flags exists.
struct JumbleUIStageCompleted {
    static constexpr ecs::Row Row{.Context = In::Game, .Name = "JumbleUIStageCompleted"};
};
struct JumbleUIStepCompleted {
    static constexpr ecs::Row Row{.Context = In::Game, .Name = "JumbleUIStepCompleted"};
};
