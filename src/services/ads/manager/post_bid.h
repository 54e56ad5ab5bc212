// A post-bid chain: up to three ad units of one format that load one after the other. Each later unit asks for a price
// floor, which is the eCPM of the unit before it times its own multiplier. This file holds the chain's state and
// arithmetic; unit_choice.cpp drives it.
#pragma once

#include <functional>
#include <optional>
#include <string>
#include <vector>

struct FormatUnitIds;
struct Ilrd;
struct PostbidAdunitsConfig;

struct PostBidAdUnitState {
    static constexpr int Unlimited = -1;

    int Index = 0;
    std::string Id;
    std::string PostbidAdUnitName;  // as "postbid_interstitial_adunit_b"
    double LastECPM = 0;            // 0 until it has loaded
    int RetryAttempts = 0, MaxRetryCount = 1;
    int ConsecutiveFailCycles = 0, MaxConsecutiveFailCycles = 0;
    double FloorMultiplier = 0, LastLoadFloorMultiplier = 0;

    // A dynamic multiplier steps up with every fill and down with failures.
    bool DynamicMultiplierEnabled = false, PersistDynamicMultiplier = false;
    double BaseMultiplier = 0, MinMultiplier = 0, MaxMultiplier = 0, StepUp = 0, StepDown = 0;
};

struct PostBidConfig {
    bool DisableUnitAfterConsecutiveFailCycles = false, FailApplyNextCycle = false, MidMultRetries = false;
    std::vector<PostBidAdUnitState> Units;  // in the chain's order, and at least one
};

class PostBidAdUnitManager {
public:
    using Unit = PostBidAdUnitState;
    using IsReady = std::function<bool(const std::string& adUnitId)>;

    // Nothing if the section is off or has no usable slot. `chainKey` is the section's name.
    static std::optional<PostBidAdUnitManager> TryFromAdChain(const PostbidAdunitsConfig& section,
                                                              const FormatUnitIds& ids, std::string_view chainKey);

    static double NormalizeFloorMultiplier(double value);
    static std::string GetDynamicFloorMultiplierFileName(std::string_view postbidAdUnitName);

    // These return null where there is no such unit.
    Unit* GetUnit(std::string_view adUnitId);
    Unit* GetNextUnit(const Unit& unit) { return At(unit.Index + 1); }
    Unit* GetPreviousUnit(const Unit& unit) { return At(unit.Index - 1); }
    const Unit* GetAnyReadyUnit(const IsReady& isReady) const;  // the last of the chain that is ready
    Unit& GetFirstUnit() { return *At(cycleStartIndex); }       // of the next cycle

    std::optional<std::string> TryGetFloorPrice(const Unit& unit) const;  // as "12.00"
    void UpdateLastEcpm(Unit& unit, double ecpm);
    bool IsEcpmValid(const Unit& unit, double ecpm) const;  // whether it beats the unit before it

    bool HasRetryAttemptsLeft(Unit& unit);  // spends a retry or lowers the floor; call it once for each failed load
    void AddConsecutiveFailCycle(Unit& unit);
    bool IsUnitDisabledDueToConsecutiveFails(const Unit& unit) const;
    void SetCycleStartUnit(std::string_view adUnitId);
    void ResetCycle();

    // Only a dynamic unit reports its multiplier and its floor.
    void ApplyPostbidIlrdFields(Ilrd& record, const Unit& unit, double floorMultiplier, bool includeFloorEcpm) const;

    PostBidConfig Config;

private:
    Unit* At(int index);
    double PreviousEcpm(const Unit& unit) const;
    bool CountsFailCycles(const Unit& unit) const;

    int cycleStartIndex = 0;
};
