// Decides which ad unit of a format is requested, retried or shown. There are three strategies: a single unit, three
// tiers with fixed floors, and a post-bid chain.
#pragma once

#include <functional>
#include <memory>
#include <string>
#include <string_view>

class LoadCycle;
struct AdConfig;
struct AdInfo;
struct FormatUnitIds;
struct Ilrd;

class UnitChoice {
public:
    enum class Step { Load, LoadFailed, Shown };
    struct ReadyCheck {
        std::string Unit;
        bool IsReady = false;
    };
    // What may take the place of an ad that failed to display.
    struct Fallback {
        std::function<bool(const std::string& unit)> IsEligible = {};  // empty: every unit is
        bool MayWaitForLoad = false;
    };

    explicit UnitChoice(LoadCycle& cycle) : cycle(cycle) {}
    virtual ~UnitChoice() = default;

    virtual void Register() {}  // once the mediation has started
    virtual void RequestFirst() = 0;
    virtual bool StartsCycle(const std::string&) { return false; }
    virtual void Load(const std::string& unit);
    virtual void OnLoaded(const AdInfo& ad) = 0;
    virtual void MarkNotLoaded(const std::string& unit, std::string_view event) = 0;
    virtual void Retry(const std::string& unit) = 0;

    virtual ReadyCheck CheckReady() const = 0;
    virtual std::string SelectUnitToShow() const = 0;  // empty if none is ready
    virtual void LogShow(const std::string&) {}
    virtual void OnDisplayed(const std::string& unit);
    virtual void Refill(const std::string& closedUnit) = 0;
    // Returns true if the show goes on with another unit, at once or when that has loaded.
    virtual bool OnDisplayFailed(const std::string& unit, const Fallback& fallback) = 0;
    virtual void CancelPendingShow() {}

    virtual void Describe(Ilrd&, Step) {}  // adds the strategy's fields to the record of an event

protected:
    LoadCycle& cycle;
};

class SingleUnit : public UnitChoice {
public:
    SingleUnit(LoadCycle& cycle, std::string id) : UnitChoice(cycle), id(std::move(id)) {}

    void RequestFirst() override;
    void OnLoaded(const AdInfo&) override {}
    void MarkNotLoaded(const std::string&, std::string_view) override {}
    void Retry(const std::string&) override { RequestFirst(); }
    ReadyCheck CheckReady() const override;
    std::string SelectUnitToShow() const override;
    void Refill(const std::string&) override { RequestFirst(); }
    bool OnDisplayFailed(const std::string& unit, const Fallback& fallback) override;

protected:
    const std::string id;
};

// The strategy that the server's configuration asks for, for interstitials or videos. `ids` holds the units in force.
std::unique_ptr<UnitChoice> ChooseUnits(LoadCycle& cycle, const AdConfig& config, const FormatUnitIds& ids);
