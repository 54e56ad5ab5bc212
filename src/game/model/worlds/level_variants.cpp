/*
 * Finds the content that a map plays: it follows borrowed designs to their holder, settles on a
 * variant index and looks up the parsed content for it. The lookups end in ContentOf, which parses
 * a variant's text on first use and keeps the result in the variant. The references and pointers
 * handed out therefore hold only until that cache is cleared or the variant is replaced.
 */
#include "game/model/worlds/level_variants.h"

#include "app/config/config.h"
#include "app/tracking/faultlog_reporting_service.h"
#include "base/core/log.h"
#include "base/math/random.h"
#include "base/records/json.h"
#include "game/model/levels/level_design.h"
#include "game/model/modes/game_mode_data.h"
#include "game/model/worlds/map_user_data.h"
#include "game/model/worlds/map_variations_config.h"
#include "game/model/worlds/world_data.h"

static const Logger logger{"MapLoading"};

namespace {

// Returned by reference wherever a design is missing, so callers of LevelContentOf need no null
// check.
const LevelContentData Nothing;

template <class... Args>
void ReportMissingContent(fmt::format_string<Args...> text, const Args&... args) {
    const std::string message = fmt::vformat(text, fmt::make_format_args(args...));
    logger.Error("{}", message);
    FaultlogReportingService::LogMapLoadingIssue(message, false);
    FaultlogReportingService::LogMapLoadingCustomException();
}

const LevelContentData& ContentOf(const std::vector<LevelDesignInfo>& variants, int variant) {
    if (variant < 0 || variant >= std::ssize(variants)) return Nothing;
    const LevelDesignInfo& design = variants[variant];
    // The result is kept even if the text has mistakes, so they are logged once and not on each
    // lookup. Each area gets at least one batch, which lets callers use the first without a check.
    if (!design.Content) {
        auto content = std::make_shared<LevelContentData>();
        Problems problems;
        if (!ReadJson(design.LevelContentJson.Text, *content, problems)) logger.Error("{}", problems.Text());
        for (AreaContentData& area : content->Areas) {
            if (area.Batches.empty()) area.Batches.emplace_back();  // the content check reports it
        }
        design.Content = std::move(content);
    }
    return *design.Content;
}

const AreaContentData* RandomExclusiveArea(const MapData& map, std::string_view areaId, int variant) {
    std::vector<const ItemExclusiveLevelDesignInfo*> designs;
    for (const ItemExclusiveLevelDesignInfo& design : map.ItemExclusiveLevelDesigns) designs.push_back(&design);
    // Taking the first fitting design of a shuffled list gives each design with items in this area
    // the same chance. Designs without any are passed over.
    Shuffle(designs, The<RandomServices>().Game);
    for (const ItemExclusiveLevelDesignInfo* design : designs) {
        const AreaContentData* area = ContentOf(design->LevelDesignVariants, variant).Find(areaId);
        if (area && PlayedItemsCount(*area) > 0) return area;
    }
    return nullptr;
}

// A map of exclusive items needs no plain design.
int PlayableVariantsCount(const MapData& map) {
    // The longest list decides: with no plain design and exclusive lists of 2 and 3 variants the
    // count is 3, so an index may be valid for one item and not for another.
    int count = VariantsCount(map);
    for (const ItemExclusiveLevelDesignInfo& design : map.ItemExclusiveLevelDesigns) {
        count = std::max(count, static_cast<int>(design.LevelDesignVariants.size()));
    }
    return count;
}

}  // namespace

const MapData& HolderOf(const MapData& map) {
    const MapData* holder = &map;
    // A longer chain would be a circle.
    for (int i = 0; i < 8 && holder->LevelVariantsReference; ++i) holder = holder->LevelVariantsReference.Get();
    return *holder;
}

int VariantsCount(const MapData& map) { return static_cast<int>(HolderOf(map).LevelDesignVariants.size()); }

int MainVariationIndex(const MapData& map) {
    for (const std::string_view part : Split(Config<MapVariationsConfig>().MapMainVariationIndices)) {
        const std::string_view entry = Trimmed(part);
        const std::size_t colon = entry.find(':');
        int index = 0;
        // For the map 'park', the entry park:2 gives 2. The first entry that names the map and has
        // a readable number wins; others are skipped.
        if (colon != entry.npos && entry.substr(0, colon) == map.Id && FromText(entry.substr(colon + 1), index)) {
            return index;
        }
    }
    return 0;
}

int CurrentVariationIndex(const MapData& map) {
    const int main = MainVariationIndex(map);
    // Tries the saved index, then the main one, then falls back to 0. With 3 designs, a saved 5
    // and a main index of 1, it logs the 5 and returns 1.
    for (const int index : {saved::Variation[map.Id].GetOr(main), main}) {
        if (index >= 0 && index < PlayableVariantsCount(map)) return index;
        logger.Error("map '{}' has no design {}", map.Id, index);
    }
    return 0;
}

// Draws among the plain variants only, those of the holder if the map borrows. Without any it
// returns -1, which ContentOf treats as out of range.
int RandomVariationIndex(const MapData& map) {
    const int count = VariantsCount(map);
    if (count > 0) return The<RandomServices>().Game.Int(count);
    logger.Error("MapData {} has no content.", map.Id);
    return -1;
}

const LevelContentData& LevelContentOf(const MapData& map, int variant, std::string_view exclusiveItemId) {
    // A design that is borrowed from another map is always a plain one.
    if (exclusiveItemId.empty() || map.LevelVariantsReference) {
        return ContentOf(HolderOf(map).LevelDesignVariants, variant);
    }
    const auto& designs = map.ItemExclusiveLevelDesigns;
    const auto design = std::ranges::find(designs, exclusiveItemId, &ItemExclusiveLevelDesignInfo::ItemId);
    return design == designs.end() ? Nothing : ContentOf(design->LevelDesignVariants, variant);
}

int TotalItemsCount(const MapData& map, int variant) { return PlayedItemsCount(LevelContentOf(map, variant)); }

// Gives one count for each playable area, in the order of the map's areas. An area without content
// counts as 0, so the positions still match.
std::vector<int> ItemsInPlayableAreas(const MapData& map, int variant) {
    std::vector<int> counts;
    for (const AssetRef<AreaData>& area : map.Areas) {
        const AreaContentData* content = LevelContentOf(map, variant).Find(area->Id);
        if (area->IsPlayable) counts.push_back(content ? PlayedItemsCount(*content) : 0);
    }
    return counts;
}

const AreaContentData* AreaContentFor(const MapData& map, std::string_view areaId, int variant) {
    if (ModeOf(map).UseExclusiveItemGroupPerLevel) {
        // The design is drawn anew on each call, so two calls for the same area can return
        // different content. A caller that needs the same content twice has to keep the pointer.
        const AreaContentData* area = RandomExclusiveArea(map, areaId, variant);
        if (!area) {
            ReportMissingContent("Can't find an item exclusive level content for Map [{}], Area [{}], Variant [{}]",
                                 map.Id, areaId, variant);
        }
        return area;
    }
    // LevelContentOf would give empty content for such an index. Checking it first keeps a wrong
    // index apart from an area that the design lacks in the reports.
    if (variant < 0 || variant >= VariantsCount(map)) {
        ReportMissingContent("Invalid variant [{}] for Map [{}] and Area [{}]", variant, map.Id, areaId);
        return nullptr;
    }
    const AreaContentData* area = LevelContentOf(map, variant).Find(areaId);
    if (!area) {
        ReportMissingContent("Can't find content for Map [{}], Area [{}], Variant: [{}]", map.Id, areaId, variant);
    }
    return area;
}
