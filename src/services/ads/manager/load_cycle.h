// Keeps one ad format loaded: it requests units, retries after failures and reports each step. Which unit comes next is
// left to a UnitChoice.
#pragma once

#include <map>
#include <memory>

#include "services/ads/manager/ad_reports.h"
#include "services/ads/manager/unit_choice.h"

// What differs between the formats, apart from how they are shown.
struct AdFormatRow {
    AdFormat Format;
    std::string_view WireName;
    std::string_view RequestLog, BidderLog;
    std::string_view Requested, Loaded, LoadFailed, Clicked;       // the types of its ad events
    std::string_view Shown = {}, Closed = {}, DisplayFailed = {};  // the same of a full-screen format
    std::string_view ShowLog = {};
    int BidHeight = 480;
    bool AsksBidderEveryTime = false;  // otherwise only with the first request
};
const AdFormatRow& RowOf(AdFormat format);

class LoadCycle {
public:
    // `retryPeriods` are the seconds to wait after the first, second ... failure in a row; they repeat.
    LoadCycle(AdFormat format, MediationKit& kit, RecentEcpms& recent, std::vector<int> retryPeriods,
              std::string bidderSlot);

    void Use(std::unique_ptr<UnitChoice> choice) { units = std::move(choice); }
    UnitChoice& Units() const { return *units; }

    void Request(const std::string& unit);
    void RetryLater(const std::string& unit);
    void Stop() { requests.Reopen(); }  // drops the retries and bids that are under way
    bool IsReady(const std::string& unit) const { return Kit.IsReady(Row.Format, unit); }
    double LoadedEcpm(const std::string& unit) const;  // of its last load; 0 without one

    // The full-screen formats. Each of the last three sends the ad event of its step.
    void Show(const std::string& unit);
    const std::string& ShownUnit() const { return shownUnit; }  // of the last Show
    void Displayed(const AdInfo& ad, Ilrd marks = {});
    void ReportClosed(const AdInfo& ad, Ilrd marks);
    void ReportDisplayFailed(const ErrorInfo& error, const AdInfo& ad, std::string_view adId, Ilrd marks = {});

    // `marks` supplies the members that only the caller knows: the replacement, the duration and the grant.
    void ReportClicked(const AdInfo& ad, std::string_view adId, Ilrd marks = {});
    void Report(std::string_view type, const AdInfo& ad) { Send(type, RecordOf(ad, false)); }
    void Send(std::string_view type, Ilrd record);

    Signal<const AdInfo&> Loaded;
    Signal<const ErrorInfo&> LoadFailed;

    const AdFormatRow& Row;
    MediationKit& Kit;
    int CycleId = 0;
    // Of the ad that is being loaded, and new with each request. A show keeps a copy for its own events.
    PlacementTracker Tracker;

private:
    Task<> BidAndLoad(Scope& scope, std::string unit);
    Task<> Retry(Scope& scope, std::string unit);
    void OnLoaded(const AdInfo& ad);
    void OnLoadFailed(const ErrorInfo& error);
    Ilrd RecordOf(const AdInfo& ad, bool isUsedEcpm) const;
    bool IsFullScreen() const { return Row.Format != AdFormat::Banner; }

    RecentEcpms& recent;
    const std::vector<int> retryPeriods;
    const std::string bidderSlot;
    std::unique_ptr<UnitChoice> units;
    std::map<std::string, double> loadedEcpmByAdUnit;
    std::string shownUnit;
    std::size_t retryIndex = 0;
    bool hasAskedBidder = false;
    Scope requests{"ad requests"};
    Scope life{"ad load cycle"};
};
