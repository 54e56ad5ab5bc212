/*
 * Keeps a chain of up to three ad units in which each later unit must earn more than the one
 * before it. The floor of a unit is its multiplier times the last eCPM of its predecessor; a load
 * raises a dynamic multiplier and failures lower it, within its bounds. TryFromAdChain builds the
 * chain from the configuration, and the caller then reports loads through UpdateLastEcpm and asks
 * HasRetryAttemptsLeft after failures. Both change the unit's counters, so each outcome should be
 * reported once.
 */
#include "services/ads/manager/post_bid.h"

#include <algorithm>
#include <cmath>

#include "base/text/text.h"
#include "engine/store/store.h"
#include "services/ads/manager/ad_reports.h"
#include "services/ads/manager/ad_unit_ids.h"
#include "services/publisher/ad_config.h"

namespace {

using Unit = PostBidAdUnitState;

double Normalized(double value) { return PostBidAdUnitManager::NormalizeFloorMultiplier(value); }

// The bounds are rounded like the value, so a result at a bound compares equal to it. With bounds
// 0.8 and 1.5, 1.23456 becomes 1.2346 and 1.62 becomes 1.5.
double ClampFloorMultiplier(double value, const Unit& unit) {
    return std::clamp(Normalized(value), Normalized(unit.MinMultiplier), Normalized(unit.MaxMultiplier));
}

// A slot that fails this test still joins the chain, but with a fixed multiplier.
bool IsDynamicMultiplierConfigValid(const PostbidAdunitConfig& slot) {
    return slot.MinMultiplier > 0 && slot.MinMultiplier < slot.MaxMultiplier && slot.StepUp > 0 && slot.StepDown > 0;
}

// Compares at four decimals, so that a tiny floating-point remainder above the minimum does not
// count as room for another step down.
bool IsAboveMinMultiplier(const Unit& unit) {
    return Normalized(unit.FloorMultiplier) > Normalized(unit.MinMultiplier);
}

// A stored value that makes no sense is cleared.
std::optional<double> TryLoadPersistedFloorMultiplier(const Unit& unit) {
    const std::string file = PostBidAdUnitManager::GetDynamicFloorMultiplierFileName(unit.PostbidAdUnitName);
    const std::optional<std::string> text = The<Store>().ReadFile(file);
    if (!text) return {};
    double value = 0;
    if (FromText(Trimmed(*text), value) && value >= unit.MinMultiplier && value <= unit.MaxMultiplier) return value;
    The<Store>().WriteFile(file, "");
    return {};
}

// A negative `step` lowers the multiplier. The file is written even if clamping left the value
// unchanged.
void StepFloorMultiplier(Unit& unit, double step) {
    if (!unit.DynamicMultiplierEnabled) return;
    unit.FloorMultiplier = ClampFloorMultiplier(unit.FloorMultiplier + step, unit);
    if (!unit.PersistDynamicMultiplier) return;
    The<Store>().WriteFile(PostBidAdUnitManager::GetDynamicFloorMultiplierFileName(unit.PostbidAdUnitName),
                           ToText(unit.FloorMultiplier));
}

// Returns false, and starts the count anew, once the budget is used up.
bool SpendRetry(Unit& unit) {
    // With a maximum of 2, the first two calls return true and the third returns false and sets
    // the count to 0.
    const bool isLeft = unit.MaxRetryCount == Unit::Unlimited || unit.RetryAttempts < unit.MaxRetryCount;
    unit.RetryAttempts = isLeft ? unit.RetryAttempts + 1 : 0;
    return isLeft;
}

struct PostbidResolvedUnit {
    PostbidAdunitConfig Slot;
    std::string AdUnitId, PostbidAdUnitName;
};

Unit MakeUnit(int index, const PostbidResolvedUnit& resolved, const PostbidAdunitsConfig& section) {
    const PostbidAdunitConfig& slot = resolved.Slot;
    Unit unit{.Index = index, .Id = resolved.AdUnitId, .PostbidAdUnitName = resolved.PostbidAdUnitName};
    // A negative setting means no limit, while 0 is raised to 1, so a limited unit gets at least
    // one retry.
    unit.MaxRetryCount = slot.MaxRetry < 0 ? Unit::Unlimited : std::max(slot.MaxRetry, 1);
    if (section.DisableUnitAfterConsecutiveFailCycles) {
        unit.MaxConsecutiveFailCycles = index == 0 ? Unit::Unlimited : slot.MaxConsecutiveFailCycles;
    }
    unit.FloorMultiplier = std::max(slot.Multiplier, 0.0);
    // The first unit has no predecessor whose eCPM could be multiplied, so it stays fixed whatever
    // its slot says.
    if (index == 0 || !IsDynamicMultiplierConfigValid(slot)) return unit;

    unit.DynamicMultiplierEnabled = true;
    unit.PersistDynamicMultiplier = section.PersistDynamicMultiplier;
    unit.BaseMultiplier = unit.FloorMultiplier;
    unit.MinMultiplier = slot.MinMultiplier;
    unit.MaxMultiplier = slot.MaxMultiplier;
    unit.StepUp = slot.StepUp;
    unit.StepDown = slot.StepDown;
    // The bounds must be set by now, because a stored value outside them is rejected and cleared.
    const auto persisted = unit.PersistDynamicMultiplier ? TryLoadPersistedFloorMultiplier(unit) : std::nullopt;
    unit.FloorMultiplier = ClampFloorMultiplier(persisted.value_or(unit.BaseMultiplier), unit);
    return unit;
}

std::string Describe(const Unit& unit) {
    const std::string multiplier =
        unit.DynamicMultiplierEnabled
            ? fmt::format("dynamic base={},min={},max={},stepUp={},stepDown={}", unit.BaseMultiplier,
                          unit.MinMultiplier, unit.MaxMultiplier, unit.StepUp, unit.StepDown)
            : fmt::format("mult={}", unit.FloorMultiplier);
    return fmt::format("[{}]{}({},maxRetry={},maxConsecFail={})", unit.Index, unit.Id, multiplier, unit.MaxRetryCount,
                       unit.MaxConsecutiveFailCycles);
}

}  // namespace

std::optional<PostBidAdUnitManager> PostBidAdUnitManager::TryFromAdChain(const PostbidAdunitsConfig& section,
                                                                         const FormatUnitIds& ids,
                                                                         std::string_view chainKey) {
    std::vector<PostbidResolvedUnit> resolved;
    const auto resolve = [&](const std::optional<PostbidAdunitConfig>& slot, const std::string& id, char letter) {
        if (!slot || !slot->Enabled || id.empty()) return;
        resolved.push_back({*slot, id, fmt::format("{}_adunit_{}", chainKey, letter)});
    };
    resolve(section.AdunitA, ids.PostbidA, 'a');
    resolve(section.AdunitB, ids.PostbidB, 'b');
    resolve(section.AdunitC, ids.PostbidC, 'c');
    if (!section.Enabled || resolved.empty()) return {};
    // The sort is stable, so slots with equal Order keep the sequence a, b, c: orders 2, 1, 2 give
    // b, a, c.
    std::ranges::stable_sort(resolved, {}, [](const PostbidResolvedUnit& unit) { return unit.Slot.Order; });

    PostBidAdUnitManager chain;
    chain.Config = {.DisableUnitAfterConsecutiveFailCycles = section.DisableUnitAfterConsecutiveFailCycles,
                    .FailApplyNextCycle = section.FailApplyNextCycle,
                    .MidMultRetries = section.MidMultRetries,
                    .Units = {}};
    std::vector<Unit>& units = chain.Config.Units;
    std::string described;
    for (const PostbidResolvedUnit& unit : resolved) {
        // The size before the insertion becomes the Index, which therefore equals the position in
        // Units. At and PreviousEcpm depend on that, so the units must not be reordered later.
        units.push_back(MakeUnit(static_cast<int>(units.size()), unit, section));
        described += (described.empty() ? "" : ", ") + Describe(units.back());
    }
    LogAds(PostBidTag, "Floor units (persist_dynamic_multiplier={}, fail_apply_next_cycle={}, mid_mult_retries={}): {}",
           TrueOrFalse(section.PersistDynamicMultiplier), TrueOrFalse(section.FailApplyNextCycle),
           TrueOrFalse(section.MidMultRetries), described);
    return chain;
}

double PostBidAdUnitManager::NormalizeFloorMultiplier(double value) {
    constexpr double FourDecimals = 10'000;
    return value <= 0 ? value : std::round(value * FourDecimals) / FourDecimals;
}

// For example, "postbid_x_adunit_b" gives "postbid_dynamic_multiplier_x_b". A change to this
// scheme would orphan the multipliers already stored.
std::string PostBidAdUnitManager::GetDynamicFloorMultiplierFileName(std::string_view name) {
    constexpr std::string_view Prefix = "postbid_";
    if (name.starts_with(Prefix)) name.remove_prefix(Prefix.size());
    return "postbid_dynamic_multiplier_" + ReplaceAll(std::string(name), "_adunit_", "_");
}

Unit* PostBidAdUnitManager::At(int index) {
    return index >= 0 && index < std::ssize(Config.Units) ? &Config.Units[static_cast<std::size_t>(index)] : nullptr;
}

Unit* PostBidAdUnitManager::GetUnit(std::string_view adUnitId) {
    const auto found = std::ranges::find(Config.Units, adUnitId, &Unit::Id);
    return found == Config.Units.end() ? nullptr : &*found;
}

// Searches from the end, since a later unit is held to a higher price than those before it.
const Unit* PostBidAdUnitManager::GetAnyReadyUnit(const IsReady& isReady) const {
    const auto found =
        std::find_if(Config.Units.rbegin(), Config.Units.rend(), [&](const Unit& unit) { return isReady(unit.Id); });
    return found == Config.Units.rend() ? nullptr : &*found;
}

double PostBidAdUnitManager::PreviousEcpm(const Unit& unit) const {
    return unit.Index == 0 ? 0 : Config.Units[static_cast<std::size_t>(unit.Index - 1)].LastECPM;
}

// A multiplier of 1.2 over a previous eCPM of 5 gives "6.00". Without a positive product there is
// no floor, which is the case for the first unit.
std::optional<std::string> PostBidAdUnitManager::TryGetFloorPrice(const Unit& unit) const {
    const double price = Normalized(unit.FloorMultiplier) * PreviousEcpm(unit);
    if (price <= 0) return {};
    return FormatValue(price, "0.00");
}

// An unusable eCPM leaves everything as it was, including the failure counts.
void PostBidAdUnitManager::UpdateLastEcpm(Unit& unit, double ecpm) {
    if (!std::isfinite(ecpm) || ecpm <= 0) return;
    unit.LastECPM = ecpm;
    unit.RetryAttempts = 0;
    unit.ConsecutiveFailCycles = 0;
    StepFloorMultiplier(unit, unit.StepUp);
    LogAds(PostBidTag, "Updated eCPM: unit[{}] {}: {:.4f}", unit.Index, unit.Id, ecpm);
}

// The comparison is strict: after a previous eCPM of 5, another 5 is not valid but 5.01 is.
bool PostBidAdUnitManager::IsEcpmValid(const Unit& unit, double ecpm) const {
    return unit.Index == 0 || (PreviousEcpm(unit) > 0 && PreviousEcpm(unit) < ecpm);
}

// Also spends the attempt it reports on. Take multiplier 1.2, minimum 1.0, step down 0.1, two
// retries and both Config options off: two failures lower the multiplier to 1.1 and 1.0, two more
// use up the retries, and the fifth returns false.
bool PostBidAdUnitManager::HasRetryAttemptsLeft(Unit& unit) {
    if (unit.Index == 0) {
        ++unit.RetryAttempts;
        return true;
    }
    if (!unit.DynamicMultiplierEnabled || !IsAboveMinMultiplier(unit)) return SpendRetry(unit);
    // Spends the retries at the present multiplier before lowering it; with unlimited retries it
    // is never lowered.
    if (Config.MidMultRetries && SpendRetry(unit)) return true;

    StepFloorMultiplier(unit, -unit.StepDown);
    // The lowered multiplier is kept, but this cycle ends for the unit.
    if (Config.FailApplyNextCycle) return false;
    unit.RetryAttempts = 0;
    return true;
}

bool PostBidAdUnitManager::CountsFailCycles(const Unit& unit) const {
    return Config.DisableUnitAfterConsecutiveFailCycles && unit.Index > 0 && unit.MaxConsecutiveFailCycles >= 0;
}

void PostBidAdUnitManager::AddConsecutiveFailCycle(Unit& unit) {
    if (!CountsFailCycles(unit)) return;
    ++unit.ConsecutiveFailCycles;
    LogAds(PostBidTag, "Unit[{}] {} consecutive fail cycles: {}/{}", unit.Index, unit.Id, unit.ConsecutiveFailCycles,
           unit.MaxConsecutiveFailCycles);
}

// A limit of 0 disables the unit before its first failure; a negative one never does.
bool PostBidAdUnitManager::IsUnitDisabledDueToConsecutiveFails(const Unit& unit) const {
    return CountsFailCycles(unit) && unit.ConsecutiveFailCycles >= unit.MaxConsecutiveFailCycles;
}

void PostBidAdUnitManager::SetCycleStartUnit(std::string_view adUnitId) {
    const Unit* unit = GetUnit(adUnitId);
    if (!unit) return;
    cycleStartIndex = unit->Index;
    LogAds(PostBidTag, "Next cycle will start from unit[{}] {}", unit->Index, unit->Id);
}

// Leaves the consecutive failures, the multipliers and the start index alone, as they carry over
// between cycles.
void PostBidAdUnitManager::ResetCycle() {
    for (Unit& unit : Config.Units) unit.RetryAttempts = 0;
    LogAds(PostBidTag, "Cycle reset. Start index = {}", cycleStartIndex);
}

// The multiplier is a parameter because the unit's own may have been stepped since the load being
// reported. A previous eCPM of 5 and a multiplier of 1.25 record a floor of 6.25.
void PostBidAdUnitManager::ApplyPostbidIlrdFields(Ilrd& record, const Unit& unit, double floorMultiplier,
                                                  bool includeFloorEcpm) const {
    record.AdUnitName = unit.PostbidAdUnitName;
    if (!unit.DynamicMultiplierEnabled || floorMultiplier <= 0) return;
    record.FloorMultiplier = Normalized(floorMultiplier);
    if (!includeFloorEcpm || PreviousEcpm(unit) <= 0) return;
    record.PreviousEcpm = PreviousEcpm(unit);
    record.FloorEcpm = PreviousEcpm(unit) * *record.FloorMultiplier;
}
