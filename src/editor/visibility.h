// The visibility checker measures, in rendered pixels, how much of each item the props and masks leave to be seen.
#pragma once

#include <filesystem>
#include <map>
#include <optional>
#include <string>
#include <vector>

class LevelEditorItemSpawner;
struct MapData;

// An item is drawn alone to calibrate, and then among the scenery to evaluate.
enum class VisibilitySanityCheckerStateType { CALIBRATING, EVALUATION };

enum class MapVisibilityReportStateType {
    NOT_AVAILABLE,
    OUTDATED,       // the design has changed since
    READY_NO_JSON,  // its file could not be written
    READY,
};

struct CollectableVisibilityReportData {
    std::string Area;
    int Index = 0;  // in the area's Collectables
    std::string Id;
    float Share = 0;  // from 0 to 1
};

struct MapVisibilityReportData {
    std::string Map;
    int Variant = 0;
    std::string ExclusiveItem;
    std::string Design;  // a hash of the variant that was measured
    std::vector<CollectableVisibilityReportData> Items;
};

// From 0 to 1; none if nothing can be drawn here.
std::optional<float> MeasureVisibleShare(LevelEditorItemSpawner& marker);

class VisibilitySanityChecker {
public:
    explicit VisibilitySanityChecker(std::filesystem::path folder);  // reads the reports in it

    // Measures the variant on screen of the map that is edited, and the main variant of any other. It saves first,
    // because it opens each map in the editor, and then returns to the zone that was shown.
    void Evaluate(const std::vector<const MapData*>& maps);
    const std::vector<const MapData*>& LastEvaluatedMaps() const { return lastEvaluated; }

    const MapVisibilityReportData* ReportOf(const MapData& map) const;  // null if there is none
    MapVisibilityReportStateType StateOf(const MapData& map) const;

private:
    struct MapVisibilityReportAsset {
        MapVisibilityReportData MapVisibilityReport;
        bool IsOnDisk = true;
    };

    void MeasureOpenMap();

    const std::filesystem::path folder;
    std::map<std::string, MapVisibilityReportAsset, std::less<>> reports;  // by map id
    std::vector<const MapData*> lastEvaluated;
};

template <class F>
void Fields(F& f, CollectableVisibilityReportData& c) {
    f("area", c.Area);
    f("index", c.Index);
    f("id", c.Id);
    f("share", c.Share);
}

template <class F>
void Fields(F& f, MapVisibilityReportData& r) {
    f("map", r.Map);
    f("variant", r.Variant);
    f("exclusiveItem", r.ExclusiveItem);
    f("design", r.Design);
    f("items", r.Items);
}
