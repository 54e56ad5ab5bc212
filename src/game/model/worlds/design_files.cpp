/*
 * Keeps, for each map, a copy of its drawn designs beside the text last read from or written to
 * its JSON file. Reading starts from the drawn copy, lays the file's variants over it by item id
 * and index, and installs the result in the MapData only if the whole file has no mistake. Saving
 * goes the other way: an editing method changes a copy of the map's designs, Store writes the
 * file, and only then does the map change. Sources is keyed by the addresses of variants inside
 * the map, so it is cleared before the map's lists are replaced.
 */
#include "game/model/worlds/design_files.h"

#include <set>

#include "app/assets/asset_files.h"
#include "base/containers/lists.h"
#include "base/core/log.h"
#include "base/files/files.h"
#include "base/records/json.h"
#include "base/text/lines.h"
#include "game/model/levels/level_design.h"
#include "game/model/worlds/level_variants.h"

namespace fs = std::filesystem;

static const Logger logger{"DesignFiles"};

// ReadRecord parses by these names, while FileText writes them and LinesOfVariants searches for
// them as literal text, so a renamed member has to change in all three places.
template <class F>
void Fields(F& f, MapDesigns& d) {
    f("LevelDesignVariants", d.LevelDesignVariants);
    f("ItemExclusiveLevelDesigns", d.ItemExclusiveLevelDesigns);
}

namespace {

using Variants = std::vector<LevelDesignInfo>;

MapDesigns DesignsOf(const MapData& map) { return {map.LevelDesignVariants, map.ItemExclusiveLevelDesigns}; }

// Replaces both lists whole. Pointers and references to the variants that the map held before must
// not be used afterwards.
void Install(MapDesigns designs, MapData& map) {
    map.LevelDesignVariants = std::move(designs.LevelDesignVariants);
    map.ItemExclusiveLevelDesigns = std::move(designs.ItemExclusiveLevelDesigns);
}

// The plain variants, or those of an exclusive item, whose design is added if there is none.
Variants& VariantsFor(MapDesigns& designs, std::string_view itemId) {
    if (itemId.empty()) return designs.LevelDesignVariants;
    auto& all = designs.ItemExclusiveLevelDesigns;
    const auto found = std::ranges::find(all, itemId, &ItemExclusiveLevelDesignInfo::ItemId);
    // Adding an entry can move the others, so a reference from an earlier call may dangle. Read
    // therefore asks again for each variant.
    return (found != all.end() ? *found : all.emplace_back(std::string(itemId))).LevelDesignVariants;
}

const LevelDesignInfo* FindVariant(const MapDesigns& designs, std::string_view itemId, int index) {
    if (itemId.empty()) return At(designs.LevelDesignVariants, index);
    const auto& all = designs.ItemExclusiveLevelDesigns;
    const auto found = std::ranges::find(all, itemId, &ItemExclusiveLevelDesignInfo::ItemId);
    return found == all.end() ? nullptr : At(found->LevelDesignVariants, index);
}

// Calls visit(variant, exclusive item id, index) for all variants of a MapDesigns or a MapData.
void ForEachVariant(auto& designs, auto visit) {
    const auto visitAll = [&](auto& variants, std::string_view itemId) {
        for (int i = 0; i < std::ssize(variants); ++i) visit(variants[i], itemId, i);
    };
    // The plain variants come first, with an empty item id. The index starts at 0 again in each
    // list, so only item id and index together name a variant.
    visitAll(designs.LevelDesignVariants, {});
    for (auto& design : designs.ItemExclusiveLevelDesigns) visitAll(design.LevelDesignVariants, design.ItemId);
}

// Parses anew on each call and neither uses nor fills the cached Content. Unlike ContentOf, it
// adds no batch to an area without one.
LevelContentData Parsed(const LevelDesignInfo& variant) {
    LevelContentData content;
    Problems toldElsewhere;
    ReadJson(variant.LevelContentJson.Text, content, toldElsewhere);
    return content;
}

bool FollowsDrawing(const LevelDesignInfo& variant) {
    return variant.LevelContentJson.Text.empty() || variant.LevelContentJson.Text == "{}";
}

// The line of each variant that has a text, in the order of ForEachVariant.
std::vector<int> LinesOfVariants(std::string_view text, const MapDesigns& designs) {
    constexpr std::string_view Member = "\"LevelContentJson\"";
    std::vector<int> lines;
    for (std::size_t at = text.find(Member); at != text.npos; at = text.find(Member, at + 1)) {
        lines.push_back(LineNumber(text, at));
    }
    const auto hasText = [](const LevelDesignInfo& variant) { return !variant.LevelContentJson.Text.empty(); };
    // The count comes from the parsed designs and the lines from a text search, so they can
    // differ. The smaller number keeps the rotation inside the vector.
    const auto plain = std::min(std::ranges::count_if(designs.LevelDesignVariants, hasText), std::ssize(lines));
    const bool plainComeLast = text.find("\"ItemExclusiveLevelDesigns\"") < text.find("\"LevelDesignVariants\"");
    if (plainComeLast) std::ranges::rotate(lines, lines.end() - plain);
    return lines;
}

std::string FileText(const std::string& mapId, const MapDesigns& designs, const MapDesigns& drawn) {
    const auto listOf = [&](const Variants& variants, std::string_view itemId) {
        std::string lines;
        for (int i = 0; i < std::ssize(variants); ++i) {
            const LevelDesignInfo* original = FindVariant(drawn, itemId, i);
            const LevelContentData content = Parsed(variants[i]);
            lines += i == 0 ? "\n" : ",\n";
            // Parsed contents are compared, so spacing does not count as an edit. A variant equal
            // to the drawn one at its index becomes {} and takes up later changes of the drawing;
            // one without a drawn counterpart is written in full.
            const bool isDrawn = original && Parsed(*original) == content;
            lines += isDrawn ? "{}" : fmt::format(R"({{"LevelContentJson": {}}})", WriteJson(content));
        }
        return "[" + lines + "\n]";
    };
    std::string exclusive;
    for (const ItemExclusiveLevelDesignInfo& design : designs.ItemExclusiveLevelDesigns) {
        exclusive += fmt::format(R"({}{{"ItemId": {}, "LevelDesignVariants": {}}})", exclusive.empty() ? "\n" : ",\n",
                                 WriteJson(design.ItemId), listOf(design.LevelDesignVariants, design.ItemId));
    }
    return fmt::format("{{{}: {{\"LevelDesignVariants\": {}, \"ItemExclusiveLevelDesigns\": [{}]}}}}\n",
                       WriteJson(mapId), listOf(designs.LevelDesignVariants, {}), exclusive);
}

// Expects a single record, under the map's id. Other keys are reported at their own lines, and
// after any mistake Read drops the returned designs.
MapDesigns ReadRecord(const std::string& text, const std::string& file, const std::string& id, Problems& mistakes) {
    OrderedMap<std::string, MapDesigns> records;
    ReadJson(text, records, mistakes, {.File = file, .ReportUnknown = true});
    for (const auto& [key, record] : records) {
        if (key != id) mistakes.Add(file, LineOf(text, {key}), "the file of map '{}' names map '{}'", id, key);
    }
    return records[id];
}

// Looks only at the first batch of playable areas and ignores items whose id the map does not
// know. The content should come from LevelContentOf, which gives each area at least one batch;
// without one, at(0) throws.
bool HasItemsToFind(const MapData& map, const LevelContentData& content) {
    const auto isKnown = [&map](const CollectableItemInfo& item) { return FindItem(map, item.Id) != nullptr; };
    return std::ranges::any_of(map.Areas, [&](const AssetRef<AreaData>& area) {
        const AreaContentData* found = area->IsPlayable ? content.Find(area->Id) : nullptr;
        return found && std::ranges::any_of(found->Batches.at(0).Collectables, isKnown);
    });
}

}  // namespace

void ClearContentCache(const MapData& map) {
    // A borrowing map's plain designs lie in its holder, while its own lists may have been parsed
    // too. If the map borrows nothing, both pointers are the same and the second pass changes
    // nothing.
    for (const MapData* each : {&HolderOf(map), &map}) {
        ForEachVariant(*each, [](const LevelDesignInfo& variant, std::string_view, int) { variant.Content.reset(); });
    }
}

// Reads the text of the variants and not their cached Content, so no cache has to be cleared
// first.
std::vector<LevelDesignMetadata> RegenerateMetadata(const MapData& map) {
    std::vector<LevelDesignMetadata> all;
    ForEachVariant(map, [&](const LevelDesignInfo& variant, std::string_view, int) {
        all.push_back(LevelDesignMetadata::Generate(Parsed(variant)));
    });
    return all;
}

DesignFiles::DesignFiles(const AssetFiles& assets, fs::path where, Problems& problems) : folder(std::move(where)) {
    assets.ForEach([this](const AssetFiles::Record& record) {
        if (&record.Type != &TypeOf<MapData>()) return;
        MapData* map = static_cast<MapData*>(record.Value);
        if (&HolderOf(*map) != map && HolderOf(*map).Id == map->Id) return;  // a sponsor's version of that map
        // DesignsOf copies the lists, so Drawn stays as it was built when Read changes the map.
        // All maps must be entered before the first file is read.
        maps[map->Id] = {.Map = map, .Drawn = DesignsOf(*map)};
    });
    // A directory is listed in no fixed order. The set sorts the paths, so problems are reported
    // in the same order on each run.
    std::set<fs::path> files;
    std::error_code missing;
    // With an error code, a missing folder gives an end iterator instead of an exception, and the
    // loop does not run.
    for (const fs::directory_entry& entry : fs::directory_iterator(folder, missing)) {
        if (entry.path().extension() == ".json") files.insert(entry.path());
    }
    for (const fs::path& file : files) Read(file, problems);
}

void DesignFiles::Read(const fs::path& path, Problems& problems) {
    const std::string file = path, id = path.stem();
    const auto known = maps.find(id);
    if (known == maps.end()) return problems.Add(file, 1, "there is no map '{}'", id);
    Entry& entry = known->second;

    // The text is kept even if it turns out to have mistakes. ReadAgain then reports them once and
    // not on each call, and Store can tell whether the file has changed since.
    entry.Text = ReadFile(file).value_or("");
    entry.Mistake.clear();
    entry.Sources.clear();
    if (!fs::exists(path)) return Install(entry.Drawn, *entry.Map);  // it was deleted

    Problems mistakes;
    const MapDesigns edited = ReadRecord(entry.Text, file, id, mistakes);
    if (entry.Map->LevelVariantsReference) mistakes.Add(file, 1, "map '{}' plays the designs of another map", id);

    // Starts from the drawn designs, not from the map's present ones, so an edit that has gone
    // from the file goes from the map too. With three drawn variants and a file of {} and one
    // text, the map gets drawn 0, edited 1 and drawn 2.
    MapDesigns designs = entry.Drawn;
    const std::vector<int> lines = LinesOfVariants(entry.Text, edited);
    // Lines are noted by item id and index, because the addresses that Sources needs are settled
    // only by Install. The keys view strings in `edited`, which must outlive them.
    std::map<std::pair<std::string_view, int>, int> editedLines;
    int withText = 0;
    ForEachVariant(edited, [&](const LevelDesignInfo& variant, std::string_view itemId, int index) {
        const int* found = variant.LevelContentJson.Text.empty() ? nullptr : At(lines, withText++);
        const int line = found ? *found : 1;
        if (FollowsDrawing(variant)) {
            if (!FindVariant(entry.Drawn, itemId, index)) mistakes.Add(file, line, "no variant {} is drawn", index);
            return;
        }
        LevelContentData content;
        ReadJson(variant.LevelContentJson.Text, content, mistakes,
                 {.File = file, .FirstLine = line, .ReportUnknown = true});
        // An index inside the list replaces the drawn variant, a higher one appends. With two
        // drawn variants and the entries {}, {} and a text, index 2 equals the size and becomes
        // the third.
        Variants& variants = VariantsFor(designs, itemId);
        (index < std::ssize(variants) ? variants[index] : variants.emplace_back()) = variant;
        editedLines[{itemId, index}] = line;
    });

    if (mistakes.Any()) {
        // One mistake rejects the whole file, and the map keeps the designs it had. Mistake also
        // makes Store refuse to overwrite the file.
        entry.Mistake = mistakes.Lines().front();
        for (const std::string& line : mistakes.Lines()) problems.Add({}, 0, "{}", line);
        return;
    }
    Install(std::move(designs), *entry.Map);
    ForEachVariant(*entry.Map, [&](const LevelDesignInfo& variant, std::string_view itemId, int index) {
        const auto line = editedLines.find({itemId, index});
        if (line != editedLines.end()) entry.Sources[&variant] = {file, line->second};
    });
}

void DesignFiles::ReadAgain(const MapData& map, Problems& problems) {
    const std::string file = FileOf(map);
    // A missing file counts as an empty text, which is also what Read stores for it, so a deletion
    // is handled once.
    if (ReadFile(file).value_or("") != maps.at(map.Id).Text) Read(file, problems);
}

void DesignFiles::ReplaceUnplayableVariants() {
    for (auto& [id, entry] : maps) {
        ForEachVariant(*entry.Map, [&](LevelDesignInfo& variant, std::string_view itemId, int index) {
            // The game already passes over the design of an exclusive item where it has no items.
            if (!itemId.empty() || !entry.Sources.contains(&variant)) return;
            // Only an accepted file gives a variant a source, and a file for a borrowing map is
            // not accepted. LevelContentOf therefore parses this very variant.
            if (HasItemsToFind(*entry.Map, LevelContentOf(*entry.Map, index))) return;
            logger.Warn("map '{}': design {} has no items, so the drawn one is played", id, index);
            // Drawn design 0 stands in at any index, because an added variant has no drawn
            // counterpart. Without a plain drawn design the variant stays.
            if (const LevelDesignInfo* drawn = FindVariant(entry.Drawn, {}, 0)) variant = *drawn;
        });
    }
}

// Compares addresses, so the argument must be the element inside the map, not a copy of it.
const DesignSource* DesignFiles::SourceOf(const LevelDesignInfo& variant) const {
    for (const auto& [id, entry] : maps) {
        if (const auto found = entry.Sources.find(&variant); found != entry.Sources.end()) return &found->second;
    }
    return nullptr;
}

std::vector<std::string> DesignFiles::OnlyDrawn() const {
    std::vector<std::string> lines;
    const auto compare = [&](const DesignSource& source, const AreaContentData& drawn, const AreaContentData* edited) {
        const BatchContentData* batch = edited ? At(edited->Batches, 0) : nullptr;
        std::string missing;
        // Compares counts by kind: if the drawing has 5 and the edited area 3, the line says 2.
        // Extra items are not mentioned, and an area that the edit lacks has all its items listed.
        for (const auto& [kind, count] : GroupsOf(drawn.Batches.at(0))) {
            const auto kept = batch ? std::ranges::count(batch->Collectables, kind, &CollectableItemInfo::Id) : 0;
            if (kept < count) missing += fmt::format("{}{} {}", missing.empty() ? "" : ", ", count - kept, kind);
        }
        if (!missing.empty())
            lines.push_back(
                fmt::format("{}:{}: the drawing also hides these in '{}': {} (add them in the editor, or "
                            "delete the file)",
                            source.File, source.Line, drawn.Id, missing));
    };
    for (const auto& [id, entry] : maps) {
        ForEachVariant(*entry.Map, [&](const LevelDesignInfo& variant, std::string_view itemId, int index) {
            const auto source = entry.Sources.find(&variant);
            const LevelDesignInfo* drawn = FindVariant(entry.Drawn, itemId, index);
            if (source == entry.Sources.end() || !drawn) return;
            const LevelContentData edited = Parsed(variant);
            for (const AreaContentData& area : Parsed(*drawn).Areas)
                compare(source->second, area, edited.Find(area.Id));
        });
    }
    return lines;
}

void DesignFiles::SetLevelVariantJson(const MapData& map, int index, std::string json, std::string_view itemId) {
    if (map.LevelVariantsReference) Fail("Setting level variant of referenced MapData is not supported");
    MapDesigns designs = DesignsOf(map);
    // For an unknown item VariantsFor adds an empty entry, in which no index is found. The call
    // then fails, and the entry is lost with the local copy.
    LevelDesignInfo* variant = At(VariantsFor(designs, itemId), index);
    if (!variant) Fail<OutOfRange>("map '{}' has no design {}", map.Id, index);
    *variant = {{std::move(json)}};
    Store(maps.at(map.Id), std::move(designs));
}

void DesignFiles::AddLevelVariantJson(const MapData& map, std::string json, std::string_view itemId) {
    if (map.LevelVariantsReference) Fail("Adding level variant to referenced MapData is not supported");
    MapDesigns designs = DesignsOf(map);
    VariantsFor(designs, itemId).push_back({{std::move(json)}});
    Store(maps.at(map.Id), std::move(designs));
}

void DesignFiles::RemoveLastLevelVariant(const MapData& map, std::string_view itemId) {
    MapDesigns designs = DesignsOf(map);
    Variants& variants = VariantsFor(designs, itemId);
    if (variants.empty()) Fail<OutOfRange>("map '{}' has no design to remove", map.Id);
    // Only the last variant can go: the file matches variants to drawn ones by index, and removing
    // an earlier one would shift the rest.
    variants.pop_back();
    Store(maps.at(map.Id), std::move(designs));
}

void DesignFiles::ClearLevelVariants(const MapData& map) {
    if (map.LevelVariantsReference) Fail("Clearing level variants of referenced MapData is not supported");
    Store(maps.at(map.Id), {.ItemExclusiveLevelDesigns = map.ItemExclusiveLevelDesigns});
}

void DesignFiles::Store(Entry& entry, MapDesigns designs) {
    const std::string file = FileOf(*entry.Map);
    // A file that does not exist skips both checks, so deleting it clears the way after either
    // refusal.
    if (fs::exists(file)) {
        if (ReadFile(file).value_or("") != entry.Text) {
            Fail(
                "another program has changed {}. To replace the file, delete it and save again. To keep it, quit "
                "without saving.",
                file);
        }
        if (!entry.Mistake.empty()) Fail("a file that cannot be read is not overwritten: {}", entry.Mistake);
    }
    std::string text = FileText(entry.Map->Id, designs, entry.Drawn);
    std::error_code toldBelow;
    fs::create_directories(folder, toldBelow);
    if (!WriteFile(file, text)) Fail("{} cannot be written", file);
    // Remembering the written text keeps ReadAgain and the next Store from taking this save for
    // another program's change.
    entry.Text = std::move(text);
    entry.Mistake.clear();
    entry.Sources.clear();
    Install(std::move(designs), *entry.Map);
}
