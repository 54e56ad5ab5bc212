/*
 * Turns load, failure, display and close events into the next ad request, for a single unit, three
 * tiers or a post-bid chain. ChooseUnits picks the strategy, which then calls back into the
 * LoadCycle it holds to request units, ask for readiness and show them. The tiers keep their own
 * loaded flags, while the chain leaves prices and retries to PostBidAdUnitManager and asks the
 * cycle what is ready. A chain can also hold one pending show, which a later load or a failed load
 * resolves.
 */
#include "services/ads/manager/unit_choice.h"

#include <algorithm>
#include <array>

#include "app/config/config.h"
#include "services/ads/manager/ad_unit_ids.h"
#include "services/ads/manager/load_cycle.h"
#include "services/ads/manager/post_bid.h"
#include "services/publisher/ad_config.h"

void UnitChoice::Load(const std::string& unit) { cycle.Kit.Load(cycle.Row.Format, unit); }
// By default a displayed ad counts as used up. This reaches the strategy's own MarkNotLoaded, so
// the tiers clear their flag here, while the chain overrides the whole method.
void UnitChoice::OnDisplayed(const std::string& unit) { MarkNotLoaded(unit, cycle.Row.Shown); }

// --- A single unit

void SingleUnit::RequestFirst() { cycle.Request(id); }
UnitChoice::ReadyCheck SingleUnit::CheckReady() const { return {id, cycle.IsReady(id)}; }
std::string SingleUnit::SelectUnitToShow() const { return cycle.IsReady(id) ? id : ""; }

// The unit has no alternative, so it is requested again and false tells the caller that this show
// is over.
bool SingleUnit::OnDisplayFailed(const std::string&, const Fallback&) {
    RequestFirst();
    return false;
}

namespace {

// The manager retries by itself where several units take turns.
void DisableAutoRetries(LoadCycle& cycle, const std::string& unit) {
    cycle.Kit.SetExtraParameter(cycle.Row.Format, unit, "disable_auto_retries", "true");
}

// --- Three tiers, whose floors are set in the mediation's account

class TierUnits : public UnitChoice {
public:
    TierUnits(LoadCycle& cycle, const TierUnitIds& ids)
        : UnitChoice(cycle), tiers{{{ids.High, "high"}, {ids.Mid, "mid"}, {ids.Normal, "normal"}}} {}

    void Register() override {
        for (const Tier& tier : tiers) DisableAutoRetries(cycle, tier.Id);
    }

    void RequestFirst() override {
        LogAds(Tag, "First Request - high");
        Request(High);
    }

    bool StartsCycle(const std::string& unit) override { return IndexOf(unit) == High; }

    // A load walks down the tiers: high asks for mid, mid asks for normal, and normal ends the
    // walk. An unknown unit has index 3, so it sets no flag and requests nothing.
    void OnLoaded(const AdInfo& ad) override {
        const std::size_t index = IndexOf(ad.AdUnitIdentifier);
        LogAds(Tag, "{} ad unit id : {}", cycle.Row.Loaded, ad.AdUnitIdentifier);
        if (index < tiers.size()) tiers[index].IsLoaded = true;
        if (index >= Normal) return;
        LogAds(Tag, "{} {}", cycle.Row.Loaded, index == High ? "high.. request mid" : "mid.. request norm");
        Request(index + 1);
    }

    void MarkNotLoaded(const std::string& unit, std::string_view event) override {
        LogAds(Tag, "{} ad unit id : {}", event, unit);
        if (const std::size_t index = IndexOf(unit); index < tiers.size()) tiers[index].IsLoaded = false;
    }

    // A failure also moves one tier down, but normal wraps around to high. An unknown unit, with
    // index 3, starts again at high too.
    void Retry(const std::string& unit) override {
        const std::size_t index = IndexOf(unit);
        Request(index < Normal ? index + 1 : High);
    }

    // Looks only at the highest tier whose flag is set and lets the cycle confirm it.
    // SelectUnitToShow ignores the flags and asks the cycle about each tier in turn, so the two
    // can name different units.
    ReadyCheck CheckReady() const override {
        const auto loaded = std::ranges::find_if(tiers, &Tier::IsLoaded);
        return loaded == tiers.end() ? ReadyCheck{} : ReadyCheck{loaded->Id, cycle.IsReady(loaded->Id)};
    }

    std::string SelectUnitToShow() const override {
        const auto ready = std::ranges::find_if(tiers, [this](const Tier& tier) { return cycle.IsReady(tier.Id); });
        return ready == tiers.end() ? "" : ready->Id;
    }

    void LogShow(const std::string& unit) override {
        // The unit must be one of the three tiers, because its index is used unchecked.
        LogAds(Tag, "{}, {}", cycle.Row.ShowLog, tiers[IndexOf(unit)].Name);
    }

    void Refill(const std::string& closedUnit) override {
        MarkNotLoaded(closedUnit, cycle.Row.Closed);
        Request(High);
    }

    // Nothing is shown in place of the failed ad, hence false. A failed high tier is followed by a
    // request for mid, and a failure of the others by one for high.
    bool OnDisplayFailed(const std::string& unit, const Fallback&) override {
        MarkNotLoaded(unit, cycle.Row.DisplayFailed);
        Request(IndexOf(unit) == High ? Mid : High);
        return false;
    }

private:
    static constexpr std::string_view Tag = "Bidfloor test: ";
    static constexpr std::size_t High = 0, Mid = 1, Normal = 2;

    // The flag follows the load, display and close events. It is the strategy's own record and
    // does not replace the cycle's answer on readiness.
    struct Tier {
        std::string Id;
        std::string_view Name;
        bool IsLoaded = false;
    };

    std::size_t IndexOf(const std::string& unit) const {  // beyond Normal for any other unit
        return static_cast<std::size_t>(std::ranges::find(tiers, unit, &Tier::Id) - tiers.begin());
    }
    void Request(std::size_t tier) { cycle.Request(tiers[tier].Id); }

    std::array<Tier, 3> tiers;
};

// --- A post-bid chain

class PostBidUnits : public UnitChoice {
public:
    PostBidUnits(LoadCycle& cycle, PostBidAdUnitManager chain)
        : UnitChoice(cycle), chain(std::move(chain)), isRewarded(cycle.Row.Format == AdFormat::Rewarded) {}

    void Register() override {
        for (const Unit& unit : chain.Config.Units) DisableAutoRetries(cycle, unit.Id);
    }

    void RequestFirst() override { cycle.Request(chain.GetFirstUnit().Id); }
    bool StartsCycle(const std::string& unit) override { return unit == chain.Config.Units.front().Id; }

    void Load(const std::string& id) override {
        Unit* const unit = chain.GetUnit(id);
        // The floor has to be set on the unit before the base class starts the load, or the
        // request would go out with the earlier one. If the previous unit loaded at 10.00 and this
        // one multiplies by 1.2, it asks for 12.00. Without a price the unit loads with its
        // parameters untouched.
        if (const auto price = unit ? chain.TryGetFloorPrice(*unit) : std::nullopt) {
            // Kept apart because FloorMultiplier may change between this load and the show, and
            // Describe needs the value that this load used.
            unit->LastLoadFloorMultiplier = PostBidAdUnitManager::NormalizeFloorMultiplier(unit->FloorMultiplier);
            cycle.Kit.SetExtraParameter(cycle.Row.Format, id, Config<AdUnitIds>().PriceFloorKey, *price);
            LogAds(PostBidTag, "Applied {} eCPM floor: unit {} : {}$", isRewarded ? "rewarded" : "interstitial", id,
                   *price);
        }
        UnitChoice::Load(id);
    }

    void OnLoaded(const AdInfo& ad) override {
        Unit* const unit = chain.GetUnit(ad.AdUnitIdentifier);
        if (!unit) return;
        // Must be read before ShowPending, which clears pendingShow. The answer is needed again at
        // the end, where an awaited unit does not request the next one.
        const bool wasAwaited = pendingShow == unit->Id;
        if (wasAwaited) {
            LogAds(PostBidTag, "{} pending show: unit {} loaded. Showing now", FormatName(), unit->Id);
            ShowPending(*unit);
        }
        // A price that does not beat the previous unit is only logged. It is still stored below
        // and the chain still goes on.
        if (!chain.IsEcpmValid(*unit, ad.Ecpm())) {
            LogAds(PostBidTag, "{}eCPM dropped. unit[{}] {:.2f} <= prev {:.2f}", isRewarded ? "Rewarded " : "",
                   unit->Index, ad.Ecpm(), chain.GetPreviousUnit(*unit)->LastECPM);
        }
        // Comes before RequestNext, because the next unit's floor is computed from this eCPM.
        chain.UpdateLastEcpm(*unit, ad.Ecpm());
        if (!wasAwaited) RequestNext(*unit);
    }

    void MarkNotLoaded(const std::string&, std::string_view) override {}  // the chain asks the kit instead

    void Retry(const std::string& id) override {
        Unit* const unit = chain.GetUnit(id);
        if (!unit) {
            // A unit outside the chain has no retry state, so the chain just makes sure that its
            // first unit is ready or requested.
            if (!cycle.IsReady(chain.GetFirstUnit().Id)) RequestFirst();
        } else if (chain.HasRetryAttemptsLeft(*unit)) {
            LogAds(PostBidTag, "Retrying {} [{}] {} (retry={})", UnitName(), unit->Index, id, unit->RetryAttempts);
            cycle.Request(id);
        } else {
            // The retries are spent, so this cycle counts as failed for the unit. The chain then
            // drops back one unit and resets its cycle.
            chain.AddConsecutiveFailCycle(*unit);
            FallBackToPrevious(*unit);
            chain.ResetCycle();
        }
    }

    ReadyCheck CheckReady() const override {
        std::string unit = SelectUnitToShow();
        // Read before the return, because moving the string out may leave it empty. A selected
        // unit is already known to be ready, so a second check is not needed.
        const bool isReady = !unit.empty();
        return {std::move(unit), isReady};
    }

    std::string SelectUnitToShow() const override {
        const Unit* unit = chain.GetAnyReadyUnit([this](const std::string& id) { return cycle.IsReady(id); });
        return unit ? unit->Id : "";
    }

    void LogShow(const std::string& unit) override {
        LogAds(PostBidTag, "{}, unit[{}]", cycle.Row.ShowLog, chain.GetUnit(unit)->Index);
    }

    // Replaces the base behaviour: the chain has no loaded flag to clear and instead records where
    // its next cycle starts.
    void OnDisplayed(const std::string& unit) override { chain.SetCycleStartUnit(unit); }

    // Starts at the closed unit and skips those that are still ready. If units 1 and 2 are ready
    // after unit 1 was set as the start, nothing is requested in a three-unit chain.
    void Refill(const std::string& closedUnit) override {
        chain.SetCycleStartUnit(closedUnit);
        const Unit* unit = FirstNotReady(chain.GetFirstUnit());
        if (!unit) return;
        if (isRewarded) {
            LogAds(PostBidTag, "Rewarded closed. Requesting unit[{}] to refill (from cycle start)", unit->Index);
        } else {
            LogAds(PostBidTag, "Interstitial dismissed. Requesting unit[{}]", unit->Index);
        }
        cycle.Request(unit->Id);
    }

    bool OnDisplayFailed(const std::string& id, const Fallback& fallback) override {
        const Unit* const failed = chain.GetUnit(id);
        if (!failed) return false;
        // Walks back towards the start of the chain and shows the first unit that is ready. If
        // that one is not eligible the search ends, and units further back are not tried.
        for (const Unit* unit = chain.GetPreviousUnit(*failed); unit; unit = chain.GetPreviousUnit(*unit)) {
            if (!cycle.IsReady(unit->Id)) continue;
            if (fallback.IsEligible && !fallback.IsEligible(unit->Id)) {
                LogAds(ReplacementTag, "Fallback unit[{}] not eligible for replacement. Stopping chain", unit->Index);
                break;
            }
            LogAds(PostBidTag, "{} show fail for unit[{}]. Fallback to unit[{}]", FormatName(), failed->Index,
                   unit->Index);
            cycle.Show(unit->Id);
            return true;
        }

        // No fallback was shown, so the gap nearest the start of the chain is filled. If every
        // unit is ready there is no gap, and the failed unit itself is left to a later retry.
        const Unit* const empty = FirstNotReady(chain.Config.Units.front());
        if (!empty) {
            cycle.RetryLater(id);
            return false;
        }
        LogAds(PostBidTag, "{} show fail, no fallback. Requesting unit[{}]", FormatName(), empty->Index);
        // Set before the request, so that OnLoaded finds it however soon the load completes. The
        // return value then tells the caller that the show is still going on.
        if (fallback.MayWaitForLoad) pendingShow = empty->Id;
        cycle.Request(empty->Id);
        return fallback.MayWaitForLoad;
    }

    void CancelPendingShow() override { pendingShow.clear(); }

    void Describe(Ilrd& record, Step step) override {
        const Unit* unit = chain.GetUnit(record.AdUnitId.value_or(""));
        if (!unit) return;
        // A shown ad is described by the multiplier it was loaded with, if one was recorded. The
        // other steps use the current multiplier and also include the floor.
        const bool usesLastLoad = step == Step::Shown && unit->LastLoadFloorMultiplier > 0;
        chain.ApplyPostbidIlrdFields(
            record, *unit, usesLastLoad ? unit->LastLoadFloorMultiplier : unit->FloorMultiplier, step != Step::Shown);
        if (step != Step::LoadFailed) return;
        // Counts the current failure ahead of Retry, which raises the stored number only once the
        // retries are spent. A stored 2 is reported as 3.
        record.ConsecutiveFailCycles = unit->ConsecutiveFailCycles + 1;
        record.MaxConsecutiveFailCycles = unit->MaxConsecutiveFailCycles;
    }

private:
    using Unit = PostBidAdUnitState;

    std::string_view FormatName() const { return isRewarded ? "Rewarded" : "Interstitial"; }
    std::string_view UnitName() const { return isRewarded ? "rewarded unit" : "unit"; }

    const Unit* FirstNotReady(const Unit& from) {
        const Unit* unit = &from;
        while (unit && cycle.IsReady(unit->Id)) unit = chain.GetNextUnit(*unit);
        return unit;
    }

    void ShowPending(const Unit& unit) {
        // Cleared before the show, so that a display failure raised from within Show can set a new
        // pending unit without losing it.
        pendingShow.clear();
        cycle.Show(unit.Id);
    }

    void RequestNext(const Unit& loaded) {
        const Unit* next = chain.GetNextUnit(loaded);
        if (next && !chain.IsUnitDisabledDueToConsecutiveFails(*next)) {
            if (isRewarded) {
                LogAds(PostBidTag, "Requesting next rewarded unit: [{}] {}", next->Index, next->Id);
            } else {
                LogAds(PostBidTag, "Loaded unit[{}] {}. Requesting next unit[{}] {}", loaded.Index, loaded.Id,
                       next->Index, next->Id);
            }
            return cycle.Request(next->Id);
        }
        if (next) {
            LogAds(PostBidTag, "{} unit[{}] {}. Next unit[{}] {} disabled (consecutive fails). Not requesting",
                   isRewarded ? "Rewarded loaded" : "Loaded", loaded.Index, loaded.Id, next->Index, next->Id);
        }
        // Reached when the loaded unit is the last one or the next one is disabled. Either way the
        // cycle ends here.
        chain.ResetCycle();
    }

    // The first unit never runs out of retries, so there always is a previous one.
    void FallBackToPrevious(const Unit& failed) {
        const Unit& previous = *chain.GetPreviousUnit(failed);
        const std::string log = fmt::format("Retry failed for {}[{}].", UnitName(), failed.Index);
        if (!cycle.IsReady(previous.Id)) {
            LogAds(PostBidTag, "{} Requesting previous unit[{}] (not ready)", log, previous.Index);
            // Hands the waiting show down with the request: if unit 2 was awaited and failed, unit
            // 1 is now shown once it loads.
            if (!pendingShow.empty()) pendingShow = previous.Id;
            cycle.Request(previous.Id);
        } else if (!pendingShow.empty()) {
            LogAds(PostBidTag, "{} Previous unit[{}] ready. Showing now", log, previous.Index);
            ShowPending(previous);
        } else {
            LogAds(PostBidTag, "{} Previous unit already ready; no request", log);
        }
    }

    PostBidAdUnitManager chain;
    const bool isRewarded;
    std::string pendingShow;  // the unit that is shown as soon as it has loaded
};

}  // namespace

// Tries the strategies in a fixed order: a usable post-bid section wins over tiers, and tiers need
// the general switch, the format's own switch and usable ids. A section without a usable chain
// falls through, so the single unit remains as the last resort.
std::unique_ptr<UnitChoice> ChooseUnits(LoadCycle& cycle, const AdConfig& config, const FormatUnitIds& ids) {
    const bool isRewarded = cycle.Row.Format == AdFormat::Rewarded;
    if (const auto& section = isRewarded ? config.PostbidRewarded : config.PostbidInterstitial) {
        const std::string_view key = isRewarded ? "postbid_rewarded" : "postbid_interstitial";
        if (auto chain = PostBidAdUnitManager::TryFromAdChain(*section, ids, key)) {
            return std::make_unique<PostBidUnits>(cycle, std::move(*chain));
        }
    }
    const bool usesTiers =
        config.BidfloorEnabled && (isRewarded ? config.BidfloorRwEnabled : config.BidfloorIntEnabled);
    if (usesTiers && ids.Tiers.AreUsable()) return std::make_unique<TierUnits>(cycle, ids.Tiers);
    return std::make_unique<SingleUnit>(cycle, ids.Single);
}
